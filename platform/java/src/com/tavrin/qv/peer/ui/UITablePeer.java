package com.tavrin.qv.peer.ui;

import com.tavrin.qv.GObject;
import com.tavrin.qv.peer.InputPeer;
import com.tavrin.qv.peer.PackedProperties;
import com.tavrin.qv.peer.PeerEvent;
import com.tavrin.qv.peer.PostedInput;
import com.tavrin.qv.types.QVColor;
import com.tavrin.qv.types.QVRectangle;
import com.tavrin.qv.util.EventThread;
import com.tavrin.qv.util.Fonts;
import java.awt.Color;
import java.awt.Dimension;
import java.awt.EventQueue;
import java.awt.event.KeyEvent;
import java.util.Arrays;

/** A uitable. Its events name the rows and columns of Data, however the user has arranged the columns. */
public final class UITablePeer extends InputPeer {
    private static final String KEY = "UicontrolKey", EDIT = "UITableCellEditAction", SELECTION = "SelectionChanged";
    private static final int NAMES_START = 2;  // in the packed strings, after the font's family and the tool tip

    private final GObject table;

    // On the event thread
    private CellModel cells;
    private TablePane pane;
    private CellGrid grid;
    private int[] reportedSelection = {};
    private boolean reportIsPosted;
    private boolean editIsSent;  // with the key that ends it

    public UITablePeer(Object table) {
        super(KEY, EDIT, SELECTION);
        this.table = (GObject) table;
        change(this::build);
    }

    private void build() {
        cells = new CellModel(
            (row, column, value) -> fire(new PeerEvent(EDIT).withCell(row, column, value).withState(editIsSent)));
        pane = new TablePane(cells);
        grid = pane.grid;
        grid.selectionListener = this::reportSelectionLater;
        grid.addPropertyChangeListener("tableCellEditor", edit -> {
            setTyping(edit.getNewValue() != null);
            editIsSent = false;
        });
        show(pane, grid);
        watchKeys(grid.textEditor.getComponent());  // it has the keyboard after a double click
    }

    public void initializePeerProperty(double[] numbers, String[] texts, QVColor[] backgrounds, boolean[] editable,
                                       Object[] widths, Object[] formats, int rows, int columns, int rowNames,
                                       int columnNames) {
        PackedProperties packed = new PackedProperties(numbers, "Position", "Visible", "Enable", "ForegroundColor", "FontSize",
                                                       "FontAngle", "FontWeight", "RowStriping", "RearrangeableColumns");
        change(() -> place(packed.values("Position")));
        setVisible(packed.isOn("Visible"));
        setEnable(packed.code("Enable"));
        setForegroundColor(packed.color("ForegroundColor"));
        setFont(texts[0], packed.number("FontSize"), packed.code("FontAngle"), packed.code("FontWeight"));
        setRowStriping(packed.isOn("RowStriping"));
        setRearrangeableColumns(packed.isOn("RearrangeableColumns"));
        setTooltip(texts[1]);
        setBackgroundColor(backgrounds);
        setColumnEditable(editable);
        setColumnWidth(widths);
        setColumnFormat(formats);
        int rowNamesStart = NAMES_START + columnNames;
        setColumnName(Arrays.copyOfRange(texts, NAMES_START, rowNamesStart));
        setRowName(Arrays.copyOfRange(texts, rowNamesStart, rowNamesStart + rowNames));
        dataChanged(rows, columns);
    }

    /** Reads all of Data again. */
    public void dataChanged(int rows, int columns) {
        TableData data = TableData.read(table, rows, columns);
        changeModel(() -> {
            boolean hadNoCells = cells.data.rows == 0;
            cells.data = data;
            if (hadNoCells) grid.fitColumns();
        });
    }

    public void updateCellAt(int row, int column) {
        Object cell = TableData.readCell(table, row, column);
        change(() -> {
            cells.data.set(row, column, cell);
            cells.fireTableCellUpdated(row, column);
        });
    }

    public void setColumnName(Object[] names) {
        changeModel(() -> {
            cells.columnNames = CellModel.Names.of(names);
            grid.fitColumns();
        });
    }

    public void setRowName(Object[] names) {
        changeModel(() -> cells.rowNames = CellModel.Names.of(names));
    }

    public void setColumnEditable(boolean[] editable) {
        changeLook(() -> {
            cells.editable = editable;
            settleEdit();
        });
    }

    public void setColumnFormat(Object[] formats) {
        change(() -> {
            cells.formats = formats;
            settleEdit();
            pane.fitColumns();
        });
    }

    public void setColumnWidth(Object[] widths) {
        change(() -> {
            grid.widths = widths;
            pane.fitColumns();
        });
    }

    public void setRearrangeableColumns(boolean on) {
        change(() -> grid.getTableHeader().setReorderingAllowed(on));
    }

    public void setBackgroundColor(QVColor[] colors) {
        if (colors == null || colors.length == 0) return;
        changeLook(() -> grid.renderer.backgrounds = Arrays.stream(colors).map(QVColor::toColor).toArray(Color[]::new));
    }

    public void setForegroundColor(Color color) {
        change(() -> grid.setForeground(color));
    }

    public void setRowStriping(boolean on) {
        changeLook(() -> grid.renderer.striped = on);
    }

    public void setFont(String family, double points, int angle, int weight) {
        change(() -> pane.useFont(Fonts.of(family, points, angle, weight)));
    }

    public QVRectangle getControlExtent() {
        Dimension size = EventThread.query(() -> pane.extent(), null);
        return size == null ? null : new QVRectangle(0, 0, size.width, size.height);
    }

    @Override
    protected void applyEnable(int code) {
        if (code != ON) takeEarlierInput(this::confirmTyping);
        super.applyEnable(code);
    }

    @Override
    protected void confirmTyping() {
        if (grid.isEditing() && !grid.getCellEditor().stopCellEditing()) grid.cancelEdit();
    }

    /** The keyboard would move on to the editor, or from there back to the cells. */
    @Override
    protected void beforeLeading() {
        confirmTyping();
    }

    @Override
    protected void addConfirmedInput(PeerEvent event, KeyEvent key, boolean leadsOn) {
        editIsSent = false;
        if (!grid.isEditing() || !(leadsOn || grid.endsEdit(key))) return;
        Object value = grid.getCellEditor().getCellEditorValue();
        if (value == null) return;
        event.withCell(grid.getEditingRow(), grid.convertColumnIndexToModel(grid.getEditingColumn()), value);
        editIsSent = true;
    }

    /** After a change: what is being typed stays if its cell still takes it, or else counts as entered. */
    private void settleEdit() {
        if (!grid.isEditing() || grid.canGoOnEditing()) return;
        if (grid.hasEditedCell()) {
            takeEarlierInput(this::confirmTyping);
        } else {
            grid.cancelEdit();
        }
    }

    private void changeLook(Runnable step) {
        change(() -> {
            step.run();
            grid.repaint();
        });
    }

    private void changeModel(Runnable step) {
        change(() -> {
            int rowsBefore = cells.getRowCount();
            step.run();
            if (pane.followModel(rowsBefore)) reportedSelection = new int[0];
            settleEdit();
        });
    }

    /** A click changes the rows and then the columns. The library gets one event, after both. */
    private void reportSelectionLater() {
        if (reportIsPosted) return;
        reportIsPosted = true;
        EventQueue.invokeLater(() -> {
            reportIsPosted = false;
            reportSelection();
        });
    }

    private void reportSelection() {
        if (grid.isSelecting()) return;
        int[] selection = grid.selectedIndices();
        if (Arrays.equals(selection, reportedSelection)) return;
        reportedSelection = selection;
        fire(new PeerEvent(SELECTION).withSelectedIndices(selection));
    }

    @Override
    protected void simulate(PostedInput input) {
        if (input.is("edit")) {
            int[] cell = indicesOf(input.cells());
            Object value = input.value();
            if (cell.length != 2) throw new IllegalArgumentException("One cell is expected: [row column].");
            if (!(value instanceof String || value instanceof Double || value instanceof Boolean)) {
                throw new IllegalArgumentException("A cell takes a text, a number or a logical value.");
            }
            if (isReachable()) grid.enter(cell[0], cell[1], value);
        } else if (input.is("select")) {
            int[] indices = indicesOf(input.cells());
            if (isReachable()) grid.select(indices);
        } else {
            super.simulate(input);
        }
        reportSelection();
    }

    /** From pairs that count from 1 to all rows and then all columns, from 0. */
    private static int[] indicesOf(double[][] pairs) {
        int[] indices = new int[2 * pairs.length];
        for (int i = 0; i < pairs.length; ++i) {
            if (pairs[i].length != 2 || pairs[i][0] != Math.rint(pairs[i][0]) || pairs[i][1] != Math.rint(pairs[i][1])) {
                throw new IllegalArgumentException("Each cell is a row of two whole numbers: [row column].");
            }
            indices[i] = (int) (pairs[i][0] - 1);
            indices[pairs.length + i] = (int) (pairs[i][1] - 1);
        }
        return indices;
    }
}
