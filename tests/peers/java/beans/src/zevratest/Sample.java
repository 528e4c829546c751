package zevratest;

import java.awt.Color;
import java.awt.Font;
import java.awt.Point;
import java.awt.Rectangle;
import java.util.EventListener;
import java.util.EventObject;
import java.util.List;
import java.util.concurrent.CopyOnWriteArrayList;

/** A bean with a property of each type code, and events that come from a thread of its own. */
public class Sample {
    public static class Tick extends EventObject {
        public static final int FIRST = 1, SECOND = 2;
        public final int a;
        public final String b = "text";
        public final boolean flag = true;
        public final Color color = Color.RED;
        public final Point point = new Point(40000, 2);
        public final String[] names = {"ab", "cd"};
        public final Rectangle box = new Rectangle(1, 2, 3, 4);
        public final Object nothing = null;

        public Tick(Object source, int number) {
            super(source);
            a = number;
        }
    }

    public interface TickListener extends EventListener {
        void tick(Tick event);
        void Change(Tick event);
        void change(Tick event);
    }

    public interface WatchListener extends EventListener {
        void change(Tick event);
    }

    private final List<TickListener> listeners = new CopyOnWriteArrayList<>();
    private byte tiny;
    private boolean flag;
    private char letter;
    private short small;
    private int count = 7;
    private long large;
    private float ratio;
    private double level = 0.5;
    private String text = "first";
    private Color color;
    private Point point;
    private Rectangle box;
    private double[] vector;
    private double[][] matrix;
    private String[] names;
    private Object anything;
    private Font font;
    private Font[] fonts;
    private String levelMode = "kept";
    private int userData;
    private int[] counts;
    private char[] letters;
    private boolean[] flags;
    private Byte boxedTiny;
    private Boolean boxedFlag;
    private Character boxedLetter;
    private Short boxedSmall;
    private Integer boxedCount;
    private Long boxedLarge;
    private Float boxedRatio;
    private Double boxedLevel;

    public void addTickListener(TickListener listener) { listeners.add(listener); }
    public void removeTickListener(TickListener listener) { listeners.remove(listener); }
    public void addWatchListener(WatchListener listener) { throw new IllegalStateException("no watchers"); }
    public void removeWatchListener(WatchListener listener) {}
    public int getListenerCount() { return listeners.size(); }

    /** Returns when another thread has fired the event. */
    public void setFire(int number) throws InterruptedException {
        Thread thread = new Thread(() -> listeners.forEach(listener -> listener.tick(new Tick(this, number))));
        thread.start();
        thread.join();
    }

    public Sample getSelf() { return this; }

    /** The three kinds of stored value take different ways through the dictionary. */
    public static class Failing {
        public int getCount() { throw new IllegalStateException("100%s"); }
        public void setCount(int value) { getCount(); }
        public double getLevel() { return getCount(); }
        public void setLevel(double value) { getCount(); }
        public String getText() { return "" + getCount(); }
        public void setText(String value) { getCount(); }
    }

    public int[] getCounts() { return counts; }
    public void setCounts(int[] value) { counts = value; }
    public char[] getLetters() { return letters; }
    public void setLetters(char[] value) { letters = value; }
    public boolean[] getFlags() { return flags; }
    public void setFlags(boolean[] value) { flags = value; }
    public byte getTiny() { return tiny; }
    public void setTiny(byte value) { tiny = value; }
    public boolean getFlag() { return flag; }
    public void setFlag(boolean value) { flag = value; }
    public char getLetter() { return letter; }
    public void setLetter(char value) { letter = value; }
    public short getSmall() { return small; }
    public void setSmall(short value) { small = value; }
    public int getCount() { return count; }
    public void setCount(int value) { count = value; }
    public long getLarge() { return large; }
    public void setLarge(long value) { large = value; }
    public float getRatio() { return ratio; }
    public void setRatio(float value) { ratio = value; }
    public double getLevel() { return level; }
    public void setLevel(double value) { level = value; }
    public String getText() { return text; }
    public void setText(String value) { text = value; }
    public Color getColor() { return color; }
    public void setColor(Color value) { color = value; }
    public Point getPoint() { return point; }
    public void setPoint(Point value) { point = value; }
    public Rectangle getBox() { return box; }
    public void setBox(Rectangle value) { box = value; }
    public double[] getVector() { return vector; }
    public void setVector(double[] value) { vector = value; }
    public double[][] getMatrix() { return matrix; }
    public void setMatrix(double[][] value) { matrix = value; }
    public String[] getNames() { return names; }
    public void setNames(String[] value) { names = value; }
    public Object getAnything() { return anything; }
    public void setAnything(Object value) { anything = value; }
    public Font getFont() { return font; }
    public void setFont(Font value) { font = value; }
    public Font[] getFonts() { return fonts; }
    public void setFonts(Font[] value) { fonts = value; }
    public String getLevelMode() { return levelMode; }
    public void setLevelMode(String value) { levelMode = value; }
    public int getUserData() { return userData; }
    public void setUserData(int value) { userData = value; }
    public Byte getBoxedTiny() { return boxedTiny; }
    public void setBoxedTiny(Byte value) { boxedTiny = value; }
    public Boolean getBoxedFlag() { return boxedFlag; }
    public void setBoxedFlag(Boolean value) { boxedFlag = value; }
    public Character getBoxedLetter() { return boxedLetter; }
    public void setBoxedLetter(Character value) { boxedLetter = value; }
    public Short getBoxedSmall() { return boxedSmall; }
    public void setBoxedSmall(Short value) { boxedSmall = value; }
    public Integer getBoxedCount() { return boxedCount; }
    public void setBoxedCount(Integer value) { boxedCount = value; }
    public Long getBoxedLarge() { return boxedLarge; }
    public void setBoxedLarge(Long value) { boxedLarge = value; }
    public Float getBoxedRatio() { return boxedRatio; }
    public void setBoxedRatio(Float value) { boxedRatio = value; }
    public Double getBoxedLevel() { return boxedLevel; }
    public void setBoxedLevel(Double value) { boxedLevel = value; }
}
