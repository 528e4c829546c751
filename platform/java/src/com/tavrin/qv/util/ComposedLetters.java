package com.tavrin.qv.util;

import java.awt.AWTEvent;
import java.awt.Component;
import java.awt.EventQueue;
import java.awt.KeyboardFocusManager;
import java.awt.Window;
import java.awt.event.FocusEvent;
import java.awt.event.InputMethodEvent;
import java.awt.event.KeyEvent;
import java.awt.im.InputContext;
import java.awt.im.InputMethodRequests;
import java.text.AttributedCharacterIterator;
import java.text.CharacterIterator;
import javax.swing.JTextField;
import javax.swing.SwingUtilities;

/**
 * Letters that are composed of several keys, or come from an input method. The toolkit ties them to a component: it drops an
 * accent if the keyboard moves before the letter follows, and sends what is complete past the keys that wait. So it is told
 * that the whole window is one component, and the letters are typed from here, as keys are.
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
    private boolean isActive;  // the toolkit knows that the window has the keyboard

    public ComposedLetters(Window window, InputContext toolkit) {
        this.window = window;
        this.toolkit = toolkit;
    }

    @Override
    public void dispatchEvent(AWTEvent event) {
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

    private void take(InputMethodEvent event) {
        AttributedCharacterIterator text = event.getText();
        int letters = event.getCommittedCharacterCount();
        if (letters == 0 || text.getEndIndex() - text.getBeginIndex() > letters) {
            show(event, text, letters);
            return;
        }
        show(event, null, 0);
        for (char letter = text.first(); letter != CharacterIterator.DONE; letter = text.next()) {
            long time = KeyboardFocus.timeAfterInput();  // that of the event comes from another clock
            display.send(new KeyEvent(window, KeyEvent.KEY_TYPED, time, 0, KeyEvent.VK_UNDEFINED, letter));
        }
    }

    /** Shows what is being composed; null for no more. */
    private static void show(InputMethodEvent event, AttributedCharacterIterator text, int letters) {
        Component owner = KeyboardFocusManager.getCurrentKeyboardFocusManager().getFocusOwner();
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
