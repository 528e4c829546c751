// The numbers behind the words of enumerated properties, as the accessors take and return them.
#pragma once

enum PropertyMode { MODE_MANUAL = 0, MODE_AUTO = 1 };  // XLimMode, RendererMode and their like

// Every object
enum HandleVisibility { HANDLE_VISIBLE = 0, HANDLE_VISIBLE_IN_CALLBACK = 1, HANDLE_HIDDEN = 2 };
enum BusyAction { BUSY_QUEUE = 0, BUSY_CANCEL = 1 };

// Figures and axes
enum ActivePositionProperty { ACTIVE_POSITION = 0, ACTIVE_OUTER_POSITION = 1 };
enum NextPlot { NEXT_NEW = 0, NEXT_ADD = 1, NEXT_REPLACE = 2, NEXT_REPLACE_CHILDREN = 3 };

// Figures
enum FigureBar { BAR_NONE = 0, BAR_FIGURE = 1, BAR_AUTO = 2 };  // MenuBar and ToolBar
enum PaperOrientation { PAPER_PORTRAIT = 0, PAPER_LANDSCAPE = 1, PAPER_ROTATED = 2 };

// Axes
enum AxisScale { SCALE_LINEAR = 0, SCALE_LOG = 1 };
enum AxisDirection { DIRECTION_NORMAL = 0, DIRECTION_REVERSE = 1 };
enum AxesLayer { LAYER_TOP = 0, LAYER_BOTTOM = 1 };
enum XAxisLocation { X_AXIS_TOP = 0, X_AXIS_BOTTOM = 1 };
enum YAxisLocation { Y_AXIS_LEFT = 0, Y_AXIS_RIGHT = 1 };
enum TickDirection { TICKS_OUT = 0, TICKS_IN = 1 };
enum AxesProjection { PROJECTION_ORTHOGRAPHIC = 0, PROJECTION_PERSPECTIVE = 1 };
enum AxesDrawMode { DRAWING_NORMAL = 0, DRAWING_FAST = 1 };

// Plot objects
enum ColorDataMapping { MAPPING_DIRECT = 0, MAPPING_SCALED = 1 };
enum LightStyle { LIGHT_INFINITE = 0, LIGHT_LOCAL = 1 };
