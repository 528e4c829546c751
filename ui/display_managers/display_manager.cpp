// The lifetime of a display manager, its resize listener, and the lookup of an object's manager.
#include "ui/display_managers/display_manager.h"

#include "figure/figure_events.h"
#include "object_model/listeners/callbacks.h"
#include "ui/ui_object.h"

// A deleted listener removes itself from the interface that it was added to, even if the object has a new parent.
class ComponentResizeEventListener : public QBListener {
public:
    explicit ComponentResizeEventListener(DisplayManager* manager) : manager_(manager) {}

    bool eventFired(QBEvent*) override {
        DisplayManager* manager = manager_;  // the hook may delete this listener
        // Declared before the hook runs, so the manager outlives positionChanged even if that
        // deletes the object.
        const DisplayManager::Use use(manager);
        manager->positionChanged();
        return true;
    }

private:
    DisplayManager* manager_;
};

namespace {

qv::DisplayManagerPtr* managerField(GObject_tag* object) {
    if (!isUIComponentObject(object) && !isContainerObject(object)) return nullptr;
    return &static_cast<qv::UIObject*>(object)->displayManager;
}

}  // namespace

DisplayManager::DisplayManager(GObject_tag* object) : object(object) {}
// Defined here because the header only declares ComponentResizeEventListener, and deleting the
// member needs the complete type.
DisplayManager::~DisplayManager() = default;

DisplayManager::Use::Use(DisplayManager* manager) : manager_(manager) {
    if (manager_) ++manager_->uses_;
}
DisplayManager::Use::~Use() {
    // Uses may be nested, and only the end of the outermost one deletes a released manager.
    if (manager_ && --manager_->uses_ == 0 && manager_->isReleased_) delete manager_;
}

void qv::releaseDisplayManager(DisplayManager* manager) {
    // This Use also triggers the deletion. With no other Use the count goes from 0 to 1 and back,
    // and the manager is deleted on return; inside a hook it goes from 1 to 2 and back, and the
    // hook's own Use deletes it later.
    const DisplayManager::Use last(manager);
    QBInterface* source = manager->object ? manager->object->qbi : nullptr;
    // A successor may have attached itself already, and its attachment must stay.
    if (source && source->getAttachment(qbdGetAttachmentKey()) == manager) qbdSetAttachment(source, nullptr);
    manager->resizeListener.reset();
    manager->object = nullptr;
    manager->isReleased_ = true;
}

void DisplayManager::receiveAction(void* eventData) {
    const Use use(this);
    if (!getObject()) return;
    takesActions() ? performAction(eventData) : showValue();
}

bool DisplayManager::takesActions() const { return !qv::hasOpenedModalWindow(getObject()); }

void DisplayManager::performAction(void* eventData) {
    const Use use(this);
    if (getObject()) updateFromPeer(eventData);
}

DisplayManager* getDisplayManager(GObject_tag* object) {
    const qv::DisplayManagerPtr* field = managerField(object);
    return field ? field->get() : nullptr;
}

void setDisplayManager(GObject_tag* object, qv::DisplayManagerPtr manager) {
    // The assignment stores the new manager before it releases the old one. For an object without
    // the field, the manager passed in is released on return.
    if (qv::DisplayManagerPtr* field = managerField(object)) *field = std::move(manager);
}

// Without QV2 a container has no peer that could hold others.
DisplayManager* getParentDisplayManager(GObject_tag* object) {
    GObject_tag* parent = object ? ggo_parent(object) : nullptr;
    // The caller then renders as if the object lay directly in the figure.
    if (isContainerObject(parent) && !goUsesQV2(get_parent_figure(parent))) return nullptr;
    return getDisplayManager(parent);
}

void addComponentResizeListener(DisplayManager* manager) {
    GObject_tag* object = manager->getObject();
    GObject_tag* parent = object && goIsLiveObject(object) ? ggo_parent(object) : nullptr;
    // An existing listener stays with the parent it was added to, so after a change of parent it
    // must be removed before a new one is added.
    if (!parent || manager->resizeListener) return;
    manager->resizeListener = std::make_unique<ComponentResizeEventListener>(manager);
    parent->qbi->addListener(parent->qbi, getResizeEventInternalInfo(), manager->resizeListener.get());
}

void removeComponentResizeListener(DisplayManager* manager) { manager->resizeListener.reset(); }
