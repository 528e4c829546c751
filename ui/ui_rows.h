// What the property tables of all user-interface classes share.
#pragma once

#include "object_model/object_deletion.h"
#include "object_model/properties/rows.h"

namespace qv {

template <auto Member>
constexpr PropertyRow onOffRow(const char* name) {
    return row<DataType::enumeration>(name, field<Member>).values(onOffTable).factory(0);
}

inline constexpr PropertyRow plainVisibleRow =
    onOffRow<&GObject_tag::visible>("Visible").factory(1).status(overridesCommon);

// Each class adds its setter.
inline constexpr PropertyRow uiParentRow =
    row<DataType::handle>("Parent")
        .get([](GObject_tag* object, const PropertyRecord*) { return PropertyValue(goGetParentHandle(object)); })
        .check(Matrix_to_Parent_set_check_fcn)
        .access(readOnlyAccess | canSet | abortsSet)
        .status(overridesCommon);

}  // namespace qv
