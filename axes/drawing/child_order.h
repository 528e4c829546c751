// In which order the painters draw the children of an axes, and what they need to know of each child for it.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "axes/axis_render_data.h"
#include "include/internal/painters_records.h"
#include "object_model/object_ref.h"

namespace qv::axes {

// As the axes keeps it for hit tests (sortMode).
enum ChildOrder {
    ORDER_OF_CHILDREN = 0,
    ORDER_BY_DEPTH = 1,  // whole objects
    ORDER_BY_FACE = 2    // every face and segment on its own
};

// The product of the matrices of all transforms above an object; null without any.
using SharedMatrix = std::shared_ptr<const gui_objects::Matrix4x4d>;
SharedMatrix matrixAbove(GObject_tag*);

struct DrawnChild {
    ObjectRef ref;
    SharedMatrix matrix = nullptr;
    GObject_tag* object() const { return ref.get(); }  // null when it went while others were drawn
};

// What only holds other objects and shows nothing itself
inline bool isGroup(const GObject_tag* object) {
    return object->classId == GROUP_object || object->classId == TRANSFORM_object;
}

// Everything below the axes that the painters draw, each object before its own children.
std::vector<DrawnChild> drawableChildren(GObject_tag* axes);

ChildOrder childOrder(const AxisRenderData&, const std::vector<DrawnChild>&);

// Nearest first. Objects of equal depth keep their order, and groups keep their place.
void sortByDepth(const AxisRenderData&, std::vector<DrawnChild>&);

// Wide lines of the axes itself reach beyond its place. Notifies listeners.
void growBoundsByLineWidth(const AxisRenderData&);
// To be called once for each drawing. Limits can follow the data later than the change that moves them, when only that
// object is to be repainted.
void invalidateMovedContents(GObject_tag* axes);

// The matrix of a qvtransform, in force while its children are worked on. Nothing for other objects.
class ObjectTransform {
public:
    ObjectTransform(AxisRenderData&, GObject_tag*);
    ObjectTransform(AxisRenderData&, const SharedMatrix&);  // for an object that is not reached by walking the tree

private:
    std::optional<NestedTransform> nested_;
};

// The result of an object's Transform method, until the end of the scope.
struct FreeTransformedData {
    void operator()(TransformedData*) const;
};
using TransformedPtr = std::unique_ptr<TransformedData, FreeTransformedData>;

// Transforms an object and appends an entry for each of its primitives.
TransformedPtr transformFaces(GObject_tag*, int objectIndex, std::vector<DepthSortEntry>&);
void sortFaces(std::vector<DepthSortEntry>&, ObjList* objects);  // farthest first

}  // namespace qv::axes
