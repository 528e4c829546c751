// The context from GLX, on the window layer's connection.
#include "platform/window/x11/toolkit.h"
#include "render/opengl/context.h"

#include <GL/glx.h>

#include <cstring>
#include <vector>

namespace qv::opengl {
namespace {

// GLX reports a version that the driver does not have as an X error.
class XErrorsIgnored {
public:
    explicit XErrorsIgnored(Display* display) : display_(display) {
        // Errors arrive late. This first delivers those of earlier requests to the previous
        // handler.
        XSync(display_, False);
        previous_ = XSetErrorHandler([](Display*, XErrorEvent*) { return 0; });
    }
    ~XErrorsIgnored() {
        // Waits for the errors of the requests made meanwhile, which would otherwise reach the
        // restored handler.
        XSync(display_, False);
        XSetErrorHandler(previous_);
    }
    // A copy would restore the handler twice.
    XErrorsIgnored(const XErrorsIgnored&) = delete;

private:
    Display* display_;
    XErrorHandler previous_;
};

GLXFBConfig anyConfiguration(Display* display) {
    const int wanted[] = {GLX_RENDER_TYPE, GLX_RGBA_BIT, None};
    int count = 0;
    GLXFBConfig* all = glXChooseFBConfig(display, DefaultScreen(display), wanted, &count);
    GLXFBConfig first = all && count > 0 ? all[0] : nullptr;
    // Frees only the list; the configuration taken from it stays valid.
    if (all) XFree(all);
    return first;
}

}  // namespace

const char* makeContext(AnyContext& made) {
    // Comes first, since the calls below need the display connection.
    if (!isContextAlive()) return "there is no display";
    Display* display = ZJR_GetRootDisplayInfo()->getXDisplay();
    // Stays in place until the function returns, so a refused version ends in a null context and
    // not in the error handler of the program.
    const XErrorsIgnored ignored(display);
    const auto create = reinterpret_cast<PFNGLXCREATECONTEXTATTRIBSARBPROC>(findFunction("glXCreateContextAttribsARB"));
    GLXFBConfig configuration = anyConfiguration(display);
    if (!create || !configuration) return "the display has no configuration for GLX";

    std::vector<int> wanted = {GLX_CONTEXT_MAJOR_VERSION_ARB, 4, GLX_CONTEXT_MINOR_VERSION_ARB, 3};
    const char* extensions = glXQueryExtensionsString(display, DefaultScreen(display));
    // The attribute may be passed only if the extension exists; otherwise the context could be
    // refused.
    if (extensions && std::strstr(extensions, "GLX_ARB_context_flush_control"))
        wanted.insert(wanted.end(), {GLX_CONTEXT_RELEASE_BEHAVIOR_ARB, GLX_CONTEXT_RELEASE_BEHAVIOR_NONE_ARB});
    // Ends the list, so attributes have to be added before it.
    wanted.push_back(None);
    made = {AnyContext::Kind::glx, display, create(display, configuration, nullptr, True, wanted.data())};
    return made.context ? nullptr : "the driver does not have OpenGL 4.3";
}

bool isContextAlive() { return ZJR_AnyXActive(); }
bool isSoftwareContext() { return false; }
AnyFunction findFunction(const char* name) { return glXGetProcAddress(reinterpret_cast<const GLubyte*>(name)); }

}  // namespace qv::opengl
