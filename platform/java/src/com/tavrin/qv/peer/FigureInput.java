package com.tavrin.qv.peer;

import com.tavrin.qv.util.EventChannel;
import com.tavrin.qv.util.WaitingKeys;
import java.awt.Component;
import java.awt.KeyEventPostProcessor;
import java.awt.Point;
import java.awt.Toolkit;
import java.awt.event.InputEvent;
import java.awt.event.KeyEvent;
import java.awt.event.MouseAdapter;
import java.awt.event.MouseEvent;
import java.awt.event.MouseWheelEvent;
import javax.swing.SwingUtilities;

/** Sends the input on a figure's canvas to the library. The other end is frame_input.cpp. */
final class FigureInput extends MouseAdapter {
    // The event types and modifiers of events.h
    static final int BUTTON_DOWN = 3, BUTTON_UP = 4, MOTION = 5, SCROLL = 6, CLOSE = 9, ACTIVATE = 10, DEACTIVATE = 11,
                     ACCELERATOR = 12, KEY_DOWN = 16, KEY_UP = 17;
    private static final int CONTROL = 1, SHIFT = 2, ALT = 4, CAPS_LOCK = 0x10, NUM_LOCK = 0x20, SCROLL_LOCK = 0x40;

    /**
     * Control with a character that the focused component has not used is an accelerator. On the canvas the window layer
     * makes one of the key event itself.
     */
    static final class Accelerators implements KeyEventPostProcessor {
        @Override
        public boolean postProcessKeyEvent(KeyEvent key) {
            if (key.getID() != KeyEvent.KEY_PRESSED || key.isConsumed() || !key.isControlDown()) return false;
            FigurePeer figure = FigurePeer.of(key.getComponent());
            if (figure == null || key.getComponent() == figure.getChildArea()) return false;
            int character = characterOf(key);
            if (character == 0) return false;
            PeerEvent chosen = new PeerEvent(MenuPeer.MENU_ACTION).whenFinished(WaitingKeys.holdForMenuItem());
            figure.input.send(ACCELERATOR, chosen, 0, 0, 0, character, 0);
            return false;
        }

        /** Control turns letters and some other characters into control codes. The key's code then names them. */
        private static int characterOf(KeyEvent key) {
            if (key.getKeyChar() > ' ' && key.getKeyChar() <= '~') return key.getKeyChar();
            int code = key.getKeyCode();
            return code >= KeyEvent.VK_COMMA && code <= KeyEvent.VK_CLOSE_BRACKET ? Character.toLowerCase(code) : 0;
        }
    }

    boolean keepsTab;  // for the figure's callbacks

    private final long figureNumber;
    private final Component canvas;
    private final KeyReports keys = new KeyReports() {
        @Override
        void report(int id, KeyEvent key) {
            sendKey(id == KeyEvent.KEY_PRESSED ? KEY_DOWN : KEY_UP, key);
            if (!keepsTab && !key.isControlDown() && !key.isAltDown()) leadOn(canvas, key);
        }
    };
    private int clicks, clicksBeforeMenu;

    FigureInput(long figureNumber, Component canvas) {
        this.figureNumber = figureNumber;
        this.canvas = canvas;
        canvas.addMouseListener(this);
        canvas.addMouseMotionListener(this);
        canvas.addMouseWheelListener(this);
        canvas.addKeyListener(keys);
        canvas.setFocusable(true);
        canvas.setFocusTraversalKeysEnabled(false);  // so that Tab arrives
    }

    void sendWindowEvent(int type) {
        send(type, null, 0, 0, 0, 0, 0);
    }

    /** The click that opened a context menu is not the first half of a double click. */
    void contextMenuOpens() {
        clicksBeforeMenu = clicks;
    }

    /** Also for the events of components on the canvas. */
    void sendPointerEvent(MouseEvent event) {
        int button = event.getButton();
        switch (event.getID()) {
            case MouseEvent.MOUSE_PRESSED -> {
                clicks = event.getClickCount();
                if (clicks <= clicksBeforeMenu) clicksBeforeMenu = 0;
                sendButton(BUTTON_DOWN, event, button);
            }
            case MouseEvent.MOUSE_RELEASED -> sendButton(BUTTON_UP, event, button);
            case MouseEvent.MOUSE_MOVED, MouseEvent.MOUSE_DRAGGED -> sendButton(MOTION, event, heldButton(event));
            case MouseEvent.MOUSE_WHEEL -> {
                MouseWheelEvent wheel = (MouseWheelEvent) event;
                sendAt(SCROLL, wheel, wheel.getWheelRotation(), wheel.getScrollAmount());
            }
            default -> { }
        }
    }

    @Override
    public void mousePressed(MouseEvent event) {
        canvas.requestFocusInWindow();
        sendPointerEvent(event);
    }

    @Override
    public void mouseReleased(MouseEvent event) {
        sendPointerEvent(event);
    }

    @Override
    public void mouseMoved(MouseEvent event) {
        sendPointerEvent(event);
    }

    @Override
    public void mouseDragged(MouseEvent event) {
        sendPointerEvent(event);
    }

    @Override
    public void mouseWheelMoved(MouseWheelEvent event) {
        sendPointerEvent(event);
    }

    /** A key of another component. */
    void take(KeyEvent key) {
        switch (key.getID()) {
            case KeyEvent.KEY_PRESSED -> keys.keyPressed(key);
            case KeyEvent.KEY_TYPED -> keys.keyTyped(key);
            default -> keys.keyReleased(key);
        }
    }

    private void sendKey(int type, KeyEvent key) {
        String character = key.getKeyChar() == KeyEvent.CHAR_UNDEFINED ? null : String.valueOf(key.getKeyChar());
        send(type, character, 0, 0, modifiersOf(key) | lockModifiers(), key.getKeyCode(), 0);
    }

    private void sendButton(int type, MouseEvent event, int button) {
        if (button <= MouseEvent.BUTTON3) sendAt(type, event, button, event.getClickCount() - clicksBeforeMenu);
    }

    private void sendAt(int type, MouseEvent event, int what, int count) {
        Point point = SwingUtilities.convertPoint(event.getComponent(), event.getPoint(), canvas);
        send(type, null, point.x, point.y, modifiersOf(event), what, count);
    }

    private void send(int type, Object data, int x, int y, int modifiers, int what, int count) {
        if (type == BUTTON_DOWN || type == SCROLL || type == ACCELERATOR || type == CLOSE) InputPeer.confirmTypingBefore(null);
        EventChannel.send(EventChannel.Kind.FRAME_INPUT, figureNumber, data, type, x, y, modifiers, what, count);
    }

    private static int heldButton(MouseEvent event) {
        for (int button = MouseEvent.BUTTON1; button <= MouseEvent.BUTTON3; ++button) {
            if ((event.getModifiersEx() & InputEvent.getMaskForButton(button)) != 0) return button;
        }
        return 0;
    }

    private static int lockModifiers() {
        return (isLocked(KeyEvent.VK_CAPS_LOCK) ? CAPS_LOCK : 0) | (isLocked(KeyEvent.VK_NUM_LOCK) ? NUM_LOCK : 0)
            | (isLocked(KeyEvent.VK_SCROLL_LOCK) ? SCROLL_LOCK : 0);
    }

    private static boolean isLocked(int key) {
        try {
            return Toolkit.getDefaultToolkit().getLockingKeyState(key);
        } catch (UnsupportedOperationException noSuchKey) {
            return false;
        }
    }

    private static int modifiersOf(InputEvent event) {
        int mask = event.getModifiersEx();
        return ((mask & InputEvent.CTRL_DOWN_MASK) != 0 ? CONTROL : 0)
            | ((mask & InputEvent.SHIFT_DOWN_MASK) != 0 ? SHIFT : 0) | ((mask & InputEvent.ALT_DOWN_MASK) != 0 ? ALT : 0);
    }
}
