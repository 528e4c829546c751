// selectmoveresize: called from a button callback, it lets the drag that follows select, move, copy or resize the axes
// and controls of the current figure. Every set may run a callback that deletes anything.
#include <optional>

#include "bridges/dictionary_bridge.h"
#include "figure/input/input.h"
#include "figure/properties/position.h"
#include "include/internal/root_services.h"
#include "object_model/gateways/gateways.h"
#include "object_model/object_class.h"
#include "object_model/startup/library_startup.h"
#include "object_model/values/conversion.h"

using qv::ObjectRef;

namespace {

// ---- The selection ----

bool isMovable(const GObject_tag* object) {
    return object && (object->classId == AXES_object || object->classId == UICONTROL_object);
}

// Only direct children of the figure are returned, while band selection and deselection walk the
// whole tree. The entries are ObjectRefs, so an object deleted by a later callback shows up as
// null and callers must test for it.
std::vector<ObjectRef> collectSelectedHandles(GObject_tag* figure) {
    std::vector<ObjectRef> children = qv::childrenOf(figure);
    std::erase_if(children, [](const ObjectRef& child) { return !isMovable(child.get()) || !child.get()->selected; });
    return children;
}

// Setting Selected may run callbacks, so nothing is set when the state already matches. A null
// reference is ignored.
void select(const ObjectRef& object, bool isSelected) {
    if (object && object.get()->selected != isSelected) goSetSelected(object.get(), isSelected);
}

// The kept object is skipped but its children are still visited and deselected. With an empty
// keep, as drop() passes for the target figure, the whole tree loses its selection.
void deselectDescendants(const ObjectRef& object, const ObjectRef& keep) {
    if (object.get() != keep.get()) select(object, false);
    for (const ObjectRef& child : qv::childrenOf(object.get())) deselectDescendants(child, keep);
}

void selectInRubberBand(const ObjectRef& object, const zkrect& band, int selectionType) {
    if (isMovable(object.get())) {
        const bool wasSelected = object.get()->selected, isInside = GO_ObjectInRect(object.get(), &band);
        // An extending band toggles what it covers: a selected object inside becomes unselected,
        // one outside keeps its state. Any other band replaces the selection, so objects outside
        // it are deselected.
        select(object, selectionType == SELECT_EXTEND ? wasSelected != isInside : isInside);
    }
    for (const ObjectRef& child : qv::childrenOf(object.get())) selectInRubberBand(child, band, selectionType);
}

// ---- Places ----

// The Units are read first, because reading the Position may run listeners.
UnitPos positionOf(GObject_tag* object) {
    // Taken before the Units are read, so that the test on the next line but one notices if that
    // read deleted the object.
    const ObjectRef ref(object);
    UnitPos position({}, goGetInt(object, "Units"));
    dqArray_tag* values = ref ? goGetPropertyAsArray(object, "Position") : nullptr;
    // Anything but four real numbers leaves the rectangle empty, in the units already read.
    if (const double* v = dqCount(values) == 4 ? dqReals(values) : nullptr)
        position.setPosition(v[0], v[1], v[2], v[3]);
    dqReleaseArray(values);
    return position;
}

zkrect getObjectPixelRect(const ObjectRef& figure, const ObjectRef& object) {
    zkrect rect = {};
    UnitPos position = object ? positionOf(object.get()) : UnitPos();
    if (figure && object)
        getUnitPosPixelRect(gf_window(figure.get()), &position, gf_PixelPosition(figure.get()), &rect);
    return rect;
}

void setObjectPixelRect(const ObjectRef& figure, const ObjectRef& object, const zkrect& rect) {
    UnitPos position = object ? positionOf(object.get()) : UnitPos();
    // Tested only after positionOf, because reading the properties may delete the object or the
    // figure.
    if (!figure || !object) return;
    // The pixels are converted back into the object's own units, relative to the figure passed in.
    // For a drop elsewhere that is the target figure, not the one where the drag began.
    setUnitPosPixelRect(gf_window(figure.get()), &position, gf_PixelPosition(figure.get()), &rect);
    GO_Set(object.get(), "Position", zevraRect_to_Matrix(&position.rect));
}

// ---- Handle zones ----

struct Zone {
    PointerShape pointer;
    Point fixed1, fixed2;  // the ends of the edge that stays, or twice the corner
};

// Finds the handle under p. With r from 100 to 200 across and 50 to 150 down and no inset, a press
// at h = 103, v = 100 is left and halfway down, so the right edge stays fixed. There is no outer
// limit: a point far to the left also counts as left.
std::optional<Zone> zoneAt(Point p, const zkrect& r, int inset) {
    constexpr int reach = 4;  // pixels
    const bool left = p.h <= r.left + inset + reach, right = p.h >= r.right - inset - reach;
    const bool top = p.v <= r.top + inset + reach, bottom = p.v >= r.bottom - inset - reach;
    const bool halfwayDown = std::abs(p.v - (r.top + (r.bottom - r.top) / 2)) <= reach;
    const bool halfwayAcross = std::abs(p.h - (r.left + (r.right - r.left) / 2)) <= reach;
    const auto at = [](int v, int h) { return Point{qv::saturate<int16_t>(v), qv::saturate<int16_t>(h)}; };
    const Point topLeft = at(r.top, r.left), topRight = at(r.top, r.right);
    const Point bottomLeft = at(r.bottom, r.left), bottomRight = at(r.bottom, r.right);
    // The first match wins, so the corners must come before the edges. In a rectangle so small
    // that the zones overlap, the top left corner is taken.
    const std::pair<bool, Zone> zones[] = {
        {left && top, {POINTER_TOPL, bottomRight, bottomRight}},
        {right && top, {POINTER_TOPR, bottomLeft, bottomLeft}},
        {left && bottom, {POINTER_BOTL, topRight, topRight}},
        {right && bottom, {POINTER_BOTR, topLeft, topLeft}},
        {left && halfwayDown, {POINTER_LEFT, topRight, bottomRight}},
        {right && halfwayDown, {POINTER_RIGHT, topLeft, bottomLeft}},
        {top && halfwayAcross, {POINTER_TOP, bottomLeft, bottomRight}},
        {bottom && halfwayAcross, {POINTER_BOTTOM, topLeft, topRight}},
    };
    for (const auto& [contains, zone] : zones)
        if (contains) return zone;
    return std::nullopt;
}

// ---- The drag ----

enum class Action { select, move, resize, copy };

// The default value, a selection without objects, is what the command returns when there is no
// current object.
struct Outcome {
    Action action = Action::select;
    // For a copy both vectors must grow together, because toStruct() pairs them by index.
    std::vector<ObjectRef> objects = {}, copies = {};  // for a copy, one of each in every row

    dqArray_tag* toStruct() const;
};

dqArray_tag* Outcome::toStruct() const {
    // The names are indexed by the value of Action and must keep the order of that enum.
    constexpr const char *fields[] = {"Type", "Handles"}, *actionNames[] = {"Select", "Move", "Resize", "Copy"};
    const bool isCopy = action == Action::copy;
    std::vector<double> handles, secondColumn;
    for (size_t i = 0; i < objects.size(); ++i) {
        // Callbacks may have deleted objects since they were listed. A copy's row is dropped if
        // either of its two objects is gone, which keeps the columns equally long.
        if (!objects[i] || (isCopy && !copies[i])) continue;
        handles.push_back(objects[i].get()->handle);
        if (isCopy) secondColumn.push_back(copies[i].get()->handle);
    }
    const int rows = static_cast<int>(handles.size());
    // The matrix is stored by columns. Sources 1 and 2 with copies 7 and 8 give 1, 2, 7, 8, which
    // as 2 by 2 has the rows 1, 7 and 2, 8.
    handles.insert(handles.end(), secondColumn.begin(), secondColumn.end());
    const HandleList list = {static_cast<int>(handles.size()), handles.data()};
    dqArray_tag* matrix = handleListToArray(&list);
    dqReshapeHeader(matrix, rows, isCopy ? 2 : 1);
    dqArray_tag* result = dqMakeStruct(1, 1, std::size(fields), fields);
    dqPutInField(result, 0, "Type", dqMakeText(actionNames[static_cast<int>(action)]));
    dqPutInField(result, 0, "Handles", matrix);
    return result;
}

class Drag {
public:
    Drag(GObject_tag* figure, double xStep, double yStep)
        : figure_(figure),
          selectionType_(figureDataOf(figure).selectionType),
          start_(get_figure_CurrentPointPixels(figure)),  // a pending ResizeFcn may delete the figure
          xStep_(xStep > 0 ? xStep : 1),
          yStep_(yStep > 0 ? yStep : xStep_) {}

    Outcome follow(const ObjectRef& clicked);
    void restorePointer() const;

private:
    WinRec* window() const { return gf_window(figure_.get()); }
    Outcome selection(Action action = Action::select) const { return {action, collectSelectedHandles(figure_.get())}; }
    void selectWithBand() const;
    bool resize(const ObjectRef&) const;
    Outcome moveOrCopy() const;
    Outcome drop(const ObjectRef& target, int right, int down) const;

    // The members are initialized in this order: the selection type must be read before start_,
    // whose call may delete the figure, and yStep_ falls back on xStep_. A single argument of 5
    // therefore gives steps of 5 both ways, and none gives 1.
    const ObjectRef figure_;
    const int selectionType_;
    const Point start_;
    const double xStep_, yStep_;
};

// Decides from the state before the press. An unselected object is selected and can be dragged at
// once, but a resize needs a press on a handle of the only selected object. If that press misses
// the handles, it becomes a move or copy.
Outcome Drag::follow(const ObjectRef& clicked) {
    if (!figure_) return {};
    if (clicked.get() == figure_.get()) selectWithBand();
    if (!isMovable(clicked.get())) return selection();
    const std::vector<ObjectRef> selected = collectSelectedHandles(figure_.get());
    if (!clicked.get()->selected) {
        select(clicked, true);
        if (selectionType_ != SELECT_EXTEND) deselectDescendants(figure_, clicked);
    } else if (selectionType_ == SELECT_EXTEND) {
        // The object is now unselected, so the last line reports the selection instead of starting
        // a drag.
        select(clicked, false);
    } else if (selected.size() == 1 && selected[0].get() == clicked.get() && resize(clicked)) {
        return selection(Action::resize);
    }
    // Tested again because the sets above may have deleted the object or changed its selection.
    return clicked && clicked.get()->selected ? moveOrCopy() : selection();
}

void Drag::selectWithBand() const {
    // The band starts empty at the press, which stays its fixed corner. It follows the pointer by
    // single pixels, whatever steps the caller gave.
    zkrect band = {start_.v, start_.h, start_.v, start_.h};
    rubber_band_box(window(), &band, &start_, nullptr, 1, 1, -1);
    selectInRubberBand(figure_, band, selectionType_);
}

// Returns false if the press was not on a handle.
bool Drag::resize(const ObjectRef& object) const {
    constexpr int axesInset = 4;  // pixels by which the zones of an axes reach further in
    const int inset = object.get()->classId == AXES_object ? axesInset : 0;
    zkrect rect = getObjectPixelRect(figure_, object);
    const std::optional<Zone> zone = zoneAt(start_, rect, inset);
    if (!zone) return false;
    wm_ChangeCursor(window(), zone->pointer);
    rubber_band_box(window(), &rect, &zone->fixed1, &zone->fixed2, xStep_, yStep_, -1);
    // A rectangle dragged flat gets one pixel back, so that no zero width or height is set: left
    // and right both at 120 become 120 and 121.
    if (rect.right == rect.left) ++rect.right;
    if (rect.bottom == rect.top) ++rect.bottom;
    setObjectPixelRect(figure_, object, rect);
    return true;
}

Outcome Drag::moveOrCopy() const {
    // All places are read first: an error in between must not leave rectangles behind for the next drag.
    std::vector<zkrect> places;
    for (const ObjectRef& object : collectSelectedHandles(figure_.get()))
        places.push_back(getObjectPixelRect(figure_, object));
    for (const zkrect& place : places) add_rect_to_drag(window(), &place);
    Point end = start_;
    WinRec* release = nullptr;
    drag_rects(window(), &end, xStep_, yStep_, &release);
    // The target is null when the button is released outside every figure window, and the drag
    // then changes nothing.
    const ObjectRef target(release && gwr_ObjectClass(release) == WINOBJ_FIGURE ? win_to_figure(release) : nullptr);
    const int right = end.h - start_.h, down = end.v - start_.v;
    // A release where the press was, in the same figure, is a plain click and leaves the objects
    // alone.
    if (!target || !figure_ || (target.get() == figure_.get() && right == 0 && down == 0)) return selection();
    return drop(target, right, down);
}

// Within the figure an alternate click copies and any other moves. Into another figure the drag
// copies, unless it is an extending click, which moves by copying the tree and destroying the
// source.
Outcome Drag::drop(const ObjectRef& target, int right, int down) const {
    const bool isElsewhere = target.get() != figure_.get();
    const bool isCopy = isElsewhere ? selectionType_ != SELECT_EXTEND : selectionType_ == SELECT_ALT;
    if (isElsewhere) deselectDescendants(target, {});
    Outcome outcome = {isCopy ? Action::copy : Action::move};
    for (const ObjectRef& source : collectSelectedHandles(figure_.get())) {
        // Read again for each object, since setting the previous one may have run callbacks that
        // changed this one, or deleted it or the target.
        zkrect place = getObjectPixelRect(figure_, source);
        if (!source || !target) continue;
        guiOffsetRect(&place, right, down);
        ObjectRef moved = source;
        if (isCopy || isElsewhere) {
            moved = ObjectRef(goCopyObjectTree(source.get(), target.get()));
            select(source, false);
        }
        setObjectPixelRect(target, moved, place);
        // An object moved to another figure is reported as the new object, because its source is
        // destroyed below.
        outcome.objects.push_back(isCopy ? source : moved);
        if (isCopy) outcome.copies.push_back(moved);
        // The source goes only if its copy still exists; otherwise a failed move would lose the
        // object.
        if (isElsewhere && !isCopy && source && moved) qbdDestroyObject(source.get());
    }
    return outcome;
}

void Drag::restorePointer() const {
    if (!window()) return;
    // Undoes the shape that resize() set. The lines below store where the pointer ended up, so
    // that CurrentPoint is not left at the press.
    wm_ChangeCursor(window(), figureDataOf(figure_.get()).pointer);
    Point pointer;
    ws_FindPointer(&pointer);
    ws_GlobalToLocal(window(), &pointer);
    figureSetCurrentPointFromPixel(figure_.get(), pointer);
}

void qvSelectMoveResize(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    qv::checkArgumentCounts({.maxInputs = 2}, nlhs, nrhs);  // not runGateway: the user may interrupt a drag
    // A missing step becomes -1, which the constructor of Drag replaces by its default.
    const auto step = [&](int i) { return i < nrhs ? Matrix_to_Real_or_minus1(prhs[i]) : -1; };
    const double xStep = step(0), yStep = step(1);
    GObject_tag* figure = currentFigureForCommand();
    Outcome outcome;
    if (GObject_tag* current = get_figure_CurrentObjectPtr(figure)) {
        GObject_tag* axes = get_parent_axes(current);
        // A press on something inside axes, such as a line, acts on the axes as a whole.
        const ObjectRef clicked(axes ? axes : current);
        Drag drag(figure, xStep, yStep);
        outcome = drag.follow(clicked);
        drag.restorePointer();
    }
    if (nlhs > 0) plhs[0] = outcome.toStruct();
}
const qv::GatewaySlot slot("selectmoveresize", qvSelectMoveResize);

}  // namespace
