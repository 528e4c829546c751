// Converts lengths between the six units, through pixels.
#include "object_model/values/units.h"

#include <optional>
#include <utility>

#include "include/internal/root_services.h"
#include "include/property_access.h"
#include "object_model/values/device_pixels.h"
#include "platform/window/window.h"

namespace {

constexpr double cmPerInch = 2.53807;  // not 2.54: saved positions rely on it

struct Size {
    double width, height;
};

// Returns the size of one unit in pixels, or nullopt if it is unknown or zero.
std::optional<Size> pixelsPer(int unit, WinRec* window, const zkrect* reference) {
    // Pixels per inch over units per inch gives pixels per unit: at 96 pixels per inch a point is
    // 96 / 72 = 1.33 pixels.
    const auto perInch = [&](double unitsPerInch) {
        return Size{wm_PixelWidthPerIn(window) / unitsPerInch, wm_PixelHeightPerIn(window) / unitsPerInch};
    };
    Size size = {0, 0};
    switch (unit) {
        case UNITS_INCHES:
            size = perInch(1);
            break;
        case UNITS_CENTIMETERS:
            size = perInch(cmPerInch);
            break;
        case UNITS_NORMALIZED:
            // The unit is the whole reference, so 0.5 of a width of 800 is 400 pixels. A null
            // reference leaves the size at zero, which is refused below like an empty one.
            if (reference)
                size = {double(reference->right) - reference->left, double(reference->bottom) - reference->top};
            break;
        case UNITS_POINTS:
            size = perInch(72);
            break;
        case UNITS_PIXELS:
            // A pixel is sized by the resolution reported for a null window. If that is 100 per
            // inch and this window has 600, one pixel covers 6 device pixels.
            size = perInch(wm_PixelWidthPerIn(nullptr));
            break;
        case UNITS_DEVICE_PIXELS:
            size = {1, 1};
            break;
        case UNITS_CHARACTERS:
            getCharacterCellSize(window, &size.width, &size.height);
            break;
    }
    // convertRectUnits divides by the target's size, so a zero in either direction must not get
    // through. A unit without a case ends here too.
    return size.width != 0 && size.height != 0 ? std::optional(size) : std::nullopt;
}

// Characters
dqFont defaultControlFont() {
    dqFont font;
    if (void* name = hGetPointer(0, "DefaultUicontrolFontName")) {
        font.setName(static_cast<const char*>(name));
        font.setUnits(hGetInt(0, "DefaultUicontrolFontUnits"));  // before the size, which it would convert
        font.setSize(hGetDouble(0, "DefaultUicontrolFontSize"));
        font.setWeight(hGetInt(0, "DefaultUicontrolFontWeight"));
        font.setAngle(hGetInt(0, "DefaultUicontrolFontAngle"));
        hReleasePointer(0, "DefaultUicontrolFontName", name);
    }
    return font;
}

constexpr Size fallbackCell = {5, 13};                        // where the font cannot be measured
constexpr Size largestCell = {500, 1300};                     // a larger measurement is taken for an error
constexpr double linePixelsPerPoint = 1.3, cellAspect = 2.1;  // an estimate for use without a window

std::optional<Size> measureCell(WinRec* window, dqFont& font) {
    wm_SetWindowFont(window, &font);
    // A result outside the limits gives nullopt. getCharacterCellSize then uses the fallback and
    // measures again at its next call with a window.
    Size cell = {double(wm_StringWidth(window, "x")), double(wm_LineSpacing(window))};
    bool isSound =
        cell.width >= 1 && cell.width <= largestCell.width && cell.height > 0 && cell.height <= largestCell.height;
    return isSound ? std::optional(cell) : std::nullopt;
}

// The last font measured and its cell, kept between calls. cell is empty until a window has
// measured this font.
struct MeasuredFont {
    dqFont font;
    std::optional<Size> cell;
    double pixelsPerPoint = 1;  // of the window where it was measured
};

}  // namespace

void getCharacterCellSize(WinRec* window, double* width, double* height) {
    static auto& last = *new MeasuredFont;
    // The defaults are read again at each call. A changed font drops the old cell, so that the
    // next call with a window measures anew.
    if (dqFont font = defaultControlFont(); !font.isEqual(last.font)) last = {std::move(font), std::nullopt, 1};

    Size cell = fallbackCell;
    if (window) {
        if (!last.cell) {
            last.cell = measureCell(window, last.font);
            last.pixelsPerPoint = wm_PixelsPerPoint(window);
        }
        if (last.cell) {
            // The cell is not measured again for another window but scaled by resolution: 6 by 15
            // measured at 1 pixel per point becomes 12 by 30 at 2 pixels per point.
            double scale = wm_PixelsPerPoint(window) / last.pixelsPerPoint;
            cell = {last.cell->width * scale, last.cell->height * scale};
        }
    } else if (last.cell) {
        // Without a window there is no resolution to scale to, so the cell is given as it was
        // measured.
        cell = *last.cell;
    } else if (double points = last.font.getPointSize(); points > 0) {
        // A font of 10 points gives a height of 13 pixels and a width of 13 / 2.1 = 6.19.
        cell = {points * linePixelsPerPoint / cellAspect, points * linePixelsPerPoint};
    }
    *width = cell.width;
    *height = cell.height;
}

double devicePixelsPerPixel(WinRec* window) {
    return wm_GetPrintingFlag(window) ? double(wm_PixelWidthPerIn(window)) / wm_PixelWidthPerIn(nullptr) : 1;
}

bool convertRectUnits(WinRec* window, double rect[4], int from, int to, const zkrect* reference, int oneBased) {
    const auto isPixels = [](int unit) { return unit == UNITS_PIXELS || unit == UNITS_DEVICE_PIXELS; };
    // Outside printing both kinds of pixels are taken as equal. Without this return they would be
    // scaled by the ratio of the resolutions. Equal units succeed even with a null reference.
    if (from == to || (isPixels(from) && isPixels(to) && !wm_GetPrintingFlag(window))) return true;
    std::optional<Size> source = pixelsPer(from, window, reference), target = pixelsPer(to, window, reference);
    if (!source || !target) return false;
    double sx = source->width / target->width, sy = source->height / target->height;
    // The origin shifts x and y but not width and height. With oneBased 1 and 96 pixels per inch,
    // x 101 in device pixels becomes (101 - 1) * 0.75 = 75 points, and the way back adds the 1
    // again.
    double firstPixel = isPixels(from) ? oneBased : 0, added = isPixels(to) ? oneBased : 0;
    rect[0] = (rect[0] - firstPixel) * sx + added;
    rect[1] = (rect[1] - firstPixel) * sy + added;
    rect[2] *= sx;
    rect[3] *= sy;
    return true;
}
void gsConvertRect(WinRec* window, double rect[4], int from, int to, const zkrect* reference) {
    convertRectUnits(window, rect, from, to, reference, 0);
}
void gsConvertZevraRect(WinRec* window, double rect[4], int from, int to, const zkrect* reference) {
    convertRectUnits(window, rect, from, to, reference, 1);
}
