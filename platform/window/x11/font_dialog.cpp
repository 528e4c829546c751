// The font dialog: lists of families, weights and angles, and a field for the size.
#include <Xm/Label.h>
#include <Xm/List.h>
#include <Xm/RowColumn.h>
#include <Xm/TextF.h>

#include <algorithm>
#include <charconv>
#include <cmath>

#include "platform/window/dialogs.h"
#include "platform/window/text/font_files.h"
#include "platform/window/text/fonts.h"
#include "platform/window/x11/modal_dialog.h"

namespace {

// Lets the user choose a font's family, weight, angle and size in a modal dialog. The lists start
// on the font's present values, and their row numbers serve directly as weights and angles. The
// dialog comes back until the size is a positive number or the user cancels, and only then, on
// success, is the caller's font changed.
constexpr int visibleRows = 12;

std::vector<std::string> familiesWith(const std::string& present) {
    std::vector<std::string> names = installedFontFamilies();
    // The present family is added even if it is not installed, so showFontDialog is sure to find
    // it in the result. Sorting must precede unique, which drops only neighbouring duplicates.
    names.insert(names.end(), {present, "Courier", "FixedWidth", "Helvetica", "Times"});
    std::ranges::sort(names);
    names.erase(std::unique(names.begin(), names.end()), names.end());
    return names;
}

Widget makeColumn(Widget row, const std::string& caption) {
    const Widget column = XtVaCreateManagedWidget("column", xmRowColumnWidgetClass, row, nullptr);
    setWidgetLabel(XtVaCreateManagedWidget("caption", xmLabelWidgetClass, column, nullptr), XmNlabelString, caption);
    return column;
}

Widget makeList(Widget row, const char* caption, const std::vector<std::string>& items, int selected) {
    const Widget list = XmCreateScrolledList(makeColumn(row, caption), const_cast<char*>(caption), nullptr, 0);
    XtVaSetValues(list, XmNvisibleItemCount, visibleRows, nullptr);
    fillList(list, items);
    // Motif counts positions from 1, and False keeps callbacks from running.
    XmListSelectPos(list, selected + 1, False);
    XmListSetKbdItemPos(list, selected + 1);
    // Puts the selection near the middle: for row 20 of 40 the top row is 20 - 6 = 14, position
    // 15. Row 38 would give 32, which is limited to 28 so that the last page is full.
    XmListSetPos(list, std::clamp(selected - visibleRows / 2, 0, std::max(0, int(items.size()) - visibleRows)) + 1);
    XtManageChild(list);
    return list;
}

int selectedRow(Widget list, int otherwise) {
    const std::vector<int> rows = selectedRows(list);
    return rows.empty() ? otherwise : rows.front();
}

Widget makeSizeField(Widget row, const dqFont& font) {
    constexpr const char* unitNames[] = {"inches", "centimeters", "normalized", "points", "pixels"};
    const Widget column = makeColumn(row, std::string("Size (") + unitNames[std::clamp(font.getUnits(), 0, 4)] + ")");
    char size[32] = "";
    // The last byte is held back, so the zero from the initializer always ends the text.
    std::to_chars(size, size + sizeof size - 1, font.getSize());
    const Widget field = makeField(column, "size");
    XtVaSetValues(field, XmNcolumns, 8, XmNvalue, size, nullptr);
    return field;
}

std::optional<double> sizeIn(Widget field) {
    std::string text = textOfField(field);
    std::erase(text, ' ');
    double size = 0;
    const char* end = text.data() + text.size();
    // The whole text must be used up, so "12pt" fails. An empty field passes this test but leaves
    // the size at 0, which the next line rejects.
    const bool isNumber = std::from_chars(text.data(), end, size).ptr == end;
    return isNumber && size > 0 && std::isfinite(size) ? std::optional(size) : std::nullopt;
}

}  // namespace

int showFontDialog(WinRec*, bool, dqFont* font, const char* title) {
    if (!displayConnected()) return 0;
    ModalDialog dialog(title ? title : "Font", "OK");
    const Widget row = XtVaCreateManagedWidget("row", xmRowColumnWidgetClass, dialog.contents(), XmNorientation,
                                               XmHORIZONTAL, nullptr);
    fillForm(row);
    const std::vector<std::string> names = familiesWith(font->getName());
    const int name = std::ranges::find(names, font->getName()) - names.begin();
    const Widget families = makeList(row, "Family", names, name);
    // The order of the entries is the numbering of the weights, so "bold" is 3. The angles work
    // the same way.
    const Widget weights = makeList(row, "Weight", {"light", "normal", "demi", "bold"}, font->getWeight());
    const Widget angles = makeList(row, "Angle", {"normal", "italic", "oblique"}, font->getAngle());
    const Widget sizeField = makeSizeField(row, *font);
    dialog.startWithFocusOn(families);

    while (dialog.run()) {
        if (const std::optional<double> size = sizeIn(sizeField)) {
            font->setName(names[selectedRow(families, name)].c_str());
            font->setWeight(selectedRow(weights, font->getWeight()));
            font->setAngle(selectedRow(angles, font->getAngle()));
            font->setSize(*size);
            return 1;
        }
        // Reached only with an unusable size: its text is selected and focused, ready to be typed
        // over.
        ZJR_SelectText(sizeField);
        XmProcessTraversal(sizeField, XmTRAVERSE_CURRENT);
    }
    return 0;
}
