// The dictionary node of a graphics object: its creation, its life-cycle state and its attachment.
#include "bridges/dictionary_bridge.h"
#include "object_model/object_deletion.h"

namespace {

// Ties a graphics object to its dictionary node, so that a destruction run by the dictionary
// reaches the object's own deletion code. setupQVQBInterface makes the node or gives an existing
// one its new class, and the node's life state then tells whether deletion has begun.
class QVInterface final : public QBInterface {
public:
    using QBInterface::QBInterface;
    void beginDestroy() override { goObjectBeingDestroyed(this); }
    void deleteChildren() override { goDeleteChildren(object()); }
    bool isUserVisible() override { return object() && goIsHandleVisible(object()); }

private:
    GObject_tag* object() const { return static_cast<GObject_tag*>(getObject()); }
};

}  // namespace

void setupQVQBInterface(GObject_tag* object) {
    QBClass* dictionaryClass = qv::dictionaryClassOf(object->classId);
    // An object that already has a node keeps it; only the class changes.
    if (object->qbi) return object->qbi->setDatabaseClass(dictionaryClass);
    auto* made = new QVInterface(object, dictionaryClass);
    sgo_qbi(object, made);
    qbiReleaseReference(made);  // the object keeps it from now on
}

void qbdSetDeletionState(GObject_tag* object, bool deleting) {
    if (object->qbi) object->qbi->setLifeState(deleting ? QB_BEING_DELETED : QB_COMPLETE);
}
bool qbdIsObjectAlive(QBInterface* i) { return i && i->getLifeState() < QB_BEING_DELETED; }
bool qbdIsObjectBeingDeleted(GObject_tag* object) {
    return object->qbi && object->qbi->getLifeState() >= QB_BEING_DELETED;
}

int qbdGetAttachmentKey() {
    // Taken once, on the first call, so that storing and reading an attachment use the same key.
    static const int key = ++QBInterface::sNextUniqueAttachmentKey;
    return key;
}
void qbdSetAttachment(QBInterface* i, void* attachment) { i->setAttachment(qbdGetAttachmentKey(), attachment); }
