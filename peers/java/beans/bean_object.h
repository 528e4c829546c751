// Bean objects: graphics objects that each represent one Java object. They are never drawn.
#pragma once

#include "object_model/values/owned_values.h"
#include "peers/java/beans/bean_class.h"

struct BeanObject : GObject_tag {
    ~BeanObject();  // gives up the index, on the Java side too

    BeanClassRecord* beanClass = nullptr;  // this and the next four are set by createBeanObject
    java::Ref instance;
    int index = 0;                       // identifies the object on the Java side; from 1
    std::vector<CallbackPtr> callbacks;  // by event
    std::vector<JavaValue> eventData;    // by event; empty unless its callback runs

    bool isWrapper = false;   // it was made for get or set on a Java object
    int referenceCount = 0;   // of Java values that were converted to its handle
    bool isReleased = false;  // it is deleted because the last of those is gone
};

// Gives a new record of a bean class its index and its Java object; with null a new one is made. If there is none to be
// had, the record is deleted and the result is null.
BeanObject* createBeanObject(GObject_tag* record, xzjObject* javaObject);
void newBeanObjectOfClass(GObject_tag* record);  // the same with a new Java object; raises an error instead

// Returns the handle of the bean object for a Java value, which is made if there is none yet, and counts one reference
// on it (see qvDestroyJavaObject). Returns -1 if none can be made. In java_wrappers.cpp.
double javaObjectToBeanHandle(const dqArray_tag*);

namespace qv::beans {

inline BeanObject& beanOf(GObject_tag* object) { return static_cast<BeanObject&>(*object); }
BeanObject* asBean(GObject_tag*);                    // null for null and for an object of another class
BeanObject* beanAt(int index);                       // null for a free index
GObject_tag* newBeanRecord(const BeanClassRecord&);  // for createBeanObject; no defaults are applied to it
bool hasObjects(const BeanClassRecord&);

void startBeanEvents();  // in bean_events.cpp; does its work once

}  // namespace qv::beans
