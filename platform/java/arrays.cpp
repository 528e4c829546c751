// Java arrays. Elements are always copied, so Java never sees our memory and we never hold its.
#include <cstring>

#include "platform/core/utilities.h"
#include "platform/java/jni_access.h"

using namespace java;

namespace {

struct ElementType {
    char letter;
    size_t size;
    jclass arrays = nullptr;
};

const ElementType* elementTypeOf(xzjObject* array) {
    static ElementType types[] = {{'D', 8}, {'I', 4}, {'Z', 1}, {'B', 1}, {'C', 2}, {'S', 2}, {'J', 8}, {'F', 4}};
    if (!array) return nullptr;
    for (ElementType& type : types) {
        if (!type.arrays) type.arrays = systemClass((std::string("[") + type.letter).c_str());
        if (environment()->IsInstanceOf(raw(array), type.arrays)) return &type;
    }
    return nullptr;
}

template <class Array, class Element>
xzjObject* createArray(int count, const Element* data, Array (JNIEnv::*make)(jsize),
                       void (JNIEnv::*fill)(Array, jsize, jsize, const Element*)) {
    JNIEnv* java = environment();
    if (!java) return nullptr;
    const Array array = (java->*make)(count);
    if (takeException()) return nullptr;
    if (data && count > 0) (java->*fill)(array, 0, count, data);
    takeException();
    return adopt(array);
}

}  // namespace

char java::primitiveArrayType(xzjObject* array) {
    const ElementType* type = elementTypeOf(array);
    return type ? type->letter : 0;
}

bool java::isObjectArray(xzjObject* array) {
    if (!array) return false;
    static const jclass objectArrays = systemClass("[Ljava/lang/Object;");
    return environment()->IsInstanceOf(raw(array), objectArrays);
}

xzjObject* xzjCreateDoubleArray(int count, const double* data) {
    return createArray(count, data, &JNIEnv::NewDoubleArray, &JNIEnv::SetDoubleArrayRegion);
}

xzjObject* xzjCreateIntArray(int count, const int* data) {
    return createArray(count, data, &JNIEnv::NewIntArray, &JNIEnv::SetIntArrayRegion);
}

xzjObject* xzjCreateBooleanArray(int count, const uint8_t* data) {
    std::vector<jboolean> flags;  // Java expects exactly 0 or 1
    for (int i = 0; data && i < count; ++i) flags.push_back(data[i] != 0);
    return createArray(count, data ? flags.data() : nullptr, &JNIEnv::NewBooleanArray, &JNIEnv::SetBooleanArrayRegion);
}

xzjObject* xzjCreateObjectArray(int count, xzjClass* element, xzjObject* initial) {
    if (!element) return nullptr;
    static Class objects("java/lang/Object");
    if (!xzjIsAssignableFrom(element, objects.get()) || (initial && !isInstance(initial, element))) {
        reportException("java.lang.ArrayStoreException: The array cannot have such elements.");
        return nullptr;
    }
    const jobject array = environment()->NewObjectArray(count, asClass(element), raw(initial));
    return takeException() ? nullptr : adopt(array);
}

int xzjGetArrayLength(xzjObject* array) {
    const bool isArray = isObjectArray(array) || elementTypeOf(array);
    return isArray ? environment()->GetArrayLength(static_cast<jarray>(raw(array))) : 0;
}

void xzjSetObjectArrayElement(xzjObject* array, int index, xzjObject* element) {
    if (!isObjectArray(array)) return;
    environment()->SetObjectArrayElement(static_cast<jobjectArray>(raw(array)), index, raw(element));
    takeException();
}

xzjObject* xzjGetObjectArrayElement(xzjObject* array, int index) {
    if (!isObjectArray(array)) return nullptr;
    const jobject element = environment()->GetObjectArrayElement(static_cast<jobjectArray>(raw(array)), index);
    return dropException() ? nullptr : adopt(element);
}

void* xzjGetPrimitiveArrayCritical(xzjObject* object) {
    const ElementType* type = elementTypeOf(object);
    if (!type) return nullptr;
    const auto array = static_cast<jarray>(raw(object));
    const size_t size = type->size * size_t(environment()->GetArrayLength(array));
    void* copy = utMalloc(size + 1);
    void* elements = copy ? environment()->GetPrimitiveArrayCritical(array, nullptr) : nullptr;
    if (!elements) {
        utFree(copy);
        takeException();
        return nullptr;
    }
    std::memcpy(copy, elements, size);
    environment()->ReleasePrimitiveArrayCritical(array, elements, JNI_ABORT);
    return copy;
}

double* xzjGetDoubleArrayElements(xzjObject* array) {
    return primitiveArrayType(array) == 'D' ? static_cast<double*>(xzjGetPrimitiveArrayCritical(array)) : nullptr;
}

int* xzjGetIntArrayElements(xzjObject* array) {
    return primitiveArrayType(array) == 'I' ? static_cast<int*>(xzjGetPrimitiveArrayCritical(array)) : nullptr;
}

void xzjReleasePrimitiveArrayCritical(xzjObject*, void* elements) { utFree(elements); }
void xzjReleaseDoubleArrayElements(xzjObject*, double* elements) { utFree(elements); }
void xzjReleaseIntArrayElements(xzjObject*, int* elements) { utFree(elements); }
