// Groups and transforms below an axes, and the matrices under which their children are worked on.
#pragma once

#include <memory>
#include <optional>

#include "axes/axes_data.h"
#include "axes/axis_render_data.h"

namespace qv::axes {

// Whether the object only holds others and draws nothing itself.
inline bool isGroup(const GObject_tag* object) {
    return object->classId == GROUP_object || object->classId == TRANSFORM_object;
}

using SharedMatrix = std::shared_ptr<const gui_objects::Matrix4x4d>;

// Returns the matrix for the children of an object that is itself drawn under `outer`. Null stands for no transform.
SharedMatrix matrixBelow(GObject_tag*, const SharedMatrix& outer);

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

}  // namespace qv::axes
