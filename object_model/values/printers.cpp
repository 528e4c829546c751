// The possible values of a property, as set(h) lists them: [ {on} | off ], with the factory value in braces.
#include <optional>
#include <span>

#include "include/internal/root_services.h"
#include "object_model/properties/set_checks.h"

namespace {

void printWords(const PropertyRecord* record, std::optional<int> factory) {
    const PropertyEnumTable* table = record->enumTable;
    bool hidesUndocumented = rootHidesUndocumented();
    const char* separator = "";
    utPrintf("[");
    for (const PropertyEnumEntry& entry : std::span(table->entries, static_cast<size_t>(table->count))) {
        if (entry.status != qv::normal && hidesUndocumented) continue;
        bool isFactory = factory == entry.value && record->access & qv::canDefault;
        utPrintf("%s %s%s%s ", separator, isFactory ? "{" : "", entry.name, isFactory ? "}" : "");
        separator = "|";
    }
    utPrintf("]");
}

// Named modes, or a value: "an Alpha", for example.
template <class Spec>
void printWordsOrValue(const PropertyRecord* record, const char* value) {
    const auto* factory = record->factory.as<const Spec>();
    printWords(record, factory ? std::optional(factory->mode) : std::nullopt);
    bool isFactory = factory && factory->mode == noNamedMode && record->access & qv::canDefault;
    utPrintf(" -or- %s%s%s.", isFactory ? "{" : "", value, isFactory ? "}" : "");
}

}  // namespace

void printEnumValues(int, PropertyRecord* record) { printWords(record, record->factory.asInt()); }

void printAlphaSpecValues(int, PropertyRecord* record) { printWordsOrValue<AlphaSpec>(record, "an Alpha"); }
void printColorSpecValues(int, PropertyRecord* record) { printWordsOrValue<ColorSpec>(record, "a ColorSpec"); }
void printCallbackValues(int, PropertyRecord*) { utPrintf("string -or- function handle -or- cell array"); }
