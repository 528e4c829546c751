/*
 * Folds and compares names byte by byte through smallLetter, so bytes other than A to Z count as
 * they are.
 */
#include "platform/core/name_case.h"

#include <algorithm>
#include <cstring>

std::string foldName(std::string_view name) {
    std::string folded(name);
    std::ranges::transform(folded, folded.begin(), smallLetter);
    return folded;
}

bool sameName(std::string_view a, std::string_view b) {
    if (a.size() != b.size()) return false;
    if (std::memcmp(a.data(), b.data(), a.size()) == 0) return true;
    // The cases of a letter differ by 0x20, as 'A' 0x41 and 'a' 0x61 do. So do '[' 0x5B and '{'
    // 0x7B, hence the second test.
    for (size_t k = 0; k < a.size(); ++k)
        if (a[k] != b[k] && ((a[k] ^ b[k]) != 0x20 || smallLetter(a[k]) != smallLetter(b[k]))) return false;
    return true;
}

bool nameStartsWith(std::string_view name, std::string_view start) {
    return sameName(name.substr(0, start.size()), start);
}

int compareNames(std::string_view a, std::string_view b) {
    const size_t common = std::min(a.size(), b.size());
    for (size_t k = 0; k < common; ++k)
        if (const int order = uint8_t(smallLetter(a[k])) - uint8_t(smallLetter(b[k]))) return order;
    return a.size() < b.size() ? -1 : a.size() > b.size();
}
