// Shows String and HorizontalAlignment on the widget of a control.
#include "peers/native/controls/word_wrap.h"
#include "platform/window/text/glyphs.h"

#include "peers/native/controls/control_record.h"

#include <Xm/RowColumn.h>
#include <Xm/Text.h>

using namespace qv::native;
using Style = UicontrolStyle;

namespace {

std::string joined(const NStrings& strings, char separator) {
    std::string text;
    for (int i = 0; i < strings.getCount(); ++i) {
        if (i > 0) text += separator;
        text += strings.getStringAt(i);
    }
    return validUtf8(text);
}

XmTextPosition countCharacters(std::string_view utf8) {
    return std::ranges::count_if(utf8, [](char byte) { return (byte & 0xC0) != 0x80; });
}

// Asked of the field itself, the toolkit names it also when the figure has the keyboard.
bool hasKeyboard(const UicontrolWsd& record) {
    const ZjrXWindow* window = record.window();
    return window && XtGetKeyboardFocusWidget(window->shell) == record.main;
}

// Replaces only what differs, as the toolkit breaks all lines after a change again: a log grows quickly.
void showText(const UicontrolWsd& record, std::string_view shown, const std::string& text) {
    const auto startsCharacter = [&](size_t at) { return at >= text.size() || (text[at] & 0xC0) != 0x80; };
    const size_t shorter = std::min(shown.size(), text.size());
    size_t start = std::ranges::mismatch(shown, text).in2 - text.begin(), end = 0;
    while (start > 0 && !startsCharacter(start)) --start;
    while (end < shorter - start && shown[shown.size() - 1 - end] == text[text.size() - 1 - end]) ++end;
    while (!startsCharacter(text.size() - end)) --end;
    const XmTextPosition from = countCharacters(shown.substr(0, start));
    const XmTextPosition to = from + countCharacters(shown.substr(start, shown.size() - end - start));
    XmTextClearSelection(record.main, CurrentTime);
    ZJR_SetText(record.main, from, to, text.substr(start, text.size() - end - start));
    XmTextSetInsertionPosition(record.main, hasKeyboard(record) ? XmTextGetLastPosition(record.main) : 0);
}

void setEditText(const UicontrolWsd& record, const NStrings& strings) {
    const std::string shown = textOfWidget(record.main), text = joined(strings, '\n');
    if (text == shown || joined(strings, '|') == shown) return;
    showText(record, shown, text);
    forgetEditOf(record);
}

}  // namespace

std::string qv::native::textOfWidget(Widget widget) {
    const std::unique_ptr<char, Releaser<XtFree>> text(XmTextGetString(widget));
    return text ? text.get() : "";
}

// What is typed after Tab takes the place of a line, as in other forms. A field that has the keyboard keeps its caret.
void qv::native::giveKeyboardTo(GObject_tag* control, Entry entry) {
    UicontrolWsd* record = widgetsOf(control);
    if (record && record->style == Style::edit && !hasKeyboard(*record)) {
        record->isTabSelection = entry == Entry::byTab && !record->control().takesSeveral();
        if (record->isTabSelection)
            ZJR_SelectText(record->main);
        else
            ZJR_AppendToText(record->main);
    }
    ZJR_GiveKeyboardTo(ui_GetControlWidget(control));
}

WidgetArguments qv::native::alignmentResource(const UicontrolWsd& record) {
    const int alignment = record.control().horizontalAlignment;
    return {{XmNalignment, alignment == H_LEFT    ? XmALIGNMENT_BEGINNING
                           : alignment == H_RIGHT ? XmALIGNMENT_END
                                                  : XmALIGNMENT_CENTER}};
}

namespace {

// A label centres its lines, so the bottom margin takes up whatever room they leave.
WidgetArguments layOutStaticText(const UicontrolWsd& record, const NStrings& strings) {
    constexpr int margin = staticTextMargin;
    if (!record.font) return {};
    const int lineHeight = std::max(record.font->ascent + record.font->descent, 1);
    const int room = record.place.width - 2 * margin, height = record.place.height;
    const size_t mostLines = std::max(height / lineHeight, 1);
    Display* display = ZJR_GetRootDisplayInfo()->getXDisplay();
    const auto fitsAsDrawn = [&](std::string_view text) {
        XGlyphInfo size;
        constexpr size_t longest = 2000;  // more might overflow the 16 bits of a width
        if (text.size() > longest) return false;
        XftTextExtentsUtf8(display, record.font, reinterpret_cast<const FcChar8*>(text.data()), int(text.size()),
                           &size);
        return size.xOff >= 0 && size.xOff <= room;
    };

    // Without a display, Extent measures without hinting. A control of that size must not wrap for a pixel or two.
    DeviceFont* font = uicontrolGetDeviceFont(record.owner.record());
    constexpr int unitsPerPixel = 64;
    NStrings lines;
    for (int i = 0; i < strings.getCount() && size_t(lines.getCount()) < mostLines; ++i) {
        const std::string paragraph = validUtf8(svXlate(strings.getStringAt(i)));
        if (measureRun(font, paragraph) / unitsPerPixel <= room)
            lines.append(paragraph.c_str());
        else
            for (const std::string_view line : wrapWords(paragraph, fitsAsDrawn, mostLines - lines.getCount()))
                lines.append(std::string(line).c_str());
    }
    const int above = std::max(margin, accentsAbove(font, lines.getStringAt(0)));
    const int spare = std::max(height - std::max(lines.getCount(), 1) * lineHeight, 0), top = std::min(spare, above);
    return WidgetArguments{{XmNmarginTop, top}, {XmNmarginBottom, spare - top}}.addLabel(XmNlabelString,
                                                                                         joined(lines, '\n'));
}

}  // namespace

WidgetArguments qv::native::labelResources(const UicontrolWsd& record, const NStrings& strings) {
    switch (record.style) {
        case Style::pushbutton:
        case Style::radiobutton:
        case Style::checkbox:
        case Style::togglebutton: {
            // Never empty: the toolkit makes room for the box beside a label without height, and later keeps the room.
            const std::string label = svXlate(strings.getStringAt(0));
            return WidgetArguments().addLabel(XmNlabelString, label.empty() ? " " : label);
        }
        case Style::text:
            return layOutStaticText(record, strings);
        default:
            return {};
    }
}

void qv::native::showStrings(UicontrolWsd& record, const NStrings& strings) {
    if (record.style == Style::edit) setEditText(record, strings);
    if (record.style == Style::listbox && record.shown) setListItems(record, strings);
    if (record.style == Style::popupmenu) {
        ui_BuildPopupMenuItems(record, strings);
        ui_ChangeControlValue(record.owner.record());
    }
}

void ui_ChangeControlTextAlign(GObject_tag* object) {
    const UicontrolWsd* record = widgetsOf(object);
    if (!record) return;
    const WidgetArguments resources = alignmentResource(*record);
    if (record->style != Style::popupmenu || record->pending) return record->set(resources);
    for (const Widget item : popupItems(*record)) resources.applyTo(item);
    resources.applyTo(XmOptionButtonGadget(record->main));
    layOutPopupMenu(*record);
}
