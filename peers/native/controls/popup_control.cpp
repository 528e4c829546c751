// A popup menu control: an option menu, whose button shows the chosen item, and the pulldown with all items.
#include "peers/native/controls/control_record.h"

#include <X11/IntrinsicP.h>
#include <Xm/PushB.h>
#include <Xm/RowColumn.h>

namespace qv::native {
namespace {

// The toolkit numbers the children of a menu in 16 bits, and the old items count until they are disposed of.
constexpr int mostItems = 4000;

WidgetArguments menuResources(const UicontrolWsd& record) {
    WidgetArguments resources = colorResources(record);
    resources.addFont(uicontrolGetDeviceFont(record.owner.record()), ZJR_WidgetToDisplayInfo(record.main));
    return resources.add(XmNshadowThickness, shadowThickness);
}

}  // namespace

Widget pulldownOf(const UicontrolWsd& record) { return resourceOf<Widget>(record.main, XmNsubMenuId); }

// Old items are unmanaged, and remain until the toolkit has handled the current event.
std::vector<Widget> popupItems(const UicontrolWsd& record) {
    std::vector<Widget> items = childrenOfWidget(pulldownOf(record));
    std::erase_if(items, [](Widget item) { return !XtIsManaged(item); });
    return items;
}

// In a menu with more strings than items, the last item is relabelled to show any later string.
Widget popupItemAt(const UicontrolWsd& record, int position) {
    const std::vector<Widget> items = popupItems(record);
    if (position < 1 || items.empty()) return nullptr;
    const Widget item = items[std::min<size_t>(position, items.size()) - 1];
    if (const NStrings& strings = record.control().string; position >= mostItems && position <= strings.getCount()) {
        WidgetArguments().addLabel(XmNlabelString, svXlate(strings.getStringAt(position - 1))).applyTo(item);
        ZJR_SetWidgetUserData(item, reinterpret_cast<void*>(intptr_t{position}));
    }
    return item;
}

void completePopupMenu(UicontrolWsd& record, const WidgetArguments& common) {
    ZjrXWindow* window = record.window();
    XtUnmanageChild(XmOptionLabelGadget(record.main));
    const Widget button = XmOptionButtonGadget(record.main);
    WidgetArguments(common)
        .add(menuResources(record))
        .add(XmNmarginWidth, 2)
        .add(XmNnavigationType, XmNONE)
        .applyTo(button);

    WidgetArguments resources = menuResources(record);
    resources.add(XmNvisual, window->display->getVisual());
    if (window->colormap) resources.add(XmNcolormap, window->colormap);
    const Widget pulldown = resources.create(XmCreatePulldownMenu, window->work, "PopopMenu");
    // Not when the button is pressed: the menu stays away when another click has followed or the pointer is grabbed.
    XtAddCallback(XtParent(pulldown), XmNpopupCallback, HandleOptionMenuPopup, window);
    XtAddCallback(XtParent(pulldown), XmNpopdownCallback, HandleOptionMenuPopdown, window);
    record.set({{XmNsubMenuId, pulldown}});
    ui_ChangeControlString(record.owner.record(), &record.control().string);
}

void disconnectPopupMenu(const UicontrolWsd& record) {
    if (XtIsManaged(pulldownOf(record))) HandleOptionMenuPopdown(record.main, record.window(), nullptr);
    XtRemoveCallback(XtParent(pulldownOf(record)), XmNpopupCallback, HandleOptionMenuPopup, record.window());
    XtRemoveCallback(XtParent(pulldownOf(record)), XmNpopdownCallback, HandleOptionMenuPopdown, record.window());
    for (const Widget item : popupItems(record)) XtRemoveAllCallbacks(item, XmNactivateCallback);
}

void ui_BuildPopupMenuItems(UicontrolWsd& record, const NStrings& strings) {
    std::vector<Widget> old = popupItems(record);
    XtUnmanageChildren(old.data(), static_cast<Cardinal>(old.size()));
    for (const Widget item : old) XtDestroyWidget(item);

    const WidgetArguments resources = menuResources(record);
    std::vector<Widget> items;
    for (intptr_t position = 1; position <= std::clamp(strings.getCount(), 1, mostItems); ++position) {
        WidgetArguments own = resources;
        own.addLabel(XmNlabelString, svXlate(strings.getStringAt(static_cast<int>(position - 1))));
        const Widget item = items.emplace_back(own.create(XmCreatePushButton, pulldownOf(record), "item"));
        ZJR_SetWidgetUserData(item, reinterpret_cast<void*>(position));
        XtAddCallback(item, XmNactivateCallback, onPopupItem, &record);
    }
    XtManageChildren(items.data(), static_cast<Cardinal>(items.size()));
}

// The toolkit would size the button by the widest item. Here the button fills the control, and each item is as large.
void layOutPopupMenu(const UicontrolWsd& record) {
    const Dimension width = record.place.width, height = record.place.height;
    const std::vector<Widget> items = popupItems(record);
    const Widget pulldown = pulldownOf(record), button = XmOptionButtonGadget(record.main);
    // The toolkit widens these margins until they leave the label no room at all.
    WidgetArguments{{XmNmarginTop, 0}, {XmNmarginBottom, 0}}.applyTo(button);
    const Dimension total = saturate<int16_t>(double(items.size()) * height + 2 * shadowThickness);
    XtResizeWidget(XtParent(pulldown), width, total, 0);
    XtResizeWidget(pulldown, width, total, 0);
    for (size_t k = 0; k < items.size(); ++k)
        XtConfigureWidget(items[k], shadowThickness, saturate<int16_t>(double(k) * height + shadowThickness),
                          std::max(width - 2 * shadowThickness, 1), height, 0);
    XtConfigureWidget(record.main, record.place.x, record.place.y, width, height, 0);
    XtConfigureWidget(button, 0, 0, width, height, 0);
}

}  // namespace qv::native
