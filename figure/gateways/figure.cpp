// The command figure: makes a figure, or shows one that exists.
#include <cmath>
#include <optional>

#include "bridges/dictionary_bridge.h"
#include "figure/figure_data.h"
#include "figure/properties/position.h"
#include "figure/window/native_record.h"
#include "include/internal/root_services.h"
#include "object_model/gateways/gateways.h"
#include "object_model/listeners/callbacks.h"
#include "object_model/object_creation.h"
#include "object_model/object_deletion.h"
#include "platform/java/bridge.h"

namespace {

// Returns NaN for a value that cannot be a handle.
double requestedHandle(dqArray_tag* value) {
    if (dqIs(value, dqCHAR) || dqCount(value) != 1) return NAN;
    dqArray_tag* number = dqToFullDouble(value);
    // The conversion may return the argument itself, which belongs to the caller. Only a newly
    // made array is owned and released here.
    const ArrayPtr converted(number == value ? nullptr : number);
    return dqFirstValue(number);
}

// An existing figure, or null when a new one is to get the handle.
GObject_tag* figureWithHandle(double handle) {
    // NaN is never looked up and goes straight to the integer test below.
    if (auto* object = std::isfinite(handle) ? static_cast<GObject_tag*>(handle2pointer(handle)) : nullptr) {
        if (object->classId != FIGURE_object)
            dqErrorMsgIdAndTxt("ZEVRA:Figure:HandleInUse", "Requested figure handle in use by another object");
        return object;
    }
    // A number no object has must be usable for a new figure. 3 returns null here, and makeFigure
    // then gives it to the new figure; 2.5 is an error.
    if (!is_handle_integer(handle) || handle > get_max_integer_handle())
        dqErrorMsgIdAndTxt("ZEVRA:Figure:IntegerHandle",
                           "Single input must be an existing figure handle or a scalar integer from 1 to %d",
                           get_max_integer_handle());
    return nullptr;
}

// The new number is reserved before the old handle is touched, so a failed assignment leaves the
// figure with a working handle. The title is updated last, when the handle and integerHandle are
// both in place.
void takeHandle(GObject_tag* figure, double wanted) {
    const double old = figure->handle;
    // A new figure may already have been given the wanted number. Going on would destroy the
    // handle it is to keep.
    if (old == wanted) return;
    if (!assign_figure_handle(figure, static_cast<int>(wanted)))
        dqErrorMsgIdAndTxt("ZEVRA:Figure:HandleAssignment", "Figure handle assignment failed\n");
    hoSetHandle(figure, wanted);
    figureDataOf(figure).integerHandle = true;
    destroy_handle(old);
    updateFigureWindowTitle(figure);
}

// Turns the printing of Java exceptions on for a scope and then restores the earlier setting, also
// when the scope ends with an error.
class JavaExceptionsPrinted {
public:
    JavaExceptionsPrinted() { xzjSetPrintExceptionsFlag(true); }
    ~JavaExceptionsPrinted() { xzjSetPrintExceptionsFlag(before_); }
    JavaExceptionsPrinted(const JavaExceptionsPrinted&) = delete;

private:
    // Initialised before the constructor's body runs, so it holds the setting from before the
    // change.
    bool before_ = xzjGetPrintExceptionsFlag();
};

// The result is a child of the root and has its window, but its CreateFcn has not run yet.
qv::ObjectRef makeFigure(std::optional<double> handle, int settingCount, dqArray_tag** settings) {
    const JavaExceptionsPrinted printed;
    const Tavrin::System::MacroCleanup cleanup;  // restores the current window after an error
    const qv::UnfinishedObject made(goCreateObject(FIGURE_object));
    GObject_tag* figure = made.get();
    // Applying the settings may delete the figure. From then on only the reference tells whether
    // it exists, and it is returned even when empty.
    const qv::ObjectRef ref(figure);
    // Set before the creation arguments are applied, so that they already find it in place.
    figureDataOf(figure).usesQV2 = svIsFeatureEnabled("UseQV2");
    goApplyCreationArgs(
        &figure, 1, settingCount, settings, [](GObject_tag*) { return get_root_object(); }, nullptr);
    if (ref && handle) takeHandle(ref.get(), *handle);
    return ref;
}

void prepareForPrinting(GObject_tag* figure) {
    dqArray_tag* handle = objectToHandleArray(figure);
    // Errors are trapped: a failure here becomes a warning, and the figure stays.
    const bool failed = inCallFcnWithTrap(0, nullptr, 1, &handle, "initprintexporttemplate");
    dqReleaseArray(handle);
    if (failed) dqWarningMsgIdAndTxt("ZEVRA:Figure:PrintTemplate", "PrintTemplate has not been initialized properly");
}

}  // namespace

// Returns true if the figure is gone, in which case the caller must not use the pointer. Every
// step for a new figure can run code that deletes it, hence the test of the reference before each
// next one.
bool figureShowAfterCreate(GObject_tag* figure, bool created, bool force) {
    const qv::ObjectRef ref(figure);
    if (created) {
        GO_InvalObject(figure);
        if (ref) keepNewFigureOnMonitors(figure);
        if (ref) goRunCreateFcn(figure);
        if (!ref) return true;
    }
    // A new invisible figure becomes the current one without being shown. The command passes force
    // for an existing figure, so naming its handle shows it even if it was invisible.
    if (figure->visible || force) {
        if (makeFigureCurrentAndShow(get_root_object(), figure)) return true;
    } else {
        setRootCurrentFigureHandle(get_root_object(), figure);
    }
    if (created && ref) prepareForPrinting(figure);
    if (!ref) return true;
    // Reached only by a figure that survived all the steps. Until then its ResizeFcn stays held.
    figureDataOf(figure).holdsResizeFcn = false;
    return false;
}

void qvFigure(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    warnIfNoJVM();
    qv::runCreationGateway(FIGURE_object, {}, nlhs, nrhs, prhs, [&] {
        int settingCount = 0;
        dqArray_tag** settings = nullptr;
        // A handle must stand alone: figure(3) has one, figure('Name', 'x') has only settings, and
        // figure(3, 'Name', 'x') is refused for too many inputs.
        const bool hasHandle = countLeadingNonPropertyArgs(nrhs, prhs, &settingCount, &settings) > 0;
        if (hasHandle && nrhs > 1) dqErrMsg(StandardError::tooManyInputs);

        const std::optional<double> handle = hasHandle ? std::optional(requestedHandle(prhs[0])) : std::nullopt;
        GObject_tag* existing = handle ? figureWithHandle(*handle) : nullptr;
        const qv::ObjectRef figure = existing ? qv::ObjectRef(existing) : makeFigure(handle, settingCount, settings);
        // The pointer serves as a flag twice: an existing figure is not treated as created, and is
        // forced to show.
        const bool isGone = !figure || figureShowAfterCreate(figure.get(), !existing, existing);
        if (nlhs > 0) plhs[0] = objectToHandleArray(isGone ? nullptr : figure.get());
    });
}
