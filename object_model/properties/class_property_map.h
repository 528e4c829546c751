// The sorted list of a class's properties, own and common, and the search of names in it.
#pragma once

#include <span>
#include <vector>

#include "object_model/properties/name_table.h"
#include "object_model/properties/record.h"

namespace qv {

struct ClassPropertyMap {
    std::vector<PropertyRecord*> records;    // by name, without regard to case; a record's mapIndex is its place
    std::vector<PropertyRecord*> asApplied;  // the same in the order in which values are applied to an object
    std::vector<PropertyRecord> common;      // the map's own copies of the common rows, in listing order
    NameTable names;                         // the fast path, for whole names in any case
};
// Returns the places of the records in the order in which they have to be set: each after those that change it, and
// otherwise as they are. A record may be null.
std::vector<size_t> orderOfSetting(std::span<const PropertyRecord* const>);
// One class's rows and the common rows; a class row wins over a common row of its name. Runs the initialisers.
ClassPropertyMap* buildClassPropertyMap(std::span<PropertyRecord> rows);

enum class Match { none = 0, found = 1, ambiguous = 2 };
// An exact name in any case wins, then a single abbreviation, then a single visible one, then Name before NameMode.
Match classMapLookup(const ClassPropertyMap&, const char* name, PropertyRecord** record);
const ClassPropertyMap* classMapForClass(int classId);  // null when no object of the class can be made
Match classFindProperty(int classId, const char* name, PropertyRecord** record);
int classFromPrefix(const char* text);  // the first class whose name agrees with the text as far as both go; -1

// Names that may begin with "Default" or "Factory". The first two functions raise errors for names that do not resolve.
NameKind resolvePropertyName(GObject_tag*, const char* name, int* classId, PropertyRecord** record);
void resolveDefaultName(const char* text, int* classId, PropertyRecord** record);  // text after "Default" or "Factory"
struct AccessorName {
    Match match;
    PropertyRecord* record;
    const char* defaultKey;
    bool factory;
    int classId;
};
AccessorName parseDefaultFactoryPrefix(GObject_tag*, const char* name);  // never raises

}  // namespace qv
