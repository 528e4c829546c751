// Triangles that are collected for one draw call. Every primitive becomes triangles, in pixel coordinates.
#pragma once

#include <array>
#include <memory>
#include <vector>

#include "include/render_records.h"
#include "include/render_shading.h"
#include "platform/window/window_types.h"
#include "render/opengl/textures.h"

namespace qv::opengl {

// What the shader does for a primitive, beyond interpolating its colour and alpha.
enum Feature : uint32_t {
    colormapRows = 1,  // the first number of the colour is a row of the colormap
    textured = 2,      // the first two are texture coordinates
    litByFactors = 4,  // Detail::light holds the diffuse and the specular factors
    litByPixel = 8,    // Detail::light holds the normal and the position
    dashed = 16,
    smooth = 32,
    partOfLine = 64,  // overlapping fragments of one colour count once
    ownDepths = 128,  // the depths are those of the vertices, not of Vertex::plane
};
constexpr uint32_t lit = litByFactors | litByPixel;
constexpr uint32_t detailed = lit | dashed | smooth;  // these need a Detail for each vertex

constexpr double farthestDepth = 0x7fffffff;

struct Vertex {
    float x, y, depth;           // depth from 0 to 1; read with ownDepths
    std::array<float, 4> color;  // the last is the alpha
    uint32_t serial;             // of the primitive, in the order of the calls
    uint32_t features;
    zbuffer::FaceDepths plane;  // of a face, whose interpolated depths would not be those of others in its plane
};

struct Detail {
    std::array<float, 6> light;
    std::array<float, 4> stroke;  // in pixels: along the line and across it, its length and half its width
    float dashPosition;
};

using LightRecord = std::vector<std::array<float, 4>>;  // its layout is described in shaders.cpp

// What all triangles of a batch have in common. Each field is used only by triangles with the matching feature.
struct BatchState {
    zkrect clip = {};
    std::shared_ptr<const ColorTable> colormap, texture;
    LineStylePattern dashes = {};
    LightRecord light;
};

struct Batch {
    BatchState state;
    uint32_t features = 0;  // of any of its triangles
    std::vector<Vertex> vertices;
    std::vector<Detail> details;  // may be shorter than `vertices` until the batch is closed
};

}  // namespace qv::opengl
