// The rules of light and depth that every engine with a render buffer has to share, so that their pictures agree.
#pragma once

#include <algorithm>
#include <cmath>

#include "include/export.h"
#include "include/render_buffer.h"

namespace qv::zbuffer {

// For surfaces whose colour is known only at each pixel: it is multiplied by `diffuse` (ambient light
// included), its specular colour by `specular`. Neither is limited to 1.
struct LightFactors {
    Triple diffuse, specular;
};
QV_EXPORT LightFactors LightingComputeFactors(const Triple& normal, const Triple& point, const RenderMaterial& material,
                                              const RenderViewInfo& view, const RenderLightList& lights);

constexpr double depthPerBias = 16777215.0;  // converts a FaceOffsetBias to a depth

// The depths of a face at its pixels. They follow from its plane alone, in whole numbers that wrap around, so that
// faces in one plane have the same ones, and the later face is seen.
struct FaceDepths {
    uint32_t origin, perColumn, perRow;
    uint32_t at(int x, int y) const { return origin + x * perColumn + y * perRow; }
};

struct DepthSlope {
    double perColumn, perRow;

    DepthSlope(const TriVertex& a, const TriVertex& b, const TriVertex& c) {
        const double ex = b.x - a.x, ey = b.y - a.y, ez = b.z - a.z, fx = c.x - b.x, fy = c.y - b.y, fz = c.z - b.z;
        const double area = ex * fy - fx * ey, perArea = area == 0 ? 0 : 1 / area;
        perColumn = (fy * ez - ey * fz) * perArea;
        perRow = (ex * fz - fx * ez) * perArea;
    }
    double steepest() const { return std::max(std::fabs(perColumn), std::fabs(perRow)); }
};

// The corners have even depths. The face is pushed back, so that lines drawn along it stay in front: the more, the
// steeper it lies.
inline FaceDepths faceDepths(const RenderBuffer& buffer, TriVertex a, TriVertex b, TriVertex c) {
    constexpr double last = 0x7fffffff;
    for (TriVertex* v : {&a, &b, &c}) v->z = std::min(v->z, last);
    const auto [nearest, farthest] = std::minmax({a.z, b.z, c.z});
    DepthSlope slope(a, b, c);
    if (slope.steepest() > farthest - nearest) {
        // Less than a pixel wide, it can be as steep as it likes. Between the pixels of the corners there is a limit.
        for (TriVertex* v : {&a, &b, &c}) *v = {std::trunc(v->x), std::trunc(v->y), v->z};
        slope = DepthSlope(a, b, c);
    }
    // All pixels have to keep a depth within the range of the buffer. They lie up to two beyond a corner.
    const double steepest = slope.steepest(), beyond = 2 * steepest;
    const double least = beyond - nearest, most = last - beyond - farthest;
    if (least > most) return {static_cast<uint32_t>(last), 0, 0};
    const double offset =
        std::clamp(buffer.faceOffsetFactor * steepest + buffer.faceOffsetBias * depthPerBias, least, most);

    // Where a pixel's depth is taken. Whether corners are cut to whole pixels or rounded, this is the same place on the
    // screen, and hardly ever outside the face.
    const double place = 0.375 + buffer.cornerShift;
    // The error of the whole steps adds up from the middle of the buffer, where the depth is right.
    const int column = buffer.width / 2, row = buffer.height / 2;
    const double middle = a.z + slope.perColumn * (column + place - a.x) + slope.perRow * (row + place - a.y) + offset;
    const auto whole = [](double value) { return static_cast<uint32_t>(static_cast<int64_t>(value)); };
    // Not 0.5, because halves are common, and rounding errors would then decide.
    const auto rounded = [whole](double value) { return whole(value + std::copysign(0.45, value)); };
    const uint32_t perColumn = rounded(slope.perColumn), perRow = rounded(slope.perRow);
    return {whole(middle) - column * perColumn - row * perRow, perColumn, perRow};
}

}  // namespace qv::zbuffer
