// Draws a line with the library alone, without the script host, and writes it as a picture and as a page: embed NAME
// writes NAME.png and NAME.pdf, and at its end NAME.log. With a display, embed NAME frames uses Java frames.
#include <cmath>
#include <cstdio>
#include <fstream>
#include <string>
#include <vector>

#include "include/figures.h"
#include "include/gateways.h"
#include "include/graphics_objects.h"
#include "include/library.h"
#include "include/plot_functions.h"
#include "include/property_access.h"
#include "include/root.h"
#include "include/value_conversions.h"
#include "platform/java/machine.h"
#include "platform/printing/print.h"
#include "platform/window/window.h"

namespace {

// The library leaves the end of the program alone: global objects are destroyed as usual.
struct Log {
    std::ofstream file;
    ~Log() { file << "ended\n"; }
} programLog;

dqArray_tag* call(dqGateway command, std::vector<dqArray_tag*> arguments) {
    dqArray_tag* result = nullptr;
    dqCallGateway(command, 1, &result, static_cast<int>(arguments.size()), arguments.data());
    return result;
}

void lineCommand(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    gsPlotFcn(nlhs, plhs, qv::lowLevelLine, nrhs, prhs);
}

dqArray_tag* row(int count, double (*valueAt)(double)) {
    dqArray_tag* values = dqCreateDoubleMatrix(1, count, 0);
    for (int i = 0; i < count; ++i) dqEditReals(values)[i] = valueAt(i / 10.0);
    return values;
}

// Without the first three steps, each new figure warns that something is missing.
void start(bool useFrames) {
    const std::string data = utGetLibraryFolder() + "/data";
    mdAddPath(data.c_str());
    java::setJar(data + "/zevra.jar");
    svGetRunMode().java = true;  // allowed, but loaded only for frames
    svGetRunMode().javaAWT = useFrames;
    inRegisterFunction("initprintexporttemplate", [](int, dqArray_tag**, int, dqArray_tag**) {});
    qvInitialize(1);
}

bool draw(const std::string& name) {
    const dqCallFrame frame;  // frees the arrays that are made below
    GObject_tag* figure = Matrix_to_GObject(call(qvFigure, {}));
    dqArray_tag* x = row(100, [](double t) { return t; });
    dqArray_tag* y = row(100, [](double t) { return std::sin(t); });
    GObject_tag* line = Matrix_to_GObject(call(lineCommand, {x, y, dqMakeText("Color"), dqMakeText("red")}));
    goSetDouble(line, "LineWidth", 3);
    commitAllDatabaseUpdates();

    zkrect all;
    wm_GetDrawableRect(gf_window(figure), &all);
    hcPrint(hoGetHandle(figure), "figure", (name + ".pdf").c_str(), "pdf");  // raises an error if it fails
    return wm_WritePng((name + ".png").c_str(), capturePixels(gf_window(figure), all).data(), all.right, all.bottom);
}

}  // namespace

int main(int argc, char** argv) {
    const std::string name = argc > 1 ? argv[1] : "embed";
    programLog.file.open(name + ".log");
    try {
        start(argc > 2 && std::string(argv[2]) == "frames");
        if (draw(name)) return 0;
        std::fprintf(stderr, "%s.png cannot be written\n", name.c_str());
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
    }
    return 1;
}
