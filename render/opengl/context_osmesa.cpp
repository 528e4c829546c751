// The context from OSMesa, which draws in software and needs no display.
#include <GL/osmesa.h>

#include "render/opengl/context.h"

namespace qv::opengl {

const char* makeContext() {
    const int wanted[] = {
        OSMESA_PROFILE, OSMESA_CORE_PROFILE, OSMESA_CONTEXT_MAJOR_VERSION, 4, OSMESA_CONTEXT_MINOR_VERSION, 3, 0};
    OSMesaContext context = OSMesaCreateContextAttribs(wanted, nullptr);
    if (!context) return "OSMesa does not have OpenGL 4.3";
    static GLuint unusedPixel;  // OSMesa requires a buffer; frames go to framebuffer objects
    if (OSMesaMakeCurrent(context, &unusedPixel, GL_UNSIGNED_BYTE, 1, 1)) return nullptr;
    OSMesaDestroyContext(context);
    return "OSMesa cannot use its context";
}

bool isContextAlive() { return true; }
bool isSoftwareContext() { return true; }
AnyFunction findFunction(const char* name) { return OSMesaGetProcAddress(name); }

}  // namespace qv::opengl
