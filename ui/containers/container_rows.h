// The property rows that recur in the tables of all container classes.
#pragma once

#include "object_model/properties/set_checks.h"
#include "object_model/properties/words.h"
#include "ui/containers/uicontainer.h"
#include "ui/ui_rows.h"

// Creates the container's display manager if it has none yet, and then reparents the container.
PropertyRecord::RawSet uicontainerSetParent;
PropertyRecord::RawSet uicontainerSetPosition, uicontainerSetUnits;

namespace qv::container {

PropertyRecord::RawGet positionOf, unitsOf, hasJavaPeer;
PropertyRecord::SetCheck checkParent;
inline constexpr zevraRect wholeParent = {0, 0, 1, 1};

template <auto Member>
constexpr PropertyRow margin() {
    return row<DataType::real>("Margin", field<Member>).check(Matrix_to_positive_Real_set_check_fcn).factory(2);
}

inline constexpr PropertyRow backgroundColor =
    row<DataType::colorOrNone>("BackgroundColor", field<&Container::backgroundColor>)
        .values(noColorTable)
        .initialise(controlBackgroundAsFactoryValue);
inline constexpr PropertyRow parent = uiParentRow.set(uicontainerSetParent).check(checkParent);
inline constexpr PropertyRow position = row<DataType::position>("Position")
                                            .get(positionOf)
                                            .set(uicontainerSetPosition)
                                            .factory(&wholeParent)
                                            .access(allAccess & ~(canReset | abortsSet))
                                            .changedBy("Units");
inline constexpr PropertyRow resizeFcn = row<DataType::callback>("ResizeFcn", field<&Container::resizeFcn>);
inline constexpr PropertyRow selected = onOffRow<&GObject_tag::selected>("Selected")
                                            .access(canSet | isCopied | abortsSet | isObserved | convertsInternally)
                                            .status(overridesCommon);
inline constexpr PropertyRow units = row<DataType::enumeration>("Units")
                                         .get(unitsOf)
                                         .set(uicontainerSetUnits)
                                         .values(unitsTable)
                                         .factory(UNITS_NORMALIZED)
                                         .access(allAccess & ~canReset);
inline constexpr PropertyRow javaFrame =
    row<DataType::enumeration>("JavaFrame").get(hasJavaPeer).values(onOffTable).factory(1).readOnly().status(hidden);

// Each subclass has its own Selected property, so the listeners of the common one are not notified.
inline constexpr ListenerBinding selectionListeners[] = {{"Selected", undraw, redraw}};

}  // namespace qv::container
