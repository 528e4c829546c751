#include "platform/objects/dictionary/names.h"

#include <unordered_set>

const char* internName(std::string_view name) {
    static auto* names = new std::unordered_set<std::string>;
    return names->insert(foldName(name)).first->c_str();
}
