// The words of enumerated properties and their values.
#include "platform/core/enumerated_strings.h"

#include "platform/core/name_case.h"

namespace {

enum class Match { none, one, ambiguous };

// An exact match takes precedence over an abbreviation, which is accepted if all its candidates have the same value.
Match find(const utEnumTable& table, const char* text, const utEnumEntry*& found) {
    found = nullptr;
    for (int i = 0; i < table.count; ++i)
        if (sameName(table.entries[i].name, text)) {
            found = &table.entries[i];
            return Match::one;
        }
    if (!*text) return Match::none;
    for (int i = 0; i < table.count; ++i) {
        const utEnumEntry& entry = table.entries[i];
        if (!nameStartsWith(entry.name, text)) continue;
        if (found && found->value != entry.value) return Match::ambiguous;
        if (!found) found = &entry;
    }
    return found ? Match::one : Match::none;
}

}  // namespace

int utEnumStrs_string_to_EnumValue(const utEnumTable* table, const char* text, int* result, const char** warnId,
                                   const char** warnText) {
    const utEnumEntry* entry = nullptr;
    const Match match = table && text ? find(*table, text, entry) : Match::none;
    if (match != Match::one) entry = nullptr;
    if (result) *result = int(match);
    if (warnId) *warnId = entry ? entry->warningId : nullptr;
    if (warnText) *warnText = entry ? entry->warningText : nullptr;
    if (match == Match::ambiguous) return -2;
    return entry ? entry->value : -1;
}

const char* utEnumStrs_EnumValue_to_string(const utEnumTable* table, int value) {
    for (int i = 0; table && i < table->count; ++i)
        if (table->entries[i].value == value) return table->entries[i].name;
    return nullptr;
}
