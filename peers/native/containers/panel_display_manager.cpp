/*
 * Draws a panel as a container with a border and a title, and keeps room for both when the inside
 * is measured. Window and Z-buffer drawing take the same path: placeTitle, then borderRect, then
 * drawBorder with the matching kind of PanelBorder. The title has to come first, because the
 * border's rectangle depends on it and because placing it may delete the panel. The base class
 * looks after the background color in render and unrender, and changeOwnColors after the others.
 */
#include "peers/native/containers/panel_display_manager.h"

#include "include/figures.h"
#include "object_model/listeners/fixed_color.h"
#include "object_model/object_deletion.h"
#include "peers/native/containers/panel_border.h"
#include "platform/core/saturate.h"
#include "ui/display_managers/display_manager_factory.h"

using qv::panelOf;

namespace {

class TitleHandleListener final : public QBListener {
public:
    bool eventFired(QBEvent*) override {
        // Shared by the listeners of all panels, so the warning appears once and not once per
        // panel. The flag is set before the warning is given, so a read of TitleHandle during the
        // warning does not repeat it.
        static bool hasWarned = false;
        if (!std::exchange(hasWarned, true))
            dqWarningMsgIdAndTxt("ZEVRA:Uipanel:HiddenImplementation",
                                 "The implementation of title may change in a future release.");
        return true;
    }
};

int bandWidth(qv::Panel& panel) { return qv::saturate<int>(qv::inDevicePixels(&panel, panel.borderWidth)); }

// Has to agree with the bands that drawBorders paints: a band of 3 pixels gives 6 for the etched
// types, 3 for the beveled ones and the line, and 0 for none. The product is 64-bit because a
// saturated width would overflow when doubled.
int64_t borderInset(qv::Panel& panel) {
    if (panel.borderType == BorderType::none) return 0;
    const bool hasTwoBands = panel.borderType == BorderType::etchedIn || panel.borderType == BorderType::etchedOut;
    return int64_t{bandWidth(panel)} * (hasTwoBands ? 2 : 1);
}

const qv::DisplayManagerEntry entry(qv::Toolkit::native, &UIPANEL_object, qv::newManager<UIPanelNativeDisplayManager>);

}  // namespace

void UIPanelNativeDisplayManager::render(DisplayManager* parent) {
    UIContainerNativeDisplayManager::render(parent);
    changeOwnColors(allocateFixedColor);
    // Comes last, once the colors have been allocated.
    updateTitle();
}

void UIPanelNativeDisplayManager::unrender(DisplayManager* parent) {
    UIContainerNativeDisplayManager::unrender(parent);
    changeOwnColors(deallocateFixedColor);
}

// Leaves out the background color, which the base class allocates and deallocates by itself.
void UIPanelNativeDisplayManager::changeOwnColors(void (*change)(GObject_tag*, Color_tag*)) {
    qv::Panel& panel = panelOf(getObject());
    for (const ColorPtr* color : {&panel.foregroundColor, &panel.shadowColor, &panel.highlightColor})
        change(&panel, color->get());
}

void UIPanelNativeDisplayManager::colorChanged(const char* property) {
    allocateColorOf(property);
    updateTitle();
}

void UIPanelNativeDisplayManager::draw(GObject_tag* panel, int, TransformedData*, void*) {
    // placeTitle stands last, so a hidden panel or one without a window does not have its title
    // placed.
    if (!panel->visible || !gf_window(get_parent_figure(panel)) || !placeTitle()) return;
    // From here on the panel is reached through getObject(). The base class's draw is not called,
    // as the border fills the background too.
    const zkrect place = borderRect();
    const Clip clip(panel, place);
    drawBorder(uipanel::PaintersPanelBorder(place, clip.window));
}

void UIPanelNativeDisplayManager::drawZBuffer(GObject_tag* panel, TransformedData*, RenderBuffer* buffer) {
    if (!panel->visible || !placeTitle()) return;
    drawBorder(uipanel::ZBufferPanelBorder(borderRect(), buffer));
}

// Before the border, which leaves room for the title. Returns false when a listener has deleted the panel.
bool UIPanelNativeDisplayManager::placeTitle() {
    UipanelPositionTitle(gf_window(get_parent_figure(getObject())), getObject());
    // Also false without a window, which drawZBuffer does not test for itself.
    return getObject() && gf_window(get_parent_figure(getObject()));
}

zkrect UIPanelNativeDisplayManager::borderRect() const {
    // Works on a copy, so the offset for the title does not change the container's own position.
    zkrect place = *getUiContainerPixelPosition(getObject());
    UipanelOffsetBorderForTitle(getObject(), &place);
    return place;
}

void UIPanelNativeDisplayManager::drawBorder(uipanel::PanelBorder&& border) {
    qv::Panel& panel = panelOf(getObject());
    // Each color is allocated before the border receives it. The width also has to be set before
    // drawBorders, since it fixes the points of the bands.
    allocateFixedColor(&panel, panel.backgroundColor.get());
    changeOwnColors(allocateFixedColor);
    border.setWidth(bandWidth(panel));
    border.setBackgroundColor(panel.backgroundColor.get());
    border.setHighlightColor(panel.highlightColor.get());
    border.setShadowColor(panel.shadowColor.get());
    border.drawBorders(panel.borderType);
}

// The title takes the place of the band on its side, even while it has no text.
void UIPanelNativeDisplayManager::adjustInnerRect(zkrect* rect) {
    qv::Panel& panel = panelOf(getObject());
    const int64_t inset = borderInset(panel);
    int64_t top = inset, bottom = inset;
    // With an etched border of 2 pixels the inset is 4. A title 15 high at the top turns a
    // rectangle 200 wide and 100 high into one from (4, 15) to (196, 96).
    if (showsTitle()) {
        const zkrect title = titleRect();
        (qv::isAtTop(panel.titlePosition) ? top : bottom) = title.bottom - title.top;
    }
    *rect = qv::shrunk(*rect, top, bottom, inset);
}

void UIPanelNativeDisplayManager::installChildListeners(void* clientData) {
    ContainerDisplayManager::installChildListeners(clientData);
    // Created only if there is none yet. The source is given a bare pointer, and the manager stays
    // the owner.
    if (!titleHandleListener_) titleHandleListener_ = std::make_unique<TitleHandleListener>();
    QBInterface* source = getObject()->qbi;
    source->addListener(source->getProperty("TitleHandle"), QBPropInfo::propertyPreGetEvent(),
                        titleHandleListener_.get());
}

void UIPanelNativeDisplayManager::objectDestroyed(QBInterface* source, void* clientData) {
    ContainerDisplayManager::objectDestroyed(source, clientData);
    // Freed only after the base class has dealt with the destruction of the object that the
    // listener was added to.
    titleHandleListener_.reset();
}

void UIPanelNativeDisplayManager::childRemoved(QBInterface* child, void* clientData) {
    // Restacking also takes the child out of the panel, but the title control is still in use
    // then, so only a real removal forgets it.
    if (child == titleControl_.interface() && !qv::isBeingRestacked(child)) titleControl_ = {};
    ContainerDisplayManager::childRemoved(child, clientData);
}

UIContainerNativeDisplayManager::VisibleProperties UIPanelNativeDisplayManager::visibleProperties() const {
    // Replaces the base list. The font properties and the title's position are in it because they
    // change the room the title takes, and with it the border.
    static constexpr const char* names[] = {"BackgroundColor", "BorderType",  "BorderWidth",   "FontAngle",
                                            "FontName",        "FontSize",    "FontWeight",    "ForegroundColor",
                                            "HighlightColor",  "ShadowColor", "Parent",        "Position",
                                            "Title",           "TitleHandle", "TitlePosition", "Visible"};
    return {names, "ZEVRA:Uipanel:InternalError"};
}

std::unique_ptr<ContainerDisplayManagerImpl> UIPanelNativeDisplayManager::createLayoutImpl() {
    return std::make_unique<UIPanelDisplayManagerImpl>();
}
