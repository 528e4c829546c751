// Nodes of the class object system: instances with their data and listeners, and the same kind of reference for
// classes, properties and methods.
#pragma once

#include <cstddef>
#include <vector>

#include "platform/objects/class_objects/values.h"

namespace vzob {

using VZOEventCallback = void (*)(VZOInterface* source, VZOEventData* data, void* context);

class VZOInterface {  // class, property, method or instance
public:
    VZOInterface(const VZOInterface&) = delete;
    VZOInterface& operator=(const VZOInterface&) = delete;
    VZOClass* getClass() const { return class_; }                         // of an instance; null for the other kinds
    VZOInterfacePtr findProperty(const char* name);                       // the meta-property; empty for none
    VZOValue getProperty(VZOClient* c, const VZOInterfacePtr& property);  // internal form; see releaseProperty
    void releaseProperty(const VZOInterfacePtr& property, VZOValue v);
    void setProperty(VZOClient* c, const VZOInterfacePtr& property, VZOValue v);
    dqArray_tag* getPropertyArray(VZOClient* c, const char* name);  // as a host array; null for no such property
    void setPropertyArray(VZOClient* c, const char* name, const dqArray_tag* a);
    // An instance has one data slot, accessible under the name of its class or of any superclass, including "handle".
    void setInstanceData(const VZONameID& className, void* data);
    void* getInstanceData(const VZONameID& className) const;
    void deleteInstance(int unused);  // callers pass 0. Keeps the data; the last reference frees the node
    bool isDeleted() const { return deleted_; }
    void fireEvent(VZOClient* c, const VZONameID& event, VZOEventData* data);
    void addEventListener(const VZONameID& event, VZOEventCallback f, void* context);
    void removeEventListener(const VZONameID& event, VZOEventCallback f, void* context);
    static VZONameID getPostSetEvent();

protected:
    VZOInterface() = default;
    virtual ~VZOInterface();

private:
    friend class VZOInterfacePtr;
    friend class VZOClass;
    struct Listener {
        VZONameID event;
        VZOEventCallback call;  // null once removed
        void* context;
    };
    void forgetRemovedListeners();
    int references_ = 0;
    int deliveries_ = 0;  // in progress
    bool deleted_ = false;
    VZOClass* class_ = nullptr;
    void* data_ = nullptr;
    std::vector<Listener> listeners_;
};

class VZOIterator {  // over the methods of one name
public:
    explicit VZOIterator(std::vector<VZOInterfacePtr> methods) : methods_(std::move(methods)) {}
    bool hasMoreElements() const { return next_ < methods_.size(); }
    VZOInterfacePtr nextElement();  // empty after the last one

private:
    std::vector<VZOInterfacePtr> methods_;
    size_t next_ = 0;
};

class VZOEventData {
public:
    virtual ~VZOEventData();
    virtual VZONameID getEventName() const = 0;
};

class VZOPropertyEventData : public virtual VZOEventData {
public:
    virtual VZOInterfacePtr getProperty() const = 0;
    virtual VZOPropertyEventData* copy() const = 0;  // free it with dispose
    virtual void dispose() = 0;
    virtual dqArray_tag* getNewValue() const = 0;  // not owned
    virtual VZOInterfacePtr getSource() const = 0;
};

}  // namespace vzob
