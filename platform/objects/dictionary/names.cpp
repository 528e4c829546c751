#include "platform/objects/dictionary/names.h"

#include <algorithm>
#include <unordered_set>

namespace {

char lower(char c) { return c >= 'A' && c <= 'Z' ? char(c + ('a' - 'A')) : c; }

}  // namespace

bool sameName(std::string_view a, std::string_view b) {
    if (a.size() != b.size()) return false;
    if (std::memcmp(a.data(), b.data(), a.size()) == 0) return true;
    for (size_t k = 0; k < a.size(); ++k)
        if (a[k] != b[k] && ((a[k] ^ b[k]) != 0x20 || lower(a[k]) != lower(b[k]))) return false;
    return true;
}

std::string foldName(std::string_view name) {
    std::string folded(name);
    std::transform(folded.begin(), folded.end(), folded.begin(), lower);
    return folded;
}

const char* internName(std::string_view name) {
    static auto* names = new std::unordered_set<std::string>;
    return names->insert(foldName(name)).first->c_str();
}
