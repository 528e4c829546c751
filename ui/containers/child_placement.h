// How the containers that arrange their children apply a layout.
#pragma once

#include <functional>
#include <vector>

#include "include/graphics_objects.h"
#include "object_model/object_ref.h"

// Sets the child's Position, or the OuterPosition of an axes, in its own Units, unless it is in that place already.
// The rectangle is in pixels from the top left corner of the reference.
void setChildPixelPosition(WinRec*, GObject_tag* child, const zkrect& reference, const zkrect& rect);

namespace qv {

// Returns one rectangle for each of the drawable children, given in stacking order. An empty result moves none of them.
using Layout = std::function<std::vector<zkrect>(int width, int height, const std::vector<ObjectRef>& children)>;
enum class PlacingOrder { frontFirst, backFirst };

// The Validate method of a container with a layout. Each set may run a ResizeFcn, which may delete or move anything.
bool validateWithLayout(GObject_tag* container, int okToRender, PlacingOrder, const Layout&);

}  // namespace qv
