// The positions and extents of texts, in window pixels and in their own units.
#include <cmath>
#include <utility>

#include "axes/mapping/data_mapping.h"
#include "axes/object_transforms.h"
#include "axes/properties/accessors.h"
#include "axes/properties/setters.h"
#include "axes/screen_orientation.h"
#include "bridges/dictionary_bridge.h"
#include "include/internal/figure_services.h"
#include "include/internal/painters_records.h"
#include "include/internal/plot_services.h"
#include "include/internal/root_services.h"
#include "object_model/listeners/announcement.h"
#include "object_model/properties/font_rows.h"
#include "object_model/values/device_pixels.h"
#include "plot_objects/common/data_limits.h"
#include "plot_objects/text/text_object.h"

using namespace qv;
using enum plot::DataDimension;
using text::plotBoxOf;
using text::windowOf;

namespace {

// Saturates instead of casting, because converting a double beyond the range of int is undefined
// in C++.
int wholePixel(double value) { return saturate<int>(value, INT32_MAX); }
// Tells whether a conversion found a pixel. Only x and y are tested, since noPlace has an ordinary
// depth of 0.
bool isPlace(const Real_point3& p) { return p.x != noPixel && p.y != noPixel; }

// A position together with its depth, held as a working copy. Conversions change this copy, and
// the text keeps its old place until set_text_units stores the result.
struct Place {
    UnitPos position;
    double z;
};

constexpr Real_point3 noPlace = {noPixel, noPixel, 0};

// Finds the anchor in window pixels, or noPlace without axes. A data point goes through the
// projection of the axes. Other units are resolved within the plot box, whose corner is then
// added: 20 pixels into a box that starts at 100 gives 120. There z passes through unchanged.
Real_point3 pixelsOf(GObject_tag* text, Place& place) {
    GObject_tag* axes = get_parent_axes(text);
    if (!axes) return noPlace;
    if (place.position.getUnits() == UNITS_DATA) {
        const double x = place.position.rect.x, y = place.position.rect.y;
        Real_point3 pixel;
        gs_data_to_pixel(&x, &y, &place.z, axes, &pixel, 1);
        return pixel;
    }
    const zkrect box = *plotBoxOf(text);
    zkrect from;
    getUnitPosPixelRect(windowOf(text), &place.position, &box, &from);
    return {double(from.left) + box.left, double(from.top) + box.top, place.z};
}

// A position counts pixels from 1.
UnitPos inPixels(const Real_point3& anchor, const zkrect& box) {
    // The y axis is flipped, as window rows count downwards and positions upwards. In a box with
    // left 100 and bottom 400, the anchor (150, 380) becomes (51, 21).
    return {{double(wholePixel(anchor.x)) - box.left + 1, double(box.bottom) - wholePixel(anchor.y) + 1, 0, 0},
            UNITS_DEVICE_PIXELS};
}

// Returns the same screen position in other units. A data point that has no pixel keeps its numbers.
Place converted(GObject_tag* text, Place place, int units) {
    const zkrect box = *plotBoxOf(text);
    // Data coordinates go through device pixels first, so both steps below start from a position
    // on the screen.
    if (place.position.getUnits() == UNITS_DATA) {
        const Real_point3 anchor = pixelsOf(text, place);
        if (!isPlace(anchor)) return {{place.position.rect, units}, place.z};
        place = {inPixels(anchor, box), anchor.z};
    }
    if (units == UNITS_DATA) {
        const Real_point3 anchor = pixelsOf(text, place);
        // A text that was placed on the screen has no depth. It comes to lie before the plot box, and turns with it.
        const double depth = anchor.z == 0 ? NAN : anchor.z;
        const Real_point3 point = gs_pixel_to_data(get_parent_axes(text), anchor.x, anchor.y, depth).near;
        return {{{point.x, point.y, 0, 0}, UNITS_DATA}, point.z};
    }
    // Between two screen units only x and y are converted; z remains the same pixel depth.
    setUnitPosUnits(windowOf(text), &place.position, units, &box);
    return place;
}

// The data dimensions that run across and up the screen.
struct ScreenAxes {
    // Both start as x, and y and z replace them where they run along the screen. In a plain 2-D
    // view y is vertical, so the result is x across and y up. If y points at the viewer and z is
    // vertical, up becomes z.
    int across = xDimension, up = xDimension;
    explicit ScreenAxes(GObject_tag* axes) {
        if (axis_is_horizontal_on_screen(axes, yDimension))
            across = yDimension;
        else if (axis_is_vertical_on_screen(axes, yDimension))
            up = yDimension;
        if (axis_is_horizontal_on_screen(axes, zDimension))
            across = zDimension;
        else if (axis_is_vertical_on_screen(axes, zDimension))
            up = zDimension;
    }
};

// Converts a start and a length, given as fractions of the plot box, to data units. The length stays positive.
std::pair<double, double> spanInData(GObject_tag* axes, int axis, double start, double length) {
    // The limits lie in pairs of lower and upper, so those of axis 1 start at index 2.
    const double* limits = GetArdRenderLimits(axes) + 2 * axis;
    const bool isReversed = get_axis_dir(axes, axis) != DIRECTION_NORMAL;
    // The first limit is the one at the left or lower end on the screen, which is the upper limit
    // if the axis is reversed.
    const double first = limits[isReversed], last = limits[!isReversed];
    // With limits 0 and 10, a start of 0.25 and a length of 0.5 give 2.5 and 5. Reversed, the
    // start becomes 7.5 and the length is still 5.
    if (get_axis_scale(axes, axis) != SCALE_LOG)
        return {first + (last - first) * start, (limits[1] - limits[0]) * length};
    // Equal fractions are equal ratios here. With limits 1 and 1000, a start of 1/3 and a length
    // of 1/3 reach from 10 to 100, so the length is 90. Two negative limits work as well, because
    // their ratio is positive.
    const auto valueAt = [&](double fraction) { return first * std::pow(last / first, fraction); };
    return {valueAt(start), std::abs(valueAt(start + length) - valueAt(start))};
}

// Turns a pixel rectangle into left, lower edge, width and height in data units. Each screen
// direction is matched with one data dimension, so the caller admits only 2-D axes.
zevraRect extentInData(GObject_tag* text, const zkrect& extent, const zkrect& box) {
    GObject_tag* axes = get_parent_axes(text);
    // Measured from the lower left corner of the box. With box left 100 and bottom 400, an extent
    // from 150 to 200 across and 350 to 380 down gives 50, 20, 50 and 30.
    double r[4] = {double(extent.left) - box.left, double(box.bottom) - extent.bottom,
                   double(extent.right) - extent.left, double(extent.bottom) - extent.top};
    // Replaces the pixels in r by fractions of the box, which spanInData expects.
    gsConvertRect(windowOf(text), r, UNITS_DEVICE_PIXELS, UNITS_NORMALIZED, &box);
    const ScreenAxes on(axes);
    const auto [x, width] = spanInData(axes, on.across, r[0], r[2]);
    const auto [y, height] = spanInData(axes, on.up, r[1], r[3]);
    return {x, y, width, height};
}

}  // namespace

WinRec* text::windowOf(GObject_tag* text) {
    WinRec* window = gf_window(get_parent_figure(text));
    return window ? window : get_root_window(get_root_object());
}
// The result is null without axes, so code that dereferences it must have checked for axes before,
// as pixelsOf does.
const zkrect* text::plotBoxOf(GObject_tag* text) {
    GObject_tag* axes = get_parent_axes(text);
    return axes ? get_axis_smallbounds(axes) : nullptr;
}

// A label counts as flat whatever its z, because it is drawn in front of everything.
bool text::liesFlat(GObject_tag* text) {
    const TextData& data = *textDataOf(text);
    return data.position.getUnits() != UNITS_DATA || data.z == 0 || is_axis_label_text(text);
}

// Works on a copy of the position, so asking for the pixel does not alter the text. A text under
// destruction yields noPlace.
void text_to_pixel(GObject_tag* text, double anchor[3]) {
    const TextData* data = textDataOf(text);
    Place place = data ? Place{data->position, data->z} : Place{};
    const Real_point3 pixel = data ? pixelsOf(text, place) : noPlace;
    anchor[0] = pixel.x;
    anchor[1] = pixel.y;
    anchor[2] = pixel.z;
}

// Reports z as 0 in units other than data, although the stored pixel depth may differ.
Real_point3 get_text_position(GObject_tag* text) {
    TextData* data = textDataOf(text);
    if (!data) return {};
    const bool isWaiting = data->position.pending;  // only a pending conversion needs the plot box
    const zevraRect& at =
        isWaiting ? *getUnitPosPosition(windowOf(text), &data->position, plotBoxOf(text)) : data->position.rect;
    return {at.x, at.y, data->position.getUnits() == UNITS_DATA ? data->z : 0};
}

void set_text_position(GObject_tag* text, const Real_point3& given) {
    // Copied first, because the reference may point into the text itself, such as at
    // reportedPosition, and listeners may delete the text while it is erased.
    const Real_point3 position = given;
    if (get_text_position(text) == position) return;
    text::changeAndRedraw(text, [&](TextData& data) {
        data.position.setPosition(position.x, position.y, 0, 0);
        data.z = position.z;
    });
}

void set_text_units(GObject_tag* text, int units) {
    TextData& data = *textDataOf(text);
    if (data.position.getUnits() == units) return;
    GObject_tag* axes = get_parent_axes(text);
    if (!axes) {
        // Without axes there is no plot box to convert with, so the numbers stay and only their
        // unit changes.
        data.position = UnitPos(data.position.rect, units);
        return;
    }
    const int label = get_axis_label_index(text);
    // Asked before the position changes, because the record of the label is brought up to date
    // only afterwards.
    const bool isPlacedByAxes = label != notALabel && !get_axis_render_data(axes)->labelRecords[label].wasMoved(text);
    Place place;
    {
        const ObjectRef ref(text);
        const axes::TransformsAbove transforms(text);
        // The text may be gone or in other axes by now. Nothing has been changed yet, so returning
        // leaves it as it was.
        if (!ref || get_parent_axes(text) != axes) return;
        place = converted(text, {data.position, data.z}, units);
    }
    const Real_point3 announced = {place.position.rect.x, place.position.rect.y, place.z};
    const bool isSetByUser = isPlacedByAxes && !get_axis_render_data(axes)->labelBusy[label];
    // Refers to the axes only if they have to place the label again. The single test at the end
    // then also covers axes that a listener has deleted.
    const ObjectRef labelled(isSetByUser ? axes : nullptr);
    announceChange(ObjectRef(text), "Position", announced, [&] {
        TextData& changed = *textDataOf(text);
        // Position and depth must be stored before the record of the label is updated, because
        // that reads them back through get_text_position.
        changed.position = place.position;
        changed.z = place.z;
        // Only a new place means that the user has moved a label, not the same place in other units.
        if (isPlacedByAxes && get_parent_axes(text) == axes)
            get_axis_render_data(axes)->labelRecords[label].position.value = get_text_position(text);
    });
    if (labelled) axes::recomputeAndRedraw(axes);  // the conversion has rounded, so the axes places its label again
}

// ---- Extents ----

void get_text_pixel_extent(GObject_tag* text, zkrect* extent) {
    *extent = {};
    const TextData* data = textDataOf(text);
    if (!data || !get_parent_axes(text)) return;
    double anchor[3];
    text_to_pixel(text, anchor);
    const int x = wholePixel(anchor[0]), y = wholePixel(anchor[1]);
    // An empty text has no size, but still a place: its extent is a single point at the anchor.
    if (data->isEmpty()) {
        *extent = {y, x, y, x};
        return;
    }
    LatexGetTextExtent(text, extent);
    // Half of the edge line lies outside the box. A width of 3 points at 2 pixels per point gives
    // 3 * 2 * 0.5 + 1 = 4 pixels. Lines of up to 1 point add nothing.
    const double margin = data->lineWidth > 1 && data->edgeColor
                              ? std::trunc(data->lineWidth * wm_PixelsPerPoint(windowOf(text)) * 0.5 + 1)
                              : 0;
    // The measured sides are relative to the anchor. The sum is formed in double and then limited,
    // so it cannot overflow an int for a text far outside the window. With x 100, margin 4 and
    // sides -10 and 30, left becomes 86 and right 136.
    const auto moved = [](int side, int by, double further) {
        return std::clamp(saturate<int>(double(side) + by + further), -farthestPixel, farthestPixel);
    };
    *extent = {moved(extent->top, y, -margin), moved(extent->left, x, -margin), moved(extent->bottom, y, margin + 2),
               moved(extent->right, x, margin + 2)};
}

// The result points to a field of the text, which the next call overwrites and which goes away
// with the text.
const zevraRect* get_text_extent(GObject_tag* text) {
    TextData* data = textDataOf(text);
    GObject_tag* axes = get_parent_axes(text);
    if (!data) return nullptr;
    const bool inData = data->position.getUnits() == UNITS_DATA;
    if (!axes || !get_parent_figure(axes) || (inData && get_axis_dimension(axes) != 2))
        return &data->extent;  // keeps its last value
    const zkrect box = *plotBoxOf(text);
    // A size relative to the plot box needs the current height of the box before the text is
    // measured.
    if (!data->font->getHeightIndependentOfReference()) update_text_font_reference(text);
    zkrect extent;
    get_text_pixel_extent(text, &extent);
    if (inData) {
        data->extent = extentInData(text, extent, box);
    } else {
        // Shifted to the upper left corner of the plot box, the origin that pixelsOf also assumes
        // when it adds the corner back.
        const zkrect inBox = {extent.top - box.top, extent.left - box.left, extent.bottom - box.top,
                              extent.right - box.left};
        UnitPos position({}, data->position.getUnits());
        setUnitPosPixelRect(windowOf(text), &position, &box, &inBox);
        data->extent = position.rect;
    }
    return &data->extent;
}

// ---- Font sizes ----

void update_text_font_reference(GObject_tag* text) {
    // Without axes the font keeps its last reference.
    if (const zkrect* box = plotBoxOf(text))
        textDataOf(text)->font->setHeightReference(box->bottom - box->top, windowOf(text));
}

double get_text_fontsize(GObject_tag* text) {
    const TextData* data = textDataOf(text);
    if (!data) return 0;
    // The plot box may have been resized since the last call, so a relative size gets its
    // reference anew.
    if (!data->font->getHeightIndependentOfReference()) update_text_font_reference(text);
    return data->font->getSize();
}

// The pre-set listeners of FontSize still see the font in its old units.
void set_text_fontunits(GObject_tag* text, int units) {
    // Must come before the change of units, which needs the current box height. It is done for
    // absolute sizes too, since the new units may be the relative ones.
    update_text_font_reference(text);
    font::changeUnits(text, get_text_font, units);
}
