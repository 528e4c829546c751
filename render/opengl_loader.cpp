// Finds out whether the display can do OpenGL, loads the matching build of the plug-in, and records the result.
#include "render/opengl_loader.h"

#include <optional>
#include <utility>

#include "include/internal/render_services.h"
#include "object_model/properties/record.h"
#include "object_model/values/owned_values.h"
#include "platform/core/core.h"
#include "platform/core/saturate.h"
#include "platform/window/screens.h"
#include "platform/window/x11/connection_state.h"

namespace {

constexpr char softwareSwitch[] = "UseMesaSoftwareOpenGL", detailId[] = "ZEVRA:qv:opengl";
constexpr char noLibrary[] = "Could not access OpenGL library",
               badInstallation[] = "OpenGL appears to be installed incorrectly.";

constexpr int openGLNever = 0;     // a value of OpenGLMode
constexpr int verboseRequest = 2;  // the lowest argument of OpenGLLoadStatus that turns messages on

bool probed = false;  // stays false after a probe that did not load the plug-in, so that the next request tries again
bool verboseLoad = false;
bool registered = false;
// Holds the outcome of the latest probe, and is true until one succeeds.
bool openGLUnavailable = true;
std::optional<int> modeBeforeFailure;  // OpenGLMode, while it is "never" only because of a failed probe

bool registerPlugIn(const char* name, bool reports) {
    bool failed = false;
    void* library = utLoadLibrary(name, &failed);
    if (failed) {
        if (reports)
            dqWarningMsgIdAndTxt(detailId,
                                 "Unable to load the OpenGL renderer due to the following error\n%s\n"
                                 "Tried loading oglrast shared object from: %s",
                                 utGetLibraryError(), name);
    } else if (void* entry = utFindSymbolInLibrary(library, "GLRenderEngineRegister")) {
        // The entry point registers the engine, whose code lies in the library, so this path must
        // not reach the unloading below.
        reinterpret_cast<void (*)()>(entry)();
        return true;  // the library stays until the process ends
    } else if (reports) {
        dqWarningMsgIdAndTxt(detailId, "Registration symbol for oglrast not found. \n%s", utGetLibraryError());
    }
    utUnloadLibrary(library);
    return false;
}

// The switch is read anew on each call, so a call after switchToSoftware picks the Mesa build.
bool load(bool reports) {
    const char* name = svIsFeatureEnabled(softwareSwitch) ? "oglrast_mesa.so" : "oglrast.so";
    if (reports) utPrintf("Attempting to load %s...\n", name);
    registered = registerPlugIn(name, reports);
    if (reports) utPrintf("Attempting to load %s...%s\n", name, registered ? "done" : "failed");
    return registered;
}

// Returns false if the software build is already chosen, or cannot be.
bool switchToSoftware(bool reports) {
    svFeatureEntry* software = svFindFeatureEntry(softwareSwitch);
    if (!software || software->value) return false;
    if (reports) utPrintf("Switching to Software OpenGL Rendering.\n");
    software->value = 1;
    return true;
}

void makePlugInVerbose() {
    if (svFeatureEntry* verbose = svFindFeatureEntry("OpenGLVerbose"))
        verbose->value = 1;
    else
        utPrintf("Cannot set feature OpenGLVerbose.\n");
}

// Returns what is wrong with the loaded plug-in, or null.
const char* checkCapabilities() {
    const svFeatureEntry* query = svFindFeatureEntry("GetOpenGLData");
    if (!query || !query->gateway) return noLibrary;
    dqArray_tag* output = nullptr;
    // ensureOpenGLEngine promises never to raise an error, so an exception from the plug-in
    // becomes a message here.
    try {
        query->gateway(1, &output, 0, nullptr);
    } catch (...) {
        return "Error occurred while loading OpenGL";
    }
    const ArrayPtr data(output);
    const dqArray_tag* field = dqIs(output, dqSTRUCT) ? dqFieldAt(output, 0, "MaxTextureSize") : nullptr;
    if (!dqHoldsNumbers(field) || dqHoldsNothing(field)) return badInstallation;
    const double size = dqFirstValue(field);
    // A size of 16384 passes, while 0, 1 and NaN do not.
    if (size > 1) return nullptr;
    if (verboseLoad)
        dqWarningMsgIdAndTxt(detailId, "OpenGL Context created, but MaxTextureSize is %d.\nDisabling OpenGL.",
                             qv::saturate<int>(size, 0));
    return badInstallation;
}

// While OpenGL is unavailable its name is hidden and stands for the Z-buffer engine, so a lookup
// by that name still gives an engine.
void publishAvailability(bool isAvailable) {
    openGLUnavailable = !isAvailable;
    utEnumEntry& name = rendererName(ENGINE_OPENGL);
    name.status = isAvailable ? qv::normal : qv::hidden;
    name.value = isAvailable ? ENGINE_OPENGL : ENGINE_ZBUFFER;

    svFeatureEntry* mode = svFindFeatureEntry("OpenGLMode");
    if (!mode || !mode->changed) return;
    if (!isAvailable) {
        // A second failure finds the mode already at "never" and must not overwrite what the first
        // one saved. Mode 1 is saved and set to 0, stays saved through further failures, and comes
        // back with the first success.
        if (mode->value != openGLNever) modeBeforeFailure = mode->value;
        mode->changed(mode->value = openGLNever);
    } else if (const auto before = std::exchange(modeBeforeFailure, std::nullopt);
               before && mode->value == openGLNever) {
        // Restored only if the mode is still "never"; a mode set in the meantime wins. The saved
        // value is dropped either way. A "never" that was there before any failure was not saved,
        // so it stays.
        mode->changed(mode->value = *before);
    }
}

// A null `problem` means that OpenGL can be used. The availability is published before the warning
// is given.
void finish(const char* problem) {
    publishAvailability(!problem);
    if (problem) dqWarningMsgIdAndTxt("qv:OpenGL", "%s", problem);
}

// Returns whether the plug-in was loaded, whatever its capabilities are.
bool probe(bool verbose) {
    const bool reports = verbose && verboseLoad;
    // Without a display no library is tried and no warning given. The result is false, so a later
    // request probes again.
    if (!ZJR_x_available() || !ZJR_AnyXActive()) {  // the first call opens the display
        publishAvailability(false);
        return false;
    }
    if (!ws_QueryXExtension(nullptr, "GLX")) {
        if (reports) utPrintf("Extension GLX does not exist.\n");
        // This has to come before the first load, which then already takes the software build.
        switchToSoftware(reports);
    }
    if (!load(reports)) {
        // If the software build was the one that just failed, switchToSoftware returns false and
        // nothing is loaded a second time.
        const bool isLoaded = switchToSoftware(reports) && load(reports);
        finish(isLoaded ? nullptr : noLibrary);
        return isLoaded;
    }
    if (verboseLoad) makePlugInVerbose();
    finish(checkCapabilities());
    // Also true if the capabilities were found wanting: the library is loaded and need not be
    // probed again, and openGLUnavailable carries the verdict.
    return true;
}

}  // namespace

bool ensureOpenGLEngine(bool verbose) {
    if (!probed) probed = probe(verbose);
    return !openGLUnavailable;
}

bool isOpenGLEngineLoaded() { return registered; }

bool OKToUseOpenGLOnMac(GObject_tag*) { return true; }

void openGLLoadStatusGateway(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    if (nrhs == 1 && !dqHoldsNothing(prhs[0]) && (dqHoldsNumbers(prhs[0]) || dqIs(prhs[0], dqLOGICAL))) {
        const double request = dqFirstValue(prhs[0]);
        // Set before the probe so that this very request already reports its steps. Nothing turns
        // it off again, so a later request of 1 reports as well.
        if (request >= verboseRequest) verboseLoad = true;
        // Any number but 0 loads. 0 cannot unload and only warns if the plug-in is there; an empty
        // or non-numeric argument is ignored.
        if (request != 0)
            ensureOpenGLEngine(true);
        else if (probed)
            dqWarningMsgIdAndTxt("ZEVRA:qv:OpenGL", "You cannot unload the OpenGL Libraries");
    }
    // A call with no argument returns the state even if no output was asked for, while one with an
    // argument returns it only on request.
    if (nlhs == 1 || nrhs == 0) plhs[0] = dqMakeDouble(probed);
}
