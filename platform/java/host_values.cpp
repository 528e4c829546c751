// Java values: host arrays whose elements are Java objects.
#include "platform/java/host_values.h"

#include <map>

#include "platform/core/handles.h"
#include "platform/core/script/value.h"
#include "platform/java/jni_access.h"
#include "platform/window/events/queue.h"

namespace {

// The converter's answer for an object without a handle. It is not stored as a handle, so the next
// conversion asks again.
constexpr double noHandle = -1;

double (*convertToHandle)(const dqArray_tag*) = nullptr;
void (*destroyListener)(double handle) = nullptr;

xzjObject* asObject(const void* element) { return static_cast<xzjObject*>(const_cast<void*>(element)); }

// Each array element adds a reference and one to `arrays`, and `releaseElement` takes both back.
// The two counts are separate because references are also held outside arrays.
void retainElement(void* element) {
    if (element) ++xzjNewGlobalRef(asObject(element))->arrays;
}

// The listener may run user code, which must not happen while an array is being freed.
void releaseElement(void* element) {
    // For an object in two arrays, the first release leaves `arrays` at 1 and the second queues
    // the call. The handle is moved out of the object, so it is reported once, and it is captured
    // by value because the object may be gone when the call runs.
    xzjObject* object = asObject(element);
    if (object && --object->arrays == 0 && object->handle)
        queueCall([handle = *std::exchange(object->handle, {})] { destroyListener ? destroyListener(handle) : void(); },
                  nullptr);
    xzjReleaseObject(object);
}

double handleOf(xzjObject* object) {
    if (!object) return noHandle;
    // A remembered handle is used only while it still leads to something; otherwise the converter
    // is asked anew.
    if (object->handle && handle2pointer(*object->handle)) return *object->handle;
    // `jObject2qJava` takes a reference over, hence the new one. The array being converted still
    // holds the object, so dropping this temporary value does not bring `arrays` to 0 and notify
    // the listener.
    const script::Value value(jObject2qJava(xzjNewGlobalRef(object)));
    const double handle = convertToHandle(value.get());
    object->handle = handle == noHandle ? std::nullopt : std::optional(handle);
    return handle;
}

dqArray_tag* toHandles(const dqArray_tag* values) {
    if (!convertToHandle) return nullptr;
    dqArray_tag* handles = dqMakeNumeric(dqDimCount(values), dqDims(values), dqDOUBLE, 0);
    // A null element becomes -1, so an object with handle 5 beside a null gives [5 -1].
    for (int i = 0; i < dqCount(values); ++i) dqEditReals(handles)[i] = handleOf(asObject(dqObjectAt(values, i)));
    return handles;
}

const dqElementOps* elementOpsOf(const std::string& className) {
    // The map is never destroyed, and its nodes do not move when others are added. The returned
    // pointers and the name inside each table therefore stay valid for arrays of any age.
    static auto& tables = *new std::map<std::string, dqElementOps>;
    const auto [table, isNew] = tables.try_emplace(className);
    if (isNew)
        table->second = {
            .className = table->first.c_str(),
            .subclassName = "java",
            .retain = retainElement,
            .release = releaseElement,
            .equal = [](const void* a, const void* b) -> bool {
                // Two different records can refer to one Java object, so comparing their addresses
                // would not do.
                return java::environment()->IsSameObject(java::raw(asObject(a)), java::raw(asObject(b)));
            },
            .text =
                [](const void* element) { return element ? java::getJavaObjectClassName(asObject(element)) : "null"; },
            .toDouble = toHandles,
        };
    return &table->second;
}

}  // namespace

JavaConversion::~JavaConversion() = default;

dqArray_tag* jObject2qJava(xzjObject* object) {
    if (!object) return dqCreateDoubleMatrix(0, 0, 0);
    // Releases the caller's reference on every way out, also if making the array throws.
    const java::Ref owned(object);
    dqArray_tag* value = dqMakeObjects(1, 1, dqJAVA, elementOpsOf(java::getJavaObjectClassName(object)));
    dqPutObject(value, 0, object);
    return value;
}

// Gives the first element only, with a new reference that the caller must release.
xzjObject* qJava2jObject(const dqArray_tag* value) {
    if (!dqIs(value, dqJAVA) || dqHoldsNothing(value)) return nullptr;
    return xzjNewGlobalRef(asObject(dqObjectAt(value, 0)));
}

void ojSetExternalDoubleConverter(double (*toHandle)(const dqArray_tag*)) { convertToHandle = toHandle; }
void ojSetExternalDoubleDestroyListener(void (*listener)(double)) { destroyListener = listener; }
