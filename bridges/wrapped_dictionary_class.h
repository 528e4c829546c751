// Objects of plain dictionary classes as graphics objects: each such class gets a graphics class with a property for
// every one that may be read, each object a graphics object that reads and writes it. They live and die together.
#pragma once

#include "bridges/dictionary_bridge.h"
#include "object_model/object_class.h"

namespace qv {

// What is behind a wrapper: the record's private data.
struct WrappedObject {
    QBInterfaceRef object;
    std::unique_ptr<QBListener> destroyedListener;
};
inline QBInterface* wrappedObject(const GObject_tag* wrapper) {
    return static_cast<WrappedObject*>(wrapper->privateData)->object.get();
}

// The graphics class of a dictionary class, made the first time that it is asked for. Null when its name belongs to
// another class already.
const ObjectClass* wrapperClassOf(QBClass*);
QBClass* wrappedClassOf(const GObject_tag* wrapper);
bool isWrapper(const GObject_tag*);

// The rest of a wrapper's class: wrapped_dictionary_object.cpp
void createDictionaryObjectWrapper(GObject_tag* wrapper);  // a new one, unless an existing one is being wrapped
void destroyDictionaryObjectWrapper(GObject_tag* wrapper);

}  // namespace qv
