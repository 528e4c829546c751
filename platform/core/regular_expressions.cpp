// Regular expressions, in a file of their own because <regex> is slow to compile.

// With sanitizers, GCC 12 wrongly warns that std::regex's internal states are uninitialised.
#pragma GCC diagnostic ignored "-Wmaybe-uninitialized"
#include "platform/core/regular_expressions.h"

#include <cstring>
#include <regex>

bool utRegexp(const char* pattern, const char* text) {
    if (!pattern || !text) return false;
    // The default matcher recurses for each character and would overflow the stack on a long text. The polynomial one
    // does not, but it has no back references.
    constexpr size_t longText = 4096;
    auto syntax = std::regex::ECMAScript;
    if (strlen(text) > longText) syntax |= std::regex_constants::__polynomial;
    try {
        return std::regex_search(text, std::regex(pattern, syntax));
    } catch (const std::regex_error&) {
        return false;
    }
}
