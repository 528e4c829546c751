// Which object lies under a point. Axes that sort their contents by depth return the nearest one.
#include <cmath>

#include "figure/drawing/drawing.h"
#include "figure/drawing/inside_transform.h"
#include "include/axes.h"
#include "include/internal/axes_services.h"
#include "include/internal/ui_containers.h"
#include "object_model/class_tests.h"
#include "platform/window/drawing/rectangles.h"

using qv::ObjectRef;

namespace {

bool isInAxesBox(GObject_tag* object, Point point) {
    GObject_tag* axes = object->clipping ? get_parent_axes(object) : nullptr;
    const zkrect* box = axes ? get_axis_smallbounds(axes) : nullptr;
    return !box || guiPointInRect(&point, box);
}

// Returns the difference in depth within which the first of two objects is on top, as in the picture. A slanted face
// may be nearer than a line or text that lies on it, because these are hit some pixels beside the place whose depth
// they have.
double sameDepth(GObject_tag* a, GObject_tag* b) {
    if (get_axis_dimension(get_parent_axes(a)) == 2) return 0;
    const auto isMark = [](const GObject_tag* o) { return o->classId == LINE_object || o->classId == TEXT_object; };
    constexpr double roundings = 100, besideMark = 1e6;
    return isMark(a) != isMark(b) ? besideMark : roundings;
}

// Takes a child's hit when it is nearer than what was hit before. One without a depth counts only as long as there is
// nothing else.
void takeNearer(GObject_tag* object, ObjectRef& nearest, GObject_tag* hit) {
    if (std::isnan(hit->hitDepth)) {
        if (!nearest) nearest = ObjectRef(hit);
    } else if (std::isnan(object->hitDepth) || !nearest ||
               hit->hitDepth < object->hitDepth - sameDepth(hit, nearest.get())) {
        nearest = ObjectRef(hit);
        object->hitDepth = hit->hitDepth;
    }
}

// Whether a plotted object is surely not hit, because it lies elsewhere.
bool isFarFrom(Point point, const GObject_tag* plotted) {
    constexpr int farthestHit = 4;  // pixels from the bounds
    const zkrect& r = plotted->bounds;
    const bool isNear = point.h >= r.left - farthestHit && point.h <= r.right + farthestHit &&
                        point.v >= r.top - farthestHit && point.v <= r.bottom + farthestHit;
    const bool isGroup = plotted->classId == GROUP_object || plotted->classId == TRANSFORM_object;
    return !isNear && !isGroup && !plotted->redrawRequested;
}

// Leaves out most of many plotted objects before anything else is asked of them.
std::vector<ObjectRef> childrenNear(Point point, GObject_tag* object) {
    GObject_tag* axes = object->classId == AXES_object ? object : get_parent_axes(object);
    const bool areBoundsKnown = axes && !haveContentsMoved(axes);
    std::vector<ObjectRef> near;
    qv::forEachChild(object, [&](GObject_tag* child) {
        if (!areBoundsKnown || !isFarFrom(point, child)) near.emplace_back(child);
    });
    return near;
}

// Whether the nearest child is on top, and not the first.
bool isSortedByDepth(GObject_tag* parent) {
    static const svFeatureEntry* const honoursDepth = svFindFeatureEntry("HitTestHonorZ");
    if (!honoursDepth || !honoursDepth->value) return false;
    GObject_tag* axes = parent->classId == AXES_object ? parent : get_parent_axes(parent);
    return axes && get_axis_draw_sort_mode(axes) != ORDER_OF_CHILDREN;
}

ObjectRef hitChild(Point point, const ObjectRef& object, std::vector<ObjectRef>* axesList) {
    const bool byDepth = isSortedByDepth(object.get());
    if (!object) return {};
    const qv::InsideTransform inside(object.get());
    ObjectRef result;
    for (const ObjectRef& child : childrenNear(point, object.get())) {
        GObject_tag* hit = child ? hitTestObject(point, child.get(), axesList) : nullptr;
        if (!object) return {};
        if (!hit) continue;
        if (byDepth) {
            takeNearer(object.get(), result, hit);
            continue;
        }
        result = ObjectRef(hit);
        if (!axesList) break;  // the first child is the topmost
    }
    return result;
}

}  // namespace

GObject_tag* hitTestObject(Point point, GObject_tag* tested, std::vector<ObjectRef>* axesList) {
    const ObjectRef object(tested);
    tested->hitDepth = NAN;
    const zkrect probe = {point.v, point.h, point.v, point.h};
    if (isContainerObject(tested)) {
        const zkrect* place = getUiContainerPixelPosition(tested);
        if (!tested->visible || (place && !guiPointInRect(&point, place))) return nullptr;
    }

    if (!tested->visible && IsClassGraphicalComponent(tested->classId)) return nullptr;  // nor are its children hit

    ObjectRef hit;
    if (tested->classId == AXES_object) get_axis_smallbounds(tested);  // its place may have changed since it was drawn
    if (!axesList || tested->classId != AXES_object) hit = hitChild(point, object, axesList);
    // Objects bring their axes up to date first, which notifies listeners.
    if (!object) return nullptr;
    if (!hit && tested->visible && tested->hitTest && GO_ObjectInRect(tested, &probe) && object &&
        isInAxesBox(tested, point))
        hit = object;
    if (axesList && object && tested->classId == AXES_object && GO_ObjectInRect(tested, &probe) && object &&
        isInAxesBox(tested, point))
        axesList->push_back(object);
    return hit.get();
}
