// The kinds of events that figures send, and the data that listeners can read from them.
#include "figure/figure_events.h"

#include "bridges/dictionary_bridge.h"
#include "bridges/dictionary_event_kinds.h"
#include "figure/figure_data.h"

using qv::EventDataClass, qv::EventField, qv::EventKind, qv::LibraryEvent;

namespace {

// Figures count the listeners of their input events: without any, no event needs to be made.
template <FigureInputEvent Which>
class CountedEventInfo final : public EventKind {
public:
    using EventKind::EventKind;
    // Each addition must be matched by one removal, or the count no longer tells whether anyone
    // listens.
    void notifyAdd(QBInterface* source) override { change(source, 1); }
    void notifyRemove(QBInterface* source) override { change(source, -1); }

private:
    static void change(QBInterface* source, int by) {
        // Sources that are not figures, or whose record has already been freed, are passed over,
        // so listeners may still be removed while a figure is being destroyed.
        if (FigureData* data = figureData(static_cast<GObject_tag*>(source->getObject())))
            data->listenerCounts[Which] += by;
    }
};

// The point is copied as a pair with the vertical coordinate first, because the CurrentPoint
// property hands out the address of the array. The object is a plain pointer that does not keep it
// alive; sendWindowButtonEvent sees to that.
struct WindowButtonEvent final : LibraryEvent {
    WindowButtonEvent(QBInterface* source, QBEventInfo* info, Point point, QBInterface* object)
        : LibraryEvent(source, info), currentPoint{point.v, point.h}, currentObject(object) {}
    int16_t currentPoint[2];  // vertical, horizontal
    QBInterface* currentObject;
};

struct SerializeEvent final : LibraryEvent {
    SerializeEvent(QBInterface* source, bool before)
        : LibraryEvent(source, getSerializeEventInfo()), preserialize(before) {}
    // The property of type "on/off" receives the address of this byte, so its width has to suit
    // what that type reads.
    uint8_t preserialize;
};

QBClass* plainData(const char* name) { return new EventDataClass(name); }
// The two getters differ: CurrentPoint returns the address of the stored pair, while CurrentObject
// returns the stored pointer itself, not its address.
QBClass* buttonData(const char* name) {
    QBClass* made = plainData(name);
    made->addProperty(
        new EventField<WindowButtonEvent>("CurrentPoint", PointDataType::getType(),
                                          [](WindowButtonEvent& event) -> void* { return event.currentPoint; }));
    made->addProperty(
        new EventField<WindowButtonEvent>("CurrentObject", QBInterfaceType::getType(),
                                          [](WindowButtonEvent& event) -> void* { return event.currentObject; }));
    return made;
}
QBClass* serializeData(const char* name) {
    QBClass* made = plainData(name);
    made->addProperty(
        new EventField<SerializeEvent>("Preserialize", QBTypeRepository::getType("on/off"),
                                       [](SerializeEvent& event) -> void* { return &event.preserialize; }));
    return made;
}

}  // namespace

// Like the other getters here, makes its info on the first call and returns that same object from
// then on. Registering, counting and sending thus all refer to one info, which is never deleted.
QBEventInfo* getWindowKeyPressEventInfo() {
    static auto* const info = new CountedEventInfo<WINDOW_KEY_PRESS_EVENT>(
        "WindowKeyPressEvent", "Window KeyPress Event", plainData("WindowKeyPressEventData"));
    return info;
}
QBEventInfo* getWindowKeyReleaseEventInfo() {
    static auto* const info = new CountedEventInfo<WINDOW_KEY_RELEASE_EVENT>(
        "WindowKeyReleaseEvent", "Window KeyRelease Event", plainData("WindowKeyReleaseEventData"));
    return info;
}
// The three button events have the same two properties, but each makes a data class under its own
// name.
QBEventInfo* getWindowButtonDownEventInfo() {
    static auto* const info = new CountedEventInfo<WINDOW_BUTTON_DOWN_EVENT>(
        "WindowButtonDownEvent", "Window ButtonDown Event", buttonData("WindowButtonDownEventData"));
    return info;
}
QBEventInfo* getWindowButtonUpEventInfo() {
    static auto* const info = new CountedEventInfo<WINDOW_BUTTON_UP_EVENT>(
        "WindowButtonUpEvent", "Window ButtonUp Event", buttonData("WindowButtonUpEventData"));
    return info;
}
QBEventInfo* getWindowButtonMotionEventInfo() {
    static auto* const info = new CountedEventInfo<WINDOW_BUTTON_MOTION_EVENT>(
        "WindowButtonMotionEvent", "Window ButtonMotion Event", buttonData("WindowButtonMotionEventData"));
    return info;
}
QBEventInfo* getResizeEventInfo() {
    static auto* const info = new EventKind("ResizeEvent", "Resize Event", plainData("ResizeEventData"));
    return info;
}
// Not among the events that addFigureEvents registers.
QBEventInfo* getResizeEventInternalInfo() {
    static auto* const info =
        new EventKind("ResizeEventInternal", "Resize Event Internal", plainData("ResizeEventInternalData"));
    return info;
}
// The constructor of SerializeEvent fetches its info from here, so its senders do not pass one.
QBEventInfo* getSerializeEventInfo() {
    static auto* const info = new EventKind("SerializeEvent", "Serialize Event", serializeData("SerializeEventData"));
    return info;
}
// Sent by figureUpdateListener to figures whose request is pending at a commit.
QBEventInfo* getFigureUpdateEventInfo() {
    static auto* const info =
        new EventKind("FigureUpdateEvent", "Figure Update Event", plainData("FigureUpdateEventData"));
    return info;
}

// Returns the info it was given, so that registering can be part of initialising a static.
static QBEventInfo* joinClassOf(QBInterface* figure, QBEventInfo* info) {
    figure->getDatabaseClass()->addEvent(info);
    return info;
}
// Joins the class of the figure passed in the first call; later calls ignore their argument. The
// event has no data class of its own. The same holds for the event after the change.
QBEventInfo* getWindowPreChangeEventInfo(QBInterface* figure) {
    static QBEventInfo* const info =
        joinClassOf(figure, new EventKind("WindowPreChangeEvent", "Window PreChange Event", nullptr));
    return info;
}
QBEventInfo* getWindowPostChangeEventInfo(QBInterface* figure) {
    static QBEventInfo* const info =
        joinClassOf(figure, new EventKind("WindowPostChangeEvent", "Window PostChange Event", nullptr));
    return info;
}

// The events before and after a window change are left out, since their getters register them on
// first use.
void addFigureEvents(QBClass* figures) {
    for (QBEventInfo* event :
         {getSerializeEventInfo(), getFigureUpdateEventInfo(), getResizeEventInfo(), getWindowKeyReleaseEventInfo(),
          getWindowKeyPressEventInfo(), getWindowButtonUpEventInfo(), getWindowButtonDownEventInfo(),
          getWindowButtonMotionEventInfo()})
        figures->addEvent(event);
}
// Shares the figures' own info instead of making a second one, so a listener sees the same kind of
// event from either class. The named class must already be registered, as the result of the lookup
// is used at once.
void addExistingResizeEvent(const char* className) {
    qbdFindQVClass(className)->addExistingEvent(getResizeEventInfo());
}

void sendFigureEvent(QBInterface* source, QBEventInfo* info) {
    // The event lives on the stack and is gone once sendEvent has returned.
    LibraryEvent event(source, info);
    qv::sendEvent(source, event);
}
void sendWindowButtonEvent(QBInterface* figure, QBEventInfo* info, Point point, QBInterface* hitObject) {
    // Holds a reference while the listeners run, since one of them may delete the object that was
    // hit and the event itself has only a plain pointer.
    const QBInterfaceRef hit(hitObject);
    WindowButtonEvent event(figure, info, point, hitObject);
    qv::sendEvent(figure, event);
}
// Sent twice for each save, with before true and then false, which listeners read as Preserialize.
void sendSerializeEvent(QBInterface* source, bool before) {
    SerializeEvent event(source, before);
    qv::sendEvent(source, event);
}
