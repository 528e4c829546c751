// A module that uses the library in a program that does not, as the modules of Python and Tcl do. See
// embedding_test.cpp.
#include <string>
#include <vector>

#include "include/figures.h"
#include "include/gateways.h"
#include "include/graphics_objects.h"
#include "include/library.h"
#include "include/root.h"
#include "include/value_conversions.h"
#include "platform/java/machine.h"
#include "platform/window/window.h"

static dqArray_tag* call(dqGateway command, std::vector<dqArray_tag*> arguments) {
    dqArray_tag* result = nullptr;
    dqCallGateway(command, 1, &result, static_cast<int>(arguments.size()), arguments.data());
    return result;
}

static void startLibrary() {
    const std::string data = utGetLibraryFolder() + "/data";
    mdAddPath(data.c_str());
    java::setJar(data + "/zevra.jar");
    svGetRunMode().java = true;
    inRegisterFunction("initprintexporttemplate", [](int, dqArray_tag**, int, dqArray_tag**) {});
    qvInitialize(1);
}

// Draws red glass on black in a new figure, and returns the pixel in its middle.
extern "C" uint32_t drawGlass(bool inFrame) {
    [[maybe_unused]] static const bool started = (startLibrary(), true);
    svGetRunMode().javaAWT = inFrame;
    const dqCallFrame frame;
    GObject_tag* figure = Matrix_to_GObject(call(qvFigure, {}));
    call(qvSurface, {dqMakeText("FaceColor"), dqMakeText("red"), dqMakeText("FaceAlpha"), dqMakeDouble(0.5),
                     dqMakeText("EdgeColor"), dqMakeText("none")});
    commitAllDatabaseUpdates();
    zkrect all;
    wm_GetDrawableRect(gf_window(figure), &all);
    return capturePixels(gf_window(figure), {all.bottom / 2, all.right / 2, all.bottom / 2 + 1, all.right / 2 + 1})
        .at(0);
}

extern "C" int32_t Java_Embedding_drawGlass(void* /*environment*/, void* /*itsClass*/, uint8_t inFrame) {
    return static_cast<int32_t>(drawGlass(inFrame));
}
