#include "render/zbuffer/blended_span.h"

namespace qv::zbuffer {

#ifdef __x86_64__
namespace {

using Channels = double __attribute__((vector_size(32)));  // blue, green, red and 0: the order of a pixel's bytes
using Four = int32_t __attribute__((vector_size(16)));
using Eight = uint32_t __attribute__((vector_size(32)));
using EightInMemory = uint32_t __attribute__((vector_size(32), aligned(4), may_alias));
using Bytes = uint8_t __attribute__((vector_size(32)));

constexpr double fullShade = 255;

// Values this close to [0, 1] are truncated to the shades 0 and 255 without being limited. The margin to the next
// shade is far wider than the rounding errors of a span's additions.
[[gnu::target("avx2")]] bool needsNoLimit(Channels first, Channels last) {
    constexpr double margin = 0.5 / fullShade;
    const auto isNear = (first >= -margin) & (first <= 1 + margin) & (last >= -margin) & (last <= 1 + margin);
    return isNear[0] & isNear[1] & isNear[2];
}

// One addition for each pixel, as in the general loop; the three channels take theirs at once.
[[gnu::target("avx2")]] Eight nextEightPixels(Channels& color, Channels step) {
    Four shades[8];
    for (Four& pixel : shades) {
        pixel = __builtin_convertvector(color * fullShade, Four);
        color += step;
    }
    // Each word gathers one channel of four pixels; the shuffle then sorts the bytes by pixel. Shades beyond the end of
    // the span may overflow their byte, but only into the bytes of later pixels.
    Eight words = {};
    for (int i = 0; i < 4; ++i) {
        const auto two = __builtin_shufflevector(shades[i], shades[i + 4], 0, 1, 2, 3, 4, 5, 6, 7);
        words |= reinterpret_cast<Eight>(two) << 8 * i;
    }
    const auto bytes = reinterpret_cast<Bytes>(words);
    return reinterpret_cast<Eight>(
        __builtin_shufflevector(bytes, bytes, 0, 4, 8, 12, 1, 5, 9, 13, 2, 6, 10, 14, 3, 7, 11, 15,  //
                                16, 20, 24, 28, 17, 21, 25, 29, 18, 22, 26, 30, 19, 23, 27, 31));
}

[[gnu::target("avx2"), gnu::flatten]] bool fill(const BlendedSpan& span) {
    const auto &from = span.color.value, &by = span.colorStep.value;
    Channels color = {from[2], from[1], from[0], 0};
    const Channels colorStep = {by[2], by[1], by[0], 0};
    if (!needsNoLimit(color, color + colorStep * static_cast<double>(span.count))) return false;

    constexpr Eight places = {0, 1, 2, 3, 4, 5, 6, 7};
    auto *pixels = reinterpret_cast<EightInMemory*>(span.pixels),
         *depths = reinterpret_cast<EightInMemory*>(span.depths);
    const uint32_t depthStep = span.depthStep;
    Eight z = places * depthStep + span.depth;
    uint32_t count = span.count;
    for (; count >= 8; count -= 8, ++pixels, ++depths, z += 8 * depthStep) {
        const Eight old = *depths, nearest = z < old ? z : old, fresh = nextEightPixels(color, colorStep);
        *pixels = nearest == z ? fresh : static_cast<Eight>(*pixels);
        *depths = nearest;
    }
    if (count == 0) return true;
    const Eight old = *depths, fresh = nextEightPixels(color, colorStep);
    const auto isDrawn = (places < count) & (z <= old);
    *pixels = isDrawn ? fresh : static_cast<Eight>(*pixels);
    *depths = isDrawn ? z : old;
    return true;
}

}  // namespace

bool fillBlendedSpan(const BlendedSpan& span) {
    return span.room >= span.count + 7 && __builtin_cpu_supports("avx2") && fill(span);
}
#else
bool fillBlendedSpan(const BlendedSpan&) { return false; }
#endif

}  // namespace qv::zbuffer
