// The items, the selection and the scrolling of a list box. Positions count from 1.
#include <ranges>

#include "peers/native/controls/control_record.h"

#include <Xm/List.h>

using namespace qv::native;

namespace {

int itemCount(const UicontrolWsd& record) { return resourceOf<int>(record.main, XmNitemCount); }

// Scrolls the item to the top, or as far as possible without empty rows below the last item.
void scrollTo(const UicontrolWsd& record, int top) {
    const int lastTop = itemCount(record) - resourceOf<int>(record.main, XmNvisibleItemCount) + 1;
    top = std::max(1, std::min(top, lastTop));
    if (top != resourceOf<int>(record.main, XmNtopItemPosition)) XmListSetPos(record.main, top);  // which draws all
}

UicontrolWsd* listOf(GObject_tag* object) {
    UicontrolWsd* record = widgetsOf(object);
    return record && record->style == UicontrolStyle::listbox ? record : nullptr;
}

}  // namespace

namespace qv::native {

std::vector<double> selectedListItems(const UicontrolWsd& record) {
    const auto* first = resourceOf<unsigned*>(record.main, XmNselectedPositions);
    return {first, first + resourceOf<int>(record.main, XmNselectedPositionCount)};
}

void selectListItems(const UicontrolWsd& record, std::span<const double> values) {
    const int count = itemCount(record);
    std::vector<int> positions;
    for (const double value : values)
        if (const int position = saturate<int>(value); position >= 1 && position <= count)
            positions.push_back(position);
    std::ranges::sort(positions);
    positions.erase(std::unique(positions.begin(), positions.end()), positions.end());

    XmListDeselectAllItems(record.main);
    if (positions.size() > 1 && record.control().takesSeveral())  // one by one would take quadratic time
        record.set({{XmNselectedPositions, positions.data()}, {XmNselectedPositionCount, positions.size()}});
    else if (!positions.empty())
        XmListSelectPos(record.main, positions.front(), False);
}

// The toolkit would take any two quick clicks for a double click on the first item, and ignore where the second is.
void notePressInList(UicontrolWsd& record, int y) {
    const int item = XmListYToPos(record.main, static_cast<Position>(y));
    record.set({{XmNdoubleClickInterval, std::exchange(record.pressedItem, item) == item ? ZJR_GetDblTime() : 0}});
}

// A list that is too low for a row above a scroll bar goes without it. The toolkit would hide the row.
void chooseScrollBars(const UicontrolWsd& record) {
    if (!record.font) return;
    const Widget horizontal = resourceOf<Widget>(record.outer, XmNhorizontalScrollBar),
                 vertical = resourceOf<Widget>(record.outer, XmNverticalScrollBar);
    const int row = record.font->ascent + record.font->descent + 2 * (shadowThickness + 2 * highlightThickness);
    const bool isLow = record.place.height < row + resourceOf<Dimension>(horizontal, XmNheight);
    // Never a horizontal one alone, with which the toolkit crashes.
    const Widget below = isLow ? nullptr : horizontal, beside = isLow && itemCount(record) < 2 ? nullptr : vertical;
    if (resourceOf<Widget>(record.main, XmNhorizontalScrollBar) == below &&
        resourceOf<Widget>(record.main, XmNverticalScrollBar) == beside)
        return;
    if (!below) XmListSetHorizPos(record.main, 0);
    record.set({{XmNhorizontalScrollBar, below}, {XmNverticalScrollBar, beside}});
    if (!below) XtUnmanageChild(horizontal);
    if (!beside) XtUnmanageChild(vertical);
}

void showListValue(const UicontrolWsd& record) {
    selectListItems(record, record.control().values());
    if (!record.control().values().empty()) scrollTo(record, saturate<int>(record.control().firstValue()));
}

// Replaces only the items that differ. The toolkit measures each new item, and draws all for each change that is seen.
void setListItems(UicontrolWsd& record, const NStrings& strings) {
    std::vector<MotifString> owned;
    std::vector<XmString> items;
    for (int i = 0; i < strings.getCount(); ++i)
        items.push_back(owned.emplace_back(motifString(svXlate(strings.getStringAt(i)))).get());

    const std::span shown(resourceOf<XmString*>(record.main, XmNitems), itemCount(record));
    const auto same = [](XmString one, XmString other) { return XmStringByteCompare(one, other); };
    const auto firstOther = std::ranges::mismatch(shown, items, same).in1;
    const auto start = firstOther - shown.begin();
    const auto end = std::ranges::mismatch(std::span(firstOther, shown.end()) | std::views::reverse,
                                           std::span(items).subspan(start) | std::views::reverse, same)
                         .in1.base();
    const int removed = end - firstOther, added = items.size() - (shown.size() - removed);
    const bool hadItems = !shown.empty();
    const int top = resourceOf<int>(record.main, XmNtopItemPosition);
    if (removed > 0) XmListDeleteItemsPos(record.main, removed, start + 1);
    if (added > 0) XmListAddItemsUnselected(record.main, items.data() + start, added, start + 1);
    if (hadItems) {  // the list stays where it was scrolled to
        selectListItems(record, record.control().values());
        scrollTo(record, top);
    } else {
        showListValue(record);
    }
    if (record.pendingListboxTop) ui_SetControlListboxTop(record.owner.record(), *record.pendingListboxTop);
}

}  // namespace qv::native

void ui_SetControlListboxTop(GObject_tag* object, double top) {
    UicontrolWsd* record = listOf(object);
    if (!record) return;
    record->pendingListboxTop = qv::saturate<int>(top);
    if (!record->pending && itemCount(*record) > 0) scrollTo(*record, *std::exchange(record->pendingListboxTop, {}));
}

double ui_GetControlListboxTop(GObject_tag* object) {
    const UicontrolWsd* record = listOf(object);
    if (!record) return -1;
    if (record->pendingListboxTop) return *record->pendingListboxTop;
    return std::max(resourceOf<int>(record->main, XmNtopItemPosition), 1);
}
