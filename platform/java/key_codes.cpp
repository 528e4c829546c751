// Java's key codes and modifiers as the host's, and back.
#include "platform/java/frames.h"

namespace {

// A run of Java's VK_ codes, and the host's code of the first.
constexpr struct {
    int java, host, count = 1;
} keyRuns[] = {
    {'0', 0, 10},     {'A', 10, 26}, {0x1B, 36},  // escape
    {0x70, 37, 12},                               // f1
    {0xF000, 49, 12},                             // f13
    {0x90, 61},                                   // numlock
    {0x60, 62, 10},                               // numpad0
    {0x6B, 72},                                   // add
    {0x6F, 73},                                   // divide
    {0x6A, 74},                                   // multiply
    {0x6D, 75},                                   // subtract
    {0x6E, 76},                                   // decimal
    {0x6C, 77},                                   // separator
    {0x25, 78},                                   // left
    {0x27, 79},                                   // right
    {0x26, 80},                                   // up
    {0x28, 81},                                   // down
    {0xE2, 78, 2},                                // left and right of the key pad
    {0xE0, 80, 2},                                // its up and down
    {0x24, 82},                                   // home
    {0x23, 83},                                   // end
    {0x7F, 84},                                   // delete
    {0x21, 85, 2},                                // pageup, pagedown
    {0x9B, 87},                                   // insert
    {0x13, 88},                                   // pause
    {0x91, 89},                                   // scrolllock
    {0x9A, 91},                                   // printscreen
    {'\b', 92, 2},                                // backspace, tab
    {'\n', 95},       {' ', 96},     {0x10, 97},  // shift
    {0x14, 98},                                   // capslock
    {0x11, 99, 2},                                // control, alt
    {0x9D, 101},                                  // command
    {0x0C, 102},                                  // clear
    {0x9C, 104},                                  // help
    {0x03, 105},                                  // cancel
    {0x20C, 107, 2},                              // windows, applications
    {0xC0, 109},                                  // backquote
    {'-', 110},       {'=', 111},    {'\\', 112}, {'[', 113}, {']', 114}, {';', 115}, {0xDE, 116},  // quote
    {',', 117},       {'.', 118},    {'/', 119},
};

constexpr struct { int java, host; } modifierPairs[] = {{1, MOD_SHIFT}, {2, MOD_CONTROL}, {8, MOD_ALT}};

}  // namespace

int jkey_to_ukey(int javaKey) {
    for (const auto& run : keyRuns)
        if (javaKey >= run.java && javaKey < run.java + run.count) return run.host + (javaKey - run.java);
    return -1;
}

int ukey_to_jkey(int key) {
    for (const auto& run : keyRuns)
        if (key >= run.host && key < run.host + run.count) return run.java + (key - run.host);
    return 0;
}

int jmodifiers_to_umodifiers(int javaModifiers) {
    int modifiers = 0;
    for (const auto& pair : modifierPairs)
        if (javaModifiers & pair.java) modifiers |= pair.host;
    return modifiers;
}

int umodifiers_to_jmodifiers(int modifiers) {
    int javaModifiers = 0;
    for (const auto& pair : modifierPairs)
        if (modifiers & pair.host) javaModifiers |= pair.java;
    return javaModifiers;
}

int QKV_GetAsciiValue(int key, int character) {
    constexpr int returnKey = 95, lastAscii = 127;
    if (key == returnKey) return '\r';
    return character >= 0 && character <= lastAscii ? character : 0;
}

std::vector<int> bytesOfKey(int key, std::string_view utf8) {
    if (utf8.size() == 2) return {uint8_t(utf8[0]), uint8_t(utf8[1])};
    return {QKV_GetAsciiValue(key, utf8.empty() ? 0 : uint8_t(utf8[0]))};
}
