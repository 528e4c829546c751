// Literals as arrays. Numbers go straight into their array: the script parser's tree would take fifty times the memory.
#include <cstring>
#include <span>

#include "platform/core/arrays/store.h"
#include "platform/core/data_files/literal_scanner.h"
#include "platform/core/exceptions.h"
#include "platform/core/script/function_handles.h"
#include "platform/core/script/indexing.h"
#include "platform/core/stack_guard.h"

namespace data_files {
namespace {

using script::Value;
using Values = std::vector<Value>;
using Arguments = std::span<Value>;

// Depth counts nested calls of value(). A leaf can need a fourth, as reshape(complex(int32([ does,
// and the 3 that are added leave room for it.
constexpr int deepestForm = 3 * deepestValue + 3;  // a value can nest three forms: reshape([struct(

void require(bool condition) {
    if (!condition) dqErrorMsgIdAndTxt("ZEVRA:BadLiteral", "The arguments of a literal do not fit");
}

bool isFull(const Value& value, dqClassID cls) { return dqIs(value.get(), cls) && !dqHasSparseStore(value.get()); }

std::string textIn(const Value& value) {
    require(dqIs(value.get(), dqCHAR));
    return {static_cast<const char*>(dqElements(value.get())), size_t(dqCount(value.get()))};
}

// A size must survive the conversion to int unchanged: 2.5 and 3e9 differ from their saturated
// values, and a NaN already fails the test for 0.
int sizeIn(const Value& value) {
    const double size = dqFirstValue(value.get());
    require(dqCount(value.get()) == 1 && size >= 0 && size == qv::saturate<int>(size));
    return int(size);
}

// The span points into the elements of `value`, so it is good for as long as that array lives.
std::span<const int> indicesIn(const Value& value) {
    require(isFull(value, dqINT32));
    return {static_cast<const int*>(dqElements(value.get())), size_t(dqCount(value.get()))};
}

// struct([]) gives a 0 by 0 array without fields, while struct() gives one element without fields.
// Otherwise the arguments are pairs of name and value, and each value is handed over to the
// struct.
Value makeStruct(Arguments pairs) {
    if (pairs.size() == 1 && dqHoldsNothing(pairs[0].get())) return Value(dqMakeStruct(0, 0, 0, nullptr));
    require(pairs.size() % 2 == 0);
    Value made(dqMakeStruct(1, 1, 0, nullptr));
    for (size_t k = 0; k < pairs.size(); k += 2)
        dqPutInField(made.get(), 0, textIn(pairs[k]).c_str(), pairs[k + 1].give());
    return made;
}

// An empty struct array has no element that could show its fields, so this form lists their names.
// A name that dqNewField() refuses makes the literal invalid.
Value makeFields(Arguments names) {
    Value made(dqMakeStruct(0, 0, 0, nullptr));
    for (const Value& name : names) require(dqNewField(made.get(), textIn(name).c_str()) >= 0);
    return made;
}

// The sizes come as one vector or one by one: reshape(x, [2 3]) and reshape(x, 2, 3) mean the
// same. Their product must equal the number of elements, because just the dimensions of the first
// argument change; its elements stay where they are.
Value makeReshaped(Arguments arguments) {
    require(arguments.size() >= 2 && !dqHasSparseStore(arguments[0].get()));
    std::vector<int> sizes;
    if (arguments.size() == 2) {
        require(isFull(arguments[1], dqDOUBLE));
        for (double size : std::span(dqReals(arguments[1].get()), size_t(dqCount(arguments[1].get()))))
            sizes.push_back(sizeIn(Value(dqMakeDouble(size))));
    } else {
        for (const Value& size : arguments.subspan(1)) sizes.push_back(sizeIn(size));
    }
    const int rank = int(sizes.size());
    require(rank >= 2 && core::checkedCount(rank, sizes.data()) == dqCount(arguments[0].get()));
    core::setDims(arguments[0].get(), rank, sizes.data());
    return std::move(arguments[0]);
}

// The parts must agree in class and number of elements, since both are copied with the same byte
// count. The shape is taken from the real part.
Value makeComplex(Arguments parts) {
    require(parts.size() == 2);
    const dqArray_tag *real = parts[0].get(), *imaginary = parts[1].get();
    const dqClassID cls = dqClassOf(real);
    require(dqHoldsNumbers(real) && isFull(parts[0], cls) && isFull(parts[1], cls));
    require(dqCount(real) == dqCount(imaginary));
    Value made(dqMakeNumeric(dqDimCount(real), dqDims(real), cls, 1));
    // With no elements the copy is skipped, as memcpy must not get a null pointer even for zero
    // bytes.
    if (const size_t bytes = size_t(dqCount(real)) * core::elementSize(cls)) {
        std::memcpy(made.get()->store->real, dqElements(real), bytes);
        std::memcpy(made.get()->store->imag, dqElements(imaginary), bytes);
    }
    return made;
}

// The arguments are the height, the column starts, the rows and the values. With starts [0 2 3]
// and rows [0 4 1], column 0 has entries in rows 0 and 4, and column 1 has one in row 1. All of
// this is checked before the array is made, because the copies at the end rely on it.
Value makeSparse(Arguments parts) {
    require(parts.size() == 4 && isFull(parts[3], dqDOUBLE));
    const dqArray_tag* values = parts[3].get();
    const int height = sizeIn(parts[0]), count = dqCount(values);
    const std::span<const int> starts = indicesIn(parts[1]), rows = indicesIn(parts[2]);
    require(!starts.empty() && starts.front() == 0 && starts.back() == count && std::ranges::is_sorted(starts));
    require(std::ssize(rows) == count);
    // Rows must rise within a column, and `above` restarts at -1 for each. With height 5, rows 0 4
    // pass; 4 4 and 0 5 do not. The checks above keep k inside `rows`.
    for (size_t column = 0; column + 1 < starts.size(); ++column)
        for (int k = starts[column], above = -1; k < starts[column + 1]; above = rows[size_t(k++)])
            require(rows[size_t(k)] > above && rows[size_t(k)] < height);

    Value made(dqMakeSparse(height, int(starts.size()) - 1, count, dqHasImaginary(values)));
    const dqSparseParts store = dqEditSparse(made.get());
    std::ranges::copy(starts, store.columnStarts);
    std::ranges::copy(rows, store.rows);
    std::copy_n(dqReals(values), count, store.reals);
    if (dqHasImaginary(values)) std::copy_n(dqImags(values), count, store.imags);
    return made;
}

// The second argument holds the captured values, one field for each, so it must be a single
// struct.
Value makeFunction(Arguments parts) {
    require(parts.size() == 2 && dqIs(parts[1].get(), dqSTRUCT) && dqCount(parts[1].get()) == 1);
    return Value(inRebuildFunctionHandle(textIn(parts[0]), parts[1].get()));
}

struct Form {
    std::string_view name;
    Value (*make)(Arguments);
};
constexpr Form forms[] = {{"struct", makeStruct},   {"fields", makeFields}, {"reshape", makeReshaped},
                          {"complex", makeComplex}, {"sparse", makeSparse}, {"function", makeFunction}};

Value joinedArrays(Values& row) {
    // Joining makes a sparse array full, which would take memory out of all proportion to the text.
    require(std::ranges::none_of(row, dqHasSparseStore, &Value::get));
    return script::joinRow(row);
}

Value joinedCells(Values& row) {
    Value cells(dqCreateCellMatrix(1, int(row.size())));
    for (size_t i = 0; i < row.size(); ++i) dqPutInCell(cells.get(), int(i), row[i].give());
    return cells;
}

// A recursive descent parser: value() tries numbers first and leaves the rest to other(), whose
// brackets and arguments call value() again. An error leaves by exception and ends the whole read,
// so depth_ is not restored then.
class Reader : Scanner {
public:
    using Scanner::Scanner;

    // A name must be there, but it is dropped: the result holds the values in file order, and a
    // name that occurs twice gives two values.
    Values assignments() {
        Values values;
        try {
            // Keeps error mode 1 from applying during the read and, when an error passes through,
            // frees the arrays that are still on the list.
            const dqContext quiet(-1);
            for (skipLines(); !atEnd(); skipLines()) {
                if (word().empty()) fail("A name is expected");
                expect('=');
                values.push_back(value(dqDOUBLE));
                skipBlanks();
                if (!take(';') && !take('\n') && !atEnd()) fail("';' is expected");
            }
        } catch (const Tavrin::QException& error) {
            // Errors raised while an array is built know nothing of the file; here they become a
            // LiteralError that names the line reached.
            fail(error.what());
        }
        return values;
    }

private:
    // Bare numbers are read in the class `cls`.
    Value value(dqClassID cls) {
        if (++depth_ > deepestForm || stackIsLow()) fail("Values are nested too deeply");
        skipLines();
        // Text such as [1 2 'a'] fails this attempt at the quote and is then read again from its
        // start by other().
        Value read = core::withElementType(cls, [&]<class T>(T) { return onlyNumbers<T>(cls); });
        if (!read) read = other(cls);
        --depth_;
        return read;
    }

    Value other(dqClassID cls) {
        if (*at == '\'') return text();
        if (take('[')) return rows(']', cls, joinedArrays);
        if (take('{')) return rows('}', dqDOUBLE, joinedCells);
        const std::string_view name = word();
        if (name == "true" || name == "false") return Value(dqCreateLogicalScalar(name == "true"));
        if (const auto* form = std::ranges::find(forms, name, &Form::name); form != std::end(forms)) {
            // The class passes through reshape, so the bare numbers in int32(reshape([1 2], 2, 1))
            // are read as int32. The other forms start again with double.
            Values given = arguments(form->make == makeReshaped ? cls : dqDOUBLE);
            return form->make(given);
        }
        const auto* type = std::ranges::find(classNames, name, &ClassName::name);
        if (type == std::end(classNames)) fail("A literal is expected");
        Values given = arguments(type->id);
        // The class was applied while the digits were read and nothing is converted afterwards, so
        // int32('a') is refused.
        require(given.size() == 1 && dqIs(given[0].get(), type->id));
        return std::move(given[0]);
    }

    Values arguments(dqClassID classOfFirst) {
        Values given;
        expect('(');
        if (takeOnAnyLine(')')) return given;
        do given.push_back(value(given.empty() ? classOfFirst : dqDOUBLE));
        while (takeOnAnyLine(','));
        expect(')');
        return given;
    }

    Value text() {
        const std::string characters = quoted();
        // An empty text is 0 by 0 and not 1 by 0; 'abc' is 1 by 3.
        const int sizes[] = {!characters.empty(), int(characters.size())};
        Value made(dqMakeNumeric(2, sizes, dqCHAR, 0));
        std::ranges::copy(characters, static_cast<char*>(dqEditElements(made.get())));
        return made;
    }

    // Calls element() for each element up to the closing bracket and endRow() after each row that has some. Stops, and
    // returns false, when element() does.
    template <class Element, class EndRow>
    bool forEachElement(char close, Element element, EndRow endRow) {
        bool isRowOpen = false;
        for (;;) {
            skipBlanks();
            const bool isLast = take(close);
            // A line break ends a row just as a semicolon does, even after a comma.
            if (isLast || take(';') || take('\n')) {
                // Only a row with an element counts, so blank lines and a semicolon before the
                // closing bracket add no row.
                if (std::exchange(isRowOpen, false)) endRow();
                if (isLast) return true;
            } else if (!isRowOpen || !take(',')) {
                if (!element()) return false;
                isRowOpen = true;
                // Elements need something between them, so 1'a' is an error and not two elements.
                // The test for zero comes first because strchr also finds the zero byte that ends
                // its own text.
                if (*at != ' ' && *at != close && !(*at && std::strchr(",;\t\r\n#", *at))) fail("',' is expected");
            }
        }
    }

    Value rows(char close, dqClassID cls, Value (*join)(Values&)) {
        Values all, row;
        const auto element = [&] { return row.push_back(value(cls)), true; };
        // Joining may take the values out of `row`, so it is cleared before the next row.
        forEachElement(close, element, [&] { all.push_back(join(row)), row.clear(); });
        return all.empty() ? Value(dqCreateCellMatrix(0, 0)) : script::joinRows(all);  // [] counts as numbers
    }

    // Reads a number, or brackets that hold only numbers. Otherwise it returns an empty Value and consumes nothing.
    template <class T>
    Value onlyNumbers(dqClassID cls) {
        const char* start = at;
        // Numbers are collected row by row, as they stand in the text. For bool the vector holds
        // bytes, which avoids the packed bits of std::vector<bool>.
        std::vector<std::conditional_t<std::is_same_v<T, bool>, uint8_t, T>> read;
        const auto element = [&] {
            const std::optional<T> next = number<T>();
            if (next) read.push_back(*next);
            return next.has_value();
        };
        size_t height = 0, width = 0;
        const auto endRow = [&] {
            // The first row sets the width. In [1 2 3; 4 5] the second row ends with 5 numbers
            // instead of 2 * 3, which is an error.
            if (++height == 1) width = read.size();
            if (read.size() != height * width) fail("Rows differ in length");
        };
        const bool hasBrackets = take('[');
        if (hasBrackets ? !forEachElement(']', element, endRow) : !element()) {
            at = start;
            return {};
        }
        // A bare number has no closing bracket to end its row, so it is counted here and becomes 1
        // by 1.
        if (!hasBrackets) endRow();
        const int sizes[] = {qv::saturate<int>(double(height)), qv::saturate<int>(double(width))};
        Value made(dqMakeNumeric(2, sizes, cls, 0));
        T* out = static_cast<T*>(dqEditElements(made.get()));
        // Arrays are stored by column: [1 2; 3 4] was collected as 1 2 3 4 and is stored as 1 3 2
        // 4.
        for (int column = 0; column < sizes[1]; ++column)
            for (int row = 0; row < sizes[0]; ++row) *out++ = read[size_t(row) * width + size_t(column)];
        return made;
    }

    int depth_ = 0;
};

}  // namespace

// The reader keeps pointers into `text`, which therefore has to outlive this call but not the
// values.
Values readAssignments(const std::string& text) { return Reader(text).assignments(); }

}  // namespace data_files
