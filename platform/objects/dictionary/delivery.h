// Event delivery, and the guard that keeps an interface alive during an operation.
#pragma once

#include <exception>
#include <utility>

#include "platform/objects/dictionary/interface.h"
#include "platform/objects/dictionary/properties.h"

// Keeps the node, and any properties removed from it, allocated until the operation ends.
struct InterfaceHold {
    explicit InterfaceHold(QBInterface* i) : i_(i) {
        i->getReference();
        ++i->operations_;
    }
    ~InterfaceHold() {
        if (--i_->operations_ == 0 && i_->extras_) i_->freeRemovedProperties();
        i_->releaseExternalReference();
    }
    InterfaceHold(const InterfaceHold&) = delete;
    InterfaceHold& operator=(const InterfaceHold&) = delete;

private:
    QBInterface* i_;
};

struct PropertyEvents {
    enum Slot { none = -1, preSet, postSet, preGet };  // indices into QBPropInfo::listeners_
    static QBEventInfo* info(Slot slot);
    static Slot slotOf(const QBEventInfo* event) { return Slot(event->slot_); }
    static bool hasListeners(const QBInterface& source, const QBPropInfo& p, Slot slot) {
        return p.listeners_[slot] || source.listeners_;
    }
    // Notifies the listeners on the class first, then those on the source.
    static void deliver(QBInterface* source, QBEvent& event);
    static void sendSetEvent(QBInterface* source, QBPropInfo* p, Slot slot, void* value, bool fromSet);
};

// Runs all steps of an operation even if some throw, and keeps the first exception for rethrow().
class FirstError {
public:
    explicit FirstError(std::exception_ptr first = nullptr) : first_(std::move(first)) {}
    template <class Step>
    void guard(Step step) {
        try {
            step();
        } catch (...) {
            if (first_)
                discardCaught();
            else
                first_ = std::current_exception();
        }
    }
    explicit operator bool() const { return bool(first_); }
    void rethrow() {
        if (first_) std::rethrow_exception(first_);
    }
    static void discardCaught();  // call inside catch (...): frees the exception, also one thrown as a pointer

private:
    std::exception_ptr first_;
};
