// The class object system: figures, the root and the user-interface objects as instances of classes that live in
// packages. It stores no property values; gets and sets go to the property infos that were registered with the class.
#pragma once

#include "platform/objects/class_objects/classes.h"
#include "platform/objects/class_objects/instances.h"
#include "platform/objects/class_objects/values.h"

struct dqArray_tag;

namespace vzob {

VZOClass* vzoiToClass(const VZOInterfacePtr& c);  // null for another kind
VZOMethodBase* vzoiToMethod(const VZOInterfacePtr& m);

struct VZONavigation {  // how instances are related; installed by the library
    VZOInterfacePtr (*up)(VZOInterface*);
    VZOInterfacePtr (*down)(VZOInterface*);
    VZOInterfacePtr (*lastDown)(VZOInterface*);
    VZOInterfacePtr (*left)(VZOInterface*);
    VZOInterfacePtr (*right)(VZOInterface*);
};
void vzoSetNavigation(const VZONavigation& n);  // a null entry returns empty
const VZONavigation& vzoGetNavigation();        // every entry returns empty until one is installed

}  // namespace vzob

// Host arrays of class objects: one reference on each element.
vzob::VZOClient* VZOGetPublicClient();
dqArray_tag* omCreateVZOBMatrix(int rows, int columns, const char* className);  // elements empty
dqArray_tag* omCreateVZOBEmpty();                                               // 0x0, class "handle"
vzob::VZOInterfacePtr omGetArrayElement(const dqArray_tag* a, int index);       // empty for another kind of array
void omSetArrayElement(dqArray_tag* a, int index, const vzob::VZOInterfacePtr& element);
bool omHasMethod(const dqArray_tag* a, const char* name);  // whether the class of element 0 has such a method
bool omCallMethod(const char* name, int nlhs, dqArray_tag** plhs, int nrhs,
                  dqArray_tag** prhs);  // method of the class of element 0; false for none
