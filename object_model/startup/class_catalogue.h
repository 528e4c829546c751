// Registration of all graphics classes, in the one order that their ids need.
#pragma once

#include "object_model/object_class.h"

namespace qv {

void registerGraphicsClasses();  // the first call registers everything, later ones do nothing

// Its steps
ObjectClass& buildObjectClass(const ClassDescriptor&, int parentClass);  // after its id is registered
GObject_tag* makeObject(const ObjectClass&);                             // what the host's registry calls

// A callback may run inside a get or set that uses any class, and a handle to a deleted object still knows its class.
bool isInUse(const ObjectClass&);
void freeForgottenClass(ObjectClass*);

}  // namespace qv

// Makes the library and the dictionary forget a class that has no objects: its Parent record and all the others can no
// longer be looked up. They stay readable until freeForgottenClass, because a get or set that is under way may hold
// one.
void goForgetClassParentRecord(int classId);
