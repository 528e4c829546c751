// Allocates and releases handles, and implements the steps of a deletion. The dictionary calls them in this order:
// erase the object and run its DeleteFcn, delete its children, release what it owns, free its record.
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

// A figure is taken off the screen by hiding its window; other objects invalidate the area they
// cover. The scope lives until GO_InvalObject has returned, so the invalidation runs under its
// redraw setting. A figure without a window needs nothing.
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

bool isBeingDeleted(QBInterface* i) { return !qbdIsObjectAlive(i); }

// Skips children that are being deleted already: a callback of theirs is deleting the parent.
QBInterface* firstToDelete(QBInterface* parent) {
    // Null means that no live child is left, which ends the loop in goDeleteChildren.
    QBInterface* child = parent->getFirstDown();
    while (child && isBeingDeleted(child)) child = qbiGetNextSibling(child);
    return child;
}

// Counts just the children that firstToDelete would still return, so the guard measures the work
// that is really left.
int countToDelete(QBInterface* parent) {
    int count = 0;
    for (QBInterface* child = parent->getFirstDown(); child; child = qbiGetNextSibling(child))
        count += !isBeingDeleted(child);
    return count;
}

// Detects callbacks that create new children as fast as the old ones are deleted.
class RunawayGuard {
public:
    explicit RunawayGuard(QBInterface* parent) : parent_(parent), limit_(parent->getChildCount()) {}

    // Called after each deletion. With 3 children at the start, the first three calls return true
    // at once. A fourth deletion means that a callback added children, so they are counted again:
    // 2 left starts a new round with limit 2, while 3 or more left counts as a runaway.
    bool mayContinue() {
        if (++deleted_ <= limit_) return true;
        deleted_ = 0;
        const int left = countToDelete(parent_);
        // Only a strictly smaller count is progress. The limit falls with each such round, so
        // rounds without a warning cannot go on for ever.
        if (left < limit_) {
            limit_ = left;
            return true;
        }
        GObject_tag* object = qv::graphicsObjectOf(parent_);
        // The eleventh runaway round gives up, and goDeleteChildren then stops although children
        // remain.
        if (!object || ++warnings_ > mostWarnings) return false;
        dqWarningMsgIdAndTxt("ZEVRA:qv:g_object:TooManyObjectsCreatedWhileDeletingChildren",
                             "Too many objects created while deleting %s children;\n"
                             "removing DeleteFcn of all descendants to prevent infinite loop",
                             utGetClassName(object->classId));
        goClearDeleteFcnInTree(object);
        return true;
    }

private:
    static constexpr int mostWarnings = 10;  // clearing DeleteFcns does not stop listeners that create objects
    QBInterface* parent_;
    int limit_, deleted_ = 0, warnings_ = 0;
};

// Each field is emptied before its old value is released, so code reached from a release function,
// or a second call, finds null and not a freed pointer.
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

// The private record goes last, because the destroy callback and the class's destroy method may
// still read privateData.
void runClassDestroy(GObject_tag* object) {
    const qv::ClassDescriptor* descriptor = object->objectClass ? object->objectClass->descriptor : nullptr;
    if (object->destroyCallback) object->destroyCallback(object);
    if (descriptor && descriptor->description) destroyVZOWrapper(object);  // an adapter's wrapper is not ours
    if (object->methods && object->methods->destroy) object->methods->destroy(object);
    if (descriptor && descriptor->privateRecord.free && object->privateData)
        descriptor->privateRecord.free(std::exchange(object->privateData, nullptr));
}

}  // namespace

qv::UnfinishedObject::~UnfinishedObject() {
    // An equal count means that the scope was left normally, and the object stays. Comparing
    // counts also works while another exception is already unwinding: made at 1 and left at 1
    // keeps the object, left at 2 deletes it.
    if (std::uncaught_exceptions() == exceptions_) return;
    cleanup_.RestoreSignals();
    FirstError lost;  // the original error takes precedence
    // get() is null when the object is already deleted or being deleted, so it is not destroyed
    // twice. An exception that escaped from here during unwinding would end the process, so the
    // error is held in lost and not rethrown.
    if (GObject_tag* left = object_.get()) lost.guard([&] { qbdDestroyObject(left); });
}

void HO_InitObject(GObject_tag* object) {
    // -1 means not registered yet; the first object registers the class and later ones reuse its
    // id.
    if (HObject_class == -1) HObject_class = utRegisterObjectClass("HObject", -1, nullptr);
    object->classId = HObject_class;
    object->handle = new_handle(object);
}
void goReleaseHandle(GObject_tag* object) {
    // A negative handle means none, while 0 counts as a real one. The field is set to -1 first, so
    // a repeated call does nothing.
    if (object->handle >= 0) destroy_handle(std::exchange(object->handle, -1));
}
void HO_Delete(GObject_tag* object) { qbdDestroyObject(object); }
void HO_DestroyObject(GObject_tag* object) {
    object->operations->destroy(object);
    markRootUpdatePending();
}

void goObjectBeingDestroyed(QBInterface* i) {
    // Keeps the interface valid until the end of the function, whatever DeleteFcn does to the
    // object.
    const QBInterfaceRef hold(i);
    auto* object = static_cast<GObject_tag*>(i->getObject());
    qbdSetDeletionState(object, false);
    // Erasing comes before DeleteFcn and runs with the deletion state false; the state is true by
    // the time the callback starts.
    eraseFromScreen(object);
    qbdSetDeletionState(object, true);
    if (object->deleteFcn)
        goCallInternalCallback(object, object->deleteFcn, "DeleteFcn", nullptr, nullptr, nullptr,
                               dqCreateDoubleMatrix(0, 0, 0));
}

// Callbacks of the children may delete, add and move others, so the next child is looked up each time.
void goDeleteChildren(GObject_tag* object) {
    // Held through the whole loop, because a child's callback may destroy the parent and the check
    // after each deletion still asks this interface.
    const QBInterfaceRef parent(object->qbi);
    RunawayGuard guard(parent.get());
    FirstError error;
    while (QBInterface* next = firstToDelete(parent.get())) {
        const QBInterfaceRef child(next);
        // An error from one child is kept until the loop has ended, so the siblings are still
        // deleted before it is rethrown.
        error.guard([&] { next->destroy(QBDatabaseClient::getExternalClient()); });
        if (qbiIsDestroyed(parent.get())) break;
        // A child that survived must be detached, or firstToDelete would return it again in every
        // pass.
        if (!isBeingDeleted(next) && next->getParent() == parent.get())
            error.guard([&] { qbiSetParent(next, nullptr); });  // its class refused the deletion
        if (!guard.mayContinue()) break;
    }
    error.rethrow();
}

void GO_DestroyObject(GObject_tag* object) {
    if (object->qbi && !qbdIsGObjectClass(object->qbi->getDatabaseClass())) return;
    // Raised before anything is released, so the root object stays whole when the deletion is
    // refused.
    if (object->classId == ROOT_object && !qvIsShuttingDown())
        dqErrorMsgIdAndTxt("ZEVRA:qv:g_object:CannotDeleteObject", "Root object may not be deleted");
    runClassDestroy(object);
    // The axes are found through the object's interface, so they must be told before sgo_qbi cuts
    // that link below.
    if (object->visible && get_parent_axes(object)) axis_child_data_changed(object);
    releaseOwnValues(object);
    defaultsFreeAll(std::exchange(object->defaults, nullptr));
    sgo_qbi(object, nullptr);
    goReleaseHandle(object);
}

void goDestroyAndFree(GObject_tag* object) {
    GO_DestroyObject(object);
    // objectClass is read after GO_DestroyObject, so that function must leave it in place: it
    // decides how the record is freed.
    if (object->objectClass)
        object->objectClass->descriptor->record.free(object);
    else
        delete object;
}
