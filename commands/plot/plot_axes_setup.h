// Sets the view, box and scales of an axes that a plot command has cleared.
#pragma once

#include "include/plot_functions.h"
#include "include/property_values.h"
#include "object_model/object_ref.h"

namespace qv::commands {

void setUpAxes(const ObjectRef& axes, int plotFunction);

}  // namespace qv::commands
