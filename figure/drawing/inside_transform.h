/*
 * Applies the matrix of a transform object to its axes' transform stack for the length of a scope,
 * and takes it off again at the end.
 */
#pragma once

#include "include/internal/axes_services.h"
#include "include/internal/plot_services.h"
#include "object_model/object_ref.h"

namespace qv {

// The children of a transform object are where its matrix puts them.
class InsideTransform {
public:
    explicit InsideTransform(GObject_tag* object) {
        const double* matrix = get_transform_matrix(object);
        axes_ = ObjectRef(matrix ? get_parent_axes(object) : nullptr);
        // Without a matrix or axes nothing is pushed, and the destructor then pops nothing.
        if (!axes_) return;
        pushTransform(transforms());
        multiplyTransform(transforms(), matrix);
    }
    ~InsideTransform() {
        if (axes_) popTransform(transforms());
    }
    InsideTransform(const InsideTransform&) = delete;

private:
    TransformBlock& transforms() const { return *GetARDTransformData(get_axis_render_data(axes_.get())); }
    ObjectRef axes_;
};

}  // namespace qv
