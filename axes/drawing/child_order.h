// The order in which the painters draw the children of an axes, and the transforms under which they do.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "axes/axes_data.h"
#include "axes/axis_render_data.h"
#include "include/internal/painters_records.h"
#include "object_model/object_ref.h"

namespace qv::axes {

constexpr int wholeObject = -1;  // in place of the index of a primitive or of an ObjList

using SharedMatrix = std::shared_ptr<const gui_objects::Matrix4x4d>;

struct DrawnChild {
    ObjectRef ref;
    SharedMatrix matrix = nullptr;                     // the product of those of all transforms above it; null without
    GObject_tag* object() const { return ref.get(); }  // null if it has been deleted meanwhile
};

// Whether the object only holds others and draws nothing itself.
inline bool isGroup(const GObject_tag* object) {
    return object->classId == GROUP_object || object->classId == TRANSFORM_object;
}

// Markers are drawn whole, also where they reach over the plot box.
bool hasMarkers(GObject_tag*);

// Everything below the axes that the painters draw, each object before its own children.
std::vector<DrawnChild> drawableChildren(GObject_tag* axes);

ChildOrder childOrder(const AxisRenderData&, const std::vector<DrawnChild>&);

// Nearest first. Objects of equal depth keep their order, and groups keep their place.
void sortByDepth(const AxisRenderData&, std::vector<DrawnChild>&);

// Widens the bounds of the axes by its LineWidth. Notifies listeners.
void growBoundsByLineWidth(const AxisRenderData&);

// The matrix of a qvtransform, in force while its children are worked on. Nothing for other objects.
class ObjectTransform {
public:
    ObjectTransform(AxisRenderData&, GObject_tag*);
    ObjectTransform(AxisRenderData&, const SharedMatrix&);

private:
    std::optional<NestedTransform> nested_;
};

// All matrices above an object that is not reached by walking the tree, in force until the end of the scope. If there
// are any, the axes is brought up to date first, which runs listeners.
class TransformsAbove {
public:
    explicit TransformsAbove(GObject_tag*);
    TransformsAbove(const TransformsAbove&) = delete;

private:
    std::optional<AxesDataHold> records_;
    std::optional<WithoutTransforms> none_;
    std::optional<ObjectTransform> transform_;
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
