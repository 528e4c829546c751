package com.tavrin.qv.peer.ui;

import java.awt.Color;
import java.awt.Dimension;
import java.awt.Font;
import java.awt.Insets;
import javax.swing.BorderFactory;
import javax.swing.JScrollPane;

/** The cells of a table between their names and their scroll bars. It keeps them in step with their model. */
final class TablePane extends JScrollPane {
    final CellModel cells;
    final CellGrid grid;

    private final RowHeader rowNames;

    TablePane(CellModel cells) {
        this.cells = cells;
        grid = new CellGrid(cells);
        rowNames = new RowHeader(grid, cells);
        setBorder(BorderFactory.createLineBorder(Color.GRAY));
        setViewportView(grid);
        setColumnHeaderView(grid.getTableHeader());
        setRowHeaderView(rowNames);
    }

    /**
     * After a change of Data or of the names. While the size stays, so do the selection, and the order and widths that the
     * user gave the columns. Returns true if the selection was cleared.
     */
    boolean followModel(int rowsBefore) {
        boolean columnsChanged = grid.getColumnCount() != cells.getColumnCount();
        boolean resized = columnsChanged || rowsBefore != cells.getRowCount();
        if (resized) {
            CellGrid.Cell current = grid.currentCell();
            grid.clearSelection();
            grid.fitRows();
            if (columnsChanged) grid.makeColumns();
            cells.fireTableDataChanged();
            grid.setCurrentCell(current);
        }
        refresh();
        return resized;
    }

    void useFont(Font font) {
        grid.setFont(font);
        grid.fitRows();
        fitColumns();
    }

    void fitColumns() {
        grid.fitColumns();
        refresh();
    }

    private void refresh() {
        rowNames.measure();
        getColumnHeader().setVisible(cells.columnNames.shown() && cells.getColumnCount() > 0);
        getRowHeader().setVisible(cells.rowNames.shown() && cells.getRowCount() > 0);
        rowNames.invalidate();
        grid.getTableHeader().invalidate();
        grid.revalidate();
        repaint();
    }

    /** The size in which all cells show without scroll bars. */
    Dimension extent() {
        Insets border = getInsets();
        int width = getRowHeader().isVisible() ? rowNames.getPreferredSize().width : 0;
        int height = getColumnHeader().isVisible() ? grid.getTableHeader().getPreferredSize().height : 0;
        return new Dimension(border.left + width + grid.getColumnModel().getTotalColumnWidth() + border.right,
                             border.top + height + cells.getRowCount() * grid.getRowHeight() + border.bottom);
    }
}
