// What the X server and the window manager know of Java's frames, for WindowManager.java. All of this runs on Java's
// event thread, over Java's connection to the server and under its lock: only so is it certain which events the toolkit
// has handled.
#include <dlfcn.h>

#include <cstdlib>
#include <iterator>

#include "platform/java/calls.h"
#include "platform/java/jni_access.h"
#include "platform/window/display_link.h"
#include "platform/window/drawing/rectangles.h"
#include "platform/window/screens.h"
#include "platform/window/x11/managed_window.h"

#include <jawt_md.h>

namespace java {
namespace {

// Java has loaded the library by then.
JAWT* toolkit(JNIEnv* caller) {
    static JAWT access = {};
    static const bool found = [&] {
        void* library = dlopen("libjawt.so", RTLD_LAZY | RTLD_NOLOAD);
        const auto get = library ? reinterpret_cast<decltype(&JAWT_GetAWT)>(dlsym(library, "JAWT_GetAWT")) : nullptr;
        access.version = JAWT_VERSION_9;
        return get && get(caller, &access);
    }();
    return found ? &access : nullptr;
}

// The window of a frame, while Java's connection is locked.
class LockedWindow {
public:
    LockedWindow(JNIEnv* caller, jobject frame) : toolkit_(toolkit(caller)) {
        surface_ = toolkit_ ? toolkit_->GetDrawingSurface(caller, frame) : nullptr;
        locked_ = surface_ && !(surface_->Lock(surface_) & JAWT_LOCK_ERROR);
        info_ = locked_ ? surface_->GetDrawingSurfaceInfo(surface_) : nullptr;
    }
    LockedWindow(const LockedWindow&) = delete;
    ~LockedWindow() {
        if (info_) surface_->FreeDrawingSurfaceInfo(info_);
        if (locked_) surface_->Unlock(surface_);
        if (surface_) toolkit_->FreeDrawingSurface(surface_);
    }
    explicit operator bool() const { return info_ && info_->platformInfo; }
    Display* display() const { return onX().display; }
    Window window() const { return onX().drawable; }

private:
    const JAWT_X11DrawingSurfaceInfo& onX() const {
        return *static_cast<const JAWT_X11DrawingSurfaceInfo*>(info_->platformInfo);
    }

    JAWT* toolkit_;
    JAWT_DrawingSurface* surface_;
    JAWT_DrawingSurfaceInfo* info_;
    bool locked_;
};

ManagerQuestions& questionsOn(Display* display) {
    static ManagerQuestions only(display);  // Java has one connection
    return only;
}

jint ask(JNIEnv* caller, jclass, jobject frame) {
    const LockedWindow window(caller, frame);
    return window ? questionsOn(window.display()).ask() : ManagerQuestions::noQuestion;
}

jboolean isAnswered(JNIEnv* caller, jclass, jobject frame, jint question) {
    const LockedWindow window(caller, frame);
    if (!window) return true;
    ManagerQuestions& questions = questionsOn(window.display());
    return questions.isAnswered(question) && questions.areEventsRead();
}

// The client area and the whole frame, each as x, y, width and height, and whether it is on the screen
jintArray look(JNIEnv* caller, jclass, jobject frame) {
    const LockedWindow window(caller, frame);
    XWindowAttributes client;
    int x = 0, y = 0;
    Window child;
    if (!window || !XGetWindowAttributes(window.display(), window.window(), &client) ||
        !XTranslateCoordinates(window.display(), window.window(), client.root, 0, 0, &x, &y, &child))
        return nullptr;
    const zkrect outer = frameAround(window.display(), window.window(), {y, x, y + client.height, x + client.width});
    questionsOn(window.display()).areEventsRead();  // or wakes their reader
    const jint numbers[] = {x,
                            y,
                            client.width,
                            client.height,
                            outer.left,
                            outer.top,
                            outer.right - outer.left,
                            outer.bottom - outer.top,
                            client.map_state == IsViewable};
    jintArray result = caller->NewIntArray(std::size(numbers));
    if (result) caller->SetIntArrayRegion(result, 0, std::size(numbers), numbers);
    return result;
}

jboolean isKeyboardFree(JNIEnv* caller, jclass, jobject frame) {
    const LockedWindow window(caller, frame);
    return window && ::isKeyboardFree(window.display());
}

// The X server of a Wayland compositor shows windows that have no frame around them. The toolkit waits for one, and
// takes note of no size or place until then, unless it is told. It does not know this compositor.
void announceFramelessWindows() {
    constexpr int keepOfUser = 0;
    if (nameOfWindowManager() == "wlroots wm") setenv("_JAVA_AWT_WM_NONREPARENTING", "1", keepOfUser);
}

}  // namespace

bool startWindowManager() {
    announceFramelessWindows();
    // The server knows this, too. Swing takes its sizes from it when its toolkit starts.
    static StaticMethod setResolution("com/tavrin/qv/util/Fonts", "setResolution", "(D)V");
    setResolution({ws_DefaultScreenPixelsPerInch()});
    return registerNatives("com/tavrin/qv/peer/WindowManager",
                           {{"ask", "(Ljava/awt/Component;)I", reinterpret_cast<void*>(ask)},
                            {"isAnswered", "(Ljava/awt/Component;I)Z", reinterpret_cast<void*>(isAnswered)},
                            {"look", "(Ljava/awt/Component;)[I", reinterpret_cast<void*>(look)},
                            {"isKeyboardFree", "(Ljava/awt/Component;)Z", reinterpret_cast<void*>(isKeyboardFree)}});
}

}  // namespace java
