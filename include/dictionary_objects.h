// Graphics objects as nodes of the object dictionary.
#pragma once

#include "include/export.h"

struct dqArray_tag;
struct GObject_tag;
class QBInterface;

QV_EXPORT void setupQVQBInterface(GObject_tag*);  // creates the interface, or gives it the object's new class
QV_EXPORT bool qbdIsObjectBeingDeleted(GObject_tag*);
QV_EXPORT double qvConvertQBInterfaceToHandle(QBInterface*);  // -1 unless it is a live graphics object
// The object as commands return it: a number, or a handle object while the switch "DoubleHandles" is off. 0x0 for null.
QV_EXPORT dqArray_tag* objectToHandleArray(GObject_tag*);
QV_EXPORT GObject_tag** MatrixToQBDGObjectArray(const dqArray_tag*);  // one for each element
