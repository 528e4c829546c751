package zevratest;

import com.tavrin.qv.peer.ChildArea;
import com.tavrin.qv.peer.FigurePeer;
import com.tavrin.qv.peer.Peer;
import com.tavrin.qv.peer.PeerEvent;
import java.awt.Color;
import java.awt.Component;
import java.awt.Dimension;
import java.awt.Graphics;
import javax.swing.JPanel;

/** A red peer that lies on a figure's canvas or among its tool bars, and takes made-up keys. */
public class Patch extends Peer {
    private JPanel panel;
    public volatile int keyCode, paintCount;

    public Patch() {
        change(() -> {
            panel = new JPanel() {
                @Override
                protected void paintComponent(Graphics graphics) {
                    super.paintComponent(graphics);
                    ++paintCount;
                }
            };
            panel.setBackground(Color.RED);
        });
    }

    @Override
    public Component getComponent() {
        return panel;
    }

    @Override
    protected boolean takeSimulatedInput(PeerEvent input) {
        if (input.getID() != PeerEvent.KEY_PRESSED) return false;
        keyCode = input.getKeyCode();
        input.finish();
        return true;
    }

    public void addTo(FigurePeer figure, double left, double lowerEdge, double width, double height) {
        change(() -> {
            panel.setBounds(ChildArea.boundsOf(left, lowerEdge, width, height));
            figure.getChildArea().attach(panel, -1);
        });
    }

    public void addAsBar(FigurePeer figure, int height) {
        change(() -> {
            panel.setPreferredSize(new Dimension(10, height));
            figure.getToolBarArea().add(panel);
            figure.barsChanged();
        });
    }
}
