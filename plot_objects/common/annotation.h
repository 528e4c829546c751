// What legends read about an object. It is made when somebody asks for it first: few objects ever need one.
#pragma once

#include "object_model/values/owned_values.h"

namespace qv::plot {

class AnnotationSlot {
public:
    AnnotationSlot() = default;
    explicit AnnotationSlot(const char* iconDisplayStyle) : iconDisplayStyle_(iconDisplayStyle) {}
    ~AnnotationSlot();  // the annotation object goes as well
    AnnotationSlot(const AnnotationSlot&) = delete;
    dqArray_tag* get();  // its handle, borrowed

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
