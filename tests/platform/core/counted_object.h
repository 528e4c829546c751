// An array element that counts its references, for tests of who frees what.
#pragma once

#include "platform/core/arrays/arrays.h"

// The arrays store just its address, so it has to outlive them.
struct CountedObject {
    int references = 0;
};

// Two objects are equal when they are the same one, and there is no conversion to double.
inline constexpr dqElementOps countedOps = {
    .className = "test.counted",
    .subclassName = "counted",
    .retain = [](void* object) { ++static_cast<CountedObject*>(object)->references; },
    .release = [](void* object) { --static_cast<CountedObject*>(object)->references; },
    .equal = [](const void* a, const void* b) { return a == b; },
    .text = [](const void*) { return std::string("counted"); },
    .toDouble = nullptr,
};

// The new array holds one reference and belongs to the context that is current at the call.
inline dqArray_tag* makeCounted(CountedObject& object) {
    dqArray_tag* a = dqMakeObjects(1, 1, dqOPAQUE, &countedOps);
    dqPutObject(a, 0, &object);
    return a;
}
