#include "plot_objects/common/markers.h"

#include <numbers>
#include <vector>

#include "include/internal/axes_services.h"
#include "include/internal/figure_services.h"
#include "include/internal/render_services.h"
#include "plot_objects/common/pixel_points.h"
#include "plot_objects/common/render_buffer_state.h"
#include "plot_objects/common/shared_property_rows.h"

namespace qv::plot {
namespace {

struct MarkerClass {
    const int* id;
    MarkerRegistration::LookOf* lookOf;
};
std::vector<MarkerClass>& markerClasses() {
    static auto& all = *new std::vector<MarkerClass>;
    return all;
}

MarkerLook lookOf(GObject_tag* object) {
    for (const MarkerClass& known : markerClasses())
        if (*known.id == object->classId) return known.lookOf(object);
    return {};
}

struct MarkerColor {
    const Color_tag* color = nullptr;
    bool isFlat = false;
    bool draws() const { return color || isFlat; }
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
    if (look.edge->mode == COLOR_AUTO) return {look.autoEdge, !look.autoEdge && look.autoEdgeIsFlat};
    return {nullptr, look.edge->mode == COLOR_FLAT};
}

// One colour, or a row of the colour table.
class Ink {
public:
    Ink(RenderBuffer* buffer, const double* rgb) : buffer_(buffer), rgb_(rgb) {}
    Ink(RenderBuffer* buffer, int row) : buffer_(buffer), row_(row) {}

    void triangle(const TriVertex& a, const TriVertex& b, const TriVertex& c) const {
        if (rgb_)
            buffer_->drawTriangleFlat(buffer_, &a, &b, &c, rgb_);
        else
            buffer_->drawTriangleFlatIndex(buffer_, &a, &b, &c, row_);
    }
    void line(const TriVertex& a, const TriVertex& b, int16_t width) const {
        if (rgb_)
            buffer_->drawLineFlat(buffer_, &a, &b, rgb_, width);
        else
            buffer_->drawLineFlatIndex(buffer_, &a, &b, row_, width);
    }
    void point(const TriVertex& p) const {
        if (rgb_)
            buffer_->drawPoint(buffer_, &p, rgb_);
        else
            buffer_->drawPointIndex(buffer_, &p, row_);
    }
    void circle(const TriVertex& centre, double radius, int16_t width) const {
        if (rgb_)
            buffer_->drawCircle(buffer_, &centre, radius, rgb_, width);
        else
            buffer_->drawCircleIndex(buffer_, &centre, radius, row_, width);
    }
    void disc(const TriVertex& centre, double radius) const {
        if (rgb_)
            buffer_->fillRing(buffer_, &centre, radius, 0, rgb_);
        else
            buffer_->fillRingIndex(buffer_, &centre, radius, 0, row_);
    }

private:
    RenderBuffer* buffer_;
    const double* rgb_ = nullptr;
    double row_ = 0;
};

// The shapes, in pixels. Sizes are truncated to whole pixels.
class MarkerShape {
public:
    MarkerShape(const MarkerLook& look, double pixelsPerPoint)
        : marker_(look.marker),
          size_(look.size * pixelsPerPoint),
          half_(saturate<int16_t>(size_ * 0.5)),
          diagonal_(saturate<int16_t>(size_ / (2 * std::numbers::sqrt2))),
          width_(saturate<int16_t>(look.lineWidth * pixelsPerPoint)) {}

    bool hasFace() const { return isPolygon() || marker_ == MARKER_CIRCLE; }
    void drawFace(const TriVertex& centre, const Ink& ink) const {
        if (!isPolygon()) return ink.disc(centre, half_);
        const Outline p(*this, centre);
        switch (marker_) {
            case MARKER_SQUARE:
            case MARKER_DIAMOND:
                ink.triangle(p[2], p[3], p[0]);
                [[fallthrough]];
            default:
                return ink.triangle(p[0], p[1], p[2]);
            case MARKER_PENTAGRAM:
            case MARKER_HEXAGRAM:
                for (int k = 1; k < p.count(); k += 2) ink.triangle(p[k], p[k + 1], p[k + 2]);  // the tips
                for (int k = 3; k < p.count() - 2; k += 2) ink.triangle(p[1], p[k], p[k + 2]);
        }
    }

    void drawEdge(const TriVertex& centre, const Ink& ink) const {
        switch (marker_) {
            case MARKER_PLUS:
                return drawPlus(centre, ink);
            case MARKER_STAR:
                drawPlus(centre, ink);
                return drawCross(centre, ink);
            case MARKER_CROSS:
                return drawCross(centre, ink);
            case MARKER_CIRCLE:
                return ink.circle(centre, half_, width_);
            case MARKER_POINT:
                return drawDot(centre, ink);
            default:
                const Outline p(*this, centre);
                for (int k = 0; k < p.count(); ++k) ink.line(p[k + p.count() - 1], p[k], width_);
        }
    }

private:
    bool isPolygon() const { return marker_ >= MARKER_SQUARE && marker_ <= MARKER_HEXAGRAM; }

    class Outline {  // indices wrap around
    public:
        Outline(const MarkerShape& shape, const TriVertex& centre) : depth_(centre.z) {
            geoGetMarkerPoly(shape.marker_, shape.half_, {saturate<int16_t>(centre.x), saturate<int16_t>(centre.y)},
                             &polygon_);
        }
        Outline(const Outline&) = delete;
        int count() const { return polygon_.count; }
        TriVertex operator[](int k) const {
            const Spoint2& p = points_[k % polygon_.count];
            return {double(p.x), double(p.y), depth_};
        }

    private:
        static constexpr int mostCorners = 12;
        Spoint2 points_[mostCorners + 1];  // geoGetMarkerPoly repeats the first at the end
        Polygon2 polygon_ = {points_, 0};
        double depth_;
    };

    void arm(const TriVertex& centre, const Ink& ink, int dx, int dy) const {
        ink.line({centre.x - dx, centre.y - dy, centre.z}, {centre.x + dx, centre.y + dy, centre.z}, width_);
    }
    void drawDot(const TriVertex& centre, const Ink& ink) const {
        constexpr double sizePerRadius = 6, smallestRadius = 1.5;
        if (size_ <= sizePerRadius) return ink.point(centre);
        ink.disc(centre, std::max(saturate<int16_t>(size_ / sizePerRadius) - 0.5, smallestRadius));
    }
    void drawPlus(const TriVertex& centre, const Ink& ink) const {
        arm(centre, ink, half_, 0);
        arm(centre, ink, 0, half_);
    }
    void drawCross(const TriVertex& centre, const Ink& ink) const {
        arm(centre, ink, diagonal_, diagonal_);
        arm(centre, ink, diagonal_, -diagonal_);
    }

    const int marker_;
    const double size_;
    const int half_, diagonal_;
    const int16_t width_;
};

class MarkerPass {
public:
    MarkerPass(const MarkerLook& look, const TransformedData& data, RenderBuffer* buffer, const zkrect& clip, int inner,
               int outer, const uint8_t* mask)
        : look_(look),
          points_(static_cast<const Real_point3*>(data.first)),
          second_(data.second),
          buffer_(buffer),
          clip_(clip),
          inner_(inner),
          outer_(outer),
          mask_(mask) {}

    // Calls draw(centre, ink) for each marker that shows.
    template <class Draw>
    void operator()(const MarkerColor& color, Draw draw) const {
        if (!color.draws()) return;
        for (int r = 0; r < outer_; ++r) {
            for (int k = 0; k < inner_; ++k) {
                const size_t point = static_cast<size_t>(r) * inner_ + k;
                if (!shows(point)) continue;
                const TriVertex centre = vertexAt(points_[point]);
                if (color.color)
                    draw(centre, Ink(buffer_, &color.color->red));
                else
                    withOwnColor(point, static_cast<size_t>(k) * outer_ + r,
                                 [&](const Ink& ink) { draw(centre, ink); });
            }
        }
    }

private:
    bool shows(size_t point) const {
        const Real_point3& p = points_[point];
        if (isBreak(p) || (mask_ && !mask_[point])) return false;
        if (!(p.x >= clip_.left && p.x <= clip_.right && p.y >= clip_.top && p.y <= clip_.bottom)) return false;
        const bool isIndexed = look_.secondBlock == MarkerLook::SecondBlock::dataIndices;
        return !isIndexed || !second_ || static_cast<const int32_t*>(second_)[point] != noDataIndex;
    }

    // Colormap rows are stored in row-major order and points in column-major order, so each has its own index.
    template <class Draw>
    void withOwnColor(size_t point, size_t place, Draw draw) const {
        if (look_.colorOfPoint) {
            const Triple rgb = look_.colorOfPoint(point);
            if (std::all_of(rgb.begin(), rgb.end(), [](double c) { return c >= 0 && c <= 1; }))
                draw(Ink(buffer_, rgb.data()));
        } else if (second_ && look_.secondBlock == MarkerLook::SecondBlock::colorRows) {
            const int row = saturate<int>(static_cast<const double*>(second_)[place], static_cast<int>(noPixel));
            if (row != noPixel) draw(Ink(buffer_, row));
        }
    }

    const MarkerLook& look_;
    const Real_point3* points_;
    const void* second_;
    RenderBuffer* buffer_;
    const zkrect& clip_;
    const int inner_, outer_;
    const uint8_t* mask_;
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

    const MarkerShape shape(look, wm_PixelsPerPoint(gf_window(get_parent_figure(object))));
    const MarkerPass pass(look, *data, buffer, state.clip(), innerCount, outerCount, mask);
    if (shape.hasFace())
        pass(faceColor(object, look), [&](const TriVertex& centre, const Ink& ink) { shape.drawFace(centre, ink); });
    pass(edgeColor(look), [&](const TriVertex& centre, const Ink& ink) { shape.drawEdge(centre, ink); });
}
