/*
 * Shows a window through a Java frame. Changes to the window become calls on the frame, and the
 * frame answers with numbered messages, which a shared map leads back to the living peer. Showing
 * and placing the frame each take a new request number, and only a report with the latest number
 * updates the window. The picture lies in an int array that is handed to Java once for each size;
 * after that, present copies the changed pixels into it and asks for a repaint of just that area.
 */
#include "platform/java/frame_peer.h"

#include <unordered_map>

#include "platform/java/jni_access.h"
#include "platform/window/display_link.h"
#include "platform/window/drawing/pixel_canvas.h"
#include "platform/window/window_list.h"

namespace java {
namespace {

std::unordered_map<int64_t, FramePeer*>& frames() {
    // Never destroyed, so a peer that is deleted during exit can still remove itself.
    static auto& byNumber = *new std::unordered_map<int64_t, FramePeer*>;
    return byNumber;
}

void receiveGeometry(Message& message) {
    if (FramePeer* peer = FramePeer::withNumber(message.target)) peer->takeReport(message);
}
[[maybe_unused]] const bool installed = setReceiver(MessageKind::frameGeometry, receiveGeometry);

}  // namespace

FramePeer::FramePeer(WinRec* window, xzjObject* frame) : window_(window), frame_(Ref::share(frame)) {
    static Method getNumber(figurePeerClass, "getNumber", "()J");
    number_ = getNumber(frame).integer;
    // Registered before the first request below, so that the report on it finds this peer.
    frames()[number_] = this;
    FramePeer::setRect(window->geometry.inner, false);
    FramePeer::setBackground(window->drawing.background);
}

FramePeer::~FramePeer() {
    static Method dispose(figurePeerClass, "dispose", "()V");
    // Removed before the frame is disposed of, so messages that are still on their way find no
    // peer instead of a dying one.
    frames().erase(number_);
    dispose(frame());
}

FramePeer* FramePeer::of(WinRec* window) {
    // Gives null for a window without a system part and for one whose peer is of another class.
    return exists() && window && window->system ? dynamic_cast<FramePeer*>(window->system->peer.get()) : nullptr;
}

FramePeer* FramePeer::withNumber(int64_t number) {
    const auto found = frames().find(number);
    return found == frames().end() ? nullptr : found->second;
}

bool FramePeer::exists() { return !frames().empty(); }

void FramePeer::show(bool on) {
    static Method setVisible(figurePeerClass, "setVisible", "(ZI)V");
    // The frame counts as unmapped until it reports on the request made below, also when it was
    // visible before.
    mapped_ = false;
    // Runs before the frame appears, so that it does not open with an outdated picture.
    if (on) present(window_->system->buffer.bounds());  // what was drawn while it was hidden
    setVisible(frame(), {on, ++lastRequest_});
}

void FramePeer::raise() {
    static Method toFront(figurePeerClass, "toFront", "()V");
    toFront(frame());
}

void FramePeer::raiseClicked() {
    static Method method(figurePeerClass, "raiseClicked", "()V");
    method(frame());
}

void FramePeer::setRect(const zkrect& place, bool outer) {
    static Method setBounds(figurePeerClass, "setBounds", "(IIIIZI)V");
    setBounds(frame(),
              {place.left, place.top, place.right - place.left, place.bottom - place.top, outer, ++lastRequest_});
}

void FramePeer::setTitle(const char* title) {
    static Method method(figurePeerClass, "setTitle", "(Ljava/lang/String;)V");
    method(frame(), {title});
}

void FramePeer::setStyle(int style) {
    static Method setModal(figurePeerClass, "setModal", "(Z)V");
    setModal(frame(), {style == modalWindowStyle});
}

void FramePeer::setHeldOff(bool byWindow) {
    static Method method(figurePeerClass, "setHeldOff", "(Z)V");
    const bool off = byWindow || ModalDialogScope::anyIsInFront();
    // Java is called only when the combined state changes. A window that is already held off
    // causes no call when a modal dialog comes to the front as well.
    if (std::exchange(heldOff_, off) != off) method(frame(), {off});
}

void FramePeer::setResizable(bool on) {
    static Method method(figurePeerClass, "setResizable", "(Z)V");
    method(frame(), {on});
}

void FramePeer::setCursor(int pointer) {
    static Method setPointer(figurePeerClass, "setPointer", "(I)V");
    static Method setCustomPointer(figurePeerClass, "setCustomPointer", "([IIII)V");
    const CustomCursor& custom = window_->appearance.cursor;
    // A custom pointer without cells goes the ordinary way, by its number.
    if (pointer != POINTER_CUSTOM || custom.cells.empty()) return void(setPointer(frame(), {pointer}));
    constexpr uint32_t colors[] = {0, 0xff000000, 0xffffffff};
    std::vector<int> pixels;
    // A cell is an index into colors and must be 0, 1 or 2.
    for (const uint8_t cell : custom.cells) pixels.push_back(int(colors[cell]));
    setCustomPointer(
        frame(), {Ref(xzjCreateIntArray(int(pixels.size()), pixels.data())), custom.width, custom.hotX, custom.hotY});
}

void FramePeer::setBackground(uint32_t color) {
    static Method method(figurePeerClass, "setBackground", "(I)V");
    method(frame(), {int(color)});
}

// There is no lock: an expose that overlaps the copy is mended by the repaint that follows it.
void FramePeer::copyPixels(zkrect part) {
    static Method setPicture(figurePeerClass, "setPicture", "([III)V");
    const PixelTarget& buffer = window_->system->buffer;
    // A change of bounds needs a new array, since the length of a Java array is fixed. If making
    // it fails, pixels_ stays empty and the next call tries again.
    const bool isNew = !pixels_ || buffer.bounds() != pixelBounds_;
    if (isNew) {
        pixels_ = Ref(xzjCreateIntArray(buffer.width() * buffer.height(), nullptr));
        // The new array holds none of the picture yet, so the whole buffer is copied, whatever
        // part was asked for.
        part = pixelBounds_ = buffer.bounds();
    }
    // Clipped to the array's bounds, because the copy below writes through a bare pointer.
    part = intersection(part, pixelBounds_);
    if (!pixels_ || !hasArea(part)) return;

    JNIEnv* java = environment();
    const auto array = static_cast<jintArray>(raw(pixels_.get()));
    if (void* copy = java->GetPrimitiveArrayCritical(array, nullptr)) {
        // No JNI call may come between getting and releasing the array, so the changed area is
        // only noted here and repainted later.
        extend(unpainted_, copyChanges(buffer, part, static_cast<uint32_t*>(copy)));
        java->ReleasePrimitiveArrayCritical(array, copy, 0);
    }
    dropException();
    // Handed over after the copy, so Java never gets an array that is still blank.
    if (isNew) setPicture(frame(), {pixels_, buffer.width(), buffer.height()});
}

// Much is drawn again as it was, and Swing would repaint every component that lies over it.
void FramePeer::present(const zkrect& damage) {
    static Method repaint(figurePeerClass, "repaint", "(IIII)V");
    if (!canShowWindows() || displayLost()) return;
    copyPixels(damage);
    // Takes the noted area and empties it in one step. It stays empty if the pixels were drawn
    // again as they were, and then Java is not called.
    const zkrect changed = std::exchange(unpainted_, {});
    if (!hasArea(changed)) return;
    repaint(frame(), {changed.left, changed.top, changed.right - changed.left, changed.bottom - changed.top});
}

void FramePeer::getRects(zkrect* inner, zkrect* outer) {
    *inner = window_->geometry.inner;
    *outer = window_->geometry.outer;
}

// Also true where no window can be shown: no report would ever arrive there, and a caller that
// waits for one would wait forever.
bool FramePeer::isMapped() { return mapped_ || !canShowWindows() || displayLost(); }

// Only a frame that is on the screen reports: the number of a request, then the canvas and the whole frame.
void FramePeer::takeReport(const Message& message) {
    const std::vector<int>& numbers = message.numbers;
    // If showing was request 5 and placing was request 6, a report on 5 describes an outdated
    // place and is dropped.
    if (numbers.at(0) != lastRequest_) return;
    const auto rectAt = [&](size_t first) -> zkrect {
        const int x = numbers.at(first), y = numbers.at(first + 1);
        // Turns x, y, width, height into top, left, bottom, right: 10, 20, 100, 50 give 20, 10,
        // 70, 110.
        return {y, x, y + numbers.at(first + 3), x + numbers.at(first + 2)};
    };
    // Set before windowMoved, so that whatever it triggers already finds the frame mapped.
    mapped_ = hasNewReport = true;
    windowMoved(window_, rectAt(1), rectAt(5));
}

}  // namespace java
