// Classes of graphics objects. Ids ascend and are never reused; names are compared without regard to case.
#pragma once

#include "platform/core/enumerated_strings.h"

// A new id, or that of a known name. parent: -1 for none; creator: may be null.
int utRegisterObjectClass(const char* name, int parent, void* (*creator)());
void utUnregisterObjectClass(int id);
void* utCreateZKObject(int id);               // runs the creator; null without one
bool utInstanceOf(int ancestor, int id);      // true for the class itself and its descendants; false for -1
int get_any_object_type(const void* object);  // the class id: the record's first int
const char* utGetClassName(int id);           // "" for an unknown id
int utGetClassNum(const char* name);          // -1 when unknown
utEnumTable* utGetQRVClassesEnumStrs();       // all classes in id order, value = id; always the same table
