// Functions of containers and of the display managers of user-interface objects that lower folders call.
#pragma once

#include "include/ui_objects.h"

// Intersects the rectangle with each container above the object whose Clipping is on.
void clipRectToUiContainers(GObject_tag*, zkrect*);
// Gives the part of the window that an axes or a container may draw on. Returns false if no container limits it.
bool getContainerClip(GObject_tag*, zkrect*);

// These create and remove the peer of one object. They may run user code.
void renderUIObject(GObject_tag*, bool javaFrame);
void unrenderUIObject(GObject_tag*);
void stackPeers(GObject_tag* figure);  // those of all controls and tables, in the order of Children
// Gives a uimenu or uitoolbar without a manager its native one, which renderUIObject does not do.
void giveNativeBarManager(GObject_tag*);

struct xzjObject;
xzjObject* javaPeerOf(GObject_tag*);  // borrowed; null for an object without one
void flushJavaPeerQueue();            // makes the Java side process the peer updates queued so far
