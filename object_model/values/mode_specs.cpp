// Colours and alpha values that may also be a named mode: "none", "auto", "flat" and the like.
#include "object_model/values/conversion.h"

namespace {

int namedMode(const dqArray_tag* array, const PropertyRecord* record) {
    return record->enumTable && dqIs(array, dqCHAR) ? Matrix_to_EnumStrs_EnumValue(array, record->enumTable)
                                                    : noNamedMode;
}

}  // namespace

ColorSpec* Matrix_to_ColorSpec(dqArray_tag* array, PropertyRecord* record) {
    int mode = namedMode(array, record);
    if (mode >= 0) return qv::newValue(ColorSpec{mode, nullptr});
    Color_tag* color = Matrix_to_Color(array);
    return color ? qv::newValue(ColorSpec{noNamedMode, color}) : nullptr;
}

AlphaSpec* Matrix_to_AlphaSpec(dqArray_tag* array, PropertyRecord* record) {
    int mode = namedMode(array, record);
    if (mode >= 0) return qv::newValue(AlphaSpec{mode, 1.0});
    double value = Matrix_to_Real(array);
    if (!(value >= 0 && value <= 1))
        dqErrorMsgIdAndTxt("ZEVRA:qv:set_chck:ValueOutsideRange", "Alpha value must be between 0.0 and 1.0");
    return qv::newValue(AlphaSpec{noNamedMode, value});
}
