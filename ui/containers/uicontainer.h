// The uicontainer: a rectangle of a figure that holds axes, controls, tables and further containers. Its record, and
// what its subclasses share with it; their shared rows are in container_rows.h, the exported geometry is declared in
// include/ui_objects.h.
#pragma once

#include "object_model/object_ref.h"
#include "object_model/values/owned_values.h"
#include "ui/ui_object.h"

namespace qv {

struct Container : UIObject {
    ColorPtr backgroundColor;  // null: none
    UnitPos position = {{0, 0, 1, 1}, UNITS_NORMALIZED};
    CallbackPtr resizeFcn;
    zkrect pixelRect = {}, innerPixelRect = {};            // as last computed
    uint64_t pixelRectHolds = 0, innerPixelRectHolds = 0;  // see container_geometry.cpp
    zkrect axesReference = {};  // the inner rectangle for which its axes were last recomputed
    int innerRectGuard = 0;     // above 0 while the inner rectangle is being computed
};
inline Container& containerOf(GObject_tag* object) { return *static_cast<Container*>(object); }

void recomputeChildAxes(GObject_tag* container);  // after its inner rectangle has changed; runs listeners

// The setUp function of a container class. Adds the dictionary method "update" and the event ResizeEvent.
void setUpContainerClass(QBClass*);
// The command that creates an object of a container class.
void runContainerCommand(int classId, int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs);

}  // namespace qv

inline Color_tag* uicontainerGetBackgroundColor(GObject_tag* c) { return qv::containerOf(c).backgroundColor.get(); }

// Methods of the class
TransformedData* uicontainerTransform(GObject_tag*, int, DepthSortEntry*);
void uicontainerReleaseFields(GObject_tag*);
bool uicontainerObjectInRect(GObject_tag*, const zkrect*);
void uicontainerScreenChanged(GObject_tag*);
bool uicontainerOkToRender(GObject_tag*, int flag);
void uicontainerValidateChildren(GObject_tag*);
bool uicontainerValidate(GObject_tag*, int okToRender);

// The method table of a container class. The classes differ mainly in their Validate method.
constexpr GObjectMethodTable containerMethods(bool (*validate)(GObject_tag*, int okToRender)) {
    return {.transform = uicontainerTransform,
            .destroy = uicontainerReleaseFields,
            .objectInRect = uicontainerObjectInRect,
            .screenChanged = uicontainerScreenChanged,
            .render = uiObjectRender,
            .zBufferRenderer = uiObjectZBufferRender,
            .okToRender = uicontainerOkToRender,
            .validateChildren = uicontainerValidateChildren,
            .validate = validate};
}
