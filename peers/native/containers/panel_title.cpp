// The uicontrol that shows the title of a native panel. Every set of it runs listeners, which may delete both.
#include "include/figures.h"
#include "include/property_access.h"
#include "include/property_values.h"
#include "object_model/object_creation.h"
#include "object_model/properties/class_property_map.h"
#include "object_model/properties/defaults.h"
#include "object_model/properties/engine.h"
#include "peers/native/containers/panel_border.h"
#include "peers/native/containers/panel_display_manager.h"
#include "platform/window/window.h"
#include "ui/common/component.h"
#include "ui/controls/control_display_manager.h"

using qv::panelOf;

namespace {

constexpr int titleIndent = 10;   // pixels from the side of the inner rectangle
constexpr int extentPadding = 4;  // pixels by which the title is lower than its control's Extent

UIPanelNativeDisplayManager* nativeManagerOf(GObject_tag* panel) {
    return dynamic_cast<UIPanelNativeDisplayManager*>(getDisplayManager(panel));
}

// Sets properties, and does nothing once the object has been deleted.
struct Setter {
    const qv::ObjectRef object;
    void operator()(const char* name, int value) const {
        if (object) goSetInt(object.get(), name, value);
    }
    void operator()(const char* name, double value) const {
        if (object) goSetDouble(object.get(), name, value);
    }
    void operator()(const char* name, const void* value) const {
        if (object) goSetPointer(object.get(), name, const_cast<void*>(value));
    }
};

std::optional<zevraRect> rectProperty(const qv::ObjectRef& object, const char* name) {
    auto* value = object ? static_cast<zevraRect*>(goGetPointer(object.get(), name)) : nullptr;
    if (!value || !object) return std::nullopt;
    const zevraRect rect = *value;
    goReleasePointer(object.get(), name, value);
    return rect;
}

zevraRect fromPixels(const zevraRect& pixels, int units, GObject_tag* panel) {
    UnitPos position(pixels, UNITS_PIXELS);
    setUnitPosUnits(gf_window(get_parent_figure(panel)), &position, units, getUiContainerInnerPixelPosition(panel));
    return position.rect;
}

// Returns a Position in pixels, relative to the inner rectangle. The title's outer edge lies on the panel's.
zevraRect titlePlace(qv::TitlePosition where, const zkrect& outer, const zkrect& inner, const zkrect& title) {
    using enum qv::TitlePosition;
    const double width = title.right - title.left, height = title.bottom - title.top;
    const int innerWidth = inner.right - inner.left;
    double x = titleIndent;
    if (where == centerTop || where == centerBottom) x = innerWidth / 2 - 0.5 * width;
    if (where == rightTop || where == rightBottom) x = innerWidth - width - titleIndent;
    const double y = qv::isAtTop(where) ? inner.bottom - outer.top - height + 1 : 1 - (outer.bottom - inner.bottom);
    return {x, y, width, height};
}

}  // namespace

void UipanelPositionTitle(WinRec*, GObject_tag* panel) {
    UIPanelNativeDisplayManager* manager = nativeManagerOf(panel);
    const DisplayManager::Use use(manager);
    if (manager) manager->positionTitle();
}

void UipanelOffsetBorderForTitle(GObject_tag* panel, zkrect* border) {
    if (const UIPanelNativeDisplayManager* manager = nativeManagerOf(panel)) manager->offsetBorderForTitle(border);
}

GObject_tag* UIPanelNativeDisplayManager::getTitleControl() {
    if (!titleControl_ && goIsLiveObject(getObject())) createTitleControl();
    return titleControl_.get();
}

void UIPanelNativeDisplayManager::createTitleControl() {
    const auto prepare = [this](GObject_tag* control) {
        // Stored first: a CreateFcn that changes the panel would otherwise make the next one, and so on without end.
        titleControl_ = qv::ObjectRef(control);
        const Setter set{titleControl_};
        set("Visible", 0);
        set("Style", static_cast<int>(UicontrolStyle::text));
        set("Serializable", 0);
        set("HandleVisibility", HANDLE_HIDDEN);
        set("HitTest", 0);
        set("Units", UNITS_PIXELS);
        set("FontUnits", dqFont::points);
    };
    // The title looks like a part of the panel, whatever the defaults for controls are.
    const qv::InheritsOnly callbacks(
        [](const DefaultNode& held) { return held.record->dataType == qv::DataType::callback; });
    qv::createObject({.classId = UICONTROL_object,
                      .defaultParent = qv::uiDefaultParent,
                      .draw = qv::Draw::never,
                      .prepare = prepare,
                      .candidate = getObject()},
                     0, nullptr);
}

void UIPanelNativeDisplayManager::setTitleControl(GObject_tag* control) {
    if (control == titleControl_.get()) return;
    const qv::ObjectRef previous = std::exchange(titleControl_, qv::ObjectRef(control));
    if (previous) qbdDestroyObject(previous.get());
}

void UIPanelNativeDisplayManager::updateTitle() {
    GObject_tag* panel = getObject();
    if (!panel || !gf_window(get_parent_figure(panel))) return;
    if (panelOf(panel).title.getCount() == 0) return Setter{titleControl_}("Visible", 0);
    if (!getTitleControl() || !getObject()) return;

    // Copies, because listeners may change the panel between two sets.
    qv::referPanelFontToHeight(panel);
    const dqFont font = *uipanelGetFont(panel);
    const NStrings lines = panelOf(panel).title;
    const ColorPtr foreground(copy_ColorPtr(uipanelGetForegroundColor(panel)));
    const Color_tag* ownBackground = uicontainerGetBackgroundColor(panel);
    const ColorPtr background(ownBackground ? copy_ColorPtr(ownBackground) : nullptr);

    const Setter set{titleControl_};
    set("FontSize", uipanelGetFontSizeInUnits(panel, dqFont::points));
    set("FontAngle", font.getAngle());
    set("FontWeight", font.getWeight());
    set("FontName", font.getName());
    set("String", &lines);
    sizeTitleToText();
    set("ForegroundColor", foreground.get());
    if (background) set("BackgroundColor", background.get());
    if (hasTitleControl() && !panel->visible) showContainerChild(titleControl_.get(), 0);
}

// Without a set event: positionTitle moves the widget when the panel is drawn next.
void UIPanelNativeDisplayManager::sizeTitleToText() {
    const std::optional<zevraRect> extent = rectProperty(titleControl_, "Extent");
    std::optional<zevraRect> position = rectProperty(titleControl_, "Position");
    const int units = titleControl_ ? goGetInt(titleControl_.get(), "Units") : 0;
    if (!extent || !position || !hasTitleControl()) return;
    narrowedTo_ = 0;
    position->width = extent->width;
    position->height = extent->height - fromPixels({1, 1, 0, extentPadding}, units, getObject()).height;
    PropertyRecord* record = nullptr;
    qv::classMapLookup(*titleControl_.get()->propertyMap, "Position", &record);
    qv::storeValue(record, titleControl_.get(), &*position, qv::Asker::dictionary);
}

// For the panel's inner rectangle the title is measured within the whole panel. Its font must not follow that height
// too: it would change to and fro without end.
zkrect UIPanelNativeDisplayManager::titleRect() const {
    GObject_tag* title = titleControl_.get();
    if (!gf_window(get_parent_figure(title))) return {};
    return qv::uiPixelRect(title, qv::ui::componentOf(title).position);
}

void UIPanelNativeDisplayManager::offsetBorderForTitle(zkrect* border) const {
    if (!showsTitle()) return;
    const zkrect title = titleRect();
    const int half = (title.bottom - title.top + 1) / 2;
    const bool isAtTop = qv::isAtTop(panelOf(getObject()).titlePosition);
    *border = qv::shrunk(*border, isAtTop ? half : 0, isAtTop ? 0 : half, 0);
}

// A page shows no controls, and its finer pixels must not get into the title's font and Position.
bool UIPanelNativeDisplayManager::mayPlaceTitle() const {
    return hasTitleControl() && get_parent_figure(titleControl_.get()) &&
           !wm_GetPrintingFlag(gf_window(get_parent_figure(getObject())));
}

void UIPanelNativeDisplayManager::fitTitleToHeight() {
    if (!mayPlaceTitle()) return;
    GObject_tag* panel = getObject();
    qv::referPanelFontToHeight(panel);
    if (uipanelGetFontUnits(panel) != dqFont::normalized) return;
    // Each set requests a redraw, so an unchanged size is not set.
    const double size = uipanelGetFontSizeInUnits(panel, dqFont::points);
    if (size <= 0 || size == goGetDouble(titleControl_.get(), "FontSize")) return;
    Setter{titleControl_}("FontSize", size);
    sizeTitleToText();
}

void UIPanelNativeDisplayManager::positionTitle() {
    if (!mayPlaceTitle()) return;
    fitTitleToHeight();
    GObject_tag* panel = getObject();
    const std::optional<zevraRect> before = rectProperty(titleControl_, "Position");
    const int units = titleControl_ ? goGetInt(titleControl_.get(), "Units") : 0;
    if (!hasTitleControl()) return;
    const zkrect outer = *getUiContainerPixelPosition(panel), inner = *getUiContainerInnerPixelPosition(panel);
    const int room = std::max(inner.right - inner.left - 2 * titleIndent, 1);
    if (narrowedTo_ != 0 && narrowedTo_ != room) sizeTitleToText();
    if (!hasTitleControl()) return;
    zkrect title = titleRect();
    if (title.right - title.left > room) title.right = title.left + (narrowedTo_ = room);
    const zevraRect place = fromPixels(titlePlace(panelOf(panel).titlePosition, outer, inner, title), units, panel);
    const Setter set{titleControl_};
    if (place != before) set("Position", &place);
    if (showsTitle()) set("Visible", 1);
}
