// Projects texts, draws them into the figure's window or the depth buffer, and tests them for hits.
#include <algorithm>
#include <cmath>
#include <numbers>
#include <vector>

#include "axes/update_steps.h"
#include "include/internal/axes_services.h"
#include "include/internal/figure_services.h"
#include "include/internal/plot_services.h"
#include "include/internal/render_services.h"
#include "include/internal/selection_handles.h"
#include "include/internal/text_editing.h"
#include "include/internal/ui_containers.h"
#include "object_model/redraw.h"
#include "platform/window/drawing/clip_kept.h"
#include "platform/window/text/glyphs.h"
#include "plot_objects/common/pixel_points.h"
#include "plot_objects/common/render_buffer_state.h"
#include "plot_objects/text/text_object.h"

namespace qv::text {
namespace {

// What a text's Transform method returns: its anchor, and the corners of its box in the order lower left, lower right,
// upper right, upper left.
struct TextPlace {
    // In window pixels, with y growing downwards. The corners share the depth of the anchor, so
    // the box faces the viewer at any rotation.
    Real_point3 anchor, corners[4];
    static const TextPlace* of(const TransformedData* data) {
        return data ? static_cast<const TextPlace*>(data->first) : nullptr;
    }
};

class CornerPixels {
public:
    explicit CornerPixels(const TextPlace& place) {
        std::ranges::transform(place.corners, points_, [](const Real_point3& p) {
            // Coordinates beyond 16 bits stop at the limit instead of wrapping round to the other
            // side of the window: 40000 becomes 32767.
            return Spoint2{saturate<int16_t>(p.x), saturate<int16_t>(p.y)};
        });
    }
    // A copy's polygon_ would still point to the corners of the original.
    CornerPixels(const CornerPixels&) = delete;
    const Spoint2& operator[](int i) const { return points_[i]; }
    const Polygon2* polygon() const { return &polygon_; }

private:
    Spoint2 points_[4];
    const Polygon2 polygon_ = {points_, 4};
};

int wholeDegrees(const TextData& data) { return saturate<int>(data.rotation); }

// Returns the pixels by which the edge extends beyond the box.
int edgeAllowance(const TextData& data, double pixelsPerPoint) {
    if (data.lineWidth <= 2) return 1;
    // Half the line width, projected on both axes, plus one pixel. A line of 4 points at 1.5
    // pixels per point is 6 pixels wide: unrotated this gives 6 / 2 + 1 = 4, at 45 degrees about
    // 5.24 before the conversion to int.
    const double angle = data.rotation * std::numbers::pi / 180, width = pixelsPerPoint * data.lineWidth;
    return saturate<int>(
        (std::abs(std::sin(angle) * width) + std::abs(std::sin(std::numbers::pi / 2 - angle) * width)) * 0.5 + 1);
}

zkrect boundsOf(const TextPlace& place, const TextData& data, double pixelsPerPoint) {
    const auto& c = place.corners;
    const auto [left, right] = std::minmax({c[0].x, c[1].x, c[2].x, c[3].x});
    const auto [top, bottom] = std::minmax({c[0].y, c[1].y, c[2].y, c[3].y});
    // A margin below 2 points gets two more pixels at the left and right. With an allowance of 1,
    // a right side at 120.7 becomes 120 + 1 + 2 = 123.
    const int allowance = edgeAllowance(data, pixelsPerPoint), aside = allowance + (data.margin < 2 ? 2 : 0);
    const auto side = [](double value, int by) { return saturate<int>(std::trunc(value) + by); };
    // The members of a zkrect are in the order top, left, bottom, right.
    return {side(top, -allowance), side(left, -aside), side(bottom, allowance), side(right, aside)};
}

// There is a handle at each corner, and at the midpoint of each side that is long enough.
SelectionHandles* handlesOf(GObject_tag* text, const TextPlace& place) {
    constexpr int shortestSide = 6;  // in units of the handle size
    const auto& c = place.corners;
    std::vector<Real_point3> places(c, c + 4);
    // Opposite sides of the box are equally long, so the length of one decides for both. The
    // result is 4, 6 or 8 handles.
    const auto addMiddles = [&](int a, int b, int oppositeA, int oppositeB) {
        const double length = std::hypot(c[b].x - c[a].x, c[b].y - c[a].y);
        // Written as a negation so that a length that is NaN adds no handles either.
        if (!(std::trunc(length) >= shortestSide * getSelectionHandleSize(nullptr))) return;
        for (const auto& [from, to] : {std::pair(a, b), std::pair(oppositeA, oppositeB)})
            places.push_back({(c[from].x + c[to].x) / 2, (c[from].y + c[to].y) / 2, c[from].z});
    };
    addMiddles(0, 1, 2, 3);
    addMiddles(0, 3, 1, 2);
    return newPixelHandles(text, places.data(), static_cast<int>(places.size()));
}

// Strictly inside: a rectangle that shares a side with b does not count.
bool liesInside(const zkrect& a, const zkrect& b) {
    return b.left < a.left && b.top < a.top && b.right > a.right && b.bottom > a.bottom;
}

// The bounds include the selection handles if those surround the text.
void storeBounds(GObject_tag* text, const TextPlace& place, const zkrect& own) {
    // The old handles are released on each call, and the pointer is cleared first, so the text
    // never refers to handles that are gone.
    freeSelectionHandles(std::exchange(text->selectionHandles, nullptr));
    if (text->selected && text->selectionHighlight) text->selectionHandles = handlesOf(text, place);
    const zkrect around = text->selectionHandles ? computeSelectionHandleBounds(text->selectionHandles) : own;
    const bool isWider = liesInside(own, around);
    const ObjectRef ref(text);
    // The wider bounds are announced to the listeners; afterwards the pixel bounds are set back to
    // the text's own box. A listener may destroy the text, hence the ref.
    sgo_bounds(text, isWider ? &around : &own);  // notifies listeners
    if (isWider && ref) goSetPixelBounds(text, &own);
}

}  // namespace

int overhang(GObject_tag* text) {
    const TextData* data = textDataOf(text);
    return data ? uiLetterOverhang(windowOf(text), data->font.get()) : 0;
}

// Places the text in the window, stores its bounds as a side effect, and returns a new TextPlace
// that the caller must release. Null means that there are no axes, that their update failed, or
// that the text was destroyed meanwhile.
TransformedData* text_transform(GObject_tag* text, int objectIndex, DepthSortEntry* entry) {
    const ObjectRef ref(text);
    GObject_tag* axes = get_parent_axes(text);
    if (!axes || updateAxisRenderData(axes) || !ref) return nullptr;  // the update runs listeners
    // Must precede the measuring below, which reads the font from the text's data.
    update_text_font_reference(text);

    TextPlace place;
    // Writes x, y and z through the address of x, so the three must stay adjacent doubles in
    // Real_point3.
    text_to_pixel(text, &place.anchor.x);
    const TextData& data = *textDataOf(text);
    const double pixelsPerPoint = wm_PixelsPerPoint(windowOf(text));
    double xs[4], ys[4];
    LatexGetTextRotatedBoundingRectangle(text, xs, ys, saturate<int>(pixelsPerPoint * data.margin));
    for (int k = 0; k < 4; ++k) place.corners[k] = {place.anchor.x + xs[k], place.anchor.y + ys[k], place.anchor.z};
    const zkrect bounds = boundsOf(place, data, pixelsPerPoint);
    // Hit testing passes a null entry, since it needs no place in the depth order.
    if (entry) *entry = {objectIndex, double(bounds.right), 0};
    // Runs listeners that may destroy the text, so nothing below may read the text or its data.
    // The place is a local copy for that reason.
    storeBounds(text, place, bounds);

    // Both blocks come from dqMalloc and must go back to that allocator, not to delete.
    return new (dqMalloc(sizeof(TransformedData))) TransformedData{new (dqMalloc(sizeof(TextPlace))) TextPlace(place)};
}

DepthSortPolygon* text_subobj_poly(GObject_tag* text, int, TransformedData* data) {
    const TextPlace* place = TextPlace::of(data);
    if (!place || !textDataOf(text)) return nullptr;
    const zkrect box = boundsOf(*place, *textDataOf(text), wm_PixelsPerPoint(windowOf(text)));
    // For depth sorting the text is a single point, its anchor. The box it covers on the screen
    // travels along in mark.
    DepthSortPolygon* outline = plot::newOutline({&place->anchor, 1});
    outline->mark = {double(box.left), double(box.top), double(box.right), double(box.bottom)};
    return outline;
}

bool text_ok_to_render(GObject_tag* text, int) {
    const TextData* data = textDataOf(text);
    if (!data || data->isEmpty()) return false;
    // Updated even if the text then turns out not to be drawable, so this check is not free of
    // side effects.
    text->hasZeroZ = liesFlat(text);
    const Real_point3 at = get_text_position(text);
    return std::isfinite(at.x) && std::isfinite(at.y) && std::isfinite(at.z) && text->visible &&
           !get_text_editing(text);
}

bool text_object_in_rect(GObject_tag* text, const zkrect* rect) {
    const ObjectRef ref(text);
    GObject_tag* axes = get_parent_axes(text);
    // The order matters: the update may destroy the text, so ref has to be tested before
    // text_ok_to_render reads it.
    if (!axes || updateAxisRenderData(axes) || !ref || !text_ok_to_render(text, CHECK_SILENTLY)) return false;
    if (text->clipping && !guiSectRect(rect, get_axis_smallbounds(axes))) return false;
    const TextData& data = *textDataOf(text);
    // An unrotated text is hit if its extent meets the rectangle anywhere. A rotated one is tested
    // with one point, the upper left corner of the rectangle, against the polygon of its corners.
    if (data.rotation == 0) {
        zkrect extent;
        get_text_pixel_extent(text, &extent);
        if (!guiSectRect(rect, &extent)) return false;
    } else {
        const qv::TransformedPtr transformed(text_transform(text, -1, nullptr));
        // The transform runs listeners too. The ref must be tested before data is used again,
        // because data belongs to the text.
        if (!transformed || !ref) return false;
        const Spoint2 point = {saturate<int16_t>(rect->left), saturate<int16_t>(rect->top)};
        if (!geoPtInPolygon(point, data.lineWidth, CornerPixels(*TextPlace::of(transformed.get())).polygon()))
            return false;
    }
    double anchor[3];
    text_to_pixel(text, anchor);
    // Set on a hit; after a miss the earlier depth remains.
    text->hitDepth = anchor[2];
    return true;
}

// ---- In the window and in the depth buffer ----

namespace {

// Lays the string out as pieces and sets the window's text state for drawing them.
class LaidOutText {
public:
    // The font, the colour and the rotation set here stay in force while the pieces are drawn, so
    // the object must live until then.
    LaidOutText(GObject_tag* text, WinRec* window, const Real_point3& anchor) : window_(window) {
        const TextData& data = *textDataOf(text);
        wm_SetWindowFont(window, data.font.get());
        wm_SetFGColorPtr(window, data.color.get());
        // The text's own alignment has already gone into the positions of the pieces. Applying it
        // again here would shift them twice.
        wm_SetTextAlignment(window, H_LEFT, V_BASELINE);
        wm_SetTextRotation(window, wholeDegrees(data));
        PrepareLatexStringForDrawing(text, anchor, &pieces_);
        // Replaces the colours that the markup gave to single pieces, if the text has a function
        // for that. Pieces without a colour of their own are left alone.
        for (const StringPackage_tag* piece = pieces_; piece && data.markupColors; piece = piece->next)
            if (piece->color) *piece->color = data.markupColors(*piece->color);
    }
    ~LaidOutText() {
        destroyStringPackage(pieces_);
        // Later drawing in this window would otherwise be rotated as well. The font and the
        // foreground colour are not set back.
        wm_SetTextRotation(window_, 0);
    }
    LaidOutText(const LaidOutText&) = delete;
    StringPackage_tag* pieces() const { return pieces_; }

private:
    WinRec* window_;
    StringPackage_tag* pieces_ = nullptr;
};

// A text inside a container is clipped to it.
void useContainerClip(GObject_tag* text, WinRec* window) {
    GObject_tag* container = ggo_parent(get_parent_axes(text));
    const zkrect* place = container ? getUiContainerPixelPosition(container) : nullptr;
    if (!place) return;
    zkrect visible = *place;
    clipRectToUiContainers(container, &visible);
    ClipRegion clip;
    clip.add(visible);
    // Intersecting keeps the clip that is already in force. Setting the container's region alone
    // could let the text out of it.
    if (const ClipRegion* inForce = wm_GetClipRegion(window)) clip.intersect(*inForce);
    wm_SetClipRegion(window, &clip);
}

void paintEdge(const TextData& data, WinRec* window, const CornerPixels& corners) {
    wm_SetFGColorPtr(window, data.edgeColor.get());
    wm_SetLineType(window, data.lineStyle);
    wm_SetLineWidth(window, data.lineWidth);
    wm_SetLineJoin(window, JOIN_MITER);
    wm_SetLineMarker(window, MARKER_NONE);
    if (data.rotation == 0) {
        // Corner 3 is the upper left and corner 1 the lower right, given as top, left, bottom,
        // right.
        const zkrect frame = {corners[3].y, corners[3].x, corners[1].y, corners[1].x};
        wm_FrameRect(window, &frame);
    } else {
        wm_DrawPoly(window, corners.polygon());
    }
    wm_SetLineJoin(window, JOIN_ROUND);
}

// In xor mode the string is drawn against its own background, not against that of the axes.
class XorAgainst {
public:
    XorAgainst(WinRec* window, const Color_tag* background)
        : window_(window), isUsed_(background && wm_GetDrawMode(window) == DRAW_XOR) {
        if (!isUsed_) return;
        // Copied before the mode changes, so that the destructor can restore the colour. If there
        // was none, it passes null.
        if (const Color_tag* old = wm_GetDrawModeColor(window)) old_ = *old;
        wm_SetDrawMode(window, DRAW_XOR, background);
    }
    ~XorAgainst() {
        if (isUsed_) wm_SetDrawMode(window_, DRAW_XOR, old_ ? &*old_ : nullptr);
    }
    XorAgainst(const XorAgainst&) = delete;

private:
    WinRec* window_;
    const bool isUsed_;
    std::optional<Color_tag> old_;
};

}  // namespace

int text_render(GObject_tag* text, int, TransformedData* transformed, void* passThrough) {
    const TextPlace* place = TextPlace::of(transformed);
    const TextData* data = textDataOf(text);
    if (!data || isLeftToEditor(text) || !place) return 0;
    WinRec* window = windowOf(text);
    // Comes before useContainerClip, which replaces the window's clip region.
    const ClipKept clip(window);
    useContainerClip(text, window);

    const CornerPixels corners(*place);
    if (data->backgroundColor) {
        wm_SetFGColorPtr(window, data->backgroundColor.get());
        wm_PaintPoly(window, corners.polygon());
    }
    // Created after the background is painted, so the background itself still uses the old mode,
    // while the edge and the string use the new one.
    const XorAgainst mode(window, data->backgroundColor.get());
    if (data->hasEdge()) paintEdge(*data, window, corners);

    const LaidOutText string(text, window, place->anchor);
    FullTex_DrawDVIStringPak(window, text, passThrough, string.pieces(), wholeDegrees(*data), nullptr, nullptr);
    return 0;
}

namespace {

void text_zbuffer_draw_tex_string(WinRec* window, GObject_tag*, void* buffer, const char* string,
                                  const Real_point3* position, double rotation) {
    const std::unique_ptr<Bump_tag, Releaser<DestroyBump>> bitmap(
        wm_DrawStringIntoBitmap(window, string, saturate<int>(rotation)));
    // An empty string may yield no bitmap without a warning.
    if (!bitmap && *string) dqWarningMsgIdAndTxt("ZEVRA:Text:DrawStringIntoBitmap", "Failed to draw text string");
    const TriVertex at = plot::vertexAt(*position);
    // Takes the foreground colour from the window, so that must be set before the string is drawn.
    // The address of red is passed on as that of three adjacent doubles.
    const Color_tag color = wm_GetFGColor(window);
    auto* target = static_cast<RenderBuffer*>(buffer);
    if (bitmap) target->drawTextBitmap(target, &at, bitmap.get(), &color.red);
}

void fillBox(RenderBuffer* buffer, const TriVertex (&c)[4], const double* rgb) {
    // Both triangles start at corner 0, so the corners must be given in order around the box.
    buffer->drawTriangleFlat(buffer, &c[0], &c[1], &c[2], rgb);
    buffer->drawTriangleFlat(buffer, &c[0], &c[2], &c[3], rgb);
}

// A rule, such as a fraction bar, is drawn at the depth of the anchor, like the strings around it.
void text_zbuffer_draw_tex_rule(WinRec* window, GObject_tag* text, void* buffer, const Polygon2* rule) {
    double anchor[3];
    text_to_pixel(text, anchor);
    TriVertex corners[4];
    // Reads exactly four points, so a rule has to be a quadrilateral.
    std::transform(rule->points, rule->points + 4, corners, [&](const Spoint2& p) {
        return TriVertex{double(p.x), double(p.y), anchor[2]};
    });
    const Color_tag color = wm_GetFGColor(window);
    fillBox(static_cast<RenderBuffer*>(buffer), corners, &color.red);
}

void drawEdgeIntoBuffer(const TextData& data, WinRec* window, RenderBuffer* buffer, const TriVertex (&corners)[4]) {
    const auto width = saturate<int16_t>(data.lineWidth * wm_PixelsPerPoint(window));
    const double* rgb = &data.edgeColor->red;
    for (int k = 0; k < 4; ++k) {
        // The remainder closes the outline: for k = 3 the line goes from corner 3 back to corner
        // 0.
        const TriVertex *from = &corners[k], *to = &corners[(k + 1) % 4];
        if (data.lineStyle == LINE_SOLID)
            buffer->drawLineFlat(buffer, from, to, rgb, width);
        else
            buffer->drawLineStyled(buffer, from, to, &lineStylePatterns[data.lineStyle], rgb, nullptr, width);
    }
}

}  // namespace

int text_zbuffer_render(GObject_tag* text, TransformedData* transformed, RenderBuffer* buffer) {
    const TextPlace* place = TextPlace::of(transformed);
    const TextData* data = textDataOf(text);
    if (!data || isLeftToEditor(text) || !place) return 0;
    WinRec* window = windowOf(text);
    plot::RenderBufferState state(buffer);
    state.setFaceOffset(0, 0);
    // Null if the text's Clipping is off.
    RenderBufferSetClipRect(buffer, text->clipping ? plotBoxOf(text) : nullptr);

    TriVertex corners[4];
    std::ranges::transform(place->corners, corners, plot::vertexAt);
    // Background, edge and string follow in the same order as in the window, but without an xor
    // mode.
    if (data->backgroundColor) fillBox(buffer, corners, &data->backgroundColor->red);
    if (data->hasEdge()) drawEdgeIntoBuffer(*data, window, buffer, corners);

    // The window is needed here too: the two callbacks below read their colour from it, and the
    // strings are drawn into bitmaps with its text state.
    const LaidOutText string(text, window, place->anchor);
    FullTex_DrawDVIStringPak(window, text, buffer, string.pieces(), wholeDegrees(*data), text_zbuffer_draw_tex_string,
                             text_zbuffer_draw_tex_rule);
    return 0;
}

}  // namespace qv::text
