// Converts doubles to what the buffer stores: packed pixels, whole columns and rows, 32-bit depths.
#pragma once

#include <cmath>
#include <cstdint>

#include "include/render_records.h"
#include "platform/core/saturate.h"
#include "platform/window/window_types.h"

namespace qv::zbuffer {

constexpr uint32_t farthestDepth = 0x7fffffff;  // the cleared value

// Depths and pixel channels keep their low bits, so that those up to 2^32 survive.
constexpr uint32_t truncateToLowBits(double value) { return static_cast<uint32_t>(saturate<int64_t>(value)); }

constexpr uint32_t packPixel(double red, double green, double blue, const _TrueColorPixelInfo_tag& info) {
    return (truncateToLowBits(red * info.redMax) & 255) << info.redShift |
           (truncateToLowBits(green * info.greenMax) & 255) << info.greenShift |
           (truncateToLowBits(blue * info.blueMax) & 255) << info.blueShift;
}

constexpr uint32_t packPixelRGB(const double* rgb, const _TrueColorPixelInfo_tag& info) {
    return packPixel(rgb[0], rgb[1], rgb[2], info);
}

constexpr double clampToUnit(double value) { return value > 0 ? (value < 1 ? value : 1) : 0; }  // NaN gives 0

constexpr uint32_t packPixelClamped(double red, double green, double blue, const _TrueColorPixelInfo_tag& info) {
    const auto shade = [](double value, double full) {
        return static_cast<uint32_t>(static_cast<int32_t>(clampToUnit(value) * full)) & 255;
    };
    return shade(red, info.redMax) << info.redShift | shade(green, info.greenMax) << info.greenShift |
           shade(blue, info.blueMax) << info.blueShift;
}

struct TriVertexInt {
    int32_t x, y;
    uint32_t z;
};

inline bool isFinite(const TriVertex& v) { return std::isfinite(v.x) && std::isfinite(v.y) && std::isfinite(v.z); }

constexpr TriVertexInt vertexToFixed(const TriVertex& vertex) {
    return {saturate<int32_t>(vertex.x), saturate<int32_t>(vertex.y), truncateToLowBits(vertex.z)};
}

}  // namespace qv::zbuffer
