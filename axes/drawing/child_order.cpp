// The order of the children: as the user arranged them while all of them lie in one plane, by depth
// otherwise.
#include "axes/drawing/child_order.h"

#include <algorithm>
#include <cmath>

#include "axes/update_steps.h"
#include "include/internal/plot_services.h"
#include "include/property_access.h"
#include "object_model/redraw.h"
#include "platform/core/saturate.h"

namespace qv::axes {
namespace {

using gui_objects::Matrix4x4d;

// Whether points of equal z have different ones under the matrix.
bool tilts(const SharedMatrix& matrix) {
    const auto dependsOnPlace = [&](int row) { return matrix->get(row, 1) != 0 || matrix->get(row, 2) != 0; };
    return matrix && (dependsOnPlace(3) || dependsOnPlace(4));
}
// Returns the z of a plane under a matrix that does not tilt it.
double heightUnder(const SharedMatrix& matrix, double z) { return matrix ? matrix->transform({0, 0, z}).z : z; }

void collectDrawableChildren(GObject_tag* parent, const SharedMatrix& matrix, RenderCheck check,
                             std::vector<DrawnChild>& found) {
    forEachChild(parent, [&](GObject_tag* child) {
        if (IsClassGraphicalComponent(child->classId) && child->eraseMode != ERASE_XOR && GO_OkToRender(child, check))
            found.push_back({ObjectRef(child), matrix});
        if (firstChild(child) && GO_OkToRender(child, CHECK_SILENTLY))
            collectDrawableChildren(child, matrixBelow(child, matrix), check, found);
    });
}

// The distance of a whole object from the viewer. Only the z axis counts.
struct DepthKey {
    enum Range { first, second, unknown } range;  // under perspective: above the camera, not above it; then NaN
    double z;
};
struct SortedChild {
    DepthKey key;
    DrawnChild child;
};

// Negative if a is nearer than b, positive if it is farther.
int compareObjectDepth(const DepthKey& a, const DepthKey& b) {
    return a.range != b.range ? a.range - b.range : (a.z > b.z) - (a.z < b.z);
}
bool objectDepthLess(const SortedChild& a, const SortedChild& b) { return compareObjectDepth(a.key, b.key) < 0; }

DepthKey depthKey(const AxesData& axes, const DrawnChild& child) {
    GObject_tag* object = child.object();
    const double own = object->classId == TEXT_object    ? get_text_position(object).z
                       : object->classId == IMAGE_object ? 0
                                                         : object->dataLimits.low(DIM_Z);
    double z = heightUnder(child.matrix, own);
    if (std::isnan(z)) return {DepthKey::unknown, 0};
    if (axes.projection != PROJECTION_PERSPECTIVE)
        return {DepthKey::first, axes.cameraPosition.z > axes.cameraTarget.z ? -z : z};
    z -= axes.cameraPosition.z;
    return z > 0 ? DepthKey{DepthKey::first, z} : DepthKey{DepthKey::second, -z};
}

}  // namespace

bool hasMarkers(GObject_tag* object) {
    const int id = object->classId;
    return (id == LINE_object || id == SURFACE_object || id == PATCH_object) &&
           goGetInt(object, "Marker") != MARKER_NONE;
}

std::vector<DrawnChild> drawableChildren(GObject_tag* axes, RenderCheck check) {
    std::vector<DrawnChild> found;
    found.reserve(100);
    collectDrawableChildren(axes, nullptr, check, found);
    return found;
}

ChildOrder childOrder(const AxisRenderData& data, const std::vector<DrawnChild>& children) {
    if (axesDataOf(data.axes).drawMode != DRAWING_NORMAL) return ORDER_OF_CHILDREN;
    const bool isFlat = axesDataOf(data.axes).dimension == 2;
    ChildOrder order = isFlat ? ORDER_OF_CHILDREN : ORDER_BY_DEPTH;
    for (const DrawnChild& child : children) {
        GObject_tag* object = child.object();
        if (!object) continue;
        if ((isGroup(object) && !isFlat) || tilts(child.matrix)) return ORDER_BY_FACE;
        // Flat children that stay at z 0 keep the order that the user gave them, also in a scaled transform.
        if (isGroup(object) || (object->hasZeroZ && heightUnder(child.matrix, 0) == 0)) continue;
        order = ORDER_BY_DEPTH;
        const bool canBeSplit = object->classId != TEXT_object && object->classId != IMAGE_object;
        if (canBeSplit && object->dataLimits.high(DIM_Z) > object->dataLimits.low(DIM_Z)) return ORDER_BY_FACE;
    }
    return order;
}

void sortByDepth(const AxisRenderData& data, std::vector<DrawnChild>& children) {
    const AxesData& axes = axesDataOf(data.axes);
    std::vector<SortedChild> sorted;
    std::vector<size_t> places;
    for (size_t i = 0; i < children.size(); ++i) {
        GObject_tag* object = children[i].object();
        if (!object || isGroup(object)) continue;
        sorted.push_back({depthKey(axes, children[i]), children[i]});
        places.push_back(i);
    }
    std::stable_sort(sorted.begin(), sorted.end(), objectDepthLess);
    for (size_t i = 0; i < places.size(); ++i) children[places[i]] = sorted[i].child;
}

void growBoundsByLineWidth(const AxisRenderData& data) {
    const double lineWidth = axesDataOf(data.axes).lineWidth;
    if (!(lineWidth > 0.5)) return;
    const int by = std::min(saturate<int>(std::ceil(lineWidth)), farthestPixel);
    const zkrect& r = data.tickLabelExtents;  // not the bounds, which would grow with every frame
    const zkrect grown{r.top - by, r.left - by, r.bottom + by, r.right + by};
    sgo_bounds(data.axes, &grown);
}

// The number of primitives of a patch or surface is known in advance. Other objects are transformed twice, the first
// time to count them.
TransformedPtr transformFaces(GObject_tag* object, int objectIndex, std::vector<DepthSortEntry>& entries) {
    const ObjectRef ref(object);
    const bool isMesh = object->classId == PATCH_object || object->classId == SURFACE_object;
    const TransformedPtr counted(isMesh ? nullptr : GO_GetTransformedData(object, objectIndex, nullptr));
    if (!ref) return nullptr;
    const size_t first = entries.size(), count = std::max(object->primitiveCount, 0);
    entries.resize(first + count, {.objectIndex = objectIndex, .sortKey = noPixel, .subobject = 0});
    return TransformedPtr(GO_GetTransformedData(object, objectIndex, entries.data() + first));
}

void sortFaces(std::vector<DepthSortEntry>& entries, ObjList* objects) {
    if (entries.empty()) return;
    const GObject_tag* axes = get_parent_axes(objects[entries[0].objectIndex].object);
    sortPaintersPrimitives(entries.data(), static_cast<int>(entries.size()), objects, axesDataOf(axes).projection);
}

}  // namespace qv::axes

ChildOrder nextChildOrder(GObject_tag* axes) {
    return qv::axes::childOrder(*axesDataOf(axes).renderData, qv::axes::drawableChildren(axes, CHECK_SILENTLY));
}
