import java.awt.Dimension;
import java.awt.EventQueue;
import java.awt.Graphics;
import java.awt.Toolkit;
import java.awt.image.BufferedImage;
import java.awt.image.DataBufferInt;
import java.util.Arrays;
import java.util.concurrent.CountDownLatch;
import javax.swing.JButton;
import javax.swing.JComponent;
import javax.swing.JFrame;

/** The yardstick of java_frame_bench. Arguments: width, height, how many pictures follow the first, and perhaps how many buttons. */
public final class PlainFrame {
    private static JComponent canvas;

    public static void main(String[] arguments) throws Exception {
        int width = Integer.parseInt(arguments[0]), height = Integer.parseInt(arguments[1]);
        BufferedImage picture = new BufferedImage(width, height, BufferedImage.TYPE_INT_RGB);
        CountDownLatch painted = new CountDownLatch(1);
        EventQueue.invokeAndWait(() -> {
            canvas = new JComponent() {
                @Override
                protected void paintComponent(Graphics graphics) {
                    graphics.drawImage(picture, 0, 0, null);
                    painted.countDown();
                }
            };
            canvas.setOpaque(true);
            for (int i = 0; arguments.length > 3 && i < Integer.parseInt(arguments[3]); ++i) {
                canvas.add(new JButton("Button")).setBounds(i % 20 * 50, i / 20 * 20, 50, 20);
            }
            canvas.setPreferredSize(new Dimension(width, height));
            JFrame frame = new JFrame();
            frame.add(canvas);
            frame.pack();
            frame.setVisible(true);
        });
        painted.await();
        EventQueue.invokeAndWait(Toolkit.getDefaultToolkit()::sync);
        int[] pixels = ((DataBufferInt) picture.getRaster().getDataBuffer()).getData();
        for (int i = Integer.parseInt(arguments[2]); i > 0; --i) {
            Arrays.fill(pixels, i);
            EventQueue.invokeAndWait(() -> {
                canvas.paintImmediately(0, 0, width, height);
                Toolkit.getDefaultToolkit().sync();
            });
        }
        Runtime.getRuntime().halt(0);
    }
}
