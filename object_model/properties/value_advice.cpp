/*
 * Composes the hints that follow an error about a property value and passes them to dqAdvise. If
 * the error does not yet quote the property, the hint names it; otherwise it lists what the
 * property takes, joined from the words of the record's table and a phrase chosen by its data
 * type. A separate check looks at the end of a command's arguments for a property name that has no
 * value.
 */
#include "object_model/properties/value_advice.h"

#include <cstring>
#include <span>
#include <string>
#include <vector>

#include "object_model/gateways/gateways.h"
#include "object_model/properties/class_property_map.h"
#include "platform/core/error_advice.h"

namespace {

// What a property takes besides words; "" where that is not said in a few words.
std::string formOfValues(const PropertyRecord& record) {
    switch (record.dataType) {
        case qv::DataType::color:
        case qv::DataType::colorOrNone:
        case qv::DataType::colorSpec:
            return "a colour: a name such as 'red', or [red green blue] from 0 to 1";
        case qv::DataType::alphaSpec:
            return "a number from 0 to 1";
        case qv::DataType::callback:
            return "a text, a function or a cell";
        case qv::DataType::handle:
            if (std::strcmp(record.name, "Parent") == 0) return "";  // which may be refused for its class
            // Many try to give an axes its title as a text.
            return "the handle of an object; set(get(h, '" + std::string(record.name) +
                   "'), ...) changes the object that it has now";
        default:
            return "";
    }
}

std::string acceptedValues(const PropertyRecord& record) {
    std::vector<std::string> choices;
    if (const PropertyEnumTable* words = record.enumTable)
        for (const PropertyEnumEntry& entry : std::span(words->entries, static_cast<size_t>(words->count)))
            if (entry.status == qv::normal) choices.push_back("'" + std::string(entry.name) + "'");
    // The phrase follows the words, so a property with the single word none reads: 'none' or a
    // colour, and so on.
    if (std::string form = formOfValues(record); !form.empty()) choices.push_back(std::move(form));
    std::string list;
    // Three choices a, b and c become "a, b or c": at i = 1 another one follows, so a comma is
    // used, and at i = 2 none does.
    for (size_t i = 0; i < choices.size(); ++i)
        list += (i == 0 ? "" : i + 1 < choices.size() ? ", " : " or ") + choices[i];
    return list;
}

}  // namespace

void qv::adviseOnValue(const char* error, const char* className, const PropertyRecord& record) {
    // The quotes are part of the search, so an error about 'EdgeColor' does not pass for one that
    // names 'Color'.
    const std::string name = "'" + std::string(record.name) + "'";
    if (!std::strstr(error, name.c_str()))
        dqAdvise("The value was for the " + std::string(className) + " property " + name + ".");
    else if (const std::string values = acceptedValues(record); !values.empty())
        dqAdvise("It takes " + values + ".");
}

bool qv::isPropertyName(int classId, const dqArray_tag* word) {
    const ClassPropertyMap* map = classMapForClass(classId);
    return map && dqIs(word, dqCHAR) && map->names.find(textOf(word).c_str());
}

void qv::adviseOnMissingValue(int classId, int argumentCount, dqArray_tag* const* arguments) {
    // Counts the property names at the end, back to the first argument that is not one. With
    // 'String', 'Color' the count is 2 and nothing is said; with 12, 'Color' it is 1, so 'Color'
    // lacks its value. An odd count also ensures that there is a last argument to quote.
    int names = 0;  // the last of 'String', 'Color' is a value
    while (names < argumentCount && isPropertyName(classId, arguments[argumentCount - 1 - names])) ++names;
    if (names % 2 != 0)
        dqAdvise("As a property, '" + textOf(arguments[argumentCount - 1]) + "' needs a value after it.");
}
