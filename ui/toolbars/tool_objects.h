// Tool bars and the four classes of tools. All tools have the same record; a class has rows for the fields that it
// uses.
#pragma once

#include "object_model/values/owned_values.h"
#include "ui/ui_object.h"

namespace qv::ui {

struct Tool : UIObject {
    ArrayPtr cdata;
    TextPtr tooltip;
    CallbackPtr clickedCallback;
    CallbackPtr callback;                 // split tools
    CallbackPtr onCallback, offCallback;  // toggle tools
    bool enable = true, separator = false, state = false, requireJavaFigures = false;
};
inline Tool& toolOf(GObject_tag* tool) { return *static_cast<Tool*>(tool); }

// The hidden property of tool bars and split tools that gives their Java peer. A set does nothing.
PropertyRecord::RawGet getJavaContainer;
inline constexpr PropertyRow javaContainerRow =
    row<DataType::array>("JavaContainer")
        .get(getJavaContainer)
        .release([](PropertyValue value, PropertyRecord*, GObject_tag*) { dqReleaseArray(value.as<dqArray_tag>()); })
        .set([](GObject_tag*, PropertyValue, PropertyRecord*) {})
        .access(canSet)
        .status(hidden);

}  // namespace qv::ui

// Returns the candidate, or else a tool bar of the current figure. Creates the tool bar if there is none.
GObject_tag* uitoolDefaultParent(GObject_tag* candidate);

// Both do nothing for a tool that is being deleted, and work for every tool class that has the callback.
void fireUipushtoolClickedCallback(GObject_tag* tool);
void fireUitoggletoolStateCallback(GObject_tag* tool);  // OnCallback or OffCallback, depending on State
