package com.tavrin.qv.peer;

import com.tavrin.qv.util.EventChannel;
import com.tavrin.qv.util.EventThread;
import java.awt.Component;
import java.util.concurrent.atomic.AtomicLong;

/**
 * Shows one object of the graphics library with a Swing component. The library calls a peer on the interpreter thread,
 * so constructors and setters only pass work to {@link #change}; the component is made and touched on the event thread.
 */
public abstract class Peer {
    private static final AtomicLong lastNumber = new AtomicLong();
    private static int changesUnderWay;  // on the event thread

    private final long number = lastNumber.incrementAndGet();
    private final String[] eventNames;
    private volatile boolean firing;

    /** The names are those of the events that the peer fires; all peers of one class must give the same. */
    protected Peer(String... eventNames) {
        this.eventNames = eventNames;
    }

    /** On the event thread: the outermost component, which is what a print image shows. */
    public abstract Component getComponent();

    /**
     * On the event thread: takes a key or a press that the library made up. Returns false to leave it to the figure.
     * A peer that fires an event for it passes the given one to {@link PeerEvent#finishes}; otherwise it finishes it.
     */
    protected boolean takeSimulatedInput(PeerEvent input) {
        return false;
    }

    final boolean offerSimulatedInput(PeerEvent input) {
        return EventThread.query(() -> takeSimulatedInput(input), false);
    }

    /**
     * On the event thread: works the real component as a user would, for the command post. What a user could not do
     * does nothing. Throws IllegalArgumentException, with a text for the user, for input that the peer never takes.
     */
    protected void simulate(PostedInput input) {
        throw input.unknownKind();
    }

    /** Returns null, or the reason why the input is refused. */
    final String offerPostedInput(PostedInput input) {
        return EventThread.query(() -> {
            try {
                simulate(input);
                return null;
            } catch (IllegalArgumentException refusal) {
                return refusal.getMessage();
            }
        }, null);
    }

    /** On the event thread: takes the component out of its parent, if it has one. */
    protected void leaveParent() {
        if (getComponent() != null) ChildArea.detach(getComponent());
    }

    /** For an owner that is deleted while it has a peer. */
    final void discard() {
        stopFireCallback();
        change(this::leaveParent);
    }

    public void startFireCallback() {
        firing = true;
    }

    public void stopFireCallback() {
        firing = false;
    }

    /** Posts a change that the library asked for. Swing's listeners run for it too, but no peer fires meanwhile. */
    protected static void change(Runnable change) {
        EventThread.post(() -> {
            ++changesUnderWay;
            try {
                change.run();
            } finally {
                --changesUnderWay;
            }
        });
    }

    /** Within a change: takes input that came before it, for which peers do fire. */
    protected static void takeEarlierInput(Runnable input) {
        int changes = changesUnderWay;
        changesUnderWay = 0;
        try {
            input.run();
        } finally {
            changesUnderWay = changes;
        }
    }

    /** On the event thread: true while Swing's listeners run for a change that the library asked for. */
    protected static boolean isChanging() {
        return changesUnderWay > 0;
    }

    /** On the event thread: sends the event to the library's listeners. An event that is not sent is finished at once. */
    protected final void fire(PeerEvent event) {
        if (firing && !isChanging()) {
            InputPeer.confirmTypingBefore(this);
            EventChannel.send(EventChannel.Kind.PEER_EVENT, number, event);
        } else {
            event.finish();
        }
    }

    /** Names the peer in messages. It is never used again. */
    final long getNumber() {
        return number;
    }

    final String[] getEventNames() {
        return eventNames;
    }
}
