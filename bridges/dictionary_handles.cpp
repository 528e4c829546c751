// Graphics objects as values of the host language: numbers, or dictionary handle objects.
#include <algorithm>
#include <vector>

#include "bridges/dictionary_bridge.h"
#include "bridges/saved_handles.h"
#include "platform/core/script/function_handles.h"
#include "platform/core/stack_guard.h"

namespace {

// Translates between graphics objects, their numeric handles and the handle objects of the host
// language. Outgoing values become numbers or handle objects, as the DoubleHandles feature says;
// incoming handle objects are converted by the dictionary types, whose errors are raised as host
// errors. The last part walks through cells, structs and the captured values of function handles,
// and replaces handle objects with marked numbers. It leaves the caller's array untouched and
// copies only the containers in which something changes.
constexpr const char* handleClass = "handle.handle";

bool handlesAreNumbers() { return svIsFeatureEnabled("DoubleHandles"); }

// The initializer registers the converter while the program's static objects are set up. The
// variable exists just to make it run.
[[maybe_unused]] const bool installed = [] {
    qbiSetQBInterfaceToHandleConverter(qvConvertQBInterfaceToHandle);
    return true;
}();

// Owns the value that a dictionary type converts from an array, and the interface references in it.
template <class T>
class Converted {
public:
    // If the conversion throws, the destructor does not run, and there is no value to release.
    Converted(QBDataType* type, const dqArray_tag* array)
        : type_(type), value_(type->getZevraConversion()->arrayToValue(array)) {}
    ~Converted() { type_->releaseValue(value_); }
    // A copy would release the same value a second time.
    Converted(const Converted&) = delete;
    T* get() const { return static_cast<T*>(value_); }

private:
    // It must stay declared before value_, whose initializer already uses it.
    QBDataType* type_;
    void* value_;
};

// A handle that names no object gives an empty element.
dqArray_tag* numbersToHandleObjects(const double* handles, int count) {
    std::vector<QBInterface*> interfaces(static_cast<size_t>(count));
    for (size_t k = 0; k < interfaces.size(); ++k) interfaces[k] = qvHandleToQBInterface(handles[k]);
    return qv::toHandleObjects(interfaces);
}

template <class Convert>
void raisingDictionaryErrors(Convert convert) {
    try {
        convert();
    } catch (Exception* e) {
        // Unwinding has already destroyed a Converted inside convert, so its value is released
        // before the host error is raised.
        qv::raiseAsHostError(e, "ZEVRA:qv:qbd_interface:CannotMakeGObject");
    }
}

}  // namespace

double qvConvertQBInterfaceToHandle(QBInterface* i) {
    // A destroyed interface and one of another class both give -1.
    GObject_tag* object = qbiIsDestroyed(i) ? nullptr : qv::graphicsObjectOf(i);
    return object ? object->handle : -1;
}

GObject_tag* qv::graphicsObjectOf(QBInterface* i) {
    // getObject returns an untyped pointer, so the class must be checked before the cast.
    return i && qbdIsGObjectClass(i->getDatabaseClass()) ? static_cast<GObject_tag*>(i->getObject()) : nullptr;
}

QBInterface* qvHandleToQBInterface(double handle) {
    auto* object = static_cast<GObject_tag*>(handle2pointer(handle));
    return object && utInstanceOf(GObject_class, object->classId) ? object->qbi : nullptr;
}

dqArray_tag* qv::toHandleObjects(std::span<QBInterface*> interfaces) {
    // The vector only borrows the caller's storage for the duration of this call.
    QBInterfaceVector vector = {static_cast<int>(interfaces.size()), interfaces.data()};
    return QBInterfaceVectorType::getType()->getZevraConversion()->valueToArray(&vector);
}

dqArray_tag* objectToHandleArray(GObject_tag* object) {
    if (!object) return dqCreateDoubleMatrix(0, 0, 0);
    if (handlesAreNumbers()) return dqMakeDouble(object->handle);
    return QBInterfaceType::getType()->getZevraConversion()->valueToArray(object->qbi);
}

dqArray_tag* handleListToArray(const HandleList* list) {
    // An empty list is a 0-by-1 column in both modes, whereas a missing single object gives a
    // 0-by-0 matrix.
    if (!list || list->count < 1) return dqCreateDoubleMatrix(0, 1, 0);
    if (!handlesAreNumbers()) return numbersToHandleObjects(list->handles, list->count);
    dqArray_tag* column = dqCreateDoubleMatrix(list->count, 1, 0);
    std::copy_n(list->handles, list->count, dqEditReals(column));
    return column;
}

GObject_tag* MatrixToQBDGObject(const dqArray_tag* value) {
    // Null means that the value is no handle object; a conversion that fails raises an error
    // instead.
    if (!dqIsA(value, handleClass)) return nullptr;
    GObject_tag* object = nullptr;
    // The temporary lives until the end of the statement, so the interface stays referenced while
    // its object is looked up.
    raisingDictionaryErrors(
        [&] { object = qbdInterfaceToGObject(Converted<QBInterface>(QBInterfaceType::getType(), value).get()); });
    return object;
}

GObject_tag** MatrixToQBDGObjectArray(const dqArray_tag* value) {
    if (!dqIsA(value, handleClass)) return nullptr;
    GObject_tag** objects = nullptr;
    raisingDictionaryErrors([&] {
        Converted<QBInterfaceVector> vector(QBInterfaceVectorType::getType(), value);
        // The array passes to the caller, without its length.
        objects = static_cast<GObject_tag**>(dqCalloc(static_cast<size_t>(vector.get()->count), sizeof(GObject_tag*)));
        for (int k = 0; k < vector.get()->count; ++k) objects[k] = qbdInterfaceToGObject(vector.get()->items[k]);
    });
    return objects;
}

dqArray_tag* handlesToQBDInterfaceArray(const dqArray_tag* handles) {
    return numbersToHandleObjects(dqReals(handles), dqCount(handles));
}

PropertyRecord* qbdGetAxesCameraPositionModeRecord() {
    QBClass* axes = qbdFindQVClass("axes");
    return axes ? qbdPropInfoRecord(axes->getProperty("CameraPositionMode")) : nullptr;
}

// Applies replace to the direct contents; deeper levels are reached only if replace calls this
// function again. The result is value itself if nothing changed, so callers can detect a change by
// comparing pointers.
const dqArray_tag* qv::withContentsReplaced(const dqArray_tag* value,
                                            const std::function<const dqArray_tag*(const dqArray_tag*)>& replace) {
    if (inIsFunctionHandle(value)) {
        const dqArray_tag *captured = inCapturedValues(value), *replaced = withContentsReplaced(captured, replace);
        return replaced == captured ? value : inRebuildFunctionHandle(inFunctionHandleText(value), replaced);
    }
    dqArray_tag* copy = nullptr;
    const auto replacement = [&](const dqArray_tag* part) -> dqArray_tag* {  // null if it is unchanged
        const dqArray_tag* replaced = replace(part);
        if (replaced == part) return nullptr;
        // The copy is made at the first change, while the loops go on reading from value. If only
        // the second of three cells changes, the container is copied once and one cell is put.
        if (!copy) copy = dqCreateSharedCopy(value);
        return dqCreateSharedCopy(replaced);
    };
    for (int k = 0; dqIs(value, dqCELL) && k < dqCount(value); ++k)
        if (dqArray_tag* part = replacement(dqCellAt(value, k))) dqPutInCell(copy, k, part);
    for (int field = 0; dqIs(value, dqSTRUCT) && field < dqFieldCount(value); ++field)
        for (int k = 0; k < dqCount(value); ++k) {
            const char* name = dqFieldNameAt(value, field);
            if (dqArray_tag* part = replacement(dqFieldAt(value, k, name))) dqPutInField(copy, k, name, part);
        }
    return copy ? copy : value;
}

namespace {

const dqArray_tag* withHandlesMarked(const dqArray_tag* value) {
    // This function and withContentsReplaced call each other for each level of nesting, so very
    // deep data ends in a host error rather than a stack overflow.
    if (stackIsLow()) dqErrMsg(StandardError::outOfMemory);
    if (!dqIsA(value, handleClass)) return qv::withContentsReplaced(value, withHandlesMarked);
    // A complex array of the same shape: the real part holds the handle and the imaginary part the
    // mark. A live handle 5 and a destroyed one give the real parts 5 and -1.
    dqArray_tag* numbers = dqMakeNumeric(dqDimCount(value), dqDims(value), dqDOUBLE, 1);
    double *handles = dqEditReals(numbers), *marks = dqEditImags(numbers);
    for (int k = 0; k < dqCount(value); ++k) {
        handles[k] = qvConvertQBInterfaceToHandle(static_cast<QBInterface*>(dqObjectAt(value, k)));
        marks[k] = qv::savedHandleMark;
    }
    return numbers;
}

}  // namespace

dqArray_tag* qbdConvertHandlesInArray(dqArray_tag* value) {
    return const_cast<dqArray_tag*>(withHandlesMarked(value));  // the caller's own array, or a new one
}
