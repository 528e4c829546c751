// The defaults that objects hold for what is created below them, as one chain from an object up to the root.
#include <utility>

#include "object_model/properties/class_property_map.h"
#include "object_model/properties/defaults.h"

namespace {

uint64_t lastNumber = 0;

DefaultNode* lastOwn(DefaultNode* head) {
    while (head->next && head->next->record) head = head->next;
    return head;
}
// Returns the link to the matching own node or, without a match, the link after the last own node.
DefaultNode** linkTo(DefaultNode* head, int classId, const PropertyRecord* record) {
    DefaultNode** link = &head->next;
    while (*link && (*link)->record && !((*link)->record == record && (*link)->classId == classId))
        link = &(*link)->next;
    return link;
}
DefaultNode* unlink(DefaultNode* head, int classId, const PropertyRecord* record) {
    DefaultNode** link = linkTo(head, classId, record);
    DefaultNode* node = *link;
    if (!node || !node->record) return nullptr;
    *link = node->next;
    return node;
}
void append(DefaultNode* head, DefaultNode* node) {
    node->number = ++lastNumber;
    DefaultNode* last = lastOwn(head);
    node->next = std::exchange(last->next, node);
}
void freeNode(DefaultNode* node) {
    propFreeValue(node->record, node->value);
    utFree(node->key);
    delete node;
}
void releaseHead(DefaultNode* head) {
    if (head && --head->holders == 0) delete head;
}
char* copyKey(const char* key) { return static_cast<char*>(utOutOfMemoryCheck(utStrdup(key))); }

}  // namespace

DefaultNode* newDefaultsHead() { return new DefaultNode; }
void defaultsLinkToParent(DefaultNode* head, DefaultNode* parentHead) {
    if (parentHead) ++parentHead->holders;
    releaseHead(std::exchange(lastOwn(head)->next, parentHead));
}
DefaultNode* defaultsParentChain(DefaultNode* head) { return lastOwn(head)->next; }

DefaultNode* defaultsFindNode(DefaultNode* head, int classId, PropertyRecord* record) {
    DefaultNode* node = *linkTo(head, classId, record);
    return node && node->record ? node : nullptr;
}
const PropertyValue* defaultsFindValue(int classId, PropertyRecord* record, DefaultNode* chain) {
    for (DefaultNode* node = chain; node; node = node->next)
        if (node->record == record && node->classId == classId && record) return &node->value;
    return nullptr;
}
const PropertyValue* defaultsFindValue(const char* key, DefaultNode* chain) {
    int classId;
    PropertyRecord* record;
    qv::resolveDefaultName(key, &classId, &record);
    return defaultsFindValue(classId, record, chain);
}

// A default that is set again moves to the end.
void defaultsSet(const char* key, PropertyValue value, DefaultNode* head) {
    int classId;
    PropertyRecord* record;
    qv::resolveDefaultName(key, &classId, &record);
    if (!record) return;
    DefaultNode* node = unlink(head, classId, record);
    if (node) {
        PropertyValue old = std::exchange(node->value, value);
        if (old.p != value.p) propFreeValue(record, old);
    } else {
        node = new DefaultNode{copyKey(key), classId, record, value};
    }
    append(head, node);
}

uint64_t defaultsLastNumber() { return lastNumber; }

void defaultsRemove(const char* key, DefaultNode* head) {
    int classId;
    PropertyRecord* record;
    qv::resolveDefaultName(key, &classId, &record);
    if (DefaultNode* node = record ? unlink(head, classId, record) : nullptr) freeNode(node);
}
void defaultsClearOwn(DefaultNode* head) {
    while (head->next && head->next->record) {
        DefaultNode* node = head->next;
        head->next = node->next;
        freeNode(node);
    }
}
void defaultsFreeAll(DefaultNode* head) {
    if (!head) return;
    defaultsClearOwn(head);
    defaultsLinkToParent(head, nullptr);
    releaseHead(head);
}
void defaultsCopyOwn(DefaultNode* from, DefaultNode* to) {
    for (DefaultNode* node = from->next; node && node->record; node = node->next)
        append(to, new DefaultNode{copyKey(node->key), node->classId, node->record,
                                   propCopyValue(node->record, node->value)});
}

// An object may hold defaults for the classes that can be among its descendants. Only menus may hold defaults for their
// own class. Class -1 means all defaults.
bool canBeAncestorClass(int classOfDefaults, int classOfHolder) {
    if (classOfDefaults == classOfHolder) return classOfHolder == UIMENU_object;
    if (classOfHolder == UIMENU_object) return false;
    if (classOfHolder == ROOT_object) return true;
    if (classOfDefaults == ROOT_object) return false;
    const int childless[] = {UICONTROL_object, UITABLE_object,   TEXT_object,  LINE_object, PATCH_object,
                             SURFACE_object,   RECTANGLE_object, LIGHT_object, IMAGE_object};
    for (int classId : childless)
        if (classOfHolder == classId) return false;
    if (classOfHolder != AXES_object) return true;
    return classOfDefaults != FIGURE_object && classOfDefaults != UICONTROL_object &&
           classOfDefaults != UITABLE_object && classOfDefaults != UIMENU_object;
}

dqArray_tag* propGetDefaultAsArray(int classId, PropertyRecord* record, DefaultNode* chain) {
    if (!(record->access & qv::canDefault)) {
        propFindFailedErrorForClass("Default can not be queried for", classId, record->name);
        return nullptr;
    }
    propWarnIfObsolete(record, classId);
    const PropertyValue* held = defaultsFindValue(classId, record, chain);
    PropertyValue value = held ? *held : propFactoryValue(record);
    PropertyRecord::GetConvert* convert = propGetConvertFcn(record);
    return convert ? convert(record, nullptr, chain, &value, record->enumTable) : nullptr;
}
