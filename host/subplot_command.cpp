// subplot: axes in grids. The library aligns their plot boxes. This file gives each axes its cell, and requests a new
// layout when the room that labels need may have changed.
#include <algorithm>
#include <cmath>
#include <optional>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

#include "host/host.h"
#include "platform/core/saturate.h"
#include "platform/objects/dictionary.h"

namespace program {
namespace {

struct Rectangle {
    double x, y, width, height;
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
    void listen(const char* name, QBListener& listener) const {
        if (interface_) listen(interface_->getDatabaseClass()->getEvent(name), listener);
    }
    // Does nothing new when the listener is there already.
    void listen(QBEventInfo* event, QBListener& listener) const {
        if (!interface_) return;
        interface_->removeListener(interface_, event, &listener);
        interface_->addListener(interface_, event, &listener);
    }
    QBClass* dictionaryClass() const { return interface_->getDatabaseClass(); }
    void listenToSets(const char* name, QBEventInfo* event, QBListener& listener) const {
        if (!interface_) return;
        QBPropInfo* property = interface_->getProperty(name);
        interface_->removeListener(property, event, &listener);
        interface_->addListener(property, event, &listener);
    }

private:
    static QBDataType* type() { return QBInterfaceType::getType(); }
    QBInterface* interface_;
};

constexpr int mostCells = 1000;  // in a row or column

// A figure may have axes of several grids.
struct Cell {
    int rows, columns, row, column;

    bool operator==(const Cell&) const = default;
    bool overlaps(const Cell& o) const {
        const auto meet = [](int a, int count, int b, int otherCount) {
            return a * otherCount < (b + 1) * count && b * count < (a + 1) * otherCount;
        };
        return meet(row, rows, o.row, o.rows) && meet(column, columns, o.column, o.columns);
    }
};

constexpr int numbersOfCell = 4;
std::optional<Cell> cellIn(const double* numbers) {
    const auto number = [numbers](int i) { return qv::saturate<int>(numbers[i]); };
    const Cell found = {number(0), number(1), number(2), number(3)};
    const bool isCell = found.row >= 0 && found.row < found.rows && found.rows <= mostCells && found.column >= 0 &&
                        found.column < found.columns && found.columns <= mostCells;
    return isCell ? std::optional(found) : std::nullopt;  // a saved figure may hold anything
}
// Returns none for an axes that a listener has deleted meanwhile, too.
std::optional<Cell> cellOf(double axes) {
    if (!isObject(axes)) return std::nullopt;
    const dqArray_tag* cell = dataOf(axes, "SubplotCell");
    return dqIs(cell, dqDOUBLE) && dqCount(cell) == numbersOfCell ? cellIn(dqReals(cell)) : std::nullopt;
}
dqArray_tag* arrayOf(const Cell& cell) {
    return arrayOf(Rectangle{double(cell.rows), double(cell.columns), double(cell.row), double(cell.column)});
}

void leaveGrid(double axes) {
    const double figure = firstNumber(getProperty(axes, "Parent"));
    const dqArray_tag* grid = dataOf(figure, "SubplotGrid");
    if (dqIs(grid, dqDOUBLE) && dqCount(grid) > 0) {
        dqArray_tag* handles = dqCreateDeepCopy(grid);
        std::replace(dqEditReals(handles), dqEditReals(handles) + dqCount(handles), axes, 0.0);
        setData(figure, "SubplotGrid", handles);
    }
}
// For an axes that the user moves: the next layout would move it back.
void leaveCell(double axes) {
    leaveGrid(axes);
    for (const char* name : {"SubplotCell", "SubplotPosition"})
        if (!dqHoldsNothing(dataOf(axes, name))) call("rmappdata", {dqMakeDouble(axes), dqMakeText(name)}, 0);
}

bool areLabelsInside(double axes, const Cell& cell) {
    constexpr double tolerance = 1e-3;
    const double* box = dqReals(getProperty(axes, "Position"));
    const double* labels = dqReals(getProperty(axes, "TightInset"));  // left, bottom, right, top
    const auto fits = [](double from, double to, int place, int count) {
        return from * count > place - tolerance && to * count < place + 1 + tolerance;
    };
    return fits(box[0] - labels[0], box[0] + box[2] + labels[2], cell.column, cell.columns) &&
           fits(box[1] - labels[1], box[1] + box[3] + labels[3], cell.rows - 1 - cell.row, cell.rows);
}

struct Arrangement {
    std::vector<double> places;  // the size of the figure, then the places of all plots that the library aligns
    bool fits = true;            // all labels have room

    auto rank() const { return std::tie(fits, places); }  // decides between sizes that alternate
    bool operator==(const Arrangement& other) const {
        constexpr double tolerance = 1e-9;
        return std::ranges::equal(places, other.places, [](double a, double b) { return std::abs(a - b) < tolerance; });
    }
};

Arrangement arrangementOf(double figure) {
    Arrangement found;
    const dqArray_tag* handles = dqMustBeFullDouble(dataOf(figure, "SubplotGrid"));
    const double* inFigure = dqReals(getProperty(figure, "Position"));  // waits for a new window, which may be closed
    found.places.assign(inFigure + 2, inFigure + 4);
    for (const double axes : std::span(dqReals(handles), dqCount(handles))) {
        const std::optional<Cell> cell = cellOf(axes);
        if (!cell || text(getProperty(axes, "Units")) != "normalized") continue;
        found.fits = areLabelsInside(axes, *cell) && found.fits;
        const double* box = dqReals(getProperty(axes, "Position"));
        found.places.insert(found.places.end(), box, box + 4);
    }
    return found;
}

// The labels of a slanted axis do not move as far as the side of the plot box, so one layout may not make enough room.
// And a smaller box may have fewer ticks, whose labels leave room for a larger one, which has more ticks again. Of the
// sizes between which it would go back and forth, always the same one is kept: one in which the labels fit, if any.
Arrangement settle(double figure) {
    constexpr int mostRounds = 8;
    const auto setDirty = [figure](dqArray_tag* isDirty) { setData(figure, "SubplotDirty", isDirty); };
    std::vector<Arrangement> earlier;
    for (int i = 0; i < mostRounds && !dqHoldsNothing(dataOf(figure, "SubplotDirty")); ++i) {
        call("qvsubplotlayout", {dqMakeDouble(figure), dqMakeDouble(figure), dqMakeDouble(figure)}, 0);
        const Arrangement now = isObject(figure) ? arrangementOf(figure) : Arrangement();
        if (!isObject(figure)) return {};  // a listener or the user may have closed it
        const auto same = std::ranges::find(earlier, now);
        if (same != earlier.end() && same == std::ranges::max_element(same, earlier.end(), {}, &Arrangement::rank)) {
            setDirty(dqCreateNumericMatrix(0, 0, dqLOGICAL, 0));
            return now;
        }
        if (!now.fits) setDirty(dqCreateLogicalScalar(true));
        earlier.push_back(now);
    }
    return earlier.back();
}

void layOut(double figure);

// Is notified when an axes becomes invalid or is deleted, when the user moves it, before it gets another parent, and
// before a figure is drawn. It is disabled while the layout itself moves axes.
class GridListener final : public QBListener {
public:
    bool eventFired(QBEvent* event) override {
        dqCallFrame frame;
        dqArray_tag* source = qbdtConvertToZevra(QBInterfaceType::getType(), event->getSource());
        if (std::string(event->getInfo()->getName()) == "FigureUpdateEvent")
            layOut(firstNumber(source));
        else if (event->getInfo() == QBPropInfo::propertyPreSetEvent())
            leaveGrid(firstNumber(source));
        else if (event->isFromSet())
            leaveCell(firstNumber(source));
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

bool isSeenFromAside(double axes) {
    const double* view = dqReals(getProperty(axes, "View"));
    return view[0] != 0 || view[1] != 90;
}

void takeWholeCells(std::span<const double> grid) {
    const struct Quiet {
        Quiet() { gridListener().setEnabled(false); }
        ~Quiet() { gridListener().setEnabled(true); }
    } quiet;
    for (const double axes : grid) {
        if (!cellOf(axes) || text(getProperty(axes, "Units")) != "normalized") continue;
        call("set", {dqMakeDouble(axes), dqMakeText("Position"), dataOf(axes, "SubplotPosition")}, 0);
    }
}

// Beside plots in space, several arrangements may last, and where a layout starts decides which one it finds. So if
// plots have to move, they start from their whole cells. Then a figure that gets an earlier size back looks as it did.
void layOut(double figure) {
    if (dqHoldsNothing(dataOf(figure, "SubplotDirty"))) return;
    const dqArray_tag* known = dataOf(figure, "SubplotArrangement");
    Arrangement last;
    if (dqIs(known, dqDOUBLE)) last.places.assign(dqReals(known), dqReals(known) + dqCount(known));
    Arrangement found = settle(figure);
    if (found == last || !isObject(figure)) return;
    const dqArray_tag* handles = dqMustBeFullDouble(dataOf(figure, "SubplotGrid"));
    const std::span grid(dqReals(handles), dqCount(handles));
    if (std::ranges::any_of(grid, [](double axes) { return cellOf(axes) && isSeenFromAside(axes); })) {
        takeWholeCells(grid);
        if (!isObject(figure)) return;
        setData(figure, "SubplotDirty", dqCreateLogicalScalar(true));
        found = settle(figure);
        if (!isObject(figure)) return;
    }
    dqArray_tag* places = dqCreateDoubleMatrix(1, int(found.places.size()), 0);
    std::ranges::copy(found.places, dqEditReals(places));
    setData(figure, "SubplotArrangement", places);
}

// The margins are those of the grid with the most rows and columns, so that the boxes of all grids line up.
struct Margins {
    int rows = 1, columns = 1;

    bool operator==(const Margins&) const = default;
    void fit(const Cell& cell) {
        rows = std::max(rows, cell.rows);
        columns = std::max(columns, cell.columns);
    }
    // In a grid of one cell the plot box is where a single axes has it.
    Rectangle plotBox(const Cell& c) const {
        const double across = double(c.columns) / columns, down = double(c.rows) / rows;
        return {(c.column + 0.13 * across) / c.columns, (c.rows - 1 - c.row + 0.11 * down) / c.rows,
                (1 - 0.225 * across) / c.columns, (1 - 0.185 * down) / c.rows};
    }
    // How much of them the labels may use before the plot boxes shrink: left, bottom, right, top. The rest keeps
    // neighbours apart.
    Rectangle forLabels() const { return {0.1 / columns, 0.09 / rows, 0.08 / columns, 0.06 / rows}; }

    void giveTo(double axes, const Cell& cell) const {
        setData(axes, "SubplotPosition", arrayOf(plotBox(cell)));
        call("set", {dqMakeDouble(axes), dqMakeText("LooseInset"), arrayOf(forLabels())}, 0);
    }
};

struct Plot {
    double axes;
    std::optional<Cell> cell;  // none outside the grids
    bool isAligned = false;    // the library aligns it, and it has the listener
};

// The figure keeps the cells of its aligned axes, so that not every new subplot has to ask all earlier ones. A figure
// that was copied or read from a file has those of its source, with the source's handles; after reading, the listener
// is another one, too.
std::unordered_map<double, Cell> alignedCells(double figure) {
    std::unordered_map<double, Cell> found;
    const dqArray_tag* listener = dataOf(figure, "SubplotListeners");
    if (!dqIsA(listener, "handle.handle") || dqCount(listener) != 1) return found;
    if (dqObjectAt(listener, 0) != gridListener().getInterface()) return found;
    const dqArray_tag *grid = dataOf(figure, "SubplotGrid"), *cells = dataOf(figure, "SubplotCells");
    if (!dqIs(grid, dqDOUBLE) || !dqIs(cells, dqDOUBLE) || dqCount(cells) != numbersOfCell * dqCount(grid))
        return found;
    for (int i = 0; i < dqCount(grid); ++i)
        if (const auto cell = cellIn(dqReals(cells) + numbersOfCell * i)) found.emplace(dqReals(grid)[i], *cell);
    return found;
}

std::vector<Plot> plotsIn(double figure) {
    std::vector<Plot> found;
    const std::unordered_map<double, Cell> aligned = alignedCells(figure);
    const dqArray_tag* children = dqMustBeFullDouble(getProperty(figure, "Children"));
    for (int i = 0; i < dqCount(children); ++i) {
        const double child = dqReals(children)[i];
        if (const auto known = aligned.find(child); known != aligned.end())
            found.push_back({child, known->second, true});
        else if (text(getProperty(child, "Type")) == "axes")
            found.push_back({child, cellOf(child)});
    }
    return found;
}

// Whether the axes fills the figure, as it does when it was given no place.
bool isAtDefaultPlace(double axes) {
    if (text(getProperty(axes, "ActivePositionProperty")) != "outerposition") return false;
    if (text(getProperty(axes, "Units")) != "normalized") return false;
    const double* outer = dqReals(getProperty(axes, "OuterPosition"));
    return outer[0] == 0 && outer[1] == 0 && outer[2] == 1 && outer[3] == 1;
}

// Deletes the plots that a new one would cover. Those that the user has placed stay.
void makeRoom(double figure, std::vector<Plot>& plots, const Cell& place) {
    bool areFewer = false;
    for (const Plot& plot : plots) {
        if (plot.cell && !plot.cell->overlaps(place)) continue;
        if (!isObject(plot.axes) || (!plot.cell && !isAtDefaultPlace(plot.axes))) continue;
        call("delete", {dqMakeDouble(plot.axes)}, 0);
        areFewer = true;
    }
    if (areFewer) plots = plotsIn(figure);  // a DeleteFcn may have deleted others
    std::erase_if(plots, [](const Plot& plot) { return !plot.cell; });
}

void align(double figure, std::vector<Plot> plots);

// Runs for each copy of an axes, which knows its cell but has no listeners. It is about to be drawn, which requests a
// layout.
class AlignCopy final : public QBMethodInfo {
public:
    static constexpr const char* name = "postcopyobj";

    AlignCopy() {
        setName(name);
        auto* signature = new QBMethodSignature;
        signature->addArgument(QBInterfaceType::getType());
        signature->addArgument("dqArray");
        addSignature(signature);
    }
    void invoke(QBMethodSignature*, int&, dqArray_tag**, int, void** arguments) override {
        auto* copy = static_cast<QBInterface*>(arguments[0]);
        const double axes = firstNumber(qbdtConvertToZevra(QBInterfaceType::getType(), copy));
        const double parent = firstNumber(getProperty(axes, "Parent"));
        if (cellOf(axes) && text(getProperty(parent, "Type")) == "figure") align(parent, plotsIn(parent));
    }
};

// Makes these the plots that the library aligns.
void align(double figure, std::vector<Plot> plots) {
    std::erase_if(plots, [](const Plot& plot) { return !plot.cell; });
    const int count = int(plots.size());
    dqArray_tag *grid = dqCreateDoubleMatrix(1, count, 0), *cells = dqCreateDoubleMatrix(numbersOfCell, count, 0);
    double *handle = dqEditReals(grid), *part = dqEditReals(cells);
    for (const Plot& plot : plots) {
        *handle++ = plot.axes;
        for (const int number : {plot.cell->rows, plot.cell->columns, plot.cell->row, plot.cell->column})
            *part++ = number;
    }
    setData(figure, "SubplotGrid", grid);
    setData(figure, "SubplotCells", cells);
    setData(figure, "SubplotListeners", gridListener().handle());
    ObjectOfHandle(figure).listen("FigureUpdateEvent", gridListener());
    for (const Plot& plot : plots) {
        if (plot.isAligned) continue;
        const ObjectOfHandle object(plot.axes);
        if (!object.dictionaryClass()->getMethod(AlignCopy::name)) object.dictionaryClass()->addMethod(new AlignCopy);
        object.listen("AxisInvalidEvent", gridListener());
        object.listen(QBInterface::objectBeingDestroyedEvent(), gridListener());  // its labels need no more room
        object.listenToSets("Parent", QBPropInfo::propertyPreSetEvent(), gridListener());
        for (const char* place : {"Position", "OuterPosition"})
            object.listenToSets(place, QBPropInfo::propertyPostSetEvent(), gridListener());
    }
}

double makeAxes(double figure, std::vector<Plot> plots, const Cell& cell) {
    makeRoom(figure, plots, cell);
    Margins before;
    for (const Plot& plot : plots) before.fit(*plot.cell);
    Margins margins = before;
    margins.fit(cell);
    if (margins != before)
        for (const Plot& plot : plots) margins.giveTo(plot.axes, *plot.cell);

    const double axes =
        number("axes", {dqMakeText("Parent"), dqMakeDouble(figure), dqMakeText("Units"), dqMakeText("normalized"),
                        dqMakeText("Position"), arrayOf(margins.plotBox(cell))});
    setData(axes, "SubplotCell", arrayOf(cell));
    margins.giveTo(axes, cell);
    plots.push_back({axes, cell});
    align(figure, plots);
    call("qvsubplotlayoutinvalid", {dqMakeDouble(axes)}, 0);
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
    const int rows = wholeNumber(prhs[0], mostCells), columns = wholeNumber(prhs[1], mostCells);
    const int place = wholeNumber(prhs[2], rows * columns) - 1;
    const Cell cell = {rows, columns, place / columns, place % columns};

    double figure = firstNumber(getProperty(0, "CurrentFigure"));
    if (std::isnan(figure) || !isObject(figure)) figure = number("figure", {});
    const std::vector<Plot> plots = plotsIn(figure);
    const auto present = std::find_if(plots.begin(), plots.end(), [&](const Plot& plot) { return plot.cell == cell; });
    if (present != plots.end()) {
        if (!present->isAligned) align(figure, plots);
        call("axes", {dqMakeDouble(present->axes)}, 0);
    }
    const double axes = present != plots.end() ? present->axes : makeAxes(figure, plots, cell);
    if (nlhs > 0) plhs[0] = handleValue(axes);
}

constexpr Command commands[] = {{"subplot", subplot}};

}  // namespace

void alignSubplots(double figure) {
    const std::vector<Plot> plots = plotsIn(figure);
    const auto first = std::ranges::find_if(plots, [](const Plot& plot) { return plot.cell.has_value(); });
    if (first == plots.end()) return;
    align(figure, plots);
    // Labels may need other room than where the figure was saved, for example at another resolution.
    call("qvsubplotlayoutinvalid", {dqMakeDouble(first->axes)}, 0);
}

void registerSubplotCommand() { registerCommands(commands); }

}  // namespace program
