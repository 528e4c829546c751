// The library as a whole: starting it, its versions, and its table of built-in commands.
#pragma once

#include <cstdint>

#include "include/export.h"
#include "platform/core/core.h"

struct GObject_tag;

// Creates the root and registers every class. Call it once, with 1, before anything else; a second call raises an
// error.
QV_EXPORT void qvInitialize(int version);
QV_EXPORT int qvGetVersion();
QV_EXPORT int qvGetDefaultVersion();
extern QV_EXPORT const char* const libzkqv_version;     // of this library, such as "1.0"
extern QV_EXPORT const char* const libzkqv_build_date;  // year-month-day

// The commands that the host binds by position, under the names that users call them by.
// clang-format off
inline constexpr const char* builtinGatewayNames[] = {
    "contourc", "contourc", "uiopenfile", "uisavefile", "uichoosedir", "capturescreen", "movie",
    "frame2im", "im2frame",
    "uisetcolor", "uisetfont", "terminal", "dragrect", "hittest", "rbbox", "nodynamics",
    "waitforbuttonpress", "drawnow", "selectmoveresize", "dictionaryhandle",
    "uicontainer", "uicontextmenu", "uicontrol", "call_callback", "uiflowcontainer", "uigridcontainer",
    "uijavacontainer", "uimenu", "uimenufcn", "uipanel",
    "uipushtool", "uisplittool", "uitable", "uitogglesplittool", "uitoggletool", "uitoolbar",
    "handle2struct", "struct2handle", "sendcloserequest", "waitfor", "ishandle", "reset", "delete",
};
// clang-format on

struct GatewayTable {
    dqGateway* gateways;  // in the order of builtinGatewayNames
    uint32_t identification[2];
    int count;
};
QV_EXPORT const GatewayTable* QueryXZFcnTable_qv();  // owned by the library
QV_EXPORT dqGateway* QueryXZFcns_qv();               // the table's gateways alone

// For a host that runs several instances of itself. Any hook may be null: it is then not called, and every instance is
// null.
QV_EXPORT void qv_set_qpn_hooks(void* (*current)(), void (*acquire)(void*), void (*release)(void*),
                                void (*figureCreated)(GObject_tag*), void (*figureDestroyed)(GObject_tag*),
                                void* (*figureInstance)(GObject_tag*));
