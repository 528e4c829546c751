package com.tavrin.qv.peer.ui;

import com.tavrin.qv.peer.ChildArea;
import com.tavrin.qv.util.Fonts;
import java.awt.Color;
import java.util.function.Consumer;

/** A uipanel. */
public final class UIPanelPeer extends UIContainerPeer {
    @Override
    ChildArea makeArea() {
        return new PanelArea();
    }

    public void setForegroundColor(Color color) {
        decorate(panel -> panel.setForeground(color));
    }

    public void setHighlightColor(Color color) {
        decorate(panel -> panel.highlight = color);
    }

    public void setShadowColor(Color color) {
        decorate(panel -> panel.shadow = color);
    }

    public void setTitle(String[] lines) {
        decorate(panel -> panel.title = lines != null ? lines : new String[0]);
    }

    public void setTitlePosition(int code) {
        decorate(panel -> panel.titlePosition = code);
    }

    public void setFont(String family, double points, int angle, int weight) {
        decorate(panel -> panel.setFont(Fonts.of(family, points, angle, weight)));
    }

    public void setBorderType(int code) {
        decorate(panel -> panel.borderType = PanelArea.BorderType.values()[code]);
    }

    public void setBorderWidth(int pixels) {
        decorate(panel -> panel.borderWidth = pixels);
    }

    private void decorate(Consumer<PanelArea> step) {
        change(() -> {
            step.accept((PanelArea) getChildArea());
            getChildArea().repaint();
        });
    }
}
