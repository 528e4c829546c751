// The display manager of a control in a Java frame: sends each change to the peer, and turns the peer's events into the
// control's values and callbacks. The peers are the subclasses of AbstractUicontrolPeer.java.
#include "figure/figure_data.h"
#include "include/property_access.h"
#include "peers/java/component_peers.h"
#include "peers/java/conversions/java_conversions.h"
#include "peers/java/lookup_cache.h"
#include "peers/java/packed_properties.h"
#include "ui/controls/uicontrol.h"
#include "ui/display_managers/display_manager_factory.h"

using namespace qv::javaPeers;
using Style = UicontrolStyle;

namespace {

enum Row {
    addControl,
    removeControl,
    setCData,
    setString,
    getString,
    setBackgroundColor,
    setForegroundColor,
    setPosition,
    setEnable,
    setVisible,
    setTooltip,
    setFont,
    setTextAlign,
    setListboxTop,
    getListboxTop,
    setValue,
    getValue,
    setSliderStep,
    getExtent,
    getLastSelectionType,
    takeFocus,
    getBounds,
    initialize,
    rowCount
};
constexpr JavaPeerMethodRow methods[] = {
    {"addControl", "(Lcom/tavrin/qv/peer/UIComponentParent;I)V"},
    {"removeControl", "()V"},
    {"setControlCData", "([III)V"},
    {"setControlString", "([Ljava/lang/String;)V"},
    {"getControlString", "()[Ljava/lang/String;"},
    {"setControlBackgroundColor", "(Ljava/awt/Color;)V"},
    {"setControlForegroundColor", "(Ljava/awt/Color;)V"},
    {"setControlPosition", "(DDDD)V"},
    {"setControlEnable", "(I)V"},
    {"setControlVisible", "(Z)V"},
    {"setControlTooltip", "(Ljava/lang/String;)V"},
    {"setControlFont", "(Ljava/lang/String;DII)V"},
    {"setControlTextAlign", "(I)V"},
    {"setControlListboxTop", "(I)V"},
    {"getControlListboxTop", "()I"},
    {"setControlValue", "([DDD)V"},
    {"getControlValue", "()[D"},
    {"setControlSliderStep", "([D)V"},
    {"getControlExtent", "(Z[Ljava/lang/String;)Lcom/tavrin/qv/types/QVRectangle;"},
    {"getControlSelectionType", "()I"},
    {"requestFocus", "()V"},
    {"getComponentBounds", "()Lcom/tavrin/qv/types/QVRectangle;"},
    {"initializePeerProperty", "([D[Ljava/lang/String;[III)V"},
};
static_assert(std::size(methods) == rowCount);

java::Ref readFromEvent(xzjObject* javaEvent, Row row) {
    return java::callByName(javaEvent, methods[row].name, methods[row].signature).object;
}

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
    }
    void objectDestroyed(QBInterface* source, void* clientData) override {
        unrender(nullptr);  // a running callback may keep this manager for long
        UIControlDisplayManager::objectDestroyed(source, clientData);
    }
    void changeStyle(DisplayManager* owner, Style) override;

    bool canCreatePeer(DisplayManager*) override { return mayHavePeer(getObject()); }
    xzjObject* createPeer(DisplayManager*) override;
    void attachPeer(DisplayManager*) override { addToParentPeer(*this, addControl, getObject()); }
    void detachPeer(DisplayManager*) override { send(removeControl); }
    void updatePeer(bool initial) override;
    const JavaPeerMethodRow* getMethodTable(int* count) override { return tableOf(methods, count); }
    JavaEventMap getEventMap() override {
        return {{"UicontrolAction", invokePeerActionHandler},
                {"UicontrolUserAction", onUserAction},
                {"UicontrolKey", onKey}};
    }

    // What a peer can show whatever the other values are
    void updateFont() override { font_.send(*this, setFont, getObject()); }
    void updatePosition() override {
        if (getPeer()) sendPosition(*this, setPosition, positionForPeer(*this));
    }
    void fontChanged() override { updateFont(); }
    void positionChanged() override { updatePosition(); }
    void foregroundColorChanged() override {
        if (getPeer()) send(setForegroundColor, {awtColor(control().foregroundColor.get())});
    }
    void backgroundColorChanged() override {
        if (getPeer()) send(setBackgroundColor, {awtColor(control().backgroundColor.get())});
    }
    void horizontalAlignmentChanged() override { send(setTextAlign, {control().horizontalAlignment}); }
    void enableChanged(int) override { send(setEnable, {int(control().enable)}); }
    void cdataChanged() override {
        if (getPeer()) sendCData(*this, setCData, control().cdata.get());
    }
    void applyCData(dqArray_tag*) override {}
    void sliderStepChanged() override {
        if (getPeer() && control().style == Style::slider)
            send(setSliderStep, {qv::javaFormOf<Vector2JavaConversion>(&control().sliderStep)});
    }

    // What has to wait while the values do not fit together
    void valueChanged() override;
    void visibleChanged(int on) override;
    void stringChanged() override {
        const bool isEcho = std::exchange(stringFromPeer_, false);
        if (mayShow() && !isEcho) send(setString, {stringsOf(control().string)});
    }
    void listboxTopChanged() override {
        if (mayShow() && control().style == Style::listbox) send(setListboxTop, {control().listboxTop});
    }
    void tooltipStringChanged() override {
        if (mayShow()) send(setTooltip, {control().tooltip.get() ? control().tooltip.get() : ""});
    }

    void listboxTopQueried() override;
    void extentQueried() override;
    int getSelectionType() override;
    void getComponentBounds(double bounds[4]) override;
    void getPrintImage(int, dqArray_tag** result) override { printPeer(*this, getObject(), result); }
    void requestFocus() override { send(takeFocus); }

    void performAction(void* javaEvent) override;
    void updateFromPeer(void* javaEvent) override;
    void keyEvent(void* javaEvent) override {
        fireKeyEvent(*this, static_cast<xzjObject*>(javaEvent), [&](ComponentEvent event, UI_EventRecord* key) {
            if (getObject()) fireUicontrolCallback(getObject(), event, key);
        });
    }

private:
    static void onUserAction(QBInterface*, JavaViewContainer*, xzjObject* javaEvent, bool);
    static void onKey(QBInterface*, JavaViewContainer* view, xzjObject* javaEvent, bool) {
        dynamic_cast<UIControlJavaDisplayManager&>(*view).keyEvent(javaEvent);
    }

    qv::ui::Control& control() const { return qv::ui::controlOf(getObject()); }
    java::Value send(Row row, java::Arguments arguments = {}) { return callPeer(*this, row, arguments); }
    bool isValid();
    bool mayShow();
    void readValue(xzjObject* javaEvent);
    void readString(xzjObject* javaEvent);

    bool attached_ = false;
    bool valueFromPeer_ = false, stringFromPeer_ = false;  // the next hook must not send the value back
    bool editRefresh_ = false;
    bool peerUpToDate_ = true;
    int selectionTypeOfAction_ = 0;  // of the action that is being handled; the peer may have had further presses since
    SentFont font_;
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
    xzjMethod* create = getJavaStaticMethodCached("com/tavrin/qv/peer/UicontrolBuilder", "createControl",
                                                  "(I)Lcom/tavrin/qv/peer/AbstractUicontrolPeer;");
    return java::call(create, nullptr, {int(control().style)}).object.release();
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
    valueChanged();
    peerUpToDate_ = true;
}

void UIControlJavaDisplayManager::changeStyle(DisplayManager* owner, Style style) {
    removeEventListeners();
    const java::Ref oldPeer = java::Ref::share(getPeer());
    setPeer(nullptr);
    uicontrolSetStyleValue(getObject(), style);
    setPeer(createPeer(owner));
    updatePeer(true);
    java::callByName(parentPeerOf(getObject()), "replaceUIcontrol",
                     "(Lcom/tavrin/qv/peer/AbstractUicontrolPeer;Lcom/tavrin/qv/peer/AbstractUicontrolPeer;)V",
                     {oldPeer, getPeer()});
    addEventListeners(this);
}

void UIControlJavaDisplayManager::valueChanged() {
    const bool isEcho = std::exchange(valueFromPeer_, false);
    if (editRefresh_ || !mayShow() || isEcho) return;
    send(setValue, {doublesOf(control().values()), control().max, control().min});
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
        send(setVisible, {on && isVisibleUpToFigure(ggo_parent(getObject()))});
    } else if (on) {
        GO_InvalObject(getObject());
        if (attached_) createPeerView(nullptr);
    }
}

void UIControlJavaDisplayManager::listboxTopQueried() {
    if (!getPeer() || !peerUpToDate_ || control().style != Style::listbox) return;
    const int top = send(getListboxTop).toInt();
    if (top >= 1) goSetDouble(getObject(), "ListboxTop", top);
}

void UIControlJavaDisplayManager::extentQueried() {
    if (!getObject()) return;
    const qv::ui::Control& c = control();
    const bool severalLines = c.style == Style::text || c.takesSeveral();
    const double points = getJavaFontSize(getObject());
    java::Value size;
    if (getPeer()) {
        size = send(getExtent, {severalLines, stringsOf(c.string)});
    } else {
        xzjMethod* measure =
            getJavaStaticMethodCached("com/tavrin/qv/peer/AbstractUicontrolPeer", "getExtent",
                                      "(Ljava/lang/String;DIIZ[Ljava/lang/String;)Lcom/tavrin/qv/types/QVRectangle;");
        size = java::call(
            measure, nullptr,
            {familyOf(c.font), points, c.font.getAngle(), c.font.getWeight(), severalLines, stringsOf(c.string)});
    }
    storeExtent(getObject(), size.object.get());
}

int UIControlJavaDisplayManager::getSelectionType() {
    const int type =
        selectionTypeOfAction_ ? std::exchange(selectionTypeOfAction_, 0) : send(getLastSelectionType).toInt();
    return type ? type : SELECT_NORMAL;
}

void UIControlJavaDisplayManager::getComponentBounds(double bounds[4]) {
    const std::unique_ptr<double, qv::Releaser<utFree>> rectangle(
        static_cast<double*>(RealRectJavaConversion().toInternal(send(getBounds).object.get())));
    if (rectangle) std::copy_n(rectangle.get(), 4, bounds);
}

void UIControlJavaDisplayManager::performAction(void* javaEvent) {
    const qv::ObjectRef object(getObject());
    DisplayManager::performAction(javaEvent);
    if (!object) return;
    selectionTypeOfAction_ = java::callByName(static_cast<xzjObject*>(javaEvent), "getSelectionType", "()I").toInt();
    fireUicontrolCallback(object.get(), ComponentEvent::action);
    if (object && control().style == Style::pushbutton) uicontrolSetValue(object.get(), control().min);
}

void UIControlJavaDisplayManager::onUserAction(QBInterface*, JavaViewContainer* view, xzjObject* javaEvent, bool) {
    DisplayManager& manager = dynamic_cast<DisplayManager&>(*view);
    if (manager.getObject()) manager.updateFromPeer(javaEvent);
    if (manager.getObject()) fireUicontrolCallback(manager.getObject(), ComponentEvent::actionEvent);
}

void UIControlJavaDisplayManager::updateFromPeer(void* javaEvent) {
    readValue(static_cast<xzjObject*>(javaEvent));
    if (getObject() && control().style == Style::edit) readString(static_cast<xzjObject*>(javaEvent));
}

void UIControlJavaDisplayManager::readValue(xzjObject* javaEvent) {
    const java::Ref array = readFromEvent(javaEvent, getValue);
    const NumbersPtr value(static_cast<NReals*>(NRealsJavaConversion().toInternal(array.get())));
    if (!value) return;
    if (isButton(control().style) && value->count > 0)
        value->data[0] = value->data[0] == 0 ? control().min : control().max;
    const RaisedFlag fromPeer(valueFromPeer_);
    goSetPointer(getObject(), "Value", value.get());
}

void UIControlJavaDisplayManager::readString(xzjObject* javaEvent) {
    const java::Ref array = readFromEvent(javaEvent, getString);
    const std::unique_ptr<NStrings> typed(static_cast<NStrings*>(NStringsJavaConversion().toInternal(array.get())));
    if (!typed) return;
    typed->setFormat(control().string.getFormat());
    if (typed->equals(control().string)) return;
    const RaisedFlag fromPeer(stringFromPeer_);
    goSetPointer(getObject(), "String", typed.get());
}

const qv::DisplayManagerEntry entry(qv::Toolkit::java, &UICONTROL_object, qv::newManager<UIControlJavaDisplayManager>);

}  // namespace
