// Draws batches. A program is compiled when it is first needed, with only the features that its batch uses: software
// drivers run both sides of every branch.
#pragma once

#include "render/opengl/batch.h"

namespace qv::opengl {

// These numbers are also given to the shaders.
constexpr int tableUnit = 0, colormapUnit = 1, depthUnit = 2, serialUnit = 3;
constexpr int lightBinding = 0, headBinding = 1, fragmentBinding = 2, counterBinding = 3;
constexpr int tableWidth = 8192;  // OpenGL 4.3 allows at least twice that

enum class Pass {
    opaque,  // into the bound targets
    lists,   // into the bound lists of fragments, which cover the target's box
};

struct Target {
    Pass pass;
    int width, height;  // of the frame
    zkrect box;         // nothing is drawn outside it
    int capacity = 0;   // fragments that the lists can hold
};

void drawBatch(const Batch&, const Target&);

inline bool isEmpty(const zkrect& box) { return box.right <= box.left || box.bottom <= box.top; }
void scissor(const zkrect&);

}  // namespace qv::opengl
