package zevratest;

import java.util.zip.Deflater;

/** Works on a thread of its own, which has nothing to do with the display. */
public class Packer {
    private final Thread worker = new Thread(() -> {
        Deflater packer = new Deflater();
        packer.setInput(new byte[100]);
        packer.deflate(new byte[100]);
        packer.end();
    });

    public Packer() throws InterruptedException {
        worker.setDaemon(true);
        worker.start();
        worker.join(20_000);
    }

    public boolean isDone() {
        return !worker.isAlive();
    }
}
