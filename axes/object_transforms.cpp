/*
 * Multiplies the matrices of nested transforms and keeps the product in force in the render data
 * of the axes while a scope object lives. A walk down the tree hands its running product to
 * matrixBelow, whereas an object reached directly has its parents climbed by matrixAbove, up to
 * the axes. Null passes through as no transform.
 */
#include "axes/object_transforms.h"

#include "axes/update_steps.h"
#include "include/internal/plot_services.h"
#include "object_model/object_ref.h"

namespace qv::axes {
namespace {

using gui_objects::Matrix4x4d;

SharedMatrix matrixAbove(GObject_tag* object) {
    GObject_tag* parent = ggo_parent(object);
    return parent && parent->classId != AXES_object ? matrixBelow(parent, matrixAbove(parent)) : nullptr;
}

}  // namespace

SharedMatrix matrixBelow(GObject_tag* object, const SharedMatrix& outer) {
    const double* values = get_transform_matrix(object);
    if (!values) return outer;
    return std::make_shared<const Matrix4x4d>(outer ? *outer * Matrix4x4d(values) : Matrix4x4d(values));
}

ObjectTransform::ObjectTransform(AxisRenderData& data, GObject_tag* object) {
    if (const double* values = get_transform_matrix(object)) nested_.emplace(data.transforms, values);
}
ObjectTransform::ObjectTransform(AxisRenderData& data, const SharedMatrix& matrix) {
    if (matrix) nested_.emplace(data.transforms, matrix->getPointer());
}

TransformsAbove::TransformsAbove(GObject_tag* object) {
    const SharedMatrix matrix = matrixAbove(object);
    if (!matrix) return;
    // The update pass can delete the object, so the axes is looked up again through this reference
    // afterwards.
    const ObjectRef ref(object);
    if (GObject_tag* axes = get_parent_axes(object)) updateAxisRenderData(axes);  // before the matrix is pushed
    GObject_tag* axes = get_parent_axes(ref.get());
    if (!axes) return;
    AxisRenderData& data = *records_.emplace(axes)->renderData;
    none_.emplace(data.transforms);
    transform_.emplace(data, matrix);
}

}  // namespace qv::axes
