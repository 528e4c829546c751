// Lists of plain C callbacks, with which libraries tell each other of changes to objects. There are four kinds of
// listeners, and a list takes one of them. Whoever makes a list notifies it. The library itself notifies one, that of
// the root; changes of single properties reach a program through platform/objects/dictionary.h.
#pragma once

#include <cstdint>

#include "include/export.h"
#include "include/property_access.h"

struct ListenerList;
// Delivers a notification to the listeners of a list. The meaning of a and b depends on the kind of list.
using ListenerDispatch = int(ListenerList*, double handle, intptr_t a, void* b);

// Results of the functions that change a listener or a list.
enum ListenerResult {
    listenerOk = 0,
    listenerInvalid = 2,  // null, or of another kind than the list
    listenerIndexOutOfRange = 3,
    listenerOutOfMemory = 4,
    listenerListMissing = 5
};

QV_EXPORT ListenerList* newUpdateListenerList();
QV_EXPORT ListenerList* newDestructionListenerList();
QV_EXPORT ListenerList* newChildListenerList();
QV_EXPORT ListenerList* newAccessListenerList();
// A list does not own its listeners: take one out of its lists before you delete it. All this may also happen while the
// list is notified.
QV_EXPORT int addListenerToList(ListenerList*, void* listener);        // returns a ListenerResult
QV_EXPORT void removeListenerFromList(ListenerList*, void* listener);  // also one that was added several times
QV_EXPORT void freeListenerList(ListenerList*);
// Returns 0, unless the comment on the kind of listener says otherwise.
QV_EXPORT int notifyListenerList(ListenerList*, double handle, intptr_t a, void* b);

// The property that a notification is about. Each callback sees the id that its client assigned to the property.
struct PropertyChangeEvent_tag {
    int propertyIndex;
};

// Called in two phases, 0 and 1: notifyListenerList(list, handle, phase, nullptr)
using ObjectCallback = void(double handle);
struct DestructionListener_tag {
    ListenerDispatch* dispatch;
    ObjectCallback* phases[2];
};
struct ChildListener_tag {
    ListenerDispatch* dispatch;
    ObjectCallback* phases[2];
};
QV_EXPORT DestructionListener_tag* newDestructionListener(ObjectCallback* phase0, ObjectCallback* phase1);
QV_EXPORT ChildListener_tag* newChildListener(ObjectCallback* phase0, ObjectCallback* phase1);
QV_EXPORT void deleteDestructionListener(DestructionListener_tag*);
QV_EXPORT void deleteChildListener(ChildListener_tag*);

// notifyListenerList(list, handle, an AccessPhase, event) returns listenerStops when a listener stopped the
// notification.
enum AccessPhase { accessPreSet, accessPostSet, accessPreGet, accessPostGet };
struct AccessListener_tag;
enum ListenerStatus : int { listenerContinues = 0, listenerStops = 1 };
using PreSetMethod = ListenerStatus(double handle, PropertyChangeEvent_tag*);
using AccessMethod = void(double handle, PropertyChangeEvent_tag*);
// Returns null if the map has no valid class. The map must outlive the listener.
QV_EXPORT AccessListener_tag* newAccessListener(PropertyMap_tag*);
QV_EXPORT void deleteAccessListener(AccessListener_tag*);

// One callback for one property or for n of them, by the client's ids. Each returns a ListenerResult.
QV_EXPORT int setPreSetListenerMethod(AccessListener_tag*, PreSetMethod*, int index);
QV_EXPORT int setPostSetListenerMethod(AccessListener_tag*, AccessMethod*, int index);
QV_EXPORT int setPreGetListenerMethod(AccessListener_tag*, AccessMethod*, int index);
QV_EXPORT int setPostGetListenerMethod(AccessListener_tag*, AccessMethod*, int index);
QV_EXPORT int setPreSetListenerMethods(AccessListener_tag*, PreSetMethod*, int n, const int* indices);
QV_EXPORT int setPostSetListenerMethods(AccessListener_tag*, AccessMethod*, int n, const int* indices);
QV_EXPORT int setPreGetListenerMethods(AccessListener_tag*, AccessMethod*, int n, const int* indices);
QV_EXPORT int setPostGetListenerMethods(AccessListener_tag*, AccessMethod*, int n, const int* indices);

// notifyListenerList(list, handle, 0, nullptr)
struct UpdateListener_tag {
    ListenerDispatch* dispatch;
    void (*updated)(double handle);
};
QV_EXPORT UpdateListener_tag* newUpdateListener(void (*)(double handle));
QV_EXPORT void deleteUpdateListener(UpdateListener_tag*);
// Called with the root's handle when changes are about to be drawn, for as long as the root exists.
QV_EXPORT void addRootUpdateListener(UpdateListener_tag*);
