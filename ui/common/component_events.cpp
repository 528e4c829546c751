#include "ui/common/component_events.h"

#include "bridges/dictionary_event_kinds.h"
#include "figure/input/input.h"
#include "include/internal/root_services.h"
#include "include/property_access.h"
#include "ui/common/component.h"

using qv::ObjectRef;

namespace {

struct QueuedClick {
    ObjectRef figure;
    int selectionType;
};

void pressKey(GObject_tag* object, GObject_tag* figure, UI_EventRecord* key) {
    if (figureRecordKeyPress(figure, key) == KeyCharacter::needsSecondByte) return;
    if (mnGetInputRequester() == requesterWithFigureKeys) forwardKeyToCommandWindow(key);
    ArrayPtr eventData(makeKeyEventData(figure, key));
    const ObjectRef ref(object);
    figureWindowKeyPress(gf_window(figure), key);
    if (ref) qv::ui::queueComponentCallback(object, "KeyPressFcn", std::move(eventData), qv::CausedBy::press);
}

void releaseKey(GObject_tag* figure, UI_EventRecord* key) {
    if (figureRecordKeyRelease(figure, key) == KeyCharacter::complete) figureWindowKeyRelease(gf_window(figure), key);
}

}  // namespace

void prepareQueuedControlCallback(GObject_tag* object, void* record) {
    const auto& click = *static_cast<const QueuedClick*>(record);
    if (!click.figure || get_parent_figure(object) != click.figure.get()) return;
    const ObjectRef ref(object);
    setRootCurrentFigureHandle(get_root_object(), click.figure.get());
    if (!click.figure || !ref) return;  // a listener of CurrentFigure has deleted it
    set_figure_CurrentObject(click.figure.get(), object);
    set_figure_SelectionType(click.figure.get(), click.selectionType);
}

namespace qv::ui {

QBEventInfo* newActionEventInfo() { return new EventKind("ActionEvent", "Action Event", nullptr); }

void queueComponentCallback(GObject_tag* object, const char* property, ArrayPtr eventData, CausedBy cause) {
    if (!goIsLiveObject(object)) return;
    const ObjectRef ref(object);
    ComponentDisplayManager* manager = managerOf(object);
    auto click = std::make_unique<QueuedClick>(ObjectRef(get_parent_figure(object)),
                                               manager ? manager->getSelectionType() : SELECT_NORMAL);
    auto* stored = static_cast<QCallback*>(goGetPointer(object, property));
    if (!ref) return;  // a listener of the property has deleted it
    const CallbackPtr callback(GetQCallbackReference(stored));
    goReleasePointer(object, property, stored);
    const auto freeClick = [](GObject_tag*, void* record) { delete static_cast<QueuedClick*>(record); };
    goQueueCallback(object, callback.get(), property, prepareQueuedControlCallback, click.release(), freeClick,
                    eventData.release(), cause);
}

void fireCommonEvent(GObject_tag* object, ComponentEvent event, UI_EventRecord* key, QBEventInfo* actionEventInfo) {
    if (event == ComponentEvent::actionEvent) {
        LibraryEvent action(object->qbi, actionEventInfo);
        return sendEvent(object->qbi, action);
    }
    GObject_tag* figure = get_parent_figure(object);
    if (!key || !figure || !goIsLiveObject(figure)) return;
    if (event == ComponentEvent::keyPress) pressKey(object, figure, key);
    if (event == ComponentEvent::keyRelease) releaseKey(figure, key);
}

}  // namespace qv::ui
