// Commands about the program itself: exit, pause, feature.
#include <cmath>

#include "host/host.h"
#include "platform/window/events/events.h"

namespace program {
namespace {

double secondsNow() {
    utClock clock = utWallClock();
    return ((clock.days * 24.0 + clock.hours) * 60 + clock.minutes) * 60 + clock.seconds;
}

// The program ends when everything that runs has ended: nothing is torn down under a callback.
void exitCommand(int, dqArray_tag**, int nrhs, dqArray_tag**) {
    if (nrhs > 0) dqErrMsg(StandardError::tooManyInputs);
    inSetQuitting(true);
    throw Tavrin::System::DebuggerQuitException();
}

// pause(seconds) lets events happen meanwhile; without a number it lets pending ones happen.
void pauseCommand(int, dqArray_tag**, int nrhs, dqArray_tag** prhs) {
    double seconds = nrhs ? dqFirstValue(prhs[0]) : 0;
    if (std::isnan(seconds)) dqErrorMsgIdAndTxt("ZEVRA:pause:BadTime", "A pause is a number of seconds.");
    double end = secondsNow() + seconds;
    ws_ProcessPendingEvents(0);
    for (double rest; (rest = end - secondsNow()) > 0;) {
        utInterruptState::ThrowUserInterruptIfEnabled();
        if (inIsDebuggerQuit()) throw Tavrin::System::DebuggerQuitException();
        if (rest > 0.1)
            ws_ProcessOneEventBlocking();
        else
            svSleep(rest);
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
