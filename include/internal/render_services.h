// Functions of the render engines and the software Z-buffer that other folders call.
#pragma once

#include "include/render_buffer.h"
#include "include/render_engine.h"
#include "platform/core/utilities.h"

RenderEngine_tag* RenderEngineCreate(int type, GObject_tag* figure);  // null when there is no such engine
// Returns whether an engine of that type can render such a figure; false if the engine has no such test.
bool RenderEngineCanRender(GObject_tag* figure, int type, const FigureRenderCensus* census);
void RenderEngineRender(RenderEngine_tag* engine, GObject_tag* figure);
void RenderEnginePrepare(RenderEngine_tag* engine, GObject_tag* object);
void RenderEngineSetWindow(RenderEngine_tag* engine, WinRec_tag* window);
int RenderEngineGetType(const RenderEngine_tag* engine);
void RenderEngineDestroy(RenderEngine_tag* engine);  // null is ignored
// For Z-buffer engines only; null before the first frame.
RenderBuffer* ZBufferRenderEngineGetBuffer(RenderEngine_tag* engine);

// Names of the engines, the values of Renderer. The loader of the plug-in hides "OpenGL" where it finds none.
extern utEnumTable rendererNames;
utEnumEntry& rendererName(int type);  // `type` must be a RenderEngineType

// The containers around what is drawn next: everything is clipped to them. Null: there are none. Also resets the clip
// rectangle.
void RenderBufferSetContainerClip(RenderBuffer* buffer, const zkrect* rect);
// Null selects the whole buffer. The rectangle is clipped to the buffer and its containers.
void RenderBufferSetClipRect(RenderBuffer* buffer, const zkrect* rect);
zkrect* RenderBufferGetClipRect(RenderBuffer* buffer);

extern const LineStylePattern lineStylePatterns[5];  // by LineStyle: "-", "--", ":", "-.", "none"

// The AxesProjection of the axes being drawn. The axes stores it before it draws; clipping at the
// near plane reads it.
int get_drawing_projection();
void set_drawing_projection(int projection);
