// The listener records of include/listeners.h, except those for updates. Whoever owns a list notifies it.
#include <new>

#include "object_model/listeners/listener_list.h"
#include "platform/core/handles.h"

namespace {

// Destruction listeners and child listeners are dispatched alike. Separate instantiations keep their lists apart.
template <class Listener>
int dispatchPhase(ListenerList* list, double handle, intptr_t phase, void*) {
    // The phase is an index into the two-element callback array, so any other value must be turned
    // away before the walk starts.
    if (phase != 0 && phase != 1) return 0;
    // The walk's destructor deletes the list if a callback has freed it, so nothing may touch the
    // list once the walk has ended.
    qv::ListenerWalk walk(*list);
    while (void* listener = walk.next())
        if (ObjectCallback* callback = static_cast<Listener*>(listener)->phases[phase]) callback(handle);
    return 0;
}

// The address of a dispatch function doubles as the tag of a listener kind. It is stored in each
// record and each list, and addListenerToList compares the two: a child listener offered to a
// destruction list gives listenerInvalid.
constexpr ListenerDispatch &dispatchDestructionListeners = dispatchPhase<DestructionListener_tag>,
                           &dispatchChildListeners = dispatchPhase<ChildListener_tag>;

// This counts on accessPostGet being the last phase and accessPreSet being 0. The pre-set method
// has a field of its own, and each later phase uses slot phase - 1 of the others.
constexpr int phaseCount = accessPostGet + 1;

// Declared ahead because AccessListener_tag names it as an initial value, while its definition
// needs that type to be complete.
int dispatchAccessListeners(ListenerList*, double handle, intptr_t phase, void* event);

}  // namespace

DestructionListener_tag* newDestructionListener(ObjectCallback* phase0, ObjectCallback* phase1) {
    // Returns null when memory runs out. A null callback is accepted for either phase, since
    // dispatchPhase skips it.
    return new (std::nothrow) DestructionListener_tag{dispatchDestructionListeners, {phase0, phase1}};
}
ChildListener_tag* newChildListener(ObjectCallback* phase0, ObjectCallback* phase1) {
    return new (std::nothrow) ChildListener_tag{dispatchChildListeners, {phase0, phase1}};
}
ListenerList* newDestructionListenerList() { return newListenerList(dispatchDestructionListeners); }
ListenerList* newChildListenerList() { return newListenerList(dispatchChildListeners); }
// Deleting a listener does not take it off a list, which would keep the dangling pointer.
// removeListenerFromList has to come first.
void deleteDestructionListener(DestructionListener_tag* listener) { delete listener; }
void deleteChildListener(ChildListener_tag* listener) { delete listener; }

// Holds one set of methods for each property in the client's map, indexed by the client's own
// numbering and not by that of the class. All methods start as null, which means that the client
// is not told of that access.
struct AccessListener_tag {
    struct Methods {  // for one of the client's properties
        PreSetMethod* preSet = nullptr;
        AccessMethod* others[phaseCount - 1] = {};
    };
    explicit AccessListener_tag(PropertyMap_tag* map)
        : map(map), methods(static_cast<size_t>(propertyMapLength(map))) {}

    // With three properties, 0 to 2 give an entry, while -1 and 3 give null. The vector keeps its
    // size after construction, so an entry stays valid as long as the listener does.
    Methods* methodsOf(int property) {
        return property >= 0 && static_cast<size_t>(property) < methods.size() ? &methods[static_cast<size_t>(property)]
                                                                               : nullptr;
    }

    // Must stay the first member, because the list code reads the dispatch pointer from the start
    // of the record.
    ListenerDispatch* dispatch = dispatchAccessListeners;
    // Not owned: the map is read again at every event, so it has to outlive the listener's time on
    // a list.
    PropertyMap_tag* map;
    std::vector<Methods> methods;
};

AccessListener_tag* newAccessListener(PropertyMap_tag* map) {
    if (propertyMapClass(map) < 0) return nullptr;
    // A nothrow new would not be enough here, since the vector inside the constructor allocates
    // too and throws by itself.
    try {
        return new AccessListener_tag(map);
    } catch (const std::bad_alloc&) {
        return nullptr;
    }
}
ListenerList* newAccessListenerList() { return newListenerList(dispatchAccessListeners); }
void deleteAccessListener(AccessListener_tag* listener) { delete listener; }

namespace {

// The callback may delete the listener.
ListenerStatus call(AccessListener_tag& listener, AccessPhase phase, double handle, PropertyChangeEvent_tag* event) {
    // The index has already been translated for this client. If it lies outside the client's map,
    // the listener is passed over and the next one gets its turn.
    const AccessListener_tag::Methods* methods = listener.methodsOf(event->propertyIndex);
    if (!methods) return listenerContinues;
    // Only a pre-set method can stop the dispatch. The methods of the other phases have no say,
    // and their calls end in listenerContinues.
    if (phase == accessPreSet) return methods->preSet ? methods->preSet(handle, event) : listenerContinues;
    if (AccessMethod* method = methods->others[phase - 1]) method(handle, event);
    return listenerContinues;
}

// Translates the event's property index to each client's id, and restores the index at the end.
class IndexForClients {
public:
    // Keeps the class's index, because each translation overwrites the event's field and the next
    // one must not start from another client's id. If class index 5 is 0 for one client and 2 for
    // the next, the field goes from 5 to 0 to 2 and back to 5.
    explicit IndexForClients(PropertyChangeEvent_tag& event) : event_(event), classIndex_(event.propertyIndex) {}
    ~IndexForClients() { event_.propertyIndex = classIndex_; }
    IndexForClients(const IndexForClients&) = delete;
    void translateFor(const AccessListener_tag& listener) {
        event_.propertyIndex = propertyMapIndexToClient(listener.map, classIndex_);
    }

private:
    PropertyChangeEvent_tag& event_;
    int classIndex_;
};

// Calls the clients in list order until one returns listenerStops, which is passed on to whoever
// notified the list.
int dispatchAccessListeners(ListenerList* list, double handle, intptr_t phase, void* data) {
    if (phase < 0 || phase >= phaseCount) return 0;
    auto* event = static_cast<PropertyChangeEvent_tag*>(data);
    IndexForClients index(*event);
    // The pointer is only compared, never followed, so it does no harm if the object is deleted
    // meanwhile.
    const void* object = handle2pointer(handle);
    qv::ListenerWalk walk(*list);
    while (auto* listener = static_cast<AccessListener_tag*>(walk.next())) {
        // A callback may have deleted the object. The handle then no longer leads to the same
        // pointer, and the remaining clients are skipped.
        if (handle2pointer(handle) != object) return 0;
        index.translateFor(*listener);
        if (call(*listener, static_cast<AccessPhase>(phase), handle, event) == listenerStops) return listenerStops;
    }
    return 0;
}

// A bad index neither stops the loop nor undoes what is stored. With three properties, the indices
// 0, 7 and 2 set the methods of 0 and 2, and the result is listenerIndexOutOfRange.
template <class Store>
int forEachIndex(AccessListener_tag* listener, int n, const int* indices, Store store) {
    if (!listener) return listenerInvalid;
    int result = listenerOk;
    for (int i = 0; i < n; ++i) {
        if (AccessListener_tag::Methods* methods = listener->methodsOf(indices[i]))
            store(*methods);
        else
            result = listenerIndexOutOfRange;
    }
    return result;
}
// When must not be accessPreSet, whose slot would be -1. A null method clears the slot.
template <AccessPhase When>
int storeMethod(AccessListener_tag* listener, AccessMethod* method, int n, const int* indices) {
    return forEachIndex(listener, n, indices,
                        [&](AccessListener_tag::Methods& methods) { methods.others[When - 1] = method; });
}

}  // namespace

int setPreSetListenerMethods(AccessListener_tag* listener, PreSetMethod* method, int n, const int* indices) {
    return forEachIndex(listener, n, indices, [&](AccessListener_tag::Methods& methods) { methods.preSet = method; });
}
int setPostSetListenerMethods(AccessListener_tag* l, AccessMethod* m, int n, const int* indices) {
    return storeMethod<accessPostSet>(l, m, n, indices);
}
int setPreGetListenerMethods(AccessListener_tag* l, AccessMethod* m, int n, const int* indices) {
    return storeMethod<accessPreGet>(l, m, n, indices);
}
int setPostGetListenerMethods(AccessListener_tag* l, AccessMethod* m, int n, const int* indices) {
    return storeMethod<accessPostGet>(l, m, n, indices);
}
int setPreSetListenerMethod(AccessListener_tag* l, PreSetMethod* m, int index) {
    // The address of the parameter serves as an array of one. It is read only during the call.
    return setPreSetListenerMethods(l, m, 1, &index);
}
int setPostSetListenerMethod(AccessListener_tag* l, AccessMethod* m, int index) {
    return setPostSetListenerMethods(l, m, 1, &index);
}
int setPreGetListenerMethod(AccessListener_tag* l, AccessMethod* m, int index) {
    return setPreGetListenerMethods(l, m, 1, &index);
}
int setPostGetListenerMethod(AccessListener_tag* l, AccessMethod* m, int index) {
    return setPostGetListenerMethods(l, m, 1, &index);
}
