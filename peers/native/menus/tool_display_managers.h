// Finds the Motif button of a tool.
#pragma once

struct _WidgetRec;
struct GObject_tag;

_WidgetRec* widgetOfTool(GObject_tag*);  // null for anything that is not a tool with a Motif button
