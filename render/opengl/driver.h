// The OpenGL driver: its entry points and limits.
#pragma once

#define GL_GLEXT_PROTOTYPES  // only for their types
#include <GL/glcorearb.h>

#include <string>

// GLX and EGL define the same names, so every function is looked up through the context. To use another, add it
// here.
#define QV_OPENGL_FUNCTIONS(F)  \
    F(ActiveTexture)            \
    F(AttachShader)             \
    F(BindBuffer)               \
    F(BindBufferBase)           \
    F(BindFramebuffer)          \
    F(BindTexture)              \
    F(BindVertexArray)          \
    F(BufferData)               \
    F(CheckFramebufferStatus)   \
    F(ClearBufferData)          \
    F(ClearBufferfv)            \
    F(ClearBufferuiv)           \
    F(CompileShader)            \
    F(CreateProgram)            \
    F(CreateShader)             \
    F(DeleteFramebuffers)       \
    F(DeleteShader)             \
    F(DeleteTextures)           \
    F(DepthFunc)                \
    F(DisableVertexAttribArray) \
    F(DrawArrays)               \
    F(DrawBuffers)              \
    F(Enable)                   \
    F(EnableVertexAttribArray)  \
    F(FramebufferParameteri)    \
    F(FramebufferTexture)       \
    F(GenBuffers)               \
    F(GenFramebuffers)          \
    F(GenTextures)              \
    F(GenVertexArrays)          \
    F(GetBufferSubData)         \
    F(GetError)                 \
    F(GetIntegerv)              \
    F(GetProgramInfoLog)        \
    F(GetProgramiv)             \
    F(GetString)                \
    F(LinkProgram)              \
    F(MapBufferRange)           \
    F(MemoryBarrier)            \
    F(ReadPixels)               \
    F(Scissor)                  \
    F(ShaderSource)             \
    F(TexParameteri)            \
    F(TexStorage2D)             \
    F(TexSubImage2D)            \
    F(Uniform2f)                \
    F(Uniform2ui)               \
    F(Uniform3i)                \
    F(Uniform4i)                \
    F(UnmapBuffer)              \
    F(UseProgram)               \
    F(VertexAttribIPointer)     \
    F(VertexAttribPointer)      \
    F(Viewport)

namespace qv::opengl {

struct Functions {
#define QV_DECLARE(name) decltype(&::gl##name) name;
    QV_OPENGL_FUNCTIONS(QV_DECLARE)
#undef QV_DECLARE
};
extern Functions gl;  // valid while driver() is not null, within a ContextUse

struct Driver {
    std::string vendor, renderer, version;
    GLint maxTextureSize = 0;
    GLint maxFrameSize = 0;     // pixels, in each direction
    GLint maxStorageBytes = 0;  // of one storage buffer
    bool isSoftware = false;
};

// Makes the context at the first call, and another if the program has ended EGL for it. Returns null if that failed.
const Driver* driver();
extern int contextNumber;  // counts the contexts: names from a lost one may belong to other objects in the next

}  // namespace qv::opengl
