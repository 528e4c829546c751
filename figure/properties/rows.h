// Getters, setters and checks for the rows in table.cpp.
#pragma once

#include <span>

#include "object_model/properties/rows.h"

// Other files see the table only through this span, which table.cpp fills at compile time, so it
// can be read during static initialisation.
extern const std::span<const qv::PropertyRow> figureRows;

namespace qv::figure {

PropertyRecord::RawGet currentAxesOf;  // current_state.cpp

// position.cpp
PropertyRecord::RawGet positionOf, outerPositionOf, unitsOf, currentPointOf;
PropertyRecord::RawSet setPosition, setOuterPosition, setActivePositionProperty, setUnits, setCurrentPoint;
// Serves Position and OuterPosition alike.
PropertyRecord::SetCheck Position_set_check_fcn;

// paper.cpp
PropertyRecord::RawGet paperUnitsOf, paperSizeOf, customPaperSizeOf, paperPositionOf;
PropertyRecord::RawSet setPaperUnits, setPaperSize, setCustomPaperSize, setPaperPosition, setPaperType,
    setPaperOrientation;
// Checks both PaperSize and x_CustomPaperSize, so a stricter rule here applies to both.
PropertyRecord::SetCheck PaperSize_set_check_fcn;

}  // namespace qv::figure
