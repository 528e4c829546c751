// The Annotation property, which legends read. Its object is made at the first read, because few plots need one.
#pragma once

#include "object_model/values/owned_values.h"

namespace qv::plot {

class AnnotationSlot {
public:
    AnnotationSlot() = default;
    explicit AnnotationSlot(const char* iconDisplayStyle) : iconDisplayStyle_(iconDisplayStyle) {}
    ~AnnotationSlot();  // also destroys the annotation object
    AnnotationSlot(const AnnotationSlot&) = delete;
    dqArray_tag* get();  // returns its handle, borrowed

private:
    ArrayPtr handle_;
    const char* iconDisplayStyle_ = "on";
};

template <auto Member>
PropertyValue readAnnotation(GObject_tag* object, const PropertyRecord*) {
    AnnotationSlot* slot = Field<Member>::of(object);
    return slot ? slot->get() : nullptr;
}

}  // namespace qv::plot
