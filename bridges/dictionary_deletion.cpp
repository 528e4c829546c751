// Deletion goes through the dictionary, which runs its steps in order: DeleteFcn, children, the record.
#include <memory>

#include "bridges/dictionary_bridge.h"
#include "include/internal/root_services.h"
#include "object_model/object_deletion.h"

namespace {

void destroy(QBInterface* i) {
    QBInterfaceRef hold(i);
    i->destroy(QBDatabaseClient::getExternalClient());
}

struct ReleaseVector {
    void operator()(QBInterfaceVector* v) const { QBInterfaceVectorType::getType()->releaseValue(v); }
};

// Skips objects that are destroyed already, for example by the DeleteFcn of an earlier element.
void destroyEach(const dqArray_tag* handles) {
    void* converted = QBInterfaceVectorType::getType()->getZevraConversion()->arrayToValue(handles);
    std::unique_ptr<QBInterfaceVector, ReleaseVector> vector(static_cast<QBInterfaceVector*>(converted));
    for (int k = 0; k < vector->count; ++k) {
        QBInterface* i = vector->items[k];
        if (qbiIsDestroyed(i)) continue;
        if (i == get_root_object_qbi()) throw new GenericException("Root object may not be deleted");
        destroy(i);
    }
}

}  // namespace

void qbdDestroyObject(GObject_tag* object) { object->qbi ? destroy(object->qbi) : HO_DestroyObject(object); }

void qbdDeleteHandles(dqArray_tag* handles) {
    utInterruptMode deferred(0);
    try {
        destroyEach(handles);
    } catch (Exception* e) {
        qv::raiseAsHostError(e, "ZEVRA:qv:qbd_interface:CannotDelete");
    }
}
