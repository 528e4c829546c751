// Which family a graphics object belongs to. A null object belongs to none.
#pragma once

#include "object_model/graphics_object.h"

inline bool isContainerClass(int classId) { return utInstanceOf(UICONTAINER_object, classId); }
inline bool isContainerObject(const GObject_tag* object) { return object && isContainerClass(object->classId); }
// Flows and grids give their children their places.
inline bool arrangesChildren(const GObject_tag* object) {
    return object && (utInstanceOf(UIFLOWCONTAINER_object, object->classId) ||
                      utInstanceOf(UIGRIDCONTAINER_object, object->classId));
}
inline bool isFigureClass(int classId) { return classId == FIGURE_object; }
inline bool isFigureObject(const GObject_tag* object) { return object && isFigureClass(object->classId); }
inline bool isAxesClass(int classId) { return utInstanceOf(AXES_object, classId); }
inline bool isAxesObject(const GObject_tag* object) { return object && isAxesClass(object->classId); }

inline bool isControlOrTableClass(int classId) { return classId == UICONTROL_object || classId == UITABLE_object; }
inline bool isControlOrTableObject(const GObject_tag* object) {
    return object && isControlOrTableClass(object->classId);
}
inline bool isMenuOrToolbarClass(int classId) {
    return classId == UIMENU_object || classId == UITOOLBAR_object || classId == UICONTEXTMENU_object;
}
inline bool isMenuOrToolbarObject(const GObject_tag* object) { return object && isMenuOrToolbarClass(object->classId); }
inline bool isToolClass(int classId) { return classId >= UIPUSHTOOL_object && classId <= UITOGGLESPLITTOOL_object; }
inline bool isToolObject(const GObject_tag* object) { return object && isToolClass(object->classId); }
// Every user-interface object except the containers.
inline bool isUIComponentClass(int classId) {
    return isControlOrTableClass(classId) || isMenuOrToolbarClass(classId) || isToolClass(classId);
}
inline bool isUIComponentObject(const GObject_tag* object) { return object && isUIComponentClass(object->classId); }

// Objects that are not drawn themselves, but whose children may be: bridges/wrapped_dictionary_class.cpp
bool isBeanOrWrapperClass(int classId);
inline bool isBeanOrWrapperObject(const GObject_tag* object) { return object && isBeanOrWrapperClass(object->classId); }
