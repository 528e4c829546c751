// Changes that listeners are notified of although no property is set, such as a value that is converted to new units.
#pragma once

#include "object_model/object_ref.h"

namespace qv {

// Sends the property's pre-set event, calls change(), and sends the post-set event. A listener may delete the object,
// in which case the remaining steps are skipped.
template <class Value, class Change>
void announceChange(const ObjectRef& object, const char* property, Value value, Change change) {
    QBPropInfo* info = object.interface()->getProperty(property);
    qbiSendPropertyPreSetEvent(object.interface(), info, &value, 1);
    if (!object) return;
    change();
    qbiSendPropertyPostSetEvent(object.interface(), info, &value, 1);
}

}  // namespace qv
