// Graphics objects as nodes of the object dictionary.
#pragma once

#include "include/export.h"

struct dqArray_tag;
struct GObject_tag;
class QBInterface;

QV_EXPORT void setupQVQBInterface(GObject_tag*);  // creates the interface, or gives it the object's new class
QV_EXPORT bool qbdIsObjectBeingDeleted(GObject_tag*);
QV_EXPORT double qvConvertQBInterfaceToHandle(QBInterface*);          // -1 unless it is a live graphics object
QV_EXPORT GObject_tag** MatrixToQBDGObjectArray(const dqArray_tag*);  // one for each element
