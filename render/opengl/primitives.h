// The geometry of primitives: which triangles cover the pixels that the Z-buffer would draw.
#pragma once

#include "render/opengl/canvas.h"

namespace qv::opengl {

// The values at the corners of a triangle or the ends of a line. Their meaning depends on the features.
struct Paint {
    uint32_t features = 0;
    std::array<float, 3> color[3];
    std::array<float, 6> light[3];
};

// Both take their alphas from the canvas, and are cut at the buffer's clip rectangle.
void addTriangle(Canvas&, const TriVertex&, const TriVertex&, const TriVertex&, const Paint&);
void addLine(Canvas&, const TriVertex&, const TriVertex&, int width, const Paint&,
             const LineStylePattern* dashes = nullptr);

// Pixels of one colour at one depth
class Ink {
public:
    Ink(Canvas&, const zkrect& clip, double z, RgbPointer color, float alpha, double offset = 0);
    void addRun(double x, double y, double length) const;

private:
    Frame& frame_;
    const zkrect clip_;
    Vertex vertex_;
};

std::array<float, 3> pixelColor(RgbPointer);  // exactly the one that the Z-buffer would store

inline bool isFinite(const TriVertex& v) { return std::isfinite(v.x + v.y + v.z); }

}  // namespace qv::opengl
