package zevratest;

import com.tavrin.qv.GObject;
import com.tavrin.qv.peer.Peer;
import com.tavrin.qv.peer.PeerEvent;
import com.tavrin.qv.util.EventChannel;
import com.tavrin.qv.util.EventThread;
import java.awt.Component;
import java.awt.EventQueue;
import javax.swing.JPanel;

/** A peer for the tests of the bridge, found through CLASSPATH. */
public class Probe extends Peer {
    public static final int ANSWER = 42;
    public int count = 7;

    public static class Panel extends JPanel {
        public final boolean madeOnEventThread = EventQueue.isDispatchThread();

        public double halfOnEventThread(int number) {
            return EventQueue.isDispatchThread() ? number / 2.0 : 0;
        }

        public void sleep(int milliseconds) throws InterruptedException {
            Thread.sleep(milliseconds);
        }
    }

    public Probe() {
        super("Poked");
    }

    @Override
    public Component getComponent() {
        return null;
    }

    public PeerEvent poke(int row) {
        PeerEvent event = new PeerEvent("Poked").withCell(row, 0, null);
        return EventThread.query(() -> {
            fire(event);
            return event;
        }, null);
    }

    public void pokeAsChange() {
        change(() -> fire(new PeerEvent("Poked")));
    }

    public static String join(boolean z, byte b, char c, short s, int i, long j, float f, double d, String text) {
        return z + " " + b + " " + c + " " + s + " " + i + " " + j + " " + f + " " + d + " " + text;
    }

    public static void throwOnEventThread() {
        EventThread.post(() -> {
            throw new IllegalStateException("100%s wrong");
        });
    }

    public static void sendFromOwnThread(int type, int argument) {
        new Thread(() -> EventChannel.sendUserEvent(type, argument)).start();
    }

    public static Object getOnEventThread(GObject object, String property) {
        return EventThread.query(() -> object.get(property), null);
    }
}
