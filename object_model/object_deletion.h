// Deletion, reparenting and the order of children: the library's side of the dictionary's tree.
#pragma once

#include <exception>

#include "object_model/object_ref.h"
#include "platform/core/exceptions.h"

void goReparent(GObject_tag*, GObject_tag* parent);  // null detaches
void goRestackNativePeer(GObject_tag*);
void goObjectBeingDestroyed(QBInterface*);  // first step of every deletion: erases, runs DeleteFcn
void goDeleteChildren(GObject_tag*);
void GO_DestroyObject(GObject_tag*);  // releases what the object owns
void goDestroyAndFree(GObject_tag*);  // also frees the record
void HO_DestroyObject(GObject_tag*);
void HO_InitObject(GObject_tag*);
void goReleaseHandle(GObject_tag*);

// Functions of the common rows and of rows that share their rules.
PropertyValue goGetChildrenIncludingSceneViewer(GObject_tag*, const PropertyRecord*);
void goSetChildrenOrder(GObject_tag*, PropertyValue, PropertyRecord*);
void goReparentByHandle(GObject_tag*, PropertyValue, PropertyRecord*);
void goSetNormalMode(GObject_tag*, PropertyValue, PropertyRecord*);
void goSetVertexNormals(GObject_tag*, PropertyValue, PropertyRecord*);
void goStoreComputedNormals(GObject_tag*, dqArray_tag*);  // silently: no redraw, NormalMode stays
void goSetFaceNormalsCache(GObject_tag*, dqArray_tag*);
void goSetSelectionHighlight(GObject_tag*, PropertyValue, PropertyRecord*);
PropertyRecord::GetConvert HandleList_get_convert_fcn;
PropertyRecord::SetCheck Matrix_to_Children_set_check_fcn, Matrix_to_Parent_set_check_fcn,
    Matrix_to_UIContextMenu_set_check_fcn;

namespace qv {
class UnfinishedObject {  // deletes the object if an exception interrupts its creation
public:
    explicit UnfinishedObject(GObject_tag* object) : object_(object) {}
    ~UnfinishedObject();
    UnfinishedObject(const UnfinishedObject&) = delete;
    GObject_tag* get() const { return object_.get(); }
    const ObjectRef& ref() const { return object_; }

private:
    int exceptions_ = std::uncaught_exceptions();
    Tavrin::System::MacroCleanup cleanup_;
    ObjectRef object_;
};
bool isBeingRestacked(const QBInterface*);  // detached only to be attached again, in front of its siblings
bool hasStackedPeer(int classId);           // user-interface objects whose peers keep an order of their own
}  // namespace qv
