// Creating arrays and copying elements between them, for every class. Indexing and concatenation are built on this.
#pragma once

#include <initializer_list>
#include <vector>

#include "platform/core/arrays/element_types.h"

namespace script {

using Shape = std::vector<int>;
Shape shapeOf(const dqArray_tag* a);
int product(const Shape& shape);  // raises standard error 74 if the product exceeds an int

inline bool isStruct(const dqArray_tag* a) { return dqIs(a, dqSTRUCT); }

// An array of the class, fields and objects that `pattern` has.
Value makeLike(const dqArray_tag* pattern, Shape shape);
Value fullCopy(const dqArray_tag* a);  // a shared copy; sparse arrays become full
Value inCell(Value value);
// The class of an array that holds both: an integer class if there is one, otherwise the first in `order`.
dqClassID commonClass(dqClassID a, dqClassID b, std::initializer_list<dqClassID> order);

template <class Places>
void copyNumbers(void* to, const void* from, dqClassID cls, int count, Places places) {
    withElementType(cls, [&](auto zero) {
        using T = decltype(zero);
        T* target = static_cast<T*>(to);
        const T* source = static_cast<const T*>(from);
        for (int i = 0; i < count; ++i) {
            auto [there, here] = places(i);
            target[there] = source ? source[here] : T();
        }
    });
}

// Copies `count` elements; places(i) gives {index in `to`, index in `from`}. Both are of the same class and full.
template <class Places>
void copyElements(dqArray_tag* to, const dqArray_tag* from, int count, Places places) {
    if (count == 0) return;
    dqClassID cls = dqClassOf(to);
    if (isNumeric(to)) {
        copyNumbers(dqEditElements(to), dqElements(from), cls, count, places);
        if (dqHasImaginary(from) || dqHasImaginary(to)) copyNumbers(dqEditImags(to), dqImags(from), cls, count, places);
        return;
    }
    for (int i = 0; i < count; ++i) {
        auto [there, here] = places(i);
        if (cls == dqCELL) {
            dqSetCopyInCell(to, there, dqCellAt(from, here));
        } else if (isStruct(to)) {
            for (int k = 0; k < dqFieldCount(to); ++k) {
                const char* name = dqFieldNameAt(to, k);
                dqPutInField(to, there, name, dqCreateSharedCopyNotOnArrayList(dqFieldAt(from, here, name)));
            }
        } else {
            dqPutObject(to, there, dqObjectAt(from, here));
        }
    }
}

}  // namespace script
