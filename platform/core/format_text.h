// printf into a string of any length, and numbers read back. Both use a decimal point, whatever locale the program has.
#pragma once

#include <locale.h>

#include <charconv>
#include <cmath>
#include <cstdarg>
#include <cstdio>
#include <cstdlib>
#include <string>

namespace core {

// What 0/0 gives has a sign on some processors, and printf shows it.
inline double withoutSignOfNan(double value) { return std::isnan(value) ? std::abs(value) : value; }

// While one exists, numbers of this thread have a decimal point. The program's own locale stays as it is.
class DecimalPoint {
public:
    DecimalPoint() : previous_(uselocale(plain())) {}
    ~DecimalPoint() { uselocale(previous_); }
    DecimalPoint(const DecimalPoint&) = delete;

private:
    static locale_t plain() {
        static const locale_t made = newlocale(LC_ALL_MASK, "C", nullptr);
        return made;
    }
    locale_t previous_;
};

inline std::string formatText(const char* format, va_list arguments) {
    const DecimalPoint point;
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

[[gnu::format(printf, 1, 2)]] inline std::string formatted(const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    std::string text = formatText(format, arguments);
    va_end(arguments);
    return text;
}

// Like std::from_chars, but what is too large becomes infinite, and what is too small 0.
template <class Real>
std::from_chars_result readReal(const char* first, const char* last, Real& value) {
    const std::from_chars_result result = std::from_chars(first, last, value);
    if (result.ec != std::errc::result_out_of_range) return result;
    const DecimalPoint point;
    value = Real(std::strtod(std::string(first, result.ptr).c_str(), nullptr));
    return {result.ptr, std::errc()};
}

}  // namespace core

// Defines `text` from the format and the arguments that follow it.
#define CORE_FORMAT_TEXT(text, format)                                  \
    va_list text##Arguments;                                            \
    va_start(text##Arguments, format);                                  \
    const std::string text = core::formatText(format, text##Arguments); \
    va_end(text##Arguments)
