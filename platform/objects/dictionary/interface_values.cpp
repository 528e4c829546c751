// Sets and gets with their events. With a known property they look nothing up and allocate nothing.
#include "platform/objects/dictionary/delivery.h"
#include "platform/objects/dictionary/functions.h"

namespace {

// For calls without a collector: throws the last error.
template <class Work>
auto throwingErrors(Work work) {
    // set and get call themselves again with this collector, so the second call no longer has a
    // null one. If several errors were added, the last is thrown and the result is dropped.
    QBErrorStatus errors;
    const auto result = work(&errors);
    if (errors.hasError()) [[unlikely]]
        throw errors.takeLastError();
    return result;
}

// Adds the error instead of throwing it. For a destroyed object that fact is reported, even if
// access was refused as well.
void refuse(const QBInterface& i, const QBPropInfo& p, const char* refusal, QBErrorStatus& st) {
    st.add(new GenericException(i.getLifeState() == QB_DESTROYED
                                    ? "The object has been destroyed."
                                    : "Property '" + std::string(p.getName()) + "' " + refusal));
}

bool isAllowed(const QBInterface& i, const QBPropInfo& p, bool access, const char* refusal, QBErrorStatus& st) {
    if (access && i.getLifeState() != QB_DESTROYED) [[likely]]
        return true;
    refuse(i, p, refusal, st);
    return false;
}

// Pre-get events under way. A get from inside its own pre-get listener only reads.
struct PreGet {
    // Entries live on the call stack and are chained from the innermost outwards. They must end in
    // reverse order, so use them only as local variables.
    PreGet(const QBInterface* i, const QBPropInfo* p) : interface(i), property(p), outer(innermost) {
        innermost = this;
    }
    ~PreGet() { innermost = outer; }
    static bool isUnderWay(const QBInterface* i, const QBPropInfo* p) {
        // Searches the outer events too. If a listener for A reads B, and a listener for B reads
        // A, the second read of A is found here and the recursion ends.
        const PreGet* at = innermost;
        while (at && (at->interface != i || at->property != p)) at = at->outer;
        return at;
    }
    const QBInterface* interface;
    const QBPropInfo* property;
    PreGet* outer;
    static inline PreGet* innermost = nullptr;
};

QBDatabaseClient* clientOf(int internal) {
    return internal ? QBDatabaseClient::getInternalClient() : QBDatabaseClient::getExternalClient();
}

}  // namespace

// Order: access check, pre-set event, store, post-set event. Returns false if access was refused,
// storing failed or the object was destroyed on the way.
bool QBInterface::set(QBDatabaseClient* c, QBPropInfo* p, void* value, QBErrorStatus* st) {
    if (!st) return throwingErrors([&](QBErrorStatus* errors) { return set(c, p, value, errors); });
    const bool access = c->isExternal() ? p->isExternalSetAccess() : p->isInternalSetAccess();
    if (!isAllowed(*this, *p, access, "is read-only.", *st)) return false;

    const auto tell = [&](PropertyEvents::Slot slot) {
        // Checked first so that no event is built when nobody listens.
        if (PropertyEvents::hasListeners(*this, *p, slot)) PropertyEvents::sendSetEvent(this, p, slot, value, true);
    };
    // A listener may destroy the object; the hold keeps it readable for the state checks below.
    InterfaceHold hold(this);
    // Counts as success, but neither event is sent and setValueE is not called.
    if (p->abortsSetTo(c, this, value)) return true;
    tell(PropertyEvents::preSet);
    if (state_ == QB_DESTROYED) return false;
    // The collector may hold errors from earlier calls, so only an increase means failure: 2
    // before and 2 after is a success, 3 after is not.
    const int errorsBefore = st->getErrorCount();
    p->setValueE(c, this, value, st);
    if (state_ == QB_DESTROYED || st->getErrorCount() > errorsBefore) return false;
    tell(PropertyEvents::postSet);
    return true;
}

// Without pre-get listeners the value is read directly, with no hold and no event.
void* QBInterface::get(QBDatabaseClient* c, QBPropInfo* p, QBErrorStatus* st) {
    if (!st) return throwingErrors([&](QBErrorStatus* errors) { return get(c, p, errors); });
    const bool access = c->isExternal() ? p->isExternalGetAccess() : p->isInternalGetAccess();
    if (!isAllowed(*this, *p, access, "cannot be read.", *st)) return nullptr;
    if (PropertyEvents::hasListeners(*this, *p, PropertyEvents::preGet)) return getTellingListeners(c, p, *st);
    return p->getValueE(c, this, st);
}

// Listeners run before the value is read, so a change they make to the property shows in the
// result.
void* QBInterface::getTellingListeners(QBDatabaseClient* c, QBPropInfo* p, QBErrorStatus& st) {
    InterfaceHold hold(this);
    if (!PreGet::isUnderWay(this, p)) {
        // Lasts until the end of this block, so it covers the listeners but not the read below.
        PreGet guard(this, p);
        QBPropertyEvent event(p, this, PropertyEvents::info(PropertyEvents::preGet));
        PropertyEvents::deliver(this, event);
        // Access was already checked in get. Passing true leaves only the test whether a listener
        // destroyed the object, so the empty text is not used.
        if (!isAllowed(*this, *p, true, "", st)) return nullptr;
    }
    return p->getValueE(c, this, &st);
}

void QBInterface::notifyPropEvent(QBDatabaseClient* c, QBPropertySetEvent& e) { e.getInfo()->send(c, this, e); }

// A nonzero internal selects the internal client, and with it the internal access rights. With a
// null st, errors are thrown.
bool qbiSet(QBInterface* i, QBPropInfo* p, void* value, int internal, QBErrorStatus* st) {
    return i->set(clientOf(internal), p, value, st);
}
void* qbiGet(QBInterface* i, QBPropInfo* p, int internal, QBErrorStatus* st) {
    return i->get(clientOf(internal), p, st);
}
void qbiRelease(QBInterface* i, QBPropInfo* p, void* value, int internal) {
    p->releaseValue(clientOf(internal), i, value);
}

// Sends the event alone: nothing is stored here and access is not checked. The same holds for the
// post-set call below.
void qbiSendPropertyPreSetEvent(QBInterface* i, QBPropInfo* p, void* value, int) {
    PropertyEvents::sendSetEvent(i, p, PropertyEvents::preSet, value, false);
}
void qbiSendPropertyPostSetEvent(QBInterface* i, QBPropInfo* p, void* value, int) {
    PropertyEvents::sendSetEvent(i, p, PropertyEvents::postSet, value, false);
}
