// Places the texts XLabel, YLabel, ZLabel and Title. The axes records each value that it writes. If the label has
// another value the next time, the user has changed it, and the axes leaves it alone from then on.
#include <algorithm>
#include <cmath>
#include <string>

#include "axes/axes_object.h"
#include "axes/labels/rules.h"
#include "axes/labels/spacing.h"
#include "axes/labels/tick_labels.h"
#include "axes/tick_geometry.h"
#include "axes/update_steps.h"
#include "include/internal/figure_services.h"
#include "include/internal/plot_services.h"
#include "include/property_access.h"
#include "object_model/object_ref.h"
#include "object_model/values/conversion.h"
#include "object_model/values/device_pixels.h"
#include "platform/objects/dictionary.h"

namespace qv::axes {
namespace {

struct LabelLook {
    int horizontal, vertical;  // TextHorzAlign, TextVertAlign
    int rotation;              // degrees
};

// Writes into one label. Its listeners may delete the label, after which nothing is written, or the axes,
// which ends the pass.
class LabelWriter {
public:
    // record_ refers into the render data, so the writer must not outlive it. The label may be
    // missing; each setter then returns without writing.
    LabelWriter(AxisRenderData& data, int label)
        : axes_(data.axes),
          label_(axesDataOf(data.axes).labelChildren[label]),
          record_(data.labelRecords[label]),
          busy_(data, label) {}

    void setVisible(bool on) {
        write(
            record_.visible, [](GObject_tag* l) { return int(l->visible); }, int(on),
            [](GObject_tag* l, int value) { l->visible = value; });
    }
    void setLabelRotation(int degrees) {
        write(
            record_.rotation, [](GObject_tag* l) { return saturate<int>(get_text_rotation(l)); }, degrees,
            [](GObject_tag* l, int value) { goSetDouble(l, "Rotation", value); });
    }
    void setLabelHorizontalAlignment(int horizontal) {
        write(record_.horizontalAlignment, get_text_halign, horizontal,
              [](GObject_tag* l, int value) { goSetInt(l, "HorizontalAlignment", value); });
    }
    void setLabelVerticalAlignment(int vertical) {
        write(record_.verticalAlignment, get_text_valign, vertical,
              [](GObject_tag* l, int value) { goSetInt(l, "VerticalAlignment", value); });
    }
    void setColor(const Color_tag* color);
    void setLabelPosition(Real_point3 pixels);  // from the lower left corner of the plot box
    // A moved label keeps its old cached value, which differs from its position. By this
    // restoreLabelPosition recognises the move.
    void updateCachedPosition() {
        if (label_ && record_.position.applied && !record_.wasMoved(label()))
            storeCachedPosition(record_.position.value);
    }
    // Call it after the last setter. Until then, values of a restored label that have no record
    // count as the user's; afterwards they would be overwritten.
    void endPlacement() { record_.isRestored = false; }
    explicit operator bool() const { return static_cast<bool>(label_); }

private:
    GObject_tag* label() const { return label_.get(); }

    // Writes a value unless the label holds one of the user's, and records what the label then
    // holds. An equal value is recorded without a call of `set`.
    template <class T, class Get, class Set>
    void write(AxisLabelRecord::Written<T>& record, Get get, T value, Set set) {
        if (!label_) return;
        T current = get(label());
        // If the axes wrote 90 and the label now has 45, it is left alone. The record stays 90, so
        // that later passes see the difference too.
        if (record.applied && record.value != current) return;
        // A restored label has no record yet to compare with. If 0 is wanted and it has 45, the
        // record becomes 0 without a write, and the next pass stops at the test above.
        if (current != value && record_.isRestored && !record.applied) {
            record = {value, true};
            return;
        }
        if (current != value) {
            set(label(), value);
            checkAxes();
            if (!label_) return;
            // Listeners or the setter itself may have changed the value. If the requested one were
            // recorded, that would look like a change by the user on the next pass.
            current = get(label());
        }
        record = {current, true};
    }
    void checkAxes() const {
        if (!axes_) throw AxesDeleted();
    }
    void storeCachedPosition(const Real_point3&);

    ObjectRef axes_, label_;
    AxisLabelRecord& record_;
    LabelWrite busy_;
};

// Spares the user's colour as write does, but records the requested colour instead of reading it
// back.
void LabelWriter::setColor(const Color_tag* color) {
    if (!label_ || !color) return;
    const Color_tag* current = get_text_color(label());
    if (record_.color.applied && !suIsSameColor(record_.color.value.get(), current)) return;
    // The copy is made first and is what the label gets, so that `color` is not used after
    // listeners have run.
    ColorPtr own(copy_ColorPtr(color));
    const bool isUsers = record_.isRestored && !record_.color.applied;
    if (!isUsers && !suIsSameColor(current, color)) goSetPointer(label(), "Color", own.get());
    record_.color.value = std::move(own);
    record_.color.applied = true;
    checkAxes();
}

constexpr const char* cachedPosition = "CachedPosition";

// Keeps the position on the label as a hidden property, for restoreLabelPosition to compare with.
// The caller has checked that the label exists.
void LabelWriter::storeCachedPosition(const Real_point3& position) {
    QBInterface* i = label_.interface();
    try {
        QBPropInfo* property = i->getInstanceProperty(cachedPosition);
        if (property && property->isVisible()) {  // read from a file, which does not say that it is hidden
            i->removeInstanceProperty(property);
            property = nullptr;
        }
        if (!property) {
            // `own` frees the property if adding it throws; it is released only once it has been
            // added.
            auto own = std::make_unique<QBPropInfoTemplate>(cachedPosition, QBTypeRepository::getType("ZEVRA array"));
            own->setVisible(false);
            i->addInstanceProperty(own.get());
            property = own.release();
        }
        const std::unique_ptr<dqArray_tag, Releaser<dqReleaseArray>> value(Real_point3_to_Matrix(&position));
        i->set(QBDatabaseClient::getInternalClient(), property, value.get());
    } catch (const Tavrin::QException&) {
        // The label is placed correctly without the cached value.
    }
}

void LabelWriter::setLabelPosition(Real_point3 pixels) {
    if (!label_ || record_.wasMoved(label())) return;
    const int units = get_text_units(label());
    double place[4] = {pixels.x, pixels.y};
    gsConvertZevraRect(gf_window(get_parent_figure(label())), place, UNITS_DEVICE_PIXELS, UNITS_PIXELS, nullptr);
    pixels = {place[0], place[1], pixels.z};
    // Position is given in the label's units, so these become pixels for the write and are then
    // put back. A listener may delete the label at each step.
    goSetInt(label(), "Units", UNITS_PIXELS);
    if (label_) goSetPointer(label(), "Position", &pixels);
    if (label_) goSetInt(label(), "Units", units);
    checkAxes();
    if (!label_) return;
    // Read back after the units are restored, since wasMoved compares in those units. A record in
    // pixels would make a label with other units look moved.
    record_.position = {get_text_position(label()), true};
    storeCachedPosition(record_.position.value);
}

// Window y grows downwards, so a label above the box has the smaller y. fromPlotBox turns it round
// for the label.
struct Placement {
    bool isShown;
    Real_point3 at;  // window pixels
    LabelLook look;
};

Placement placeBeside(const AxisRenderData& data, const ViewAngles& view, int axis, const zkrect& box,
                      double distance) {
    const bool isFar = isOnFarSide(view, axis);
    const Spoint2 middle = pixelOnAxis(data, axis, 0.5);
    const double left = box.left - distance, right = box.right + distance;
    if (!isVertical(view, axis)) return {true, {right, double(middle.y), NAN}, {H_CENTER, V_BASELINE, 270}};
    // Text turned by 90 degrees has its bottom to the right. On the left of the box it is anchored
    // at its bottom and on the right at its top, so it grows away from the box both times.
    return {true, {isFar ? right : left, double(middle.y), NAN}, {H_CENTER, isFar ? V_CAP : V_BOTTOM, 90}};
}

Placement placeLabel(const AxisRenderData& data, int axis, const zkrect& box, double distance) {
    const ViewAngles view = ViewAngles::of(data.axes);
    const bool isShown = data.axes->visible && !isAxisBehindCamera(data, axis, 0.5);
    const TextAlignment ticks = tickLabelAlignment(data, axis);
    const LabelLook asTicks{ticks.horizontal, ticks.vertical, 0};
    const Spoint2 middle = pixelOnAxis(data, axis, 0.5);
    switch (labelPlace(view, axis)) {
        case LabelPlace::below: {
            const bool isFar = isOnFarSide(view, axis);
            // With a box from 50 to 300 and a distance of 6, the anchor is at 44 on the far side,
            // and the text stands on it. Otherwise it is at 306, and the text hangs from it.
            const double y = isFar ? box.top - distance : box.bottom + distance;
            return {isShown, {double(middle.x), y, NAN}, {asTicks.horizontal, isFar ? V_BOTTOM : V_CAP, 0}};
        }
        case LabelPlace::beside: {
            Placement place = placeBeside(data, view, axis, box, distance);
            place.isShown = isShown;
            return place;
        }
        case LabelPlace::besideZ:
            // At these elevations the view is along the z axis, which leaves no line to label.
            return {isShown && std::abs(view.elevation) != 90,
                    {box.left - distance, double(middle.y), NAN},
                    {H_CENTER, V_BOTTOM, 90}};
        case LabelPlace::offset: {
            // The anchor lies in the half away from the scale factor: with the factor at end 1, it
            // is a quarter of the way along.
            const int end = labelEndChoice(data, view).at[axis];
            Placement place{isShown, labelOffset3D(data, view, axis, pixelOnAxis(data, axis, end == 1 ? 0.25 : 0.75)),
                            asTicks};
            // Depth 0 is in front of everything, but under perspective it is the camera itself, which has no pixel.
            if (axesDataOf(data.axes).projection == PROJECTION_PERSPECTIVE) place.at.z = NAN;
            return place;
        }
        case LabelPlace::hidden:
            break;
    }
    // Even a hidden label needs a full placement, because placeAxisLabel writes position and
    // alignment regardless.
    return {false, {0, 0, NAN}, asTicks};
}

// Returns the box that the text will have at this placement, horizontal or upright.
zkrect boxOf(const Placement& place, GObject_tag* text) {
    zkrect now;
    get_text_pixel_extent(text, &now);
    int width = now.right - now.left, height = now.bottom - now.top;
    const bool isUpright = place.look.rotation != 0;
    // The extent was measured at the label's present rotation. From 0 to 90 degrees width and
    // height change places; from 90 to 270 they do not.
    if (std::remainder(get_text_rotation(text) - place.look.rotation, 180) != 0) std::swap(width, height);
    const int size = isUpright ? width : height, vertical = place.look.vertical, accents = get_text_overhang(text);
    const int above = vertical == V_MIDDLE ? (size + accents) / 2 : vertical < V_MIDDLE ? accents : size;
    // The alignment counts half widths: with 1 and a width of 80, a horizontal text starts 40
    // pixels left of its anchor.
    const int left = saturate<int>(place.at.x) - (isUpright ? above : place.look.horizontal * width / 2);
    const int top = saturate<int>(place.at.y) - (isUpright ? height / 2 : above);
    return {top, left, top + height, left + width};
}

// With the left of the plot box at 100 and its bottom at 400, the window point (250, 406) becomes
// (150, -6), just below the box.
Real_point3 fromPlotBox(const AxisRenderData& data, const Real_point3& p) {
    return {p.x - data.plotBoxRect.left, data.plotBoxRect.bottom - p.y, p.z};
}

}  // namespace
}  // namespace qv::axes

using namespace qv::axes;

// False until a position is recorded, so that the first placement is not held back.
bool AxisLabelRecord::wasMoved(GObject_tag* label) const {
    return position.applied && position.value != get_text_position(label);
}

void placeAxisLabel(AxisRenderData& data, int axis, const zkrect& box, double sixteenthInch) {
    LabelWriter label(data, axis);
    if (!label) return;
    Placement place = placeLabel(data, axis, box, sixteenthInch);
    const zkrect text = boxOf(place, axesDataOf(data.axes).labelChildren[axis]);
    if (place.isShown && text.left != text.right) {
        const Spoint2 middle = pixelOnAxis(data, axis, 0.5);
        // The direction leads from the middle of the axis to the label, so the text moves further
        // away from its axis. The shift is zero if 60 screen pixels are not enough.
        const Spoint2 shift = shiftClearOfTickLabels(data, text, place.at.x - middle.x, place.at.y - middle.y);
        place.at.x += shift.x;
        place.at.y += shift.y;
    }
    // If listeners delete the axes, the setter throws, so the lines after it do not touch `data`.
    label.setVisible(place.isShown);
    label.setLabelRotation(place.look.rotation);
    label.setLabelPosition(fromPlotBox(data, place.at));
    label.setColor(axesDataOf(data.axes).axisColors[axis].get());
    label.setLabelHorizontalAlignment(place.look.horizontal);
    label.setLabelVerticalAlignment(place.look.vertical);
    label.endPlacement();
}

// Centres the title above the plot box. Call it after the x and y labels are placed, since the
// title may have to stand on top of one of them.
void placeTitle(GObject_tag* axes, const zkrect& plotBox) {
    AxesData& own = axesDataOf(axes);
    LabelWriter label(*own.renderData, LABEL_TITLE);
    if (!label) return;
    WinRec* window = gf_window(get_parent_figure(axes));
    wm_SetWindowFont(window, &own.font);
    const int height = wm_StringHeight(window) + wm_StringDescent(window);
    // With a line of 20 pixels the title ends 10 above the box, 20 above it if an axis has its
    // tick labels there, or 10 above that axis's own label.
    int bottom = plotBox.top - height / 2;
    const ViewAngles view = ViewAngles::of(axes);
    for (int axis : {DIM_X, DIM_Y}) {
        if (!isOnFarSide(view, axis) || !isHorizontal(view, axis)) continue;
        bottom = plotBox.top - height;  // the tick labels take a line
        if (GObject_tag* below = own.labelChildren[axis]) {
            zkrect extent;
            get_text_pixel_extent(below, &extent);
            bottom = extent.top - height / 2;
        }
    }
    zkrect extent;
    get_text_pixel_extent(own.labelChildren[LABEL_TITLE], &extent);
    wm_SetWindowFont(window, &own.font);
    const int middle = (plotBox.right - plotBox.left) / 2, half = (extent.right - extent.left) / 2;
    const zkrect box{bottom - (extent.bottom - extent.top), plotBox.left + middle - half, bottom,
                     plotBox.left + middle + half};
    if (half > 0) bottom += shiftClearOfTickLabels(*own.renderData, box, 0, -1).y;
    // `middle` already counts from the left edge of the box; only y is turned round. A box bottom
    // of 400 and a title bottom of 40 give 360.
    label.setLabelPosition({double(middle), double(plotBox.bottom - bottom), NAN});
    label.setLabelHorizontalAlignment(H_CENTER);
    label.setLabelVerticalAlignment(V_BOTTOM);
    label.endPlacement();
}

// Writes into a label outside an update pass. A listener may delete the axes.
template <class Write>
static void writeNow(GObject_tag* axes, int label, Write write) {
    // Declared outside the try block, so that the hold outlives the writer, whose record_ refers
    // into the data.
    const AxesDataHold records(axes);
    try {
        LabelWriter writer(*records->renderData, label);
        write(writer);
    } catch (const AxesDeleted&) {
    }
}
void setLabelVisible(GObject_tag* axes, GObject_tag*, int label, int visible) {
    writeNow(axes, label, [&](LabelWriter& text) { text.setVisible(visible); });
}
void setLabelColor(GObject_tag* axes, GObject_tag*, int label, const Color_tag* color) {
    writeNow(axes, label, [&](LabelWriter& text) { text.setColor(color); });
}

void cacheLabelPositions(GObject_tag* axes) {
    for (int label = 0; label < axisLabelCount; ++label)
        writeNow(axes, label, [](LabelWriter& text) { text.updateCachedPosition(); });
}

// Rebuilds the position record of a label from its cached value. Without a usable value the record
// stays as it is.
void restoreLabelPosition(GObject_tag* text, int label) {
    QBPropInfo* property = text->qbi->getInstanceProperty(cachedPosition);
    if (!property) return;
    QBDatabaseClient* const client = QBDatabaseClient::getInternalClient();
    QBErrorStatus ignored;
    auto* value = static_cast<dqArray_tag*>(text->qbi->get(client, property, &ignored));
    if (dqIs(value, dqDOUBLE) && dqCount(value) == axisCount) {  // a file may hold anything
        const double* placed = dqReals(value);
        AxisLabelRecord& record = get_axis_render_data(ggo_parent(text))->labelRecords[label];
        // `applied` is set first because wasMoved is false without it. It stays set only if the
        // label is not at the cached place; otherwise the axes is free to place the label again.
        record.position = {{placed[0], placed[1], placed[2]}, true};
        record.position.applied = record.wasMoved(text);
    }
    // The value is given back even if its contents were rejected.
    property->releaseValue(client, text->qbi, value);
}

// Carries the user's changes over to a copied axes. The copy takes the old record, not the label's
// value: with 90 recorded and 45 on both labels, the next pass leaves the copy's label alone too.
void keepLabelChanges(GObject_tag* source, GObject_tag* copy, int label) {
    const AxisLabelRecord& written = get_axis_render_data(ggo_parent(source))->labelRecords[label];
    AxisLabelRecord& own = get_axis_render_data(ggo_parent(copy))->labelRecords[label];
    const auto keep = [](const auto& from, auto& to, auto current) {
        if (from.applied && from.value != current) to = from;
    };
    keep(written.visible, own.visible, int(source->visible));
    keep(written.rotation, own.rotation, qv::saturate<int>(get_text_rotation(source)));
    keep(written.horizontalAlignment, own.horizontalAlignment, get_text_halign(source));
    keep(written.verticalAlignment, own.verticalAlignment, get_text_valign(source));
    if (written.wasMoved(source)) own.position = written.position;
}
