// Listener records with plain C callbacks: property access, destruction, children and updates. The caller owns each
// record and takes it out of its lists before deleting it.
#pragma once

#include <cstdint>

#include "include/export.h"
#include "include/property_access.h"

struct ListenerList;
// What is notified: a and b mean what the kind of list says.
using ListenerDispatch = int(ListenerList*, double handle, intptr_t a, void* b);

// The property that a notification is about. For its callbacks it has the number that their client gave to it.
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

// notifyListenerList(list, handle, phase, event): phase 0 before a set, 1 after it, 2 before a get, 3 after it.
// Returns 1 when a listener stopped the notification.
struct AccessListener_tag;
enum ListenerStatus : int { listenerContinues = 0, listenerStops = 1 };
using PreSetMethod = ListenerStatus(double handle, PropertyChangeEvent_tag*);
using AccessMethod = void(double handle, PropertyChangeEvent_tag*);
// Null for the map of no class. The map must outlive the listener.
QV_EXPORT AccessListener_tag* newAccessListener(PropertyMap_tag*);
QV_EXPORT void deleteAccessListener(AccessListener_tag*);

// One callback for one property or for n of them, by the client's numbers. 0 done, 2 no listener, 3 a number that the
// listener does not have.
QV_EXPORT int setPreSetListenerMethod(AccessListener_tag*, PreSetMethod*, int index);
QV_EXPORT int setPostSetListenerMethod(AccessListener_tag*, AccessMethod*, int index);
QV_EXPORT int setPreGetListenerMethod(AccessListener_tag*, AccessMethod*, int index);
QV_EXPORT int setPostGetListenerMethod(AccessListener_tag*, AccessMethod*, int index);
QV_EXPORT int setPreSetListenerMethods(AccessListener_tag*, PreSetMethod*, int n, const int* indices);
QV_EXPORT int setPostSetListenerMethods(AccessListener_tag*, AccessMethod*, int n, const int* indices);
QV_EXPORT int setPreGetListenerMethods(AccessListener_tag*, AccessMethod*, int n, const int* indices);
QV_EXPORT int setPostGetListenerMethods(AccessListener_tag*, AccessMethod*, int n, const int* indices);

struct UpdateListener_tag {
    ListenerDispatch* dispatch;
    void (*updated)(double handle);
};
QV_EXPORT UpdateListener_tag* newUpdateListener(void (*)(double handle));
QV_EXPORT void deleteUpdateListener(UpdateListener_tag*);
