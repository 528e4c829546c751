#include "render/opengl/primitives.h"

#include <algorithm>

#include "include/render_shading.h"
#include "render/opengl/clipping.h"
#include "render/zbuffer/page_dashes.h"

namespace qv::opengl {
namespace {

// The Z-buffer samples a face at the corner of each pixel, OpenGL at its centre. The shift is a little less than
// half a pixel, so that a sample on the edge between two faces goes to the right or the lower one.
constexpr double faceShift = 0.5 - 1.0 / 128;

TriVertex truncated(const TriVertex& v) { return {std::trunc(v.x), std::trunc(v.y), std::trunc(v.z)}; }

Vertex vertexAt(double x, double y, double z, const std::array<float, 3>& color, float alpha) {
    return {static_cast<float>(x),
            static_cast<float>(y),
            static_cast<float>(z) * 0x1p-31f,  // as the shader does for faces
            {color[0], color[1], color[2], alpha},
            0,
            0,
            {}};
}

Frame::Layer layerOf(bool isOpaque) { return isOpaque ? Frame::Layer::opaque : Frame::Layer::transparent; }

struct Offset {
    double x, y;
};

// The band around a line: it reaches `along` beyond each end, and `across` to each side.
struct Band {
    TriVertex from, to;
    Offset along, across;
    double length;    // in the unit of `overhang`
    double overhang;  // the length of `along`
    double halfWidth;
    double steps;  // pixels that the dash pattern advances
};

// Runs from the middle of one pixel to the middle of another, with `width` pixels in each column or row.
Band sharpBand(const TriVertex& a, const TriVertex& b, int width) {
    Band band{truncated(a), truncated(b), {0.5, 0}, {0, 0}, 0, 0.5, 0.5 * width, 0};
    const double dx = band.to.x - band.from.x, dy = band.to.y - band.from.y;
    const bool isSteep = std::abs(dy) > std::abs(dx);
    band.steps = std::max(std::abs(dx), std::abs(dy));
    band.length = band.steps;
    if (band.length > 0) band.along = {0.5 * dx / band.length, 0.5 * dy / band.length};
    band.across = isSteep ? Offset{band.halfWidth, 0} : Offset{0, band.halfWidth};
    const double lean = width % 2 ? 0 : 0.5;  // an even width has its extra pixel above or on the left
    for (TriVertex* end : {&band.from, &band.to}) {
        end->x += 0.5 - (isSteep ? lean : 0);
        end->y += 0.5 - (isSteep ? 0 : lean);
    }
    return band;
}

// For a wide line that is neither horizontal nor vertical. As in the Z-buffer, it is shifted a little to its left.
Band slantedBand(const TriVertex& a, const TriVertex& b, int width) {
    const double dx = b.x - a.x, dy = b.y - a.y, length = std::sqrt(dx * dx + dy * dy);
    const Offset along = {0.5 * dx / length, 0.5 * dy / length};
    const auto leaned = [&](const TriVertex& v) {
        return TriVertex{v.x + 0.5 * along.y, v.y - 0.5 * along.x, std::trunc(v.z)};
    };
    const TriVertex from = truncated(a), to = truncated(b);
    return {leaned(a), leaned(b), along,       {-along.y * width, along.x * width},
            length,    0.5,       0.5 * width, std::max(std::abs(to.x - from.x), std::abs(to.y - from.y))};
}

// Keeps the fractions of its ends, and leaves room for round caps and a soft rim.
Band smoothBand(const TriVertex& a, const TriVertex& b, int width) {
    const double dx = b.x - a.x, dy = b.y - a.y, length = std::sqrt(dx * dx + dy * dy), reach = 0.5 * width + 0.5;
    const Offset along = length > 0 ? Offset{reach * dx / length, reach * dy / length} : Offset{reach, 0};
    return {{a.x, a.y, std::trunc(a.z)},
            {b.x, b.y, std::trunc(b.z)},
            along,
            {-along.y, along.x},
            length,
            reach,
            0.5 * width,
            std::max(std::abs(dx), std::abs(dy))};
}

}  // namespace

std::array<float, 3> pixelColor(RgbPointer rgb) {
    return {channelByte(rgb[0]) / 255.f, channelByte(rgb[1]) / 255.f, channelByte(rgb[2]) / 255.f};
}

namespace {

Corner cornerOf(const Canvas& canvas, const Paint& paint, const TriVertex& at, int i) {
    return {canvas.buffer.evenDepths(at), paint.color[i], paint.light[i], canvas.corner[i]};
}

void addWholeTriangle(Canvas& canvas, const Corner& a, const Corner& b, const Corner& c, uint32_t features) {
    const Corner* const corners[] = {&a, &b, &c};
    const TriVertex at[] = {truncated(a.at), truncated(b.at), truncated(c.at)};
    const double area = (at[1].x - at[0].x) * (at[2].y - at[0].y) - (at[2].x - at[0].x) * (at[1].y - at[0].y);
    if (area == 0 || !(a.alpha + b.alpha + c.alpha > 0)) return;

    const zbuffer::FaceDepths plane = zbuffer::faceDepths(canvas.buffer, a.at, b.at, c.at);
    Vertex vertices[3];
    Detail details[3];
    for (int i = 0; i < 3; ++i) {
        vertices[i] = vertexAt(at[i].x + faceShift, at[i].y + faceShift, 0, corners[i]->color, corners[i]->alpha);
        vertices[i].plane = plane;
        if (features & lit) details[i] = {corners[i]->light, {}, 0};
    }
    const bool isOpaque = std::min({a.alpha, b.alpha, c.alpha}) >= 1 && !(features & textured && canvas.plane);
    canvas.frame.setClip(canvas.buffer.clipRect);
    canvas.frame.add(layerOf(isOpaque), features, vertices, details);
}

void addWholeLine(Canvas& canvas, const Corner& a, const Corner& b, int width, uint32_t features,
                  const LineStylePattern* dashes) {
    const bool isSlanted = width > 1 && a.at.x != b.at.x && a.at.y != b.at.y;
    const auto bandBetween = canvas.smooth ? smoothBand : isSlanted ? slantedBand : sharpBand;
    const Band band = bandBetween(a.at, b.at, std::max(width, 1));
    const double phase = canvas.dashPhase;
    if (dashes) {
        const LineStylePattern pattern = dashesFor(canvas.buffer, *dashes);
        canvas.frame.setDashes(pattern);
        canvas.dashPhase = std::fmod(phase + band.steps, pattern.period);
    }
    if (!(a.alpha + b.alpha > 0)) return;

    // Values are extrapolated beyond the ends, so that an end's pixel gets exactly that end's values.
    const double beyond = band.length >= 1 ? band.overhang / band.length : 0;
    Vertex vertices[4];
    Detail details[4];
    for (int i = 0; i < 4; ++i) {
        const double end = i < 2 ? -1 : 1, side = i == 1 || i == 2 ? 1 : -1, t = i < 2 ? -beyond : 1 + beyond;
        const TriVertex& at = i < 2 ? band.from : band.to;
        vertices[i] =
            vertexAt(at.x + end * band.along.x + side * band.across.x, at.y + end * band.along.y + side * band.across.y,
                     band.from.z + (band.to.z - band.from.z) * t, between(a.color, b.color, t),
                     a.alpha + (b.alpha - a.alpha) * static_cast<float>(t));
        details[i] = {features & lit ? between(a.light, b.light, t) : std::array<float, 6>{},
                      {static_cast<float>((i < 2 ? 0 : band.length) + end * band.overhang),
                       static_cast<float>(side * band.overhang), static_cast<float>(band.length),
                       static_cast<float>(band.halfWidth)},
                      static_cast<float>(phase + band.steps * t)};
    }
    features |= partOfLine | ownDepths;
    if (dashes) features |= dashed;
    if (canvas.smooth) features |= smooth;
    canvas.frame.setClip(canvas.buffer.clipRect);
    canvas.frame.add(layerOf(a.alpha >= 1 && b.alpha >= 1 && !canvas.smooth), features, vertices, details);
}

}  // namespace

void addTriangle(Canvas& canvas, const TriVertex& a, const TriVertex& b, const TriVertex& c, const Paint& paint) {
    if (!isFinite(a) || !isFinite(b) || !isFinite(c)) return;
    const Corner corners[] = {cornerOf(canvas, paint, a, 0), cornerOf(canvas, paint, b, 1),
                              cornerOf(canvas, paint, c, 2)};
    if (areDrawable(corners)) return addWholeTriangle(canvas, corners[0], corners[1], corners[2], paint.features);
    const std::vector<Corner> rest = clippedPolygon({std::begin(corners), std::end(corners)});
    for (size_t k = 2; k < rest.size(); ++k) addWholeTriangle(canvas, rest[0], rest[k - 1], rest[k], paint.features);
}

void addLine(Canvas& canvas, const TriVertex& a, const TriVertex& b, int width, const Paint& paint,
             const LineStylePattern* dashes) {
    if (!isFinite(a) || !isFinite(b) || (dashes && (dashes->bits == 0 || dashes->period < 1))) return;
    Corner ends[] = {cornerOf(canvas, paint, a, 0), cornerOf(canvas, paint, b, 1)};
    if (areDrawable(ends) || clipLine(ends[0], ends[1]))
        addWholeLine(canvas, ends[0], ends[1], width, paint.features, dashes);
}

Ink::Ink(Canvas& canvas, const zkrect& clip, double z, RgbPointer color, float alpha, double offset)
    : frame_(canvas.frame),
      clip_(clip),
      vertex_(vertexAt(0, 0, std::trunc(canvas.buffer.evenDepths(z) + offset), pixelColor(color), alpha)) {
    frame_.setClip(clip);
}

void Ink::addRun(double x, double y, double length) const {
    // Most of a long text can lie outside, and the driver would have to clip each of its runs.
    if (x >= clip_.right || x + length <= clip_.left || y >= clip_.bottom || y + 1 <= clip_.top) return;
    Vertex corners[] = {vertex_, vertex_, vertex_, vertex_};
    for (int i = 0; i < 4; ++i) {
        corners[i].x = static_cast<float>(i < 2 ? x : x + length);
        corners[i].y = static_cast<float>(i == 1 || i == 2 ? y + 1 : y);
    }
    frame_.add(layerOf(vertex_.color[3] >= 1), ownDepths, corners, nullptr);
}

}  // namespace qv::opengl
