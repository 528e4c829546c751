// The record of a menu: an entry of a figure's menu bar, or an item of a menu, a context menu or a split tool.
#pragma once

#include "include/menus.h"
#include "object_model/values/owned_values.h"
#include "ui/menus/menu_label.h"
#include "ui/ui_object.h"

namespace qv::ui {

constexpr int derivedPosition = -1;  // Position is computed from the menu's place in the child list

struct Menu : UIObject {
    CallbackPtr callback;
    TextPtr label;
    MenuLabel shownLabel;
    char accelerator[2] = "";
    int position = derivedPosition;  // or a requested Position, counted from 1, that it has not reached
    ColorPtr foregroundColor, backgroundColor;
    bool enable = true, separator = false, checked = false, requireJavaFigures = false;
};

inline bool isMenu(const GObject_tag* object) { return object && object->classId == UIMENU_object; }
inline Menu& menuOf(GObject_tag* menu) { return *static_cast<Menu*>(menu); }

}  // namespace qv::ui
