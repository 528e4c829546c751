// The context from EGL's software device, which needs no display.
#include "render/opengl/context.h"

#include <EGL/egl.h>
#include <EGL/eglext.h>

#include <cstring>
#include <vector>

#include "platform/core/forked_child.h"

namespace qv::opengl {
namespace {

template <class Function>
Function find(const char* name) {
    return reinterpret_cast<Function>(eglGetProcAddress(name));
}

EGLDisplay softwareDisplay() {
    const auto queryDevices = find<PFNEGLQUERYDEVICESEXTPROC>("eglQueryDevicesEXT");
    const auto queryString = find<PFNEGLQUERYDEVICESTRINGEXTPROC>("eglQueryDeviceStringEXT");
    const auto getDisplay = find<PFNEGLGETPLATFORMDISPLAYEXTPROC>("eglGetPlatformDisplayEXT");
    EGLDeviceEXT devices[32];
    EGLint count = 0;
    if (!queryDevices || !queryString || !getDisplay || !queryDevices(32, devices, &count)) return EGL_NO_DISPLAY;
    for (EGLint i = 0; i < count; ++i) {
        const char* extensions = queryString(devices[i], EGL_EXTENSIONS);
        // With a list of attributes, even an empty one, Mesa makes another EGLDisplay than without. Programs do
        // without, and would end EGL for our context, too.
        constexpr EGLint noAttributes = EGL_NONE;
        if (extensions && std::strstr(extensions, "EGL_MESA_device_software"))
            return getDisplay(EGL_PLATFORM_DEVICE_EXT, devices[i], &noAttributes);
    }
    return EGL_NO_DISPLAY;
}

}  // namespace

const char* makeContext(AnyContext& made) {
    const EGLDisplay display = softwareDisplay();
    if (display == EGL_NO_DISPLAY || !eglInitialize(display, nullptr, nullptr)) return "Mesa has no software device";
    std::vector<EGLint> wanted = {EGL_CONTEXT_MAJOR_VERSION, 4, EGL_CONTEXT_MINOR_VERSION, 3};
    if (std::strstr(eglQueryString(display, EGL_EXTENSIONS), "EGL_KHR_context_flush_control"))
        wanted.insert(wanted.end(), {EGL_CONTEXT_RELEASE_BEHAVIOR_KHR, EGL_CONTEXT_RELEASE_BEHAVIOR_NONE_KHR});
    wanted.push_back(EGL_NONE);
    const EGLenum programs = eglQueryAPI();
    if (!eglBindAPI(EGL_OPENGL_API)) return "EGL does not have OpenGL";
    made = {AnyContext::Kind::egl, display,
            eglCreateContext(display, EGL_NO_CONFIG_KHR, EGL_NO_CONTEXT, wanted.data())};
    eglBindAPI(programs);
    // A child has none of the driver's threads.
    [[maybe_unused]] static const bool childrenForget = (inForkedChild([] { ownContext = {}; }), true);
    return made.context ? nullptr : "Mesa does not have OpenGL 4.3";
}

// A program that shares the EGLDisplay after all may have ended EGL for it.
bool isContextAlive() {
    EGLint version;
    return ownContext.context &&
           eglQueryContext(ownContext.display, ownContext.context, EGL_CONTEXT_CLIENT_VERSION, &version);
}
bool isSoftwareContext() { return true; }
AnyFunction findFunction(const char* name) { return eglGetProcAddress(name); }

}  // namespace qv::opengl
