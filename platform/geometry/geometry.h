// Umbrella header of the geometry library. It is pure arithmetic: no window, no global state.
#pragma once

#include "platform/geometry/camera.h"
#include "platform/geometry/contour.h"
#include "platform/geometry/curve.h"
#include "platform/geometry/dataspace.h"
#include "platform/geometry/matrix.h"
#include "platform/geometry/patch.h"
#include "platform/geometry/ticks.h"
