// The surface command: surface(Z), surface(Z, C), surface(X, Y, Z) or surface(X, Y, Z, C), then property settings.
#include <algorithm>

#include "include/gateways.h"
#include "object_model/gateways/gateways.h"
#include "object_model/object_creation.h"
#include "plot_objects/surface/surface_grid.h"

using namespace qv;

namespace {

// Borrowed arrays for the four data properties. c may be the same array as z.
struct GivenData {
    dqArray_tag *x, *y, *z, *c;
};

dqArray_tag* countedFromOne(int rows, int columns) {
    dqArray_tag* made = dqCreateDoubleMatrix(rows, columns, 0);
    double* values = dqEditReals(made);
    for (int i = 0; i < rows * columns; ++i) values[i] = i + 1;
    return made;
}

// Assigns roles by position, for a count of 1 to 4. More than two arguments means that X and Y
// come first and Z is third. An even count means that the last one is C; otherwise Z also serves
// as C. Without X and Y, a 3-by-4 Z gets the row 1 2 3 4 for X and the column 1 2 3 for Y.
GivenData givenData(int count, dqArray_tag** args) {
    if (std::any_of(args, args + count, [](const dqArray_tag* a) { return dqIs(a, dqCHAR); }))
        dqErrorMsgIdAndTxt("ZEVRA:qv:surface:BadArguments",
                           "Arguments that are not parameter/value pairs must be numeric");
    const bool hasPlaces = count > 2;
    dqArray_tag *z = args[hasPlaces ? 2 : 0], *c = count % 2 == 0 ? args[count - 1] : z;
    const int m = dqRows(z), n = dqGetN(z);
    return {hasPlaces ? args[0] : countedFromOne(1, n), hasPlaces ? args[1] : countedFromOne(m, 1), z, c};
}

void check(const GivenData& data) {
    if (dqHasImaginary(data.z) || dqHasImaginary(data.c) || dqHasImaginary(data.x) || dqHasImaginary(data.y))
        dqErrorMsgIdAndTxt("ZEVRA:qv:surface:CannotBeComplex", "X, Y, Z, and C cannot be complex");
    const int m = dqRows(data.z), n = dqGetN(data.z);
    // Sizes are tested before the shape of Z, so a vector Z with an X of the wrong length is
    // reported as a size error. The size of C is not compared here.
    if (!surface::goesWithGrid(data.x, n, m, n) || !surface::goesWithGrid(data.y, m, m, n))
        dqErrMsg(StandardError::sizesDisagree);
    if (m == 1 || n == 1)
        dqErrorMsgIdAndTxt("ZEVRA:qv:surface:MustBeMatrix", "Z must be a matrix, not a scalar or vector");
}

void surface_apply_data_args(const GivenData& data, GObject_tag* object) {
    const ObjectRef ref(object);  // a listener of any set may delete it
    const std::pair<const char*, dqArray_tag*> values[] = {
        {"XData", data.x}, {"YData", data.y}, {"ZData", data.z}, {"CData", data.c}};
    // The reference is tested before each set, so the remaining values are dropped once the object
    // is gone.
    for (const auto& [name, value] : values)
        if (ref) GO_Set(ref.get(), name, value);
}

}  // namespace

void qvSurface(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    runCreationGateway(SURFACE_object, {}, nlhs, nrhs, prhs, [&] {
        int settingCount = 0;
        dqArray_tag** settings = nullptr;
        const int count = countLeadingNonPropertyArgs(nrhs, prhs, &settingCount, &settings);
        if (count > 4) dqErrMsg(StandardError::tooManyInputs);
        CreationCommand command = {SURFACE_object, surface_default_parent, Draw::afterCreateFcn};
        if (count > 0) {
            const GivenData data = givenData(count, prhs);
            check(data);
            // The lambda needs its own copy of data, because the variable ends with this block and
            // prepare is handed on after it.
            command.prepare = [data](GObject_tag* object) { surface_apply_data_args(data, object); };
        }
        runCreationCommand(command, nlhs, plhs, settingCount, settings);
    });
}
