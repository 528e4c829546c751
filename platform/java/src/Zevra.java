/**
 * The thread that loads the toolkit. The toolkit names the program after the class in which its thread began, and task
 * bars show that name (WM_CLASS), so this class is in no package and is only known by its name.
 */
public final class Zevra extends Thread {
    private final Runnable task;

    public Zevra(Runnable task) {
        super("toolkit start");
        this.task = task;
    }

    /** Overridden, because Thread's own method would be the one in which the thread began. */
    @Override
    public void run() {
        task.run();
    }
}
