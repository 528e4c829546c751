// drawnow: draws what is pending and handles waiting events. Also nodynamics, which has no effect on these windows.
#include <string_view>

#include "figure/drawing/drawing.h"
#include "include/internal/root_services.h"
#include "object_model/gateways/gateways.h"
#include "object_model/startup/library_startup.h"
#include "platform/core/saturate.h"
#include "platform/java/frames.h"

using qv::ObjectRef;

namespace {

// Reads the options of drawnow into a Request and carries it out. Without options, handleEvents
// runs the event loop that waits for windows. Otherwise updates are committed first, then pending
// drawing is discarded and events are handled, or exposes are processed. Callbacks run by the
// events can come back into qvDrawnow, which is why handleEvents counts its depth.
struct Request {
    bool expose = false, update = false, discard = false;
    int eventLimit = -1;  // passed on to the event loop
};

Request requestFrom(int count, dqArray_tag** arguments) {
    Request request;
    for (int i = 0; i < count; ++i) {
        // A number is taken as the event limit only while this feature is on. Otherwise it is read
        // as an option like any other argument.
        if (inGetFeatureFreeze() && dqHoldsNumbers(arguments[i])) {
            request.eventLimit = qv::saturate<int>(dqFirstValue(arguments[i]), -1);
            continue;
        }
        const std::string option = qv::textOf(arguments[i]);
        // The order of the options matters: after "discard", the other two are unknown options.
        // "expose" before "discard" gets the error below, while "update" before "discard" is
        // accepted and does both.
        if (option == "discard")
            request.discard = true;
        else if (option == "expose" && !request.discard)
            request.expose = true;
        else if (option == "update" && !request.discard)
            request.update = true;
        else
            dqErrMsg(StandardError::unknownOption);
    }
    if (request.expose && request.discard)
        dqErrorMsgIdAndTxt("ZEVRA:Figure:drawnow", "The 'expose' and 'discard' options cannot be used together.");
    return request;
}

// Callbacks may call drawnow again. Beyond some depth only exposes are handled, so that the recursion ends.
void handleEvents(void (*process)(int, int), int limit) {
    constexpr int deepest = 7;
    static int depth = 0;
    // The destructor lowers the count even when a callback throws. Calls nested up to 7 deep run
    // the given loop, and the eighth handles exposes only.
    struct Level {
        Level() { ++depth; }
        ~Level() { --depth; }
    } const level;
    QKV_CountEventPass();
    if (depth > deepest)
        ws_ProcessExposeEvents();
    else
        process(0, limit);
}

void discardDrawing() {
    for (const ObjectRef& figure : allFigures()) {
        if (!gf_window(figure.get())) continue;
        transformTreeDiscard(figure.get());
        // The window is fetched again because discarding the transforms may have taken it away.
        WinRec* window = gf_window(figure.get());
        if (!window) continue;
        wm_SetExposePending(window, 0);
        // The region is destroyed and the figure's pointer to it cleared together, so that nothing
        // refers to it afterwards.
        wm_DestroyClipRegion(window, gf_InvalidRegion(figure.get()));
        sf_InvalidRegion(figure.get(), nullptr);
    }
}

void qvDrawnow(int nlhs, dqArray_tag**, int nrhs, dqArray_tag** prhs) {
    // Checked ahead of runGateway, so a call with wrong counts is reported before a waiting
    // interrupt is.
    qv::checkArgumentCounts({.maxOutputs = 0, .maxInputs = 2}, nlhs, nrhs);
    utInterruptState::ThrowUserInterruptIfEnabled();
    qv::runGateway({.maxOutputs = 0, .maxInputs = 2}, nlhs, nrhs, [&] {
        const Request request = requestFrom(nrhs, prhs);
        // This leaves only the lambda. The interrupt check at the end of qvDrawnow still runs.
        if (!request.expose && !request.update && !request.discard)
            return handleEvents(ws_ProcessPendingEventsWaitForWindows, request.eventLimit);
        if (request.update) commitAllDatabaseUpdates();
        if (request.discard) {
            discardDrawing();
            handleEvents(ws_ProcessPendingEvents, request.eventLimit);
        }
        if (request.expose) ws_ProcessExposeEvents();
    });
    utInterruptState::ThrowUserInterruptIfEnabled();
}

void figureNoDynamicsBuiltin(int, dqArray_tag**, int, dqArray_tag**) {
    const utInterruptMode deferred(0);
    no_dynamics(gf_window(currentFigureForCommand()));
}

const qv::GatewaySlot slots[] = {{"drawnow", qvDrawnow}, {"nodynamics", figureNoDynamicsBuiltin}};

}  // namespace
