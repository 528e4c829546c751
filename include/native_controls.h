// The Motif widgets of controls in native figures. Unless a comment says otherwise a function takes a control, does not
// check its class, and does nothing when it has no widgets. Values are borrowed.
#pragma once

#include "include/export.h"

class NStrings;
struct _WidgetRec;  // a toolkit widget
struct DeviceFont;
struct dqArray_tag;
struct GObject_tag;
struct UicontrolWsd;  // the widgets of one control

// Life. A new widget shows after the next ui_RestackControls.
QV_EXPORT void ui_AddControl(GObject_tag* figure, GObject_tag* control);  // does nothing without a display
QV_EXPORT void ui_RemoveControl(GObject_tag*);
QV_EXPORT UicontrolWsd* uicontrolGetWsd(GObject_tag*);  // null for null, for other classes and without widgets
QV_EXPORT void uicontrolSetWsd(GObject_tag*, UicontrolWsd*);
QV_EXPORT _WidgetRec* ui_GetControlWidget(GObject_tag*);
QV_EXPORT _WidgetRec* ui_GetControlOuterWidget(GObject_tag*);  // the scrolled window of a list box; else null

// Actions. All three run user code.
enum class ControlFiring { action = 0, key = 2 };
// The data is the UI_EventRecord of a key, or the new Value of an action as a double*, null if it is stored already.
QV_EXPORT void uicontrolFired(GObject_tag*, ControlFiring, void* data);
QV_EXPORT void ui_FireControlCallback(GObject_tag*);
// Confirms the edit field with typed, unconfirmed text, and stores what was typed into a text that is edited in place.
QV_EXPORT void ui_CommitPendingEdit();

// Properties on their way to the widget. With another font, whatever the reason, a popup menu gets new widgets.
QV_EXPORT void ui_ChangeControlColor(GObject_tag*);
QV_EXPORT void ui_ChangeControlFont(GObject_tag*, DeviceFont*);
QV_EXPORT void ui_ChangeControlValue(GObject_tag*);
QV_EXPORT void ui_ChangeControlString(GObject_tag*, const NStrings*);
QV_EXPORT void ui_ChangeControlTextAlign(GObject_tag*);
QV_EXPORT void ui_ChangeControlPosition(GObject_tag*);
QV_EXPORT void ui_SetControlCData(GObject_tag*, const dqArray_tag*);  // raises error 18 for an image that is too large
QV_EXPORT void ui_SetControlEnable(GObject_tag*, int enable);  // 0 off, 1 on, 2 inactive; may commit a pending edit
QV_EXPORT void ui_SetControlVisible(GObject_tag*, bool);
QV_EXPORT void ui_SetControlTooltip(GObject_tag*, const char*);
QV_EXPORT void ui_SetControlListboxTop(GObject_tag*, double top);

// And back
QV_EXPORT double ui_GetControlListboxTop(GObject_tag*);  // -1 for what is not a list box with widgets
QV_EXPORT int ui_GetControlSelectionType(GObject_tag*);  // 2 after a double click in a list box, else 1

// All controls of a figure, those in its containers included
QV_EXPORT void ui_RestackControls(GObject_tag* figure);  // shows new widgets, and stacks all in the order of Children
QV_EXPORT void ui_ResetFigureTraversal(GObject_tag* figure);
QV_EXPORT void ui_ResetControlTraversal(GObject_tag*);
// The next control that takes the keyboard: among the children of a figure (null for none), or else among the siblings
// of the object (the object itself for none).
QV_EXPORT GObject_tag* ui_NextFocusControl(GObject_tag*, bool forward);
QV_EXPORT GObject_tag* ui_WidgetToFigure(_WidgetRec*);
QV_EXPORT GObject_tag* ui_WidgetToObject(_WidgetRec*);  // its control, or else its figure
