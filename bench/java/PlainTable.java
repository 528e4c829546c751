import java.awt.Dimension;
import java.awt.EventQueue;
import java.awt.Graphics;
import java.awt.Toolkit;
import java.util.concurrent.CountDownLatch;
import javax.swing.JFrame;
import javax.swing.JScrollPane;
import javax.swing.JTable;
import javax.swing.table.AbstractTableModel;

/** The yardstick for tables: shows a square table of numbers and ends. Argument: the number of its rows. */
public final class PlainTable {
    public static void main(String[] arguments) throws Exception {
        int size = Integer.parseInt(arguments[0]);
        double[] numbers = new double[size * size];
        for (int i = 0; i < numbers.length; ++i) numbers[i] = (i + 1) / 7.0;
        CountDownLatch painted = new CountDownLatch(1);
        EventQueue.invokeAndWait(() -> {
            JTable table = new JTable(new AbstractTableModel() {
                @Override public int getRowCount() { return size; }
                @Override public int getColumnCount() { return size; }
                @Override public Class<?> getColumnClass(int column) { return Double.class; }
                @Override public Object getValueAt(int row, int column) { return numbers[column * size + row]; }
            }) {
                @Override
                protected void paintComponent(Graphics graphics) {
                    super.paintComponent(graphics);
                    painted.countDown();
                }
            };
            table.setAutoResizeMode(JTable.AUTO_RESIZE_OFF);
            JScrollPane pane = new JScrollPane(table);
            pane.setPreferredSize(new Dimension(800, 600));
            JFrame frame = new JFrame();
            frame.add(pane);
            frame.pack();
            frame.setVisible(true);
        });
        painted.await();
        EventQueue.invokeAndWait(Toolkit.getDefaultToolkit()::sync);
        Runtime.getRuntime().halt(0);
    }
}
