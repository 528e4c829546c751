// printf into a string of any length.
#pragma once

#include <cstdarg>
#include <cstdio>
#include <string>

namespace core {

inline std::string formatText(const char* format, va_list arguments) {
    va_list measured;
    va_copy(measured, arguments);
    int length = vsnprintf(nullptr, 0, format, measured);
    va_end(measured);
    if (length <= 0) return {};
    std::string text(size_t(length) + 1, '\0');  // vsnprintf writes a terminator, too
    vsnprintf(text.data(), text.size(), format, arguments);
    text.pop_back();
    return text;
}

}  // namespace core

// Defines `text` from the format and the arguments that follow it.
#define CORE_FORMAT_TEXT(text, format)                                  \
    va_list text##Arguments;                                            \
    va_start(text##Arguments, format);                                  \
    const std::string text = core::formatText(format, text##Arguments); \
    va_end(text##Arguments)
