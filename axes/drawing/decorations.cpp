// Plot box, grid, ticks and tick labels.
#include "axes/drawing/decorations.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <string>
#include <vector>

#include "axes/axes_data.h"
#include "axes/labels/tick_labels.h"
#include "axes/mapping/data_mapping.h"
#include "axes/tick_geometry.h"
#include "include/internal/figure_services.h"
#include "platform/core/saturate.h"
#include "platform/geometry/depth_levels.h"

namespace qv::axes {
namespace {

using Pen = DecorationSurface::Pen;
using Edge = std::array<int, 2>;  // corners

// The faces are z high, x high, z low, x low, y high and y low. The sign of the cross product of the edges a and b
// shows from which side a face is seen.
struct Face {
    // Corner numbers add 4 for the high end of x, 2 for y and 1 for z, so corner 5 is high x, low
    // y, high z. The four go round the face, each sharing an edge with the next, so they can serve
    // directly as an outline.
    int corners[4];
    // Both edges start at the same corner; the mirror test in drawPlotBoxFaces looks at just three
    // corners because of that.
    Edge a, b;
};
// The place in this table is also the bit number in frontFaces, so reordering the rows changes
// what that mask means.
constexpr Face faces[6] = {
    {{1, 3, 7, 5}, {1, 5}, {1, 3}}, {{4, 5, 7, 6}, {5, 4}, {5, 7}}, {{0, 2, 6, 4}, {4, 0}, {4, 6}},
    {{0, 1, 3, 2}, {0, 1}, {0, 2}}, {{2, 3, 7, 6}, {3, 7}, {3, 2}}, {{0, 1, 5, 4}, {1, 0}, {1, 5}},
};

// Indexed by axis. The two corners of an edge differ only in the bit of that axis, low end first.
constexpr Edge parallelEdges[3][4] = {
    {{0, 4}, {1, 5}, {3, 7}, {2, 6}},
    {{0, 2}, {1, 3}, {4, 6}, {5, 7}},
    {{0, 1}, {4, 5}, {2, 3}, {6, 7}},
};

// With the camera inside the box, the corners behind it are projected to mirrored positions.
bool isBehindCamera(const PlotBoxCorner& corner) { return corner.depth < 0; }

// Draws the decorations of one axes for one layer. The background layer yields only minor grid
// lines, the layer behind has everything, and the one in front leaves out the minor grid.
class Decorator {
public:
    Decorator(const AxisRenderData& data, DecorationSurface& surface, DecorationLayer layer)
        : data_(data),
          axes_(axesDataOf(data.axes)),
          surface_(surface),
          window_(gf_window(get_parent_figure(data.axes))),
          layer_(layer),
          depth_(layer == DecorationLayer::inFront ? frontDepth : backDepth),
          isFlat_(axes_.dimension == 2),
          sixteenthInch_(sixteenthInch(window_)),
          outlineWidth_(std::max(1, saturate<int>(axes_.lineWidth * wm_PixelsPerPoint(window_)))) {}

    void draw();
    void drawBoxAndGridLines(BoxPass);

private:
    bool hasMarks() const { return layer_ != DecorationLayer::background; }
    // Must hold before tickAt is called, which does not check the array itself.
    bool hasTicks(int axis) const { return data_.numTicksInRange[axis] > 0 && data_.tickPixels[axis]; }
    // Returns false for an axis without a color; callers then draw nothing of that axis.
    bool useAxisColor(int axis);
    // The points of all ticks lie in one array, pointsPerTick for each tick. The span refers to
    // that array and copies nothing.
    std::span<const Spoint2> tickAt(int axis, int k) const {
        return {data_.tickPixels[axis] + k * pointsPerTick, size_t(pointsPerTick)};
    }

    void drawEdge(const Edge&);
    void drawParallelBoxEdges(int axis, BoxPass);
    void drawGrid(int axis);
    void drawAxisLine(int axis);
    void drawTicks(int axis);
    void drawMark(std::span<const Spoint2> points, double depth);
    void drawGridLine(Pen, std::span<const Spoint2> points, double depth);
    void drawMinorTicksAndGrid(int axis, int interval);
    void drawTickLabel(int axis, int k);
    void drawBaseWithExponent(Spoint2 origin, const char* base, const std::string& exponent);

    // Members are initialized in this order: axes_ must stay before isFlat_ and outlineWidth_, and
    // window_ before sixteenthInch_ and outlineWidth_, which are computed from them.
    const AxisRenderData& data_;
    AxesData& axes_;
    DecorationSurface& surface_;
    WinRec* window_;
    const DecorationLayer layer_;
    const double depth_;  // of ticks and grid; minor ones and texts always lie behind the data
    const bool isFlat_;
    const int sixteenthInch_;
    const int outlineWidth_;  // in pixels
};

bool Decorator::useAxisColor(int axis) {
    const Color_tag* color = axes_.axisColors[axis].get();
    if (color) surface_.useColor(*color);
    return color;
}

// Lines
// Lengthens a level or upright line by half its width, so that it fills the corner where it meets another.
void fillCorners(std::span<PlotBoxCorner, 2> ends, int width) {
    // Adds width - 1 pixels in all. A width of 4 moves the lower end by 2 and the upper one by 1;
    // a width of 1 changes nothing.
    const auto lengthen = [&](double PlotBoxCorner::*place) {
        const int low = ends[0].*place > ends[1].*place;
        ends[low].*place -= width / 2;
        ends[1 - low].*place += (width - 1) / 2;
    };
    // Compares whole pixels, so a fraction of a pixel does not make a line slanted. Slanted lines,
    // and those that are a single point, stay as they are.
    const bool isLevel = std::trunc(ends[0].y) == std::trunc(ends[1].y),
               isUpright = std::trunc(ends[0].x) == std::trunc(ends[1].x);
    if (isLevel != isUpright) lengthen(isLevel ? &PlotBoxCorner::x : &PlotBoxCorner::y);
}

void Decorator::drawEdge(const Edge& edge) {
    const PlotBoxCorner &from = data_.plotBoxCorners[edge[0]], &to = data_.plotBoxCorners[edge[1]];
    const auto draw = [this](const Real_point3& a, const Real_point3& b) {
        PlotBoxCorner ends[2] = {{a.x, a.y, a.z}, {b.x, b.y, b.z}};
        // Replaced only here, after any cutting, because cutLine needs the true depths of the
        // corners.
        if (layer_ == DecorationLayer::inFront) ends[0].depth = ends[1].depth = frontDepth;
        if (isFlat_) fillCorners(ends, outlineWidth_);
        surface_.drawLine(Pen::outline, ends);
    };
    const Real_point3 start = {from.x, from.y, from.depth}, end = {to.x, to.y, to.depth};
    if (isBehindCamera(from) || isBehindCamera(to))
        gui_objects::DepthLevels::cutLine(start, end, draw);
    else
        draw(start, end);
}

// An axis seen end on is skipped, as its edges would shrink to points. A surface with depth gets
// all four edges whatever the pass.
void Decorator::drawParallelBoxEdges(int axis, BoxPass pass) {
    if (data_.axisEndOn[axis] || !useAxisColor(axis)) return;
    std::array<Edge, 4> edges;
    std::copy_n(parallelEdges[axis], 4, edges.begin());
    // Farthest first, judged by the low end of each edge. With depths 10, 30, 20 and 40 the back
    // pass draws the edges at 40 and 30, the front pass those at 20 and 10.
    std::stable_sort(edges.begin(), edges.end(), [this](const Edge& a, const Edge& b) {
        return data_.plotBoxCorners[a[0]].depth > data_.plotBoxCorners[b[0]].depth;
    });
    std::span<const Edge> drawn = edges;
    if (!surface_.traits().hasDepth) drawn = pass == BoxPass::back ? drawn.first(2) : drawn.last(2);
    for (const Edge& edge : drawn) drawEdge(edge);
}

void Decorator::drawAxisLine(int axis) {
    if (data_.axisEndOn[axis] || !useAxisColor(axis)) return;
    constexpr int highBit[3] = {4, 2, 1};
    int corner = 0;
    // Picks the side of the box on which the axis line runs. For the x axis with a nonzero
    // intercept for y only, corner becomes 2 and the line goes from corner 2 to 2 | 4 = 6.
    for (int i = 0; i < 3; ++i)
        if (i != axis && data_.mainAxesIntercepts[axis][i]) corner |= highBit[i];
    drawEdge({corner, corner | highBit[axis]});
}

// The line runs from the tick over a bend to its far end, on two sides of the box.
void Decorator::drawGridLine(Pen pen, std::span<const Spoint2> points, double depth) {
    const auto at = [&](TickPoint p) { return PlotBoxCorner{double(points[p].x), double(points[p].y), depth}; };
    const PlotBoxCorner line[3] = {at(tickBase), at(gridBend), at(gridEnd)};
    if (points[gridBend].x == noPixel16) return;  // behind the camera
    // In a flat view one of the two parts is a point, which wide dashes would make a disc.
    const auto isPart = [&](TickPoint p) { return points[p].x != noPixel16 && points[p] != points[gridBend]; };
    // Leaves out a part that is missing or has no length. If the end equals the bend, first is 0
    // and last is 1, and only the stretch from the base to the bend is drawn; if both parts drop
    // out, nothing is.
    const int first = isPart(tickBase) ? 0 : 1, last = isPart(gridEnd) ? 2 : 1;
    if (first < last) surface_.drawLine(pen, std::span(line + first, line + last + 1));
}

void Decorator::drawGrid(int axis) {
    if (!axes_.grid[axis] || !hasTicks(axis) || data_.axisEndOn[axis]) return;
    if (!surface_.traits().drawsGridOfShortAxes && !isAxisDrawable(data_, axis, sixteenthInch_)) return;
    if (!useAxisColor(axis)) return;
    for (int k = 0; k < data_.numTicksInRange[axis]; ++k) {
        const auto tick = tickAt(axis, k);
        // A tick whose base is behind the camera still gets the part of its grid line beyond the
        // bend.
        if (tick[tickBase].x == noPixel16 || isPointOnAxis(data_, axis, tick[tickBase]))
            drawGridLine(Pen::grid, tick, depth_);
    }
}

void Decorator::drawBoxAndGridLines(BoxPass pass) {
    const bool hasBox = axes_.box;
    // The grid comes first so that box edges and axis lines are painted over it.
    if (pass == BoxPass::back)
        for (int axis = 0; axis < axisCount; ++axis) drawGrid(axis);
    if (hasBox)
        for (int axis = 0; axis < axisCount; ++axis) drawParallelBoxEdges(axis, pass);
    // With a box and a depth buffer, the axis lines are already among the four edges drawn above.
    // Without depth, this pass drew just two edges per axis, which need not include the axis line.
    if (pass == BoxPass::back && (!hasBox || !surface_.traits().hasDepth))
        for (int axis = 0; axis < axisCount; ++axis) drawAxisLine(axis);
}

// Ticks
void Decorator::drawMark(std::span<const Spoint2> points, double depth) {
    const auto draw = [&](Spoint2 base, Spoint2 tip, Spoint2 otherBase, Spoint2 otherTip) {
        if (base.x == noPixel16 || tip.x == noPixel16) return;
        // Rounding leaves nothing of a short mark on one side of the box, and on the other a pixel that a wide frame
        // covers.
        if (isFlat_ && tip == base) {
            if (outlineWidth_ > 1) return;
            // Takes the length from the mark on the opposite side and turns it round. With base
            // (10, 50), otherBase (10, 20) and otherTip (10, 21), the tip becomes (10, 49).
            tip = {saturate<int16_t>(base.x + otherBase.x - otherTip.x),
                   saturate<int16_t>(base.y + otherBase.y - otherTip.y)};
        }
        const PlotBoxCorner ends[2] = {{double(base.x), double(base.y), depth}, {double(tip.x), double(tip.y), depth}};
        surface_.drawLine(Pen::outline, ends);
    };
    const Spoint2 base = points[tickBase], tip = points[tickTip], otherBase = points[oppositeBase],
                  otherTip = points[oppositeTip];
    draw(base, tip, otherBase, otherTip);
    // The same marks on the opposite side of the frame, with the roles swapped.
    if (isFlat_ && axes_.box) draw(otherBase, otherTip, base, tip);
}

void Decorator::drawMinorTicksAndGrid(int axis, int interval) {
    // Ordered by interval, then by minor tick, then by point.
    const Spoint2* marks = data_.minorTickPixels[axis] + interval * minorTicksPerInterval * pointsPerTick;
    for (int i = 0; i < minorTicksPerInterval; ++i, marks += pointsPerTick) {
        const std::span<const Spoint2> mark(marks, size_t(pointsPerTick));
        if (!isPointOnAxis(data_, axis, mark[tickBase])) continue;
        if (axes_.minorTick[axis] && hasMarks()) drawMark(mark, backDepth);
        if (axes_.minorGrid[axis] && layer_ != DecorationLayer::inFront) drawGridLine(Pen::minorGrid, mark, backDepth);
    }
}

void Decorator::drawTicks(int axis) {
    if (!hasTicks(axis) || !isAxisDrawable(data_, axis, sixteenthInch_) || !useAxisColor(axis)) return;
    const int count = data_.numTicksInRange[axis];
    if (data_.minorTickPixels[axis] && (axes_.minorTick[axis] || axes_.minorGrid[axis]))
        for (int interval = 0; interval <= count; ++interval) drawMinorTicksAndGrid(axis, interval);
    if (!hasMarks()) return;
    for (int k = 0; k < count; ++k) {
        const auto tick = tickAt(axis, k);
        if (!isPointOnAxis(data_, axis, tick[tickBase])) continue;
        drawMark(tick, depth_);
    }
    // Changes the color for labels and exponent, so all tick marks must be drawn before; this is
    // why the ticks are gone through twice. Without label colors the axis color stays in force.
    if (const auto& colors = data_.tickLabelColors) surface_.useColor((*colors)[axis]);
    for (int k = 0; k < count && !data_.axisEndOn[axis]; ++k)
        if (isPointOnAxis(data_, axis, tickAt(axis, k)[tickBase])) drawTickLabel(axis, k);
    if (axes_.scale[axis] != SCALE_LOG && data_.tickLabelScaleFactorExponent[axis] != 0 &&
        axes_.tickLabelMode[axis] == MODE_AUTO)
        drawBaseWithExponent(data_.scaleFactorExpPos[axis], "x 10",
                             std::to_string(data_.tickLabelScaleFactorExponent[axis]));
}

// Texts
void Decorator::drawTickLabel(int axis, int k) {
    const Spoint2 origin = tickAt(axis, k)[labelAnchor];
    if (origin.x == noPixel16) return;
    const std::string label = tickLabel(data_, axis, k);
    // On such an axis tickLabel supplies only the exponent, and the base is drawn separately.
    if (showsExponents(data_, axis))
        drawBaseWithExponent(origin, logLabelBase(data_.renderLimits[axis][0], data_.renderLimits[axis][1]), label);
    else
        surface_.drawText(axes_.font, origin, label.c_str());
}

void Decorator::drawBaseWithExponent(Spoint2 origin, const char* base, const std::string& exponent) {
    if (origin.x == noPixel16) return;
    // The width is measured in the font that is set in the window, so this has to precede
    // wm_StringWidth; likewise for the height of the exponent below.
    wm_SetWindowFont(window_, &axes_.font);
    const int width = wm_StringWidth(window_, base);
    surface_.drawText(axes_.font, origin, base);
    wm_SetWindowFont(window_, &axes_.expFont);
    const int height = wm_StringHeight(window_);
    // Starts where the base ends and is raised by the height of its own font. An origin of (100,
    // 200), a width of 14 and a height of 9 give (114, 191).
    surface_.drawText(axes_.expFont, {int16_t(origin.x + width), int16_t(origin.y - height)}, exponent.c_str());
}

void Decorator::draw() {
    if (hasMarks()) drawBoxAndGridLines(BoxPass::back);
    for (int axis = 0; axis < axisCount; ++axis) drawTicks(axis);
    // In a flat view the nearer edges go over the tick marks. In other views without depth they
    // are not drawn here, but by a call of drawBoxAndGridLines with the front pass.
    if (hasMarks() && isFlat_ && !surface_.traits().hasDepth) drawBoxAndGridLines(BoxPass::front);
}

}  // namespace

// Fills the faces whose inner side is seen, and records them in data.frontFaces even if the axes
// have no color.
void drawPlotBoxFaces(AxisRenderData& data, DecorationSurface& surface) {
    const auto& corners = data.plotBoxCorners;
    const AxesData& axes = axesDataOf(data.axes);
    const Color_tag* color = axes.color.get();
    if (color) surface.useColor(*color);
    // Two reversed axes cancel each other out; one or three mirror the box.
    const bool isBoxMirrored = std::ranges::count(axes.direction, int{DIRECTION_REVERSE}) % 2 != 0;
    data.frontFaces = 0;
    for (int k = 0; k < 6; ++k) {
        const Face& face = faces[k];
        const auto side = [&](const Edge& e) {
            return std::pair(corners[e[1]].x - corners[e[0]].x, corners[e[1]].y - corners[e[0]].y);
        };
        const auto [ax, ay] = side(face.a);
        const auto [bx, by] = side(face.b);
        // Each corner behind the camera mirrors the triangle between the two edges, and each reversed axis the box.
        const bool isMirrored = isBehindCamera(corners[face.a[0]]) ^ isBehindCamera(corners[face.a[1]]) ^
                                isBehindCamera(corners[face.b[1]]) ^ isBoxMirrored;
        // In a flat view with corner 0 at (100, 200), 4 at (300, 200) and 6 at (300, 50), the z
        // low face has a = (-200, 0) and b = (0, -150), so the area is 30000 and it is kept. The z
        // high face gives -30000 and is skipped.
        const double area = ax * by - ay * bx;
        if (!((isMirrored ? -area : area) > 0)) continue;
        data.frontFaces |= 1u << k;
        if (!color) continue;
        std::vector<Real_point3> outline;
        for (int corner : face.corners)
            outline.push_back({corners[corner].x, corners[corner].y, corners[corner].depth});
        // Cutting can leave fewer than three corners, hence the check that follows.
        if (std::ranges::any_of(face.corners, [&](int corner) { return isBehindCamera(corners[corner]); }))
            outline = gui_objects::partInFront(outline);
        if (outline.size() < 3) continue;
        // Only now, since partInFront needs the true depths.
        for (Real_point3& corner : outline) corner.z = backDepth;
        surface.drawFace(outline);
    }
}

void drawAxisDecorations(const AxisRenderData& data, DecorationSurface& surface, DecorationLayer layer) {
    Decorator(data, surface, layer).draw();
}

// The layer behind keeps the true depths of the box edges and puts the grid at backDepth.
void drawBoxAndGridLines(const AxisRenderData& data, DecorationSurface& surface, BoxPass pass) {
    Decorator(data, surface, DecorationLayer::behind).drawBoxAndGridLines(pass);
}

}  // namespace qv::axes
