// A display manager owns the peer of one user-interface object (a widget, a Java component or a painted area) and keeps
// it in step with the object's properties. See hook_dispatch.h for how its hooks are called, and peer_life_cycle.h for
// when it renders.
#pragma once

#include <memory>

#include "bridges/dictionary_bridge.h"
#include "object_model/object_class.h"

class ComponentResizeEventListener;
class DisplayManager;

namespace qv {
using ListenerPtr = std::unique_ptr<QBListener, Releaser<qbdDeleteListener>>;

// Detaches the manager from its object at once, and deletes it as soon as no DisplayManager::Use is left.
void releaseDisplayManager(DisplayManager*);
using DisplayManagerPtr = std::unique_ptr<DisplayManager, Releaser<releaseDisplayManager>>;
}  // namespace qv

class DisplayManager {
public:
    explicit DisplayManager(GObject_tag* object);
    DisplayManager(const DisplayManager&) = delete;
    virtual ~DisplayManager();

    // Keeps a manager in memory across user code, which may delete its object. getObject() is null from then on.
    // Hooks already run inside a Use. The handler of a peer's event must create its own.
    class Use {
    public:
        explicit Use(DisplayManager* manager);  // null is allowed
        Use(const Use&) = delete;
        ~Use();

    private:
        DisplayManager* manager_;
    };
    // A Use during which isUpdating() is true.
    class Update {
    public:
        explicit Update(DisplayManager& manager)
            : use_(&manager), manager_(manager), wasUpdating_(std::exchange(manager.updating, true)) {}
        ~Update() { manager_.updating = wasUpdating_; }

    private:
        Use use_;
        DisplayManager& manager_;
        bool wasUpdating_;
    };

    virtual GObject_tag* getObject() const { return object; }
    virtual void render(DisplayManager* parent) = 0;  // a null parent: directly in the figure
    virtual void unrender(DisplayManager* parent) = 0;
    virtual bool isRendered() const = 0;
    // An action has arrived from the peer. Several clicks may have come before the first one is handled, and its
    // callback may have put an end to the others. The peer then shows again what the object says.
    void receiveAction(void* eventData);
    virtual bool takesActions() const;
    virtual void showValue() {}
    virtual void performAction(void* eventData);  // subclasses fire the object's callback afterwards
    // True inside a hook that was reached through the property system.
    virtual bool isUpdating() const { return updating; }
    // Stores clientData, the manager as a DisplayManager*, as the object's attachment, and installs the listeners.
    virtual void attachToObject(void* clientData) = 0;
    virtual void updateFromPeer(void* /*eventData*/) {}
    virtual void draw(GObject_tag*, int /*primitive*/, TransformedData*, void* /*passThrough*/) {}
    virtual void drawZBuffer(GObject_tag*, TransformedData*, RenderBuffer*) {}

    // Property hooks. "Changing" runs before a set, "Changed" after it, "Queried" before a get. A hook with a
    // parameter gets the new value; the others read the object.
    virtual void fontChanged() {}
    virtual void foregroundColorChanging() {}
    virtual void foregroundColorChanged() {}
    virtual void backgroundColorChanging() {}
    virtual void backgroundColorChanged() {}
    virtual void rowStripingChanged(int) {}
    virtual void unitsChanged() {}
    virtual void positionChanged() {}
    virtual void positionChanging() {}
    virtual void parentChanged() {}
    virtual void parentChanging() {}
    virtual void columnNameChanged() {}
    virtual void columnEditableChanged() {}
    virtual void columnFormatChanged() {}
    virtual void columnWidthChanged() {}
    virtual void rearrangeableColumnsChanged(int) {}
    virtual void rowNameChanged() {}
    virtual void valueChanged() {}
    virtual void sliderStepChanged() {}
    virtual void listboxTopQueried() {}
    virtual void listboxTopChanged() {}
    virtual void stringChanged() {}
    virtual void horizontalAlignmentChanged() {}
    virtual void enableChanged(int) {}
    virtual void extentQueried() {}
    virtual void visibleChanged(int) {}
    virtual void tooltipStringChanged() {}
    virtual void cdataChanged() {}
    virtual void dataChanged() {}
    virtual void separatorChanged(int) {}
    virtual void stateChanged(int) {}
    virtual void labelChanged() {}
    virtual void checkedChanged(int) {}
    virtual void acceleratorChanged() {}
    virtual void highlightColorChanging() {}
    virtual void highlightColorChanged() {}
    virtual void shadowColorChanging() {}
    virtual void shadowColorChanged() {}
    virtual void titleChanged() {}
    virtual void titlePositionChanged(int) {}
    virtual void borderTypeChanged(int) {}
    virtual void borderWidthChanged(int) {}
    virtual void opaqueChanged(int) {}

    virtual void objectDestroyed(QBInterface* /*source*/, void* /*clientData*/) {}
    virtual void childAdded(QBInterface* /*child*/, void* /*clientData*/) {}
    virtual void childRemoved(QBInterface* /*child*/, void* /*clientData*/) {}

private:
    friend void qv::releaseDisplayManager(DisplayManager*);
    friend void addComponentResizeListener(DisplayManager*);
    friend void removeComponentResizeListener(DisplayManager*);

    GObject_tag* object;
    std::unique_ptr<ComponentResizeEventListener> resizeListener;
    bool updating = false;
    int uses_ = 0;
    bool isReleased_ = false;
};

// Returns null if the object is null, has no manager or is not a user-interface object.
DisplayManager* getDisplayManager(GObject_tag*);
void setDisplayManager(GObject_tag*, qv::DisplayManagerPtr);  // the previous one is released
DisplayManager* getParentDisplayManager(GObject_tag*);        // the argument of render and unrender

// The manager's positionChanged runs whenever the present parent of its object is resized. A second add does nothing.
void addComponentResizeListener(DisplayManager*);
void removeComponentResizeListener(DisplayManager*);
