package zevratest;

/** Ends the process as a careless bean would. */
public class Quitter {
    public Quitter(int status) {
        System.exit(status);
    }
}
