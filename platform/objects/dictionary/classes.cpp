// Classes and the tables of their members. Methods: methods.cpp; classes made at run time: derived_classes.cpp.
#include <algorithm>

#include "platform/objects/dictionary/delivery.h"
#include "platform/objects/dictionary/functions.h"
#include "platform/objects/dictionary/listener_list.h"
#include "platform/objects/dictionary/names.h"

// The vectors hold plain pointers to members owned by the classes, so a table must be dropped as
// soon as a class on its line changes; forgetMembers() does that.
struct QBClass::Members {
    explicit Members(QBClass& c);
    QBPropInfo* findAbbreviated(std::string_view name, const QBClass& c) const;
    std::vector<QBPropInfo*> properties;
    std::vector<QBEventInfo*> events;
    NameTable<QBPropInfo> byName;
    std::vector<QBPropInfo*> sorted;  // for abbreviations
};

// Walks from the class upwards, so that a subclass's member overrides an ancestor's.
QBClass::Members::Members(QBClass& c) {
    for (QBClass* from = &c; from; from = from->superClass_) {
        for (QBPropInfo* p : from->ownProperties_)
            if (byName.add(p->getName(), p)) properties.push_back(p);
        // Unlike properties, events are not filtered: one declared by both a class and its
        // ancestor appears twice, nearest first.
        events.insert(events.end(), from->ownEvents_.begin(), from->ownEvents_.end());
    }
    sorted = properties;
    std::ranges::sort(sorted, {}, [](const QBPropInfo* p) { return std::string_view(p->key_); });
}

QBPropInfo* QBClass::Members::findAbbreviated(std::string_view name, const QBClass& c) const {
    // An empty name would be a prefix of every key.
    if (name.empty()) return nullptr;
    const std::string start = foldName(name);
    const auto key = [&](const QBPropInfo* p) { return std::string_view(p->key_); };
    // Keys with a common prefix are neighbours in `sorted`, so looking at two is enough. With keys
    // color, colormap and units, "colorm" lands on colormap and units does not fit, so colormap is
    // returned; "col" fits two and throws.
    const auto first = std::ranges::lower_bound(sorted, std::string_view(start), {}, key);
    const auto fits = [&](auto at) { return at != sorted.end() && key(*at).starts_with(start); };
    if (!fits(first)) return nullptr;
    if (fits(first + 1)) throw new AmbiguousPropertyException(std::string(name).c_str(), c.getName());
    return *first;
}

QBClass::QBClass(const char* name, QBClass* superClass) : name_(name) {
    // isA() indexes with line_.size() - 1, and setSuperClass() calls it with this class, so the
    // line must not be empty by then.
    line_ = {this};
    if (superClass) setSuperClass(superClass);
}

QBClass::~QBClass() {
    // Listeners added through this class to inherited properties sit in the ancestors' lists,
    // tagged with this class. They have to go while superClass_ still leads there, or a later
    // delivery would test against a deleted class.
    for (QBClass* ancestor = superClass_; ancestor; ancestor = ancestor->superClass_)
        for (QBPropInfo* p : ancestor->ownProperties_)
            for (EventListeners* list : p->listeners_)
                if (list) list->removeAll(this);
    while (!subclasses_.empty()) subclasses_.back()->setSuperClass(nullptr);
    setSuperClass(nullptr);
    if (package_) std::erase(package_->classes_, this);
    // Detaching the subclasses and the superclass above dropped all tables that pointed to these
    // properties.
    for (QBPropInfo* p : ownProperties_) {
        p->definingClass_ = nullptr;
        delete p;
    }
}

void QBClass::setName(const char* name) { name_ = name; }

const char* QBClass::getFullName() {
    // Rebuilt on each call, so the returned pointer holds only until the next one.
    fullName_ = package_ ? package_->getName() + ("." + name_) : name_;
    return fullName_.c_str();
}

void QBClass::setSuperClass(QBClass* c) {
    // True for the class itself and its subclasses; either would close a loop that the walks along
    // superClass_ never leave. Nothing has changed yet when this throws.
    if (c && c->isA(this)) throw new GenericException("A class cannot derive from itself.");
    if (superClass_) std::erase(superClass_->subclasses_, this);
    superClass_ = c;
    if (c) c->subclasses_.push_back(this);
    rebuildLine();
    forgetMembers();
}

// For A, its subclass B and B's subclass C, the line of C is {A, B, C}, so isA(B) only compares
// entry 1. Each class copies its superclass's line, hence the order from the top down.
void QBClass::rebuildLine() {
    line_.clear();
    if (superClass_) line_ = superClass_->line_;
    line_.push_back(this);
    for (QBClass* c : subclasses_) c->rebuildLine();
}

const QBClass::Members& QBClass::members() {
    if (!members_) members_ = std::make_unique<Members>(*this);
    return *members_;
}

// Subclass tables contain this class's members too, so the whole subtree is cleared.
void QBClass::forgetMembers() {
    members_.reset();
    for (QBClass* c : subclasses_) c->forgetMembers();
}

void QBClass::addProperty(QBPropInfo* p) {
    // Only own properties count, as an equal key further up is an override. When this throws, the
    // class has not taken ownership of p.
    if (std::ranges::any_of(ownProperties_, [&](const QBPropInfo* own) { return own->key_ == p->key_; }))
        throw new GenericException("'" + std::string(p->getName()) + "' is already defined.");
    ownProperties_.push_back(p);
    p->definingClass_ = this;
    forgetMembers();
}

QBPropInfo* QBClass::getProperty(const char* name) {
    const Members& all = members();
    // A full name wins before abbreviations are tried: "color" finds color even if colormap
    // exists.
    if (QBPropInfo* p = all.byName.find(name)) return p;
    return all.findAbbreviated(name, *this);
}

// The reference points into the cached table and dangles once a member or superclass changes on
// this class or an ancestor.
const std::vector<QBPropInfo*>& QBClass::getProperties() { return members().properties; }

void QBClass::addEvent(QBEventInfo* e) {
    if (std::ranges::find(ownEvents_, e) != ownEvents_.end()) return;
    ownEvents_.push_back(e);
    forgetMembers();
}

void QBClass::addExistingEvent(QBEventInfo* e) { addEvent(e); }

QBEventInfo* QBClass::getEvent(const char* name) {
    for (QBEventInfo* e : getEvents())
        if (sameName(e->getName(), name)) return e;
    return nullptr;
}

const std::vector<QBEventInfo*>& QBClass::getEvents() { return members().events; }

void QBClass::addMethod(QBMethodInfo* m) { ownMethods_.emplace_back(m); }

// Searched without the cache, nearest class first, and case-sensitive, unlike getProperty().
QBMethodInfo* QBClass::getMethod(const char* name) {
    for (const QBClass* c = this; c; c = c->superClass_)
        for (const auto& m : c->ownMethods_)
            if (std::strcmp(m->getName(), name) == 0) return m.get();
    return nullptr;
}

void QBClass::addConstructorSignature(QBMethodSignature* s) { constructors_.emplace_back(s); }
void QBClass::setJavaInterfaces(std::vector<std::string> names) { javaInterfaces_ = std::move(names); }
void QBClass::setGlobal(bool on, bool) { global_ = on; }
void QBClass::addReference() {}

QBInterface* QBClass::createObject(QBDatabaseClient*, QBInterface* parent, dqArray_tag** args, int count,
                                   QBMethodSignature*) {
    QBInterface* const made = count > 0 ? createInstance(parent, args, count) : createInstance(parent);
    if (!made) return nullptr;
    QBInterfaceRef object(made);
    // `object` does the holding from here on, so the reference that came with the new instance is
    // given back.
    made->releaseExternalReference();
    try {
        if (parent && !made->getParent() && isTreeClass() && acceptsInTree(parent->getDatabaseClass()))
            qbiSetParent(made, parent);
        qbiActivate(made);
    } catch (...) {  // no half-made object is left behind
        // Starting with the caught exception means that a failure in qbiDestroy() cannot replace
        // it.
        FirstError error(std::current_exception());
        error.guard([&] { qbiDestroy(made); });
        error.rethrow();
    }
    // Linking and activating can run code that destroys the object. The caller gets a reference of
    // its own, as that of `object` ends here.
    return object.isAlive() ? made->getReference() : nullptr;
}

// Overriding the overload with arguments therefore serves both cases.
QBInterface* QBClass::createInstance(QBInterface* parent) { return createInstance(parent, nullptr, 0); }
QBInterface* QBClass::createInstance(QBInterface*, dqArray_tag**, int) { return nullptr; }
bool QBClass::isTreeClass() { return false; }
bool QBClass::acceptsInTree(QBClass*) { return false; }
bool QBClass::isOkToDestroy(QBDatabaseClient*, QBInterface*) { return true; }
void QBClass::destroyInstance(QBInterface*) {}

QBClass::Listeners QBClass::listenersOf(QBPropInfo* source, QBEventInfo* event, bool create) {
    // Without a property, or with an event other than the three property events, the slot is none:
    // removing then finds nothing, while adding throws.
    const PropertyEvents::Slot slot = source ? PropertyEvents::slotOf(event) : PropertyEvents::none;
    if (slot == PropertyEvents::none) {
        if (!create) return {nullptr, this};
        throw new GenericException("A class keeps only listeners of its properties.");
    }
    // The list belongs to the property and is shared by all classes that inherit it; the class
    // returned beside it tells their registrations apart.
    EventListeners*& list = source->listeners_[slot];
    if (!list && create) list = new EventListeners(event);
    return {list, this};
}
