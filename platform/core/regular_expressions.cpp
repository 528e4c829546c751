// Regular expressions, apart from the rest because <regex> is slow to compile.

// GCC 12 takes std::regex's own states for uninitialised under the sanitizers.
#pragma GCC diagnostic ignored "-Wmaybe-uninitialized"
#include <cstring>
#include <regex>

#include "platform/core/utilities.h"

bool utRegexp(const char* pattern, const char* text) {
    if (!pattern || !text) return false;
    // The usual matcher calls itself for each character and would run out of stack on a long text. The other
    // one does not, but knows no back references.
    constexpr size_t longText = 4096;
    auto syntax = std::regex::ECMAScript;
    if (strlen(text) > longText) syntax |= std::regex_constants::__polynomial;
    try {
        return std::regex_search(text, std::regex(pattern, syntax));
    } catch (const std::regex_error&) {
        return false;
    }
}
