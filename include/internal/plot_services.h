// Functions of texts, lines, patches, lights and groups for lower folders. None of these checks the class of its
// argument. Pointers are to the object's own values.
#pragma once

#include "include/graphics_objects.h"
#include "include/texts.h"
#include "include/value_types.h"
#include "platform/window/window.h"

// Texts
Real_point3 get_text_position(GObject_tag* text);  // in its Units
int get_text_units(GObject_tag* text);             // a Units code, or UNITS_DATA
double get_text_rotation(GObject_tag* text);       // degrees
int get_text_halign(GObject_tag* text);            // TextHorzAlign
int get_text_valign(GObject_tag* text);            // TextVertAlign
const Color_tag* get_text_color(GObject_tag* text);
int get_text_overhang(GObject_tag* text);                // pixels by which accents lie above its first line
void get_text_pixel_extent(GObject_tag* text, zkrect*);  // of its string, in window pixels; all zero for none

// Lines and patches
const NReals* get_line_xdata(GObject_tag* line);
const NReals* get_line_ydata(GObject_tag* line);
const NReals* get_line_zdata(GObject_tag* line);   // count 0 without ZData
bool lineHasOneColor(GObject_tag* line);           // its markers included
dqArray_tag* get_patch_XData(GObject_tag* patch);  // a new array with one column for each face
dqArray_tag* get_patch_YData(GObject_tag* patch);
dqArray_tag* get_patch_ZData(GObject_tag* patch);  // null for flat vertices
// The same by dimension, with NaN in place of 0 for a face without a vertex
dqArray_tag* get_patch_corners(GObject_tag* patch, int dimension);
bool patchHasGaps(GObject_tag* patch);  // a coordinate is not finite, or a face has no vertex

// Lights
const double* get_light_position(GObject_tag* light);  // x, y and z
Color_tag* get_light_color(GObject_tag* light);
int get_light_style(GObject_tag* light);  // a LightStyle

// Groups and transforms
const double* get_transform_matrix(GObject_tag*);      // sixteen values; null for an object of any other class
void compute_transformed_limits(GObject_tag* group);   // from its children, then those of the groups around it
bool computeOwnTransformedLimits(GObject_tag* group);  // only this group's; returns whether they changed
