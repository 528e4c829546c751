import java.awt.Window;
import javax.swing.SwingUtilities;

/** A program in Java that draws with the library. See embedding_test.cpp. Usage: java Embedding.java MODULE [swing] */
public class Embedding {
    static native int drawGlass(boolean inFrame);

    public static void main(String[] arguments) throws Exception {
        System.load(arguments[0]);
        Runnable draw = () -> System.out.printf("%06x", drawGlass(true));
        if (arguments.length > 1) {
            SwingUtilities.invokeAndWait(draw);
        } else {
            draw.run();
        }
        for (Window window : Window.getWindows()) System.out.print(" " + window.getClass().getSimpleName());
        System.exit(0);
    }
}
