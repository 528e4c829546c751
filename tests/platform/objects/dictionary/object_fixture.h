// Objects with a name and a number, and a log of everything that happens to them.
#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/objects/dictionary.h"

// The data behind a QBInterface. ShapeClass makes it in createInstance and deletes it in
// destroyInstance.
struct Record {
    std::string name;
    int number = 0;
};

// One log for the whole test program. It outlasts a single test, so the fixture empties it at the
// start.
inline std::string& trace() {
    static std::string log;
    return log;
}
inline void note(const std::string& what) { trace() += (trace().empty() ? "" : ", ") + what; }
inline std::string takeTrace() { return std::exchange(trace(), ""); }

// Gives null once the object has been destroyed, so callers that may meet such an object must
// check first, as nameOf does.
inline Record* recordOf(QBInterface* i) { return static_cast<Record*>(i->getObject()); }
inline std::string nameOf(QBInterface* i) { return !i ? "nothing" : i->getObject() ? recordOf(i)->name : "gone"; }

class NumberProperty : public QBPropInfo {
public:
    using QBPropInfo::QBPropInfo;
    QBDataType* getDataType(QBInterface*) override { return IntDataType::getType(); }
    // Points into the record itself, so the value is valid no longer than the object and changes
    // with the next store.
    void* getValueE(QBDatabaseClient*, QBInterface* i, QBErrorStatus*) override { return &recordOf(i)->number; }
    void setValueE(QBDatabaseClient*, QBInterface* i, void* v, QBErrorStatus* st) override {
        const int number = *static_cast<int*>(v);
        // Returns before the store, so a refused value leaves neither a new number nor a note. The
        // error goes into the status and is not thrown here.
        if (number < 0) return st->add(new ErrorIdException("ZEVRA:test:Negative", "Numbers cannot be negative."));
        recordOf(i)->number = number;
        note("store " + std::to_string(number));
    }
    // When true, setting the value already stored ends early, without events or a store.
    bool isAbortSetAccess() override { return abortsSet; }
    // Concerns external callers alone; a set by library code passes even when `readOnly` is true.
    bool isExternalSetAccess() override { return !readOnly; }
    bool abortsSet = false, readOnly = false;
};

class ShapeClass : public QBClass {
public:
    explicit ShapeClass(const char* name, QBClass* superClass = nullptr, bool inTree = true)
        : QBClass(name, superClass), inTree_(inTree) {}
    QBInterface* createInstance(QBInterface*, dqArray_tag**, int) override { return new QBInterface(new Record, this); }
    using QBClass::createInstance;
    bool isTreeClass() override { return inTree_; }
    bool acceptsInTree(QBClass*) override { return true; }
    // The note comes before the delete because nameOf reads the record. The parent is still asked
    // here, which is how the tests see where an object was freed.
    void destroyInstance(QBInterface* i) override {
        note("free " + nameOf(i) + " under " + nameOf(i->getParent()));
        delete recordOf(i);
    }

private:
    bool inTree_;
};

class Reaction : public QBListener {  // runs a function
public:
    explicit Reaction(std::function<void(QBEvent*)> react) : react_(std::move(react)) {}
    bool eventFired(QBEvent* e) override {
        const auto react = react_;  // a copy, because it may delete this listener
        react(e);
        return true;
    }

private:
    std::function<void(QBEvent*)> react_;
};

// Gives back one reference and does not destroy: an object in the tree lives on under its parent.
struct Releaser {
    void operator()(QBInterface* i) const { i->releaseExternalReference(); }
};
using Object = std::unique_ptr<QBInterface, Releaser>;

class Objects : public testing::Test {
protected:
    Objects() {
        shapes.addProperty(number = new NumberProperty("Number"));
        // Drops what an earlier test left in the shared log.
        takeTrace();
    }
    ~Objects() override {
        // A test may have destroyed the root itself. The reference in `root` keeps the pointer
        // valid for this question.
        if (!qbiIsDestroyed(root.get())) qbiDestroy(root.get());
    }
    // Releases the caller's reference; the parent keeps the object alive.
    QBInterface* make(const char* name, QBInterface* parent) {
        Object made(qbcCreateObject(&shapes, parent));
        recordOf(made.get())->name = name;
        return made.get();
    }
    Reaction& listen(std::function<void(QBEvent*)> react) {
        // Each listener is allocated on its own, so its address stays the same when the vector
        // grows; objects keep that address.
        listeners.push_back(std::make_unique<Reaction>(std::move(react)));
        return *listeners.back();
    }
    void onSet(QBInterface* i, QBEventInfo* event, std::function<void(QBEvent*)> react) {
        i->addListener(number, event, &listen(std::move(react)));
    }
    void onObject(QBInterface* i, QBEventInfo* event, std::function<void(QBEvent*)> react) {
        i->addListener(i, event, &listen(std::move(react)));
    }
    // Without a status to fill, errors come out as exceptions, which errorOf can catch.
    bool set(QBInterface* i, int value) { return qbiSet(i, number, &value, 1, nullptr); }

    ShapeClass shapes{"shape"};
    NumberProperty* number;
    std::vector<std::unique_ptr<Reaction>> listeners;
    // Declared last, so it is made when `shapes` exists and released before the listeners and the
    // class go. The Number property is added later, in the constructor's body.
    Object root{[&] {
        QBInterface* const made = qbcCreateObject(&shapes, nullptr);
        recordOf(made)->name = "root";
        return made;
    }()};
};

// The text of the error that `action` throws as a pointer; "" for none.
template <class Action>
std::string errorOf(Action action) {
    try {
        action();
        return "";
    } catch (Exception* e) {
        // The thrower hands over ownership with the pointer. The text is copied into the returned
        // string before the exception is deleted. Exceptions thrown by value are not caught here
        // and pass through.
        const std::unique_ptr<Exception> owned(e);
        return e->getTempStaticMessage();
    }
}
