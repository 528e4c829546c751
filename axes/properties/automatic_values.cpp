// Each value is stored between the property's pre-set and post-set events. An error in a pre-set listener prevents the
// change.
#include "axes/properties/automatic_values.h"

#include <utility>
#include <vector>

#include "axes/axes_object.h"
#include "axes/axis_render_data.h"
#include "axes/properties/setters.h"
#include "axes/update_steps.h"
#include "bridges/dictionary_bridge.h"
#include "include/internal/figure_services.h"
#include "object_model/object_ref.h"
#include "object_model/values/conversion.h"

namespace {

// Looked up once for each place that writes: an update pass writes many values.
QBPropInfo* propertyNamed(const char* name) { return qbdFindQVClass("axes")->getProperty(name); }

// Sends the pre-set event, calls `store`, then sends the post-set event. The record is fetched
// only after the pre-set listeners have run and the axes is known to exist. AxesDeleted is thrown
// instead of returning, so that the code that called for the value does not go on with a deleted
// axes.
template <class Value, class Store>
void announce(GObject_tag* axes, QBPropInfo* property, const Value& value, Store store) {
    const qv::ObjectRef ref(axes);
    void* next = const_cast<Value*>(&value);
    qbiSendPropertyPreSetEvent(ref.interface(), property, next, 1);
    if (!ref) throw AxesDeleted();
    store(axesDataOf(axes));
    qbiSendPropertyPostSetEvent(ref.interface(), property, next, 1);
    if (!ref) throw AxesDeleted();
}

// For values that need no new update pass.
template <auto Member, class T>
void writeField(GObject_tag* axes, QBPropInfo* property, const T& value) {
    // The comparison comes before the events, so listeners hear nothing about a value that stays
    // the same.
    if (axesDataOf(axes).*Member != value)
        announce(axes, property, value, [&](AxesData& data) { data.*Member = value; });
}

// For values on which the render data depend.
template <auto Member, class T>
void writeAndInvalidate(GObject_tag* axes, QBPropInfo* property, const T& value) {
    // An update pass can write back the value it found before. Without this test, that would mark
    // the render data as changed again and ask for another redraw.
    if (axesDataOf(axes).*Member == value) return;
    announce(axes, property, value, [&](AxesData&) {
        // changeAndRedraw may lead to the deletion of the axes. Throwing here keeps announce from
        // sending the post-set event for an object that no longer exists.
        const qv::ObjectRef ref(axes);
        qv::axes::changeAndRedraw(axes, [&](AxesData& data) { data.*Member = value; });
        if (!ref) throw AxesDeleted();
    });
}

// `current` must be in the same units as `value`, or the comparison means nothing. `place` may lie
// inside the record of the axes, since it is written only after announce has checked that the axes
// survived the pre-set listeners.
void writeRect(GObject_tag* axes, QBPropInfo* property, const zevraRect& value, UnitPos& place,
               const zevraRect& current) {
    if (current == value) return;
    announce(axes, property, value, [&](AxesData&) { place.setPosition(value.x, value.y, value.width, value.height); });
}

}  // namespace

void writeback_axis_lim(GObject_tag* axes, int axis, double low, double high) {
    // The order follows the axis index: 0 to 2 for x, y and z, then 3 for CLim and 4 for ALim. The
    // lookup happens once, on the first call.
    static QBPropInfo* const properties[] = {propertyNamed("XLim"), propertyNamed("YLim"), propertyNamed("ZLim"),
                                             propertyNamed("CLim"), propertyNamed("ALim")};
    // This points into the record and is used again after the pre-set listeners, which is possible
    // because announce throws before the store if the axes was deleted.
    double* limits = axesDataOf(axes).limits[axis];
    // Both ends count as one value: going from 0..1 to 0..2 stores both and sends one pair of
    // events, while 0..1 again sends none.
    if (limits[0] == low && limits[1] == high) return;
    announce(axes, properties[axis], Real_point{low, high}, [&](AxesData&) {
        limits[0] = low;
        limits[1] = high;
    });
}

void writeback_axis_ticks(GObject_tag* axes, int axis, TickList* made) {
    static QBPropInfo* const properties[] = {propertyNamed("XTick"), propertyNamed("YTick"), propertyNamed("ZTick")};
    // Ownership is taken at once, so the list is released even if a listener raises an error
    // before it is stored.
    TickListPtr ticks(made);
    std::vector<double> copy;  // a listener may replace the ticks before the next one reads them
    if (ticks) copy.assign(ticks->values, ticks->values + ticks->count);
    // The announced value points to the copy, not to the list, because the list is moved into the
    // render data before the post-set event. For ticks 0, 0.5 and 1 the count is 3; a null list is
    // announced with count 0.
    const NReals value = {static_cast<int>(copy.size()), copy.data()};
    announce(axes, properties[axis], value,
             [&](AxesData& data) { qv::axes::setTicks(*data.renderData, axis, std::move(ticks)); });
}

void writeback_axis_ticklabels(GObject_tag* axes, int axis, const NStrings* given) {
    static QBPropInfo* const properties[] = {propertyNamed("XTickLabel"), propertyNamed("YTickLabel"),
                                             propertyNamed("ZTickLabel")};
    // Listeners run while the labels are announced, so this works on its own copy and not on the
    // caller's list. Null becomes an empty list, which clears the labels.
    const NStrings labels = given ? *given : NStrings();
    announce(axes, properties[axis], labels, [&](AxesData& data) { data.renderData->tickLabels[axis] = labels; });
}

void writeback_axis_TickDir(GObject_tag* axes, int value) {
    static QBPropInfo* const property = propertyNamed("TickDir");
    writeField<&AxesData::tickDir>(axes, property, value);
}
// The camera values are stored by writeField, so writing them does not ask for another update
// pass.
void writeback_axis_CameraViewAngle(GObject_tag* axes, double degrees) {
    static QBPropInfo* const property = propertyNamed("CameraViewAngle");
    writeField<&AxesData::cameraViewAngle>(axes, property, degrees);
}
void writeback_axis_CameraUpVector(GObject_tag* axes, const Real_point3& value) {
    static QBPropInfo* const property = propertyNamed("CameraUpVector");
    writeField<&AxesData::cameraUpVector>(axes, property, value);
}
void writeback_axis_CameraPosition(GObject_tag* axes, const Real_point3& value) {
    static QBPropInfo* const property = propertyNamed("CameraPosition");
    writeField<&AxesData::cameraPosition>(axes, property, value);
}
void writeback_axis_CameraTarget(GObject_tag* axes, const Real_point3& value) {
    static QBPropInfo* const property = propertyNamed("CameraTarget");
    writeField<&AxesData::cameraTarget>(axes, property, value);
}

// Rectangles are compared in the units of the axes.
void writeback_axis_TightInset(GObject_tag* axes, const zevraRect& value) {
    static QBPropInfo* const property = propertyNamed("TightInset");
    // Without a reference rectangle, null is passed on to the conversion.
    const std::optional<zkrect> reference = axisReferenceRect(axes);
    UnitPos& place = axesDataOf(axes).tightInset;
    writeRect(axes, property, value, place,
              *getUnitPosPosition0(gf_window(get_parent_figure(axes)), &place, reference ? &*reference : nullptr));
}
void writeback_axis_position_rect(GObject_tag* axes, const zevraRect& value, const char* name, UnitPos* place) {
    const std::optional<zkrect> reference = axisReferenceRect(axes);
    // The property is looked up on each call because its name comes from the caller; a static, as
    // in the other functions, would keep the first name for good.
    writeRect(axes, propertyNamed(name), value, *place,
              *getUnitPosPosition(gf_window(get_parent_figure(axes)), place, reference ? &*reference : nullptr));
}

// The aspect ratios and WarpToFill go through changeAndRedraw, unlike the camera values, and so
// must only be written when they differ.
void writeback_axis_DataAspectRatio(GObject_tag* axes, const Real_point3& value) {
    static QBPropInfo* const property = propertyNamed("DataAspectRatio");
    writeAndInvalidate<&AxesData::dataAspectRatio>(axes, property, value);
}
void writeback_axis_PlotBoxAspectRatio(GObject_tag* axes, const Real_point3& value) {
    static QBPropInfo* const property = propertyNamed("PlotBoxAspectRatio");
    writeAndInvalidate<&AxesData::plotBoxAspectRatio>(axes, property, value);
}
void writeback_axis_WarpToFill(GObject_tag* axes, int value) {
    static QBPropInfo* const property = propertyNamed("WarpToFill");
    writeAndInvalidate<&AxesData::warpToFill>(axes, property, value);
}
