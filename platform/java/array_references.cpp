// XZArrayRef: a host array that Java holds by number and reads on the interpreter thread.
#include "platform/core/arrays/element_types.h"
#include "platform/java/array_elements.h"
#include "platform/java/host_values.h"
#include "platform/java/jni_access.h"

using namespace java;

namespace {

constexpr char referenceClass[] = "com/tavrin/jqe/types/XZArrayRef";

std::shared_ptr<script::Value> keptArray(jlong number) {
    auto array = std::static_pointer_cast<script::Value>(keptForJava(number));
    if (!array) dqErrorMsgIdAndTxt("ZEVRA:Java:Exception", "The array reference was released.");
    return array;
}

// Returns `count` elements from `first` on: as Object[] for a cell, boolean[] for logicals, double[] for numbers.
Ref elementsOf(const dqArray_tag* array, int first, int count) {
    static Class objects("java/lang/Object");
    if (first < 0 || count < 0 || count > dqCount(array) - first) dqErrMsg(StandardError::integerOutOfRange);
    const auto cellAt = [&](int i) { return Ref(javaConvertZevraToClosestJavaObject(dqCellAt(array, first + i))); };
    if (dqIs(array, dqCELL)) return makeObjectArray(objects, count, cellAt);
    if (!script::isNumeric(array)) return {};
    if (dqIs(array, dqLOGICAL))
        return Ref(xzjCreateBooleanArray(count, static_cast<const uint8_t*>(dqElements(array)) + first));
    const script::Value numbers = script::convertTo(array, dqDOUBLE);
    return Ref(xzjCreateDoubleArray(count, dqReals(numbers.get()) + first));
}

jobject readElements(JNIEnv* caller, jclass, jlong number, jint first, jint count) {
    return runNative(caller, [&] { return elementsOf(keptArray(number)->get(), first, count); });
}

jobject readImaginaryParts(JNIEnv* caller, jclass, jlong number) {
    return runNative(caller, [&] {
        const auto array = keptArray(number);
        if (!dqHasImaginary(array->get())) return Ref();
        const script::Value numbers = script::convertTo(array->get(), dqDOUBLE);
        return Ref(
            xzjCreateDoubleArray(dqCount(numbers.get()), static_cast<const double*>(dqImagElements(numbers.get()))));
    });
}

void forget(JNIEnv* caller, jclass, jlong number) {
    runNative(caller, [&] { return releaseKept(number), Ref(); });
}

}  // namespace

bool java::startArrayReferences() {
    return registerNatives(referenceClass,
                           {{"readElements", "(JII)Ljava/lang/Object;", reinterpret_cast<void*>(readElements)},
                            {"readImaginaryParts", "(J)[D", reinterpret_cast<void*>(readImaginaryParts)},
                            {"forget", "(J)V", reinterpret_cast<void*>(forget)}});
}

xzjObject* jCreateXZArrayRef(const dqArray_tag* array) {
    static Constructor create(referenceClass, "(JLjava/lang/String;II)V");
    if (!array || !start()) return nullptr;
    const int64_t number = keepForJava(std::make_shared<script::Value>(script::Value::copyOf(array)));
    Ref reference = create({number, dqClassNameOf(array), dqRows(array), dqGetN(array)});
    if (!reference) releaseKept(number);
    return reference.release();
}

dqArray_tag* jXZArrayRef2qArray(xzjObject* reference) {
    static Class references(referenceClass);
    static Method getNumber(referenceClass, "getNumber", "()J");
    return references.has(reference) ? dqCreateSharedCopy(keptArray(getNumber(reference).integer)->get()) : nullptr;
}
