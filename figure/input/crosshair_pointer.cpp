// The pointer "fullcrosshair": two lines through the whole window, drawn in xor mode, so that drawing them again
// removes them.
#include "figure/drawing/drawing.h"

#include "figure/window/native_record.h"
#include "include/internal/axes_services.h"
#include "platform/window/drawing/rectangles.h"

namespace {

void toggleLines(WinRec* window, Point at, const Color_tag* color, const Color_tag* behind) {
    constexpr int gap = 3;  // what the pointer points at stays free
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
        if (toX < fromX || toY < fromY) continue;  // the point is close to an edge
        wm_MoveTo(window, fromX, fromY);
        wm_LineTo(window, toX, toY);
    }
    wm_SetDrawMode(window, DRAW_NORMAL, behind);
}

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

void keepBackground(FigureNativeRecord& record, const Color_tag& background) {
    Colortable_tag* table = figureWindowData(record.window)->colorTable;
    Color_tag* old = record.extraFixedColor.get();
    if (old) wm_DeallocateFixedColors(record.window, &old, 1, table);
    record.extraFixedColor.reset(copy_ColorPtr(&background));
    Color_tag* now = record.extraFixedColor.get();
    wm_AllocateFixedColors(record.window, &now, 1, table);
}

}  // namespace

void figureUpdatePointer(GObject_tag* figure, const Point* point) {
    FigureNativeRecord* record = figureNativeRecord(figure);
    if (!record || !record->window || figureDataOf(figure).pointer != POINTER_FULLCROSSHAIR) return;
    const Color_tag background = *colorUnder(figure, point);
    const Color_tag* color =
        suIsSameColor(&background, record->white.get()) ? record->black.get() : record->white.get();
    {
        const Unclipped everywhere(record->window);
        if (record->extraFixedColor)
            toggleLines(record->window, record->crosshairPoint, record->contrastColor, record->extraFixedColor.get());
        if (point) {
            record->crosshairPoint = *point;
            toggleLines(record->window, *point, color, &background);
        }
        wm_Flush(record->window);
    }
    record->contrastColor = color;
    keepBackground(*record, background);
}

void figure_draw_full_pointer(GObject_tag* figure) {
    const FigureNativeRecord* record = figureNativeRecord(figure);
    if (!record || !record->window || !record->extraFixedColor || figureDataOf(figure).pointer != POINTER_FULLCROSSHAIR)
        return;
    toggleLines(record->window, record->crosshairPoint, record->contrastColor, record->extraFixedColor.get());
    wm_Flush(record->window);
}
