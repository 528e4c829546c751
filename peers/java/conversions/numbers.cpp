// Conversions of numbers and of arrays of numbers.
#include "object_model/values/conversion.h"
#include "peers/java/conversions/doubles_class.h"
#include "peers/java/conversions/java_conversions.h"
#include "platform/java/array_elements.h"
#include "platform/objects/dictionary.h"

namespace {

constexpr char numberClass[] = "java/lang/Number", characterClass[] = "java/lang/Character";
// Both the number of rows and the length of each row of a transform.
constexpr int transformSide = 4;

// Number is abstract in Java, so what matches is an instance of a subclass such as Integer or
// Double. The int and double conversions share this test and therefore accept each other's
// objects.
constinit java::Class numbers(numberClass);
constinit qv::DoublesClass<1> handles("com/tavrin/qv/types/QVHandle", {"getHandle"});

// The caller vouches for the type and for a pointer that isn't null; nothing is checked here.
// Callers test for null first.
template <class T>
const T& valueAt(const void* value) {
    return *static_cast<const T*>(value);
}

}  // namespace

xzjObject* IntJavaConversion::toJava(const void* value) {
    static java::Constructor create("java/lang/Integer", "(I)V");
    return value ? create({valueAt<int>(value)}).release() : nullptr;
}
void* IntJavaConversion::toInternal(xzjObject* object) {
    static java::Method intValue(numberClass, "intValue", "()I");
    // A Java Double is accepted too, and intValue cuts off its fraction: 2.7 is stored as 2.
    return numbers.has(object) ? new PropertyValue(intValue(object).toInt()) : nullptr;
}

xzjObject* DoubleJavaConversion::toJava(const void* value) {
    static java::Constructor create("java/lang/Double", "(D)V");
    return value ? create({valueAt<double>(value)}).release() : nullptr;
}
void* DoubleJavaConversion::toInternal(xzjObject* object) {
    static java::Method doubleValue(numberClass, "doubleValue", "()D");
    return numbers.has(object) ? new PropertyValue(doubleValue(object).real) : nullptr;
}

xzjObject* CharJavaConversion::toJava(const void* value) {
    static java::Constructor create(characterClass, "(C)V");
    // The cast keeps the low byte and prevents a negative result: 321 is 256 + 65 and gives the
    // character 65, "A".
    return value ? create({int{uint8_t(valueAt<int>(value))}}).release() : nullptr;
}
void* CharJavaConversion::toInternal(xzjObject* object) {
    static java::Class characters(characterClass);
    static java::Method charValue(characterClass, "charValue", "()C");
    // A Java char has 16 bits, so one above 255 loses its high byte here: 0x20AC is stored as
    // 0xAC, or 172.
    return characters.has(object) ? new PropertyValue(int{uint8_t(charValue(object).integer)}) : nullptr;
}

xzjObject* HandleJavaConversion::toJava(const void* value) {
    return value ? handles.make({valueAt<double>(value)}).release() : nullptr;
}
void* HandleJavaConversion::toInternal(xzjObject* object) {
    const auto handle = handles.read(object);
    // The read gives nothing both for null and for a foreign object. Only the foreign object is
    // refused here; null goes on and becomes -1.
    if (object && !handle) return nullptr;
    // A number for which handle2pointer finds nothing is replaced by -1.0, so a stale handle isn't
    // stored. The order of the tests matters, as front may be called only if a handle was read.
    return new PropertyValue(handle && handle2pointer(handle->front()) ? handle->front() : -1.0);
}

xzjObject* NIntsJavaConversion::toJava(const void* value) {
    return value ? xzjCreateIntArray(valueAt<NInts>(value).count, valueAt<NInts>(value).data) : nullptr;
}
void* NIntsJavaConversion::toInternal(xzjObject* object) {
    auto elements = java::intsIn(object);
    // An empty Java array passes this test, because the optional then holds a vector of size zero.
    // It gives an empty list and not null.
    if (!elements) return nullptr;
    // This list only borrows the buffer of the vector, which ends with the function, so the result
    // has to be a duplicate.
    const NInts list = {int(elements->size()), elements->data()};
    return dup_NInts(&list);
}

xzjObject* NRealsJavaConversion::toJava(const void* value) {
    return value ? xzjCreateDoubleArray(valueAt<NReals>(value).count, valueAt<NReals>(value).data) : nullptr;
}
void* NRealsJavaConversion::toInternal(xzjObject* object) {
    auto elements = java::doublesIn(object);
    if (!elements) return nullptr;
    const NReals list = {int(elements->size()), elements->data()};
    return dup_NReals(&list);
}

xzjObject* Vector2JavaConversion::toJava(const void* value) {
    // The value is read as two doubles in a row, the layout of the Real_point that toInternal
    // creates.
    return value ? xzjCreateDoubleArray(2, static_cast<const double*>(value)) : nullptr;
}
void* Vector2JavaConversion::toInternal(xzjObject* object) {
    const auto pair = java::doublesIn(object);
    if (!pair) return nullptr;
    // An object that isn't a double array gives null above, while a double array of the wrong
    // length throws. The exception is thrown as a pointer, so a handler must catch it as one.
    if (pair->size() != 2) throw new GenericException("Value must be a two-element vector");
    return qv::newValue(Real_point{pair->front(), pair->back()});
}

xzjObject* XFormJavaConversion::toJava(const void* value) {
    static java::Class rows("[D");
    if (!value) return nullptr;
    const auto rowAt = [matrix = static_cast<const double*>(value)](int i) {
        double row[transformSide];
        // Java holds an array of rows, but the matrix is stored by columns. The element in row 1
        // and column 2, counted from zero, is at 1 + 4 * 2 = 9.
        for (int j = 0; j < transformSide; ++j) row[j] = matrix[i + transformSide * j];
        return java::Ref(xzjCreateDoubleArray(transformSide, row));
    };
    return java::makeObjectArray(rows, transformSide, rowAt).release();
}
void* XFormJavaConversion::toInternal(xzjObject* object) {
    const auto rows = java::objectsIn(object);
    // Another number of rows refuses the whole object.
    if (!rows || rows->size() != transformSide) return nullptr;
    // The zeros matter: the loop skips a row that is null or not four long, and its places in the
    // matrix then stay zero.
    std::array<double, transformSide * transformSide> matrix{};
    for (int i = 0; i < transformSide; ++i) {
        const auto row = java::doublesIn((*rows)[i].get());
        if (!row || row->size() != transformSide) continue;
        for (int j = 0; j < transformSide; ++j) matrix[i + transformSide * j] = (*row)[j];
    }
    // The array is sixteen doubles without a header, so toJava can read the stored value through a
    // plain double pointer.
    return qv::newValue(matrix);
}
