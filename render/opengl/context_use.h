// When the context is current. The program may have one of its own, of GLX or of EGL, so ours is current only while a
// ContextUse exists.
#pragma once

#include <cstdint>

namespace qv::opengl {

struct AnyContext {
    enum class Kind { glx, egl };
    Kind kind = Kind::glx;
    void *display = nullptr, *context = nullptr;  // no context: null
    uintptr_t drawSurface = 0, readSurface = 0;
};

extern AnyContext ownContext;  // empty until the driver has started

// Makes our context current, and then gives back what the program had. Everything that calls the driver needs one, but
// no user code may run meanwhile. A use within another does nothing, and neither does one without a living context.
class ContextUse {
public:
    ContextUse();
    ~ContextUse();
    ContextUse(const ContextUse&) = delete;

private:
    AnyContext programs_;
    bool isOutermost_ = false;
};

bool isOwnContextCurrent();

}  // namespace qv::opengl
