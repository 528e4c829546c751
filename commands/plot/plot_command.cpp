// The commands that draw data as lines (plot, plot3, loglog, semilogx, semilogy, line) or as patches (fillpoly,
// fillpoly3, patch). The host selects one by its PlotFunction number.
#include <algorithm>
#include <string>

#include "axes/properties/accessors.h"
#include "commands/plot/plot_axes_setup.h"
#include "commands/plot/plot_line_objects.h"
#include "commands/plot/plot_series.h"
#include "include/gateways.h"
#include "include/internal/root_services.h"
#include "object_model/gateways/gateways.h"
#include "object_model/object_creation.h"

using namespace qv;
using namespace qv::commands;

namespace {

// Both are plain markers: any is just larger than a realistic argument count, and zero dimensions
// means that the number of data arguments decides.
constexpr int any = 1 << 30, asManyAsArguments = 0;
// A minimum of 1 also tells makeObjects that X may be left out. For patches the counts include the
// colours, so filledPolygons needs three: X, Y and the colours. The names may be null only where
// gsPlotFcnSwitch has to refuse a leading word.
constexpr struct PlotForm {
    int function;
    Makes makes;
    size_t dimensions;
    int minimum, maximum;                                // data arguments
    const char *name = nullptr, *capitalName = nullptr;  // for the messages of gsPlotFcnSwitch

    // A low-level command does not call newplot, and its data may be given as settings.
    constexpr bool isLowLevel() const { return dimensions == asManyAsArguments; }
} forms[] = {
    {lowLevelLine, Makes::lines, asManyAsArguments, 2, 3},
    {lowLevelPatch, Makes::onePatch, asManyAsArguments, 3, 4},
    {plainPlot, Makes::lines, 2, 1, any, "plot", "PLOT"},
    {logLogPlot, Makes::lines, 2, 1, any, "loglog", "LOGLOG"},
    {semiLogXPlot, Makes::lines, 2, 1, any, "semilogx", "SEMILOGX"},
    {semiLogYPlot, Makes::lines, 2, 1, any, "semilogy", "SEMILOGY"},
    {plot3D, Makes::lines, 3, 3, any, "plot3", "PLOT3"},
    {filledPolygons, Makes::patches, 2, 3, any},
    {filledPolygons3D, Makes::patches, 3, 4, any},
};

const PlotForm* formOf(int function) {
    const PlotForm* form = std::ranges::find(forms, function, &PlotForm::function);
    return form == std::end(forms) ? nullptr : form;
}
[[noreturn]] void refuseFunctionIn(const char* entry) {
    dqErrorMsgIdAndTxt("ZEVRA:plot:InvalidSwitchCase",
                       "Internal error in %s (should be an assertion):\nUnknown function number in %s", entry, entry);
}

int classMadeBy(const PlotForm& form) { return arePatches(form.makes) ? PATCH_object : LINE_object; }

void makeObjects(const PlotForm& form, const PlotArguments& arguments, int nlhs, dqArray_tag** plhs) {
    const size_t colorArguments = arePatches(form.makes) ? 1 : 0;
    // A low-level patch with three data arguments has X, Y and colours, hence two dimensions; with
    // four it has three. Low-level lines have no colours to subtract.
    const size_t dimensions = form.isLowLevel() ? arguments.data.size() - colorArguments : form.dimensions;
    const MissingX missingX = form.minimum == 1 ? MissingX::isCounted : MissingX::isAnError;
    PlotLines lines(form.makes, form.isLowLevel(), arguments.settings);
    // All groups are read before the loop adds the first one, so data that does not pair is
    // refused before an object exists.
    for (const PlotGroup& group : readPlotGroups(arguments.data, {dimensions, missingX, form.makes}))
        if (!lines.add(group)) return;

    const ObjectRef& axes = lines.axes();
    // Only an axes that is replaced by each plot is set up again; one that is held keeps its view
    // and scales. The axes is known only now, because adding the first object determines it.
    if (axes && !form.isLowLevel() && get_axis_nextplot(axes.get()) == NEXT_REPLACE) setUpAxes(axes, form.function);
    if (nlhs == 1) plhs[0] = lines.handles();
    // The CreateFcns wait until all objects exist, the axes is set up and the output is filled, so
    // user code finds a complete plot.
    lines.runCreateFcns();
    lines.draw();
}

void runPlotCommand(const PlotForm& form, int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    const PlotArguments arguments =
        splitPlotArguments(nrhs, prhs, form.isLowLevel() ? TrailingWord::isSetting : TrailingWord::mayBeLineSpec);
    const int dataCount = static_cast<int>(arguments.data.size());
    // A low-level command without leading data, as in line('XData', x), is ordinary object
    // creation. It gets the whole argument list and skips the count check, which would demand
    // data.
    const bool hasOnlySettings = form.isLowLevel() && dataCount == 0;
    // Only data arguments are counted, but a line spec among them counts too. So plot3(x, y, 'r')
    // reaches the minimum of three and is refused by GroupReader, which expects numbers for Z.
    if (!hasOnlySettings) checkArgumentCounts({.minInputs = form.minimum, .maxInputs = form.maximum}, nlhs, dataCount);
    if (!hasOnlySettings) return makeObjects(form, arguments, nlhs, plhs);
    const auto currentAxes = [](GObject_tag*) { return plotDefaultParent(/*isLowLevel=*/true); };
    runCreationCommand({classMadeBy(form), currentAxes, Draw::afterCreateFcn}, nlhs, plhs, nrhs, prhs);
}

// plot('v6', ...) and plot('group', ...) select the kind of line. Any other text before the data is an error.
bool wantsSeries(const PlotForm& form, const std::string& word) {
    if (word != "v6" && word != "group")
        dqErrorMsgIdAndTxt("ZEVRA:plot:InvalidFirstInput", "Invalid first data argument");
    // The name must not be null here; gsPlotFcnSwitch checks that before the call. For plot, the
    // id becomes ZEVRA:plot:DeprecatedV6Argument.
    const std::string id = "ZEVRA:" + std::string(form.name);
    const bool isGroup = word == "group";
    if (isGroup)
        dqWarningMsgIdAndTxt(
            (id + ":DeprecatedGroupArgument").c_str(),
            "The 'group' argument to %s is not necessary, and will no longer be supported in a future release.",
            form.capitalName);
    else
        dqWarningMsgIdAndTxt(
            (id + ":DeprecatedV6Argument").c_str(),
            "The 'v6' argument to %s is deprecated, and will no longer be supported in a future release.",
            form.capitalName);
    return isGroup;
}

}  // namespace

void gsPlotFcn(int nlhs, dqArray_tag** plhs, int fcn, int nrhs, dqArray_tag** prhs) {
    const PlotForm* form = formOf(fcn);
    if (!form) refuseFunctionIn("gsPlotFcn");
    runCreationGateway(classMadeBy(*form), {}, nlhs, nrhs, prhs,
                       [&] { runPlotCommand(*form, nlhs, plhs, nrhs, prhs); });
}

// Chooses between series and plain lines. The field UseV6PlotAPI in the root's application data selects plain lines.
void gsPlotFcnSwitch(bool useSeries, int nlhs, dqArray_tag** plhs, int fcn, int nrhs, dqArray_tag** prhs) {
    // Has to come first, since the next test reads prhs[0].
    if (nrhs == 0) dqErrMsg(StandardError::notEnoughInputs);
    if (dqIs(prhs[0], dqCHAR)) {
        const PlotForm* form = formOf(fcn);
        if (!form || !form->name) refuseFunctionIn("gsPlotFcnSwitch");
        // A leading word overrides both the caller's choice and the root's setting. It is then
        // removed, so plot('v6') continues with no arguments and fails the count check in
        // runPlotCommand.
        useSeries = wantsSeries(*form, textOf(prhs[0]));
        --nrhs;
        ++prhs;
    } else if (const dqArray_tag* data = get_root_object()->applicationData) {
        // Only the presence of the field matters, not its value: a field that holds false selects
        // plain lines too.
        useSeries = dqFindField(data, "UseV6PlotAPI") < 0;
    }
    if (useSeries) return plotSeriesFcn(nlhs, plhs, fcn, nrhs, prhs);
    gsPlotFcn(nlhs, plhs, fcn, nrhs, prhs);
}
