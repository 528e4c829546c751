// Property values in their internal form, by name or by a client's own numbers, without host arrays.
// Values go through the dictionary, so listeners run; set-checks do not, and no redraw is requested by a single set.
// An int or double accessor converts between the two kinds; across numbers and pointers it does nothing.
#pragma once

#include "include/export.h"
#include "include/value_types.h"

struct GObject_tag;

QV_EXPORT int goGetInt(GObject_tag*, const char* name);  // 0, 0.0 or null for an unknown name
QV_EXPORT double goGetDouble(GObject_tag*, const char* name);
QV_EXPORT double goGetHandle(GObject_tag*, const char* name);
QV_EXPORT void* goGetPointer(GObject_tag*, const char* name);  // release it with goReleasePointer
QV_EXPORT int goSetInt(GObject_tag*, const char* name, int);   // all setters return 0
QV_EXPORT int goSetDouble(GObject_tag*, const char* name, double);
QV_EXPORT int goSetHandle(GObject_tag*, const char* name, double);
QV_EXPORT int goSetPointer(GObject_tag*, const char* name, void*);
QV_EXPORT void goReleasePointer(GObject_tag*, const char* name, void*);
QV_EXPORT void* goCopyPointer(GObject_tag*, const char* name, void*);  // free it with goFreePointer
QV_EXPORT void goFreePointer(GObject_tag*, const char* name, void*);
QV_EXPORT int goSet(GObject_tag*, ...);  // name, value, ..., null

QV_EXPORT int hGetInt(double handle, const char* name);  // the same by handle
QV_EXPORT double hGetDouble(double handle, const char* name);
QV_EXPORT double hGetHandle(double handle, const char* name);
QV_EXPORT void* hGetPointer(double handle, const char* name);
QV_EXPORT int hSetInt(double handle, const char* name, int);
QV_EXPORT int hSetDouble(double handle, const char* name, double);
QV_EXPORT int hSetHandle(double handle, const char* name, double);
QV_EXPORT int hSetPointer(double handle, const char* name, void*);
QV_EXPORT void hReleasePointer(double handle, const char* name, void*);
QV_EXPORT int hSet(double handle, ...);

// Host arrays, with the checks and errors of the commands get and set
QV_EXPORT int GO_Set(GObject_tag*, const char* name, dqArray_tag* value);       // 0: stored
QV_EXPORT dqArray_tag* gsDoQfxGet(double handle, const char* name);             // a new array; null: no such object
QV_EXPORT int gsDoQfxSet(double handle, const char* name, dqArray_tag* value);  // 1: no such object

// A client's numbering of a class's properties.
struct PropertyMap_tag;
QV_EXPORT PropertyMap_tag* newPropertyMap(const char* className);  // null for an unknown class
// Both return the last property's index in the class; -1 when its name is unknown or ambiguous.
QV_EXPORT int addPropertyToPropertyMap(PropertyMap_tag*, const char* name, int clientId);
QV_EXPORT int addPropertiesToPropertyMap(PropertyMap_tag*, int n, const char* const* names, const int* clientIds);
QV_EXPORT int propertyMapClientToIndex(const PropertyMap_tag*, int clientId);  // -1 for none
QV_EXPORT int propertyMapIndexToClient(const PropertyMap_tag*, int classIndex);
QV_EXPORT int propertyMapLength(const PropertyMap_tag*);
QV_EXPORT int propertyMapClass(const PropertyMap_tag*);

QV_EXPORT int pmoGetInt(GObject_tag*, const PropertyMap_tag*, int id);
QV_EXPORT double pmoGetDouble(GObject_tag*, const PropertyMap_tag*, int id);
QV_EXPORT double pmoGetHandle(GObject_tag*, const PropertyMap_tag*, int id);  // -1.0 on failure
QV_EXPORT void* pmoGetPointer(GObject_tag*, const PropertyMap_tag*, int id);
QV_EXPORT int pmoSetInt(GObject_tag*, const PropertyMap_tag*, int id, int);
QV_EXPORT int pmoSetDouble(GObject_tag*, const PropertyMap_tag*, int id, double);
QV_EXPORT int pmoSetHandle(GObject_tag*, const PropertyMap_tag*, int id, double);
QV_EXPORT int pmoSetPointer(GObject_tag*, const PropertyMap_tag*, int id, void*);
QV_EXPORT void pmoReleasePointer(GObject_tag*, const PropertyMap_tag*, int id, void*);
QV_EXPORT int pmoSet(GObject_tag*, const PropertyMap_tag*, ...);  // id, value, ..., -1

QV_EXPORT int pmGetInt(double handle, const PropertyMap_tag*, int id);
QV_EXPORT double pmGetDouble(double handle, const PropertyMap_tag*, int id);
QV_EXPORT double pmGetHandle(double handle, const PropertyMap_tag*, int id);
QV_EXPORT void* pmGetPointer(double handle, const PropertyMap_tag*, int id);
QV_EXPORT int pmSetInt(double handle, const PropertyMap_tag*, int id, int);
QV_EXPORT int pmSetDouble(double handle, const PropertyMap_tag*, int id, double);
QV_EXPORT int pmSetHandle(double handle, const PropertyMap_tag*, int id, double);
QV_EXPORT int pmSetPointer(double handle, const PropertyMap_tag*, int id, void*);
QV_EXPORT void pmReleasePointer(double handle, const PropertyMap_tag*, int id, void*);
QV_EXPORT int pmSet(double handle, const PropertyMap_tag*, ...);
