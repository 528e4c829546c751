// The display connection. It is opened on first use, never at start-up, and the program survives its loss.
#include "platform/window/x11/toolkit.h"

#include <X11/IntrinsicP.h>
#include <X11/Shell.h>
#include <X11/ShellP.h>
#include <X11/StringDefs.h>
#include <X11/VendorP.h>
#include <X11/XKBlib.h>
#include <Xm/VirtKeys.h>
#include <dlfcn.h>
#include <langinfo.h>
#include <poll.h>
#include <sys/timerfd.h>
#include <unistd.h>

#include <algorithm>
#include <clocale>
#include <cstdio>
#include <cstdlib>
#include <memory>
#include <utility>

#include "platform/core/errors.h"
#include "platform/core/forked_child.h"
#include "platform/core/shutdown.h"
#include "platform/core/utilities.h"
#include "platform/window/display_link.h"
#include "platform/window/drawing/colors.h"
#include "platform/window/events/queue.h"
#include "platform/window/window_list.h"
#include "platform/window/window_state.h"
#include "platform/window/x11/display_loss.h"
#include "platform/window/x11/motif_peer.h"
#include "platform/window/x11/screen_image.h"

struct DisplayConnections {
    XtAppContext context = nullptr;
    // Ends the toolkit's waits. Its own timers take an hour longer if the wall clock is set back by one.
    int timer = -1;
    bool timerExpired = false;
    std::vector<std::unique_ptr<zjrDisplayInformation>> displays;
    zjrDisplayInformation none;
    zjrDisplayInformation* root = nullptr;
    bool tried = false;

    struct Watch {
        int descriptor;
        void (*ready)();
        bool inToolkit = false;
    };
    std::vector<Watch> watches;

    static DisplayConnections& get() {
        static auto& connections = *new DisplayConnections;
        return connections;
    }

    void startToolkit();
    void startTimer(int milliseconds);  // 0 stops it
    zjrDisplayInformation* open(const char* name);
};

namespace {

using Connections = DisplayConnections;

void (*complaintHook)(const char*) = nullptr;

void complain(const std::string& text) {
    if (complaintHook)
        complaintHook(text.c_str());
    else if (std::getenv("ZEVRA_X_ERRORS"))
        std::fprintf(stderr, "%s\n", text.c_str());
}

// Errors of single requests are normal, for instance when a window manager closes a window under us.
int requestError(Display*, XErrorEvent* error) {
    complain("X error " + std::to_string(error->error_code) + " in request " + std::to_string(error->request_code) +
             "." + std::to_string(error->minor_code));
    return 0;
}

// The toolkit cannot go on after an error, and expects that this ends the process.
[[gnu::noreturn]] void toolkitError(char*, char*, char*, char* text, char**, Cardinal*) {
    std::fprintf(stderr, "Window toolkit: %s\n", text ? text : "error");
    std::exit(1);
}
void toolkitWarning(char* name, char*, char*, char* text, char**, Cardinal*) {
    complain(std::string("Window toolkit: ") + (name ? name : "") + ": " + (text ? text : ""));
}
// Motif formats its own warnings and bypasses the handler above.
void motifWarning(char* text) { complain(std::string("Window toolkit: ") + (text ? text : "")); }

// A composed text comes as a press of key 0, which the toolkit would look up before the start of its table.
void translateKey(Display* display, KeyCode key, Modifiers modifiers, Modifiers* used, KeySym* symbol) {
    *used = 0;
    *symbol = NoSymbol;
    if (key != 0) XmTranslateKey(display, key, modifiers, used, symbol);
}

// The toolkit needs a locale whose characters are UTF-8. If the program has not chosen one, it gets the user's, for
// characters only: numbers keep their decimal point.
String useLanguage(Display*, String, XtPointer) {
    const auto isUtf8 = [] { return std::string_view(nl_langinfo(CODESET)) == "UTF-8"; };
    if (!isUtf8()) std::setlocale(LC_CTYPE, "");
    if (!isUtf8()) std::setlocale(LC_CTYPE, "C.UTF-8");
    const char* language = std::setlocale(LC_CTYPE, nullptr);
    XSetLocaleModifiers("");
    return const_cast<String>(language ? language : "C");
}

// Motif has a shell class of its own in place of the toolkit's, under the same name. In a program that names the
// toolkit among its libraries, the toolkit's may be the one that is found, so it is given Motif's contents.
void useMotifShells() {
    void* motif = dlopen("libXm.so.4", RTLD_LAZY | RTLD_NOLOAD);
    const auto* own = static_cast<VendorShellClassRec*>(motif ? dlsym(motif, "vendorShellClassRec") : nullptr);
    if (!own || own == &vendorShellClassRec) return;
    if (vendorShellClassRec.core_class.class_inited)
        dqErrorMsgIdAndTxt("ZEVRA:window:MotifComesLate",
                           "This program has made widgets before its first figure. Link Motif (-lXm) before -lXt.");
    vendorShellClassRec = *own;
}

bool pollWatches(int milliseconds) {
    const auto& watches = Connections::get().watches;
    std::vector<pollfd> descriptors;
    for (const auto& watch : watches) descriptors.push_back({watch.descriptor, POLLIN, 0});
    if ((watches.empty() && milliseconds <= 0) || poll(descriptors.data(), descriptors.size(), milliseconds) <= 0)
        return false;
    for (size_t i = 0; i < descriptors.size(); ++i)
        if (descriptors[i].revents) ws_RunHandler(watches[i].ready);
    throwKeptError();
    return true;
}

void passWatchesTo(XtAppContext context) {
    const auto run = [](XtPointer ready, int*, XtInputId*) { ws_RunHandler(reinterpret_cast<void (*)()>(ready)); };
    for (auto& watch : Connections::get().watches) {
        if (!std::exchange(watch.inToolkit, true))
            XtAppAddInput(context, watch.descriptor, reinterpret_cast<XtPointer>(XtInputReadMask), run,
                          reinterpret_cast<XtPointer>(watch.ready));
    }
}

}  // namespace

void DisplayConnections::startToolkit() {
    if (context) return;
    XInitThreads();  // Java may use the library from its own threads later
    useMotifShells();
    XtToolkitInitialize();
    XtSetLanguageProc(nullptr, useLanguage, nullptr);
    context = XtCreateApplicationContext();
    timer = timerfd_create(CLOCK_MONOTONIC, TFD_CLOEXEC | TFD_NONBLOCK);
    const auto noteExpiry = [](XtPointer expired, int* timer, XtInputId*) {
        uint64_t count;
        *static_cast<bool*>(expired) = read(*timer, &count, sizeof count) > 0;
    };
    XtAppAddInput(context, timer, reinterpret_cast<XtPointer>(XtInputReadMask), noteExpiry, &timerExpired);
    XtAppSetErrorMsgHandler(context, toolkitError);
    XtAppSetWarningMsgHandler(context, toolkitWarning);
    XtAppSetWarningHandler(context, motifWarning);
    surviveLosses(requestError);
}

void DisplayConnections::startTimer(int milliseconds) {
    timerExpired = false;
    const itimerspec end = {{}, {milliseconds / 1000, milliseconds % 1000 * 1'000'000L}};
    timerfd_settime(timer, 0, &end, nullptr);
}

zjrDisplayInformation* DisplayConnections::open(const char* name) {
    const std::string wanted = name ? name : "";
    for (const auto& known : displays)
        if (known->name_ == wanted) return known.get();
    startToolkit();
    Display* display = nullptr;
    if (!completes([&] { display = XOpenDisplay(wanted.c_str()); }) || !display) return nullptr;
    surviveLossOf(display);
    auto made = std::make_unique<zjrDisplayInformation>();
    made->display_ = display;
    made->visual_ = DefaultVisual(display, DefaultScreen(display));
    made->name_ = wanted;
    displays.push_back(std::move(made));
    int argc = 0;
    // Motif must not take fonts or colours from another program's settings, so the class is our own.
    if (!completes([&] { XtDisplayInitialize(context, display, "zevra", "Zevra", nullptr, 0, &argc, nullptr); }))
        return displays.back().get();
    XkbSetDetectableAutoRepeat(display, True, nullptr);  // a key that is held down is released only once
    watchPresses(display);
    return displays.back().get();
}

bool displayConnected() {
    Connections& connections = Connections::get();
    if (!connections.tried) {
        connections.tried = true;
        const char* name = std::getenv("DISPLAY");
        if (name && *name) connections.root = connections.open(name);
    }
    return connections.root && !displayLost();
}

void warnOfMissingDisplay() {
    static bool isKnown = false;
    const char* name = std::getenv("DISPLAY");
    if (Connections::get().root || !name || !*name || std::exchange(isKnown, true)) return;
    dqWarningMsgIdAndTxt("ZEVRA:window:NoDisplay", "The display \"%s\" cannot be reached. Figures are drawn in memory.",
                         name);
}

bool displayOpened() { return Connections::get().root && !displayLost(); }

void refuseLostDisplay() {
    if (displayLost()) dqErrorMsgIdAndTxt("ZEVRA:window:DisplayLost", "The connection to the display was lost.");
    // A CloseRequestFcn that waits would keep the program from ending, whatever else may still come.
    const bool nothingComes = Connections::get().watches.empty() || ShutdownRegistry::isExitRequested();
    if (nothingComes && !displayOpened() && queueIsEmpty())
        dqErrorMsgIdAndTxt("ZEVRA:window:NothingToWaitFor", "Without a display there is nothing to wait for.");
}

bool displaySharesMemory() {
    if (!displayConnected()) return false;
    Display* display = ZJR_GetRootDisplayInfo()->getXDisplay();
    const int screen = DefaultScreen(display);
    return ScreenImage(display, DefaultVisual(display, screen), DefaultDepth(display, screen)).sharesMemory();
}

void ws_WatchDescriptor(int descriptor, void (*ready)()) {
    auto& watches = Connections::get().watches;
    // A forked child would read what the parent waits for.
    if (watches.empty()) qv::inForkedChild([] { Connections::get().watches.clear(); });
    watches.push_back({descriptor, ready});
}

void flushDisplay() {
    if (displayOpened()) ZJR_FlushAllDisplays();
}

std::shared_ptr<const _XEvent> copyNativeEvent(const _XEvent& event) { return std::make_shared<const XEvent>(event); }

bool collectDisplayEvents(int milliseconds) {
    utFlushOutput();  // a log shows what was printed while the program waits, and keeps it if the program is ended then
    if (!displayOpened()) return pollWatches(milliseconds);
    XtAppContext context = Connections::get().context;
    passWatchesTo(context);
    int handled = 0;
    ZJR_FlushAllDisplays();
    if (milliseconds > 0 && !XtAppPending(context)) {
        Connections& all = Connections::get();
        all.startTimer(milliseconds);
        XtAppProcessEvent(context, XtIMAll);
        handled = !all.timerExpired;
        all.startTimer(0);
        throwKeptError();
    }
    // Bounded, because a handler may make the next event; the rest is handled in the next pass.
    while (handled < 1000 && displayOpened() && XtAppPending(context)) {
        XtAppProcessEvent(context, XtIMAll);
        ++handled;
        throwKeptError();
    }
    refreshWindowPlaces();
    return handled > 0;
}

bool collectDisplayExposes() {
    if (!displayOpened()) return false;
    bool any = false;
    XEvent event;
    for (const auto& known : Connections::get().displays) {
        Display* display = known->getXDisplay();
        if (LastKnownRequestProcessed(display) + 1 < NextRequest(display)) XSync(display, False);
        while (XCheckTypedEvent(display, Expose, &event)) {
            XtDispatchEvent(&event);
            any = true;
        }
    }
    return any;
}

void ZJR_SetComplaintHook(void (*hook)(const char*)) { complaintHook = hook; }

bool ZJR_x_available() { return Connections::get().root || displayConnected(); }
bool ZJR_x_connected() { return displayConnected(); }
bool ZJR_AnyXActive() { return !Connections::get().displays.empty() && !displayLost(); }

Widget zjrDisplayInformation::appShell() {
    const auto makeShell = [this] {
        shell_ = XtVaAppCreateShell("zevra", "Zevra", applicationShellWidgetClass, display_, XtNmappedWhenManaged,
                                    False, XtNwidth, 1, XtNheight, 1, nullptr);
    };
    if (!shell_ && display_ && displayOpened() && completes(makeShell)) {
        XtAddCallback(XmGetXmDisplay(display_), XmNnoRenditionCallback, ZJR_AddFallbackFont, nullptr);
        // Motif would grab the server while the middle button drags a label.
        XtVaSetValues(XmGetXmDisplay(display_), XmNdragInitiatorProtocolStyle, XmDRAG_NONE,
                      XmNdragReceiverProtocolStyle, XmDRAG_NONE, nullptr);
        XtSetKeyTranslator(display_, translateKey);
        ZJR_SetDefaultFonts(shell_);
        XtRealizeWidget(shell_);  // keeps the input method open; otherwise it is reloaded with every first window
    }
    return shell_;
}

zjrDisplayInformation* ZJR_GetDisplayInfo(const char* name, int) {
    if (!name || !*name) return displayConnected() ? Connections::get().root : nullptr;
    return Connections::get().open(name);
}

zjrDisplayInformation* ZJR_GetRootDisplayInfo() {
    return displayConnected() ? Connections::get().root : &Connections::get().none;
}

zjrDisplayInformation* ZJR_WinrecToDisplayInfo(WinRec* window) {
    const ZjrXWindow* found = ZJR_RecToXWindow(window);
    return found ? found->display : ZJR_GetRootDisplayInfo();
}

zjrDisplayInformation* ZJR_WidgetToDisplayInfo(Widget widget) {
    for (const auto& known : Connections::get().displays)
        if (widget && known->getXDisplay() == XtDisplayOfObject(widget)) return known.get();
    return ZJR_GetRootDisplayInfo();
}

int ZJR_GetXDisplayVisualNumber(zjrDisplayInformation* display) {
    return display && display->getVisual() ? static_cast<int>(XVisualIDFromVisual(display->getVisual())) : 1;
}
int ZJR_GetVisualTypeOfDisplay(zjrDisplayInformation*) { return 2; }
int ZJR_GetDisplayDepth(zjrDisplayInformation* display) {
    return display && display->getXDisplay()
               ? DefaultDepth(display->getXDisplay(), DefaultScreen(display->getXDisplay()))
               : 24;
}

XtAppContext ZJR_GetAppContext() {
    Connections::get().startToolkit();
    return Connections::get().context;
}

void ZJR_DispatchEvent(XEvent* event) { XtDispatchEvent(event); }

bool ZJR_NextEvent(XEvent* event) {
    constexpr int patience = 50;  // milliseconds between checks for timers and interrupts
    XtAppContext context = Connections::get().context;
    while (displayOpened() && !utIsInterruptPending()) {
        const XtInputMask pending = XtAppPending(context);
        if (!displayOpened()) break;
        if (pending & XtIMXEvent) {
            XtAppNextEvent(context, event);
            return true;
        }
        if (pending) XtAppProcessEvent(context, pending);
        std::vector<pollfd> connections;
        for (const auto& known : Connections::get().displays)
            connections.push_back({ConnectionNumber(known->getXDisplay()), POLLIN, 0});
        if (!pending) poll(connections.data(), connections.size(), patience);
    }
    return false;
}

void ZJR_FlushAllDisplays() {
    if (!displayLost())
        for (const auto& known : Connections::get().displays) XFlush(known->getXDisplay());
}

void ZJR_DeactivateScreenSaver() {
    if (Display* display = ZJR_GetRootDisplayInfo()->getXDisplay()) XResetScreenSaver(display);
}

void ZJR_SetResetForVisual(bool) {}
void ZJR_FixCtabForDisplay(WinRec* window) {
    if (window && window->drawing.table) window->drawing.table->installed = 0;
}
void ZJR_CheckBackingstore(WinRec*) {}
