/*
 * Switches between our context and the one the program had current, whether each belongs to GLX or
 * to EGL. A ContextUse records the program's context, makes ours current and puts the recorded one
 * back at its end. One nested within another finds ours current already, so it leaves both
 * switches to the outer one.
 */
#include "render/opengl/context_use.h"

#include <EGL/egl.h>
#include <GL/glx.h>

#include "render/opengl/context.h"

namespace qv::opengl {

AnyContext ownContext;

namespace {

AnyContext currentContext() {
    using enum AnyContext::Kind;
    if (EGLContext context = eglGetCurrentContext())
        return {egl, eglGetCurrentDisplay(), context, reinterpret_cast<uintptr_t>(eglGetCurrentSurface(EGL_DRAW)),
                reinterpret_cast<uintptr_t>(eglGetCurrentSurface(EGL_READ))};
    // With no context in either interface this gives a glx record whose context is null, which
    // replace() takes as nothing to restore.
    return {glx, glXGetCurrentDisplay(), glXGetCurrentContext(), glXGetCurrentDrawable(), glXGetCurrentReadDrawable()};
}

void makeCurrent(const AnyContext& next) {
    if (next.kind == AnyContext::Kind::glx) {
        glXMakeContextCurrent(static_cast<Display*>(next.display), next.drawSurface, next.readSurface,
                              static_cast<GLXContext>(next.context));
    } else if (!eglMakeCurrent(next.display, reinterpret_cast<EGLSurface>(next.drawSurface),
                               reinterpret_cast<EGLSurface>(next.readSurface), next.context)) {
        // The program has destroyed its surface, which ended when it was no longer current.
        eglMakeCurrent(next.display, EGL_NO_SURFACE, EGL_NO_SURFACE, next.context);
    }
}

// GLX cannot make a context current while EGL has one, nor the other way round.
void replace(const AnyContext& old, const AnyContext& next) {
    // Between two contexts of one kind the call for `next` also releases the old one. The record
    // made here has null context and surfaces, which releases whatever is current.
    if (old.context && (!next.context || old.kind != next.kind)) makeCurrent({old.kind, old.display});
    if (next.context) makeCurrent(next);
}

}  // namespace

bool isOwnContextCurrent() { return ownContext.context && currentContext().context == ownContext.context; }

ContextUse::ContextUse() {
    if (!ownContext.context || !isContextAlive()) return;
    programs_ = currentContext();
    isOutermost_ = programs_.context != ownContext.context;
    if (isOutermost_) replace(programs_, ownContext);
}

ContextUse::~ContextUse() {
    if (isOutermost_ && isContextAlive()) replace(ownContext, programs_);
}

}  // namespace qv::opengl
