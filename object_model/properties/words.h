// Words that properties of several classes may have, each set in the order in which it is listed.
#pragma once

#include "include/property_values.h"
#include "object_model/properties/rows.h"
#include "object_model/values/units.h"
#include "platform/window/text/fonts.h"

namespace qv {

// A word with another status than normal is not listed while HideUndocumented is on.
constexpr PropertyEnumEntry word(const char* name, int value, int status = normal) {
    // The number is what the property stores, and the name is what users write. As each word
    // carries its number, changing the order of a list alters what is listed but not what is
    // stored.
    return {name, value, status, nullptr, nullptr};
}

// The set-check for a colour or none takes the first word of the table as none, so this word must
// stay first.
inline constexpr PropertyEnumEntry noColorWords[] = {word("none", 0)};
inline constexpr PropertyEnumEntry activePositionWords[] = {word("position", ACTIVE_POSITION),
                                                            word("outerposition", ACTIVE_OUTER_POSITION)};
inline constexpr PropertyEnumEntry unitsWords[] = {
    word("inches", UNITS_INCHES), word("centimeters", UNITS_CENTIMETERS), word("normalized", UNITS_NORMALIZED),
    word("points", UNITS_POINTS), word("pixels", UNITS_PIXELS),           word("characters", UNITS_CHARACTERS)};
// Matrix_to_LineStyle_set_check_fcn also accepts a marker in place of these words.
inline constexpr PropertyEnumEntry lineStyleWords[] = {word("-", LINE_SOLID), word("--", LINE_DASH),
                                                       word(":", LINE_DOT), word("-.", LINE_DASHDOT),
                                                       word("none", LINE_NONE)};
// The numbers are local to each list: normal is 0 here but 1 among the weights below, so an angle
// must not be looked up in the table of weights.
inline constexpr PropertyEnumEntry fontAngleWords[] = {word("normal", 0), word("italic", 1), word("oblique", 2)};
inline constexpr PropertyEnumEntry fontWeightWords[] = {word("light", 0), word("normal", 1), word("demi", 2),
                                                        word("bold", 3)};
// These are the units above without characters, but numbered by dqFont. Don't exchange the two
// sets of constants.
inline constexpr PropertyEnumEntry fontUnitsWords[] = {
    word("inches", dqFont::inches), word("centimeters", dqFont::centimeters), word("normalized", dqFont::normalized),
    word("points", dqFont::points), word("pixels", dqFont::pixels)};

// Each table is built from its array alone, so a new word is added only there. Being inline, a
// table is one object with one address for all files that include it.
inline constexpr PropertyEnumTable noColorTable = enumTable(noColorWords),
                                   activePositionTable = enumTable(activePositionWords),
                                   unitsTable = enumTable(unitsWords), lineStyleTable = enumTable(lineStyleWords),
                                   fontAngleTable = enumTable(fontAngleWords),
                                   fontWeightTable = enumTable(fontWeightWords),
                                   fontUnitsTable = enumTable(fontUnitsWords);

}  // namespace qv
