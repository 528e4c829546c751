// The command behind feature('qvsend', ...): runs a callback, or sends a window event, as if a user had caused it.
#include <algorithm>
#include <functional>

#include "axes/object_transforms.h"
#include "bridges/dictionary_bridge.h"
#include "commands/synthetic/event_data.h"
#include "figure/figure_data.h"
#include "figure/input/input.h"
#include "figure/properties/position.h"
#include "object_model/gateways/gateways.h"
#include "object_model/redraw.h"
#include "object_model/startup/library_startup.h"
#include "platform/java/calls.h"
#include "platform/java/frames.h"
#include "platform/window/events/queue.h"
#include "plot_objects/common/pixel_points.h"
#include "ui/controls/uicontrol.h"
#include "ui/display_managers/java_peers.h"

namespace qv::synthetic {
namespace {

// Decides which form of the command accepts a name. With event data, an entry whose kind is none
// is refused; without event data, one that is not a property is refused.
struct CallbackCode {
    const char* name;
    EventKind kind = EventKind::none;
    bool isProperty = true;  // the others exist only as targets of events
};
constexpr CallbackCode callbackCodes[] = {
    {"ButtonDownFcn"},
    {"Callback"},
    {"ClickedCallback"},
    {"CloseRequestFcn"},
    {"CreateFcn"},
    {"DeleteFcn"},
    {"HelpFcn"},
    {"KeyPressFcn"},
    {"KeyReleaseFcn"},
    {"OffCallback"},
    {"OnCallback"},
    {"ResizeFcn"},
    {"WindowButtonDownFcn", EventKind::buttonDown},
    {"WindowButtonMotionFcn", EventKind::buttonMotion},
    {"WindowButtonUpFcn", EventKind::buttonUp},
    {"WindowScrollWheelFcn", EventKind::scrollWheel},
    {"WindowKeyPressFcn", EventKind::keyDown},
    {"WindowKeyReleaseFcn", EventKind::keyUp},
    {"UicontrolButtonDownFcn", EventKind::none, false},
    {"UicontrolButtonMotionFcn", EventKind::none, false},
    {"UicontrolButtonUpFcn", EventKind::none, false},
    {"UicontrolKeyPressFcn", EventKind::keyDown, false},
    {"UicontrolKeyReleaseFcn", EventKind::keyUp, false},
};

// Does not return, which qvsendCallbackCode relies on when it uses `code` after a failed search.
[[noreturn]] void refuseName(const char* lead, const GObject_tag* object, const std::string& name) {
    dqErrorMsgIdAndTxt("ZEVRA:qv:propswch:FindObjFailed", "%s %s property: '%s'.", lead,
                       utGetClassName(object->classId), name.c_str());
}

// Finds the table entry for a name and checks that the object can have such a callback. The
// reference points into the constant table, so it stays valid after the call. A name of 63
// characters is still looked up, while one of 64 is refused at once.
const CallbackCode& qvsendCallbackCode(GObject_tag* object, const std::string& name) {
    constexpr size_t longestName = 63;
    if (name.size() > longestName) refuseName("Invalid", object, name);
    const auto* code = std::ranges::find_if(
        callbackCodes, [&](const CallbackCode& each) { return utStrmatchi(each.name, name.c_str()); });
    if (code == std::end(callbackCodes)) refuseName("Unrecognized", object, name);
    QBClass* objectClass = qbdFindQVClass(utGetClassName(object->classId));
    // A known name is not enough, since the object's class must have the property: CloseRequestFcn
    // is refused for a class without it. Entries that are only targets of events have no property
    // to look for.
    if (code->isProperty && !(objectClass && objectClass->getProperty(code->name))) refuseName("Invalid", object, name);
    return *code;
}

// Gives the window pixel of the object's first data point, or nothing if it has no usable one. The
// steps can run code that deletes the object, so the reference is tested again between them.
std::optional<Point> firstPixelOf(const ObjectRef& object) {
    const int id = object.get()->classId;
    const bool hasPoints = id != LIGHT_object && id != GROUP_object && id != TRANSFORM_object;
    if (!hasPoints || !get_parent_axes(object.get()) || !GO_OkToRender(object.get(), CHECK_SILENTLY) || !object)
        return {};
    // Has to live as long as the points are being transformed, so it is a named object and not a
    // temporary.
    const axes::TransformsAbove transforms(object.get());
    const TransformedPtr data(object ? GO_GetTransformedData(object.get(), 0, nullptr) : nullptr);
    std::optional<Point> pixel;
    // A line can have data and still no points to draw; then there is no first point.
    if (data && data->first && object && (id != LINE_object || object.get()->primitiveCount > 0)) {
        const Real_point3& first = *static_cast<const Real_point3*>(data->first);
        // Both limits are exclusive, so 32767 and -32768 count as off the window. A NaN fails both
        // comparisons and is left out as well, so the conversion below sees only values that fit.
        const auto isShown = [](double value) { return value > INT16_MIN && value < INT16_MAX; };
        if (isShown(first.x) && isShown(first.y))
            pixel = Point{.v = saturate<int16_t>(first.y), .h = saturate<int16_t>(first.x)};
    }
    return pixel;
}

// Makes the object the figure's current one. Returns true when CurrentPoint was moved onto it.
bool pointAt(const ObjectRef& object) {
    const ObjectRef figure(get_parent_figure(object.get()));
    if (!figure) return false;
    // A figure is not placed under the pointer like its contents. Its current object is found from
    // the CurrentPoint it already has, and the point stays.
    if (figure.get() == object.get()) {
        figureUpdateCurrentObjectFromPoint(figure.get());
        return false;
    }
    set_figure_CurrentObject(figure.get(), object.get());
    // Setting the current object may have deleted the object or the figure, so both are tested
    // again before use.
    const std::optional<Point> pixel = object ? firstPixelOf(object) : std::nullopt;
    if (pixel && figure) figureSetCurrentPointFromPixel(figure.get(), *pixel);
    return pixel && figure;
}

// While a figure's CloseRequestFcn runs, the window takes no second request, and an error is saved for the caller.
class CloseRequestRunning {
public:
    CloseRequestRunning(const ObjectRef& figure, QCallback* callback) : figure_(figure), callback_(callback) {
        mark(true);
    }
    ~CloseRequestRunning() { mark(false); }
    // A copy would switch the marks off a second time, and too early.
    CloseRequestRunning(const CloseRequestRunning&) = delete;

private:
    void mark(bool running) {
        callback_->setSaveException(running);
        // Looked up both times, as the callback usually closes the window that was there at the
        // start. Without a window there is nothing to enable.
        if (WinRec* window = gf_window(figure_.get())) wm_SetFigureCloseRequestEnabled(window, !running);
    }
    // Refers to the caller's reference, which must outlive this object; so does the callback.
    // runCallback ensures this by creating this object after both.
    const ObjectRef& figure_;
    QCallback* callback_;
};

// `name` must be a callback property of the object, which qvsendCallbackCode has checked. A
// deleted object gives false.
bool runCallback(const ObjectRef& object, const char* name) {
    if (!object) return false;
    void* stored = goGetPointer(object.get(), name);
    // Takes a reference of its own before the stored value is released, so that the callback stays
    // alive even if its code changes the property or deletes the object.
    const CallbackPtr callback(GetQCallbackReference(static_cast<QCallback*>(stored)));
    goReleasePointer(object.get(), name, stored);
    // Filled only for the CloseRequestFcn of a figure. Being declared after `callback`, it is
    // destroyed first and can still switch off the saving of errors.
    std::optional<CloseRequestRunning> closing;
    if (callback && object.get()->classId == FIGURE_object && utStrmatchi(name, "CloseRequestFcn"))
        closing.emplace(object, callback.get());
    const bool ran = goCallInternalCallback(object.get(), callback.get(), name, nullptr, nullptr, nullptr,
                                            dqCreateDoubleMatrix(0, 0, 0));
    // The error was held back while the callback ran and continues to the caller from here.
    // Leaving the function then lets the window take close requests again.
    if (closing && callback->wasExceptionCaughtAndSaved()) std::rethrow_exception(callback->takeSavedException());
    return ran;
}

// Sends the event through the Java peer and returns a test of the event object that comes back.
// The test holds a reference to that object, so it can be asked long after this function has
// returned.
std::function<bool()> postToPeer(const UI_EventRecord& event, GObject_tag* object) {
    const java::Ref sent(QKV_SimulateWindowEvent(event.getWinRec(), lookupContainerJavaPeer(object), &event));
    // "()Z" is the signature of a method without arguments that returns a boolean.
    xzjMethod* isFinished = xzjGetMethod(java::Ref(xzjGetObjectClass(sent.get())).get(), "isFinished", "()Z");
    if (!isFinished)
        refuse("ZEVRA:Plexiview:qvsend:NotQVSendPollable",
               "Cannot find isFinished method on java event. Does this event implement QVSendPOllable?");
    return [sent, isFinished] { return xzjCallBooleanMethod(sent.get(), isFinished); };
}

// A key for a control, whichever object has the keyboard.
void postToControl(const UI_EventRecord& event, const ObjectRef& control) {
    // Only key events arrive here, as the Uicontrol entries of the table have no other kind that
    // sendEvent lets through. Whatever is not a key press is thus a release.
    const auto kind = event.getType() == UIEV_KEY_DOWN ? ComponentEvent::keyPress : ComponentEvent::keyRelease;
    // Runs later from the queue, so it holds copies of the event and of the reference instead of
    // referring to the arguments. The control may be deleted by then and is tested first.
    const auto fire = [control, kind, key = event]() mutable {
        if (control) fireUicontrolCallback(control.get(), kind, &key);
    };
    queueCall(fire, nullptr);
}

// Returns a function that reports whether the event has been handled.
std::function<bool()> post(const UI_EventRecord& event, const CallbackCode& code, GObject_tag* object) {
    if (QKV_IsJavaFrame(event.getWinRec())) return postToPeer(event, object);
    // Shared by the queued call and the test that is returned. After a timeout the caller is gone
    // while the call may still wait in the queue, and the flag must exist for it.
    const auto finished = std::make_shared<bool>(false);
    if (object->classId == UICONTROL_object && !code.isProperty)
        postToControl(event, ObjectRef(object));
    else
        ws_InjectEvent(event);
    // Must follow the posting of the event, since the flag is meant to report that the event's
    // turn has passed.
    queueCall([finished] { *finished = true; }, nullptr);
    return [finished] { return *finished; };
}

void sendEvent(const ObjectRef& object, const CallbackCode& code, const std::string& name, const dqArray_tag* data) {
    const auto refuseDeleted = [&] {
        if (!object)
            refuse("ZEVRA:Plexiview:qvsend:FigureBeingDestroyed", "Figure destroyed while waiting for event reply");
    };
    if (!object.get()->visible)
        refuse("ZEVRA:Plexiview:qvsend:componentShouldBeVisible",
               "Component must be visible before sending Window events to it");
    if (code.kind == EventKind::none)
        refuse("ZEVRA:Plexiview:qvsend:unsupportedCallback", "Event data not supported for callbacks of type " + name);
    const UI_EventRecord event = eventFromData(code.kind, data, object);
    // Reading the data can run user code. A deleted object also leaves the event without a window,
    // so without this test first the error would speak of an invisible component.
    refuseDeleted();
    if (!event.getWinRec())
        refuse("ZEVRA:Plexiview:qvsend:componentShouldBeVisible",
               "Component must be visible before sending Window events to it");

    const std::function<bool()> isFinished = post(event, code, object.get());
    // Gives the event a chance to be handled at once, in which case the loop below does not pause
    // at all.
    inEvalCmd("drawnow", 0);
    constexpr int mostPauses = 100;
    // 100 pauses of 0.1 s make the 10 s of the message, and the test is made once more after the
    // last of them. It comes before the check for deletion, so an event whose handling deletes the
    // object counts as a success.
    for (int pauses = 0; !isFinished(); ++pauses) {
        refuseDeleted();
        if (pauses == mostPauses)
            refuse("ZEVRA:Plexiview:qvsend:PollingFailure", "Timeout waiting for event reply (10s)");
        inEvalCmd("pause(0.1)", 0);
    }
    if (code.kind == EventKind::keyDown || code.kind == EventKind::keyUp) inEvalCmd("drawnow", 0);
}

// With two inputs the callback is run directly; with three, a window event is sent and its
// handling awaited. The second output tells whether CurrentPoint was moved, which only the first
// form can do.
void qvsend(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    checkArgumentCounts({.maxOutputs = 2, .minInputs = 2, .maxInputs = 3}, nlhs, nrhs);
    const ObjectRef object(Matrix_to_GObject(prhs[0]));
    if (!object || !dqIs(prhs[1], dqCHAR))
        refuse("ZEVRA:Plexiview:qvsend:incorrect_usage", "Usage: qvsend(handle,callbackname)");
    const std::string name = textOf(prhs[1]);
    const CallbackCode& code = qvsendCallbackCode(object.get(), name);
    // `handled` stays true when an event is sent, because sendEvent reports its failures as
    // errors.
    bool handled = true, moved = false;
    if (nrhs == 3) {
        sendEvent(object, code, name, prhs[2]);
    } else {
        if (!code.isProperty) refuseName("Invalid", object.get(), name);
        // Done before the callback, so that its code finds the object as the current one. An
        // invisible object leaves the figure as it is.
        moved = object.get()->visible && pointAt(object);
        // Uses the spelling of the table, not that of the script.
        handled = runCallback(object, code.name);
    }
    plhs[0] = dqCreateLogicalScalar(handled);
    if (nlhs > 1) plhs[1] = dqCreateLogicalScalar(moved);
}
const SwitchBehaviour sender("qvsend", nullptr, qvsend);

// Does the same as qvsend with the name CloseRequestFcn, including its checks: an object whose
// class has no such property is refused there.
void closeRequestBuiltin(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    checkArgumentCounts({.minInputs = 1, .maxInputs = 1}, nlhs, nrhs);
    dqArray_tag* inputs[] = {prhs[0], dqMakeText("CloseRequestFcn")};
    qvsend(nlhs, plhs, 2, inputs);
}
const GatewaySlot slot("sendcloserequest", closeRequestBuiltin);

}  // namespace
}  // namespace qv::synthetic
