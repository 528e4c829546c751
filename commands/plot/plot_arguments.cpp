/*
 * Turns the raw arguments of a plot command into groups of data whose sizes match.
 * splitPlotArguments first separates the data from the property settings; readPlotGroups then
 * wraps each data argument, supplies a missing X and lets a GroupReader consume the list from
 * front to back. Each group is first oriented and then paired, and that order matters because
 * pairing recognises vectors by their single column. The groups hold views into the host's arrays,
 * so they must not outlive these. New numbers are stored only for a counted X, a transposed matrix
 * or an explicit copy.
 */
#include "commands/plot/plot_arguments.h"

#include <algorithm>
#include <iterator>
#include <numeric>
#include <utility>

#include "commands/plot/plot_style_cycle.h"
#include "object_model/gateways/gateways.h"
#include "object_model/object_creation.h"

namespace qv::commands {

namespace {

struct Argument {
    dqArray_tag* text = nullptr;     // null for numeric data
    dqArray_tag* numbers = nullptr;  // as given, in full doubles
    DataView matrix = {};
    const double* imaginary = nullptr;
    bool isFlat = true;  // two-dimensional or empty
};

Argument argumentOf(dqArray_tag* given) {
    if (dqIs(given, dqCHAR)) return {.text = given};
    dqArray_tag* numbers = dqMustBeFullDouble(given);
    // Empty data becomes a 0 by 0 view whatever its own shape. A 0 by 3 and a 5 by 0 array
    // therefore pair with each other and make no objects, and an empty array with more dimensions
    // passes checkIsFlat.
    if (dqHoldsNothing(numbers)) return {.numbers = numbers};
    return {.numbers = numbers,
            .matrix = {dqReals(numbers), dqRows(numbers), dqGetN(numbers)},
            .imaginary = dqImags(numbers),
            .isFlat = dqDimCount(numbers) == 2};
}

void checkIsFlat(const Argument& argument, const char* errorId) {
    if (!argument.isFlat) dqErrorMsgIdAndTxt(errorId, "Data may not have more than 2 dimensions");
}
constexpr const char* notFlatId = "ZEVRA:plot:DataDimensionError";
constexpr const char* seriesNotFlatId = "ZEVRA:plot:DataDimesionError";  // misspelled, but scripts may test for it

DataView countingTo(int n) {
    if (n == 0) return {};
    double* numbers = dqEditReals(dqCreateDoubleMatrix(n, 1, 0));
    std::iota(numbers, numbers + n, 1);
    return {numbers, n, 1};
}

// A single Y is plotted against 1, 2, 3 and so on. If it is complex, its imaginary part is plotted against its real
// part.
void addMissingX(std::vector<Argument>& arguments) {
    // Y may be followed by one line spec and nothing else, since a further argument would leave
    // the meaning of Y open.
    if (arguments.size() > 2) dqErrMsg(StandardError::notEnoughInputs);
    // The sizes are used below, before GroupReader makes its own check. A single Y with too many
    // dimensions thus gets this error id for series as well.
    checkIsFlat(arguments[0], notFlatId);
    const DataView given = arguments[0].matrix;
    // Clearing the pointer keeps read from warning that the imaginary part is ignored, as here it
    // becomes Y.
    const double* imaginary = std::exchange(arguments[0].imaginary, nullptr);
    if (imaginary)
        arguments.insert(arguments.begin() + 1, {.matrix = {imaginary, given.rows, given.columns}});
    else
        arguments.insert(arguments.begin(), {.matrix = countingTo(given.rows == 1 ? given.columns : given.rows)});
}

// Only for vectors: the values of a 1 by n and an n by 1 matrix lie in the same order, so swapping
// the sizes is enough. A real matrix needs transposed.
void turn(DataView& vector) { std::swap(vector.rows, vector.columns); }
bool isColumn(const DataView& view) { return view.columns == 1; }

// dqTranspose needs an array, but a view is just a pointer with sizes. The values are lent to a
// temporary array, which is released once the result exists.
DataView transposed(const DataView& view) {
    dqArray_tag* loan = dqCreateDoubleMatrix(0, 0, 0);
    dqBorrowColumn(loan, view.values, view.rows, view.columns);
    const dqArray_tag* result = dqTranspose(loan);
    dqReleaseArray(loan);
    return {dqReals(result), view.columns, view.rows};
}

// Vectors become columns. A single vector among scalars becomes a row, so that each element makes its own object.
void orientPlotGroup(std::vector<DataView>& data) {
    for (DataView& each : data)
        if (each.rows == 1) turn(each);
    if (!std::ranges::all_of(data, isColumn)) return;
    const auto isVector = [](const DataView& view) { return view.rows > 1; };
    // For X = 5 and Y = [1 2 3], Y becomes 1 by 3 again. That gives three objects of one point
    // each, which share the single X.
    if (std::ranges::count_if(data, isVector) == 1) turn(*std::ranges::find_if(data, isVector));
}

// A matrix is transposed to fit a vector, but never to fit another matrix. Returns the number of objects.
int pairPlotGroup(std::vector<DataView>& data) {
    const auto vector = std::ranges::find_if(data, isColumn);
    if (vector != data.end() && !std::ranges::all_of(data, isColumn)) {
        // A 3 by 1 X with a 2 by 3 Y turns Y into 3 by 2 and yields two objects. A square matrix
        // already has the right number of rows and stays as it is, so its columns are plotted.
        const int length = vector->rows;
        for (DataView& each : data)
            if (each.columns == length && each.rows != length) each = transposed(each);
    }
    const int objects = std::ranges::max(data, {}, &DataView::columns).columns;
    // Each axis needs the same number of rows, and either one column per object or a single column
    // that the objects share.
    const auto fits = [&](const DataView& each) {
        return each.rows == data[0].rows && (each.columns == objects || each.columns == 1);
    };
    if (!std::ranges::all_of(data, fits)) dqErrMsg(StandardError::groupDoesNotPair);
    return objects;
}

// Walks through the arguments with next_, which never passes the end of rest_. A caller must ask
// isAtEnd before each read.
class GroupReader {
public:
    GroupReader(std::vector<Argument> arguments, const GroupForm& form) : rest_(std::move(arguments)), form_(form) {}

    bool isAtEnd() const { return next_ == rest_.size(); }
    PlotGroup read() {
        const bool makesSeries = form_.makes == Makes::series;
        // One argument left over after a complete group gets its own message for series. For other
        // forms, takeData reports it as missing input.
        if (makesSeries && next_ > 0 && next_ + 1 == rest_.size())
            dqErrorMsgIdAndTxt("ZEVRA:plot:DataPairsMismatch", "Data must be a single matrix Y or a list of pairs X,Y");
        PlotGroup group;
        isComplex_ = false;
        takeData(group, 2, makesSeries ? seriesNotFlatId : notFlatId);
        if (form_.dimensions > 2) takeData(group, 1, notFlatId);
        if (isComplex_) warnOfImaginaryPart(form_.dimensions);
        orientPlotGroup(group.data);
        group.objectCount = pairPlotGroup(group.data);
        if (arePatches(form_.makes))
            takeColors(group);
        else if (!isAtEnd() && rest_[next_].text)
            group.lineSpec = rest_[next_++].text;
        return group;
    }

private:
    // Three numbers in a row are always one colour, even for three polygons.
    void takeColors(PlotGroup& group) {
        if (isAtEnd()) dqErrMsg(StandardError::notEnoughInputs);
        const Argument& given = rest_[next_++];
        if (given.text)
            group.lineSpec = given.text;
        else if (given.isFlat && given.matrix.rows == 1 && given.matrix.columns == 3)
            group.lineSpec = given.numbers;
        else
            group.colors = given.numbers;
    }
    void takeData(PlotGroup& group, size_t count, const char* errorIfNotFlat) {
        // The subtraction is unsigned but cannot wrap, because next_ is at most the size.
        if (rest_.size() - next_ < count) dqErrMsg(StandardError::notEnoughInputs);
        const std::span<const Argument> taken(rest_.data() + next_, count);
        if (std::ranges::any_of(taken, [](const Argument& each) { return each.text; }))
            dqErrMsg(StandardError::expectedNumericData);
        for (const Argument& each : taken) {
            checkIsFlat(each, errorIfNotFlat);
            // Only notes that there is an imaginary part; the real part alone goes into the group.
            // This way read warns once per group, not once per argument.
            isComplex_ |= each.imaginary != nullptr;
            group.data.push_back(each.matrix);
        }
        next_ += count;
    }
    static void warnOfImaginaryPart(size_t dimensions) {
        if (dimensions == 3)
            dqWarningMsgIdAndTxt("ZEVRA:plot:IgnoreImaginaryXYZPart",
                                 "Imaginary parts of complex X, Y, and/or Z arguments ignored");
        else
            dqWarningMsgIdAndTxt("ZEVRA:plot:IgnoreImaginaryXYPart",
                                 "Imaginary parts of complex X and/or Y arguments ignored");
    }

    std::vector<Argument> rest_;
    const GroupForm form_;
    size_t next_ = 0;
    bool isComplex_ = false;
};

}  // namespace

dqArray_tag* DataView::copy() const {
    dqArray_tag* array = dqCreateDoubleMatrix(rows, columns, 0);
    // The product is formed in size_t because it can exceed an int: 50000 by 50000 is 2.5 billion
    // elements.
    std::copy_n(values, static_cast<size_t>(rows) * columns, dqEditReals(array));
    return array;
}

NReals PlotGroup::dataOf(int object, size_t axis) const {
    const DataView& view = data[axis];
    // Columns are stored one after the other, so object 2 of a view with 3 rows starts at value 6.
    // The result points into the borrowed array and is no copy.
    return {view.rows, const_cast<double*>(view.values) + ptrdiff_t{columnOf(object, axis)} * view.rows};
}

dqArray_tag* PlotGroup::copyOfColumn(int object, size_t axis) const {
    const auto [count, values] = dataOf(object, axis);
    return DataView{values, count, 1}.copy();
}

// Settings are counted from the end, which can mistake a line spec after the data for a property name.
PlotArguments splitPlotArguments(int count, dqArray_tag** arguments, TrailingWord trailingWord) {
    const std::span all(arguments, static_cast<size_t>(count));
    auto dataCount = static_cast<size_t>(countLeadingNonPropertyArgs(count, arguments, nullptr, nullptr));
    // Suppose the count stops at index 2, in front of 'r'. If 'r' is a valid line spec and all
    // that follows it still reads as settings, the count becomes 3 and 'r' styles the last group.
    if (trailingWord == TrailingWord::mayBeLineSpec && dataCount < all.size() && dqIs(all[dataCount], dqCHAR) &&
        lineSpecOf(all[dataCount])) {
        const int rest = count - static_cast<int>(dataCount) - 1;
        if (countLeadingNonPropertyArgs(rest, &arguments[dataCount + 1], nullptr, nullptr) == 0) ++dataCount;
    }
    return {all.first(dataCount), all.subspan(dataCount)};
}

std::vector<PlotGroup> readPlotGroups(std::span<dqArray_tag*> data, const GroupForm& form) {
    std::vector<Argument> arguments;
    std::ranges::transform(data, std::back_inserter(arguments), argumentOf);
    const bool isSingleY = arguments.size() == 1 || (arguments.size() > 1 && arguments[1].text);
    const bool addsX = isSingleY && form.missingX == MissingX::isCounted;
    // Must be known before addMissingX runs, as that clears the imaginary part and may insert X at
    // the front.
    const bool countsX = addsX && !arguments[0].imaginary;
    if (addsX) addMissingX(arguments);

    std::vector<PlotGroup> groups;
    for (GroupReader reader(std::move(arguments), form); !reader.isAtEnd();) groups.push_back(reader.read());
    // A counted X allows just Y and a line spec, so this is the only group.
    if (countsX) groups[0].hasCountedX = true;
    return groups;
}

}  // namespace qv::commands
