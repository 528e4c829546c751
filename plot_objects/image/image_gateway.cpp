// The image command: image(C) or image(x, y, C), then property settings. With data it prepares the axes like a plot
// command; with settings alone it only adds an image.
#include <cmath>

#include "axes/properties/accessors.h"
#include "include/internal/figure_services.h"
#include "object_model/gateways/gateways.h"
#include "object_model/object_creation.h"
#include "plot_objects/image/image_object.h"

using namespace qv;

namespace {

template <bool HasData>
GObject_tag* image_default_parent(GObject_tag* candidate) {
    // With data, `candidate` is ignored and newplot picks and prepares the axes. Without data, the
    // axes are chosen as for any other new image, and newplot does not run.
    return HasData ? callNewplot() : image_dictionary_parent(candidate);
}

// Listeners of any set may delete the object.
void setIfAlive(const ObjectRef& object, const char* name, dqArray_tag* value) {
    if (object) GO_Set(object.get(), name, value);
}

// `data` holds either C alone or x, y and C, so the last element is the colours in both forms.
void setData(const ObjectRef& image, std::span<dqArray_tag*> data) {
    if (!data.back()) dqErrorMsgIdAndTxt("ZEVRA:qv:image:CDataNotValid", "Image CData not valid");
    setIfAlive(image, "CData", data.back());
    if (data.size() == 1) return;
    setIfAlive(image, "XData", data[0]);
    setIfAlive(image, "YData", data[1]);
}

// The first row is at the top, as a matrix is written.
void fitAxis(const ObjectRef& axes, GObject_tag* image, int axis) {
    double &low = image->dataLimits.low(axis), &high = image->dataLimits.high(axis);
    // An image without cells has NaN edges, and equal limits span nothing, so in both cases the
    // direction and limits of this axis stay as they are.
    if (!std::isfinite(low) || !std::isfinite(high) || low == high) return;
    const bool isX = axis == plot::xDimension, ascends = high > low;
    if (!ascends) std::swap(low, high);
    // Copied before the first set, because `low` and `high` refer into the image, which a listener
    // may delete.
    const Real_point limits = {low, high};
    // For ascending limits this gives "normal" along x and "reverse" along y. Rows with edges 0.5
    // and 4.5 thus run downwards from row 1.
    setIfAlive(axes, isX ? "XDir" : "YDir", dqMakeText(ascends == isX ? "normal" : "reverse"));
    setIfAlive(axes, isX ? "XLim" : "YLim", Real_point_to_Matrix(&limits));
}

// Changes the axes only if their NextPlot is replace; with another setting, the image joins the
// existing plot without altering view, direction or limits.
void fitAxes(const ObjectRef& image) {
    const ObjectRef axes(get_parent_axes(image.get()));
    if (!axes || get_axis_nextplot(axes.get()) != NEXT_REPLACE) return;
    constexpr Real_point fromAbove = {0, 90};
    setIfAlive(axes, "View", Real_point_to_Matrix(&fromAbove));
    setIfAlive(axes, "Box", dqMakeText("on"));
    setIfAlive(axes, "Layer", dqMakeText("top"));
    // The image is tested again for each axis, since the sets made for the one before may have
    // deleted it.
    for (int axis : {plot::yDimension, plot::xDimension})
        if (image) fitAxis(axes, image.get(), axis);
    // Also reached if fitAxis left a direction alone, so both modes end up manual even for an
    // image without cells.
    setIfAlive(axes, "XLimMode", dqMakeText("manual"));
    setIfAlive(axes, "YLimMode", dqMakeText("manual"));
}

// Runs once the image exists. If the parent was named, image_default_parent has not called
// newplot, so it is called here. That can delete the new image, hence the test before the data are
// set.
void showData(GObject_tag* object, bool parentWasNamed, std::span<dqArray_tag*> data) {
    const ObjectRef image(object);
    if (parentWasNamed) callNewplotWithHandle(object);
    if (!image) dqErrorMsgIdAndTxt("ZEVRA:qv:image:ImageDestroyed", "image destroyed during creation");
    setData(image, data);
    fitAxes(image);
}

}  // namespace

void qvImage(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    runCreationGateway(IMAGE_object, {}, nlhs, nrhs, prhs, [&] {
        int settingCount = 0;
        dqArray_tag** settings = nullptr;
        // Counts the arguments before the first property name. Only 0, 1 and 3 are accepted: two
        // would be positions without colours, or colours with positions for one axis.
        const int count = countLeadingNonPropertyArgs(nrhs, prhs, &settingCount, &settings);
        if (count > 3) dqErrMsg(StandardError::tooManyInputs);
        if (count == 2) dqErrorMsgIdAndTxt("ZEVRA:qv:image:BadArguments", "Incorrect number of arguments specified");
        CreationCommand command = {IMAGE_object, image_default_parent<false>};
        if (count > 0) {
            command.defaultParent = image_default_parent<true>;
            // The span views `prhs` without copying it, so `data` has one or three elements here,
            // as setData expects.
            command.finish = [data = std::span(prhs, count)](GObject_tag* image, bool parentWasNamed) {
                showData(image, parentWasNamed, data);
            };
        }
        runCreationCommand(command, nlhs, plhs, settingCount, settings);
    });
}
