// Raw setters and getters of axes properties that do more than keep a value. Values have been checked by then.
#pragma once

#include "axes/properties/accessors.h"
#include "object_model/properties/rows.h"

namespace qv::axes {

// Marks the axes for a new computation and a redraw. Listeners may delete it meanwhile.
void recomputeAndRedraw(GObject_tag* axes);

// A change after which the axes looks different. Its old place is repainted too; the new value is in place before
// anybody is notified that the axes has to be computed again.
template <class Change>
void changeAndRedraw(GObject_tag* axes, Change change) {
    GO_InvalObject(axes);
    change(axesDataOf(axes));
    recomputeAndRedraw(axes);
}

// For fields that are all that changes. An unchanged value does nothing.
template <class F>
void setAndRedraw(GObject_tag* axes, PropertyValue value, PropertyRecord* record) {
    if (propValuesEqual(record, F::get(axes, record), value)) return;
    changeAndRedraw(axes, [&](AxesData&) { F::set(axes, value, record); });
}
template <class F>
void setAlwaysAndRedraw(GObject_tag* axes, PropertyValue value, PropertyRecord* record) {
    changeAndRedraw(axes, [&](AxesData&) { F::set(axes, value, record); });
}

// The Mode of what has been computed already: manual keeps the present value, so nothing changes on screen.
template <class F>
void setCameraMode(GObject_tag* axes, PropertyValue value, PropertyRecord* record) {
    if (F::get(axes, record).asInt() == value.asInt()) return;
    if (value.asInt())
        setAlwaysAndRedraw<F>(axes, value, record);
    else
        F::set(axes, value, record);
}

void setLimits(GObject_tag* axes, int axis, const Real_point&, const PropertyRecord*);
void setTickValues(GObject_tag* axes, int axis, const NReals*);
void setTickMode(GObject_tag* axes, int axis, int mode);
void setTickLabels(GObject_tag* axes, int axis, const NStrings*);
void setTickLabelMode(GObject_tag* axes, int axis, int mode);

PropertyRecord::RawSet setView, setXform, setVisible, setFontSize, setFontUnits;

}  // namespace qv::axes

// These four decide whether the plot box fills its place: WarpToFill follows them while its own Mode is auto.
void set_axis_CameraViewAngleMode(GObject_tag* axes, int mode);
void set_axis_PlotBoxAspectRatioMode(GObject_tag* axes, int mode);
void set_axis_DataAspectRatioMode(GObject_tag* axes, int mode);
void set_axis_WarpToFillMode(GObject_tag* axes, int mode);
void set_axis_AspectRatio(GObject_tag* axes, const Real_point&);  // plot box, data; NaN: automatic
