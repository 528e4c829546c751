// Names of keys with the codes that key events carry.
#include <array>

#include "object_model/values/conversion.h"
#include "platform/window/events/events.h"

namespace {

// A key's code is its index in this list, except for the six navigation keys.
constexpr const char* names[] = {
    "0",
    "1",
    "2",
    "3",
    "4",
    "5",
    "6",
    "7",
    "8",
    "9",
    "a",
    "b",
    "c",
    "d",
    "e",
    "f",
    "g",
    "h",
    "i",
    "j",
    "k",
    "l",
    "m",
    "n",
    "o",
    "p",
    "q",
    "r",
    "s",
    "t",
    "u",
    "v",
    "w",
    "x",
    "y",
    "z",
    "escape",
    "f1",
    "f2",
    "f3",
    "f4",
    "f5",
    "f6",
    "f7",
    "f8",
    "f9",
    "f10",
    "f11",
    "f12",
    "f13",
    "f14",
    "f15",
    "f16",
    "f17",
    "f18",
    "f19",
    "f20",
    "f21",
    "f22",
    "f23",
    "f24",
    "numlock",
    "numpad0",
    "numpad1",
    "numpad2",
    "numpad3",
    "numpad4",
    "numpad5",
    "numpad6",
    "numpad7",
    "numpad8",
    "numpad9",
    "add",
    "divide",
    "multiply",
    "subtract",
    "decimal",
    "separator",
    "leftarrow",
    "rightarrow",
    "uparrow",
    "downarrow",
    "pageup",
    "pagedown",
    "home",
    "end",
    "insert",
    "delete",
    "pause",
    "scrolllock",
    "sysreq",
    "printscreen",
    "backspace",
    "tab",
    "linefeed",
    "return",
    "space",
    "shift",
    "capslock",
    "control",
    "alt",
    "command",
    "clear",
    "execute",
    "help",
    "cancel",
    "select",
    "windows",
    "applications",
    "backquote",
    "hyphen",
    "equal",
    "backslash",
    "leftbracket",
    "rightbracket",
    "semicolon",
    "quote",
    "comma",
    "period",
    "slash",
};
constexpr int pageUp = 82;  // index of the first navigation key
constexpr int navigationCodes[] = {85, 86, 82, 83, 87, 84};

constexpr auto entries = [] {
    std::array<PropertyEnumEntry, std::size(names)> made = {};
    for (int i = 0; i < static_cast<int>(made.size()); ++i)
        made[static_cast<size_t>(i)] = {names[i], i, 0, nullptr, nullptr};
    for (size_t i = 0; i < std::size(navigationCodes); ++i) made[pageUp + i].value = navigationCodes[i];
    return made;
}();
static_assert(entries.size() == 120 && entries[pageUp].name == std::string_view("pageup"));

constexpr struct {
    int bit;
    const char* name;
} modifiers[] = {
    {MOD_SHIFT, "shift"},        {MOD_CONTROL, "control"},  {MOD_ALT, "alt"},
    {MOD_CAPS_LOCK, "capslock"}, {MOD_NUM_LOCK, "numlock"}, {MOD_SCROLL_LOCK, "scrolllock"},
};

}  // namespace

const PropertyEnumTable keyNameTable = {static_cast<int>(entries.size()),
                                        const_cast<PropertyEnumEntry*>(entries.data()), nullptr};

dqArray_tag* KeyModifiers_to_Matrix(int bits) {
    int count = 0;
    for (const auto& modifier : modifiers) count += (bits & modifier.bit) != 0;
    dqArray_tag* cell = dqCreateCellMatrix(1, count);
    int place = 0;
    for (const auto& modifier : modifiers)
        if (bits & modifier.bit) dqPutInCell(cell, place++, dqMakeText(modifier.name));
    return cell;
}
