// Lines on pixels: one pixel wide, wider with joins, and both dashed.
#include <cmath>

#include "platform/window/drawing/dash_patterns.h"
#include "platform/window/drawing/line_steps.h"
#include "platform/window/drawing/pixel_canvas.h"
#include "platform/window/drawing/polygon_scan.h"

namespace {

// Walks the drawn parts of consecutive lines; the phase runs on from one to the next.
class Dashes {
public:
    explicit Dashes(const Stroke& stroke) : pattern_(dashPatterns[stroke.type]), phase_(pattern_.phase) {
        if (!solid()) phase_ = int(std::fmod(phase_ + stroke.dashStart, pattern_.period));
        if (phase_ < 0) phase_ += pattern_.period;
    }
    bool solid() const { return !pattern_.count; }
    bool on(int offset = 0) const {  // whether the next pixel, or one near it, is drawn
        if (solid()) return true;
        int place = (phase_ + offset + pattern_.period) % pattern_.period, i = 0;
        while (place >= pattern_.lengths[i]) place -= pattern_.lengths[i++];
        return i % 2 == 0;
    }
    bool goOn() const { return on(-1) && on() && on(1); }  // true if a dash runs through the next pixel
    // Calls run(from, to) for the drawn steps within [first, end) of a line.
    template <class Run>
    void forEach(int first, int end, Run run) const {
        if (solid()) {
            if (first < end) run(first, end);
            return;
        }
        int place = int((int64_t(phase_) + first) % pattern_.period), i = 0;
        while (place >= pattern_.lengths[i]) place -= pattern_.lengths[i++];
        for (int step = first; step < end; i = (i + 1) % pattern_.count, place = 0) {
            const int stop = std::min(end, step + pattern_.lengths[i] - place);
            if (i % 2 == 0) run(step, stop);
            step = stop;
        }
    }
    // Widens [first, end) to whole dashes, so that a dash keeps its shape wherever the clip cuts it.
    void widen(int& first, int& end, int lineEnd) const {
        if (solid()) {
            first = 0;
            end = lineEnd;
            return;
        }
        first = std::max(0, first - int((int64_t(phase_) + first) % pattern_.period));
        end = std::min(lineEnd, end + pattern_.period);
    }
    void advance(int steps) {
        if (!solid()) phase_ = (phase_ + steps) % pattern_.period;
    }

private:
    const DashPattern& pattern_;
    int phase_;
};

template <class Operation>
void drawThinPolyline(const Canvas& canvas, const Spoint2* points, int n, bool closed, const Stroke& stroke,
                      bool inside, Operation operation) {
    Dashes dashes(stroke);
    const int segments = closed ? n : std::max(1, n - 1);
    for (int i = 0; i < segments; ++i) {
        const LineSteps line(points[i], points[i + 1 < n ? i + 1 : 0]);
        int first = 0,
            end = line.length + (i + 1 == segments && !closed);  // the next segment draws the shared pixel
        if (!inside) line.clip(canvas.clip, first, end);
        first = std::max(first, stroke.from);
        end = std::min(end, stroke.to);
        if (dashes.solid())
            line.draw(canvas, first, end, operation);
        else
            dashes.forEach(first, end, [&](int from, int to) { line.draw(canvas, from, to, operation); });
        dashes.advance(line.length);
    }
}

// Wide lines are made of polygons in 1/256 pixel that may overlap.
constexpr int fine = 256;
struct FinePoint {
    int32_t x, y;
};
struct Vector {
    double x, y;
};
FinePoint finePoint(double x, double y) { return {int32_t(std::lround(x * fine)), int32_t(std::lround(y * fine))}; }

template <class Operation>
class WideLine {
public:
    WideLine(const Canvas& canvas, int width, int join, Operation operation)
        : canvas_(canvas), width_(width), operation_(operation) {
        if (join == JOIN_MITER && width > 2) return;
        for (int row = -(width / 2); row < width - width / 2; ++row) {
            const double centre = width % 2 ? 0 : 0.5, radius = width / 2.0, dy = row + centre;
            const double half = std::sqrt(std::max(0.0, radius * radius - dy * dy));
            disc_.push_back({int(std::ceil(-half - centre)), int(std::floor(half - centre)) + 1});
        }
    }

    // From step `from` to step `to` of the line, both in its own steps and possibly between pixels.
    void drawPart(Spoint2 a, Spoint2 b, const LineSteps& line, double from, double to) const {
        const double dx = double(b.x - a.x) / line.length, dy = double(b.y - a.y) / line.length;
        const Vector side = across(a, b);
        const double x0 = a.x + dx * from, y0 = a.y + dy * from, x1 = a.x + dx * to, y1 = a.y + dy * to;
        fill({finePoint(x0 + side.x, y0 + side.y), finePoint(x1 + side.x, y1 + side.y),
              finePoint(x1 - side.x, y1 - side.y), finePoint(x0 - side.x, y0 - side.y)});
    }

    void drawJoin(Spoint2 before, Spoint2 at, Spoint2 after, bool solid) const {
        if (!disc_.empty() && (solid || width_ <= 2)) return drawDisc(at);
        Vector in = across(before, at), out = across(at, after);
        const double turn = in.x * out.y - in.y * out.x, along = in.x * out.x + in.y * out.y;
        // A whole disc would reach into the gaps beside a short dash.
        if (!disc_.empty()) return drawWedge(at, turn > 0 ? Vector{-in.x, -in.y} : in, std::atan2(turn, along));
        if (turn == 0) return;
        if (turn > 0) in = {-in.x, -in.y}, out = {-out.x, -out.y};  // the outer side of the corner
        const double half = width_ / 2.0, reach = half * half / (half * half + along);
        const FinePoint centre = finePoint(at.x, at.y), first = finePoint(at.x + in.x, at.y + in.y),
                        last = finePoint(at.x + out.x, at.y + out.y);
        if (reach > longestMitre * longestMitre / 2 || reach < 0)
            fill({centre, first, last, centre});
        else
            fill({centre, first, finePoint(at.x + (in.x + out.x) * reach, at.y + (in.y + out.y) * reach), last});
    }

    void drawDisc(Spoint2 at) const {
        if (disc_.empty()) {
            const int left = at.x - width_ / 2, top = at.y - width_ / 2;
            for (int y = top; y < top + width_; ++y) drawRow(y, left, left + width_);
        }
        for (size_t i = 0; i < disc_.size(); ++i)
            drawRow(at.y - width_ / 2 + int(i), at.x + disc_[i].left, at.x + disc_[i].right);
    }

private:
    // The part of a disc that `start`, a vector from its middle to its rim, passes over as it turns by `angle`.
    void drawWedge(Spoint2 at, Vector start, double angle) const {
        const int parts = 1 + int(std::abs(angle) * std::sqrt(width_) / 2);  // straight to a quarter of a pixel
        const double c = std::cos(angle / parts), s = std::sin(angle / parts);
        const FinePoint centre = finePoint(at.x, at.y);
        for (int i = 0; i < parts; ++i) {
            const Vector end = {start.x * c - start.y * s, start.x * s + start.y * c};
            fill({centre, finePoint(at.x + start.x, at.y + start.y), finePoint(at.x + end.x, at.y + end.y), centre});
            start = end;
        }
    }
    Vector across(Spoint2 a, Spoint2 b) const {  // from the line's middle to its edge
        const double dx = b.x - a.x, dy = b.y - a.y, scale = width_ / 2.0 / std::sqrt(dx * dx + dy * dy);
        return {-dy * scale, dx * scale};
    }
    void drawRow(int y, int left, int right) const {
        if (y < canvas_.clip.top || y >= canvas_.clip.bottom) return;
        left = std::max(left, canvas_.clip.left);
        right = std::min(right, canvas_.clip.right);
        if (left < right) drawSpan(canvas_.at(left, y), right - left, operation_);
    }
    void fill(const FinePoint (&corners)[4]) const {
        scanPolygon(corners, 4, fine, canvas_.clip.top, canvas_.clip.bottom,
                    [&](int row, const ScanEdge& left, const ScanEdge& right) { drawRow(row, left.x, right.x); });
    }

    struct DiscRow {
        int left, right;
    };
    const Canvas& canvas_;
    int width_;
    Operation operation_;
    std::vector<DiscRow> disc_;  // rows of a round join; empty for mitred ones
};

template <class Operation>
void drawWidePolyline(const Canvas& canvas, const Spoint2* given, int n, bool closed, const Stroke& stroke, int width,
                      Operation operation) {
    std::vector<Spoint2> points;  // a point that repeats the one before has no direction
    for (int i = 0; i < n; ++i)
        if (points.empty() || points.back() != given[i]) points.push_back(given[i]);
    while (closed && points.size() > 1 && points.front() == points.back()) points.pop_back();

    const WideLine wide(canvas, width, stroke.join, operation);
    Dashes dashes(stroke);
    n = int(points.size());
    if (n == 1) {
        if (dashes.on()) wide.drawDisc(points[0]);
        return;
    }
    if (n == 2) closed = false;  // a closed line of two points is one segment
    const zkrect& clip = canvas.clip;
    const zkrect reach = {clip.top - 2 * width, clip.left - 2 * width, clip.bottom + 2 * width, clip.right + 2 * width};
    const int segments = closed ? n : n - 1;
    for (int i = 0; i < segments; ++i) {
        const Spoint2 a = points[i], b = points[i + 1 < n ? i + 1 : 0];
        const LineSteps line(a, b);
        const bool joined = closed && dashes.solid();  // dashes do not fit together where a closed line ends
        const bool startsLine = !joined && i == 0, endsLine = !joined && i + 1 == segments;
        int first = 0, end = line.length + 1;
        line.clip(reach, first, end);
        if (first < end) {
            if (!startsLine && dashes.goOn()) wide.drawJoin(points[i ? i - 1 : n - 1], a, b, dashes.solid());
            dashes.widen(first, end, line.length + 1);
            first = std::max(first, stroke.from);
            end = std::min(end, stroke.to);
            // A pixel extends half a step each way. At a corner that a dash runs through, the join covers that half. A
            // dash that ends at the corner's pixel is left to the line before, and one that starts there to the next.
            const bool comesIn = !startsLine && dashes.on(-1), goesOut = !endsLine && dashes.on(line.length + 1);
            dashes.forEach(first, end, [&](int from, int to) {
                if ((from == line.length && !endsLine) || (to == 1 && comesIn)) return;
                wide.drawPart(a, b, line, from == 0 && comesIn ? 0 : from - 0.5,
                              to > line.length && goesOut ? line.length : to - 0.5);
            });
        }
        dashes.advance(line.length);
    }
}

}  // namespace

zkrect pixelBox(const Spoint2* points, int n) {
    int16_t left = points[0].x, right = left, top = points[0].y, bottom = top;
    for (int i = 1; i < n; ++i) {
        left = std::min(left, points[i].x);
        right = std::max(right, points[i].x);
        top = std::min(top, points[i].y);
        bottom = std::max(bottom, points[i].y);
    }
    return {top, left, bottom + 1, right + 1};
}

void drawSegmentPixels(const Canvas& canvas, Spoint2 a, Spoint2 b, const Paint& paint) {
    const LineSteps line(a, b);
    int first = 0, end = line.length + 1;
    line.clip(canvas.clip, first, end);
    withOperation(paint, [&](auto operation) { line.draw(canvas, first, end, operation); });
}

void drawPolylinePixels(const Canvas& canvas, const Spoint2* points, int n, bool closed, const Stroke& stroke,
                        const Paint& paint) {
    const int width = int(std::clamp(stroke.width, 1.0, 32767.0));
    const bool inside = contains(canvas.clip, pixelBox(points, n));
    const auto draw = [&](auto operation) {
        if (width == 1)
            drawThinPolyline(canvas, points, n, closed, stroke, inside, operation);
        else
            drawWidePolyline(canvas, points, n, closed, stroke, width, operation);
    };
    if (paint.mode != DRAW_XOR) return withOperation(paint, draw);

    // The line may cross itself. A bit above the colour marks the pixels that have changed already.
    constexpr uint32_t mark = 1 << 24;
    const uint32_t change = mark | ((paint.rgb ^ paint.behind) & 0xffffff);
    draw([=](uint32_t& pixel) { pixel ^= pixel & mark ? 0 : change; });
    draw([](uint32_t& pixel) { pixel &= ~mark; });
}
