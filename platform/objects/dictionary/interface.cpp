// The life cycle of a node, and its attachments, instance properties and listeners. See interface_values.cpp for sets
// and gets, and interface_tree.cpp for the tree.
#include "platform/objects/dictionary/interface.h"

#include <algorithm>
#include <utility>

#include "platform/objects/dictionary/delivery.h"
#include "platform/objects/dictionary/interface_extras.h"
#include "platform/objects/dictionary/listener_list.h"
#include "platform/objects/dictionary/names.h"
#include "platform/objects/dictionary/object_tree.h"

int QBInterface::sNextUniqueAttachmentKey = 0;
unsigned QBInterface::sTreeChanges = 0;

QBInterface::QBInterface(void* object, QBClass* c) : object_(object), class_(c) {
    if (class_) ++class_->interfaces_;
}

// The new class is counted before the old one is uncounted, so assigning the same class again
// never lowers its count in between.
void QBInterface::setDatabaseClass(QBClass* c) {
    if (c) ++c->interfaces_;
    if (class_) --class_->interfaces_;
    class_ = c;
}

QBInterface::~QBInterface() {
    retire();
    setDatabaseClass(nullptr);
    if (extras_)
        for (QBPropInfo* p : extras_->properties) delete p;
    // The anchor's link back to this node is cleared before the release, which may run the
    // anchor's own destructor.
    if (head_ && !anchor_) {
        head_->parent_ = nullptr;
        head_->releaseExternalReference();
    }
}

// Called with the count still at 1. Code in destroyInstance that takes and releases a reference
// therefore goes from 1 to 2 and back, without entering here again.
void QBInterface::releaseLastReference() {
    // An object outside the tree is destroyed with its last reference, without events. That reference is held until the
    // end, so that the object's code may take and release others.
    if (state_ < QB_BEING_FREED && !destroying_ && object_ && class_ && !class_->isTreeClass()) {
        state_ = QB_BEING_FREED;
        try {
            class_->destroyInstance(this);
        } catch (...) {
            FirstError::discardCaught();  // a release cannot report errors
        }
        state_ = QB_DESTROYED;
        // If that code kept a reference, the count goes from 2 to 1 and the node survives as a
        // destroyed one. Its later release skips the block above, because the state has moved on,
        // and deletes the node.
        if (--references_ > 0) return;
    }
    delete this;
}

// Members are detached before they are released, because releasing a value may run code that queries this node.
void QBInterface::retire() {
    // State and object are cleared first, so code run by the releases below already sees a
    // destroyed object.
    state_ = QB_DESTROYED;
    object_ = nullptr;
    ++sTreeChanges;  // its children still have it as their parent while its values are released
    for (EventListeners *list = std::exchange(listeners_, nullptr), *next; list; list = next) {
        next = list->next;
        EventListeners::drop(list);
    }
    attachment_ = nullptr;
    if (extras_) {
        extras_->attachments.clear();
        const auto values = std::exchange(extras_->values, {});
    }
    ObjectTree::orphanChildren(this);
    ObjectTree::leave(this);
}

bool QBInterface::isUserVisible() { return true; }

// Only writers call this. Readers test extras_ for null instead, so that a query does not
// allocate.
QBInterface::Extras& QBInterface::extras() {
    if (!extras_) extras_ = std::make_unique<Extras>();
    return *extras_;
}

// A key is never both in the inline slot and in the extras. Say key 1 is inline and key 2 in the
// extras, and key 1 is set to null: setting key 2 must still go to the extras, which is why
// getAttachment is asked before the free slot is taken. A new key 3 would take the slot.
void QBInterface::setAttachment(int key, void* p) {
    if (attachmentKey_ == key || (!attachment_ && !getAttachment(key))) {
        attachmentKey_ = key;
        attachment_ = p;
        return;
    }
    auto& more = extras().attachments;
    std::erase_if(more, [&](const auto& a) { return a.first == key; });
    if (p) more.emplace_back(key, p);
}

void* QBInterface::getAttachment(int key) const {
    if (attachmentKey_ == key) return attachment_;
    if (extras_)
        for (const auto& [k, p] : extras_->attachments)
            if (k == key) return p;
    return nullptr;
}

const QBInterface::Kept* QBInterface::keptValue(int key) const {
    if (extras_)
        for (const auto& kept : extras_->values)
            if (kept->key == key) return kept.get();
    return nullptr;
}

void QBInterface::keepValue(int key, QBDataType* type, const void* value) {
    if (!value && type->getTypeCode() != TypeCode::pointer) return dropValue(key);  // null restores the initial number
    // A value that exists is changed in place and keeps the type it was created with.
    if (auto* kept = const_cast<Kept*>(keptValue(key))) return kept->set(value);
    auto kept = std::make_unique<Kept>(key, type);
    // Filled before it joins the list, so an exception from set leaves the list as it was.
    kept->set(value);
    extras().values.push_back(std::move(kept));
}

void QBInterface::dropValue(int key) {
    if (!extras_) return;
    auto& values = extras_->values;
    const auto at = std::ranges::find_if(values, [&](const auto& kept) { return kept->key == key; });
    if (at == values.end()) return;
    const auto last = std::move(*at);  // released after the erase, when the list is consistent
    values.erase(at);
}

QBPropInfo* QBInterface::getProperty(const char* name) {
    if (extras_)
        for (QBPropInfo* p : extras_->properties)
            if (sameName(p->getName(), name)) return p;
    return class_ ? class_->getProperty(name) : nullptr;
}

// The check comes before the property is stored, so when this throws, p still belongs to the
// caller.
void QBInterface::addInstanceProperty(QBPropInfo* p) {
    const auto taken = [&](QBPropInfo* other) { return other->key_ == p->key_; };
    if (std::ranges::any_of(getInstanceProperties(), taken) ||
        (class_ && std::ranges::any_of(class_->getProperties(), taken)))
        throw new GenericException("'" + std::string(p->getName()) + "' is already defined.");
    extras().properties.push_back(p);
}

QBPropInfo* QBInterface::getInstanceProperty(const char* name) {
    for (QBPropInfo* p : getInstanceProperties())
        if (std::strcmp(p->getName(), name) == 0) return p;
    return nullptr;
}

// Returns the live list, so a caller that may run other code while iterating must copy it first.
// The shared empty vector is never deleted and thus stays valid during program exit.
const std::vector<QBPropInfo*>& QBInterface::getInstanceProperties() {
    static const auto* none = new std::vector<QBPropInfo*>;
    return extras_ ? extras_->properties : *none;
}

// A property that is not in this object's list is ignored. Otherwise it leaves the list at once,
// but its info is parked while sets, gets or deliveries are in progress, since they may still use
// it. Only properties that keep their value in the node have one to drop.
void QBInterface::removeInstanceProperty(QBPropInfo* p) {
    if (!extras_ || std::erase(extras_->properties, p) == 0) return;
    extras_->removedProperties.emplace_back(p);
    for (EventListeners* list = listeners_; list; list = list->next)
        if (list->property == p->key_) list->removeAll(nullptr);
    if (const auto* stored = dynamic_cast<QBPropInfoTemplate*>(p)) dropValue(stored->storageKey_);
    if (operations_ == 0) freeRemovedProperties();
}

// Needs extras_ to exist. The list is emptied before its entries are deleted, so code run by a
// deletion finds it consistent.
void QBInterface::freeRemovedProperties() { const auto removed = std::exchange(extras_->removedProperties, {}); }

// Property keys are compared by address, not by text. A null key selects the lists for events of
// the object itself.
EventListeners* QBInterface::findListeners(const QBEventInfo* event, const char* property) const {
    EventListeners* list = listeners_;
    while (list && (list->event != event || list->property != property)) list = list->next;
    return list;
}

// A null source means an event of the object. Without create, the returned list may be null.
QBInterface::Listeners QBInterface::listenersOf(QBPropInfo* source, QBEventInfo* event, bool create) {
    const char* const property = source ? source->key_ : nullptr;
    EventListeners* list = findListeners(event, property);
    if (!list && create) list = listeners_ = new EventListeners(event, property, this, listeners_);
    return {list, nullptr};
}

// The new reference is taken before the old one is released. Self-assignment with a count of 1
// thus goes to 2 and back to 1 instead of freeing the node.
QBInterfaceRef& QBInterfaceRef::operator=(const QBInterfaceRef& o) {
    QBInterface* const old = std::exchange(i_, o.i_ ? o.i_->getReference() : nullptr);
    if (old) old->releaseExternalReference();
    return *this;
}
