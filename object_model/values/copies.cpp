// Copies and releases of internal values.
#include <cstring>
#include <memory>
#include <utility>

#include "object_model/properties/rows.h"
#include "object_model/values/conversion.h"

namespace {

template <class T>
T* copyOf(const T* value) {
    return value ? qv::newValue(*value) : nullptr;
}

template <class List>
void freeList(List* list) {
    if (list) utFree(list->data);
    utFree(list);
}
template <class List>
List* copyList(const List& source) {
    std::unique_ptr<List, qv::Releaser<freeList<List>>> copy(qv::newValue(List{0, nullptr}));
    if (source.count > 0) {
        size_t size = static_cast<size_t>(source.count) * sizeof *source.data;
        copy->data = static_cast<decltype(copy->data)>(utOutOfMemoryCheck(utMalloc(size)));
        std::memcpy(copy->data, source.data, size);
        copy->count = source.count;
    }
    return copy.release();
}

}  // namespace

Point* dup_Point(const Point* p) { return copyOf(p); }
Real_point* dup_Real_point(const Real_point* p) { return copyOf(p); }
Real_point* dup_Real_pair(const Real_point* p) { return copyOf(p); }
Real_point3* dup_Real_point3(const Real_point3* p) { return copyOf(p); }
zkrect* dup_Rect(const zkrect* r) { return copyOf(r); }
zevraRect* dup_zevraRect(const zevraRect* r) { return copyOf(r); }
AlphaSpec* dup_AlphaSpec(const AlphaSpec* spec) { return copyOf(spec); }

NReals* dup_NReals(const NReals* numbers) { return copyList(numbers ? *numbers : NReals{0, nullptr}); }
NInts* dup_NInts(const NInts* numbers) { return numbers ? copyList(*numbers) : nullptr; }
void free_NReals(NReals* numbers) { freeList(numbers); }
void free_NInts(NInts* numbers) { freeList(numbers); }

ColorSpec* dup_ColorSpec(const ColorSpec* spec) {
    std::unique_ptr<ColorSpec, qv::Releaser<free_ColorSpec>> copy(spec ? qv::newValue(ColorSpec{spec->mode, nullptr})
                                                                       : nullptr);
    if (spec) copy->color = copy_ColorPtr(spec->color);
    return copy.release();
}
void free_ColorSpec(ColorSpec* spec) {
    if (spec) destroy_ColorPtr(spec->color);
    utFree(spec);
}
