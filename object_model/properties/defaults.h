// Default values that objects hold for what is created below them, factory values, reset, and the listings.
// An object's chain: its head, its own defaults, its parent's head, the parent's defaults, and so on to the root.
#pragma once

#include "object_model/object_ref.h"
#include "object_model/properties/record.h"

struct DefaultNode {
    char* key = nullptr;  // class name and property name as given; null in a head
    int classId = -1;
    PropertyRecord* record = nullptr;  // null marks a head
    PropertyValue value;
    DefaultNode* next = nullptr;
    int holders = 1;  // of a head: its object, and the chains that lead to it
};

DefaultNode* newDefaultsHead();
void defaultsLinkToParent(DefaultNode* head, DefaultNode* parentHead);  // null unlinks
DefaultNode* defaultsParentChain(DefaultNode* head);                    // the next ancestor's head
DefaultNode* defaultsFindNode(DefaultNode* head, int classId, PropertyRecord*);
const PropertyValue* defaultsFindValue(const char* key, DefaultNode* chain);
const PropertyValue* defaultsFindValue(int classId, PropertyRecord*, DefaultNode* chain);  // the nearest one
void defaultsSetInt(const char* key, int, DefaultNode* head);                              // setters take pointers over
void defaultsSetDouble(const char* key, double, DefaultNode* head);
void defaultsSetPointer(const char* key, void*, DefaultNode* head);
void defaultsRemove(const char* key, DefaultNode* head);
void defaultsClearOwn(DefaultNode* head);
void defaultsFreeAll(DefaultNode* head);  // an empty head stays while chains lead to it
void defaultsCopyOwn(DefaultNode* from, DefaultNode* to);
void defaultsApplyInherited(GObject_tag*, DefaultNode* chain);
bool canBeAncestorClass(int classOfDefaults, int classOfHolder);
dqArray_tag* propGetDefaultAsArray(int classId, PropertyRecord*, DefaultNode* chain);  // null chain: the factory value

void goBeginDefaultPass(GObject_tag*, int mode);  // 0 creation, 1 reset, 2 all; ends with goFreeAppliedFlags
void goApplyFactoryDefaults(GObject_tag*, int mode);
void goReset(GObject_tag*);

// Listings. The mode is 0 for values, 1 for possible values.
void goGetListing(GObject_tag*);
void goSetListing(GObject_tag*);
void goPrintCommonProperties(GObject_tag*, int mode);
void printPropertyListing(PropertyRecord* const* records, int count, int mode, GObject_tag*);
void printValueBrief(const dqArray_tag*);
dqArray_tag* allPropertiesStruct(GObject_tag*, int mode);
dqArray_tag* enumValuesCell(PropertyRecord*);
void listOwnDefaults(DefaultNode* head, int classId, dqArray_tag** out, int mode);
void listFactoryValues(int classId, dqArray_tag** out, int mode);
void printSetHelp(GObject_tag*, const char* name);

namespace qv {
// A default pass over one object until the end of the scope. The flags are never left behind: later sets would be lost.
class DefaultPass {
public:
    DefaultPass(GObject_tag* object, int mode) : object_(object) { goBeginDefaultPass(object, mode); }
    ~DefaultPass() {
        if (GObject_tag* record = object_.record()) goFreeAppliedFlags(record);
    }
    DefaultPass(const DefaultPass&) = delete;

private:
    ObjectRef object_;
};
}  // namespace qv
