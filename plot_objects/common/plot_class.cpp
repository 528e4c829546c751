/*
 * Holds the steps that classes of plot objects share, from finding a parent and setting initial
 * limits to hit tests and the creation command. For a hit test, axesWithCurrentBounds() first
 * brings the axes and the object's bounds up to date, and isClicked() then compares the click with
 * projected corners.
 */
#include "plot_objects/common/plot_class.h"

#include "axes/axis_render_data.h"
#include "axes/update_steps.h"
#include "include/internal/figure_services.h"
#include "include/internal/root_services.h"
#include "object_model/gateways/gateways.h"
#include "platform/window/drawing/far_points.h"
#include "platform/window/drawing/rectangles.h"
#include "plot_objects/common/data_limits.h"

namespace qv::plot {

GObject_tag* currentAxes(GObject_tag*) { return get_figure_CurrentAxis(getCurrentFigureOrCreate(get_root_object())); }
GObject_tag* givenOrCurrentAxes(GObject_tag* candidate) { return candidate ? candidate : currentAxes(nullptr); }

void startFlat(GObject_tag* object, int primitiveCount) {
    object->primitiveCount = primitiveCount;
    object->hasZeroZ = true;
}

void startInUnitSquare(GObject_tag* object, int primitiveCount) {
    constexpr double ends[2] = {0, 1};
    updateLimits(object, xDimension, ends, 2);
    updateLimits(object, yDimension, ends, 2);
    clearLimits(object, zDimension);
    startFlat(object, primitiveCount);
}

std::vector<int> highlightedPlaces(int n, int steps) {
    std::vector<int> places;
    // With n = 10 and 4 steps the step is 2.5, which gives 0, 2, 5 and 7, and then 9 as the last
    // one. The step is at least 1, so no place comes twice; n = 0 gives none.
    const double step = std::max(1.0, static_cast<double>(n) / steps);
    for (double t = 0; t < n;) {
        const int i = static_cast<int>(t);
        places.push_back(i);
        t += step;
        if (t >= n && i < n - 1) t = n - 1;  // where the steps would miss the last one
    }
    return places;
}

GObject_tag* axesWithCurrentBounds(GObject_tag* object) {
    const ObjectRef ref(object);
    GObject_tag* axes = get_parent_axes(object);
    // The update may delete the object, so the reference is tested after it.
    if (!axes || updateAxisRenderData(axes) || !ref) return nullptr;
    const bool haveMoved = haveContentsMoved(axes);
    // The bounds would not follow if the axes moved back, so they have to be taken as unknown until the next drawing.
    if (haveMoved) get_axis_render_data(axes)->drawnPlace = {};
    if (haveMoved || object->redrawRequested) GO_TransformObject(object);
    // The transformation may delete the object too, so the reference is tested again and the
    // parent is looked up afresh.
    return ref ? get_parent_axes(object) : nullptr;
}

bool isClicked(Spoint2 click, double tolerance, PixelPoints outline) {
    const double reach = tolerance + 1;  // corners are truncated
    const auto isAllOf = [outline](auto isBeyond) { return std::ranges::all_of(outline, isBeyond); };
    // Rejects an outline that lies wholly to one side of the click: at x = 100 with a tolerance of
    // 2, one whose corners all have x below 97. An empty outline also ends here, since all_of
    // holds for no points.
    if (isAllOf([&](const Real_point3& p) { return p.x < click.x - reach; }) ||
        isAllOf([&](const Real_point3& p) { return p.x > click.x + reach; }) ||
        isAllOf([&](const Real_point3& p) { return p.y < click.y - reach; }) ||
        isAllOf([&](const Real_point3& p) { return p.y > click.y + reach; }))
        return false;
    std::vector<Spoint2> pixels = drawnPolygon(outline);
    const Polygon2 polygon = {pixels.data(), static_cast<int>(pixels.size())};
    return geoPtInPolygon(click, tolerance, &polygon);
}

void runPlotCommand(const CreationCommand& command, int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    runCreationGateway(command.classId, {}, nlhs, nrhs, prhs, [&] {
        int settingCount = 0;
        dqArray_tag** settings = nullptr;
        if (countLeadingNonPropertyArgs(nrhs, prhs, &settingCount, &settings) > 0)
            dqErrMsg(StandardError::tooManyInputs);
        runCreationCommand(command, nlhs, plhs, settingCount, settings);
    });
}

}  // namespace qv::plot
