package com.tavrin.qv.peer;

import java.util.ArrayList;
import java.util.List;

/**
 * What is typed into a field while the callbacks of an earlier key run. They may set another text, as a chat does that empties
 * its field. What was typed meanwhile then stands behind that text, as if the keys had waited. For the event thread.
 */
final class TypedAhead {
    /** What the field held when it fired an event, until the callbacks of that event have run. */
    private static final class Sent {
        String text;
        boolean isDelivered;

        Sent(String text) {
            this.text = text;
        }
    }

    /** What the last event brings now, and what the field is to show. Both begin with the text that was set. */
    record Result(String sent, String shown) {}

    private final List<Sent> unanswered = new ArrayList<>();

    /** The event brings the field's text as it is when the library takes it, or none. */
    PeerEvent addTo(PeerEvent event, String text, boolean bringsText) {
        Sent sent = new Sent(text);
        unanswered.add(sent);
        return event.whenFinished(() -> unanswered.remove(sent)).withTyping(() -> {
            sent.isDelivered = true;
            return bringsText ? sent.text.split("\n", -1) : null;
        });
    }

    /** A text has been set while the field showed another. */
    Result follow(String set, String shown) {
        int answered = unanswered.size() - 1;
        while (answered >= 0 && !unanswered.get(answered).isDelivered) --answered;
        if (answered < 0) return new Result(set, set);
        String text = set, before = unanswered.get(answered).text;
        for (int i = 0; i < unanswered.size(); ++i) {
            Sent sent = unanswered.get(i);
            if (i > answered) {
                text += added(before, sent.text);
                before = sent.text;
            }
            sent.text = text;
        }
        return new Result(text, text + added(before, shown));
    }

    private static String added(String before, String after) {
        int start = 0, end = 0, shorter = Math.min(before.length(), after.length());
        while (start < shorter && before.charAt(start) == after.charAt(start)) ++start;
        while (end < shorter - start && before.charAt(before.length() - 1 - end) == after.charAt(after.length() - 1 - end)) ++end;
        return after.substring(start, after.length() - end);
    }
}
