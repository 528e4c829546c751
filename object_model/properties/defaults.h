// Default values that objects hold for what is created below them, factory values, reset, and the listings.
// An object's chain: its head, its own defaults, its parent's head, the parent's defaults, and so on to the root.
#pragma once

#include <functional>

#include "object_model/object_ref.h"
#include "object_model/properties/record.h"

struct DefaultNode {
    char* key = nullptr;  // class name and property name as given; null in a head
    int classId = -1;
    PropertyRecord* record = nullptr;  // null marks a head
    PropertyValue value;
    DefaultNode* next = nullptr;
    int holders = 1;      // reference count of a head: its object and the chains that link to it
    uint64_t number = 0;  // in the order in which all defaults of the session were set
};

DefaultNode* newDefaultsHead();
void defaultsLinkToParent(DefaultNode* head, DefaultNode* parentHead);  // null unlinks
DefaultNode* defaultsParentChain(DefaultNode* head);                    // the next ancestor's head
DefaultNode* defaultsFindNode(DefaultNode* head, int classId, PropertyRecord*);
const PropertyValue* defaultsFindValue(const char* key, DefaultNode* chain);
const PropertyValue* defaultsFindValue(int classId, PropertyRecord*, DefaultNode* chain);  // the nearest one
void defaultsSet(const char* key, PropertyValue, DefaultNode* head);  // takes ownership of a pointer value
uint64_t defaultsLastNumber();
void defaultsRemove(const char* key, DefaultNode* head);
void defaultsClearOwn(DefaultNode* head);
void defaultsFreeAll(DefaultNode* head);  // an empty head stays while chains lead to it
void defaultsCopyOwn(DefaultNode* from, DefaultNode* to);
void defaultsApplyInherited(GObject_tag*, DefaultNode* chain);
bool canBeAncestorClass(int classOfDefaults, int classOfHolder);
dqArray_tag* propGetDefaultAsArray(int classId, PropertyRecord*, DefaultNode* chain);  // null chain: the factory value

namespace qv {
enum class PassMode { creation, reset, everyProperty };  // which properties a default pass may set
enum class ListingMode { values, possibleValues };       // as get lists them, or as set does
}  // namespace qv

void goBeginDefaultPass(GObject_tag*, qv::PassMode);  // goFreeAppliedFlags ends the pass
void goApplyFactoryDefaults(GObject_tag*, qv::PassMode);
// The step of creation that gives a new object its class's properties and their factory values.
void goSetPropertyMapAndApplyDefaults(GObject_tag*, const qv::ClassPropertyMap*);
void goReset(GObject_tag*);

// Listings. Those with `out` return a struct there, or print when it is null.
void goGetListing(GObject_tag*);
void goSetListing(GObject_tag*);
void goPrintCommonProperties(GObject_tag*, qv::ListingMode);
void printPropertyListing(PropertyRecord* const* records, int count, qv::ListingMode, GObject_tag*);
void printValueBrief(const dqArray_tag*);
dqArray_tag* allPropertiesStruct(GObject_tag*, qv::ListingMode);
dqArray_tag* enumValuesCell(PropertyRecord*);
void listOwnDefaults(DefaultNode* head, int classId, dqArray_tag** out, qv::ListingMode);
void listFactoryValues(int classId, dqArray_tag** out, qv::ListingMode);
void printSetHelp(GObject_tag*, const char* name);

namespace qv {
// Begins a default pass and ends it with the scope. Flags left behind by an error would make later sets do nothing.
class DefaultPass {
public:
    DefaultPass(GObject_tag* object, PassMode mode) : object_(object) { goBeginDefaultPass(object, mode); }
    ~DefaultPass() {
        if (GObject_tag* record = object_.record()) goFreeAppliedFlags(record);
    }
    DefaultPass(const DefaultPass&) = delete;

private:
    ObjectRef object_;
};

// Within its scope, the first object that is made inherits only the defaults for which `counts` returns true. Objects
// that its callbacks make inherit all, as always.
class InheritsOnly {
public:
    using Counts = std::function<bool(const DefaultNode&)>;
    explicit InheritsOnly(Counts counts);
    ~InheritsOnly();
    InheritsOnly(const InheritsOnly&) = delete;

private:
    const Counts counts_;
};
}  // namespace qv
