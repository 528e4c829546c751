// Every graphics object is also a node of the host's object dictionary. These functions connect the two.
#pragma once

#include <span>

#include "include/dictionary_objects.h"
#include "object_model/graphics_object.h"
#include "object_model/values/units.h"

void qbdSetDeletionState(GObject_tag*, bool deleting);
bool qbdIsObjectAlive(QBInterface*);  // false for null
int qbdGetAttachmentKey();
void qbdSetAttachment(QBInterface*, void*);
void qbdDestroyObject(GObject_tag*);
void qbdDeleteHandles(dqArray_tag*);

namespace qv {
[[noreturn]] void raiseAsHostError(Exception*, const char* errorId);  // deletes the exception
}

// Handles: doubles, or dictionary handle objects while the switch "DoubleHandles" is off.
QBInterface* qvHandleToQBInterface(double);
dqArray_tag* handleListToArray(const HandleList*);  // a column
namespace qv {
dqArray_tag* toHandleObjects(std::span<QBInterface*>);  // a column, whatever the switch says
}
GObject_tag* MatrixToQBDGObject(const dqArray_tag*);
GObject_tag* qbdInterfaceToGObject(QBInterface*);     // may create a wrapper for a plain dictionary object
dqArray_tag* qbdConvertHandlesInArray(dqArray_tag*);  // for saving

// Listeners with a C callback. The caller owns them and deletes them with qbdDeleteListener. A property listener is
// notified for every object of the class.
using qvListenerCallback = void(QBInterface* source, void* data, void* newValue, bool fromSet);
QBListener* qbdNewDestroyedListener(QBInterface*, qvListenerCallback*, void* data);
QBListener* qbdNewChildAddedListener(QBInterface*, qvListenerCallback*, void* data);
QBListener* qbdNewChildRemovedListener(QBInterface*, qvListenerCallback*, void* data);
QBListener* qbdNewClassPreSetListener(QBClass*, const char* property, qvListenerCallback*);
QBListener* qbdNewClassPostSetListener(QBClass*, const char* property, qvListenerCallback*);
QBListener* qbdNewClassPreGetListener(QBClass*, const char* property, qvListenerCallback*);
void qbdAddChildAddedListener(QBInterface*, QBListener*);
void qbdRemoveChildAddedListener(QBInterface*, QBListener*);
void qbdAddChildRemovedListener(QBInterface*, QBListener*);
void qbdRemoveChildRemovedListener(QBInterface*, QBListener*);
void qbdDeleteListener(QBListener*);

// Classes of the application "qv".
QBClass* qbdFindQVClass(const char* name);
QBClass* qbdGetGObjectClass();
bool qbdIsGObjectClass(const QBClass*);
PropertyRecord* qbdPropInfoRecord(QBPropInfo*);  // null for a property that is not the library's
namespace qv {
GObject_tag* graphicsObjectOf(QBInterface*);  // the object itself; null for plain dictionary objects
// The dictionary class of a graphics class. The common class "GObject" comes first, with parent class -1.
QBClass* qbdRegisterClass(int parentClass, int classId, std::span<PropertyRecord> rows,
                          GObject_tag* (*defaultParent)(GObject_tag*));
QBClass* dictionaryClassOf(int classId);
}  // namespace qv

// Position properties change their units with the events that a set would send.
void qbdSetUnitPosUnits(QBInterface*, UnitPos*, int units, const zkrect* reference, const char* property,
                        bool pointOnly);
void qbdSetRelativeUnitPosUnits(QBInterface*, RelativeUnitPos*, int units, const zkrect* reference,
                                const char* property, bool pointOnly);
