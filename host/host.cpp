/*
 * Brings the library up for the program, runs code at the user's outermost level, and wraps
 * library calls for the files that define commands. start sets the warning hook, the search path
 * and the signal handlers before it registers the commands. runAndReport turns what is thrown into
 * printed text and a bool; showFigures, handleEvent and requestExit run their work through it by
 * way of runOutermost. The SIGINT handler merely sets the pending flag, which the loop in
 * showFigures tests and handleEvent clears once a callback has used it up. Command code reaches
 * library functions by name through call, on which number, getProperty and handleValue build.
 */
#include "host/host.h"

#include <signal.h>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <vector>

#include "include/dictionary_objects.h"
#include "include/value_conversions.h"
#include "platform/core/error_advice.h"
#include "platform/core/script/error_place.h"
#include "platform/java/machine.h"
#include "platform/window/window.h"

namespace program {
namespace {

void printWarning(const char* identifier, const char* text) {
    // An empty identifier drops its colon too, which leaves "warning: text".
    utPrintError("warning: %s%s%s\n", identifier, *identifier ? ": " : "", text);
}

void addDataFolder() {
    const std::string folder = utGetLibraryFolder() + "/data";
    mdAddPath(folder.c_str());
    java::setJar(folder + "/zevra.jar");  // not through the path, which holds the current folder
}

// Returns the visible figures, also without a display, including those whose handles are hidden.
std::vector<double> shownFigures() {
    std::vector<double> figures;
    auto* proxy = gui_objects::WindowProxyRegistry::Find(WINOBJ_FIGURE);
    for (WinRec* window : openWindows())
        if (proxy && wm_IsWindowShowing(window)) figures.push_back(proxy->WinRecToHandle(window));
    // Sorted by handle, so that the numbers in writeFigures' file names follow the figures'
    // handles and not the order of the windows.
    std::sort(figures.begin(), figures.end());
    return figures;
}

void writeFigures(const std::string& name) {
    const std::vector<double> figures = shownFigures();
    for (size_t i = 0; i < figures.size(); ++i) {
        // A single figure keeps the plain name: "plot" gives plot.png, while two figures give
        // plot1.png and plot2.png.
        std::string file = name + (figures.size() > 1 ? std::to_string(i + 1) : "") + ".png";
        call("savepng", {dqMakeDouble(figures[i]), dqMakeText(file.c_str())}, 0);
        // Printed after savepng has returned, so a file whose writing raised an error is not
        // listed.
        utPrintf("%s\n", file.c_str());
    }
}

}  // namespace

void start(Java java) {
    dqSetWarningHook(printWarning);
    addDataFolder();  // first, or a stray FigureToolBar.fig in the current folder would run its callbacks
    mdAddPath(".");
    svGetRunMode().java = java == Java::allowed;  // the machine is loaded only when it is needed
    // The braces clear the flags, so SA_RESTART is off and a blocking system call that SIGINT
    // breaks off returns with EINTR instead of starting again.
    struct sigaction action {};
    action.sa_handler = [](int) { utSetInterruptPending(1); };
    sigaction(SIGINT, &action, nullptr);
    action.sa_handler = [](int) {};  // a write beyond the limit for files then fails, and the command reports it
    sigaction(SIGXFSZ, &action, nullptr);

    startLibrary();
    registerFigureCommands();
    registerFigureFileCommands();
    registerInputCommands();
    registerJavaCommands();
    registerPictureCommands();
    registerPlacementCommand();
    registerProgramCommands();
    registerSeriesCommands();
    registerSubplotCommand();
}

void printError(const std::exception& error) {
    // Flushed first, so that output printed before the error also appears before it when both
    // streams go to one place.
    fflush(stdout);
    const auto* known = dynamic_cast<const Tavrin::QException*>(&error);
    const char* identifier = known ? known->identifier() : "";
    fprintf(stderr, "error: %s%s%s\n", identifier, *identifier ? ": " : "", dqReportOf(error.what()).c_str());
}

bool runAndReport(void (*call)(void*), void* context) {
    try {
        // Two levels are needed, because the handlers of a try block do not catch what one of them
        // throws. The inner one lets dqThrowHostError raise the current exception again, and the
        // outer ones sort the result. On a throw the frame is destroyed before the inner handler
        // begins.
        try {
            dqCallFrame frame;
            call(context);
            return true;
        } catch (...) {
            dqThrowHostError();
        }
    } catch (const Tavrin::System::DebuggerQuitException&) {
        return true;  // after `exit`; the caller checks inIsDebuggerQuit()
    } catch (const Tavrin::System::InterruptException&) {
        utHandlePendingInterrupt();
        utClearInterruptHandled();
        fflush(stdout);
        fprintf(stderr, "interrupted\n");
    } catch (const std::exception& error) {
        printError(error);
        if (const std::string place = script::errorPlace(); !place.empty()) fprintf(stderr, "  in %s\n", place.c_str());
    }
    return false;
}

bool requestExit() {
    inSetQuitting(false);  // closing may run callbacks
    // Stays false if the handlers end in an error, which then counts as a refusal.
    bool agreed = false;
    runOutermost([&] { agreed = ShutdownRegistry::requestExit(); });
    return agreed;
}

void handleEvent() {
    runOutermost([] { ws_ProcessOneEventBlocking(); });
    // An interrupt that no callback has handled stays pending and ends the loop in showFigures.
    // One that was handled is cleared in both flags, so the loop goes on.
    if (!utIsInterruptHandled()) return;
    utSetInterruptPending(0);
    utClearInterruptHandled();
}

bool showFigures(const std::string& name) {
    // Draws first, so that an error in drawing is reported before anything is shown or written.
    if (!runOutermost([] { call("drawnow", {}, 0); })) return false;
    if (!wm_GetWindowsShowing(nullptr)) return runOutermost([&] { writeFigures(name); });
    // Ends when the last visible figure is gone, on an interrupt or after `exit`. Errors in
    // callbacks are printed by handleEvent's runOutermost and do not change the result.
    while (wm_GetWindowsShowing(nullptr) && !shownFigures().empty() && !utIsInterruptPending() && !inIsDebuggerQuit())
        handleEvent();
    return true;
}

std::string text(const dqArray_tag* a) {
    char* characters = dqArrayToString(a);
    std::string result = characters ? characters : "";
    dqFree(characters);
    return result;
}

dqArray_tag* call(const char* function, std::initializer_list<dqArray_tag*> arguments, int outputs) {
    // A copy, because the elements of an initializer_list are const and inCallFcn takes a pointer
    // to ones it may change.
    std::vector<dqArray_tag*> inputs(arguments);
    // There is room for one result, so outputs must be 0 or 1. It stays null if the call sets
    // nothing.
    dqArray_tag* output = nullptr;
    inCallFcn(outputs, &output, int(inputs.size()), inputs.data(), function);
    return output;
}

double firstNumber(const dqArray_tag* a) {
    return dqFirstValue(dqToFullDouble(const_cast<dqArray_tag*>(a)));  // only read here
}

double number(const char* function, std::initializer_list<dqArray_tag*> arguments) {
    return firstNumber(call(function, arguments));
}

dqArray_tag* getProperty(double handle, const char* name) {
    return call("get", {dqMakeDouble(handle), dqMakeText(name)});
}

dqArray_tag* handleValue(double handle) {
    dqArray_tag* value = dqMakeDouble(handle);
    return objectToHandleArray(number("ishandle", {value}) != 0 ? Matrix_to_GObject(value) : nullptr);
}

}  // namespace program
