// Which figures become frames, and what the library asks about them.
#include "platform/java/frames.h"

#include <algorithm>
#include <cstdlib>

#include "platform/core/services.h"
#include "platform/java/frame_peer.h"
#include "platform/window/display_link.h"
#include "platform/window/drawing/internals.h"
#include "platform/window/screens.h"
#include "platform/window/window_list.h"
#include "platform/window/window_proxies.h"

using namespace java;

namespace {

// A new connection can be refused though ours is open, as by ssh after some time.
bool hasConnection() {
    static StaticMethod connect("com/tavrin/qv/util/EventThread", "connectToolkit", "()Z");
    return connect().toBool();
}

// Without any display, frames have no windows. If DISPLAY is set but cannot be opened, there are no frames.
bool canMakeFrames() {
    refuseForkedChild();
    const char* display = std::getenv("DISPLAY");
    // A DISPLAY that is set but empty counts as no display.
    const bool wantsWindows = display && *display;
    if (wantsWindows && !displayConnected()) return false;
    constexpr int depthOfDeepColor = 30;  // bits
    const bool canDraw = wm_GetScreenDepth(nullptr) != depthOfDeepColor;
    // The machine must be started before the two checks that ask Java about windows, and the
    // connection is tried last. Without a display, a started machine and a suitable depth are
    // enough.
    if (start() && canDraw && (!wantsWindows || (canShowWindows() && hasConnection()))) return true;
    // The first check that fails gives the reason. The last text is what remains when the others
    // pass: `hasConnection()` returned false.
    const std::string reason = !isRunning() ? whyNotAvailable()
                               : !canShowWindows()
                                   ? "This Java cannot show windows (package default-jre, not its headless form)."
                               : !canDraw ? "Java cannot draw on a screen with 30 bits a pixel."
                                          : "Java is refused a connection to the display.";
    dqWarningMsgIdAndTxt("ZEVRA:Java:NotAvailable", "%s Figures are native windows.", reason.c_str());
    return false;
}

// Runs as the window layer's frame hook. A class without a registered proxy is passed over before
// Java is touched. If frames cannot be made, javaAWT is switched off in the run mode and the
// window gets no frame.
void offerFrame(WinRec* window) {
    auto* proxy = svJavaUseAWT() ? gui_objects::WindowProxyRegistry::Find(window->objectClass) : nullptr;
    if (!proxy) return;
    if (canMakeFrames())
        proxy->createPeerWindow(window);
    else
        svGetRunMode().javaAWT = false;
}

// The number of the last mark sent, and the number that the latest returned mark carried in
// `target`. Both start at 0, which is also what `fireEcho` returns without a frame, so that id
// counts as returned from the start.
int lastEcho = 0, lastReturnedEcho = 0;

// The variable exists for its initializer, which sets the hook and the echo receiver when the
// program is loaded.
[[maybe_unused]] const bool installed = [] {
    wm_SetFrameHooks(offerFrame, nullptr);
    return setReceiver(MessageKind::echo, [](Message& message) { lastReturnedEcho = int(message.target); });
}();

}  // namespace

// The class must be FigurePeer or derive from it, and have a constructor without arguments. The
// new object is not yet tied to the window: that takes `QKV_SetJavaFrame`, until which
// `QKV_getFigurePeer` does not return it.
xzjObject* QKV_CreateWindow(WinRec* window, const char* peerClass, int visual, bool) {
    static Class figurePeers(figurePeerClass);
    const Ref type(xzjFindClass(peerClass));
    if (!window || !xzjIsAssignableFrom(type.get(), figurePeers.get())) return nullptr;
    QKV_SetVisual(window, visual);
    return xzjCreateObject(type.get(), xzjGetConstructor(type.get(), "()V"));
}

void QKV_SetJavaFrame(WinRec* window, xzjObject* frame, bool) {
    // Setting the frame that is already there must not rebuild its peer. For a native window the
    // current frame is null, so detaching it ends here as well.
    if (!window || !window->system || frame == QKV_getFigurePeer(window)) return;
    if (frame) layFramePeersOver = layPeersOver;  // not sooner: without it, pictures are saved without a copy
    // The new peer is made before the assignment drops the old one. A detached window goes on with
    // a peer in memory that has the size of its inner rectangle.
    window->system->peer = frame ? std::make_unique<FramePeer>(window, frame) : makeMemoryPeer(window->geometry.inner);
}

bool QKV_IsJavaFrame(WinRec* window) { return FramePeer::of(window); }
bool QKV_IsWindowShowing(WinRec* window) { return wm_IsWindowShowing(window); }

xzjObject* QKV_getFigurePeer(WinRec* window) {
    const FramePeer* peer = FramePeer::of(window);
    return peer ? peer->frame() : nullptr;
}

void QKV_SetVisual(WinRec* window, int visual) { wm_SetVisual(window, visual); }

void QKV_ToFront(WinRec* window) {
    // The test matters: `wm_ShowWindow` on a hidden window would show it instead of just raising
    // it.
    if (wm_IsWindowShowing(window)) wm_ShowWindow(window);
}

void QKV_SetDefaultButton(WinRec* window, xzjObject* peer) {
    static Method setDefaultButton(figurePeerClass, "setDefaultButton", "(Lcom/tavrin/qv/peer/Peer;)V");
    setDefaultButton(QKV_getFigurePeer(window), {peer});
}

void QKV_SetKeepsTab(WinRec* window, bool on) {
    static Method setKeepsTab(figurePeerClass, "setKeepsTab", "(Z)V");
    if (QKV_IsJavaFrame(window)) setKeepsTab(QKV_getFigurePeer(window), {on});
}

void QKV_VetoFigureClose(WinRec*) {}
void QKV_ForwardEventToCommandWindow(UI_EventRecord*) { ws_ShowCommandWindow(); }

void QKV_GetWindowRect(WinRec* window, zkrect* rect) { wm_GetWindowRect(window, rect); }
void QKV_GetWindowOuterRect(WinRec* window, zkrect* rect) { wm_GetWindowOuterRect(window, rect); }
const zkrect* QKV_GetContainerRect(WinRec*) { return ws_GetScreenRect(); }

// Two separate reasons to wait. A new report counts only while a rectangle differs from the one
// last told: if a frame grows from 560 to 600 wide, this is true until the told rectangle catches
// up or the report is cleared. A shown frame that is not mapped yet is waited for in either case.
bool QKV_getWaitForResize(WinRec* window) {
    FramePeer* peer = FramePeer::of(window);
    if (!peer) return false;
    const GeometryState& geometry = window->geometry;
    const bool isUntold = geometry.inner != geometry.toldInner || geometry.outer != geometry.toldOuter;
    return (peer->hasNewReport && isUntold) || (window->appearance.shown && !peer->isMapped());
}

void QKV_clearWaitForResize(WinRec* window) {
    // Ends only the wait for a report; a shown frame that is not mapped still makes
    // `QKV_getWaitForResize` true.
    if (FramePeer* peer = FramePeer::of(window)) peer->hasNewReport = false;
}

bool QKV_AreThereWindowsBeingPainted() {
    return std::ranges::any_of(openWindows(), [](const WinRec* window) { return window->updates.committing; });
}

void QKV_ReleaseKeys() {
    static StaticMethod release("com/tavrin/qv/util/WaitingKeys", "releaseActions", "()V");
    // Without a frame, Java is not called at all.
    if (FramePeer::exists()) release();
}

void QKV_CountEventPass() {
    static StaticMethod count("com/tavrin/qv/peer/PeerEvent", "countPass", "()V");
    if (FramePeer::exists()) count();
}

int qkv::Echo::fireEcho(bool) {
    static StaticMethod echo(figurePeerClass, "echo", "(I)V");
    if (!FramePeer::exists()) return 0;
    // The number goes up before it is sent, so the first mark is 1 and 0 stays free for "no
    // frame".
    echo({++lastEcho});
    return lastEcho;
}

// A mark that has come back also settles the earlier ones: after 5 has returned, 3 counts as
// returned. A lost display ends the wait for all of them.
bool qkv::Echo::hasEchoReturned(int id) { return id <= lastReturnedEcho || displayLost(); }
