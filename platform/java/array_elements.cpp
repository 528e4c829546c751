#include "platform/java/array_elements.h"

#include "platform/java/jni_access.h"

namespace java {
namespace {

template <class T>
std::optional<std::vector<T>> copyElements(xzjObject* array, T* (*get)(xzjObject*), void (*release)(xzjObject*, T*)) {
    const auto giveBack = [=](T* elements) { release(array, elements); };
    const std::unique_ptr<T, decltype(giveBack)> elements(get(array), giveBack);
    if (!elements) return std::nullopt;
    return std::vector<T>(elements.get(), elements.get() + xzjGetArrayLength(array));
}

}  // namespace

std::optional<std::vector<double>> doublesIn(xzjObject* array) {
    return copyElements(array, xzjGetDoubleArrayElements, xzjReleaseDoubleArrayElements);
}

std::optional<std::vector<int>> intsIn(xzjObject* array) {
    return copyElements(array, xzjGetIntArrayElements, xzjReleaseIntArrayElements);
}

std::optional<std::vector<Ref>> objectsIn(xzjObject* array) {
    if (!isObjectArray(array)) return std::nullopt;
    std::vector<Ref> objects(size_t(xzjGetArrayLength(array)));
    for (size_t i = 0; i < objects.size(); ++i) objects[i] = Ref(xzjGetObjectArrayElement(array, int(i)));
    return objects;
}

}  // namespace java
