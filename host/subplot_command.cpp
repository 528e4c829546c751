// subplot: axes in a grid. The library aligns their plot boxes. This file creates the grid, and requests a new layout
// when the room that labels need may have changed.
#include <algorithm>
#include <cmath>
#include <string>

#include "host/host.h"
#include "platform/objects/dictionary.h"

namespace program {
namespace {

struct Rectangle {
    double x, y, width, height;
    bool meets(const Rectangle& o) const {
        return x < o.x + o.width && o.x < x + width && y < o.y + o.height && o.y < y + height;
    }
};
dqArray_tag* arrayOf(const Rectangle& r) {
    dqArray_tag* a = dqCreateDoubleMatrix(1, 4, 0);
    double* numbers = dqEditReals(a);
    numbers[0] = r.x, numbers[1] = r.y, numbers[2] = r.width, numbers[3] = r.height;
    return a;
}

bool isObject(double handle) { return number("ishandle", {dqMakeDouble(handle)}) != 0; }
dqArray_tag* dataOf(double object, const char* name) {
    return call("getappdata", {dqMakeDouble(object), dqMakeText(name)});
}
void setData(double object, const char* name, dqArray_tag* value) {
    call("setappdata", {dqMakeDouble(object), dqMakeText(name), value}, 0);
}

class ObjectOfHandle {
public:
    explicit ObjectOfHandle(double handle)
        : interface_(static_cast<QBInterface*>(qbdtConvertFromZevra(type(), dqMakeDouble(handle)))) {}
    ~ObjectOfHandle() { qbdtDestroy(type(), interface_); }
    ObjectOfHandle(const ObjectOfHandle&) = delete;
    // Does nothing new when the listener is there already.
    void listen(const char* name, QBListener& listener) const {
        if (!interface_) return;
        QBEventInfo* event = interface_->getDatabaseClass()->getEvent(name);
        interface_->removeListener(interface_, event, &listener);
        interface_->addListener(interface_, event, &listener);
    }

private:
    static QBDataType* type() { return QBInterfaceType::getType(); }
    QBInterface* interface_;
};

// Is notified when an axes becomes invalid, and before a figure is drawn.
class GridListener final : public QBListener {
public:
    bool eventFired(QBEvent* event) override {
        dqCallFrame frame;
        dqArray_tag* source = qbdtConvertToZevra(QBInterfaceType::getType(), event->getSource());
        if (std::string(event->getInfo()->getName()) == "FigureUpdateEvent")
            call("qvsubplotlayout", {source, source, source}, 0);
        else
            call("qvsubplotlayoutinvalid", {source}, 0);
        return true;
    }
    dqArray_tag* handle() { return qbdtConvertToZevra(QBInterfaceType::getType(), getInterface()); }
};
GridListener& gridListener() {
    static auto& listener = *new GridListener;
    return listener;
}

struct Grid {
    int rows, columns;

    // The plot box of a cell, as a single axes has it in the whole figure.
    Rectangle cell(int row, int column) const {
        return {(column + 0.13) / columns, (rows - 1 - row + 0.11) / rows, 0.775 / columns, 0.815 / rows};
    }
    // How much of the margins the labels may use before the plot boxes shrink: left, bottom, right, top. The rest keeps
    // neighbours apart.
    Rectangle margins() const { return {0.1 / columns, 0.09 / rows, 0.08 / columns, 0.06 / rows}; }
};

void listenToFigure(double figure) {
    ObjectOfHandle(figure).listen("FigureUpdateEvent", gridListener());
    setData(figure, "SubplotListeners", gridListener().handle());
}

bool isChildOf(double figure, double handle) {
    return isObject(handle) && firstNumber(getProperty(handle, "Parent")) == figure;
}

// A copied figure has the grid of its source, with the source's handles and without listeners. Its own axes are found
// by the cells that they were copied with.
dqArray_tag* adoptedGrid(double figure, dqArray_tag* copied) {
    const Grid grid = {dqRows(copied), dqGetN(copied)};
    dqArray_tag* own = dqCreateDoubleMatrix(grid.rows, grid.columns, 0);
    const dqArray_tag* children = dqMustBeFullDouble(getProperty(figure, "Children"));
    for (int i = 0; i < dqCount(children); ++i) {
        const double child = dqReals(children)[i];
        const dqArray_tag* cell = dataOf(child, "SubplotPosition");
        for (int k = 0; dqCount(cell) == 4 && k < dqCount(own); ++k) {
            const Rectangle place = grid.cell(k % grid.rows, k / grid.rows);
            const double* at = dqReals(cell);
            if (at[0] != place.x || at[1] != place.y || at[2] != place.width || at[3] != place.height) continue;
            dqEditReals(own)[k] = child;
            ObjectOfHandle(child).listen("AxisInvalidEvent", gridListener());
        }
    }
    listenToFigure(figure);
    setData(figure, "SubplotGrid", own);
    return own;
}

// The grid of the figure, or a new one without axes when it has another size.
dqArray_tag* gridOf(double figure, const Grid& grid) {
    dqArray_tag* kept = dataOf(figure, "SubplotGrid");
    if (dqReals(kept) && dqRows(kept) == grid.rows && dqGetN(kept) == grid.columns) return kept;
    if (dqHoldsNothing(dataOf(figure, "SubplotListeners"))) listenToFigure(figure);
    return dqCreateDoubleMatrix(grid.rows, grid.columns, 0);
}

void deleteAxesIn(double figure, const Rectangle& place) {
    const dqArray_tag* children = dqMustBeFullDouble(getProperty(figure, "Children"));
    for (int i = 0; i < dqCount(children); ++i) {
        const double child = dqReals(children)[i];
        if (!isObject(child) || text(getProperty(child, "Type")) != "axes") continue;
        const dqArray_tag* own = dataOf(child, "SubplotPosition");  // empty for axes outside the grid
        const double* at = dqCount(own) == 4 ? dqReals(own) : nullptr;
        if (at && place.meets({at[0], at[1], at[2], at[3]})) call("delete", {dqMakeDouble(child)}, 0);
    }
}

double makeAxes(double figure, const Grid& grid, const Rectangle& place) {
    deleteAxesIn(figure, place);
    const double axes = number("axes", {dqMakeText("Parent"), dqMakeDouble(figure), dqMakeText("LooseInset"),
                                        arrayOf(grid.margins()), dqMakeText("Position"), arrayOf(place)});
    setData(axes, "SubplotPosition", arrayOf(place));
    ObjectOfHandle(axes).listen("AxisInvalidEvent", gridListener());
    return axes;
}

int wholeNumber(dqArray_tag* value, int most) {
    const double given = dqCount(value) == 1 ? dqFirstValue(value) : NAN;
    if (!(given >= 1 && given <= most) || given != std::floor(given))
        dqErrorMsgIdAndTxt("ZEVRA:subplot:BadArgument",
                           "subplot(rows, columns, place) needs three whole numbers, and a place in the grid.");
    return static_cast<int>(given);
}

// Places are counted along the rows.
void subplot(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    if (nrhs != 3) dqErrMsg(nrhs < 3 ? StandardError::notEnoughInputs : StandardError::tooManyInputs);
    constexpr int most = 1000;
    const Grid grid = {wholeNumber(prhs[0], most), wholeNumber(prhs[1], most)};
    const int place = wholeNumber(prhs[2], grid.rows * grid.columns) - 1, row = place / grid.columns,
              column = place % grid.columns;

    double figure = firstNumber(getProperty(0, "CurrentFigure"));
    if (std::isnan(figure) || !isObject(figure)) figure = number("figure", {});
    dqArray_tag* handles = gridOf(figure, grid);
    double axes = dqReals(handles)[row + column * grid.rows];
    if (axes != 0 && !isChildOf(figure, axes)) {
        handles = adoptedGrid(figure, handles);
        axes = dqReals(handles)[row + column * grid.rows];
    }
    if (axes != 0) {
        call("axes", {dqMakeDouble(axes)}, 0);
    } else {
        axes = makeAxes(figure, grid, grid.cell(row, column));
        dqArray_tag* changed = dqCreateDeepCopy(handles);
        dqEditReals(changed)[row + column * grid.rows] = axes;
        setData(figure, "SubplotGrid", changed);
        call("qvsubplotlayoutinvalid", {dqMakeDouble(axes)}, 0);
    }
    if (nlhs > 0) plhs[0] = dqMakeDouble(axes);
}

constexpr Command commands[] = {{"subplot", subplot}};

}  // namespace

void registerSubplotCommand() { registerCommands(commands); }

}  // namespace program
