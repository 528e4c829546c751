// What controls and tables share: a rectangle with a font in a figure or container, which a peer shows.
// See component_rows.h for their common properties, and component_events.h for their callbacks.
#pragma once

#include "object_model/object_ref.h"
#include "object_model/values/owned_values.h"
#include "platform/window/text/fonts.h"
#include "ui/common/component_display_manager.h"
#include "ui/ui_object.h"

namespace qv::ui {

enum class Enable { off = 0, on = 1, inactive = 2 };  // inactive: looks enabled, but the figure handles its input

struct Component : UIObject {
    UnitPos position = {{}, UNITS_PIXELS};
    zevraRect extent = {};  // written by the display manager
    dqFont font;
    int fontReference = 0;  // the height in pixels that was last given to the font as its reference
    Enable enable = Enable::on;
    ColorPtr foregroundColor;
    CallbackPtr keyPressFcn;
    TextPtr tooltip;
};
inline Component& componentOf(GObject_tag* object) { return *static_cast<Component*>(object); }
inline dqFont* fontOf(GObject_tag* object) { return &componentOf(object).font; }

// Both return null for null and for an object without a manager; the second also while there is no peer.
ComponentDisplayManager* managerOf(GObject_tag*);
ComponentDisplayManager* renderedManager(GObject_tag*);

// In a figure that uses QV2 a peer needs its containers' peers. Always true in other figures.
bool ancestorsAllowPeer(GObject_tag*);

// The Transform method: there is nothing to project.
inline TransformedData* noTransform(GObject_tag*, int, DepthSortEntry*) { return nullptr; }

// Sets the height in pixels of which a normalized font size is a fraction.
void updateFontReference(GObject_tag*, int height);

}  // namespace qv::ui

// Window pixels, y down. Nothing is written for an object outside a figure with a window.
void getUicontrolPixelPosition(GObject_tag*, zkrect*);
void getUicontrolOuterPixelRect(GObject_tag*, zkrect*);  // with the margin in which a click still hits it
inline constexpr auto& getUitablePixelPosition = getUicontrolPixelPosition;
inline constexpr auto& getUitableOuterPixelRect = getUicontrolOuterPixelRect;

// Class methods. Tables use the same functions.
bool uicontrolObjectInRect(GObject_tag*, const zkrect*);
void uicontrolScreenChanged(GObject_tag*);
int uicontrolPreValidate(GObject_tag*, int okToRender);
bool uicontrolValidate(GObject_tag*, int okToRender);
void uicontrolRenderOrUnrender(GObject_tag*, bool okToRender);
