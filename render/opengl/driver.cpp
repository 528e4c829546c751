/*
 * Starts the driver at the first call of driver() and keeps its description for later calls.
 * start() makes the context, holds it current while it works, and fills `gl` before anything is
 * called through it. The limits are then read, and the state that drawing relies on is set once
 * for the context.
 */
#include "render/opengl/driver.h"

#include <algorithm>
#include <climits>
#include <optional>

#include "platform/core/core.h"
#include "render/opengl/context.h"

namespace qv::opengl {

Functions gl;
int contextNumber = 0;

namespace {

bool findFunctions() {
    bool hasAll = true;
#define QV_FIND(name) hasAll &= (gl.name = reinterpret_cast<decltype(gl.name)>(findFunction("gl" #name))) != nullptr;
    QV_OPENGL_FUNCTIONS(QV_FIND)
#undef QV_FIND
    return hasAll;
}

std::string textOf(GLenum name) {
    const GLubyte* text = gl.GetString(name);
    return text ? reinterpret_cast<const char*>(text) : "";
}

GLint limitOf(GLenum name) {
    GLint value = 0;
    gl.GetIntegerv(name, &value);
    // A limit of 2147483648 that wraps to -2147483648 becomes 2147483647.
    return value < 0 ? INT_MAX : value;  // some drivers report 2 GB or more
}

std::optional<Driver> start() {
    const bool isVerbose = svIsFeatureEnabled("OpenGLVerbose");
    const char* problem = makeContext(ownContext);
    // Counted even if no context was made. The fragment lists are kept by this number, so a new
    // context gets buffers of its own.
    ++contextNumber;
    const ContextUse use;
    if (!problem && !isOwnContextCurrent()) problem = "the driver cannot draw without a window";
    if (!problem && !findFunctions()) problem = "the driver lacks a function";
    if (problem) {
        if (isVerbose) utPrintf("No OpenGL context: %s.\n", problem);
        return std::nullopt;
    }
    Driver made{textOf(GL_VENDOR), textOf(GL_RENDERER), textOf(GL_VERSION)};
    made.maxTextureSize = limitOf(GL_MAX_TEXTURE_SIZE);
    made.maxFrameSize =
        std::min({made.maxTextureSize, limitOf(GL_MAX_FRAMEBUFFER_WIDTH), limitOf(GL_MAX_FRAMEBUFFER_HEIGHT)});
    made.maxStorageBytes = limitOf(GL_MAX_SHADER_STORAGE_BLOCK_SIZE);
    made.isSoftware = isSoftwareContext();
    for (const char* name : {"llvmpipe", "softpipe", "swrast"})
        made.isSoftware |= made.renderer.find(name) != std::string::npos;
    if (isVerbose) utPrintf("OpenGL renderer: %s\nOpenGL version: %s\n", made.renderer.c_str(), made.version.c_str());

    // The scissor box limits clears as well as triangles, so it must be set before either.
    gl.Enable(GL_SCISSOR_TEST);
    gl.Enable(GL_DEPTH_TEST);
    // At equal depth the later triangle replaces the earlier one.
    gl.DepthFunc(GL_LEQUAL);
    return made;
}

}  // namespace

const Driver* driver() {
    static auto& started = *new std::optional<Driver>(start());  // figures may be closed while the process ends
    if (!ownContext.context) return nullptr;                     // as in a forked child
    // Only a start that succeeded is repeated. After a failure `started` stays empty, and later
    // calls return null without another attempt.
    if (started && !isContextAlive()) started = start();
    return started ? &*started : nullptr;
}

}  // namespace qv::opengl
