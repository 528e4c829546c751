// Text of a window: measuring, drawing, and text bitmaps, all from the same laid-out runs.
#include <algorithm>
#include <cmath>
#include <cstring>
#include <numbers>

#include "platform/window/text/glyphs.h"
#include "platform/window/text/state.h"
#include "platform/window/window_state.h"
#include "platform/window/windows.h"

// Measures, draws and makes bitmaps of text with the window's current font and alignment, which
// have to be set first. layOutRun gives glyphs and an advance; startOfBaseline turns the advance
// and the alignment into an offset from the anchor, and the run goes to the draw target or into a
// mask. Measuring rounds the width the same way, so extents match what is drawn. The wm_ functions
// go through the window's method slots, filled by installTextMethods. The caller owns a returned
// Bump_tag and frees it with DestroyBump; its anchor counts from the bitmap's first pixel.
struct Bump_tag {
    int anchorX, anchorY;
    TextMask mask;
};

namespace {

// In pixels, y down
struct Offset {
    double x, y;
};

// From the anchor to the start of the baseline, as if the text were level.
Offset alignmentOffset(const TextState& state, const DeviceFont& font, double width) {
    constexpr double across[] = {0, 0.5, 1};
    // How far the baseline lies below the anchor when that is the top of the line, the top of the
    // capitals, the middle, the baseline or the bottom. A height of 12 and a descent of 4 give 12,
    // the capital height, 4, 0 and -4.
    const double down[] = {double(font.height), double(font.capHeight), (font.height - font.descent) / 2.0, 0,
                           double(-font.descent)};
    // Codes out of range count as the nearest valid one, which also keeps the lookups inside the
    // arrays.
    return {-width * across[std::clamp(state.horizontal, 0, 2)], down[std::clamp(state.vertical, 0, 4)]};
}

// Counterclockwise with y down: (10, 0) turned by 90 degrees ends at (0, -10), straight up. Level
// text returns early and so keeps exact values.
Offset turned(Offset offset, int degrees) {
    if (degrees == 0) return offset;
    const double angle = degrees * std::numbers::pi / 180, cosine = std::cos(angle), sine = std::sin(angle);
    return {offset.x * cosine + offset.y * sine, -offset.x * sine + offset.y * cosine};
}

// Halves always go up, below zero too: -2.5 becomes -2. Moving a text by whole pixels thus never
// changes how it is rounded.
int rounded(double value) { return static_cast<int>(std::floor(value + 0.5)); }
// To the nearest pixel: 95 gives 1, 96 gives 2.
int widthInPixels(int32_t advance) { return (advance + 32) >> 6; }

struct Baseline {
    int x, y;
};
Baseline startOfBaseline(const TextState& state, const DeviceFont& font, int32_t advance, int degrees) {
    // Aligns by the width in whole pixels, the one that stringWidth reports, and not by the finer
    // advance.
    const Offset start = turned(alignmentOffset(state, font, widthInPixels(advance)), degrees);
    return {rounded(start.x), rounded(start.y)};
}

int setFont(WinRec* window, dqFont* font) {
    // Without a font the current one stays, and the call still succeeds.
    if (font) useFont(window, *font);
    return 1;
}

int setDeviceFont(WinRec* window, DeviceFont* font) {
    useFont(window, font);
    return 1;
}

int setAlignment(WinRec* window, int horizontal, int vertical) {
    window->text.horizontal = horizontal;
    window->text.vertical = vertical;
    return 1;
}

int setRotation(WinRec* window, int degrees) {
    // The remainder keeps its sign: -450 becomes -90.
    window->text.degrees = degrees % 360;
    return 1;
}

int stringWidth(WinRec* window, const char* text) {
    return text ? widthInPixels(measureRun(currentFont(window), text)) : 0;
}
int stringHeight(WinRec* window) { return currentFont(window)->height; }
int stringDescent(WinRec* window) { return currentFont(window)->descent; }
int stringCapHeight(WinRec* window) { return currentFont(window)->capHeight; }
int lineSpacing(WinRec* window) { return stringHeight(window) + stringDescent(window); }

int textExtent(WinRec* window, const char* text, zkrect* extent) {
    if (!extent) return 0;
    // Stands in for the text state when there is no window.
    static const TextState level;
    const TextState& state = window ? window->text : level;
    const DeviceFont& font = *currentFont(window);
    const double width = stringWidth(window, text);
    const Offset start = alignmentOffset(state, font, width);
    if (state.degrees == 0) {
        // The box is relative to the anchor; the pen position is not added.
        const int left = rounded(start.x), baseline = rounded(start.y);
        *extent = {baseline - font.height, left, baseline + font.descent, left + static_cast<int>(width)};
        return 1;
    }
    double left = 0, top = 0, right = 0, bottom = 0;
    // Bit 0 of the corner picks the right end, bit 1 the lower edge. Corner 0 sets all four limits
    // and the others widen them, so the zeros above never count.
    for (int corner = 0; corner < 4; ++corner) {
        const Offset at = turned(
            {start.x + (corner & 1 ? width : 0), start.y + (corner & 2 ? font.descent : -font.height)}, state.degrees);
        left = corner ? std::min(left, at.x) : at.x;
        right = corner ? std::max(right, at.x) : at.x;
        top = corner ? std::min(top, at.y) : at.y;
        bottom = corner ? std::max(bottom, at.y) : at.y;
    }
    *extent = {static_cast<int>(std::floor(top)), static_cast<int>(std::floor(left)),
               static_cast<int>(std::ceil(bottom)), static_cast<int>(std::ceil(right))};
    return 1;
}

int drawString(WinRec* window, const char* text) {
    DrawTarget* target = currentTarget(window);
    // Having nothing to draw or nowhere to draw it counts as success.
    if (!target || !text || !*text) return 1;
    const GlyphRun run = layOutRun(currentFont(window), text, window->text.degrees);
    // Turns by the run's own angle, so that the baseline agrees with the glyphs already placed
    // along it.
    const Baseline start = startOfBaseline(window->text, *run.font, run.advance, run.degrees);
    target->text(run, window->drawing.penX + start.x, window->drawing.penY + start.y, currentPaint(window));
    return 1;
}

// Takes the angle from the caller but the alignment from the window. Null for a missing or empty
// text.
Bump_tag* drawIntoBitmap(WinRec* window, const char* text, int degrees) {
    if (!text || !*text) return nullptr;
    const GlyphRun run = layOutRun(currentFont(window), text, degrees);
    const Baseline start = startOfBaseline(window->text, *run.font, run.advance, run.degrees);
    auto* bump = new Bump_tag{0, 0, runMask(run, Shades::blackAndWhite)};
    // The mask's first pixel lies at start + left from the anchor, so the anchor lies at the
    // negative of that from the pixel: a start of -5 and a left of 1 give 4.
    bump->anchorX = -(start.x + bump->mask.left);
    bump->anchorY = -(start.y + bump->mask.top);
    return bump;
}

}  // namespace

void installTextMethods(WindowMethods& methods) {
    methods.SetWindowFont = setFont;
    methods.SetUnadjWindowFont = setDeviceFont;
    methods.SetTextAlignment = setAlignment;
    methods.SetTextRotation = setRotation;
    methods.StringWidth = stringWidth;
    methods.StringHeight = stringHeight;
    methods.StringDescent = stringDescent;
    methods.StringCapHeight = stringCapHeight;
    methods.LineSpacing = lineSpacing;
    methods.GetTextExtent = textExtent;
    methods.DrawString = drawString;
    methods.DrawStringIntoBitmap = drawIntoBitmap;
}

int wm_SetWindowFont(WinRec* window, dqFont* font) { return callSlot(&WindowMethods::SetWindowFont, window, font); }
int wm_SetUnadjWindowFont(WinRec* window, DeviceFont* font) {
    return callSlot(&WindowMethods::SetUnadjWindowFont, window, font);
}
int wm_SetTextAlignment(WinRec* window, int h, int v) {
    return callSlot(&WindowMethods::SetTextAlignment, window, h, v);
}
int wm_SetTextRotation(WinRec* window, int degrees) {
    return callSlot(&WindowMethods::SetTextRotation, window, degrees);
}
int wm_DrawString(WinRec* window, const char* text) { return callSlot(&WindowMethods::DrawString, window, text); }
Bump_tag* wm_DrawStringIntoBitmap(WinRec* window, const char* text, int degrees) {
    return callSlot(&WindowMethods::DrawStringIntoBitmap, window, text, degrees);
}

// Without a window these measure for the screen.
int wm_StringWidth(WinRec* window, const char* text) {
    return window ? callSlot(&WindowMethods::StringWidth, window, text) : stringWidth(nullptr, text);
}
int wm_StringHeight(WinRec* window) {
    return window ? callSlot(&WindowMethods::StringHeight, window) : stringHeight(nullptr);
}
int wm_StringDescent(WinRec* window) {
    return window ? callSlot(&WindowMethods::StringDescent, window) : stringDescent(nullptr);
}
int wm_StringCapHeight(WinRec* window) {
    return window ? callSlot(&WindowMethods::StringCapHeight, window) : stringCapHeight(nullptr);
}
int wm_LineSpacing(WinRec* window) {
    return window ? callSlot(&WindowMethods::LineSpacing, window) : lineSpacing(nullptr);
}
// Without a window the extent is that of level text in the default alignment.
int wm_GetTextExtent(WinRec* window, const char* text, zkrect* extent) {
    return window ? callSlot(&WindowMethods::GetTextExtent, window, text, extent) : textExtent(nullptr, text, extent);
}

// Zeros for a null bitmap; both pointers must be valid.
void GetBumpOffsets(Bump_tag* bump, int* x, int* y) {
    *x = bump ? bump->anchorX : 0;
    *y = bump ? bump->anchorY : 0;
}
void GetBumpSize(Bump_tag* bump, int* w, int* h) {
    *w = bump ? bump->mask.width : 0;
    *h = bump ? bump->mask.height : 0;
}
// The bytes belong to the bitmap and are gone after DestroyBump. Each is 0 or 255.
const uint8_t* GetBumpData(Bump_tag* bump) { return bump ? bump->mask.coverage.data() : nullptr; }
void DestroyBump(Bump_tag* bump) { delete bump; }
