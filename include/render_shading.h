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

// The corners have even depths. The face is pushed back, so that lines drawn along it stay in front: the more, the
// steeper it lies.
inline FaceDepths faceDepths(const RenderBuffer& buffer, TriVertex a, TriVertex b, TriVertex c) {
    constexpr double last = 0x7fffffff;
    for (TriVertex* v : {&a, &b, &c}) v->z = std::min(v->z, last);
    const double ex = b.x - a.x, ey = b.y - a.y, ez = b.z - a.z, fx = c.x - b.x, fy = c.y - b.y, fz = c.z - b.z;
    const double area = ex * fy - fx * ey;
    const double perColumn = (fy * ez - ey * fz) / area, perRow = (ex * fz - fx * ez) / area;

    // All pixels have to keep a depth within the range of the buffer. They lie up to two beyond a corner.
    const double steepest = std::max(std::fabs(perColumn), std::fabs(perRow)), beyond = 2 * steepest;
    const double least = beyond - std::min({a.z, b.z, c.z}), most = last - beyond - std::max({a.z, b.z, c.z});
    if (!(least <= most)) return {static_cast<uint32_t>(last), 0, 0};  // seen from its edge
    const double offset =
        std::clamp(buffer.faceOffsetFactor * steepest + buffer.faceOffsetBias * depthPerBias, least, most);

    // Where a pixel's depth is taken. Whether corners are cut to whole pixels or rounded, this is the same place on the
    // screen, about in the middle of what the pixel can show.
    const double place = 0.375 + buffer.cornerShift;
    // The error of the whole steps adds up from the middle of the buffer, where the depth is right.
    const int column = buffer.width / 2, row = buffer.height / 2;
    const double middle = a.z + perColumn * (column + place - a.x) + perRow * (row + place - a.y) + offset;
    const auto whole = [](double value) { return static_cast<uint32_t>(static_cast<int64_t>(value)); };
    // Not 0.5, because halves are common, and rounding errors would then decide.
    const auto rounded = [whole](double value) { return whole(value + std::copysign(0.45, value)); };
    const uint32_t columnStep = rounded(perColumn), rowStep = rounded(perRow);
    return {whole(middle) - column * columnStep - row * rowStep, columnStep, rowStep};
}

}  // namespace qv::zbuffer
