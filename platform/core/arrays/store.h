// The internal layout of arrays. Private to platform/core.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "platform/core/arrays/arrays.h"
#include "platform/core/arrays/number_types.h"

namespace core {

struct SparseIndex {
    std::vector<int> rows;
    std::vector<int> columnStarts;
};

// The elements, shared by all headers that point here.
struct Store {
    int references;
    uint8_t classId;
    bool borrowed;  // `real` is owned by the caller of dqBorrowColumn
    bool sparse;
    int count;   // elements; of a sparse store, stored values
    int spare;   // capacity beyond count, all zero; see growInPlace
    void* real;  // numbers; or dqArray_tag* of cells and fields (field after field); or objects
    void* imag;  // null for real numbers
    union {
        const dqElementOps* ops;           // classes 15 to 17
        std::vector<std::string>* fields;  // structs
        SparseIndex* index;                // sparse
        void* extra;
    };

    dqClassID cls() const { return dqClassID(classId); }
    dqArray_tag** children() const { return static_cast<dqArray_tag**>(real); }
    void** objects() const { return static_cast<void**>(real); }
    size_t childCount() const;  // 0 unless cell or struct
};

enum class Place : uint8_t { list, persistent, container };

}  // namespace core

struct dqArray_tag : dqListLink {
    core::Store* store;
    int* moreDims;  // all dimensions when there are more than two
    int dimCount;
    int dims[2];
    core::Place place;
};

namespace core {

constexpr bool isStruct(dqClassID cls) { return cls == dqSTRUCT || cls == dqOBJECT; }
constexpr bool isObject(dqClassID cls) { return cls == dqFUNCTION || cls == dqOPAQUE || cls == dqJAVA; }
constexpr bool isNumeric(dqClassID cls) { return !isStruct(cls) && !isObject(cls) && cls != dqCELL; }
size_t elementSize(dqClassID cls);

// Product of the dimensions; standard error 74 when it is no valid count.
int checkedCount(int ndims, const int* dims);

Store* newStore(dqClassID cls, int count, bool complex);  // zeros, nulls
Store* newUnfilledStore(dqClassID cls, int count);        // for numbers that are all written at once
Store* newStructStore(int count, std::vector<std::string> fields);
Store* newSparseStore(int columns, int values, bool complex);
Store* copyStore(const Store* store);  // children become shared copies
void releaseStore(Store* store);
inline void retainStore(Store* store) { ++store->references; }

struct StoreReleaser {
    void operator()(Store* store) const { releaseStore(store); }
};
using StorePtr = std::unique_ptr<Store, StoreReleaser>;

// The header takes ownership of the store. A new header is on no list: use onList, linkBefore or adopt.
dqArray_tag* newHeader(StorePtr store, int ndims, const int* dims);
dqArray_tag* newHeader(StorePtr store, int rows, int cols);
dqArray_tag* shareHeader(const dqArray_tag* a);  // a borrowed store is copied
dqArray_tag* aliasHeader(const dqArray_tag* a);  // shares even a borrowed store; only for the duration of a call
void freeHeader(dqArray_tag* a);                 // on a list or not
void setDims(dqArray_tag* a, int ndims, const int* dims);

void unlink(dqArray_tag* a);          // off the list; persistent afterwards
dqArray_tag* onList(dqArray_tag* a);  // at the end of the innermost list; returns a
void linkBefore(dqListLink* position, dqArray_tag* a);

void makeUnshared(dqArray_tag* a);  // top level only; also copies borrowed elements
void endLoan(dqArray_tag* a);       // copies the elements if they are borrowed
void makeFullInPlace(dqArray_tag* a);
// Gives an array larger dimensions. Its elements keep their rows and columns, and the new ones are zero or empty. Cells
// and numbers get room for more, so that appending to their end takes constant time on average. Returns false, and
// changes nothing, for arrays that are complex, sparse, of objects or of more dimensions, and for a new row of structs.
bool growInPlace(dqArray_tag* a, int rows, int cols);
// The array that a container stores when it is given `value`: the array itself, or a copy when it is in use
// elsewhere.
dqArray_tag* adopt(dqArray_tag* value, const dqArray_tag* container);

}  // namespace core
