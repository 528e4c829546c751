// hittest: the object at the last click, or at another point of a figure.
#include "bridges/dictionary_bridge.h"
#include "figure/drawing/drawing.h"
#include "figure/input/input.h"
#include "include/internal/root_services.h"
#include "object_model/gateways/gateways.h"
#include "object_model/startup/library_startup.h"

using qv::ObjectRef;

namespace {

// Finds the object under a point of a figure. The figure comes from the first argument or is the
// current one, and the point comes from the second argument or is the figure's current point. If
// the second argument is the text "axes", the result is the list of axes that hitTestObject
// collects instead of the object hit.
GObject_tag* figureFrom(dqArray_tag* handle) {
    GObject_tag* figure = nullptr;
    if (HObject_check(handle, &figure) || !goIsLiveObject(figure) || figure->classId != FIGURE_object)
        dqErrorMsgIdAndTxt("ZEVRA:Figure:Hittest", "figure handle required");
    return figure;
}

Point windowPointFrom(dqArray_tag* value, GObject_tag* figure) {
    // The converted point is allocated for the caller, so it is released with utFree on return.
    const std::unique_ptr<Point, qv::Releaser<utFree>> given(Matrix_to_Point(value));
    Point point;
    zevraPoint_to_Point(given.get(), &point, gf_PixelPosition(figure));
    return point;
}

dqArray_tag* arrayOf(const std::vector<ObjectRef>& objects) {
    std::vector<QBInterface*> items;
    for (const ObjectRef& object : objects) items.push_back(object.interface());
    // Only points into items, which must therefore live until the conversion is done.
    const QBInterfaceVector vector = {static_cast<int>(items.size()), items.data()};
    return qbdtConvertToZevra(QBInterfaceVectorType::getType(), &vector);
}

void qvHittest(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    qv::runGateway({.maxInputs = 2}, nlhs, nrhs, [&] {
        const ObjectRef figure(nrhs > 0 ? figureFrom(prhs[0]) : currentFigureForCommand());
        // The second argument has two roles: text is an option, and anything else is a point.
        const bool isPoint = nrhs > 1 && !dqIs(prhs[1], dqCHAR);
        const Point point =
            isPoint ? windowPointFrom(prhs[1], figure.get()) : get_figure_CurrentPointPixels(figure.get());
        const bool wantsAxes = nrhs > 1 && !isPoint && qv::textOf(prhs[1]) == "axes";
        std::vector<ObjectRef> axes;
        // The figure is tested again here because asking for its current point may run a ResizeFcn
        // that deletes it. The result is then a null handle or an empty list.
        GObject_tag* hit = figure ? hitTestObject(point, figure.get(), wantsAxes ? &axes : nullptr) : nullptr;
        plhs[0] = wantsAxes ? arrayOf(axes) : objectToHandleArray(hit);
    });
}
const qv::GatewaySlot slot("hittest", qvHittest);

}  // namespace
