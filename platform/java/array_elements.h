// Copies of the elements of Java arrays, and arrays of objects that are made element by element.
#pragma once

#include <optional>
#include <vector>

#include "platform/java/calls.h"

namespace java {

// Each returns nothing for null and for an object of another class.
std::optional<std::vector<double>> doublesIn(xzjObject* array);
std::optional<std::vector<int>> intsIn(xzjObject* array);
std::optional<std::vector<Ref>> objectsIn(xzjObject* array);

// Makes an array of `count` objects; `elementAt` takes an index and returns a Ref.
template <class ElementAt>
Ref makeObjectArray(Class& elementClass, int count, ElementAt elementAt) {
    Ref array(xzjCreateObjectArray(count, elementClass.get(), nullptr));
    for (int i = 0; array && i < count; ++i) xzjSetObjectArrayElement(array.get(), i, elementAt(i).get());
    return array;
}

}  // namespace java
