// A plug-in without a context. FAKE_ANSWER selects what its "GetOpenGLData" does.
#include <cstdlib>
#include <string>

#include "include/render_engine.h"
#include "platform/core/core.h"

// Read anew at each call, so a test may change it in between. The variable must be set, as a
// string cannot be made from a null pointer.
static std::string answer() { return std::getenv("FAKE_ANSWER"); }

// Besides the named answers, FAKE_ANSWER may be a number, which becomes MaxTextureSize. With
// "nothing" the output stays unassigned.
static void getData(int, dqArray_tag** plhs, int, dqArray_tag**) {
    if (answer() == "error") dqErrorMsgIdAndTxt("fake:error", "no data");
    if (answer() == "nothing") return;
    plhs[0] = dqMakeStruct(1, 1, 0, nullptr);
    if (answer() == "no_field") return;
    dqPutInField(plhs[0], 0, "MaxTextureSize",
                 answer() == "text"    ? dqMakeText("big")
                 : answer() == "empty" ? dqCreateDoubleMatrix(0, 0, 0)
                                       : dqMakeDouble(std::stod(answer())));
}

// Registers an engine that creates nothing and declines every figure. With "no_switch" the data
// query is not registered at all.
extern "C" void GLRenderEngineRegister() {
    RenderEngineRegister(
        ENGINE_OPENGL, [](GObject_tag*) -> RenderEngine_tag* { return nullptr; },
        [](GObject_tag*, const FigureRenderCensus*) { return false; });
    if (answer() != "no_switch") svRegisterFeature("GetOpenGLData", 0, nullptr, getData);
}
