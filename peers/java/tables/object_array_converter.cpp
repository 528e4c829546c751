/*
 * Converts a cell array to Java by mutual recursion: convertArray visits the cells and
 * convertElement calls it again for a nested cell array.
 */
#include "peers/java/tables/object_array_converter.h"

#include "object_model/gateways/gateways.h"
#include "peers/java/conversions/java_conversions.h"
#include "platform/java/array_elements.h"

namespace {

java::Ref convertElement(const dqArray_tag*);

java::Ref convertArray(const dqArray_tag* cells) {
    static java::Class objects("java/lang/Object");
    // An array that is not a cell array gives as many nulls as it has elements.
    return java::makeObjectArray(objects, dqCount(cells), [cells](int i) {
        return dqIs(cells, dqCELL) ? convertElement(dqCellAt(cells, i)) : java::Ref();
    });
}

java::Ref convertElement(const dqArray_tag* element) {
    // Text and cells are tested before emptiness, so an empty text becomes an empty String and not
    // null. Of several numbers the first counts: [80 90] gives 80.
    if (dqIs(element, dqCHAR)) return qv::javaFormOf<StringJavaConversion>(qv::textOf(element).c_str());
    if (dqIs(element, dqCELL)) return convertArray(element);
    if (dqHoldsNothing(element) || !dqHoldsNumbers(element)) return {};
    const double number = dqFirstValue(element);
    return qv::javaFormOf<DoubleJavaConversion>(&number);
}

}  // namespace

xzjObject* JavaObjectArrayConverter::getArray() {
    // Converts once and keeps the result for later calls.
    if (!converted_ && !dqHoldsNothing(input_)) converted_ = convertArray(input_);
    return converted_.get();
}
