// The life of an object's handle, and the steps of its end. The dictionary drives them: the object is notified that it
// is to go, its children go, then what it owns, then its record.
#include "object_model/object_deletion.h"

#include "bridges/class_objects/wrapper.h"
#include "bridges/dictionary_bridge.h"
#include "include/internal/axes_services.h"
#include "include/internal/figure_services.h"
#include "include/internal/root_services.h"
#include "include/internal/selection_handles.h"
#include "object_model/listeners/callbacks.h"
#include "object_model/object_class.h"
#include "object_model/properties/defaults.h"
#include "object_model/redraw.h"
#include "object_model/startup/library_startup.h"
#include "platform/objects/dictionary/delivery.h"

namespace {

void eraseFromScreen(GObject_tag* object) {
    if (object->classId != FIGURE_object) {
        qv::RedrawScope scope(true, qv::redrawState.immediateDraw);
        return GO_InvalObject(object);
    }
    if (WinRec* window = gf_window(object)) {
        set_current_Window(window);
        wm_HideWindow(window);
    }
}

bool isGoing(QBInterface* i) { return i->getLifeState() >= 2; }

// Those already being deleted are further up in the stack: one of their callbacks deletes the parent.
QBInterface* firstToDelete(QBInterface* parent) {
    QBInterface* child = parent->getFirstDown();
    while (child && isGoing(child)) child = qbiGetNextSibling(child);
    return child;
}

int countToDelete(QBInterface* parent) {
    int count = 0;
    for (QBInterface* child = parent->getFirstDown(); child; child = qbiGetNextSibling(child)) count += !isGoing(child);
    return count;
}

// Notices when callbacks make new children as fast as the old ones go.
class RunawayGuard {
public:
    explicit RunawayGuard(QBInterface* parent) : parent_(parent), limit_(parent->getChildCount()) {}

    bool mayGoOn() {
        if (++deleted_ <= limit_) return true;
        deleted_ = 0;
        const int left = countToDelete(parent_);
        if (left < limit_) {
            limit_ = left;
            return true;
        }
        GObject_tag* object = qv::graphicsObjectOf(parent_);
        if (!object || ++warnings_ > mostWarnings) return false;
        dqWarningMsgIdAndTxt("ZEVRA:qv:g_object:TooManyObjectsCreatedWhileDeletingChildren",
                             "Too many objects created while deleting %s children;\n"
                             "removing DeleteFcn of all descendants to prevent infinite loop",
                             utGetClassName(object->classId));
        goClearDeleteFcnInTree(object);
        return true;
    }

private:
    static constexpr int mostWarnings = 10;  // listeners may create objects, too, and they stay
    QBInterface* parent_;
    int limit_, deleted_ = 0, warnings_ = 0;
};

void releaseOwnValues(GObject_tag* object) {
    freeSelectionHandles(std::exchange(object->selectionHandles, nullptr));
    for (QCallback** callback : {&object->buttonDownFcn, &object->createFcn, &object->deleteFcn})
        DestroyQCallback(std::exchange(*callback, nullptr));
    for (char** text : {&object->helpTopicKey, &object->tag}) utFree(std::exchange(*text, nullptr));
    for (dqArray_tag** array :
         {&object->userData, &object->applicationData, &object->behavior, &object->faceNormals, &object->vertexNormals})
        dqReleaseArray(std::exchange(*array, nullptr));
    utFree(std::exchange(object->children, {}).handles);
    goFreeAppliedFlags(object);
}

void runClassDestroy(GObject_tag* object) {
    const qv::ClassDescriptor* descriptor = object->objectClass ? object->objectClass->descriptor : nullptr;
    if (object->destroyCallback) object->destroyCallback(object);
    if (descriptor && descriptor->description) destroyVZOWrapper(object);  // in an adapter the instance is not ours
    if (object->methods && object->methods->destroy) object->methods->destroy(object);
    if (descriptor && descriptor->privateRecord.free && object->privateData)
        descriptor->privateRecord.free(std::exchange(object->privateData, nullptr));
}

}  // namespace

qv::UnfinishedObject::~UnfinishedObject() {
    if (std::uncaught_exceptions() == exceptions_) return;
    cleanup_.RestoreSignals();
    FirstError lost;  // the error under way counts
    if (GObject_tag* left = object_.get()) lost.guard([&] { qbdDestroyObject(left); });
}

void HO_InitObject(GObject_tag* object) {
    if (HObject_class == -1) HObject_class = utRegisterObjectClass("HObject", -1, nullptr);
    object->classId = HObject_class;
    object->handle = new_handle(object);
}
void goReleaseHandle(GObject_tag* object) {
    if (object->handle >= 0) destroy_handle(std::exchange(object->handle, -1));
}
void HO_Delete(GObject_tag* object) { qbdDestroyObject(object); }
void HO_DestroyObject(GObject_tag* object) {
    object->operations->destroy(object);
    markRootUpdatePending();
}

void goObjectBeingDestroyed(QBInterface* i) {
    const QBInterfaceRef hold(i);
    auto* object = static_cast<GObject_tag*>(i->getObject());
    i->setLifeState(1);
    eraseFromScreen(object);
    i->setLifeState(2);
    if (object->deleteFcn)
        goCallInternalCallback(object, object->deleteFcn, "DeleteFcn", nullptr, nullptr, nullptr,
                               dqCreateDoubleMatrix(0, 0, 0));
}

// Callbacks of the children may delete, add and move others, so each turn asks for the next one.
void goDeleteChildren(GObject_tag* object) {
    const QBInterfaceRef parent(object->qbi);
    RunawayGuard guard(parent.get());
    FirstError error;
    while (QBInterface* next = firstToDelete(parent.get())) {
        const QBInterfaceRef child(next);
        error.guard([&] { next->destroy(QBDatabaseClient::getExternalClient()); });
        if (qbiIsDestroyed(parent.get())) break;
        if (!isGoing(next) && next->getParent() == parent.get())
            error.guard([&] { qbiSetParent(next, nullptr); });  // it refused to go
        if (!guard.mayGoOn()) break;
    }
    error.rethrow();
}

void GO_DestroyObject(GObject_tag* object) {
    if (object->qbi && !qbdIsGObjectClass(object->qbi->getDatabaseClass())) return;
    if (object->classId == ROOT_object && !qvIsShuttingDown())
        dqErrorMsgIdAndTxt("ZEVRA:qv:g_object:CannotDeleteObject", "Root object may not be deleted");
    runClassDestroy(object);
    if (object->visible && get_parent_axes(object)) axis_child_data_changed(object);
    releaseOwnValues(object);
    defaultsFreeAll(std::exchange(object->defaults, nullptr));
    sgo_qbi(object, nullptr);
    goReleaseHandle(object);
}

void goDestroyAndFree(GObject_tag* object) {
    GO_DestroyObject(object);
    if (object->objectClass)
        object->objectClass->descriptor->record.free(object);
    else
        delete object;
}
