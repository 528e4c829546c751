// Arrays as literals that read back bit for bit.
#include <algorithm>
#include <bit>
#include <charconv>
#include <cmath>
#include <limits>

#include "platform/core/arrays/number_types.h"
#include "platform/core/data_files/literals.h"
#include "platform/core/script/function_handles.h"
#include "platform/core/stack_guard.h"

namespace data_files {
namespace {

// Enough for any single number: a double takes up to 24 characters, and NaN( with 16 hexadecimal
// digits and the bracket takes 21.
constexpr int longestNumber = 32;

char* append(char* out, std::string_view text) { return std::ranges::copy(text, out).out; }

template <class T>
char* appendNumber(char* out, T number) {
    if constexpr (std::is_floating_point_v<T>) {
        if (std::isinf(number)) return append(out, number < 0 ? "-Inf" : "Inf");
        if (std::isnan(number)) {
            const auto bits = std::bit_cast<BitsOf<T>>(number);
            // Just the standard quiet NaN is written by name. Others, such as one with its sign
            // bit set, need their bits to read back unchanged.
            if (bits == std::bit_cast<BitsOf<T>>(std::numeric_limits<T>::quiet_NaN())) return append(out, "NaN");
            return append(std::to_chars(append(out, "NaN("), out + longestNumber, bits, 16).ptr, ")");
        }
    }
    // Without a precision, to_chars gives the shortest text that reads back as the same number.
    // The plus turns bool, which to_chars does not accept, into int.
    return std::to_chars(out, out + longestNumber, +number).ptr;
}

bool canBeQuoted(std::string_view text) {
    // The bytes are compared as unsigned, so those from 0x80 on, as in UTF-8 text, do not count as
    // control characters.
    return std::ranges::none_of(text, [](unsigned char c) { return c < ' ' || c == 0x7f; });
}

// value() picks the form for an array and calls itself for cells and fields. shaped() adds the
// dimensions where a plain row would lose them, and path_ follows the fields down to the current
// value.
class Writer {
public:
    Writer(FILE* file, vltWritten& result) : file_(file), result_(result) {}
    void put(std::string_view text) { fwrite(text.data(), 1, text.size(), file_); }

    void value(const dqArray_tag* a) {
        if (++depth_ > deepestValue || stackIsLow()) throw LiteralError("A value is nested too deeply");
        // The class is looked up first but used after the test for a sparse store, since a sparse
        // array has a class from this table as well.
        const auto numeric = std::ranges::find(classNames, dqClassOf(a), &ClassName::id);
        if (dqClassOf(a) == dqNO_CLASS)
            put("[]");
        else if (dqHasSparseStore(a))
            sparse(a);
        else if (numeric != std::end(classNames))
            shaped(a, [&] { numbers(*numeric, dqElements(a), dqImagElements(a), dqHasImaginary(a), dqCount(a)); });
        else if (dqIs(a, dqCELL))
            shaped(a, [&] { list("{", dqCount(a), "}", [&](int i) { value(dqCellAt(a, i)); }); });
        else if (dqIs(a, dqSTRUCT))
            shaped(a, [&] { structs(a); });
        else if (inIsFunctionHandle(a))
            function(a);
        else
            omit();
        --depth_;
    }

private:
    template <class Item>
    void list(std::string_view open, int count, std::string_view close, Item item) {
        put(open);
        for (int i = 0; i < count; ++i) {
            if (i > 0) put(", ");
            item(i);
        }
        put(close);
    }

    // Elements are always written as a row, which reads as 0 by 0 when it is empty.
    template <class Row>
    void shaped(const dqArray_tag* a, Row row) {
        // 1 if there are elements, else 0: the height that a plain row has when it is read. A 1 by
        // 3 array is written as it is, a 3 by 1 array as reshape([1 2 3], 3, 1), and an empty 0 by
        // 5 array as reshape([], 0, 5).
        const int natural = dqCount(a) > 0;
        if (dqDimCount(a) == 2 && dqRows(a) == natural && dqGetN(a) == dqCount(a)) return row();
        put("reshape(");
        row();
        list(", ", dqDimCount(a), ")", [&](int k) { put(std::to_string(dqDims(a)[k])); });
    }

    template <class T>
    void row(const T* numbers, int count) {
        char *const buffer = buffer_, *out = buffer;
        if (count != 1) put("[");
        for (int i = 0; i < count; ++i) {
            if (i > 0) *out++ = ' ';
            out = appendNumber(out, numbers[i]);
            // Empties the buffer as soon as a blank and one more number of the greatest length
            // might not fit. The buffer can be shared by all calls because row() does not nest.
            if (std::end(buffer_) - out <= longestNumber) put({buffer, std::exchange(out, buffer)});
        }
        put({buffer, out});
        if (count != 1) put("]");
    }

    void reals(const ClassName& type, const void* elements, int count) {
        if (type.id == dqCHAR) return text({static_cast<const char*>(elements), size_t(count)});
        // Double needs no class name, because bare numbers are read as double.
        if (type.id != dqDOUBLE) put(std::string(type.name) + "(");
        core::withElementType(type.id, [&]<class T>(T) { row(static_cast<const T*>(elements), count); });
        if (type.id != dqDOUBLE) put(")");
    }

    void numbers(const ClassName& type, const void* real, const void* imaginary, bool isComplex, int count) {
        if (!isComplex) return reals(type, real, count);
        list("complex(", 2, ")", [&](int part) { reals(type, part == 0 ? real : imaginary, count); });
    }

    void text(std::string_view characters) {
        if (!canBeQuoted(characters)) {
            // Text with a control character is written as byte values: a, line break, b becomes
            // char([97 10 98]).
            put("char(");
            row(reinterpret_cast<const unsigned char*>(characters.data()), int(characters.size()));
            return put(")");
        }
        std::string quoted = "'";
        for (char c : characters) quoted.append(c == '\'' ? 2 : 1, c);
        put(quoted + "'");
    }

    void sparse(const dqArray_tag* a) {
        // dqEditSparse() gives access for changes, so it gets a copy and the caller's array stays
        // untouched.
        const script::Value copy = script::Value::copyOf(a);
        const dqSparseParts parts = dqEditSparse(copy.get());
        // The last column start is the number of entries, and so the length of both the rows and
        // the values.
        const int columns = dqGetN(a), used = parts.columnStarts[columns];
        put("sparse(" + std::to_string(dqRows(a)) + ", ");
        reals({"int32", dqINT32}, parts.columnStarts, columns + 1);
        put(", ");
        reals({"int32", dqINT32}, parts.rows, used);
        put(", ");
        numbers({"double", dqDOUBLE}, parts.reals, parts.imags, dqHasImaginary(a), used);
        put(")");
    }

    // An empty array keeps its field names through fields(). Several elements become a bracketed
    // row of struct(), which shaped() puts inside reshape() if they do not form a row.
    void structs(const dqArray_tag* a) {
        if (dqCount(a) == 0) return list("fields(", dqFieldCount(a), ")", [&](int k) { text(dqFieldNameAt(a, k)); });
        if (dqCount(a) == 1) return element(a, 0);
        list("[", dqCount(a), "]", [&](int i) { element(a, i); });
    }

    void element(const dqArray_tag* a, int i) {  // a line for each field, so that files can be read and compared
        constexpr size_t deepestIndent = 20;
        put("struct(");
        for (int k = 0; k < dqFieldCount(a); ++k) {
            const char* name = dqFieldNameAt(a, k);
            path_.emplace_back(name);
            // Two blanks for each field on the path, at most 40, so that deep values do not fill
            // the file with blanks. The reader skips lines and blanks before each argument.
            put((k > 0 ? ",\n" : "\n") + std::string(2 * std::min(path_.size(), deepestIndent), ' '));
            text(name);
            put(", ");
            value(dqFieldAt(a, i, name));
            path_.pop_back();
        }
        put(")");
    }

    void function(const dqArray_tag* a) {
        put("function(");
        text(inFunctionHandleText(a));
        put(", ");
        // The captured values go out as a single struct, the second argument that makeFunction()
        // asks for.
        element(script::Value(inCapturedValues(a)).get(), 0);
        put(")");
    }

    void omit() {
        // The path holds field names but no positions in cells or struct arrays. It is empty if
        // the whole variable has no literal.
        result_.omitted.push_back(path_);
        put("[]");
    }

    FILE* file_;
    vltWritten& result_;
    std::vector<std::string> path_;
    int depth_ = 0;
    char buffer_[1 << 16];
};

}  // namespace

// The text goes out piece by piece, so a LiteralError for deep nesting leaves `file` half written.
// vltWrite() therefore calls this through utReplaceFile().
void writeAssignment(FILE* file, const char* name, const dqArray_tag* value, vltWritten& result) {
    Writer writer(file, result);
    writer.put(std::string(name) + " = ");
    writer.value(value);
    writer.put(";\n");
}

}  // namespace data_files
