#include "plot_objects/common/data_limits.h"

#include "object_model/values/conversion.h"

namespace qv::plot {

void updateLimits(GObject_tag* object, int dimension, const double* values, int count) {
    GetRealArrayMinAndMax(values, count, &object->dataLimits.low(dimension), &object->logDataLimits.low(dimension));
}
void updateLimits(GObject_tag* object, int dimension, dqArray_tag* values) {
    GetMatrixMinAndMax(values, &object->dataLimits.low(dimension), &object->logDataLimits.low(dimension));
}
void clearLimits(GObject_tag* object, int dimension) {
    object->dataLimits.low(dimension) = object->dataLimits.high(dimension) = 0;
    object->logDataLimits.low(dimension) = object->logDataLimits.high(dimension) = 0;
}
void updateColorLimits(GObject_tag* object, dqArray_tag* colors) {
    if (!object->trueColor) return updateLimits(object, colorDimension, colors);
    object->dataLimits.low(colorDimension) = object->logDataLimits.low(colorDimension) = 0;
    object->dataLimits.high(colorDimension) = object->logDataLimits.high(colorDimension) = 1;
}

void updatePlanarity(GObject_tag* object) {
    const double low = object->dataLimits.low(zDimension), high = object->dataLimits.high(zDimension);
    object->hasZeroZ = (low == 0 && high == 0) || low > high;
}

}  // namespace qv::plot
