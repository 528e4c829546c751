// The render buffer of the OpenGL engine, and its slots that concern the whole frame.
#include "render/opengl/canvas.h"

namespace qv::opengl {
namespace {

// Takes back the canvas that createOpenGLBuffer() released. It is deleted only at the end, because
// the slot called here is read from it.
void destroy(RenderBuffer* buffer) {
    const std::unique_ptr<Canvas> canvas(&canvasOf(buffer));
    canvas->software.destroy(buffer);
}

void resize(RenderBuffer* buffer, int32_t width, int32_t height) {
    Canvas& canvas = canvasOf(buffer);
    const bool fits = canvas.frame.resize(width, height);
    // A size the driver refuses becomes 0 by 0 for the pixels too. The call after this one then
    // fits the targets to the size the buffer really has, and returns at once if they already
    // match.
    canvas.software.resize(buffer, fits ? width : 0, fits ? height : 0);
    canvas.frame.resize(buffer->width, buffer->height);  // the memory for the pixels may have run out
}

void resetLineStyle(RenderBuffer* buffer) {
    Canvas& canvas = canvasOf(buffer);
    canvas.dashPhase = 0;
    canvas.hasColormap = false;
    canvas.textureSource = nullptr;
}

void clearColor(RenderBuffer* buffer, RgbPointer color) {
    // Pending triangles are discarded, not settled, since the clear would cover them.
    canvasOf(buffer).frame.start();
    canvasOf(buffer).software.clearColor(buffer, color);
    resetLineStyle(buffer);
}

template <auto slot, class... Arguments>
auto whenSettled(RenderBuffer* buffer, Arguments... arguments) {
    // The slot reads the finished pixels, so the waiting triangles must reach them first.
    canvasOf(buffer).frame.settle();
    return (canvasOf(buffer).software.*slot)(buffer, arguments...);
}

}  // namespace

RenderBuffer* createOpenGLBuffer(Colortable_tag* table) {
    RenderBuffer* buffer = RenderBufferCreate(0, 0, table);
    if (!buffer) return nullptr;
    // The canvas is built while the buffer still has the slots from RenderBufferCreate(); they are
    // replaced only afterwards.
    buffer->blending = std::make_unique<Canvas>(*buffer).release();  // owned again in `destroy`
    buffer->destroy = destroy;
    buffer->resize = resize;
    buffer->resetLineStyle = resetLineStyle;
    buffer->clearColor = clearColor;
    buffer->clearDepth = [](RenderBuffer* b) { canvasOf(b).frame.clearDepth(); };
    buffer->blit = whenSettled<&RenderBuffer::blit, const zkrect*>;
    buffer->makeWinSysBitData = whenSettled<&RenderBuffer::makeWinSysBitData, zkrect*>;
    installMeshSlots(*buffer);
    installShapeSlots(*buffer);
    return buffer;
}

}  // namespace qv::opengl
