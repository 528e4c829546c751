// Keeps an object's identity across code that may delete it: callbacks, listeners, event pumps, dialogs.
#pragma once

#include "object_model/graphics_object.h"

namespace qv {

class ObjectRef {
public:
    ObjectRef() = default;
    explicit ObjectRef(GObject_tag* object) : interface_(object ? object->qbi : nullptr) {}

    // The record while it exists, also during its own deletion; null afterwards.
    GObject_tag* record() const {
        QBInterface* i = interface_.get();
        return i ? static_cast<GObject_tag*>(i->getObject()) : nullptr;
    }
    // The object while it is neither deleted nor being deleted.
    GObject_tag* get() const { return interface_.get() && interface_.isAlive() ? record() : nullptr; }
    explicit operator bool() const { return get() != nullptr; }
    QBInterface* interface() const { return interface_.get(); }

private:
    QBInterfaceRef interface_;
};

}  // namespace qv
