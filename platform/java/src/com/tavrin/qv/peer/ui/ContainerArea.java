package com.tavrin.qv.peer.ui;

import com.tavrin.qv.peer.ChildArea;
import com.tavrin.qv.peer.FigurePeer;
import java.awt.Graphics;
import java.awt.Rectangle;
import java.awt.image.BufferedImage;
import java.awt.image.DataBufferInt;

/**
 * The inside of a container. The library draws the axes in it but not the container itself, so the area shows the
 * figure's picture with its own background colour in place of the figure's. Without a colour it takes its parent's.
 */
class ContainerArea extends ChildArea {
    private static final int RGB = 0xffffff;

    ContainerArea() {
        setOpaque(true);
    }

    @Override
    protected void paintComponent(Graphics graphics) {
        FigurePeer figure = FigurePeer.of(this);
        Rectangle part = new Rectangle(getSize()).intersection(graphics.getClipBounds());
        if (!isOpaque() || figure == null || part.isEmpty()) return;
        int ours = getBackground().getRGB() & RGB, figures = figure.getChildArea().getBackground().getRGB() & RGB;

        BufferedImage image = new BufferedImage(part.width, part.height, BufferedImage.TYPE_INT_RGB);
        Graphics inImage = image.createGraphics();
        inImage.setColor(getBackground());
        inImage.fillRect(0, 0, part.width, part.height);
        inImage.translate(-part.x, -part.y);
        super.paintComponent(inImage);
        inImage.dispose();
        int[] pixels = ((DataBufferInt) image.getRaster().getDataBuffer()).getData();
        for (int i = 0; i < pixels.length; ++i) {
            if ((pixels[i] & RGB) == figures) pixels[i] = ours;
        }
        graphics.drawImage(image, part.x, part.y, null);
    }
}
