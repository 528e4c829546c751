// The order in which the painters draw the children of an axes.
#pragma once

#include <vector>

#include "axes/axes_data.h"
#include "axes/axis_render_data.h"
#include "axes/object_transforms.h"
#include "include/internal/painters_records.h"
#include "object_model/object_ref.h"
#include "object_model/redraw.h"

namespace qv::axes {

constexpr int wholeObject = -1;  // in place of the index of a primitive or of an ObjList

struct DrawnChild {
    ObjectRef ref;
    SharedMatrix matrix = nullptr;                     // the product of those of all transforms above it; null without
    GObject_tag* object() const { return ref.get(); }  // null if it has been deleted meanwhile
};

// Markers are drawn whole, also where they reach over the plot box.
bool hasMarkers(GObject_tag*);

// Everything below the axes that the painters draw, each object before its own children.
std::vector<DrawnChild> drawableChildren(GObject_tag* axes, RenderCheck = CHECK_AND_WARN);

ChildOrder childOrder(const AxisRenderData&, const std::vector<DrawnChild>&);

// Nearest first. Objects of equal depth keep their order, and groups keep their place.
void sortByDepth(const AxisRenderData&, std::vector<DrawnChild>&);

// Widens the bounds of the axes by its LineWidth. Notifies listeners.
void growBoundsByLineWidth(const AxisRenderData&);

// Transforms an object and appends an entry for each of its primitives.
TransformedPtr transformFaces(GObject_tag*, int objectIndex, std::vector<DepthSortEntry>&);
void sortFaces(std::vector<DepthSortEntry>&, ObjList* objects);  // farthest first

}  // namespace qv::axes
