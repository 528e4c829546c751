// What the class "axes" is put together from. Each block is in the file that it names.
#pragma once

#include <optional>
#include <span>

#include "axes/axes_data.h"
#include "include/axes.h"
#include "include/gateways.h"
#include "object_model/object_class.h"

// axes_object.cpp: an axes without parent, its factory values applied. The command takes an axes to make current, or
// property settings.
GObject_tag* create_axes_object();

// properties/table.cpp
extern const std::span<const qv::PropertyRow> axesRows;

// properties/setters.cpp. For the font dialog: the font of exponents.
void set_axis_fonts(GObject_tag* axes, const dqFont&);

// properties/listeners.cpp
extern const std::span<const qv::ListenerBinding> axesListeners;

// axes_events.cpp
void setup_axes_class(QBClass*);  // adds the events and the method "invalidateaxis"

// layout/axes_position.cpp. The getters return null when the figure went while its window events were handled.
zevraRect* get_axis_OuterPosition(GObject_tag* axes);
zevraRect* get_axis_TightInset(GObject_tag* axes);  // left, bottom, right, top
zevraRect* get_axis_LooseInset(GObject_tag* axes);
void set_axis_Position(GObject_tag* axes, const zevraRect&);
void set_axis_OuterPosition(GObject_tag* axes, const zevraRect&);
void set_axis_units(GObject_tag* axes, int units);
void sync_axis_positions(GObject_tag* axes);  // the one of Position and OuterPosition that was not set last
std::optional<zkrect> axisReferenceRect(GObject_tag* axes);  // what they are measured against; none without a figure
bool axes_ObjectInRect(GObject_tag* axes, const zkrect*);

// labels/children.cpp. Labels: 0 XLabel, 1 YLabel, 2 ZLabel, 3 Title.
GObject_tag* axis_label_child(GObject_tag* axes, int label);  // made when missing; null while there are no texts
void set_axis_label(GObject_tag* axes, int label, GObject_tag* text);
PropertyRecord::SetCheck AxisLabel_set_check_fcn;  // of the four properties, which have the names of the labels

// labels/placement.cpp: the label follows the axes unless the user changed it since the axes last wrote it.
void setLabelVisible(GObject_tag* axes, GObject_tag* text, int label, int visible);
void setLabelColor(GObject_tag* axes, GObject_tag* text, int label, const Color_tag*);
void keepLabelChanges(GObject_tag* source, GObject_tag* copy, int label);  // but for the colour

// mapping/current_point.cpp: six numbers, x front, x back, y front, y back, z front, z back
const double* get_axis_CurrentPoint(GObject_tag* axes);

// gs_obj_axrender.cpp, drawing/painters_draw.cpp, drawing/zbuffer_draw.cpp
int axes_Render(GObject_tag* axes, int primitive, TransformedData*, void* passThrough);
int axes_ZBufferRenderer(GObject_tag* axes, TransformedData*, RenderBuffer*);
