// Built-in functions that make, measure and rearrange arrays.
#include <algorithm>
#include <vector>

#include "platform/core/arrays/element_types.h"
#include "platform/core/script/builtins.h"
#include "platform/core/script/indexing.h"

namespace script {
namespace {

// Dimensions given as (3), (3, 4, ...) or ([3 4 ...]).
std::vector<int> dimensionsFrom(int nrhs, dqArray_tag** prhs) {
    // The numbers of all arguments are joined into one list, so (3, 4) and ([3 4]) take the same
    // path from here.
    std::vector<double> given;
    for (int i = 0; i < nrhs; ++i) {
        Value numbers = convertTo(prhs[i], dqDOUBLE);
        given.insert(given.end(), dqReals(numbers.get()), dqReals(numbers.get()) + dqCount(numbers.get()));
    }
    // No numbers at all mean a single element, and a single number means a square: zeros(3) is 3
    // by 3.
    if (given.empty()) given = {1, 1};
    if (given.size() == 1) given.push_back(given[0]);
    std::vector<int> dimensions;
    for (double extent : given) {
        // The negated test refuses NaN as well, before it reaches the cast to int.
        if (!(extent <= std::numeric_limits<int>::max())) dqErrMsg(StandardError::integerOutOfRange);
        // Fractions are cut off and a negative extent counts as 0: 2.7 gives 2, and -2 gives 0.
        dimensions.push_back(std::max(0, int(extent)));
    }
    while (dimensions.size() > 2 && dimensions.back() == 1) dimensions.pop_back();
    // At least two extents remain, so callers may read the first two unchecked. Trailing ones
    // beyond them are gone: (3, 4, 1) gives 3 by 4.
    return dimensions;
}

// A second argument asks for one extent, several outputs get one extent each, and otherwise the
// extents come as one row.
void sizeFunction(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    needArguments(nrhs, 1, 2);
    int dimensions = dqDimCount(prhs[0]);
    const int* extents = dqDims(prhs[0]);
    if (nrhs == 2) {
        double wanted = dqFirstValue(prhs[1]);
        if (!(wanted >= 1)) dqErrorMsgIdAndTxt("ZEVRA:size:BadDimension", "A dimension is a number from 1.");
        // Dimensions beyond the stored ones have extent 1. The comparison is made on the double,
        // so a huge number never reaches the cast.
        plhs[0] = dqMakeDouble(wanted <= dimensions ? extents[int(wanted) - 1] : 1);
    } else if (nlhs > 1) {
        for (int i = 0; i < nlhs; ++i) {
            double extent = i < dimensions ? extents[i] : 1;
            // The last output also takes the dimensions that have no output of their own. With 2
            // by 3 by 4 and two outputs, the first is 2 and the second 3 * 4 = 12.
            for (int rest = nlhs; i == nlhs - 1 && rest < dimensions; ++rest) extent *= extents[rest];
            plhs[i] = dqMakeDouble(extent);
        }
    } else {
        plhs[0] = dqCreateDoubleMatrix(1, dimensions, 0);
        std::copy(extents, extents + dimensions, dqEditReals(plhs[0]));
    }
}

void countFunction(int, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    needArguments(nrhs, 1, 1);
    plhs[0] = dqMakeDouble(dqCount(prhs[0]));
}

// The value is a template argument because a gateway is a plain function and has nowhere to keep
// it.
template <int value>
void filledFunction(int, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    std::vector<int> dimensions = dimensionsFrom(nrhs, prhs);
    plhs[0] = dqMakeNumeric(int(dimensions.size()), dimensions.data(), dqDOUBLE, 0);
    // For 0 nothing is written: this relies on dqMakeNumeric giving zeros.
    if (value != 0) std::fill_n(dqEditReals(plhs[0]), dqCount(plhs[0]), value);
}

void reshapeFunction(int, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    needArguments(nrhs, 2, 100);
    std::vector<int> dimensions = dimensionsFrom(nrhs - 1, prhs + 1);
    int64_t count = 1;
    // The product is cut to the int range after each factor, so the next multiplication still fits
    // 64 bits. An extent of 0 further on still brings it to 0.
    for (int extent : dimensions) count = std::min<int64_t>(count * extent, std::numeric_limits<int>::max());
    if (count != dqCount(prhs[0]))
        dqErrorMsgIdAndTxt("ZEVRA:SizesDisagree", "The new shape has to hold as many elements as before: %d.",
                           dqCount(prhs[0]));
    // Two dimensions need only a new header on a shared copy. This comes before the test for
    // numbers, so cells and structs can be reshaped here too.
    if (dimensions.size() == 2) {
        plhs[0] = dqCreateSharedCopy(prhs[0]);
        dqReshapeHeader(plhs[0], dimensions[0], dimensions[1]);
        return;
    }
    if (!isNumeric(prhs[0]))
        dqErrorMsgIdAndTxt("ZEVRA:array:TwoDimensions", "Only numbers and text can have more than two dimensions.");
    Value shaped(dqMakeNumeric(int(dimensions.size()), dimensions.data(), dqClassOf(prhs[0]), dqHasImaginary(prhs[0])));
    Value flat = Value::copyOf(prhs[0]);
    // An empty Value as a subscript selects everything, so this is shaped(:) = flat. The new array
    // stays in a Value until give(), so an error on the way does not leak it.
    const Value all[] = {Value()};
    setElements(shaped, all, flat.get());
    plhs[0] = shaped.give();
}

// Reads the array with the row subscripts reversed, like a(end:-1:1, :). For three rows the order
// is 3 2 1.
void flipudFunction(int, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    needArguments(nrhs, 1, 1);
    int rows = dqRows(prhs[0]);
    Value order(dqCreateDoubleMatrix(1, rows, 0));
    for (int i = 0; i < rows; ++i) dqEditReals(order.get())[i] = rows - i;
    // One subscript for each dimension keeps the shape beyond the rows; those left empty select
    // everything.
    std::vector<Value> subscripts(dqDimCount(prhs[0]));
    subscripts[0] = std::move(order);
    plhs[0] = elements(prhs[0], subscripts).give();
}

void transposeFunction(int, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    needArguments(nrhs, 1, 1);
    if (dqDimCount(prhs[0]) > 2)
        dqErrorMsgIdAndTxt("ZEVRA:array:TwoDimensions", "Only arrays of two dimensions can be transposed.");
    plhs[0] = dqTranspose(prhs[0]);
}

void sameFunction(int, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    needArguments(nrhs, 2, 2);
    plhs[0] = dqCreateLogicalScalar(dqAreMatricesEqualNanOptional(prhs[0], prhs[1], 0));
}

// Each value is stored as it is: struct('a', {1, 2}) is one element whose field holds a cell.
// struct([]) has no elements.
void structFunction(int, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    // A lone [] is handled before the test for pairs, which would refuse a single argument. With
    // no arguments the loop below does not run, and the result is one struct without fields.
    if (nrhs == 1 && dqHoldsNothing(prhs[0])) {
        plhs[0] = dqMakeStruct(0, 0, 0, nullptr);
        return;
    }
    if (nrhs % 2) dqErrorMsgIdAndTxt("ZEVRA:struct:Pairs", "Fields and values come in pairs.");
    plhs[0] = dqMakeStruct(1, 1, 0, nullptr);
    // The value goes in as a shared copy, because the field takes ownership and the argument still
    // belongs to the caller.
    for (int i = 0; i < nrhs; i += 2)
        dqPutInField(plhs[0], 0, textOf(prhs[i]).c_str(), dqCreateSharedCopy(prhs[i + 1]));
}

void cellFunction(int, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    std::vector<int> dimensions = dimensionsFrom(nrhs, prhs);
    // Trailing ones are already dropped, so cell(2, 3, 1) passes.
    if (dimensions.size() > 2) dqErrorMsgIdAndTxt("ZEVRA:array:TwoDimensions", "A cell has two dimensions.");
    plhs[0] = dqCreateCellMatrix(dimensions[0], dimensions[1]);
    // The cell takes ownership of what is put in, so each element needs an empty array of its own.
    for (int i = 0; i < dqCount(plhs[0]); ++i) dqPutInCell(plhs[0], i, dqCreateDoubleMatrix(0, 0, 0));
}

void fieldsFunction(int, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    needArguments(nrhs, 1, 1);
    if (!dqIs(prhs[0], dqSTRUCT))
        dqErrorMsgIdAndTxt("ZEVRA:NotAStruct", "A value of class %s has no fields.", dqClassNameOf(prhs[0]));
    // The names form one column in field order; a struct without fields gives 0 rows.
    plhs[0] = dqCreateCellMatrix(dqFieldCount(prhs[0]), 1);
    for (int k = 0; k < dqFieldCount(prhs[0]); ++k) dqPutInCell(plhs[0], k, dqMakeText(dqFieldNameAt(prhs[0], k)));
}

void classFunction(int, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    needArguments(nrhs, 1, 1);
    plhs[0] = dqMakeText(dqClassNameOf(prhs[0]));
}

// The target class is a template argument, so each conversion in the table below is a separate
// gateway made from this one body.
template <dqClassID cls>
void convertFunction(int, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    needArguments(nrhs, 1, 1);
    plhs[0] = convertTo(prhs[0], cls).give();
}

// A cell becomes a character array with one row for each text, and an element that is not text
// raises an error. Other values are converted as they are.
void charFunction(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    needArguments(nrhs, 1, 1);
    if (!dqIs(prhs[0], dqCELL)) return convertFunction<dqCHAR>(nlhs, plhs, nrhs, prhs);
    std::vector<std::string> rows;
    for (int i = 0; i < dqCount(prhs[0]); ++i) rows.push_back(textOf(dqCellAt(prhs[0], i)));
    // The pointers are collected only after `rows` has stopped growing. A growing vector moves its
    // strings, and pointers to short ones would dangle.
    std::vector<const char*> texts;
    for (const std::string& row : rows) texts.push_back(row.c_str());
    plhs[0] = dqMakeTextRows(int(texts.size()), texts.data());
}

void complexFunction(int, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    needArguments(nrhs, 2, 2);
    Value real = convertTo(prhs[0], dqDOUBLE), imaginary = convertTo(prhs[1], dqDOUBLE);
    // Each part must have the larger count or be a scalar. An empty part beside a scalar is
    // refused, since the count is then 1.
    int count = std::max(dqCount(real.get()), dqCount(imaginary.get()));
    for (const Value* part : {&real, &imaginary})
        if (dqCount(part->get()) != count && dqCount(part->get()) != 1)
            dqErrorMsgIdAndTxt("ZEVRA:SizesDisagree", "The sizes of the two sides disagree.");
    // If both parts have the full count, the real one gives the dimensions.
    const dqArray_tag* shape = dqCount(real.get()) == count ? real.get() : imaginary.get();
    // The imaginary part is requested whatever the values are, so complex(1, 0) gets one too.
    plhs[0] = dqMakeNumeric(dqDimCount(shape), dqDims(shape), dqDOUBLE, 1);
    double *reals = dqEditReals(plhs[0]), *imags = dqEditImags(plhs[0]);
    for (int i = 0; i < count; ++i) {
        // A scalar part repeats its only element: complex([1 2], 5) gives 1 + 5i and 2 + 5i.
        reals[i] = dqReals(real.get())[dqCount(real.get()) == 1 ? 0 : i];
        imags[i] = dqReals(imaginary.get())[dqCount(imaginary.get()) == 1 ? 0 : i];
    }
}

// Script names and their gateways. The argument checks are in the gateways, since a row holds no
// counts.
constexpr Builtin rows[] = {
    {"size", sizeFunction},
    {"count", countFunction},
    {"zeros", filledFunction<0>},
    {"ones", filledFunction<1>},
    {"reshape", reshapeFunction},
    {"flipud", flipudFunction},
    {"transpose", transposeFunction},
    {"same", sameFunction},
    {"struct", structFunction},
    {"cell", cellFunction},
    {"fields", fieldsFunction},
    {"class", classFunction},
    {"char", charFunction},
    {"complex", complexFunction},
    {"logical", convertFunction<dqLOGICAL>},
    {"double", convertFunction<dqDOUBLE>},
    {"single", convertFunction<dqSINGLE>},
    {"int8", convertFunction<dqINT8>},
    {"uint8", convertFunction<dqUINT8>},
    {"int16", convertFunction<dqINT16>},
    {"uint16", convertFunction<dqUINT16>},
    {"int32", convertFunction<dqINT32>},
    {"uint32", convertFunction<dqUINT32>},
    {"int64", convertFunction<dqINT64>},
    {"uint64", convertFunction<dqUINT64>},
};
// The initializer does the registration while static objects are set up. The order among source
// files is not fixed then, so inRegisterFunction must not rely on another file's statics being
// ready.
[[maybe_unused]] const bool registered = registerBuiltins(rows);

}  // namespace
}  // namespace script
