// The properties that controls and tables share. A class adjusts a row in its own table where it differs.
#pragma once

#include "object_model/properties/font_rows.h"
#include "ui/common/component.h"
#include "ui/ui_rows.h"

// Tables use the same functions.
PropertyRecord::RawGet uicontrolGetPosition;
PropertyRecord::RawSet uicontrolSetParent, uicontrolSetPosition, uicontrolSetUnits, uicontrolSetFontUnits,
    uicontrolSetVisible;

namespace qv::ui::shared {

inline constexpr PropertyEnumEntry enableWords[] = {word("on", int(Enable::on)), word("off", int(Enable::off)),
                                                    word("inactive", int(Enable::inactive))};
inline constexpr PropertyEnumTable enableTable = enumTable(enableWords);

inline constexpr PropertyRow
    enable = row<DataType::enumeration>("Enable", field<&Component::enable>).values(enableTable).factory(Enable::on),
    extent = row<DataType::position>("Extent", field<&Component::extent>).access(readOnlyAccess),
    fontAngle = font::angle<fontOf>, fontName = font::name<fontOf>, fontSize = font::size<fontOf>,
    fontUnits = font::units<fontOf>.set(uicontrolSetFontUnits), fontWeight = font::weight<fontOf>,
    foregroundColor = row<DataType::color>("ForegroundColor", field<&Component::foregroundColor>)
                          .initialise(controlForegroundAsFactoryValue),
    keyPressFcn = row<DataType::callback>("KeyPressFcn", field<&Component::keyPressFcn>),
    tooltipString = row<DataType::string>("TooltipString", field<&Component::tooltip>);

inline constexpr PropertyRow parent = uiParentRow.set(uicontrolSetParent);

inline constexpr PropertyRow position = row<DataType::position>("Position")
                                            .get(uicontrolGetPosition)
                                            .set(uicontrolSetPosition)
                                            .access(allAccess & ~abortsSet)
                                            .changedBy("Units");

inline constexpr PropertyRow units = row<DataType::enumeration>("Units")
                                         .get([](GObject_tag* object, const PropertyRecord*) {
                                             return PropertyValue(componentOf(object).position.getUnits());
                                         })
                                         .set(uicontrolSetUnits)
                                         .values(unitsTable)
                                         .factory(UNITS_PIXELS);

inline constexpr PropertyRow visible = plainVisibleRow.set(uicontrolSetVisible);

// A list of strings that reads back in the form in which it was given: rows of characters, or a cell array.
inline dqArray_tag* inGivenForm(const NStrings* strings) { return strings ? strings->toArray() : dqMakeText(""); }
template <auto Member>
constexpr PropertyRow stringList(const char* name) {
    return row<DataType::stringList>(name)
        .get(Field<Member>::get)
        .set([](GObject_tag* object, PropertyValue value, PropertyRecord*) {
            *Field<Member>::of(object) = value.p ? *value.as<const NStrings>() : NStrings();
        })
        .convert(fetchAndConvert<inGivenForm>);
}

}  // namespace qv::ui::shared
