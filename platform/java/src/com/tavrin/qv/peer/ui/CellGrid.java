package com.tavrin.qv.peer.ui;

import com.tavrin.qv.util.KeyboardFocus;
import java.awt.Color;
import java.awt.Dimension;
import java.awt.FontMetrics;
import java.awt.event.KeyEvent;
import java.awt.event.MouseEvent;
import java.util.Arrays;
import java.util.EventObject;
import java.util.Set;
import javax.swing.Action;
import javax.swing.DefaultListSelectionModel;
import javax.swing.JTable;
import javax.swing.JTextField;
import javax.swing.KeyStroke;
import javax.swing.SwingUtilities;
import javax.swing.event.ChangeEvent;
import javax.swing.event.ListSelectionEvent;
import javax.swing.table.DefaultTableColumnModel;
import javax.swing.table.JTableHeader;
import javax.swing.table.TableCellEditor;
import javax.swing.table.TableCellRenderer;
import javax.swing.table.TableColumn;
import javax.swing.table.TableColumnModel;

/** The cells of a table with the names of its columns: their sizes, their editors and their selection. */
final class CellGrid extends JTable {
    private static final int USUAL_WIDTH = 75, WIDEST_AUTOMATIC = 300, WIDEST = 1 << 14;
    private static final int LARGEST = 1 << 30;  // pixels of the whole grid in each direction, so that no sum overflows
    private static final int MOST_MEASURED = 500, MOST_MEASURED_ROWS = 50;  // cells that decide automatic widths
    private static final int ROW_PADDING = 4;
    private static final Set<String> TEXT_COMMANDS = Set.of("selectAll", "copy", "cut", "paste");
    private static final Color GRID_COLOR = new Color(0xdcdcdc);

    final CellRenderer renderer;
    final CellEditors.Text textEditor = new CellEditors.Text();
    Object[] widths;  // for each column a Double in pixels, or anything else for automatic; may be null
    Runnable selectionListener;  // runs for each step of a change: for the rows, and for the columns

    private final CellModel cells;
    private final CellEditors.Search search = new CellEditors.Search();

    CellGrid(CellModel cells) {
        super(cells, new DefaultTableColumnModel());
        this.cells = cells;
        renderer = new CellRenderer(cells);
        setAutoResizeMode(AUTO_RESIZE_OFF);
        setCellSelectionEnabled(true);
        setGridColor(GRID_COLOR);
        putClientProperty("terminateEditOnFocusLost", Boolean.TRUE);
        getTableHeader().setDefaultRenderer(new HeaderLabel());
    }

    @Override
    protected JTableHeader createDefaultTableHeader() {
        return new JTableHeader(columnModel) {
            @Override
            public Dimension getPreferredSize() {
                return new Dimension(columnModel.getTotalColumnWidth(), getRowHeight() + ROW_PADDING / 2);
            }
        };
    }

    /** Swing would put the header into the scroll pane only while the table is in a window. */
    @Override
    protected void configureEnclosingScrollPane() {}

    @Override
    protected void unconfigureEnclosingScrollPane() {}

    @Override
    public void valueChanged(ListSelectionEvent event) {
        super.valueChanged(event);
        if (selectionListener != null) selectionListener.run();
    }

    @Override
    public void columnSelectionChanged(ListSelectionEvent event) {
        super.columnSelectionChanged(event);
        if (selectionListener != null) selectionListener.run();
    }

    /** This is what Swing copies to the clipboard. To paint and to edit a cell, the model is read. */
    @Override
    public Object getValueAt(int row, int column) {
        return cells.editText(row, convertColumnIndexToModel(column));
    }

    boolean isSelecting() {
        return getSelectionModel().getValueIsAdjusting() || getColumnModel().getSelectionModel().getValueIsAdjusting();
    }

    /** A row and a column of Data; -1 for none. */
    record Cell(int row, int column) {}

    /** The cell that the keys start from. */
    Cell currentCell() {
        int column = getColumnModel().getSelectionModel().getLeadSelectionIndex();
        return new Cell(getSelectionModel().getLeadSelectionIndex(), convertColumnIndexToModel(column));
    }

    /** Does not select it. */
    void setCurrentCell(Cell cell) {
        int column = convertColumnIndexToView(cell.column);
        if (!has(cell.row, column)) return;
        ((DefaultListSelectionModel) getSelectionModel()).moveLeadSelectionIndex(cell.row);
        ((DefaultListSelectionModel) getColumnModel().getSelectionModel()).moveLeadSelectionIndex(column);
    }

    /** While the user drags a column, this ends an edit. The program's widths leave it alone. */
    @Override
    public void columnMarginChanged(ChangeEvent event) {
        if (getTableHeader().getResizingColumn() != null) {
            super.columnMarginChanged(event);
        } else {
            resizeAndRepaint();
        }
    }

    boolean hasEditedCell() {
        return has(getEditingRow(), getEditingColumn())
            && cells.data.has(getEditingRow(), convertColumnIndexToModel(getEditingColumn()));
    }

    boolean canGoOnEditing() {
        int row = getEditingRow(), column = getEditingColumn();
        if (!hasEditedCell() || !isCellEditable(row, column) || isCheckBox(row, column)) return false;
        Object[] choices = cells.choices(convertColumnIndexToModel(column));
        return getCellEditor() instanceof CellEditors.Choice list ? list.choices == choices : choices == null;
    }

    void cancelEdit() {
        if (isEditing()) getCellEditor().cancelCellEditing();
    }

    void fitRows() {
        int height = getFontMetrics(getFont()).getHeight() + ROW_PADDING;
        setRowHeight(Math.max(1, Math.min(height, LARGEST / (cells.getRowCount() + 1))));
    }

    /** Puts the columns into the order of Data and gives them their names and widths. */
    void makeColumns() {
        DefaultTableColumnModel columns = new DefaultTableColumnModel();
        columns.setColumnSelectionAllowed(true);
        for (int column = 0; column < cells.getColumnCount(); ++column) columns.addColumn(new TableColumn(column));
        fit(columns);
        int edited = isEditing() ? convertColumnIndexToModel(getEditingColumn()) : -1;
        setColumnModel(columns);
        setEditingColumn(edited);
    }

    void fitColumns() {
        fit(getColumnModel());
    }

    private void fit(TableColumnModel columns) {
        FontMetrics metrics = getFontMetrics(getFont());
        int count = columns.getColumnCount(), widest = Math.min(WIDEST, LARGEST / (count + 1));
        int measuredRows = Math.min(cells.getRowCount(), Math.min(MOST_MEASURED_ROWS, MOST_MEASURED / (count + 1)));
        for (int i = 0; i < count; ++i) {
            TableColumn column = columns.getColumn(i);
            int index = column.getModelIndex();
            boolean isGiven = widths != null && index < widths.length && widths[index] instanceof Double;
            double wanted = isGiven ? (Double) widths[index] : automaticWidth(index, metrics, measuredRows);
            int width = (int) Math.max(0, Math.min(widest, wanted));
            column.setHeaderValue(cells.getColumnName(index));
            column.setMinWidth(0);
            column.setPreferredWidth(width);
            column.setWidth(width);
        }
    }

    private int automaticWidth(int column, FontMetrics metrics, int measuredRows) {
        int widest = metrics.stringWidth(cells.getColumnName(column));
        for (int row = 0; row < measuredRows; ++row) {
            widest = Math.max(widest, metrics.stringWidth(cells.shownText(row, column)));
        }
        int needed = widest + HeaderLabel.MARGINS * (cells.choices(column) == null ? 1 : 2);
        return Math.max(USUAL_WIDTH, Math.min(WIDEST_AUTOMATIC, needed));
    }

    @Override
    public TableCellRenderer getCellRenderer(int row, int column) {
        return renderer;
    }

    @Override
    public TableCellEditor getCellEditor(int row, int column) {
        Object[] choices = cells.choices(convertColumnIndexToModel(column));
        return choices == null ? textEditor : new CellEditors.Choice(choices);
    }

    /** Swing asks for the keyboard after each edit, which would take it from what has been clicked meanwhile. */
    @Override
    public boolean requestFocusInWindow() {
        return KeyboardFocus.isLeaving() || super.requestFocusInWindow();
    }

    /** A check box needs no editor: a click on it is the whole edit. */
    @Override
    public boolean editCellAt(int row, int column, EventObject cause) {
        if (!isCheckBox(row, column)) return super.editCellAt(row, column, cause);
        if (isEditing() && !getCellEditor().stopCellEditing()) return false;
        if (cause instanceof MouseEvent press && !press.isShiftDown() && !press.isControlDown()) toggle(row, column);
        return false;
    }

    /**
     * Swing's own use of the space bar is to select. While a text is typed, the commands of the clipboard are for it and not
     * for the cells, also while the grid has the keyboard.
     */
    @Override
    protected boolean processKeyBinding(KeyStroke stroke, KeyEvent key, int condition, boolean pressed) {
        if (getEditorComponent() instanceof JTextField editor && TEXT_COMMANDS.contains(commandOf(stroke))) {
            Action action = actionOf(editor, stroke);
            if (action != null) SwingUtilities.notifyAction(action, stroke, key, editor, key.getModifiersEx());
            return true;
        }
        int row = getSelectionModel().getLeadSelectionIndex();
        int column = getColumnModel().getSelectionModel().getLeadSelectionIndex();
        if (stroke.equals(KeyStroke.getKeyStroke(KeyEvent.VK_SPACE, 0)) && isCheckBox(row, column)) {
            toggle(row, column);
            return true;
        }
        boolean startsHere = condition == WHEN_ANCESTOR_OF_FOCUSED_COMPONENT && isFocusOwner() && !isEditing();
        return (startsHere && startWithLetter(key, row, column)) || super.processKeyBinding(stroke, key, condition, pressed);
    }

    /**
     * Swing starts an edit when a key is pressed. A letter that is composed of several keys, or comes from an input method, is
     * only typed. Returns true if the letter has done its work, or will when it is typed: it chooses from a drop-down list.
     */
    private boolean startWithLetter(KeyEvent key, int row, int column) {
        boolean isLetter = key.getID() != KeyEvent.KEY_RELEASED && key.getKeyChar() != ' ' && CellEditors.isLetter(key);
        if (!isLetter || !has(row, column) || !isCellEditable(row, column) || isCheckBox(row, column)) return false;
        Object[] choices = cells.choices(convertColumnIndexToModel(column));
        if (key.getID() == KeyEvent.KEY_PRESSED) return choices != null;
        Object current = getValueAt(row, column);
        Object found = choices == null ? null : search.find(key, new Cell(row, column), choices, current);
        if (found == null) return !editCellAt(row, column, key);
        if (!found.equals(current)) setValueAt(found, row, column);
        return true;
    }

    /** Whether the key goes on to another cell, or is F2. An editor that has the keyboard uses some of the first itself. */
    boolean endsEdit(KeyEvent key) {
        KeyStroke stroke = KeyStroke.getKeyStrokeForEvent(key);
        Action ownUse = key.getComponent() instanceof JTextField editor ? actionOf(editor, stroke) : null;
        return (ownUse == null || !ownUse.isEnabled()) && commandOf(stroke).matches("select(?!All).*|scroll.*|startEditing");
    }

    private String commandOf(KeyStroke stroke) {
        return String.valueOf(getInputMap(WHEN_ANCESTOR_OF_FOCUSED_COMPONENT).get(stroke));
    }

    private static Action actionOf(JTextField editor, KeyStroke stroke) {
        Object command = editor.getInputMap().get(stroke);
        return command == null ? null : editor.getActionMap().get(command);
    }

    private boolean has(int row, int column) {
        return row >= 0 && row < getRowCount() && column >= 0 && column < getColumnCount();
    }

    private boolean isCheckBox(int row, int column) {
        return has(row, column) && cells.isCheckBox(row, convertColumnIndexToModel(column));
    }

    private void toggle(int row, int column) {
        if (isCellEditable(row, column)) setValueAt(!cells.isChecked(row, convertColumnIndexToModel(column)), row, column);
    }

    /** Enters a Boolean, a Double or a String into a cell of Data as far as the cell's editor would let a user. */
    void enter(int row, int column, Object value) {
        if (!has(row, column) || !cells.isCellEditable(row, column)) return;
        if (cells.isCheckBox(row, column)) {
            if (value instanceof Double number) value = number != 0;
            if (value instanceof Boolean) cells.setValueAt(value, row, column);
            return;
        }
        String text = value instanceof Double number ? NumberText.exact(number) : value.toString();
        Object[] choices = cells.choices(column);
        if (choices == null || Arrays.asList(choices).contains(text)) cells.setValueAt(text, row, column);
    }

    /** Selects the cells in which the given rows and columns of Data cross. The indices are all rows, then all columns. */
    void select(int[] indices) {
        int count = indices.length / 2;
        for (int i = 0; i < count; ++i) {
            if (!has(indices[i], indices[count + i])) return;
        }
        clearSelection();
        for (int i = 0; i < count; ++i) {
            int column = convertColumnIndexToView(indices[count + i]);
            addRowSelectionInterval(indices[i], indices[i]);
            addColumnSelectionInterval(column, column);
        }
    }

    /** The selected cells of Data, row after row: all their rows, then all their columns. */
    int[] selectedIndices() {
        int[] rows = getSelectedRows();
        int[] columns = Arrays.stream(getSelectedColumns()).map(this::convertColumnIndexToModel).sorted().toArray();
        int count = Math.multiplyExact(rows.length, columns.length);
        int[] indices = new int[Math.multiplyExact(2, count)];
        for (int i = 0; i < count; ++i) {
            indices[i] = rows[i / columns.length];
            indices[count + i] = columns[i % columns.length];
        }
        return indices;
    }
}
