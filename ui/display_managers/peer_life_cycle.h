// The index and position of a peer inside its parent's peer. renderUIObject and unrenderUIObject, which create and
// remove peers, are declared in include/internal/ui_containers.h because figures call them.
#pragma once

#include "include/internal/ui_containers.h"

// The number of rendered components before this one in its peer's parent. Sets *found if the component is found.
int getUIComponentPeerIndex(GObject_tag* component, bool* found);

// Writes [left bottom width height]. With relativeToContainer, in a container that has a peer of its own, the rectangle
// itself is first made relative to that container.
void pixelRectToPositionVector(GObject_tag*, zkrect* rect, double position[4], bool relativeToContainer);
