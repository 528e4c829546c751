// The command contourc: its arguments and the choice of levels. See platform/geometry/contour.h for the result.
#include <algorithm>
#include <cfloat>
#include <climits>
#include <numeric>
#include <optional>

#include "commands/full_doubles.h"
#include "object_model/gateways/gateways.h"
#include "object_model/startup/library_startup.h"
#include "platform/core/saturate.h"
#include "platform/geometry/geometry.h"

namespace {

using qv::FullDoubles;

// Computes the contour lines of a height matrix and returns them as one array. The gateway sorts
// the arguments by position, then trace turns them into levels, coordinates and heights and hands
// these to the contour engine, which writes into a result that the gateway releases as the output.
// Levels depend on the finite range of the heights, so that range is taken first. Input with
// nothing to contour ends trace early, and the result is then released without lines.
struct Arguments {
    const dqArray_tag *x = nullptr, *y = nullptr, *z = nullptr, *levels = nullptr;
};

// The identifiers here spell the command "countourc"; scripts may test for them.
void checkLengths(const Arguments& given) {
    // x runs along the columns of z and y along its rows. Only the counts are compared, so a row
    // and a column vector serve equally.
    const bool xFits = dqCount(given.x) == dqGetN(given.z), yFits = dqCount(given.y) == dqRows(given.z);
    if (!xFits && !yFits)
        dqErrorMsgIdAndTxt("ZEVRA:countourc:LengthOfXandYMustMatchColsAndRowsInZ",
                           "Lengths of X and Y must match number of cols and rows in Z, respectively");
    if (!xFits)
        dqErrorMsgIdAndTxt("ZEVRA:countourc:LengthOfXMustMatchColsInZ", "Length of X must match number of cols in Z");
    if (!yFits)
        dqErrorMsgIdAndTxt("ZEVRA:countourc:LengthOfYMustMatchRowsInZ", "Length of Y must match number of rows in Z");
}

Arguments readArguments(int nrhs, dqArray_tag** prhs) {
    int count = nrhs;
    while (count > 0 && dqIs(prhs[count - 1], dqCHAR)) --count;
    // One trailing text is tolerated and dropped: (z, 4, "r") has nrhs 3 and count 2. A second one
    // is refused.
    if (nrhs - count > 1 || count > 4) dqErrMsg(StandardError::unknownOption);
    if (count == 0) dqErrMsg(StandardError::notEnoughInputs);
    // With one or two arguments z comes first, and x and y stay null, which coordinates() answers
    // with 1, 2, 3 and so on.
    if (count <= 2) return {.z = prhs[0], .levels = count == 2 ? prhs[1] : nullptr};
    const Arguments given = {prhs[0], prhs[1], prhs[2], count == 4 ? prhs[3] : nullptr};
    checkLengths(given);
    return given;
}

std::vector<double> checkedLevels(const dqArray_tag* argument) {
    const FullDoubles levels(argument);
    // A single value is a number of levels, so it must not be negative. Two or more values are the
    // levels themselves and may be; [5 5] therefore asks for the level 5.
    if (levels.size() == 1 && levels[0] < 0)
        dqErrorMsgIdAndTxt("ZEVRA:countourc:LevelsMustBeNonNegative", "number of contour levels must be >= 0");
    if (!levels.areFinite()) dqErrorMsgIdAndTxt("ZEVRA:countourc:LevelsMustBeFinite", "Contour levels must be finite");
    return {levels.begin(), levels.end()};
}

struct Range {
    // The ends start crossed, so low is still above high after the loop only if no height was
    // finite.
    double low = DBL_MAX, high = -DBL_MAX;
};

Range finiteRange(std::span<const double> heights) {
    Range range;
    for (double height : heights) {
        // NaN fails every comparison, and the second test on each line keeps out the infinity that
        // would pass the first.
        if (height < range.low && height >= -DBL_MAX) range.low = height;
        if (height > range.high && height <= DBL_MAX) range.high = height;
    }
    if (range.low > range.high)
        dqErrorMsgIdAndTxt("ZEVRA:countourc:MatrixContainsNoFiniteValues",
                           "Input matrix contains no finite values - unable to calculate contours");
    return range;
}

std::vector<double> levelsInside(Range range, double wanted) {
    constexpr size_t columnsPerLevel = 3;  // of the result, at least: a header and two points
    // The columns of the result must fit an int. This also bounds the cast in the reserve below.
    if (wanted * columnsPerLevel >= INT_MAX + 1.0) dqErrMsg(StandardError::outOfMemory);
    // A fraction is cut off, 2.7 giving 2, and a negative number, possible from ticks - 2, gives
    // no levels.
    const double count = std::max(std::trunc(wanted), 0.0);
    // Reserving room for the lines as well reports at once that the memory is too small, not after minutes of work.
    constexpr size_t valuesPerLevel = 1 + 2 * columnsPerLevel;
    std::vector<double> levels;
    levels.reserve(static_cast<size_t>(count) * valuesPerLevel);
    for (double k = 1; k <= count; ++k) {
        utLongjmpIfInterruptPending();
        // Spaces the levels evenly and leaves out both ends: 3 levels between 0 and 8 are 2, 4 and
        // 6.
        const double level = ((count - k + 1) * range.low + k * range.high) / (count + 1);
        levels.push_back(
            std::isfinite(level) ? level : std::lerp(range.low, range.high, k / (count + 1)));  // the sum overflowed
    }
    return levels;
}

// `given` is empty, a count, or the levels themselves.
std::vector<double> chooseLevels(std::vector<double> given, Range range) {
    using namespace gui_objects::tickpicker;
    if (given.empty()) {
        constexpr int fewestTicks = 5, mostTicks = 11;
        // A copy, because the tick calculation gets pointers to the ends, while the lift below
        // needs the true minimum.
        Range wider = range;
        const int ticks = calculateLinearTicks(&wider.low, &wider.high, fewestTicks, mostTicks, Outside);
        // The two outer ticks are not wanted as levels: 6 ticks from 0 to 10 leave the 4 levels 2,
        // 4, 6 and 8.
        given = levelsInside(wider, ticks - 2);
    } else if (given.size() == 1) {
        given = levelsInside(range, given[0]);
    }
    const double span = range.high - range.low;
    constexpr double lift = 1e-7;  // of the range: no cell crosses a level that equals the minimum
    // For heights from 0 to 10 a level of 0 becomes 0.000001. If the span overflows, the two ends
    // are scaled before they are subtracted, which stays finite.
    const double aboveLowest = range.low + (std::isfinite(span) ? span * lift : range.high * lift - range.low * lift);
    std::ranges::replace(given, range.low, aboveLowest);
    return given;
}

std::vector<double> coordinates(const dqArray_tag* given, int count) {
    std::vector<double> values(count);
    if (!given) {
        std::iota(values.begin(), values.end(), 1);
        return values;
    }
    const FullDoubles numbers(given);
    // The engine gets bare pointers without lengths, so a shorter vector must not get through.
    if (numbers.size() != values.size()) dqErrMsg(StandardError::sizesDisagree);
    return {numbers.begin(), numbers.end()};
}

std::vector<double> upsideDown(std::span<const double> matrix, size_t rows) {
    std::vector<double> turned;
    turned.reserve(matrix.size());
    for (size_t first = 0; first < matrix.size(); first += rows) {
        // The matrix is stored by columns, and each is reversed on its own: with 2 rows, 1 2 3 4
        // becomes 2 1 4 3. The step is rows, so rows must not be 0; trace ensures that.
        const auto column = matrix.subspan(first, rows);
        turned.insert(turned.end(), column.rbegin(), column.rend());
    }
    return turned;
}

void trace(const Arguments& given, gui_objects::ContourResult& result) {
    // An empty levels argument asks for no contours, whereas an omitted one lets chooseLevels pick
    // them.
    if (given.levels && dqHoldsNothing(given.levels)) return;
    std::vector<double> levels = given.levels ? checkedLevels(given.levels) : std::vector<double>();
    if (dqDimCount(given.z) > 2)
        dqErrorMsgIdAndTxt("ZEVRA:countourc:MustHave2Dimensions", "Contour data must have 2 dimensions");
    const FullDoubles z(given.z);
    const int rows = dqRows(given.z), columns = dqGetN(given.z);
    // The smallest cell needs two rows and two columns of points.
    if (rows < 2 || columns < 2) return;
    levels = chooseLevels(std::move(levels), finiteRange(z));
    // These vectors must outlive the engine's work, since it is given only their addresses.
    const std::vector<double> x = coordinates(given.x, columns), y = coordinates(given.y, rows),
                              heights = upsideDown(z, rows);

    gui_objects::ContourEngine engine(rows, columns);
    engine.allocWorkSpace(qv::saturate<int>(z.size() / 1.5 + 50));
    engine.setDataPtrs(x.data(), y.data(), heights.data());
    engine.plotContours(levels.data(), static_cast<int>(levels.size()), result);
}

void qvContourc(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    qv::runGateway({.minInputs = 1, .maxInputs = 6}, nlhs, nrhs, [&] {
        const utInterruptMode allowed(1);  // large data take long, and an interrupt leaves nothing half done
        gui_objects::ContourResult result;
        trace(readArguments(nrhs, prhs), result);
        plhs[0] = result.release();
    });
}
const qv::GatewaySlot slot("contourc", qvContourc);

}  // namespace
