// Clicks, motion and the wheel. CurrentPoint, CurrentObject and SelectionType are stored right before the callback of a
// click runs, because that may have waited in the queue behind another callback.
#include <memory>

#include "bridges/dictionary_bridge.h"
#include "figure/drawing/drawing.h"
#include "figure/figure_events.h"
#include "figure/input/input.h"
#include "figure/properties/position.h"
#include "figure/window/native_record.h"
#include "include/internal/menu_services.h"
#include "include/internal/root_services.h"
#include "include/internal/text_editing.h"
#include "include/property_access.h"
#include "object_model/listeners/callbacks.h"
#include "platform/java/frames.h"

using qv::ObjectRef;

namespace {

// Turns mouse events in a figure's window into listener events, queued callbacks, pointer updates
// and context menus. The button and motion handlers notify listeners at once, then queue a
// callback with a copy of what it needs; a prepare function stores that in the figure only when
// the callback's turn comes. A press also queues the ButtonDownFcn of the object that was hit. Hit
// tests, listeners and callbacks may delete the figure, so most handlers hold it in an ObjectRef
// and test it again after such calls.
Point inWindow(WinRec* window, Point screenPoint) {
    ws_GlobalToLocal(window, &screenPoint);
    return screenPoint;
}
Point pointOf(WinRec* window, UI_EventRecord* event) { return inWindow(window, wm_get_event_point(window, event)); }

dqArray_tag* noEventData() { return dqCreateDoubleMatrix(0, 0, 0); }

// A click on its way through the callback queue.
struct Click : ClickRecord {
    // Point and selection type come from the release if there is one, otherwise from the press.
    // The events are copied because the click can outlive the handler that received them.
    Click(WinRec* window, UI_EventRecord* pressed, UI_EventRecord* released)
        : ClickRecord{wm_get_event_point(window, released ? released : pressed),
                      wm_get_event_select_type(window, released ? released : pressed), nullptr, nullptr},
          pressCopy(wm_copy_event(window, pressed)),
          releaseCopy(wm_copy_event(window, released)) {
        // The base record only borrows the events; the unique pointers below own them, so these
        // pointers are valid as long as the Click.
        press = pressCopy.get();
        release = releaseCopy.get();
    }
    std::unique_ptr<UI_EventRecord> pressCopy, releaseCopy;
    // Shared, because figureButtonDown reads it after the queue has taken the click and perhaps
    // freed it.
    std::shared_ptr<bool> isStored = std::make_shared<bool>(false);  // in the figure's state
};

void endClick(GObject_tag* object) {
    WinRec* window = gf_window(object ? get_parent_figure(object) : nullptr);
    sf_SavedPressEvent(window, nullptr);
    sf_SavedReleaseEvent(window, nullptr);
}
void freeClick(GObject_tag* object, void* click) {
    // Frees the click at the end of the scope, after endClick has removed the window's pointers to
    // its events. The cast passes through ClickRecord because the queue was given the address of
    // that base.
    const std::unique_ptr<Click> freed(static_cast<Click*>(static_cast<ClickRecord*>(click)));
    endClick(object);
}
void queueClick(GObject_tag* object, const CallbackPtr& callback, const char* name,
                void (*prepare)(GObject_tag*, void*), std::unique_ptr<Click> click) {
    // From here the queue owns the click and gives it back through freeClick.
    goQueueCallback(object, callback.get(), name, prepare, static_cast<ClickRecord*>(click.release()), freeClick,
                    noEventData(), qv::CausedBy::press);
}

void takeCurrentObject(const ObjectRef& figure, Point point) {
    // The hit test may delete the figure, hence the check that follows. A miss still sets
    // CurrentObject, to null, but leaves CurrentAxes as it was.
    const ObjectRef hit(hitTestObject(point, figure.get()));
    if (!figure) return;
    set_figure_CurrentObject(figure.get(), hit.get());
    if (!hit) return;
    GObject_tag* axes = hit.get()->classId == AXES_object ? hit.get() : get_parent_axes(hit.get());
    if (axes) set_figure_CurrentAxesNotify(figure.get(), axes);
}

void takePress(GObject_tag* pressed, const ClickRecord& click) {
    const ObjectRef figure(pressed);
    // Made current first: showing a figure that is not current processes events, which would overtake this one.
    setRootCurrentFigureHandle(get_root_object(), pressed);
    // The reference is tested again after each step that can run other code; the bare pointer
    // would not show that the figure is gone.
    if (!figure) return;
    if (wm_IsWindowShowing(gf_window(pressed)) && !isFORGEFigure(pressed))
        raisePressedWindow(gf_window(pressed));
    else if (makeFigureCurrentAndShow(get_root_object(), pressed))
        return;

    set_figure_SelectionType(pressed, click.selectionType);
    // The click keeps its screen point until now, so the result fits where the window is when the
    // callback runs. With h = 500 and the window's inside starting at 300, h becomes 200; had the
    // window moved to 350 in the meantime, it would become 150.
    const Point point = inWindow(gf_window(pressed), click.point);
    figureSetCurrentPointFromPixel(pressed, point);
    if (figure) takeCurrentObject(figure, point);
    if (!figure) return;
    // The window borrows both events from the click, so endClick has to clear them before the
    // click is freed.
    sf_SavedPressEvent(gf_window(pressed), click.press);
    sf_SavedReleaseEvent(gf_window(pressed), click.release);
}
void prepareButtonDownCallback(GObject_tag* figure, void* argument) {
    const auto& click = *static_cast<Click*>(static_cast<ClickRecord*>(argument));
    *click.isStored = true;
    // The flag is set before this call, so it is true even if takePress returns early.
    takePress(figure, click);
}

void setCurrentPointFromEventPoint(GObject_tag* figure, void* screenPoint) {
    figureSetCurrentPointFromPixel(figure, inWindow(gf_window(figure), *static_cast<Point*>(screenPoint)));
}

// The figure becomes the root's current one before its CurrentPoint is set, and that step is
// skipped if the change deleted it.
void prepareScrollCallback(GObject_tag* scrolled, void* screenPoint) {
    const ObjectRef figure(scrolled);
    setRootCurrentFigureHandle(get_root_object(), scrolled);
    if (figure) setCurrentPointFromEventPoint(scrolled, screenPoint);
}

// The event's point is counted as CurrentPoint is: in pixels from the lower left corner.
Point figurePoint(GObject_tag* figure, Point windowPoint) {
    // The conversion takes rectangles, so the point becomes one pixel: v = 20 and h = 10 give {20,
    // 10, 21, 11}.
    const zkrect pixel = {windowPoint.v, windowPoint.h, windowPoint.v + 1, windowPoint.h + 1};
    UnitPos place({}, UNITS_PIXELS);
    setUnitPosPixelRect(gf_window(figure), &place, gf_PixelPosition(figure), &pixel);
    // Limited to 16 bits rather than wrapped: 40000 becomes 32767.
    return {qv::saturate<int16_t>(place.rect.y), qv::saturate<int16_t>(place.rect.x)};
}

// Does nothing without listeners, which saves the hit test.
void fireWindowButtonEvent(const ObjectRef& figure, Point point, FigureInputEvent kind, QBEventInfo* info) {
    if (figureDataOf(figure.get()).listenerCounts[kind] == 0) return;
    const ObjectRef hit(hitTestObject(point, figure.get()));
    if (figure) sendWindowButtonEvent(figure.interface(), info, figurePoint(figure.get(), point), hit.interface());
}

// Returns the object under a press. The figure's CurrentObject may still be that of an earlier click, when this one
// waits in the queue.
GObject_tag* pressedObject(GObject_tag* figure, Point point, bool isStored) {
    // If the queue ran the callback at once, takePress has already done the hit test and its
    // result is reused.
    return isStored ? get_figure_CurrentObjectPtr(figure) : hitTestObject(point, figure);
}

void showContextMenuIfAsked(const ObjectRef& figure, WinRec* window, UI_EventRecord* event) {
    // A callback may have deleted the figure or given it another window since the event arrived;
    // the event belongs to the old window.
    if (figure && gf_window(figure.get()) == window && wm_IsPopupTriggerEvent(window, event) &&
        figureDataOf(figure.get()).selectionType == SELECT_ALT)
        showContextMenuForCurrentObject(window, event);
}

}  // namespace

void figureButtonDown(WinRec* window, UI_EventRecord* event) {
    const ObjectRef figure(win_to_figure(window));
    // While inputWaits is above 0 the press is dropped entirely: no listener, no callback, and no
    // saved down event.
    if (!figure || figureDataOf(figure.get()).inputWaits > 0) return;
    qv::stopEditingText(figure.get());
    if (!figure) return;
    // Kept for figureButtonUp, which passes it on as the press that belongs to the release.
    sf_SavedDownEvent(window, event);
    const Point point = pointOf(window, event);
    fireWindowButtonEvent(figure, point, WINDOW_BUTTON_DOWN_EVENT, getWindowButtonDownEventInfo());
    if (!figure) return;

    auto click = std::make_unique<Click>(window, event, nullptr);
    // Taken before the click is moved away; afterwards the click may no longer exist.
    const std::shared_ptr<const bool> isStored = click->isStored;
    queueClick(figure.get(), figureDataOf(figure.get()).windowButtonDownFcn, "WindowButtonDownFcn",
               prepareButtonDownCallback, std::move(click));
    if (!figure) return;

    const ObjectRef pressed(pressedObject(figure.get(), point, *isStored));
    if (!figure) return;
    // Stored as a handle, with -1 for a press that hit nothing.
    figureDataOf(figure.get()).buttonDownObject = pressed ? pressed.get()->handle : -1;
    // Queued after WindowButtonDownFcn, whose prepare function stores the click's point, type and
    // object in the figure.
    if (pressed) queueButtonDownFcn(pressed.get(), event);
    showContextMenuIfAsked(figure, window, event);
}

void figureButtonUp(WinRec* window, UI_EventRecord* event) {
    const ObjectRef figure(win_to_figure(window));
    if (!figure) return;
    fireWindowButtonEvent(figure, pointOf(window, event), WINDOW_BUTTON_UP_EVENT, getWindowButtonUpEventInfo());
    if (!figure) return;
    // The saved down event serves as the press, while point and selection type are those of the
    // release.
    queueClick(figure.get(), figureDataOf(figure.get()).windowButtonUpFcn, "WindowButtonUpFcn", prepareButtonUpCallback,
               std::make_unique<Click>(window, win_get_SavedDownEvent(window), event));
    showContextMenuIfAsked(figure, window, event);
}

void figureButtonMotion(WinRec* window, UI_EventRecord* event) {
    const ObjectRef figure(win_to_figure(window));
    if (!figure) return;
    const Point point = pointOf(window, event);
    // Done for every motion, whether or not anything listens or a callback is set.
    figureUpdatePointer(figure.get(), &point);
    fireWindowButtonEvent(figure, point, WINDOW_BUTTON_MOTION_EVENT, getWindowButtonMotionEventInfo());
    if (!figure) return;
    QCallback* callback = figureDataOf(figure.get()).windowButtonMotionFcn.get();
    // Checked first, so that a motion without a callback allocates neither the point nor the event
    // data. The point stays in screen coordinates until the prepare function converts it.
    if (IsQCallbackExecutable(callback))
        goQueueCallback(figure.get(), callback, "WindowButtonMotionFcn", setCurrentPointFromEventPoint,
                        qv::newValue(wm_get_event_point(window, event)), nullptr, noEventData());
}

void figureScrollWheel(WinRec* window, UI_EventRecord* event) {
    GObject_tag* figure = win_to_figure(window);
    if (!goIsLiveObject(figure)) return;
    QCallback* callback = figureDataOf(figure).windowScrollWheelFcn.get();
    // The event data is built only once there is a callback to receive it.
    if (!IsQCallbackExecutable(callback)) return;
    const char* const fields[] = {"VerticalScrollCount", "VerticalScrollAmount"};
    dqArray_tag* eventData = dqMakeStruct(1, 1, 2, fields);
    dqPutInField(eventData, 0, fields[0], int_to_Matrix(QKV_get_event_scrollcount(window, event)));
    dqPutInField(eventData, 0, fields[1], int_to_Matrix(QKV_get_event_scrollamount(window, event)));
    goQueueCallback(figure, callback, "WindowScrollWheelFcn", prepareScrollCallback,
                    qv::newValue(wm_get_event_point(window, event)), nullptr, eventData);
}

void queueButtonDownFcn(GObject_tag* object, UI_EventRecord* event) {
    WinRec* window = gf_window(get_parent_figure(object));
    auto click = std::make_unique<Click>(window, event, nullptr);
    goQueueCallback(
        object, object->buttonDownFcn, "ButtonDownFcn",
        [](GObject_tag* pressed, void* argument) {
            // Stores the press alone; CurrentPoint, CurrentObject and SelectionType are left as
            // they are.
            sf_SavedPressEvent(gf_window(get_parent_figure(pressed)), static_cast<ClickRecord*>(argument)->press);
        },
        static_cast<ClickRecord*>(click.release()), freeClick, noEventData(), qv::CausedBy::press);
}

void pressInFigure(GObject_tag* figure, UI_EventRecord* event) {
    const ObjectRef ref(figure);
    // Nothing is queued here: the temporary Click ends with this statement, so endClick must
    // follow directly to clear the window's pointers to its events. If the figure was deleted, the
    // reference passes null.
    takePress(figure, Click(gf_window(figure), event, nullptr));
    endClick(ref.get());
}

void showContextMenuForCurrentObject(WinRec* window, UI_EventRecord* event) {
    GObject_tag* figure = win_to_figure(window);
    GObject_tag* object = get_figure_CurrentObjectPtr(figure);
    if (!object || object->uiContextMenu <= 0) return;
    auto* found = static_cast<GObject_tag*>(handle2pointer(object->uiContextMenu));
    // The handle may now lead to nothing, to an object of another class or to a menu of another
    // figure. It is reset to -1, so later clicks stop at the test above.
    if (!found || found->classId != UICONTEXTMENU_object || get_parent_figure(found) != figure) {
        object->uiContextMenu = -1;
        return;
    }
    const ObjectRef menu(found);
    auto* callback = static_cast<QCallback*>(goGetPointer(found, "Callback"));
    auto click = std::make_unique<Click>(window, event, nullptr);
    // Copied now, because the click is given away in the next call and may be freed before the
    // menu is shown.
    const Point point = click->point;
    // The callback runs before the menu appears, so it can still change the menu, or delete it, in
    // which case nothing is shown.
    goCallInternalCallback(found, callback, "Callback", prepareButtonUpCallback,
                           static_cast<ClickRecord*>(click.release()), freeClick, noEventData());
    if (!menu) return;
    goReleasePointer(found, "Callback", callback);
    uicontextmenuShowAt(found, point.h, point.v);
}

Point get_figure_CurrentPointPixels(GObject_tag* figure) {
    const zkrect* inside = figurePixelPosition(figure, true);
    if (!inside) return {};
    zkrect pixel;
    // Converts the stored CurrentPoint from its own units; the top left corner of the resulting
    // rectangle is the point, limited to 16 bits. A figure without a pixel position gives a zero
    // point instead.
    getUnitPosPixelRect(gf_window(figure), &figureDataOf(figure).currentPoint, inside, &pixel);
    return {qv::saturate<int16_t>(pixel.top), qv::saturate<int16_t>(pixel.left)};
}

void figureUpdateCurrentObjectFromPoint(GObject_tag* figure) {
    const ObjectRef ref(figure);
    const Point point = get_figure_CurrentPointPixels(figure);
    if (!ref) return;
    // Like a real click, a point over nothing sets CurrentObject to null; CurrentAxes is not
    // touched here.
    const ObjectRef hit(hitTestObject(point, figure));
    set_figure_CurrentObject(ref.get(), hit.get());
}

void set_figure_SelectionType(GObject_tag* figure, int type) { figureDataOf(figure).selectionType = type; }
