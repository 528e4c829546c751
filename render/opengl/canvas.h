// The state of a render buffer whose slots feed OpenGL. Objects project, triangulate and choose colours exactly as
// they do for the Z-buffer; the slots that only convert colours or light corners stay those of the software buffer.
#pragma once

#include <map>
#include <tuple>

#include "include/render_blending.h"
#include "include/render_buffer.h"
#include "render/opengl/frame.h"

namespace qv::opengl {

struct PixelRun {
    int x, y, length;
};

struct Canvas : Blending {
    explicit Canvas(RenderBuffer& buffer) : buffer(buffer), software(buffer), frame(buffer) {}
    ~Canvas() {
        if (scratch) scratch->destroy(scratch);
    }

    RenderBuffer& buffer;
    const RenderBuffer software;  // a copy that keeps the original slots
    Frame frame;

    // Reset before each object, because its tables are only borrowed and the next one's may have the same address.
    bool hasColormap = false;
    const void* textureSource = nullptr;
    double dashPhase = 0;

    LightRecord light;  // scratch

    // Circles and rings as the software buffer draws them, around pixel (0, 0).
    RenderBuffer* scratch = nullptr;
    std::map<std::tuple<bool, double, double>, std::vector<PixelRun>> roundShapes;
};

inline Canvas& canvasOf(const RenderBuffer* buffer) { return *static_cast<Canvas*>(buffer->blending); }

RenderBuffer* createOpenGLBuffer(Colortable_tag*);  // empty until it is resized; null after a warning
void installMeshSlots(RenderBuffer&);               // triangles and lines
void installShapeSlots(RenderBuffer&);              // points, circles, masks, text bitmaps, images

}  // namespace qv::opengl
