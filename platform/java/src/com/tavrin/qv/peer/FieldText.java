package com.tavrin.qv.peer;

import java.util.ArrayList;
import java.util.List;

/**
 * The text of an edit field, for the event thread. The user types on while callbacks run, and these may set another text. What
 * he has typed since the event that a callback answers then stays as he sees it. Only if the new text is the beginning of what
 * was sent, as in a chat that empties its field, does it replace that, and what was typed behind it follows.
 */
final class FieldText {
    private static final int NOWHERE = Integer.MAX_VALUE;

    /** What the field holds between a key or an action and the next one. */
    private static final class State {
        PeerEvent event;  // of that key or action; null before the first one
        String shown;
        String sent;          // what the library has, or will get
        int start = NOWHERE;  // of what the user has changed since the state before
        boolean isConfirmed;  // by the user, or set by the library

        State(PeerEvent event, String text) {
            this.event = event;
            shown = sent = text;
        }
    }

    private final List<State> states = new ArrayList<>();  // the first is what the library has, the last what the user sees
    private PeerEvent setter;  // whose callback has set the last text

    FieldText() {
        states.add(new State(null, ""));
        first().isConfirmed = true;
    }

    /** Returns what the user sees. */
    String shown() {
        return last().shown;
    }

    /** Whether the user has changed the text since he confirmed it or the library set it. */
    boolean isUnconfirmed() {
        int i = states.size() - 1;
        while (i >= 0 && !states.get(i).isConfirmed) --i;
        return i < 0 || !states.get(i).sent.equals(shown());
    }

    /** What the user changes from now on comes with this event, or after it. */
    void follow(PeerEvent event) {
        boolean isOver = isTyped(last()) && (last().event == null || last().event.isFinished());
        if (isOver) {
            last().event = event;
        } else {
            states.add(new State(event, shown()));
        }
    }

    /** The user has changed the text, from a place on. */
    void edit(int start, String text) {
        if (!isTyped(last())) states.add(new State(last().event, shown()));
        last().start = Math.min(last().start, start);
        last().shown = last().sent = text;
    }

    /** The event brings the text, or what becomes of it until the library takes the event. */
    PeerEvent send(PeerEvent event, boolean confirms) {
        State state = new State(event, shown());
        state.isConfirmed = confirms;
        states.add(state);
        return event.withTyping(() -> {
            if (states.contains(state)) states.subList(0, states.indexOf(state)).clear();
            return state.sent.split("\n", -1);
        });
    }

    /** The library sends all that it has. */
    void update(String text) {
        if (!text.equals(first().sent)) set(text, null, Integer.MAX_VALUE);
    }

    /**
     * The library has set a text in a callback of the event, or outside of all with null, when it had taken so many events. A
     * callback that sets another field's text again and again, as a live display does, answers all that it has let in.
     */
    void set(String text, PeerEvent event, int taken) {
        forgetUntil(event == null ? taken : event.place());
        if (event == setter && event != first().event) forgetUntil(taken);
        setter = event;

        String known = first().shown;
        boolean isBeginning = known.startsWith(text), follows = true;
        first().sent = text;
        first().isConfirmed = true;
        int start = NOWHERE;
        for (State state : states.subList(1, states.size())) {
            start = Math.min(start, state.start);
            follows = start >= known.length() && (isBeginning || state.shown.length() == known.length());
            if (follows) state.sent = text + state.shown.substring(known.length());
        }
        if (!follows) return;  // what the user sees
        for (State state : states) {
            state.shown = text + state.shown.substring(known.length());
            if (state.start != NOWHERE) state.start += text.length() - known.length();
        }
    }

    private void forgetUntil(int taken) {
        while (states.size() > 1 && (states.get(1).event == null || states.get(1).event.isAmongFirst(taken))) states.remove(0);
    }

    /** Whether the user may still change it. The others are what the library has or will get. */
    private boolean isTyped(State state) {
        return state != first() && !state.isConfirmed;
    }

    private State first() {
        return states.get(0);
    }

    private State last() {
        return states.get(states.size() - 1);
    }
}
