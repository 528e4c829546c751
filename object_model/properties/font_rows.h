// The five font properties, for every class that has a font. FontOf is a function that returns the object's dqFont, or
// null once the object's record is gone:
//
//   dqFont* fontOf(GObject_tag*);
//   constexpr PropertyRow rows[] = {font::angle<fontOf>, font::name<fontOf>, font::size<fontOf>, font::units<fontOf>,
//                                   font::weight<fontOf>, ...};
//
// A class can modify a row in its own table: font::size<fontOf>.set(setFontSize).
#pragma once

#include "object_model/properties/set_checks.h"
#include "object_model/properties/words.h"

namespace qv::font {

using FontOfObject = dqFont*(GObject_tag*);

// Changes the units and keeps the physical size. Listeners of FontSize are notified of the converted number as if it
// had been set; they may delete the object.
void changeUnits(GObject_tag*, FontOfObject*, int units);

template <FontOfObject* FontOf, auto Get>
PropertyValue read(GObject_tag* object, const PropertyRecord*) {
    const dqFont* font = FontOf(object);
    return font ? PropertyValue((font->*Get)()) : PropertyValue();
}

template <FontOfObject* FontOf, auto Set>
void write(GObject_tag* object, PropertyValue value, PropertyRecord*) {
    dqFont* font = FontOf(object);
    if (!font) return;
    if constexpr (std::is_same_v<decltype(Set), void (dqFont::*)(const char*)>)
        (font->*Set)(value.as<const char>());
    else if constexpr (std::is_same_v<decltype(Set), void (dqFont::*)(double)>)
        (font->*Set)(value.d);
    else
        (font->*Set)(value.asInt());
}

template <FontOfObject* FontOf>
void writeUnits(GObject_tag* object, PropertyValue value, PropertyRecord*) {
    changeUnits(object, FontOf, value.asInt());
}

inline constexpr const char* factoryName = "Helvetica";
inline constexpr double factorySize = 10;
inline constexpr int normalWeight = 1;

template <FontOfObject* FontOf>
inline constexpr PropertyRow angle = row<DataType::enumeration>("FontAngle")
                                         .get(read<FontOf, &dqFont::getAngle>)
                                         .set(write<FontOf, &dqFont::setAngle>)
                                         .values(fontAngleTable);
template <FontOfObject* FontOf>
inline constexpr PropertyRow name = row<DataType::string>("FontName")
                                        .get(read<FontOf, &dqFont::getName>)
                                        .set(write<FontOf, &dqFont::setName>)
                                        .factory(factoryName);
template <FontOfObject* FontOf>
inline constexpr PropertyRow size = row<DataType::real>("FontSize")
                                        .get(read<FontOf, &dqFont::getSize>)
                                        .set(write<FontOf, &dqFont::setSize>)
                                        .check(Matrix_to_positive_Real_set_check_fcn)
                                        .factory(factorySize)
                                        .access(allAccess & ~abortsSet)
                                        .changedBy("FontUnits");
template <FontOfObject* FontOf>
inline constexpr PropertyRow units = row<DataType::enumeration>("FontUnits")
                                         .get(read<FontOf, &dqFont::getUnits>)
                                         .set(writeUnits<FontOf>)
                                         .values(fontUnitsTable)
                                         .factory(dqFont::points);
template <FontOfObject* FontOf>
inline constexpr PropertyRow weight = row<DataType::enumeration>("FontWeight")
                                          .get(read<FontOf, &dqFont::getWeight>)
                                          .set(write<FontOf, &dqFont::setWeight>)
                                          .values(fontWeightTable)
                                          .factory(normalWeight);

}  // namespace qv::font
