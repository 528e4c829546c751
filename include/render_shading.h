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

// How far a face is pushed back, so that lines drawn along it stay in front: the more, the steeper it lies.
template <class Vertex>
double faceOffset(const RenderBuffer& buffer, const Vertex& a, const Vertex& b, const Vertex& c) {
    const double ex = b.x - a.x, ey = b.y - a.y, ez = static_cast<double>(b.z) - a.z;
    const double fx = c.x - b.x, fy = c.y - b.y, fz = static_cast<double>(c.z) - b.z;
    const double area = ex * fy - fx * ey;
    const double perArea = area == 0 ? 0 : 1 / area;
    const double slope = std::max(std::fabs((fx * ez - ex * fz) * perArea), std::fabs((fy * ez - ey * fz) * perArea));
    return buffer.faceOffsetFactor * slope + buffer.faceOffsetBias * depthPerBias;
}

}  // namespace qv::zbuffer
