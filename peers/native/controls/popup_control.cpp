// A popup menu control: an option menu, whose button shows the chosen item, and the pulldown with all items.
#include "peers/native/controls/control_record.h"
#include "peers/native/menus/large_menus.h"

#include <X11/IntrinsicP.h>
#include <Xm/PushB.h>
#include <Xm/RowColumn.h>

namespace qv::native {
namespace {

// The toolkit numbers the children of a menu in 16 bits, and the old items count until they are disposed of.
constexpr int mostItems = 4000;

WidgetArguments menuResources(const UicontrolWsd& record) {
    WidgetArguments resources = colorResources(record);
    resources.addFont(fittingFont(record), ZJR_WidgetToDisplayInfo(record.main));
    return resources.add(alignmentResource(record)).add(XmNshadowThickness, shadowThickness);
}

// An item has a single line.
std::string textOfItem(const NStrings& strings, intptr_t position) {
    std::string label = svXlate(strings.getStringAt(static_cast<int>(position - 1)));
    std::ranges::replace(label, '\n', ' ');
    return label;
}

}  // namespace

MotifString labelOf(Widget widget) { return {resourceOf<XmString>(widget, XmNlabelString), XmStringFree}; }

bool hasLabel(Widget widget, const MotifString& label) {
    return XmStringByteCompare(labelOf(widget).get(), label.get());
}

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
        WidgetArguments().addLabel(XmNlabelString, textOfItem(strings, position)).applyTo(item);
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
    resources.add(XmNpacking, XmPACK_NONE);  // see layOutPopupMenu
    const Widget pulldown = resources.create(XmCreatePulldownMenu, window->work, "PopopMenu");
    // Not when the button is pressed: the menu stays away when another click has followed or the pointer is grabbed.
    XtAddCallback(XtParent(pulldown), XmNpopupCallback, HandleOptionMenuPopup, window);
    XtAddCallback(XtParent(pulldown), XmNpopdownCallback, HandleOptionMenuPopdown, window);
    record.set({{XmNsubMenuId, pulldown}});
}

void disconnectPopupMenu(const UicontrolWsd& record) {
    if (XtIsManaged(pulldownOf(record))) HandleOptionMenuPopdown(record.main, record.window(), nullptr);
    XtRemoveCallback(XtParent(pulldownOf(record)), XmNpopupCallback, HandleOptionMenuPopup, record.window());
    XtRemoveCallback(XtParent(pulldownOf(record)), XmNpopdownCallback, HandleOptionMenuPopdown, record.window());
    for (const Widget item : popupItems(record)) XtRemoveAllCallbacks(item, XmNactivateCallback);
}

// Items are kept and get new labels, since making them takes long.
void ui_BuildPopupMenuItems(UicontrolWsd& record, const NStrings& strings) {
    std::vector<Widget> items = popupItems(record);
    const size_t count = std::clamp(strings.getCount(), 1, mostItems), kept = std::min(items.size(), count);
    XtUnmanageChildren(items.data() + kept, static_cast<Cardinal>(items.size() - kept));
    for (size_t k = kept; k < items.size(); ++k) XtDestroyWidget(items[k]);
    items.resize(count);

    const WidgetArguments resources = menuResources(record);
    for (size_t k = 0; k < count; ++k) {
        const std::string label = textOfItem(strings, k + 1);
        if (k >= kept) {
            items[k] = WidgetArguments(resources)
                           .addLabel(XmNlabelString, label)
                           .create(XmCreatePushButton, pulldownOf(record), "item");
            XtAddCallback(items[k], XmNactivateCallback, onPopupItem, &record);
            keepOnScreen(items[k]);
        } else if (!hasLabel(items[k], motifString(label))) {
            WidgetArguments().addLabel(XmNlabelString, label).applyTo(items[k]);
        }
        ZJR_SetWidgetUserData(items[k], reinterpret_cast<void*>(k + 1));
    }
    XtManageChildren(items.data() + kept, static_cast<Cardinal>(count - kept));
}

// The toolkit would size the button by the widest item. Here the button fills the control, and each item is as large. A
// menu does not scroll, so what would not fit on the screen stands in further columns.
void layOutPopupMenu(const UicontrolWsd& record) {
    const int width = record.place.width, height = record.place.height;
    const std::vector<Widget> items = popupItems(record);
    const Widget pulldown = pulldownOf(record), button = XmOptionButtonGadget(record.main);
    // The toolkit widens these margins until they leave the label no room at all.
    WidgetArguments{{XmNmarginTop, 0}, {XmNmarginBottom, 0}}.applyTo(button);

    const int count = std::max(static_cast<int>(items.size()), 1), itemWidth = std::max(width - 2 * shadowThickness, 1);
    const int mostRows = std::max((HeightOfScreen(XtScreen(pulldown)) - 2 * shadowThickness) / height, 1);
    const int columns = (count + mostRows - 1) / mostRows, rows = (count + columns - 1) / columns;
    const auto along = [](int cells, int size) { return saturate<int16_t>(double(cells) * size + shadowThickness); };
    const Dimension menuWidth = along(columns, itemWidth) + shadowThickness,
                    menuHeight = along(rows, height) + shadowThickness;
    XtResizeWidget(XtParent(pulldown), menuWidth, menuHeight, 0);
    XtResizeWidget(pulldown, menuWidth, menuHeight, 0);
    for (int k = 0; k < static_cast<int>(items.size()); ++k)
        XtConfigureWidget(items[k], along(k / rows, itemWidth), along(k % rows, height), itemWidth, height, 0);
    XtConfigureWidget(record.main, record.place.x, record.place.y, width, height, 0);
    XtConfigureWidget(button, 0, 0, width, height, 0);
}

}  // namespace qv::native
