// The functions and tables that make up the class "axes". Each block names the file that defines it.
#pragma once

#include <optional>
#include <span>

#include "axes/axes_data.h"
#include "include/axes.h"
#include "include/gateways.h"
#include "object_model/object_class.h"

// axes_object.cpp. Returns an axes without a parent, with its factory values applied.
GObject_tag* create_axes_object();

// properties/table.cpp
extern const std::span<const qv::PropertyRow> axesRows;

// properties/setters.cpp. Derives the exponent font from a font that the font dialog returned.
void set_axis_fonts(GObject_tag* axes, const dqFont&);

// properties/listeners.cpp
extern const std::span<const qv::ListenerBinding> axesListeners;

// axes_events.cpp
void setup_axes_class(QBClass*);  // adds the events and the method "invalidateaxis"

// layout/axes_position.cpp. The getters return null if a listener deletes the axes during their update pass.
zevraRect* get_axis_OuterPosition(GObject_tag* axes);
zevraRect* get_axis_TightInset(GObject_tag* axes);  // left, bottom, right, top
zevraRect* get_axis_LooseInset(GObject_tag* axes);
void set_axis_Position(GObject_tag* axes, const zevraRect&);
void set_axis_OuterPosition(GObject_tag* axes, const zevraRect&);
void set_axis_units(GObject_tag* axes, int units);
void sync_axis_positions(GObject_tag* axes);                 // derives the inactive one of Position and OuterPosition
std::optional<zkrect> axisReferenceRect(GObject_tag* axes);  // of the figure or container; none without a figure
bool axes_ObjectInRect(GObject_tag* axes, const zkrect*);

// labels/children.cpp
GObject_tag* axis_label_child(GObject_tag* axes, int label);  // creates a missing label; null if that fails
void set_axis_label(GObject_tag* axes, int label, GObject_tag* text);
PropertyRecord::SetCheck AxisLabel_set_check_fcn;  // for XLabel, YLabel, ZLabel and Title

// labels/placement.cpp. The setters do nothing if the user has changed the value since the axes last wrote it.
void setLabelVisible(GObject_tag* axes, GObject_tag* text, int label, int visible);
void setLabelColor(GObject_tag* axes, GObject_tag* text, int label, const Color_tag*);
// Protects in a copy what the user has changed in its source, except the colour.
void keepLabelChanges(GObject_tag* source, GObject_tag* copy, int label);

// A label is saved with its Position and with CachedPosition, where the axes put it. They differ if the user moved it.
void cacheLabelPositions(GObject_tag* axes);              // before saving: both in the same units
void restoreLabelPosition(GObject_tag* text, int label);  // after reading: a place that the user chose stays

// mapping/current_point.cpp: six numbers, x front, x back, y front, y back, z front, z back
const double* get_axis_CurrentPoint(GObject_tag* axes);

// drawing/painters_draw.cpp, drawing/zbuffer_draw.cpp
int axes_Render(GObject_tag* axes, int primitive, TransformedData*, void* passThrough);
int axes_ZBufferRenderer(GObject_tag* axes, TransformedData*, RenderBuffer*);
