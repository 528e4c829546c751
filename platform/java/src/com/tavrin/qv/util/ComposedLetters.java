package com.tavrin.qv.util;

import static java.text.CharacterIterator.DONE;

import java.awt.AWTEvent;
import java.awt.Component;
import java.awt.EventQueue;
import java.awt.KeyboardFocusManager;
import java.awt.Window;
import java.awt.event.FocusEvent;
import java.awt.event.InputMethodEvent;
import java.awt.event.KeyEvent;
import java.awt.event.MouseEvent;
import java.awt.im.InputContext;
import java.awt.im.InputMethodRequests;
import java.text.AttributedCharacterIterator;
import javax.swing.JTextField;
import javax.swing.SwingUtilities;

/**
 * Letters that are composed of several keys, or come from an input method. The toolkit ties them to a component: it drops an
 * accent if the keyboard moves before the letter follows, and sends what is complete past the keys that wait. So it is told
 * that the whole window is one component, and the letters are typed from here, as keys are. What an input method is composing
 * when the user clicks, or when the keyboard moves, is typed where it is shown.
 */
public final class ComposedLetters extends InputContext {
    /** The window's. Without any, an input method would show elsewhere what is being composed. */
    public static final InputMethodRequests REQUESTS = new JTextField().getInputMethodRequests();

    private static final class Display extends EventQueue {
        /** As if the event had come from the display. */
        void send(KeyEvent key) {
            dispatchEvent(key);
        }
    }

    private final Display display = new Display();
    private final Window window;
    private final InputContext toolkit;
    private boolean isActive;       // the toolkit knows that the window has the keyboard
    private Component composer;     // shows what is being composed
    private String composed = "";
    private String ended = "";      // the last composition that was typed from here; some input methods then type it, too

    public ComposedLetters(Window window, InputContext toolkit) {
        this.window = window;
        this.toolkit = toolkit;
    }

    @Override
    public void dispatchEvent(AWTEvent event) {
        if (event.getID() == MouseEvent.MOUSE_PRESSED || event.getID() == FocusEvent.FOCUS_LOST) typeComposed();
        // Input methods that show in a window of their own what is being composed end it only when the keyboard moves.
        if (event.getID() == MouseEvent.MOUSE_PRESSED && isActive) {
            toolkit.dispatchEvent(new FocusEvent(window, FocusEvent.FOCUS_LOST, true));
            toolkit.dispatchEvent(new FocusEvent(window, FocusEvent.FOCUS_GAINED, true));
        }
        if (event instanceof FocusEvent move) {
            if (isActive && isWithinWindow(move)) return;
            isActive = move.getID() == FocusEvent.FOCUS_GAINED;
            toolkit.dispatchEvent(new FocusEvent(window, move.getID(), move.isTemporary()));
        } else if (event instanceof InputMethodEvent text && text.getSource() == window) {
            take(text);
        } else {
            toolkit.dispatchEvent(event);
        }
    }

    /** The toolkit would be without the keyboard for a moment, and an accent that is typed then would be lost. */
    private boolean isWithinWindow(FocusEvent move) {
        Component other = move.getOppositeComponent();
        return other != null && SwingUtilities.getWindowAncestor(other) == window;
    }

    private void typeComposed() {
        if (composed.isEmpty() || composer == null) return;
        ended = composed;
        composed = "";
        composer.dispatchEvent(
            new InputMethodEvent(composer, InputMethodEvent.INPUT_METHOD_TEXT_CHANGED, null, 0, null, null));
        for (char letter : ended.toCharArray())
            KeyboardFocusManager.getCurrentKeyboardFocusManager().redispatchEvent(composer, keyOf(letter, composer));
        toolkit.endComposition();
    }

    private void take(InputMethodEvent event) {
        String text = textOf(event);
        int letters = event.getCommittedCharacterCount();
        boolean isTyped = text.equals(ended);
        if (!text.isEmpty()) ended = "";
        composed = text.substring(letters);
        if (letters == 0 || !composed.isEmpty()) {
            show(event, event.getText(), letters);
        } else if (!isTyped) {
            show(event, null, 0);
            for (char letter : text.toCharArray()) display.send(keyOf(letter, window));
        }
    }

    private static KeyEvent keyOf(char letter, Component receiver) {
        long time = KeyboardFocus.timeAfterInput();  // that of an input method's event comes from another clock
        return new KeyEvent(receiver, KeyEvent.KEY_TYPED, time, 0, KeyEvent.VK_UNDEFINED, letter);
    }

    private static String textOf(InputMethodEvent event) {
        StringBuilder letters = new StringBuilder();
        AttributedCharacterIterator text = event.getText();
        for (char letter = text == null ? DONE : text.first(); letter != DONE; letter = text.next()) letters.append(letter);
        return letters.toString();
    }

    /** Shows what is being composed; null for no more. */
    private void show(InputMethodEvent event, AttributedCharacterIterator text, int letters) {
        Component owner = KeyboardFocusManager.getCurrentKeyboardFocusManager().getFocusOwner();
        composer = owner;
        if (owner == null) return;
        owner.dispatchEvent(
            new InputMethodEvent(owner, event.getID(), text, letters, event.getCaret(), event.getVisiblePosition()));
    }

    @Override
    public void endComposition() {
        toolkit.endComposition();
    }

    @Override
    public void removeNotify(Component component) {
        if (component == window) toolkit.removeNotify(window);
    }
}
