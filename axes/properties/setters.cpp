/*
 * Stores new property values in an axes and, where they alter its look, marks it for a new update
 * pass. Most setters here do their store inside changeAndRedraw, which invalidates the object
 * first and requests the recomputation and redraw afterwards. The setters for limits, font size,
 * Xform and visibility only store, because the listeners of these properties request the pass.
 * Invalidation, label changes and write-backs can run listeners that delete the axes, so code that
 * goes on after them asks an ObjectRef again or catches AxesDeleted. Changes to the shape modes
 * end in update_axis_WarpToFill, which derives WarpToFill from three of them.
 */
#include "axes/properties/setters.h"

#include <algorithm>
#include <cmath>
#include <memory>

#include "axes/axes_object.h"
#include "axes/axis_render_data.h"
#include "axes/mapping/data_mapping.h"
#include "axes/properties/automatic_values.h"
#include "axes/update_steps.h"
#include "include/internal/figure_services.h"
#include "object_model/object_ref.h"
#include "object_model/redraw.h"
#include "object_model/values/conversion.h"

namespace {

// The fraction is cut off before the test: 90.7 counts as a quarter turn, 91 does not. Negative
// angles work too, since -90 leaves -0, which equals 0. NaN and infinity give NaN and fail.
bool isQuarterTurn(double degrees) { return std::fmod(std::trunc(degrees), 90) == 0; }

// Exponents have two thirds of the font size, but at least 6 points. A normalized font has no size in points before the
// axes is laid out.
double exponentSize(const dqFont& font) {
    constexpr double ratio = 2 / 3.0, smallest = 6;
    if (!font.getHeightIndependentOfReference()) return font.getSize() * ratio;
    // The clamp picks the factor. 12 points: 6 / 12 is raised to 2/3, giving 8. 8 points: 6 / 8 =
    // 0.75 gives 6. 4 points: 1.5 is cut to 1, so the exponent stays at 4 and never exceeds its
    // font.
    return font.getSize() * std::clamp(smallest / font.getPointSize(), ratio, 1.0);
}

TickListPtr tickListOf(const NReals* values) {
    const int count = values ? values->count : 0;
    TickListPtr list(qv::newValue(TickList{count, nullptr}));
    // At least one number is allocated, so an empty list has a real block too, while its count
    // stays 0.
    list->values = static_cast<double*>(utOutOfMemoryCheck(utMalloc(std::max(count, 1) * sizeof(double))));
    if (count > 0) std::copy_n(values->data, count, list->values);
    return list;
}

}  // namespace

void set_axis_view_values(GObject_tag* axes, double azimuth, double elevation) {
    AxesData& data = axesDataOf(axes);
    data.view[0] = azimuth;
    data.view[1] = elevation;
    // The dimension must follow each change of the angles: (0, 90) gives 2, (-37.5, 30) gives 3.
    // locationChanged reads it.
    data.dimension = isQuarterTurn(azimuth) && isQuarterTurn(elevation) ? 2 : 3;
}

void set_axis_fonts(GObject_tag* axes, const dqFont& font) {
    qv::axes::changeAndRedraw(axes, [&](AxesData& data) {
        // Only the exponent font is written. The copy must come first, because it also brings the
        // full size, which the next line reduces.
        data.expFont = font;
        data.expFont.setSize(exponentSize(font));
    });
}

namespace qv::axes {

void recomputeAndRedraw(GObject_tag* axes) {
    // Taken before the recomputation, after which the bare pointer may be dead. Callers that go on
    // with the axes need a reference of their own.
    const ObjectRef ref(axes);
    recompute_axis_render_data(axes);
    if (GObject_tag* alive = ref.record()) GO_RequestRedraw(alive, REDRAW_WITH_CHILDREN);
}

// Limits that the set-check rejects can still come from old files, which are read with property errors off.
void setLimits(GObject_tag* axes, int axis, const Real_point& value, const PropertyRecord* record) {
    // The negated comparison also catches NaN: (1, 1), (2, 1) and (NaN, 1) all fail. With property
    // errors off, such a pair is stored as it is.
    if (!(value.x < value.y) && goPropertyErrorsEnabled())
        dqErrorMsgIdAndTxt("ZEVRA:qv:axes:BadArguments", "%s %s property: '%s'\n%s", "Bad value for", "axes",
                           record->name, "Values must be increasing and non-NaN");
    double* limits = axesDataOf(axes).limits[axis];
    limits[0] = value.x;
    limits[1] = value.y;
}

// Ticks and their labels
void setTickValues(GObject_tag* axes, int axis, const NReals* values) {
    changeAndRedraw(axes, [&](AxesData& data) {
        data.tickMode[axis] = MODE_MANUAL;
        // The ticks are copied, so the caller keeps its vector. Null or no values leave a manual
        // axis without ticks.
        setTicks(*data.renderData, axis, tickListOf(values));
    });
}
// A change to manual redraws too: the mode decides whether a log axis is labelled with values or with powers.
void setTickMode(GObject_tag* axes, int axis, int mode) {
    if (axesDataOf(axes).tickMode[axis] == mode) return;
    changeAndRedraw(axes, [&](AxesData& data) {
        data.tickMode[axis] = mode;
        // Manual keeps the ticks that are there. If there is no list yet, an empty one is stored,
        // so that a manual axis has a list.
        if (mode == MODE_MANUAL && !data.renderData->ticks[axis]) setTicks(*data.renderData, axis, tickListOf(nullptr));
    });
}
void setTickLabels(GObject_tag* axes, int axis, const NStrings* given) {
    constexpr int cellArray = 1;
    NStrings labels = given ? *given : NStrings();
    // Labels that are not a cell array are split at the bar: "a|b" becomes two labels. In a cell
    // array a bar remains text.
    if (labels.getFormat() != cellArray) labels.applyDelimiter('|');
    changeAndRedraw(axes, [&](AxesData& data) { data.renderData->tickLabels[axis] = labels; });
}
void setTickLabelMode(GObject_tag* axes, int axis, int mode) {
    if (axesDataOf(axes).tickLabelMode[axis] == mode) return;
    changeAndRedraw(axes, [&](AxesData& data) {
        data.tickLabelMode[axis] = mode;
        if (mode == MODE_AUTO) data.renderData->tickLabels[axis] = NStrings();
    });
}

// The camera
void setView(GObject_tag* axes, PropertyValue value, PropertyRecord*) {
    const Real_point view = *value.as<const Real_point>();
    const double* current = axesDataOf(axes).view;
    // An unchanged view returns here, so it does not reset a manual camera to automatic below.
    if (view.x == current[0] && view.y == current[1]) return;
    changeAndRedraw(axes, [&](AxesData& data) {
        set_axis_view_values(axes, view.x, view.y);
        data.cameraTargetMode = data.cameraUpVectorMode = data.cameraPositionMode = MODE_AUTO;
        data.viewSource = ViewSource::view;
    });
}
// The post-set listener requests the redraw.
void setXform(GObject_tag* axes, PropertyValue value, PropertyRecord* record) {
    AxesData& data = axesDataOf(axes);
    data.xform.reset(static_cast<double*>(copyForRecord(record, value.p)));
    if (!data.xform) return;
    double view[2];
    gs_transform_to_view(data.xform.get(), view);
    // View and dimension are derived from the matrix to agree with it. Without a matrix they keep
    // their values.
    set_axis_view_values(axes, view[0], view[1]);
    data.viewSource = ViewSource::xform;
}

void setVisible(GObject_tag* axes, PropertyValue value, PropertyRecord*) {
    if (axes->visible == (value.asInt() != 0)) return;
    const ObjectRef ref(axes);
    // Only labels that exist are changed. The reference is tested in each round, since a listener
    // of one label may delete the axes.
    for (int label = 0; label < axisLabelCount && ref.record(); ++label)
        if (GObject_tag* text = axesDataOf(axes).labelChildren[label])
            setLabelVisible(axes, text, label, value.asInt());
    if (ref.record()) axes->visible = value.asInt();
}

// Fonts
void setFontSize(GObject_tag* axes, PropertyValue value, PropertyRecord*) {
    AxesData& data = axesDataOf(axes);
    data.font.setSize(value.d);
    // Needs the new size of the main font, so it comes after setSize.
    data.expFont.setSize(exponentSize(data.font));
}
void setFontUnits(GObject_tag* axes, PropertyValue value, PropertyRecord*) {
    constexpr int normalized = dqFont::normalized;
    if (axesDataOf(axes).font.getUnits() == value.asInt()) return;
    // Only a conversion to or from normalized depends on the height of the axes. It needs an
    // up-to-date layout, hence updatedDataOf, and the reference height must be set before the
    // units.
    const bool needsHeight = value.asInt() == normalized || axesDataOf(axes).font.getUnits() == normalized;
    AxesData& data = needsHeight ? updatedDataOf(axes) : axesDataOf(axes);
    const zkrect& box = data.renderData->positionRect;
    for (dqFont* font : {&data.font, &data.expFont}) {
        if (needsHeight) font->setHeightReference(box.bottom - box.top, gf_window(get_parent_figure(axes)));
        font->setUnits(value.asInt());
    }
    changeAndRedraw(axes, [](AxesData&) {});  // the conversion may round the size
}

}  // namespace qv::axes

// Shape of the plot box
namespace {

constexpr int AxesData::*shapeModes[] = {&AxesData::dataAspectRatioMode, &AxesData::plotBoxAspectRatioMode,
                                         &AxesData::cameraViewAngleMode};

template <int AxesData::*Mode>
void setShapeMode(GObject_tag* axes, int mode, bool changesLook) {
    const qv::ObjectRef ref(axes);
    const auto store = [mode](AxesData& data) { data.*Mode = mode; };
    if (changesLook)
        qv::axes::changeAndRedraw(axes, store);
    else
        store(axesDataOf(axes));
    if (ref.record()) update_axis_WarpToFill(axes);
}

}  // namespace

void update_axis_WarpToFill(GObject_tag* axes) {
    const AxesData& data = axesDataOf(axes);
    if (data.warpToFillMode == MODE_MANUAL) return;
    // One manual mode among the three is enough to turn WarpToFill off.
    const bool fills =
        std::all_of(std::begin(shapeModes), std::end(shapeModes), [&](auto mode) { return data.*mode == MODE_AUTO; });
    try {
        writeback_axis_WarpToFill(axes, fills);
    } catch (const AxesDeleted&) {  // by a listener: there is nothing left to do
    }
}

void set_axis_CameraViewAngleMode(GObject_tag* axes, int mode) {
    setShapeMode<&AxesData::cameraViewAngleMode>(axes, mode, axesDataOf(axes).cameraViewAngleMode != mode);
}
void set_axis_PlotBoxAspectRatioMode(GObject_tag* axes, int mode) {
    // Manual keeps the present ratio, so only the way from manual back to automatic changes the
    // look.
    setShapeMode<&AxesData::plotBoxAspectRatioMode>(
        axes, mode, mode == MODE_AUTO && axesDataOf(axes).plotBoxAspectRatioMode == MODE_MANUAL);
}
void set_axis_DataAspectRatioMode(GObject_tag* axes, int mode) {
    setShapeMode<&AxesData::dataAspectRatioMode>(
        axes, mode, mode == MODE_AUTO && axesDataOf(axes).dataAspectRatioMode == MODE_MANUAL);
}
void set_axis_WarpToFillMode(GObject_tag* axes, int mode) {
    setShapeMode<&AxesData::warpToFillMode>(axes, mode, false);
}

// A number turns the Mode of its ratio to manual. Otherwise the next update pass would overwrite the ratio.
void set_axis_AspectRatio(GObject_tag* axes, const Real_point& value) {
    const double* current = axesDataOf(axes).aspectRatio;
    if (value.x == current[0] && value.y == current[1]) return;
    const Real_point wanted = value;
    const qv::ObjectRef ref(axes);
    try {
        // The pair (2, 3) is stored as plot box {2, 1, 1} and data {1, 3, 1}, which
        // aspectRatioPair reads back as 2 and 3. With (NaN, 3) the plot box becomes automatic and
        // keeps its numbers until they are computed.
        if (!std::isnan(wanted.x)) writeback_axis_PlotBoxAspectRatio(axes, {wanted.x, 1, 1});
        set_axis_PlotBoxAspectRatioMode(axes, std::isnan(wanted.x) ? MODE_AUTO : MODE_MANUAL);
        if (!ref.record()) return;
        if (!std::isnan(wanted.y)) writeback_axis_DataAspectRatio(axes, {1, wanted.y, 1});
        set_axis_DataAspectRatioMode(axes, std::isnan(wanted.y) ? MODE_AUTO : MODE_MANUAL);
    } catch (const AxesDeleted&) {  // by a listener
    }
}
