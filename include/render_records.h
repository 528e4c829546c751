// What the Z-buffer renderer is told about a primitive: where it lies, what colours it, how it is lit.
// Everything here is borrowed for the length of one call of a drawing slot (render_buffer.h).
#pragma once

#include <array>
#include <cstdint>

#include "include/property_values.h"

struct Color_tag;

using Triple = std::array<double, 3>;  // red, green, blue, or x, y, z

// Pixel column, pixel row (0 at the top) and depth: 0 nearest, 2147483647 farthest. Fractions are cut off.
struct TriVertex {
    double x, y, z;
};

// One colour per vertex: three arrays with a value for each vertex, in the order of the vertices.
struct TriColorSet {
    const double* red;
    const double* green;
    const double* blue;
    int32_t rows, columns;  // 1 and the number of vertices; not read
};

struct TexCoord {
    double u, v;  // in texels, from 0
};
struct TriTexCoords {
    TexCoord vertex[3];
};
struct LineTexCoords {
    TexCoord vertex[2];
};

// Three planes of runCount * runLength texels; texel (u, v) is element u + v * runLength.
struct TriTexture {
    const double* red;
    const double* green;
    const double* blue;
    int32_t runCount, runLength;
};

// The same with a row of the buffer's colour table for each texel.
struct IndexTexture {
    const uint32_t* index;
    int32_t runCount, runLength;
};

// Bit i of the pattern is set where position i is drawn. The pattern repeats after `period` pixels, 1 to 32.
struct LineStylePattern {
    uint32_t bits;
    int32_t period;
};

// ---- Lighting ----
// Points, lights and the viewer are in data coordinates divided by the axes' DataAspectRatio; normals are
// multiplied by it and may have any length.

// A line reads the first two points and normals.
struct LitPrimitiveGeometry {
    Triple points[3];
    Triple normals[3];
    Triple faceNormal;
};

struct RenderMaterial {
    enum LightingMode : int32_t { none, flat, gouraud, phong };
    enum BackFaceLighting : int32_t { unlit, lit, reverselit };

    int32_t lightingMode;  // FaceLighting while faces are drawn, EdgeLighting while edges are
    int32_t backFaceLighting;
    double ambientStrength;
    double diffuseStrength;
    double specularStrength;
    double specularColorReflectance;
    double specularExponent;
};

struct RenderViewInfo {
    Color_tag* ambientLightColor;  // the axes'
    Triple viewVector;             // towards the viewer; under perspective the viewer's place
    int32_t localViewer;           // the axes' Projection: 1 is perspective
};

struct RenderLight {
    Triple position;   // of a local light; the direction of an infinite one
    Color_tag* color;  // the light's
    int32_t style;     // a LightStyle
};

struct RenderLightList {
    RenderLight* lights;
    int32_t count;
};
