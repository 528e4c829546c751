// The raw setters of axes properties that do more than store a value. The values have passed their set-checks.
#pragma once

#include "axes/properties/accessors.h"
#include "object_model/properties/rows.h"

namespace qv::axes {

// Marks the axes for a new computation and a redraw. Listeners may delete it meanwhile.
void recomputeAndRedraw(GObject_tag* axes);

// Applies a change that alters the look of the axes. The old bounds are repainted too. The new value is stored before
// listeners are notified of the invalidation.
template <class Change>
void changeAndRedraw(GObject_tag* axes, Change change) {
    GO_InvalObject(axes);
    change(axesDataOf(axes));
    recomputeAndRedraw(axes);
}

// A setter for a plain field. An unchanged value does nothing.
template <class F>
void setAndRedraw(GObject_tag* axes, PropertyValue value, PropertyRecord* record) {
    if (propValuesEqual(record, F::get(axes, record), value)) return;
    changeAndRedraw(axes, [&](AxesData&) { F::set(axes, value, record); });
}
template <class F>
void setAlwaysAndRedraw(GObject_tag* axes, PropertyValue value, PropertyRecord* record) {
    changeAndRedraw(axes, [&](AxesData&) { F::set(axes, value, record); });
}

// Manual keeps the present value, so only a change to auto needs a redraw.
template <class F>
void setCameraMode(GObject_tag* axes, PropertyValue value, PropertyRecord* record) {
    if (F::get(axes, record).asInt() == value.asInt()) return;
    if (value.asInt() == MODE_AUTO)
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
