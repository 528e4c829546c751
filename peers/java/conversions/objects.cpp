// Conversions of values that cross by reference: host arrays, callbacks, Java objects and annotations.
#include "peers/java/conversions/java_conversions.h"
#include "peers/java/conversions/java_value.h"
#include "platform/core/core.h"
#include "platform/core/script/function_handles.h"
#include "platform/core/script/value.h"
#include "platform/objects/dictionary.h"

namespace {

constexpr char callbackClass[] = "com/tavrin/qv/types/QVCallback";

// The three helpers look up their type on every call and dereference the result, so the types must
// be registered before a conversion is used.
ZevraConversion& storedArrays() { return *QBTypeRepository::getType("ZEVRA array")->getZevraConversion(); }
ZevraConversion& interfaceArrays() { return *QBInterfaceType::getType()->getZevraConversion(); }
JavaConversion& interfaceObjects() { return *QBInterfaceType::getType()->getJavaConversion(); }

// A unique_ptr<void> can't use the default deleter, and the value has to go back to the type that
// made it. This also covers early returns.
struct InterfaceReleaser {
    void operator()(void* interface) const { QBInterfaceType::getType()->releaseValue(interface); }
};
using InterfaceValue = std::unique_ptr<void, InterfaceReleaser>;

// Gives the text shown for a callback: the first string of a character array, the text of a
// function handle or the printed form of a cell. Null and other kinds of array give an empty text.
std::string describeCallback(const dqArray_tag* value) {
    if (!value) return "";
    if (dqIs(value, dqCHAR)) return NStrings(value).getStringAt(0);
    if (inIsFunctionHandle(value)) return inFunctionHandleText(value);
    std::string text;
    if (dqIs(value, dqCELL)) ioPrintCellArray(value, &text);
    // If the text is empty or all spaces, the search returns npos and the erase clears the whole
    // string.
    return text.erase(0, text.find_first_not_of(' '));
}

}  // namespace

xzjObject* QCallbackJavaConversion::toJava(const void* value) {
    static java::Constructor create(callbackClass, "(Ljava/lang/String;Lcom/tavrin/jqe/types/XZArrayRef;)V");
    // There is no early return for a null callback, because Java gets an object for it as well.
    // The array stays owned here until the Java object has been created.
    const script::Value array(QCallbackToMatrix(static_cast<const QCallback*>(value)));
    return create({describeCallback(array.get()), java::Ref(jCreateXZArrayRef(array.get()))}).release();
}
void* QCallbackJavaConversion::toInternal(xzjObject* object) {
    static java::Class callbacks(callbackClass);
    static java::Method getCallbackObject(callbackClass, "getCallbackObject", "()Lcom/tavrin/jqe/types/XZArrayRef;");
    if (!callbacks.has(object)) return nullptr;
    const java::Ref reference = getCallbackObject(object).object;
    // A callback object without an array reference is stored as an empty text, so it still gives a
    // callback and not null.
    const script::Value array(reference ? jXZArrayRef2qArray(reference.get()) : dqMakeText(""));
    return MatrixToQCallback(array.get());
}

xzjObject* XZArrayRefJavaConversion::toJava(const void* value) {
    // The temporary Value lives until the end of the whole expression, so the array is still there
    // while the reference to it is created.
    return value ? jCreateXZArrayRef(script::Value(storedArrays().valueToArray(value)).get()) : nullptr;
}
void* XZArrayRefJavaConversion::toInternal(xzjObject* object) {
    const script::Value array(jXZArrayRef2qArray(object));
    return array.get() ? storedArrays().arrayToValue(array.get()) : nullptr;
}

xzjObject* JavaObjectJavaConversion::toJava(const void* value) {
    const auto* held = static_cast<const JavaValue*>(value);
    // Codes below string are primitives or none and have no object to return. The new global
    // reference is the caller's, so releasing it leaves the one held by the property alone.
    return held && isReference(held->code) ? xzjNewGlobalRef(held->value.object.get()) : nullptr;
}
void* JavaObjectJavaConversion::toInternal(xzjObject* object) {
    // The actual class isn't examined: even a String gets this code. It counts as a reference,
    // which is all that toJava needs to return the object.
    return object ? new JavaValue{object, BeanTypeCode::firstOtherClass} : nullptr;
}

const char* AnnotationJavaConversion::getJavaClassName() { return interfaceObjects().getJavaClassName(); }
xzjObject* AnnotationJavaConversion::toJava(const void* value) {
    if (!value) return nullptr;
    // An annotation crosses in two steps, from array to interface value and from there to Java.
    // The interface value is only an intermediate and is released on return.
    const InterfaceValue interface(interfaceArrays().arrayToValue(static_cast<const dqArray_tag*>(value)));
    return interfaceObjects().toJava(interface.get());
}
void* AnnotationJavaConversion::toInternal(xzjObject* object) {
    const InterfaceValue interface(interfaceObjects().toInternal(object));
    if (!interface) return nullptr;
    // The way back runs through the interface value to an array, and the stored form is then made
    // from that array.
    return storedArrays().arrayToValue(script::Value(interfaceArrays().valueToArray(interface.get())).get());
}
