// The library's feature switches, and the commands behind some of them. Code reads a switch with svIsFeatureEnabled.
#include <cmath>
#include <cstring>
#include <vector>

#include "bridges/class_objects/wrapper.h"
#include "include/internal/root_services.h"
#include "object_model/startup/library_startup.h"

namespace {

// Serves both as a row of the switch table and as an entry of behaviours(), where value is unused.
struct FeatureSwitch {
    const char* name;
    int value;
    void (*changed)(int) = nullptr;
    dqGateway gateway = nullptr;
};

// Ignores the new value: the warning comes whether the switch is turned on or off.
void warnAboutFramesOnBottom(int) {
    dqWarningMsgIdAndTxt("ZEVRA:setForceFramesOnBottom:NoLongerSupported",
                         "ForceFramesOnBottom is no longer supported and will be removed in a future release.");
}

// The start commands run only for the value 1, and only once; switching off and on again changes
// just the conversion. A value of 2 turns the conversion on without starting anything.
void UseQV2FeatureChanged(int value) {
    static bool started = false;
    if (value == 1 && !started) {
        for (const char* command : {"qv2init", "osginit", "chart2init"}) inEvalCmd(command, 0);
        // Set after the commands, so if one of them leaves by an exception, the next attempt runs
        // them all again.
        started = true;
    }
    setQflvzoDoubleConversion(value != 0);
}

// Reading and setting both end in the error for unknown features, although the switch is
// registered with the value 1.
void JavaFiguresFeatureGateway(int, dqArray_tag**, int, dqArray_tag**) {
    dqErrorMsgIdAndTxt(
        "ZEVRA:unknownFeature",
        "An unknown feature was specified.\n<a href=\"zevra:doc feature\">Please click for more information</a>");
}

void ShowFigureWindowsFeatureGateway(int, dqArray_tag** plhs, int nrhs, dqArray_tag**) {
    // Does not return, so the query below is reached only when no new value was given.
    if (nrhs >= 1) dqErrorMsgIdAndTxt("ZEVRA:CantSetShowFigures", "ShowFigureWindows is read-only.\n");
    plhs[0] = dqMakeDouble(getRootShowFigureWindows());
}

// Any value toggles the state.
void IsEnabledFeatureGateway(int, dqArray_tag** plhs, int nrhs, dqArray_tag**) {
    if (nrhs >= 1) utSetInterruptEnabled(!utIsInterruptEnabled());
    // Read after the toggle, so a call with an argument returns the new state, not the previous
    // one.
    plhs[0] = dqMakeDouble(utIsInterruptEnabled());
}

// Wrappers of graphics objects in the class object system, and their neighbours there.
[[noreturn]] void raiseInvalidHandle() { dqErrorMsgIdAndTxt("ZEVRA:QVtoVZOB:InvalidHandle", "Invalid handle"); }

// Turns the first argument into an object or raises the error for invalid handles; it never
// returns null. Text is refused explicitly because a single character would pass the test for one
// element.
GObject_tag* namedObject(int nrhs, dqArray_tag** prhs) {
    if (nrhs < 1 || dqIs(prhs[0], dqCHAR) || dqCount(prhs[0]) != 1) raiseInvalidHandle();
    double handle = dqFirstValue(dqMustBeFullDouble(prhs[0]));
    void* object = std::isfinite(handle) ? handle2pointer(handle) : nullptr;
    // A handle can also belong to something other than a graphics object, so the class is checked
    // before the cast below.
    if (!object || !utInstanceOf(GObject_class, get_any_object_type(object))) raiseInvalidHandle();
    return static_cast<GObject_tag*>(object);
}

// A null element becomes an empty array, which is how the gateways report that there is no
// neighbour or no scene viewer.
dqArray_tag* classObjectArray(const vzob::VZOInterfacePtr& element, const char* className) {
    if (!element) return omCreateVZOBEmpty();
    dqArray_tag* array = omCreateVZOBMatrix(1, 1, className);
    omSetArrayElement(array, 0, element);
    return array;
}

void QVtoVZOGateway(int, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    plhs[0] = qv::wrappers::arrayOf(goGetVZOWrapper(namedObject(nrhs, prhs)));
}

// The way back from QVtoVZOGateway: takes exactly one class object and returns its handle as a
// double.
void VZOtoQVGateway(int, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    if (nrhs < 1 || dqIs(prhs[0], dqCHAR) || dqCount(prhs[0]) != 1) raiseInvalidHandle();
    plhs[0] = dqMakeDouble(wrapperToHandleDouble(omGetArrayElement(prhs[0], 0).get()));
}

// One body for all five directions. Direction selects a member of the navigation table, and that
// member is itself a pointer to the function to call.
template <vzob::VZOInterfacePtr (*vzob::VZONavigation::*Direction)(vzob::VZOInterface*)>
void neighbourGateway(int, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    vzob::VZOInterfacePtr wrapper = goGetVZOWrapper(namedObject(nrhs, prhs));
    // An object without a wrapper passes its null pointer on, so the caller gets an empty array
    // and the navigation is not called.
    plhs[0] = classObjectArray(wrapper ? (vzob::vzoGetNavigation().*Direction)(wrapper.get()) : wrapper, "handle");
}

constexpr dqGateway QVVZOUpGateway = neighbourGateway<&vzob::VZONavigation::up>;
constexpr dqGateway QVVZODownGateway = neighbourGateway<&vzob::VZONavigation::down>;
constexpr dqGateway QVVZOLastDownGateway = neighbourGateway<&vzob::VZONavigation::lastDown>;
constexpr dqGateway QVVZOLeftGateway = neighbourGateway<&vzob::VZONavigation::left>;
constexpr dqGateway QVVZORightGateway = neighbourGateway<&vzob::VZONavigation::right>;

void QVVZOSetSSGateway(int, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    GObject_tag* object = namedObject(nrhs, prhs);
    // Without a second argument, or with one that has no or several elements, a null pointer is
    // stored, which clears the scene viewer. An empty array is thus the way to remove it.
    bool given = nrhs > 1 && dqCount(prhs[1]) == 1;
    goSetSceneViewerPtr(object, given ? omGetArrayElement(prhs[1], 0) : vzob::VZOInterfacePtr());
    plhs[0] = dqCreateDoubleMatrix(0, 0, 0);
}
void QVVZOGetSSGateway(int, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    plhs[0] = classObjectArray(goGetSceneViewerPtr(namedObject(nrhs, prhs)), "handle");
}

// Other modules add the hooks and gateways of their switches with a SwitchBehaviour.
constexpr FeatureSwitch switches[] = {
    {"FigureTools", 1},
    {"OpenGLMode", 2},
    {"ClipLines", 0},
    {"NewMovieFormat", 1},
    {"CorrectMath", 0},
    {"DoubleHandles", 1},
    {"HitTestHonorZ", 1},
    {"DotNetFiguresTest", 0},
    {"DotNetFigures", 0},
    {"JavaFigures", 1, nullptr, JavaFiguresFeatureGateway},
    {"TimeSeriesTools", 0},
    {"DataManager", 0},
    {"JavaDrawingMethods", 0},
    {"JavaTextObjectEdit", 1},
    {"CaptureScreenCount", 0},
    {"UseMesaSoftwareOpenGL", 0},
    {"OpenGLLoadStatus", 0},
    {"ForceFramesOnBottom", 0, warnAboutFramesOnBottom},
    {"qvsend", 0},
    {"UseOldFileDialogs", 0},
    {"UseQV2", 0, UseQV2FeatureChanged},
    {"ShowFigureWindows", 1, nullptr, ShowFigureWindowsFeatureGateway},
    {"EnableJavaAsGObject", 2},
    {"IsEnabled", 0, nullptr, IsEnabledFeatureGateway},
    {"QV2EarlyWarnings", 0},
    {"QVtoVZO", 0, nullptr, QVtoVZOGateway},
    {"VZOtoQV", 0, nullptr, VZOtoQVGateway},
    {"QVVZOUp", 0, nullptr, QVVZOUpGateway},
    {"QVVZODown", 0, nullptr, QVVZODownGateway},
    {"QVVZOLastDown", 0, nullptr, QVVZOLastDownGateway},
    {"QVVZOLeft", 0, nullptr, QVVZOLeftGateway},
    {"QVVZORight", 0, nullptr, QVVZORightGateway},
    {"QVVZOSetSS", 0, nullptr, QVVZOSetSSGateway},
    {"QVVZOGetSS", 0, nullptr, QVVZOGetSSGateway},
};

// Created on first use, because a SwitchBehaviour in another module may be constructed before the
// globals here.
std::vector<FeatureSwitch>& behaviours() {
    static auto& all = *new std::vector<FeatureSwitch>;
    return all;
}

}  // namespace

namespace qv {

// The name is kept as a pointer, so it must stay valid until registerFeatureSwitches has run; a
// string literal does. Entries added after that have no effect.
SwitchBehaviour::SwitchBehaviour(const char* name, void (*changed)(int), dqGateway gateway) {
    behaviours().push_back({name, 0, changed, gateway});
}

void registerFeatureSwitches() {
    // A copy, because the table is constant and the behaviour is filled in per row.
    for (FeatureSwitch row : switches) {
        for (const FeatureSwitch& behaviour : behaviours())
            if (std::strcmp(behaviour.name, row.name) == 0) {
                // Both fields are replaced, even by null, so a SwitchBehaviour without a gateway
                // removes one given in the table. If several name the same switch, the last one
                // added wins. A name that is not in the table adds no switch.
                row.changed = behaviour.changed;
                row.gateway = behaviour.gateway;
            }
        svRegisterFeature(row.name, row.value, row.changed, row.gateway);
    }
}

}  // namespace qv
