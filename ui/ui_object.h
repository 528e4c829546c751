// What the classes of all user-interface objects share. Each has a record that begins with UIObject, and may have a
// private record beside it:
//
//   struct Toolbar : qv::UIObject { ... };
//   const ClassDescriptor toolbarClass = {
//       .name = "uitoolbar", .id = &UITOOLBAR_object, .rows = rows, .record = objectRecordOf<Toolbar>(),
//       .methods = {.destroy = uiObjectDestroy, .render = uiObjectRender, .zBufferRenderer = uiObjectZBufferRender},
//       .defaultParent = uiDefaultParent, .description = "uitoolbar object"};
#pragma once

#include <optional>

#include "include/internal/ui_containers.h"
#include "object_model/class_tests.h"
#include "ui/display_managers/display_manager.h"

namespace qv {

struct UIObject : GObject_tag {
    DisplayManagerPtr displayManager;  // null until one is created; always null if the toolkit has none
};

// The Destroy method. A class that has one of its own calls this from it, while its fields still exist.
void uiObjectDestroy(GObject_tag*);
// The initialise function of containers, context menus, tool bars and tools: each counts as one primitive at z = 0.
void startAsFlatPrimitive(GObject_tag*);

GObject_tag* uiDefaultParent(GObject_tag* candidate);  // the candidate, or else the current figure

// Initialisers of rows whose factory value is the system's colour for controls.
void controlBackgroundAsFactoryValue(PropertyRecord*);
void controlForegroundAsFactoryValue(PropertyRecord*);

// Returns the rectangle that an object's Position is relative to: the inner rectangle of its container in window
// pixels, or a rectangle of the figure's size at the origin. Returns nullopt outside a figure.
std::optional<zkrect> uiReferenceRect(GObject_tag*);
// A position of the object in window pixels; all zero outside a figure. A pending change of units is completed.
zkrect uiPixelRect(GObject_tag*, UnitPos&);
// Converts a margin, limit or border from whole screen pixels to pixels of the device that the object's window draws
// to, so that it keeps its size in inches on a page. A value that is not finite is returned unchanged.
double inDevicePixels(GObject_tag*, double pixels);

}  // namespace qv

// The Render and Z-buffer methods: the display manager draws.
int uiObjectRender(GObject_tag*, int primitive, TransformedData*, void* passThrough);
int uiObjectZBufferRender(GObject_tag*, TransformedData*, RenderBuffer*);

// Replaces the object's selection handles with those of its pixel rectangle, or with none if it shows no selection.
void rebuildSelectionHandles(GObject_tag*, bool okToRender, void (*getPixelPosition)(GObject_tag*, zkrect*));

bool isVisibleUpToFigure(GObject_tag*);     // the object and every ancestor below its figure have Visible on
bool areAncestorsOkToRender(GObject_tag*);  // every ancestor below the figure passes GO_OkToRender
