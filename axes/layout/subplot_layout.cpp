// Gives the axes of a grid common margins, so that their plot boxes line up however long their labels are. The script
// that builds the grid stores it in the ApplicationData of the parent: SubplotGrid has the handles, with 0 for empty
// cells; SubplotDirty is not empty when a layout is due; SubplotListeners are the listeners that set it. Each axes has
// its cell in SubplotPosition, and InSubplotLayout while the layout moves it.
#include "include/gateways.h"

#include <algorithm>
#include <cfloat>
#include <cmath>
#include <memory>
#include <optional>
#include <vector>

#include "axes/axes_data.h"
#include "axes/labels/rules.h"
#include "bridges/dictionary_bridge.h"
#include "include/internal/figure_services.h"
#include "include/property_access.h"
#include "object_model/gateways/application_data.h"
#include "object_model/gateways/gateways.h"
#include "object_model/object_ref.h"
#include "object_model/values/conversion.h"

using qv::ObjectRef;

namespace {

constexpr double tolerance = 100 * DBL_EPSILON;  // also the least size of an axes

bool isRealNumbers(const dqArray_tag* value) {
    return dqIs(value, dqDOUBLE) && !dqHasSparseStore(value) && !dqHasImaginary(value);
}
bool hasContent(const dqArray_tag* value) { return value && !dqHoldsNothing(value); }

// Disables the listeners while the layout moves axes, so that the moves do not request another layout.
class ListenersOff {
public:
    explicit ListenersOff(const dqArray_tag* handles) {
        if (!dqIsA(handles, "handle.handle") || dqHoldsNothing(handles)) return;
        QBDataType* type = QBInterfaceVectorType::getType();
        const auto* given = static_cast<QBInterfaceVector*>(qbdtConvertFromZevra(type, handles));
        for (int k = 0; given && k < given->count; ++k) listeners_.emplace_back(given->items[k]);
        qbdtDestroy(type, const_cast<QBInterfaceVector*>(given));
        enable(false);
    }
    ~ListenersOff() { enable(true); }
    ListenersOff(const ListenersOff&) = delete;

private:
    void enable(bool on) {
        uint8_t value = on;
        for (const QBInterfaceRef& listener : listeners_) {
            if (!listener.isAlive()) continue;
            QBErrorStatus refused;  // ignored: the array may hold objects that are not listeners
            QBPropInfo* property = listener.get()->getProperty("Enabled");
            if (property) listener.get()->set(QBDatabaseClient::getInternalClient(), property, &value, &refused);
        }
    }
    std::vector<QBInterfaceRef> listeners_;
};

class MovedByLayout {
public:
    explicit MovedByLayout(GObject_tag* axes) : axes_(axes) {
        qv::setApplicationField(axes, mark, dqCreateLogicalScalar(true));
    }
    ~MovedByLayout() {
        if (GObject_tag* axes = axes_.record()) qv::removeApplicationField(axes, mark);
    }
    MovedByLayout(const MovedByLayout&) = delete;

private:
    static constexpr const char* mark = "InSubplotLayout";
    ObjectRef axes_;
};

// Returns the axes of the grid, column by column. Clears the cells that hold anything else.
std::vector<ObjectRef> axesInGrid(GObject_tag* parent) {
    std::vector<ObjectRef> found;
    const dqArray_tag* grid = qv::applicationField(parent, "SubplotGrid");
    if (!isRealNumbers(grid)) return found;
    std::unique_ptr<dqArray_tag, qv::Releaser<dqReleaseArray>> cleaned;
    for (int i = 0; i < dqCount(grid); ++i) {
        const double handle = dqReals(grid)[i];
        if (handle == 0) continue;
        GObject_tag* axes = qv::objectOfHandle(handle, AXES_object);
        if (axes && ggo_parent(axes) == parent) {
            found.emplace_back(axes);
            continue;
        }
        if (!cleaned) cleaned.reset(dqCreateDeepCopy(grid));
        dqEditReals(cleaned.get())[i] = 0;
    }
    if (cleaned) qv::setApplicationField(parent, "SubplotGrid", cleaned.release());
    return found;
}

bool takesPart(const ObjectRef& axes) { return axes && axesDataOf(axes.get()).position.getUnits() == UNITS_NORMALIZED; }

// Reads the property, which runs the update pass if necessary. Returns nothing if a listener deletes the axes.
std::optional<zevraRect> rectOf(const ObjectRef& axes, const char* property) {
    void* value = goGetPointer(axes.get(), property);
    if (!value || !axes) return std::nullopt;
    const zevraRect rect = *static_cast<zevraRect*>(value);
    goReleasePointer(axes.get(), property, value);
    return rect;
}

// Whether labels stick out beside the plot box: ever further, the narrower the box is.
bool hasSlantedLabels(GObject_tag* axes) {
    using namespace qv::axes;
    const ViewAngles view = ViewAngles::of(axes);
    return labelPlace(view, DIM_X) == LabelPlace::offset || labelPlace(view, DIM_Y) == LabelPlace::offset;
}

// The largest amounts by which TightInset exceeds LooseInset.
struct Margins {
    double left = 0, bottom = 0, right = 0, top = 0;
    double most = 0.6;  // of a cell, both sides together. The rest is for the plot, even if labels meet neighbours

    void makeRoomFor(const zevraRect& tight, const zevraRect& loose) {  // insets: left, bottom, right, top
        left = std::max(left, tight.x - loose.x);
        bottom = std::max(bottom, tight.y - loose.y);
        right = std::max(right, tight.width - loose.width);
        top = std::max(top, tight.height - loose.height);
    }
    zevraRect within(const double* cell) const {
        const auto share = [](double all, double one, double other) {  // the smaller margin is the last to be cut
            return std::min(one, std::max(all / 2, all - other));
        };
        const double across = most * cell[2], down = most * cell[3];
        const double x = share(across, left, right), y = share(down, bottom, top);
        return {cell[0] + x, cell[1] + y, std::max(cell[2] - x - share(across, right, left), tolerance),
                std::max(cell[3] - y - share(down, top, bottom), tolerance)};
    }
};

bool isNear(const zevraRect& a, const zevraRect& b) {
    const auto near = [](double p, double q) { return std::abs(p - q) <= tolerance; };
    return near(a.x, b.x) && near(a.y, b.y) && near(a.width, b.width) && near(a.height, b.height);
}

void moveIntoCell(const ObjectRef& axes, const Margins& margins) {
    const dqArray_tag* cell = qv::applicationField(axes.get(), "SubplotPosition");
    if (!isRealNumbers(cell) || dqCount(cell) != 4) return;
    zevraRect place = margins.within(dqReals(cell));
    const std::optional<zevraRect> current = rectOf(axes, "Position");
    if (!current || isNear(place, *current)) return;
    const MovedByLayout mark(axes.get());
    goSetPointer(axes.get(), "Position", &place);
}

void layOut(GObject_tag* object) {
    const ObjectRef parent(object);
    if (!gf_window(get_parent_figure(object)) || !hasContent(qv::applicationField(object, "SubplotDirty")) ||
        !qv::applicationField(object, "SubplotGrid") || !qv::applicationField(object, "SubplotListeners"))
        return;
    const ListenersOff quiet(qv::applicationField(object, "SubplotListeners"));

    Margins margins;
    for (const ObjectRef& axes : axesInGrid(object)) {
        if (!takesPart(axes)) continue;
        const std::optional<zevraRect> tight = rectOf(axes, "TightInset");
        const std::optional<zevraRect> loose = axes ? rectOf(axes, "LooseInset") : std::nullopt;
        if (!tight || !loose || !axes) continue;
        margins.makeRoomFor(*tight, *loose);
        if (hasSlantedLabels(axes.get())) margins.most = 0.4;
    }
    if (!parent) return;
    for (const ObjectRef& axes : axesInGrid(object))
        if (takesPart(axes)) moveIntoCell(axes, margins);
    if (parent && qv::applicationField(object, "SubplotDirty"))
        qv::setApplicationField(object, "SubplotDirty", dqCreateNumericMatrix(0, 0, dqLOGICAL, 0));
}

void makeLayoutDue(dqArray_tag* handle) {
    GObject_tag* object = nullptr;
    if (HObject_check(handle, &object) || !utInstanceOf(GObject_class, object->classId))
        dqErrorMsgIdAndTxt("ZEVRA:qv:axes:BadHandle", "Invalid handle object");
    GObject_tag* parent = ggo_parent(object);
    if (!parent) return;
    if (!hasContent(qv::applicationField(parent, "SubplotDirty")))
        qv::setApplicationField(parent, "SubplotDirty", dqCreateLogicalScalar(true));
    set_figure_UpdateEventPending(get_parent_figure(object), 1);
}

}  // namespace

void qvSubplotLayout(int nlhs, dqArray_tag**, int nrhs, dqArray_tag** prhs) {
    qv::runGateway({.minInputs = 3}, nlhs, nrhs, [&] { layOut(Matrix_to_GObject(prhs[2])); });
}
void qvSubplotLayoutInvalid(int nlhs, dqArray_tag**, int nrhs, dqArray_tag** prhs) {
    qv::runGateway({.maxOutputs = 0, .minInputs = 1}, nlhs, nrhs, [&] { makeLayoutDue(prhs[0]); });
}
