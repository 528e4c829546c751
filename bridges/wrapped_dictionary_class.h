// Makes objects of plain dictionary classes usable as graphics objects. Each such class gets a graphics class with a
// row for every readable property, and each object gets a wrapper that reads and writes it. Deleting either the object
// or its wrapper deletes the other.
#pragma once

#include "bridges/dictionary_bridge.h"
#include "object_model/object_class.h"

namespace qv {

// The private data of a wrapper.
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

// The class's initialise and destroy methods, in wrapped_dictionary_object.cpp.
void createDictionaryObjectWrapper(GObject_tag* wrapper);  // adopts the object being wrapped, or creates one
void destroyDictionaryObjectWrapper(GObject_tag* wrapper);

}  // namespace qv
