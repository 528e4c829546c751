/*
 * Finds how an object's markers look by its class, settles one face and one edge colour, and
 * stamps both parts into a render buffer at each visible point. Classes enter a shared list
 * through MarkerRegistration, and the colour getters and the drawing all start from lookOf. A
 * MarkerPass walks the points and decides where a marker shows, while its two MarkerStamps hold
 * the masks and write the pixels, face first and edge over it.
 */
#include "plot_objects/common/markers.h"

#include <algorithm>
#include <vector>

#include "include/internal/axes_services.h"
#include "include/internal/figure_services.h"
#include "include/internal/render_services.h"
#include "platform/geometry/near_plane.h"
#include "platform/window/drawing/markers.h"
#include "plot_objects/common/pixel_points.h"
#include "plot_objects/common/render_buffer_state.h"
#include "plot_objects/common/shared_property_rows.h"
#include "render/zbuffer/buffer_values.h"

namespace qv::plot {
namespace {

// The id is kept as a pointer and read at each lookup, so a class may register before its id has
// been assigned. The variable must outlive the list.
struct MarkerClass {
    const int* id;
    MarkerRegistration::LookOf* lookOf;
};
std::vector<MarkerClass>& markerClasses() {
    // Created on first use, so registrations from static constructors work in any order of source
    // files, and never deleted, so the list is still there while other statics are destroyed.
    static auto& all = *new std::vector<MarkerClass>;
    return all;
}

MarkerLook lookOf(GObject_tag* object) {
    for (const MarkerClass& known : markerClasses())
        if (*known.id == object->classId) return known.lookOf(object);
    // An unregistered class gets the default look, whose marker is MARKER_NONE, so nothing is
    // drawn for it.
    return {};
}

// At most one of the two is set. With neither, this part of the marker is not drawn.
struct MarkerColor {
    const Color_tag* color = nullptr;
    bool isFlat = false;
};

MarkerColor faceColor(GObject_tag* object, const MarkerLook& look) {
    if (!look.face) return {};
    if (look.face->color) return {look.face->color};
    if (look.face->mode == COLOR_AUTO) return {goGetBackgroundColor(object)};
    return {nullptr, look.face->mode == COLOR_FLAT};
}

MarkerColor edgeColor(const MarkerLook& look) {
    if (!look.edge) return {};
    if (look.edge->color) return {look.edge->color};
    // A fixed automatic colour wins over the flag, so points give their own colours only if
    // autoEdge is null.
    if (look.edge->mode == COLOR_AUTO) return {look.autoEdge, !look.autoEdge && look.autoEdgeIsFlat};
    return {nullptr, look.edge->mode == COLOR_FLAT};
}

// One part of a marker as a mask, which is made once for all points.
class MarkerStamp {
public:
    // Small markers get their mask here, for offsets of -400 to 400 pixels around the centre,
    // since the area excludes its bottom and right border. Larger ones wait for press, which knows
    // the centre and so what shows.
    MarkerStamp(const MarkerDrawing& drawing, MarkerPart part, const MarkerColor& color, RenderBuffer* buffer)
        : drawing_(drawing),
          part_(part),
          buffer_(buffer),
          exists_(drawing.has(part) && (color.color || color.isFlat)),
          isKept_(drawing.reach() <= largestKept) {
        if (isKept_ && exists_)
            mask_ = drawing.mask(part, {-largestKept, -largestKept, largestKept + 1, largestKept + 1});
    }

    // Saves drawing what the other stamp covers afterwards.
    void leaveOut(const MarkerStamp& other) {
        // Only the overlap of both areas needs work. The ^ 1 relies on mask bytes being 0 or 1: it
        // gives 0 where the other stamp draws, which clears the byte there.
        zkrect shared;
        guiSectRect(&mask_.area, &other.mask_.area, &shared);
        for (int y = shared.top; y < shared.bottom; ++y) {
            uint8_t* own = &mask_.bytes[mask_.index(shared.left, y)];
            const uint8_t* covered = &other.mask_.bytes[other.mask_.index(shared.left, y)];
            for (int i = 0; i < shared.right - shared.left; ++i) own[i] &= covered[i] ^ 1;
        }
    }

    // The colour is a triple, or a row of the colour table.
    template <class Color>
    void press(const TriVertex& centre, Color color) {
        if (!exists_ || !(centre.z >= 0 && centre.z <= zbuffer::farthestDepth)) return;
        const int x = saturate<int16_t>(centre.x), y = saturate<int16_t>(centre.y);
        if (!isKept_) {  // only what shows of it
            const zkrect& clip = *RenderBufferGetClipRect(buffer_);
            // The clip rectangle is shifted so that the centre becomes the origin of the mask.
            // With a centre at x = 500 and a clip of 0 to 800, the mask spans -500 to 300.
            mask_ = drawing_.mask(part_, {clip.top - y, clip.left - x, clip.bottom - y, clip.right - x});
        }
        const auto& [area, bytes] = mask_;
        if (bytes.empty()) return;
        if constexpr (std::is_same_v<Color, RgbPointer>)
            if (area == zkrect{0, 0, 1, 1} && bytes[0])  // the usual dot
                return buffer_->drawPoint(buffer_, &centre, color);
        // The mask's area excludes its bottom and right border but these bounds include them,
        // hence the - 1. An area of {-2, -2, 3, 3} at x = 10, y = 20 gives {18, 8, 22, 12}, which
        // is 5 by 5 pixels.
        const zkrect bounds = {y + area.top, x + area.left, y + area.bottom - 1, x + area.right - 1};
        if constexpr (std::is_same_v<Color, int>)
            buffer_->fillPolygonMaskIndex(buffer_, &bounds, centre.z, bytes.data(), color);
        else
            buffer_->fillPolygonMask(buffer_, &bounds, centre.z, bytes.data(), color);
    }

private:
    static constexpr int largestKept = 400;  // pixels; of larger ones only what shows is drawn

    const MarkerDrawing& drawing_;
    const MarkerPart part_;
    RenderBuffer* buffer_;
    const bool exists_, isKept_;
    MarkerMask mask_;
};

class MarkerPass {
public:
    MarkerPass(const MarkerLook& look, double pixelsPerPoint, const TransformedData& data, RenderBuffer* buffer,
               const zkrect& clip, int inner, int outer, const uint8_t* mask)
        : look_(look),
          pixelsPerPoint_(pixelsPerPoint),
          points_(static_cast<const Real_point3*>(data.first)),
          second_(data.second),
          buffer_(buffer),
          clip_(clip),
          inner_(inner),
          outer_(outer),
          mask_(mask) {}

    // Draws each marker whole before the next one, as windows do.
    void draw(const MarkerColor& face, const MarkerColor& edge) const {
        const MarkerDrawing drawing(look_.marker, look_.size * pixelsPerPoint_, look_.lineWidth * pixelsPerPoint_);
        MarkerStamp faces(drawing, MarkerPart::face, face, buffer_), edges(drawing, MarkerPart::edge, edge, buffer_);
        // A flat edge may be missing at a point without a colour, and the face would then show a
        // gap, so only an edge of one fixed colour is left out.
        if (edge.color) faces.leaveOut(edges);
        for (int r = 0; r < outer_; ++r)
            for (int k = 0; k < inner_; ++k) {
                // With inner_ = 3 and outer_ = 2, the marker at r = 1, k = 0 is point 3, but its
                // colormap row is at place 1.
                const size_t point = static_cast<size_t>(r) * inner_ + k;
                if (!shows(point)) continue;
                press(faces, face, point, static_cast<size_t>(k) * outer_ + r);
                press(edges, edge, point, static_cast<size_t>(k) * outer_ + r);
            }
    }

private:
    bool shows(size_t point) const {
        const Real_point3& p = points_[point];
        if (isBreak(p) || (mask_ && !mask_[point])) return false;
        if (isPerspective_ && gui_objects::isBehindCamera(p)) return false;
        // Written as a negated test, so that NaN coordinates are rejected as well. The borders
        // themselves count as inside.
        if (!(p.x >= clip_.left && p.x <= clip_.right && p.y >= clip_.top && p.y <= clip_.bottom)) return false;
        const bool isIndexed = look_.secondBlock == MarkerLook::SecondBlock::dataIndices;
        return !isIndexed || !second_ || static_cast<const int32_t*>(second_)[point] != noDataIndex;
    }

    // Colormap rows are stored in row-major order and points in column-major order, so each has its own index.
    void press(MarkerStamp& stamp, const MarkerColor& color, size_t point, size_t place) const {
        const TriVertex centre = vertexAt(points_[point]);
        if (color.color) return stamp.press(centre, static_cast<RgbPointer>(&color.color->red));
        if (!color.isFlat) return;
        if (look_.colorOfPoint) {
            const Triple rgb = look_.colorOfPoint(point);
            // A point whose true colour has a component outside 0 to 1, or NaN, gets no mark for
            // this part.
            if (std::all_of(rgb.begin(), rgb.end(), [](double c) { return c >= 0 && c <= 1; }))
                stamp.press(centre, static_cast<RgbPointer>(rgb.data()));
        } else if (second_ && look_.secondBlock == MarkerLook::SecondBlock::colorRows) {
            const int row = saturate<int>(static_cast<const double*>(second_)[place], static_cast<int>(noPixel));
            if (row != noPixel) stamp.press(centre, row);
        }
    }

    const MarkerLook& look_;
    const double pixelsPerPoint_;
    const Real_point3* points_;
    const void* second_;
    RenderBuffer* buffer_;
    const zkrect& clip_;
    const int inner_, outer_;
    const uint8_t* mask_;
    const bool isPerspective_ = get_drawing_projection() == PROJECTION_PERSPECTIVE;
};

const Color_tag* unpack(const MarkerColor& color, bool* flat) {
    *flat = color.isFlat;
    return color.color;
}

}  // namespace

MarkerRegistration::MarkerRegistration(const int* classId, LookOf* lookOf) {
    markerClasses().push_back({classId, lookOf});
}

}  // namespace qv::plot

using namespace qv::plot;

const Color_tag* get_marker_face_colour(GObject_tag* object, bool* flat) {
    return unpack(faceColor(object, lookOf(object)), flat);
}
const Color_tag* get_marker_edge_colour(GObject_tag* object, bool* flat) {
    return unpack(edgeColor(lookOf(object)), flat);
}

// Markers are drawn whole where their centre lies inside the clip rectangle.
void draw_object_markers(GObject_tag* object, TransformedData* data, RenderBuffer* buffer, int innerCount,
                         int outerCount, const uint8_t* mask) {
    const MarkerLook look = lookOf(object);
    if (look.marker == MARKER_NONE || !data || !data->first) return;
    RenderBufferState state(buffer);
    RenderBufferSetClipRect(buffer, nullptr);
    state.setFaceOffset(0, 0);

    // A container around the axes cuts markers off at its border, but hides none for its place.
    zkrect places = {0, 0, buffer->height, buffer->width};
    if (object->clipping) guiSectRect(&places, get_axis_smallbounds(get_parent_axes(object)), &places);
    const double pixelsPerPoint = wm_PixelsPerPoint(gf_window(get_parent_figure(object)));
    MarkerPass(look, pixelsPerPoint, *data, buffer, places, innerCount, outerCount, mask)
        .draw(faceColor(object, look), edgeColor(look));
}
