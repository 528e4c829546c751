// The display manager of a control in a Java frame: sends each change to the peer, and turns the peer's events into the
// control's values and callbacks. The peers are the subclasses of AbstractUicontrolPeer.java.
#include <algorithm>

#include "figure/figure_data.h"
#include "include/property_access.h"
#include "peers/java/component_peers.h"
#include "peers/java/conversions/java_conversions.h"
#include "peers/java/packed_properties.h"
#include "peers/java/peer_event.h"
#include "platform/java/frames.h"
#include "ui/controls/uicontrol.h"
#include "ui/display_managers/display_manager_factory.h"

using namespace qv::javaPeers;
using Style = UicontrolStyle;

namespace {

constexpr char peerClass[] = "com/tavrin/qv/peer/AbstractUicontrolPeer";
java::Method addControl(peerClass, "addControl", "(Lcom/tavrin/qv/peer/UIComponentParent;I)V");
java::Method removeControl(peerClass, "removeControl", "()V");
java::Method setCData(peerClass, "setControlCData", "([III)V");
java::Method setString(peerClass, "setControlString", "([Ljava/lang/String;)V");
java::Method setBackgroundColor(peerClass, "setControlBackgroundColor", "(Ljava/awt/Color;)V");
java::Method setForegroundColor(peerClass, "setControlForegroundColor", "(Ljava/awt/Color;)V");
java::Method setPosition(peerClass, "setControlPosition", "(DDDD)V");
java::Method setEnable(peerClass, "setControlEnable", "(I)V");
java::Method setVisible(peerClass, "setControlVisible", "(Z)V");
java::Method setTooltip(peerClass, "setControlTooltip", "(Ljava/lang/String;)V");
java::Method setFont(peerClass, "setControlFont", "(Ljava/lang/String;DII)V");
java::Method setTextAlign(peerClass, "setControlTextAlign", "(I)V");
java::Method setListboxTop(peerClass, "setControlListboxTop", "(I)V");
java::Method getListboxTop(peerClass, "getControlListboxTop", "()I");
java::Method setValue(peerClass, "setControlValue", "([DDD)V");
java::Method setSliderStep(peerClass, "setControlSliderStep", "([D)V");
java::Method getExtent(peerClass, "getControlExtent", "(Z[Ljava/lang/String;)Lcom/tavrin/qv/types/QVRectangle;");
java::Method getLastSelectionType(peerClass, "getControlSelectionType", "()I");
java::Method takeFocus(peerClass, "requestFocus", "()V");
java::Method getBounds(peerClass, "getComponentBounds", "()Lcom/tavrin/qv/types/QVRectangle;");
java::Method initialize(peerClass, "initializePeerProperty", "([D[Ljava/lang/String;[III)V");
java::Method replaceControl("com/tavrin/qv/peer/UIComponentParent", "replaceUIcontrol",
                            "(Lcom/tavrin/qv/peer/AbstractUicontrolPeer;Lcom/tavrin/qv/peer/AbstractUicontrolPeer;)V");
java::StaticMethod createControl("com/tavrin/qv/peer/UicontrolBuilder", "createControl",
                                 "(I)Lcom/tavrin/qv/peer/AbstractUicontrolPeer;");
java::StaticMethod getExtentWithoutPeer(peerClass, "getExtent",
                                        "(Ljava/lang/String;DIIZ[Ljava/lang/String;)Lcom/tavrin/qv/types/QVRectangle;");

bool isButton(Style style) {
    return style == Style::pushbutton || style == Style::radiobutton || style == Style::checkbox ||
           style == Style::togglebutton;
}

class UIControlJavaDisplayManager final : public UIControlDisplayManager, public virtual DefaultJavaViewContainer {
public:
    using UIControlDisplayManager::UIControlDisplayManager;

    bool isRendered() const override { return getPeer(); }
    void render(DisplayManager* parent) override;
    void unrender(DisplayManager* parent) override {
        if (getPeer()) destroyPeerView(parent);
        font_.forget();
        part_.forget();
    }
    void objectDestroyed(QBInterface* source, void* clientData) override {
        unrender(nullptr);  // a running callback may keep this manager for long
        UIControlDisplayManager::objectDestroyed(source, clientData);
    }
    void changeStyle(DisplayManager* owner, Style) override;

    bool canCreatePeer(DisplayManager*) override { return mayHavePeer(getObject()); }
    xzjObject* createPeer(DisplayManager*) override;
    void attachPeer(DisplayManager*) override { addToParentPeer(*this, addControl, getObject()); }
    void detachPeer(DisplayManager*) override { callPeer(*this, removeControl); }
    void updatePeer(bool initial) override;
    JavaEventMap getEventMap() override {
        return {{"UicontrolAction", invokePeerActionHandler},
                {"UicontrolUserAction", onUserAction},
                {"UicontrolKey", onKey}};
    }

    // What a peer can show whatever the other values are
    void updateFont() override { font_.send(*this, setFont, getObject()); }
    void updatePosition() override {
        if (!getPeer()) return;
        sendPosition(*this, setPosition, positionForPeer(*this));
        part_.send(*this, *this);
    }
    void fontChanged() override { updateFont(); }
    void positionChanged() override { updatePosition(); }
    void foregroundColorChanged() override {
        if (getPeer()) callPeer(*this, setForegroundColor, {awtColor(control().foregroundColor.get())});
    }
    void backgroundColorChanged() override {
        if (getPeer()) callPeer(*this, setBackgroundColor, {awtColor(control().backgroundColor.get())});
    }
    void horizontalAlignmentChanged() override { callPeer(*this, setTextAlign, {control().horizontalAlignment}); }
    void enableChanged(int) override { callPeer(*this, setEnable, {int(control().enable)}); }
    void cdataChanged() override {
        if (getPeer()) sendCData(*this, setCData, control().cdata.get());
    }
    void applyCData(dqArray_tag*) override {}
    void sliderStepChanged() override {
        if (getPeer() && control().style == Style::slider)
            callPeer(*this, setSliderStep, {qv::javaFormOf<Vector2JavaConversion>(&control().sliderStep)});
    }

    // What has to wait while the values do not fit together
    void valueChanged() override;
    void visibleChanged(int on) override;
    void stringChanged() override {
        const bool isEcho = std::exchange(stringFromPeer_, false);
        if (mayShow() && !isEcho) callPeer(*this, setString, {stringsOf(control().string)});
    }
    void listboxTopChanged() override {
        if (mayShow() && control().style == Style::listbox) callPeer(*this, setListboxTop, {control().listboxTop});
    }
    void tooltipStringChanged() override {
        if (mayShow()) callPeer(*this, setTooltip, {control().tooltip.get() ? control().tooltip.get() : ""});
    }

    void listboxTopQueried() override;
    void extentQueried() override;
    int getSelectionType() override;
    void getComponentBounds(double bounds[4]) override;
    void getPrintImage(int, dqArray_tag** result) override { printPeer(*this, getObject(), result); }
    void requestFocus() override { callPeer(*this, takeFocus); }
    void stackPeers(GObject_tag* figure) override { stackPeersOf(figure); }

    void performAction(void* javaEvent) override;
    void updateFromPeer(void* javaEvent) override;
    void keyEvent(void* javaEvent) override {
        const Use use(this);
        if (getObject() && control().style == Style::edit) readString(static_cast<xzjObject*>(javaEvent));
        fireKeyEvent(*this, static_cast<xzjObject*>(javaEvent), [&](ComponentEvent event, UI_EventRecord* key) {
            if (getObject()) fireUicontrolCallback(getObject(), event, key);
        });
    }

private:
    static void onUserAction(JavaViewContainer&, xzjObject* javaEvent);
    static void onKey(JavaViewContainer& view, xzjObject* javaEvent) {
        dynamic_cast<UIControlJavaDisplayManager&>(view).keyEvent(javaEvent);
    }

    qv::ui::Control& control() const { return qv::ui::controlOf(getObject()); }
    bool isValid();
    bool mayShow();
    bool hasChoiceOf(xzjObject* javaEvent) const;
    void readValue(xzjObject* javaEvent);
    void readString(xzjObject* javaEvent);

    bool attached_ = false;
    bool valueFromPeer_ = false, stringFromPeer_ = false;  // the next hook must not send the value back
    bool editRefresh_ = false;
    bool peerUpToDate_ = true;
    int selectionTypeOfAction_ = 0;  // of the action that is being handled; the peer may have had further presses since
    SentFont font_;
    SentPart part_;
};

bool UIControlJavaDisplayManager::isValid() {
    const bool valid = getObject() && validateUicontrolForRendering(getObject(), 0);
    if (!valid) peerUpToDate_ = false;
    return valid;
}

// Returns true when there is a peer to change. Otherwise the change comes with the next full update.
bool UIControlJavaDisplayManager::mayShow() {
    if (!isValid()) return false;
    if (!getPeer()) GO_InvalObject(getObject());
    return getPeer();
}

void UIControlJavaDisplayManager::render(DisplayManager* parent) {
    if (!std::exchange(attached_, true)) return attachToObject(static_cast<DisplayManager*>(this));
    if (!validateUicontrolForRendering(getObject(), 0)) return;
    if (getPeer())
        updatePeer(!peerUpToDate_);
    else
        createPeerView(parent);
}

xzjObject* UIControlJavaDisplayManager::createPeer(DisplayManager*) {
    return createControl({int(control().style)}).object.release();
}

void UIControlJavaDisplayManager::updatePeer(bool initial) {
    if (!getPeer()) return;
    if (!initial) return updatePosition();
    const qv::ui::Control& c = control();
    const double points = font_.note(getObject()), steps[] = {c.sliderStep.x, c.sliderStep.y};
    PackedProperties packed;
    packed.add(positionForPeer(*this)).add(isVisibleUpToFigure(getObject())).add(int(c.enable));
    packed.addColor(c.backgroundColor.get()).addColor(c.foregroundColor.get()).add(steps);
    packed.add(c.horizontalAlignment).add(c.listboxTop).addFont(c.font, points).add(c.max).add(c.min).add(c.values());
    packed.addText(c.tooltip.get()).addTexts(c.string).send(*this, initialize, c.cdata.get());
    part_.send(*this, *this);
    valueChanged();
    peerUpToDate_ = true;
}

void UIControlJavaDisplayManager::changeStyle(DisplayManager* owner, Style style) {
    removeEventListeners();
    const java::Ref oldPeer = java::Ref::share(getPeer());
    setPeer(nullptr);
    uicontrolSetStyleValue(getObject(), style);
    setPeer(createPeer(owner));
    part_.forget();
    updatePeer(true);
    replaceControl(parentPeerOf(getObject()), {oldPeer, getPeer()});
    addEventListeners();
}

void UIControlJavaDisplayManager::valueChanged() {
    const bool isEcho = std::exchange(valueFromPeer_, false);
    if (editRefresh_ || !mayShow() || isEcho) return;
    callPeer(*this, setValue, {doublesOf(control().values()), control().max, control().min});
    if (control().style != Style::edit) return;
    const RaisedFlag refresh(editRefresh_);  // Max and Min decide how many lines it has
    updatePeer(true);
}

// Containers call this too, with the state of the whole container.
void UIControlJavaDisplayManager::visibleChanged(int on) {
    if (!isValid() && on) {
        if (getObject()) GO_InvalObject(getObject());  // the next drawing warns about the values
        return;
    }
    if (getPeer()) {
        if (on && !peerUpToDate_) updatePeer(true);  // it missed changes while it was hidden
        callPeer(*this, setVisible, {on && isVisibleUpToFigure(ggo_parent(getObject()))});
    } else if (on) {
        GO_InvalObject(getObject());
        if (attached_) createPeerView(nullptr);
    }
}

void UIControlJavaDisplayManager::listboxTopQueried() {
    if (!getPeer() || !peerUpToDate_ || control().style != Style::listbox) return;
    const int top = callPeer(*this, getListboxTop).toInt();
    if (top >= 1) goSetDouble(getObject(), "ListboxTop", top);
}

void UIControlJavaDisplayManager::extentQueried() {
    if (!getObject()) return;
    const qv::ui::Control& c = control();
    const bool severalLines = c.style == Style::text || c.takesSeveral();
    const double points = getJavaFontSize(getObject());
    const java::Value size = getPeer() ? callPeer(*this, getExtent, {severalLines, stringsOf(c.string)})
                                       : getExtentWithoutPeer({familyOf(c.font), points, c.font.getAngle(),
                                                               c.font.getWeight(), severalLines, stringsOf(c.string)});
    storeExtent(getObject(), size.object.get());
}

int UIControlJavaDisplayManager::getSelectionType() {
    const int type = selectionTypeOfAction_ ? std::exchange(selectionTypeOfAction_, 0)
                                            : callPeer(*this, getLastSelectionType).toInt();
    return type ? type : SELECT_NORMAL;
}

void UIControlJavaDisplayManager::getComponentBounds(double bounds[4]) {
    const std::unique_ptr<double, qv::Releaser<utFree>> rectangle(
        static_cast<double*>(RealRectJavaConversion().toInternal(callPeer(*this, getBounds).object.get())));
    if (rectangle) std::copy_n(rectangle.get(), 4, bounds);
}

static NumbersPtr valueIn(xzjObject* javaEvent) {
    const java::Ref array = peerEvent::getControlValue(javaEvent).object;
    return NumbersPtr(static_cast<NReals*>(NRealsJavaConversion().toInternal(array.get())));
}

// A callback may have replaced the strings since the user chose one of them.
bool UIControlJavaDisplayManager::hasChoiceOf(xzjObject* javaEvent) const {
    if (control().style != Style::popupmenu && control().style != Style::listbox) return true;
    const NumbersPtr chosen = valueIn(javaEvent);
    const int strings = control().string.getCount();
    return !chosen || std::all_of(chosen->data, chosen->data + chosen->count, [=](double n) { return n <= strings; });
}

void UIControlJavaDisplayManager::performAction(void* javaEvent) {
    if (!hasChoiceOf(static_cast<xzjObject*>(javaEvent))) return showValue();
    const int selectionType = peerEvent::getSelectionType(static_cast<xzjObject*>(javaEvent)).toInt();
    const qv::ObjectRef object(getObject());
    DisplayManager::performAction(javaEvent);
    if (!object) return;
    selectionTypeOfAction_ = selectionType;
    fireUicontrolCallback(object.get(), ComponentEvent::action);
    if (object && control().style == Style::pushbutton) uicontrolSetValue(object.get(), control().min);
}

void UIControlJavaDisplayManager::onUserAction(JavaViewContainer& view, xzjObject* javaEvent) {
    auto& manager = dynamic_cast<UIControlJavaDisplayManager&>(view);
    const bool isTaken = manager.getObject() && manager.takesActions() && manager.hasChoiceOf(javaEvent);
    if (!isTaken) return;  // the action itself comes next
    manager.updateFromPeer(javaEvent);
    if (manager.getObject()) fireUicontrolCallback(manager.getObject(), ComponentEvent::actionEvent);
}

void UIControlJavaDisplayManager::updateFromPeer(void* javaEvent) {
    readValue(static_cast<xzjObject*>(javaEvent));
    if (getObject() && control().style == Style::edit) readString(static_cast<xzjObject*>(javaEvent));
}

void UIControlJavaDisplayManager::readValue(xzjObject* javaEvent) {
    const NumbersPtr value = valueIn(javaEvent);
    if (!value) return;
    if (isButton(control().style) && value->count > 0)
        value->data[0] = value->data[0] == 0 ? control().min : control().max;
    const RaisedFlag fromPeer(valueFromPeer_);
    goSetPointer(getObject(), "Value", value.get());
}

void UIControlJavaDisplayManager::readString(xzjObject* javaEvent) {
    const java::Ref array = peerEvent::getControlString(javaEvent).object;
    const std::unique_ptr<NStrings> typed(static_cast<NStrings*>(NStringsJavaConversion().toInternal(array.get())));
    if (!typed) return;
    typed->setFormat(control().string.getFormat());
    if (typed->equals(control().string)) return;
    const RaisedFlag fromPeer(stringFromPeer_);
    goSetPointer(getObject(), "String", typed.get());
}

const qv::DisplayManagerEntry entry(qv::Toolkit::java, &UICONTROL_object, qv::newManager<UIControlJavaDisplayManager>);

}  // namespace
