// The pointer "fullcrosshair": two lines through the whole window, drawn in xor mode, so that drawing them again
// removes them.
#include "figure/drawing/drawing.h"

#include "figure/window/native_record.h"
#include "include/internal/axes_services.h"
#include "platform/window/drawing/rectangles.h"

namespace {

// Draws the crosshair and removes it by drawing it a second time. figureUpdatePointer erases the
// lines at their old place, draws them at the new one and then stores the point, the line color
// and the color behind. The next erasure uses these three values, so they must match what is on
// the screen. figure_draw_full_pointer toggles the lines from the same stored state.
void toggleLines(WinRec* window, Point at, const Color_tag* color, const Color_tag* behind) {
    constexpr int gap = 3;  // pixels left free around the pointer
    zkrect area;
    wm_GetDrawableRect(window, &area);
    wm_SetDrawMode(window, DRAW_XOR, behind);
    wm_SetFGColorPtr(window, color);
    wm_SetLineType(window, LINE_SOLID);
    wm_SetLineWidth(window, 0);
    const int lines[][4] = {{0, at.v, at.h - gap, at.v},
                            {at.h + gap, at.v, area.right, at.v},
                            {at.h, 0, at.h, at.v - gap},
                            {at.h, at.v + gap, at.h, area.bottom}};
    for (const auto& [fromX, fromY, toX, toY] : lines) {
        // With the pointer at h = 1 the left line would run from 0 to -2, so it is left out.
        if (toX < fromX || toY < fromY) continue;  // the point is close to an edge
        wm_MoveTo(window, fromX, fromY);
        wm_LineTo(window, toX, toY);
    }
    wm_SetDrawMode(window, DRAW_NORMAL, behind);
}

// The first child axes containing the point decide. Without a point, or outside all axes, the
// figure's background is used.
const Color_tag* colorUnder(GObject_tag* figure, const Point* point) {
    const Color_tag* found = nullptr;
    if (point)
        qv::forEachChild(figure, [&](GObject_tag* child) {
            const zkrect* place = found || child->classId != AXES_object ? nullptr : get_axis_PixelPosition(child);
            if (place && guiPointInRect(point, place)) found = get_axis_color(child);
        });
    return found ? found : gf_BackgroundColor(figure);
}

class Unclipped {
public:
    explicit Unclipped(WinRec* window) : window_(window), wasClipped_(wm_GetClipRegion(window)) {
        // Copied by value, because the destructor hands the window a region after the window's own
        // has been replaced.
        if (wasClipped_) clip_ = *wm_GetClipRegion(window);
        wm_SetClipRegion(window, nullptr);
    }
    ~Unclipped() { wm_SetClipRegion(window_, wasClipped_ ? &clip_ : nullptr); }
    Unclipped(const Unclipped&) = delete;

private:
    WinRec* window_;
    bool wasClipped_;
    ClipRegion clip_;
};

void keepBackground(GObject_tag* figure, const Color_tag& background) {
    WinRec* window = gf_window(figure);
    // The old color must be released before the setter below replaces it.
    if (Color_tag* old = gf_ExtraFixedColor(figure))
        wm_DeallocateFixedColors(window, &old, 1, win_get_ColortablePtr(window));
    sf_ExtraFixedColor(figure, ColorPtr(copy_ColorPtr(&background)));
    Color_tag* kept = gf_ExtraFixedColor(figure);
    wm_AllocateFixedColors(window, &kept, 1, win_get_ColortablePtr(window));
}

bool showsCrosshair(GObject_tag* figure) {
    WinRec* window = gf_window(figure);
    return window && figureDataOf(figure).pointer == POINTER_FULLCROSSHAIR && !wm_GetPrintingFlag(window);
}

void toggleLastCrosshair(GObject_tag* figure) {
    // Without a stored color no crosshair has been drawn yet, so there is nothing to remove.
    if (const Color_tag* behind = gf_ExtraFixedColor(figure))
        toggleLines(gf_window(figure), *gf_CrosshairPoint(figure), gf_ContrastColor(figure), behind);
}

}  // namespace

void figureUpdatePointer(GObject_tag* figure, const Point* point) {
    if (!showsCrosshair(figure)) return;
    // A copy, since the color is needed until keepBackground stores it at the end.
    const Color_tag background = *colorUnder(figure, point);
    const Color_tag* color =
        suIsSameColor(&background, gf_WhiteColor(figure)) ? gf_BlackColor(figure) : gf_WhiteColor(figure);
    WinRec* window = gf_window(figure);
    {
        const Unclipped everywhere(window);
        // Must come before the point, line color and background are replaced, or the old lines
        // would stay on the screen.
        toggleLastCrosshair(figure);
        if (point) {
            sf_CrosshairPoint(figure, *point);
            toggleLines(window, *point, color, &background);
        }
        wm_Flush(window);
    }
    sf_ContrastColor(figure, color);
    keepBackground(figure, background);
}

void figure_draw_full_pointer(GObject_tag* figure) {
    if (!showsCrosshair(figure)) return;
    toggleLastCrosshair(figure);
    wm_Flush(gf_window(figure));
}
