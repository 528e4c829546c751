// The functions on controls that other libraries call. No function checks the class of its argument.
#pragma once

#include "include/export.h"

struct DeviceFont;
struct GObject_tag;

QV_EXPORT double uicontrolGetValue(GObject_tag*);  // the first element of Value; 0 when it is empty
QV_EXPORT void uicontrolSetValue(GObject_tag*,
                                 double);  // through the property system: listeners may delete the control
QV_EXPORT DeviceFont* uicontrolGetDeviceFont(GObject_tag*);  // borrowed from the window's font cache
// Replaces the first string and notifies the peer, without a property event and without a check of validity.
QV_EXPORT void set_control_nameFast(GObject_tag*, const char*);

// The factory font takes effect only if it is set before the library starts. Weight and angle are ignored.
QV_EXPORT void UpdateFactoryControlFont(const char* name, double size, int weight, int angle);
QV_EXPORT void UpdateFactoryControlColor(double red, double green, double blue);  // does nothing before the start
