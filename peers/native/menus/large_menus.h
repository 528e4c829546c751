// Menus that are larger than the screen. Includes X and Motif, so include it last.
#pragma once

#include "platform/window/x11/toolkit.h"

namespace qv::native {

// Call it for each item of a menu. A menu does not scroll; instead it moves as a whole, so that the item under the
// pointer, or the one that the keyboard has reached, is on the screen with its neighbours.
void keepOnScreen(Widget item);

}  // namespace qv::native
