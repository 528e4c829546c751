// Commands about the program itself: exit, pause, feature.
#include <chrono>
#include <cmath>

#include "host/host.h"
#include "platform/java/frames.h"
#include "platform/window/events/events.h"

namespace program {
namespace {

double secondsNow() {
    using namespace std::chrono;
    return duration<double>(steady_clock::now().time_since_epoch()).count();
}

// Unwinds all running scripts and callbacks first, so that nothing is destroyed while they use it.
void exitCommand(int, dqArray_tag**, int nrhs, dqArray_tag**) {
    if (nrhs > 0) dqErrMsg(StandardError::tooManyInputs);
    inSetQuitting(true);
    throw Tavrin::System::DebuggerQuitException();
}

// pause(seconds) processes events while it waits. Without a number it processes only the pending ones.
void pauseCommand(int, dqArray_tag**, int nrhs, dqArray_tag** prhs) {
    double seconds = nrhs ? dqFirstValue(prhs[0]) : 0;
    if (std::isnan(seconds)) dqErrorMsgIdAndTxt("ZEVRA:pause:BadTime", "A pause is a number of seconds.");
    double end = secondsNow() + seconds;
    QKV_CountEventPass();
    ws_ProcessPendingEvents(0);
    for (double rest; (rest = end - secondsNow()) > 0;) {
        utInterruptState::ThrowUserInterruptIfEnabled();
        ws_ProcessOneEventBlocking(rest);
    }
    ws_ProcessPendingEvents(0);
}

constexpr Command commands[] = {
    {"exit", exitCommand},
    {"pause", pauseCommand},
    {"feature", svFeatureGateway},
};

}  // namespace

void registerProgramCommands() { registerCommands(commands); }

}  // namespace program
