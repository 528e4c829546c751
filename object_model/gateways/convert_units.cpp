// The command that converts a position between units: (object, [x y w h], from, to, reference object).
#include <algorithm>
#include <memory>

#include "include/internal/figure_services.h"
#include "include/internal/ui_containers.h"
#include "object_model/gateways/gateways.h"
#include "object_model/values/conversion.h"
#include "object_model/values/units.h"
#include "platform/objects/dictionary.h"

namespace {

zevraRect targetRect(const dqArray_tag* array) {
    const double* sides = dqReals(array);
    if (!sides || dqCount(array) < 4 || std::max(dqRows(array), dqGetN(array)) != 4)
        dqErrorMsgIdAndTxt("ZEVRA:qvconvertunits:InvalidTarget", "The value to convert must have the form [x y w h].");
    return {sides[0], sides[1], sides[2], sides[3]};
}

int unitsFrom(const dqArray_tag* word, const char* errorId, const char* errorText) {
    if (QBDataType* type = QBTypeRepository::getType("figureUnitsType")) {
        try {
            void* value = type->getZevraConversion()->arrayToValue(word);
            int units = *static_cast<const int*>(value);
            type->releaseValue(value);
            return units;
        } catch (Exception* e) {
            delete e;
        }
    }
    dqErrorMsgIdAndTxt(errorId, "%s", errorText);
}

zkrect qvConvertUnitsReference(GObject_tag* reference, GObject_tag* object) {
    const zkrect* rect = reference->classId == FIGURE_object ? gf_PixelPosition(reference)
                         : reference->classId == ROOT_object ? gf_ContainerRect(object)
                         : utInstanceOf(UICONTAINER_object, reference->classId)
                             ? getUiContainerInnerPixelPosition(reference)
                             : nullptr;
    if (!rect)
        dqErrorMsgIdAndTxt("ZEVRA:qvconvertunits:InvalidReference",
                           "The reference object must be a figure, a container or the root.");
    return *rect;
}

}  // namespace

void qvConvertUnitsV7(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    qv::runGateway({.maxOutputs = 1, .minInputs = 5, .maxInputs = 5}, nlhs, nrhs, [&] {
        zevraRect rect = {};
        GObject_tag* object = Matrix_to_GObject(prhs[0]);
        if (WinRec_tag* window = gf_window(object)) {
            GObject_tag* referenceObject = Matrix_to_GObject(prhs[4]);
            rect = targetRect(prhs[1]);
            int from = unitsFrom(prhs[2], "ZEVRA:qvconvertunits:InvalidFromUnits",
                                 "The units to convert from must be either inches, centimeters, normalized, points, "
                                 "pixels, or characters.");
            int to = unitsFrom(prhs[3], "ZEVRA:qvconvertunits:InvalidUnits",
                               "The units to convert to must be either inches, centimeters, normalized, points, "
                               "pixels, or characters.");
            zkrect reference = qvConvertUnitsReference(referenceObject, object);
            double sides[] = {rect.x, rect.y, rect.width, rect.height};
            gsConvertZevraRect(window, sides, from, to, &reference);
            rect = {sides[0], sides[1], sides[2], sides[3]};
        }
        plhs[0] = zevraRect_to_Matrix(&rect);
    });
}
