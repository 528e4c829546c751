// Reading and writing elements: numbers, cells, fields and objects.
#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <cstring>
#include <utility>

#include "platform/core/arrays/store.h"

using namespace core;

namespace {

// Gives null for sparse arrays as well, because their stored values do not line up with element
// indices. Reading through it therefore leaves the array as it is.
const Store* numbersOf(const dqArray_tag* a) {
    return a && isNumeric(a->store->cls()) && !a->store->sparse ? a->store : nullptr;
}

// A sparse array becomes full and a shared store is separated before a pointer is given out, so a
// write cannot reach other arrays. Element pointers read earlier may no longer belong to this
// array afterwards.
Store* editNumbersOf(dqArray_tag* a) {
    if (!a || !isNumeric(a->store->cls())) return nullptr;
    makeFullInPlace(a);
    makeUnshared(a);
    return a->store;
}

void requireElement(const dqArray_tag* a, int i) {
    if (i < 0 || i >= a->store->count) dqErrMsg(StandardError::integerOutOfRange);
}

// Returns the slot of a child for writing; the store is unshared first.
dqArray_tag*& editChild(dqArray_tag* a, int i, int field = 0) {
    requireElement(a, i);
    makeUnshared(a);
    // Children are stored field by field: in a struct of 3 elements, element 2 of field 1 is slot
    // 1 * 3 + 2 = 5. Cells have the single block 0.
    return a->store->children()[size_t(field) * a->store->count + i];
}

// The slot gets its new value before the old one is freed, so the container does not hold a freed
// pointer meanwhile.
void replaceChild(dqArray_tag*& child, dqArray_tag* value) {
    dqArray_tag* old = std::exchange(child, value);
    if (old) freeHeader(old);
}

// The slot becomes null and the value leaves its container, so it is the caller who must release
// it now.
dqArray_tag* takeChild(dqArray_tag*& child) {
    dqArray_tag* value = std::exchange(child, nullptr);
    if (value) value->place = Place::persistent;
    return value;
}

}  // namespace

const double* dqReals(const dqArray_tag* a) {
    return dqIs(a, dqDOUBLE) ? static_cast<const double*>(dqElements(a)) : nullptr;
}
const double* dqImags(const dqArray_tag* a) {
    return dqIs(a, dqDOUBLE) ? static_cast<const double*>(dqImagElements(a)) : nullptr;
}

const void* dqElements(const dqArray_tag* a) {
    const Store* store = numbersOf(a);
    return store ? store->real : nullptr;
}

const void* dqImagElements(const dqArray_tag* a) {
    const Store* store = numbersOf(a);
    return store ? store->imag : nullptr;
}

double* dqEditReals(dqArray_tag* a) {
    return dqIs(a, dqDOUBLE) ? static_cast<double*>(editNumbersOf(a)->real) : nullptr;
}

double* dqEditImags(dqArray_tag* a) {
    return dqIs(a, dqDOUBLE) ? static_cast<double*>(dqEditImagElements(a)) : nullptr;
}

// Asking for the imaginary part of a real array creates one filled with zeros, which makes the
// array complex. Use dqImagElements to look without this effect.
void* dqEditImagElements(dqArray_tag* a) {
    if (!dqHoldsNumbers(a)) return nullptr;
    Store* store = editNumbersOf(a);
    const size_t size = withElementType(store->cls(), [](auto element) { return sizeof element; });
    // At least one element is requested, since calloc may return null for zero bytes. That would
    // pass for a lack of memory.
    if (!store->imag && !(store->imag = calloc(std::max(store->count, 1), size))) dqErrMsg(StandardError::outOfMemory);
    return store->imag;
}

void* dqEditElements(dqArray_tag* a) {
    Store* store = editNumbersOf(a);
    return store ? store->real : nullptr;
}

// Gives NaN if there is no number to read, and ignores an imaginary part.
double dqFirstValue(const dqArray_tag* a) {
    if (dqHoldsNothing(a) || !isNumeric(a->store->cls())) return NAN;
    if (a->store->sparse) {
        const SparseIndex& index = *a->store->index;
        // A sparse array stores its first element just if column 0 has entries and the first of
        // them is in row 0. Otherwise that element is an implied zero.
        bool stored = index.columnStarts[1] > 0 && index.rows[0] == 0;
        return stored ? *static_cast<const double*>(a->store->real) : 0;
    }
    return withElementType(a->store->cls(),
                           [&](auto type) { return double(*static_cast<const decltype(type)*>(a->store->real)); });
}

// The array points at the caller's data without copying it, so the data must stay valid while the
// array uses it. Null data makes the array 0-by-0 and ends the borrowing.
void dqBorrowColumn(dqArray_tag* a, const double* data, int rows, int cols) {
    if (!data) rows = cols = 0;
    const int dims[] = {rows, cols};
    int count = checkedCount(2, dims);
    // Callers point one header at each column of a matrix in turn, so its store is reused.
    if (!a->store->borrowed || a->store->references > 1 || !data) {
        // The new store is made before the old one is released, so a failure leaves the array as
        // it was.
        Store* store = newStore(dqDOUBLE, 0, false);
        releaseStore(a->store);
        a->store = store;
    }
    setDims(a, 2, dims);
    if (!data) return;
    a->store->borrowed = true;
    a->store->real = const_cast<double*>(data);  // never written: a write copies the store first
    a->store->count = count;
}

dqSparseParts dqEditSparse(dqArray_tag* a) {
    if (!dqHasSparseStore(a)) return {};
    // The pointers returned lead straight into the store, so it must belong to this array alone
    // before they are given out.
    makeUnshared(a);
    SparseIndex& index = *a->store->index;
    return {index.rows.data(), index.columnStarts.data(), static_cast<double*>(a->store->real),
            static_cast<double*>(a->store->imag)};
}

// Cells

namespace {
void requireCell(const dqArray_tag* c) {
    if (!dqIs(c, dqCELL)) dqErrorMsgIdAndTxt("ZEVRA:array:NotCell", "Value must be a cell array");
}
void requireStruct(const dqArray_tag* s) {
    if (!dqIs(s, dqSTRUCT)) dqErrorMsgIdAndTxt("ZEVRA:array:NotStruct", "Value must be a struct");
}
}  // namespace

// Null can mean an unset cell, an index out of range or an array that is not a cell array.
const dqArray_tag* dqCellAt(const dqArray_tag* c, int i) {
    return dqIs(c, dqCELL) && i >= 0 && i < c->store->count ? c->store->children()[i] : nullptr;
}

void dqPutInCell(dqArray_tag* c, int i, dqArray_tag* value) {
    requireCell(c);
    // Putting an element back where it already is must do nothing, or replaceChild would free the
    // very value it had just stored.
    if (value && value == dqCellAt(c, i)) return;
    // The index is checked before adopt, so a wrong one raises the error while value still belongs
    // to the caller.
    requireElement(c, i);
    dqArray_tag* element = adopt(value, c);  // before the cell is unshared: value may be the cell itself
    replaceChild(editChild(c, i), element);
}

void dqSetCopyInCell(dqArray_tag* c, int i, const dqArray_tag* value) { dqPutInCell(c, i, dqCreateSharedCopy(value)); }

// The cell is looked at first, so an empty slot or a wrong index gives null without unsharing the
// store.
dqArray_tag* dqTakeCell(dqArray_tag* c, int i) { return dqCellAt(c, i) ? takeChild(editChild(c, i)) : nullptr; }

// Structs

int dqFieldCount(const dqArray_tag* s) { return dqIs(s, dqSTRUCT) ? int(s->store->fields->size()) : 0; }

const char* dqFieldNameAt(const dqArray_tag* s, int k) {
    return k >= 0 && k < dqFieldCount(s) ? (*s->store->fields)[k].c_str() : nullptr;
}

int dqFindField(const dqArray_tag* s, const char* name) {
    if (!name || !dqIs(s, dqSTRUCT)) return -1;
    const std::vector<std::string>& fields = *s->store->fields;
    const auto found = std::find(fields.begin(), fields.end(), std::string_view(name));
    return found == fields.end() ? -1 : int(found - fields.begin());
}

// Returns the index of the field, whether it is new or already there, and -1 for an empty name or
// an array that is not a struct.
int dqNewField(dqArray_tag* s, const char* name) {
    if (!dqIs(s, dqSTRUCT) || !name || !*name) return -1;
    int known = dqFindField(s, name);
    if (known >= 0) return known;
    makeUnshared(s);
    Store* store = s->store;
    const size_t used = store->childCount(), added = store->count;
    // A new field is a block of null slots after the existing ones, so these keep their positions:
    // with 3 elements and 2 fields, slots 6 to 8 are added. The minimum of one slot avoids a
    // realloc to zero bytes.
    void* children = realloc(store->real, std::max<size_t>(used + added, 1) * sizeof(void*));
    if (!children) dqErrMsg(StandardError::outOfMemory);
    store->real = children;
    std::fill_n(store->children() + used, added, nullptr);
    store->fields->emplace_back(name);
    return int(store->fields->size()) - 1;
}

void dqDropField(dqArray_tag* s, int k) {
    if (k < 0 || k >= dqFieldCount(s)) return;
    makeUnshared(s);
    Store* store = s->store;
    const size_t all = store->childCount();
    dqArray_tag** first = store->children() + size_t(k) * store->count;
    // Move the field's values to the end first, so that the struct is consistent while they are freed.
    std::rotate(first, first + store->count, store->children() + all);
    store->fields->erase(store->fields->begin() + k);
    for (size_t i = store->childCount(); i < all; ++i) replaceChild(store->children()[i], nullptr);
}

const dqArray_tag* dqFieldAt(const dqArray_tag* s, int i, const char* name) {
    int k = dqFindField(s, name);
    return k >= 0 && i >= 0 && i < s->store->count ? s->store->children()[size_t(k) * s->store->count + i] : nullptr;
}

void dqPutInField(dqArray_tag* s, int i, const char* name, dqArray_tag* value) {
    requireStruct(s);
    if (value && value == dqFieldAt(s, i, name)) return;
    // Checked before dqNewField, so that a wrong index does not leave a new field behind.
    requireElement(s, i);
    // As with cells, this comes before the store is unshared, because value may be the struct
    // itself.
    dqArray_tag* element = adopt(value, s);
    int k = dqNewField(s, name);
    if (k < 0) {
        // The struct has already taken over the value, and raising the error without freeing it
        // would leak it.
        if (element) freeHeader(element);
        dqErrorMsgIdAndTxt("ZEVRA:array:FieldName", "A field needs a name");
    }
    // The slot is looked up after dqNewField, which may have moved the children by reallocating
    // them.
    replaceChild(editChild(s, i, k), element);
}

dqArray_tag* dqTakeField(dqArray_tag* s, int i, const char* name) {
    return dqFieldAt(s, i, name) ? takeChild(editChild(s, i, dqFindField(s, name))) : nullptr;
}

// Objects

void* dqObjectAt(const dqArray_tag* a, int i) {
    return isObject(dqClassOf(a)) && i >= 0 && i < a->store->count ? a->store->objects()[i] : nullptr;
}

void dqPutObject(dqArray_tag* a, int i, void* object) {
    if (!isObject(dqClassOf(a))) dqErrorMsgIdAndTxt("ZEVRA:array:NotObjects", "This class holds no objects");
    requireElement(a, i);
    makeUnshared(a);
    const dqElementOps* ops = a->store->ops;
    // The new object is retained before the old one is released. If both are the same object and
    // the array holds its last reference, the opposite order would destroy it.
    if (object && ops && ops->retain) ops->retain(object);
    void* old = std::exchange(a->store->objects()[i], object);
    if (old && ops && ops->release) ops->release(old);
}
