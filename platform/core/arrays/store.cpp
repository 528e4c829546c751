// Stores and headers of arrays: making, sharing, copying and freeing them.
#include "platform/core/arrays/store.h"

#include <algorithm>
#include <array>
#include <climits>
#include <cstdlib>
#include <cstring>
#include <utility>

namespace core {
namespace {

void* zeroed(size_t count, size_t size) {
    void* block = calloc(count ? count : 1, size);
    if (!block) dqErrMsg(StandardError::outOfMemory);
    return block;
}

// Elements follow their store in the same block, so that a scalar costs one allocation beside its header.
void* inlineElements(Store* store) { return store + 1; }
static_assert(sizeof(Store) % alignof(double) == 0);

Store* startStore(void* block, dqClassID cls, int count) {
    if (!block) dqErrMsg(StandardError::outOfMemory);
    auto* store = new (block) Store{};
    store->references = 1;
    store->classId = cls;
    store->count = count;
    store->real = inlineElements(store);
    return store;
}

// Each call of a command makes two headers for each of its arguments, more than malloc's fast cache holds. Some freed
// ones are kept here, except under the address sanitizer, which has to see every release.
class SpareHeaders {
public:
    dqArray_tag* take() {
        return count_ > 0 ? headers_[--count_] : static_cast<dqArray_tag*>(malloc(sizeof(dqArray_tag)));
    }
    void give(dqArray_tag* header) {
        if (count_ == most) return free(header);
        headers_[count_++] = header;
    }

private:
#ifdef __SANITIZE_ADDRESS__
    static constexpr int most = 0;
#else
    static constexpr int most = 256;
#endif
    std::array<dqArray_tag*, most> headers_ = {};
    int count_ = 0;
};
constinit SpareHeaders spareHeaders;

void releaseElements(Store* store) {
    if (size_t children = store->childCount()) {
        for (size_t i = 0; i < children; ++i)
            if (dqArray_tag* child = store->children()[i]) freeHeader(child);
    } else if (isObject(store->cls()) && store->ops && store->ops->release) {
        for (int i = 0; i < store->count; ++i)
            if (void* object = store->objects()[i]) store->ops->release(object);
    }
}

void freeStore(Store* store) {
    releaseElements(store);
    if (store->sparse) delete store->index;
    if (isStruct(store->cls())) delete store->fields;
    if (!store->borrowed && store->real != inlineElements(store)) free(store->real);
    free(store->imag);
    free(store);
}

void shareChildren(const Store* from, Store* to) {
    for (size_t i = 0; i < from->childCount(); ++i)
        if (const dqArray_tag* child = from->children()[i]) {
            to->children()[i] = shareHeader(child);
            to->children()[i]->place = Place::container;
        }
}

// Makes the store of a cell or of numbers large enough for `count` elements, and leaves room for more.
void takeRoom(dqArray_tag* a, int count) {
    const int added = count - a->store->count;
    if (Store* old = a->store; added > old->spare) {
        const int spare = std::min(old->count / 2, INT_MAX - count);
        Store* larger = newStore(old->cls(), count + spare, false);
        memcpy(larger->real, old->real, old->count * elementSize(old->cls()));
        larger->spare = added + spare;
        old->count = 0;  // the cells now belong to the new store
        releaseStore(std::exchange(a->store, larger));
    }
    a->store->spare -= added;
}

// Moves consecutive parts of `length` bytes apart, and fills each with zeros up to the next one.
void spreadOut(void* memory, size_t parts, size_t length, size_t distance) {
    auto* bytes = static_cast<char*>(memory);
    while (parts-- > 0) {
        if (parts > 0) memmove(bytes + parts * distance, bytes + parts * length, length);
        memset(bytes + parts * distance + length, 0, distance - length);
    }
}

}  // namespace

size_t elementSize(dqClassID cls) {
    if (!isNumeric(cls)) return sizeof(void*);
    return withElementType(cls, [](auto type) { return sizeof type; });
}

size_t Store::childCount() const {
    if (cls() == dqCELL) return count;
    return isStruct(cls()) ? fields->size() * size_t(count) : 0;
}

int checkedCount(int ndims, const int* dims) {
    int64_t count = 1;
    bool empty = false;
    for (int i = 0; i < ndims; ++i) {
        if (dims[i] < 0) dqErrMsg(StandardError::integerOutOfRange);
        empty = empty || dims[i] == 0;
    }
    if (empty) return 0;
    for (int i = 0; i < ndims; ++i)
        if ((count *= dims[i]) > INT_MAX) dqErrMsg(StandardError::integerOutOfRange);
    return int(count);
}

Store* newUnfilledStore(dqClassID cls, int count) {
    return startStore(malloc(sizeof(Store) + size_t(count) * elementSize(cls)), cls, count);
}

Store* newStore(dqClassID cls, int count, bool complex) {
    const size_t bytes = size_t(count) * elementSize(cls);
    // calloc gets large blocks ready zeroed, but takes the slow way for small ones.
    const bool isSmall = bytes <= 512;
    StorePtr store(isSmall ? newUnfilledStore(cls, count) : startStore(calloc(1, sizeof(Store) + bytes), cls, count));
    if (isSmall) memset(store->real, 0, bytes);
    if (complex) store->imag = zeroed(bytes, 1);
    return store.release();
}

Store* newStructStore(int count, std::vector<std::string> fields) {
    auto names = std::make_unique<std::vector<std::string>>(std::move(fields));
    void* children = zeroed(names->size() * count, sizeof(void*));
    auto* store = static_cast<Store*>(calloc(1, sizeof(Store)));
    if (!store) {
        free(children);
        dqErrMsg(StandardError::outOfMemory);
    }
    store->references = 1;
    store->classId = dqSTRUCT;
    store->count = count;
    store->real = children;  // allocated separately, because fields are added and removed
    store->fields = names.release();
    return store;
}

Store* newSparseStore(int columns, int values, bool complex) {
    auto index = std::make_unique<SparseIndex>();
    index->rows.resize(values);
    index->columnStarts.resize(size_t(columns) + 1);
    Store* store = newStore(dqDOUBLE, values, complex);
    store->sparse = true;
    store->index = index.release();
    return store;
}

Store* copyStore(const Store* store) {
    if (isStruct(store->cls())) {
        StorePtr copy(newStructStore(store->count, *store->fields));
        copy->classId = store->classId;
        shareChildren(store, copy.get());
        return copy.release();
    }
    if (store->sparse) {
        StorePtr copy(newSparseStore(0, store->count, store->imag));
        *copy->index = *store->index;
        memcpy(copy->real, store->real, store->count * sizeof(double));
        if (store->imag) memcpy(copy->imag, store->imag, store->count * sizeof(double));
        return copy.release();
    }
    const int count = store->count;
    StorePtr copy(newStore(store->cls(), count, store->imag));
    if (store->cls() == dqCELL) {
        shareChildren(store, copy.get());
        return copy.release();
    }
    size_t bytes = size_t(count) * elementSize(store->cls());
    if (bytes) memcpy(copy->real, store->real, bytes);
    if (bytes && store->imag) memcpy(copy->imag, store->imag, bytes);
    if (isObject(store->cls())) {
        copy->ops = store->ops;
        if (copy->ops && copy->ops->retain)
            for (int i = 0; i < count; ++i)
                if (void* object = copy->objects()[i]) copy->ops->retain(object);
    }
    return copy.release();
}

void releaseStore(Store* store) {
    if (--store->references > 0) return;
    if (isNumeric(store->cls())) return freeStore(store);
    // Deeply nested cells could overflow the stack, so deep stores are queued and freed by the outermost call.
    constexpr int deepest = 100;
    static int depth = 0;
    static auto& waiting = *new std::vector<Store*>;
    if (depth == deepest) return waiting.push_back(store);
    ++depth;
    freeStore(store);
    while (depth == 1 && !waiting.empty()) {
        Store* next = waiting.back();
        waiting.pop_back();
        freeStore(next);
    }
    --depth;
}

void setDims(dqArray_tag* a, int ndims, const int* dims) {
    while (ndims > 2 && dims[ndims - 1] == 1) --ndims;
    int* more = nullptr;
    if (ndims > 2) {
        more = static_cast<int*>(zeroed(ndims, sizeof(int)));
        memcpy(more, dims, ndims * sizeof(int));
    }
    a->dims[0] = ndims > 0 ? dims[0] : 1;
    a->dims[1] = ndims > 1 ? dims[1] : 1;
    a->dimCount = ndims > 2 ? ndims : 2;
    free(a->moreDims);
    a->moreDims = more;
}

dqArray_tag* newHeader(StorePtr store, int rows, int cols) {
    dqArray_tag* a = spareHeaders.take();
    if (!a) dqErrMsg(StandardError::outOfMemory);
    a->previous = a->next = nullptr;
    a->store = store.release();
    a->moreDims = nullptr;
    a->dimCount = 2;
    a->dims[0] = rows;
    a->dims[1] = cols;
    a->place = Place::persistent;
    return a;
}

dqArray_tag* newHeader(StorePtr store, int ndims, const int* dims) {
    dqArray_tag* a = newHeader(std::move(store), 0, 0);
    try {
        setDims(a, ndims, dims);
    } catch (...) {
        freeHeader(a);
        throw;
    }
    return a;
}

dqArray_tag* aliasHeader(const dqArray_tag* a) {
    retainStore(a->store);
    StorePtr store(a->store);
    if (a->moreDims) return newHeader(std::move(store), a->dimCount, a->moreDims);
    return newHeader(std::move(store), a->dims[0], a->dims[1]);
}

dqArray_tag* shareHeader(const dqArray_tag* a) {
    if (!a->store->borrowed) return aliasHeader(a);
    return newHeader(StorePtr(copyStore(a->store)), a->dims[0], a->dims[1]);
}

void freeHeader(dqArray_tag* a) {
    unlink(a);
    releaseStore(a->store);
    if (a->moreDims) free(a->moreDims);
    spareHeaders.give(a);
}

void unlink(dqArray_tag* a) {
    if (a->place == Place::list) {
        a->previous->next = a->next;
        a->next->previous = a->previous;
    }
    a->place = Place::persistent;
}

void linkBefore(dqListLink* position, dqArray_tag* a) {
    a->previous = position->previous;
    a->next = position;
    a->previous->next = a;
    position->previous = a;
    a->place = Place::list;
}

void makeUnshared(dqArray_tag* a) {
    if (a->store->references == 1 && !a->store->borrowed) return;
    Store* own = copyStore(a->store);
    releaseStore(a->store);
    a->store = own;
}

bool growInPlace(dqArray_tag* a, int rows, int cols) {
    const dqClassID cls = a->store->cls();
    const int oldCount = a->store->count;
    const bool keepsOrder = oldCount == 0 || rows == a->dims[0] || a->dims[1] == 1;
    if (isObject(cls) || cls == dqNO_CLASS || a->store->imag || a->store->sparse || a->moreDims) return false;
    if (isStruct(cls) && !keepsOrder) return false;
    const int dims[] = {rows, cols}, count = checkedCount(2, dims);
    makeUnshared(a);
    if (isStruct(cls)) {
        const size_t fields = a->store->fields->size();
        void* children = realloc(a->store->real, std::max<size_t>(fields * count, 1) * sizeof(void*));
        if (!children) dqErrMsg(StandardError::outOfMemory);
        spreadOut(a->store->real = children, fields, oldCount * sizeof(void*), count * sizeof(void*));
    } else {
        const size_t size = elementSize(cls);
        takeRoom(a, count);
        if (!keepsOrder) spreadOut(a->store->real, a->dims[1], a->dims[0] * size, rows * size);
    }
    a->store->count = count;
    setDims(a, 2, dims);
    return true;
}

void endLoan(dqArray_tag* a) {
    if (a->store->borrowed) makeUnshared(a);
}

void makeFullInPlace(dqArray_tag* a) {
    if (!a->store->sparse) return;
    const Store* sparse = a->store;
    const SparseIndex& index = *sparse->index;
    const int rows = a->dims[0], columns = a->dims[1];
    StorePtr full(newStore(dqDOUBLE, checkedCount(2, a->dims), sparse->imag));
    auto copy = [&](void* to, const void* from) {
        for (int column = 0; column < columns; ++column)
            for (int i = index.columnStarts[column]; i < index.columnStarts[column + 1]; ++i)
                static_cast<double*>(to)[size_t(column) * rows + index.rows[i]] = static_cast<const double*>(from)[i];
    };
    copy(full->real, sparse->real);
    if (sparse->imag) copy(full->imag, sparse->imag);
    releaseStore(a->store);
    a->store = full.release();
}

dqArray_tag* adopt(dqArray_tag* value, const dqArray_tag* container) {
    if (!value) return nullptr;
    if (value->place == Place::container || value == container) {
        value = shareHeader(value);
    } else {
        endLoan(value);
        unlink(value);
    }
    value->place = Place::container;
    return value;
}

}  // namespace core
