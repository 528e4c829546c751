package com.tavrin.qv.peer;

import com.tavrin.qv.util.Texts;
import java.awt.event.KeyEvent;
import javax.swing.AbstractButton;

/** A Label without its marks: two ampersands show one, and the last single one stands before the mnemonic. */
record MenuLabel(String text, int mnemonicIndex) {
    private static final int LONGEST = 1000;  // characters; a window has a greatest width

    static MenuLabel parse(String given) {
        String label = Texts.inOneLine(given);
        if (label.equals("&")) return new MenuLabel(" ", -1);
        StringBuilder text = new StringBuilder();
        int mnemonicIndex = -1;
        for (int i = 0; i < label.length() && text.length() < LONGEST; ++i) {
            if (label.charAt(i) != '&') {
                text.append(label.charAt(i));
            } else if (label.startsWith("&&", i)) {
                text.append(label.charAt(++i));
            } else {
                mnemonicIndex = text.length();
            }
        }
        boolean hasMnemonic = mnemonicIndex >= 0 && mnemonicIndex < text.length() && text.charAt(mnemonicIndex) != ' ';
        return new MenuLabel(text.toString(), hasMnemonic ? mnemonicIndex : -1);
    }

    void applyTo(AbstractButton item) {
        item.setText(text);
        item.setMnemonic(mnemonicIndex < 0 ? 0 : KeyEvent.getExtendedKeyCodeForChar(text.codePointAt(mnemonicIndex)));
        item.setDisplayedMnemonicIndex(mnemonicIndex);
    }
}
