// Which family a graphics object belongs to. A null object belongs to none.
#pragma once

#include "object_model/graphics_object.h"

inline bool isContainerClass(int classId) { return utInstanceOf(UICONTAINER_object, classId); }
inline bool isContainerObject(const GObject_tag* object) { return object && isContainerClass(object->classId); }
inline bool isFigureObject(const GObject_tag* object) { return object && object->classId == FIGURE_object; }
inline bool isAxesClass(int classId) { return utInstanceOf(AXES_object, classId); }
inline bool isAxesObject(const GObject_tag* object) { return object && isAxesClass(object->classId); }

inline bool isControlOrTableObject(const GObject_tag* object) {
    return object && (object->classId == UICONTROL_object || object->classId == UITABLE_object);
}
inline bool isMenuOrToolbarObject(const GObject_tag* object) {
    return object && (object->classId == UIMENU_object || object->classId == UITOOLBAR_object ||
                      object->classId == UICONTEXTMENU_object);
}
inline bool isToolObject(const GObject_tag* object) {
    return object && object->classId >= UIPUSHTOOL_object && object->classId <= UITOGGLESPLITTOOL_object;
}
// Every user-interface object except the containers.
inline bool isUIComponentObject(const GObject_tag* object) {
    return isControlOrTableObject(object) || isMenuOrToolbarObject(object) || isToolObject(object);
}
