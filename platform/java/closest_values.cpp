// Host arrays as the Java objects that are closest to them, and back.
#include <algorithm>
#include <cstring>

#include "platform/core/arrays/element_types.h"
#include "platform/core/utilities.h"
#include "platform/java/array_elements.h"
#include "platform/java/host_values.h"
#include "platform/java/jni_access.h"

using namespace java;

namespace {

Class strings("java/lang/String"), stringArrays("[Ljava/lang/String;");
Class doubleArrays("[D"), doubleMatrices("[[D");

// A copy of the elements of a primitive array.
struct Elements {
    // A null data pointer gives a count of 0, so the copying loops do nothing and the length is
    // not asked for.
    explicit Elements(xzjObject* array)
        : data(xzjGetPrimitiveArrayCritical(array)), count(data ? xzjGetArrayLength(array) : 0) {}
    // The destructor releases data, so a copied object would release the same block twice.
    Elements(const Elements&) = delete;
    ~Elements() { xzjReleasePrimitiveArrayCritical(nullptr, data); }
    template <class From, class To>
    void copyTo(To* to) const {
        // The block has no type of its own, so From must be the Java element type; jint for an
        // int[], for example, where 7 then becomes 7.0.
        std::copy_n(static_cast<const From*>(data), count, to);
    }
    // Must stay ahead of count: members are initialized in the order of declaration, and count's
    // initializer reads data.
    void* data;
    int count;
};

dqArray_tag* emptyArray() { return dqCreateDoubleMatrix(0, 0, 0); }

// Short rows are filled with zeros.
dqArray_tag* matrixOf(xzjObject* rows) {
    // Works in two passes, because the width of the matrix is known only after the longest row has
    // been found. The caller must have checked that the object is a double[][].
    const int rowCount = xzjGetArrayLength(rows);
    std::vector<Ref> held;
    int columns = 0;
    // The references are kept for the second pass. It then reads the very arrays that were
    // measured, even if Java puts another row in the meantime, so no index can exceed the columns.
    for (int row = 0; row < rowCount; ++row)
        columns = std::max(columns, xzjGetArrayLength(held.emplace_back(xzjGetObjectArrayElement(rows, row)).get()));
    dqArray_tag* matrix = dqCreateDoubleMatrix(rowCount, columns, 0);
    double* to = dqEditReals(matrix);
    for (int row = 0; row < rowCount; ++row) {
        const Elements elements(held[row].get());
        // Java's rows are spread over the host's column order. {{1, 2, 3}, {4}} gives 2 rows and 3
        // columns: the 3 goes to 2 * 2 + 0 = 4, the 4 to 0 * 2 + 1 = 1, and places 3 and 5 keep
        // their zeros.
        for (int i = 0; i < elements.count; ++i)
            to[size_t(i) * rowCount + row] = static_cast<double*>(elements.data)[i];
    }
    return matrix;
}

std::vector<std::string> textsOf(xzjObject* array) {
    // Anything but a String[], null included, gives an empty list. A null element becomes an empty
    // text and keeps its position.
    std::vector<std::string> texts(stringArrays.has(array) ? xzjGetArrayLength(array) : 0);
    for (size_t i = 0; i < texts.size(); ++i) texts[i] = textOf(Ref(xzjGetObjectArrayElement(array, int(i))).get());
    return texts;
}

dqArray_tag* cellOfTexts(xzjObject* array) {
    const std::vector<std::string> texts = textsOf(array);
    // The cell is a column: three strings give 3 by 1, and an empty array gives 0 by 1.
    dqArray_tag* cell = dqCreateCellMatrix(int(texts.size()), 1);
    for (size_t i = 0; i < texts.size(); ++i) dqPutInCell(cell, int(i), dqMakeText(texts[i].c_str()));
    return cell;
}

Ref stringOf(const dqArray_tag* characters) {
    // The host's text is a separate buffer, which is freed only after the Java string has been
    // made from it.
    char* text = dqArrayToString(characters);
    Ref string(xzjCreateString(text));
    dqFree(text);
    return string;
}

bool isCellOfTexts(const dqArray_tag* value) {
    // An empty cell passes this test and so becomes a String[] of length 0. A single element of
    // another class makes the whole cell fail.
    if (!dqIs(value, dqCELL)) return false;
    for (int i = 0; i < dqCount(value); ++i)
        if (!dqIs(dqCellAt(value, i), dqCHAR)) return false;
    return true;
}

xzjObject* stringArrayOf(const dqArray_tag* cell) {
    // The Ref gives up its count here, so the caller has to release the array.
    return makeObjectArray(strings, dqCount(cell), [cell](int i) { return stringOf(dqCellAt(cell, i)); }).release();
}

// BigDecimal and other numbers that may not fit a double stay Java values.
bool isBoxedNumber(xzjObject* object) {
    static Class boxes[] = {Class("java/lang/Double"), Class("java/lang/Integer"), Class("java/lang/Float"),
                            Class("java/lang/Long"),   Class("java/lang/Short"),   Class("java/lang/Byte")};
    // The search stops at the first match, so the classes after it are not even looked up for a
    // Double.
    return std::any_of(std::begin(boxes), std::end(boxes), [&](Class& box) { return box.has(object); });
}

}  // namespace

dqArray_tag* JString2dqArray(xzjObject* string) { return dqMakeText(textOf(string).c_str()); }

// The rank is ignored, as the object's own class decides: a String gives one text, a String[]
// gives one row for each element, and anything else gives no rows.
dqArray_tag* jString2qChar_ND(xzjObject* array, int) {
    if (strings.has(array)) return JString2dqArray(array);
    const std::vector<std::string> texts = textsOf(array);
    std::vector<const char*> rows;
    // These pointers lead into texts, which must therefore stay unchanged until the rows have been
    // made.
    for (const std::string& text : texts) rows.push_back(text.c_str());
    return dqMakeTextRows(int(rows.size()), rows.data());
}

// Dispatches on the letter of the element type, which is 0 for what is no primitive array. The
// result is a column, so an int[] of 3 gives 3 by 1.
dqArray_tag* jPrimitiveArray2dqArray(xzjObject* array) {
    static Constructor stringOfCharacters("java/lang/String", "([C)V");
    const char type = primitiveArrayType(array);
    if (!type) return emptyArray();
    // Characters become text, not numbers, and Java's own constructor joins them into a String
    // first.
    if (type == 'C') return JString2dqArray(stringOfCharacters({array}).get());
    const Elements elements(array);
    // Booleans keep their kind as logicals of one byte. The other types that reach this line are
    // widened to double, so exactly one of the copies below fits the letter.
    dqArray_tag* result = dqCreateNumericMatrix(elements.count, 1, type == 'Z' ? dqLOGICAL : dqDOUBLE, 0);
    if (type == 'Z') elements.copyTo<jboolean>(static_cast<uint8_t*>(dqEditElements(result)));
    if (type == 'B') elements.copyTo<jbyte>(dqEditReals(result));
    if (type == 'S') elements.copyTo<jshort>(dqEditReals(result));
    if (type == 'I') elements.copyTo<jint>(dqEditReals(result));
    // Beyond 2^53 a long may be rounded: 9007199254740993 becomes 9007199254740992.
    if (type == 'J') elements.copyTo<jlong>(dqEditReals(result));
    if (type == 'F') elements.copyTo<jfloat>(dqEditReals(result));
    if (type == 'D') elements.copyTo<jdouble>(dqEditReals(result));
    return result;
}

// The class must match the rank exactly, or the result is empty: a double[] with rank 2 is not
// taken for a matrix of one row.
dqArray_tag* jDouble2qDouble_ND(xzjObject* array, int rank) {
    if (rank == 1) return doubleArrays.has(array) ? jPrimitiveArray2dqArray(array) : emptyArray();
    return doubleMatrices.has(array) ? matrixOf(array) : emptyArray();
}

xzjObject* qNumericArray2jDouble_ND(const dqArray_tag* value, const char* type) {
    if (!value) return nullptr;
    // Owns the converted array that numbers points into, so it must live until the last row has
    // been copied.
    const script::Value full = script::convertTo(value, dqDOUBLE);
    const double* numbers = dqReals(full.get());
    // Any type but "[[D" gives one flat array in column order, whatever the shape of the value.
    if (std::strcmp(type, "[[D") != 0) return xzjCreateDoubleArray(dqCount(value), numbers);
    const int rows = dqRows(value), columns = dqGetN(value);
    std::vector<double> elements(columns);
    const auto rowAt = [&](int row) {
        // Gathers one row by stepping over whole columns. For 2 by 3 with the numbers 1 to 6 in
        // memory, row 0 reads places 0, 2 and 4, which gives {1, 3, 5}, and row 1 gives {2, 4, 6}.
        for (int column = 0; column < columns; ++column) elements[column] = numbers[size_t(column) * rows + row];
        return Ref(xzjCreateDoubleArray(columns, elements.data()));
    };
    return makeObjectArray(doubleArrays, rows, rowAt).release();
}

// The tests run from the special to the general, and the caller owns what comes back. Java
// objects, texts and single logicals must leave before the numeric part, which knows only doubles.
xzjObject* javaConvertZevraToClosestJavaObject(const dqArray_tag* value) {
    static StaticMethod boxBoolean("java/lang/Boolean", "valueOf", "(Z)Ljava/lang/Boolean;");
    static StaticMethod boxDouble("java/lang/Double", "valueOf", "(D)Ljava/lang/Double;");
    const int count = dqCount(value);
    if (dqIs(value, dqJAVA) && count == 1) return qJava2jObject(value);
    if (dqIs(value, dqCHAR)) return stringOf(value).release();
    if (isCellOfTexts(value)) return stringArrayOf(value);
    if (dqIs(value, dqLOGICAL) && count == 1) return boxBoolean({dqFirstValue(value) != 0}).object.release();
    if (dqClassOf(value) == dqNO_CLASS) return nullptr;
    // What has no plain Java form here, such as complex numbers or three dimensions, travels as a
    // reference to the host array.
    if (!dqHoldsNumbers(value) || dqHasImaginary(value) || dqDimCount(value) > 2) return jCreateXZArrayRef(value);
    // Only 0 by 0 becomes null. A 1 by 0 value goes on and becomes an empty double[], and 0 by 3 a
    // double[][] without rows.
    if (dqRows(value) == 0 && dqGetN(value) == 0) return nullptr;
    if (count == 1) return boxDouble({dqFirstValue(script::convertTo(value, dqDOUBLE).get())}).object.release();
    // Rows and columns look alike to Java, so a 1 by 3 value that comes back as a double[] is then
    // 3 by 1.
    return qNumericArray2jDouble_ND(value, dqRows(value) == 1 || dqGetN(value) == 1 ? "[D" : "[[D");
}

dqArray_tag* javaConvertJavaObjectToClosestZevraArray(xzjObject* object) {
    static Class booleans("java/lang/Boolean"), characters("java/lang/Character");
    static Method booleanValue("java/lang/Boolean", "booleanValue", "()Z");
    static Method doubleValue("java/lang/Number", "doubleValue", "()D");
    static Method toString("java/lang/Object", "toString", "()Ljava/lang/String;");
    // Takes over the caller's reference. The returns before the last one let it go, and the last
    // passes it on with the wrapper.
    Ref owned(object);
    if (strings.has(object)) return JString2dqArray(object);
    if (isBoxedNumber(object)) return dqMakeDouble(doubleValue(object).real);
    if (booleans.has(object)) return dqCreateLogicalScalar(booleanValue(object).toBool());
    if (characters.has(object)) return JString2dqArray(toString(object).object.get());
    if (stringArrays.has(object)) return cellOfTexts(object);
    if (doubleMatrices.has(object)) return matrixOf(object);
    if (primitiveArrayType(object)) return jPrimitiveArray2dqArray(object);
    // An array that went to Java as a reference is unwrapped here; without this step it would come
    // back as a Java object.
    if (dqArray_tag* array = jXZArrayRef2qArray(object)) return array;
    return jObject2qJava(owned.release());
}
