// The record of a menu: an entry of a figure's menu bar, or an item of a menu, a context menu or a split tool.
#pragma once

#include "include/menus.h"
#include "include/property_access.h"
#include "object_model/values/owned_values.h"
#include "ui/menus/menu_label.h"
#include "ui/ui_object.h"

namespace qv::ui {

constexpr int derivedPosition = -1;  // the menu's place in the child list says where it stands

struct Menu : UIObject {
    CallbackPtr callback;
    TextPtr label;
    MenuLabel shownLabel;
    char accelerator[2] = "";
    int position = derivedPosition;  // else the place that it asked for and has not got yet, from 1
    ColorPtr foregroundColor, backgroundColor;
    bool enable = true, separator = false, checked = false, requireJavaFigures = false;
};

inline bool isMenu(const GObject_tag* object) { return object && object->classId == UIMENU_object; }
inline Menu& menuOf(GObject_tag* menu) { return *static_cast<Menu*>(menu); }

}  // namespace qv::ui

// ForegroundColor 0, Enable 1, Accelerator 2, Separator 3, Label 4, Checked 5, Visible 6, Children 7, Parent 8,
// Position 9, Type 10
const PropertyMap_tag* getUimenuPropertyMap();
