#include "peers/java/component_peers.h"

#include "figure/figure_data.h"
#include "figure/window/java_frame.h"
#include "include/property_access.h"
#include "peers/java/conversions/java_conversions.h"
#include "peers/java/peer_event.h"
#include "platform/core/saturate.h"
#include "platform/java/array_elements.h"
#include "platform/java/peer_wrappers.h"
#include "platform/window/drawing/rectangles.h"
#include "platform/window/text/glyphs.h"
#include "ui/display_managers/peer_life_cycle.h"

double getJavaFontSize(GObject_tag* object) {
    zkrect place;
    getUicontrolPixelPosition(object, &place);  // also sets the height reference
    return qv::ui::fontOf(object)->getPointSizeForJava();
}

namespace qv::javaPeers {
namespace {

// Those of a container come at its place. A uijavacontainer stays behind all.
void collectPeers(GObject_tag* parent, std::vector<xzjObject*>& topmostFirst) {
    forEachChild(parent, [&](GObject_tag* child) {
        const bool isContainer = isContainerObject(child);
        xzjObject* peer = isContainer || isControlOrTableObject(child) ? javaPeerOf(child) : nullptr;
        if (peer && child->classId != UIJAVACONTAINER_object) topmostFirst.push_back(peer);
        if (isContainer) collectPeers(child, topmostFirst);
    });
}

}  // namespace

bool mayHavePeer(GObject_tag* object) {
    GObject_tag* figure = object ? get_parent_figure(object) : nullptr;
    if (!figure) return false;
    return isFORGEFigure(figure) || (goUsesQV2(figure) ? isVisibleUpToFigure(object) : object->visible);
}

xzjObject* parentPeerOf(GObject_tag* object) {
    xzjObject* peer = getContainerJavaPeer(ggo_parent(object));
    return peer ? peer : getContainerJavaPeer(get_parent_figure(object));
}

std::array<double, 4> positionForPeer(ComponentDisplayManager& manager) {
    GObject_tag* object = manager.getObject();
    zkrect place = manager.placeForPeer();
    std::array<double, 4> position;
    pixelRectToPositionVector(object, &place, position.data(), javaPeerOf(ggo_parent(object)) != nullptr);
    return position;
}

void addToParentPeer(JavaViewContainer& view, java::Method& method, GObject_tag* object) {
    bool found = false;
    callPeer(view, method, {parentPeerOf(object), getUIComponentPeerIndex(object, &found)});
    // The index counts within a container, but the peer lies in the figure.
    if (!getContainerJavaPeer(ggo_parent(object))) stackPeersOf(get_parent_figure(object));
}

void stackPeersOf(GObject_tag* figure) {
    static java::Class componentPeers("com/tavrin/qv/peer/ComponentPeer");
    static java::StaticMethod stack("com/tavrin/qv/peer/ComponentPeer", "stack",
                                    "([Lcom/tavrin/qv/peer/ComponentPeer;)V");
    std::vector<xzjObject*> topmostFirst;
    collectPeers(figure, topmostFirst);
    const auto peerAt = [&](int i) { return java::Ref::share(topmostFirst[i]); };
    stack({java::makeObjectArray(componentPeers, int(topmostFirst.size()), peerAt)});
}

double SentFont::note(GObject_tag* object) {
    points_ = getJavaFontSize(object);
    font_ = *ui::fontOf(object);
    return points_;
}

void SentFont::send(JavaViewContainer& view, java::Method& method, GObject_tag* object) {
    if (!view.getPeer()) return;
    const double points = getJavaFontSize(object);
    if (font_ && font_->isEqual(*ui::fontOf(object)) && points == points_) return;
    note(object);
    sendFont(view, method, *font_, points);
}

void SentPart::send(JavaViewContainer& view, const ComponentDisplayManager& manager) {
    static java::Method setShownPart("com/tavrin/qv/peer/InputPeer", "setShownPart", "(IIII)V");
    const zkrect& place = manager.placeOfPeer();
    zkrect part = manager.shownPart();
    const bool isWhole = part == place;
    guiOffsetRect(&part, -place.left, -place.top);
    const std::optional<zkrect> now = isWhole ? std::nullopt : std::optional(part);
    if (!view.getPeer() || std::exchange(part_, now) == now) return;
    callPeer(view, setShownPart, {part.left, part.top, part.right - part.left, part.bottom - part.top});
}

void storeExtent(GObject_tag* object, xzjObject* rectangle) {
    const std::unique_ptr<zevraRect, Releaser<utFree>> size(
        static_cast<zevraRect*>(RealRectJavaConversion().toInternal(rectangle)));
    if (!size) return;
    UnitPos converted({}, ui::componentOf(object).position.getUnits());
    if (GObject_tag* figure = get_parent_figure(object); gf_window(figure)) {
        const zkrect pixels = {0, 0, saturate<int>(size->height), saturate<int>(size->width)};
        const zkrect whole = *gf_PixelPosition(figure);
        const zkrect reference = {0, 0, whole.bottom - whole.top, whole.right - whole.left};
        setUnitPosPixelRect(gf_window(figure), &converted, &reference, &pixels);
    }
    zevraRect extent = {0, 0, converted.rect.width, converted.rect.height};
    goSetPointer(object, "Extent", &extent);
}

void printPeer(JavaViewContainer& view, GObject_tag* object, dqArray_tag** result) {
    if (!view.getPeer()) return;
    zkrect place = {};
    getUicontrolPixelPosition(object, &place);
    QKV_GetPrintImage(view.getPeer(), place.right - place.left, place.bottom - place.top, result);
}

void fireKeyEvent(JavaViewContainer& view, xzjObject* javaEvent,
                  const std::function<void(ComponentEvent, UI_EventRecord*)>& fire) {
    const std::unique_ptr<xzjObject, Releaser<QKV_MarkEventFinished>> finish(javaEvent);
    const int id = peerEvent::getID(javaEvent).toInt();
    const int key = jkey_to_ukey(peerEvent::getKeyCode(javaEvent).toInt());
    const int modifiers = jmodifiers_to_umodifiers(peerEvent::getModifiers(javaEvent).toInt());
    const char32_t character = peerEvent::getKeyChar(javaEvent).toInt();
    for (const int byte : bytesOfKey(key, encodeUtf8({&character, 1}))) {
        UI_EventRecord record;  // one for each event: a callback may handle further keys
        record.initializeKeyDown(key, byte, modifiers);
        record.setTarget(view.getPeer());
        record.setSourceEvent(javaEvent);
        if (id == peerEvent::keyPressed.toInt())
            fire(ComponentEvent::keyPress, &record);
        else if (id == peerEvent::keyReleased.toInt())
            fire(ComponentEvent::keyRelease, &record);
    }
}

}  // namespace qv::javaPeers
