package com.tavrin.qv.peer;

import com.tavrin.qv.util.EventThread;
import com.tavrin.qv.util.WaitingKeys;
import java.awt.event.KeyEvent;
import java.util.concurrent.Callable;

/**
 * An event of a peer, with the state of the moment when it happened. It is filled on the event thread before it is
 * fired, and only read afterwards. What does not belong to the event is 0 or null.
 */
public final class PeerEvent {
    public static final int KEY_PRESSED = KeyEvent.KEY_PRESSED, KEY_RELEASED = KeyEvent.KEY_RELEASED;

    // A callback may handle events some times before it opens the next page, as to show its progress. A loop goes on.
    private static final int PASSES_OF_LOOP = 5, LOOP_MILLISECONDS = 500;

    // For the interpreter's thread
    private static int countTaken;
    private static PeerEvent current;

    private final String name;
    private double[] controlValue;
    private String[] controlString;
    private int id, keyCode, modifiers, selectionType, row, column;
    private char keyChar;
    private Object value;
    private int[] selectedIndices;
    private boolean state;
    private Callable<String[]> typing;
    private Runnable whenFinished;
    private PeerEvent cause;
    private boolean finished;
    private volatile int place;  // among the events that the library has taken, from 1
    private PeerEvent outer;     // whose callbacks have let this one in
    private int passes;          // of the event loop in its callbacks
    private long firstPass;      // in milliseconds
    private boolean isLoop;

    public PeerEvent(String name) {
        this.name = name;
    }

    public PeerEvent withControlState(double[] value, String[] string) {
        controlValue = value;
        controlString = string;
        return this;
    }

    /** The strings are asked for on the event thread, once the library takes the event and has answered those before it. */
    public PeerEvent withTyping(Callable<String[]> strings) {
        typing = strings;
        return this;
    }

    /** The modifiers are a mask of the kind that KeyEvent.getModifiers returns. */
    public PeerEvent withKey(int id, int keyCode, int modifiers, char keyChar) {
        this.id = id;
        this.keyCode = keyCode;
        this.modifiers = modifiers;
        this.keyChar = keyChar;
        return this;
    }

    /** The id counts, not that of the key. */
    @SuppressWarnings("deprecation")
    public PeerEvent withKey(int id, KeyEvent key) {
        return withKey(id, key.getKeyCode(), key.getModifiers(), key.getKeyChar());
    }

    public PeerEvent withSelectionType(int selectionType) {
        this.selectionType = selectionType;
        return this;
    }

    /** Row and column count from 0. */
    public PeerEvent withCell(int row, int column, Object value) {
        this.row = row;
        this.column = column;
        this.value = value;
        return this;
    }

    /** All rows, then all columns, from 0. */
    public PeerEvent withSelectedIndices(int[] indices) {
        selectedIndices = indices;
        return this;
    }

    public PeerEvent withState(boolean state) {
        this.state = state;
        return this;
    }

    /** The action runs on the event thread once the event has been delivered or dropped, after those that were given before. */
    public PeerEvent whenFinished(Runnable action) {
        Runnable former = whenFinished;
        whenFinished = former == null ? action : () -> {
            former.run();
            action.run();
        };
        return this;
    }

    /** The other event is finished together with this one. */
    public PeerEvent finishes(PeerEvent other) {
        cause = other;
        return this;
    }

    /** The library calls this first, and lets the callbacks run before it finishes the event. Returns the event's name. */
    public String take() {
        place = ++countTaken;
        outer = current;
        current = this;
        return name;
    }

    /** On the interpreter's thread: a command handles events and goes on. A callback that loops so waits for the user. */
    static void countPass() {
        if (current == null || current.isLoop) return;
        long now = System.currentTimeMillis();
        if (current.passes++ == 0) current.firstPass = now;
        current.isLoop = current.passes >= PASSES_OF_LOOP && now - current.firstPass >= LOOP_MILLISECONDS;
        if (current.isLoop) WaitingKeys.releaseActions();
    }

    /** On the interpreter's thread: the event whose callbacks are running, or null. */
    static PeerEvent current() {
        return current;
    }

    /** On the interpreter's thread: the number of events that the library has taken so far. */
    static int countTaken() {
        return countTaken;
    }

    /** Whether it was one of so many events that the library took first. One that it will never take is among any. */
    boolean isAmongFirst(int taken) {
        return place > 0 ? place <= taken : isFinished();
    }

    int place() {
        return place;
    }

    public void finish() {
        synchronized (this) {
            if (finished) return;
            finished = true;
        }
        if (place > 0 && current == this) current = outer;
        if (cause != null) cause.finish();
        if (whenFinished != null) EventThread.post(whenFinished);
    }

    public synchronized boolean isFinished() { return finished; }
    public double[] getControlValue() { return controlValue; }
    public String[] getControlString() {
        return typing == null ? controlString : EventThread.query(typing, controlString);
    }
    public int getID() { return id; }
    public int getKeyCode() { return keyCode; }
    public int getModifiers() { return modifiers; }
    public char getKeyChar() { return keyChar; }
    public int getSelectionType() { return selectionType; }
    public int getRow() { return row; }
    public int getColumn() { return column; }
    public Object getValue() { return value; }
    public int getSelectedIndicesCount() { return selectedIndices == null ? 0 : selectedIndices.length / 2; }
    public int[] getSelectedIndicesArray() { return selectedIndices; }
    public boolean getState() { return state; }
}
