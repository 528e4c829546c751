// Copying, sharing and releasing arrays.
#include "platform/core/arrays/store.h"

using namespace core;

dqArray_tag* dqCreateSharedCopy(const dqArray_tag* a) { return a ? onList(shareHeader(a)) : nullptr; }

dqArray_tag* dqCreateSharedCopyNotOnArrayList(const dqArray_tag* a) { return a ? shareHeader(a) : nullptr; }

dqArray_tag* dqCreateDeepCopy(const dqArray_tag* a) {
    dqArray_tag* copy = dqCreateSharedCopy(a);
    dqUnshareArray(copy);
    return copy;
}

// The array gets its own store before the descent, because the children of a shared store belong
// to the other holders too.
void dqUnshareArray(dqArray_tag* a) {
    if (!a) return;
    makeUnshared(a);
    for (size_t i = 0; i < a->store->childCount(); ++i) dqUnshareArray(a->store->children()[i]);
}

void dqUnshareShallowEx(dqArray_tag* a) {
    if (a) makeUnshared(a);
}

void dqSetArrayScope(dqArray_tag* a, int scope) {
    // An array inside a container belongs to that container, so its scope cannot be changed
    // separately.
    if (!a || a->place == Place::container) return;
    unlink(a);
    if (scope)
        onList(a);
    else
        endLoan(a);
}

void dqReleaseArray(dqArray_tag* a) {
    // Elements of containers are skipped: their container frees them, and freeing them here would
    // leave a dangling slot.
    if (a && a->place != Place::container) freeHeader(a);
}
