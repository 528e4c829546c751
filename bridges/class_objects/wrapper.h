// The root, figures and user-interface objects as instances of the classes of the package "qflvzob". Each such object
// has one instance, its wrapper. Host code may keep a wrapper longer than its object, which is null from then on.
#pragma once

#include "object_model/graphics_object.h"

// Classes (package.cpp). Every class whose descriptor has a description is registered.
void registerVZOClass(const qv::ObjectClass&);
vzob::VZOPackage* getQflvzobPackage();  // null before the first registration

// Creation and destruction
void createVZOWrapper(GObject_tag*, const char* className);  // does nothing if the object has one
void destroyVZOWrapper(GObject_tag*);
void deleteVZOWrapperInstance(GObject_tag*);  // leaves the object's field and the instance's data as they are
vzob::VZONameID getVZOClassName(const vzob::VZOInterface* instance);

// Navigation, which also visits scene viewers. Null or empty where there is nothing.
QBInterface* getWrapperQBInterface(vzob::VZOInterface* wrapper);
vzob::VZOInterfacePtr getQBInterfaceWrapper(QBInterface*);
vzob::VZOInterfacePtr getWrapperDown(vzob::VZOInterface* wrapper);
vzob::VZOInterfacePtr getWrapperLastDown(vzob::VZOInterface* wrapper);
vzob::VZOInterfacePtr getWrapperLeft(vzob::VZOInterface* wrapper);
vzob::VZOInterfacePtr getWrapperRight(vzob::VZOInterface* wrapper);

// Wrappers and handles (conversions.cpp). While the conversion is off, the last two return -1 and null.
void setQflvzoDoubleConversion(bool on);
double wrapperToHandleDouble(vzob::VZOInterface* wrapper);
dqArray_tag* handleToWrapperArray(double handle);

// Post-set events for changes made by handle (notifications.cpp). A listener may delete the object. Nothing happens
// without a wrapper or for an unknown name.
void notifyVZOLogicalPropertyChanged(GObject_tag*, const char* name, bool value);
void notifyVZOColorPropertyChanged(GObject_tag*, const char* name, const Color_tag*);  // ignores a null colour
void notifyVZOPropertyChangedAny(GObject_tag*, const char* name, PropertyValue);

namespace qv::wrappers {

GObject_tag* objectOf(const vzob::VZOInterface* wrapper);  // null for an instance of another package, too
dqArray_tag* arrayOf(const vzob::VZOInterfacePtr&);  // 1-by-1 of its class; for none, 0-by-0 of the class "handle"

}  // namespace qv::wrappers
