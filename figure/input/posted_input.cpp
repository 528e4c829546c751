#include "figure/input/posted_input.h"

#include <vector>

#include "object_model/object_ref.h"
#include "platform/window/events/events.h"

namespace {

// Made on first use: modules fill it while the library loads.
std::vector<qv::PostedInputSlot::Receiver*>& receivers() {
    static std::vector<qv::PostedInputSlot::Receiver*> all;
    return all;
}

}  // namespace

qv::PostedInputSlot::PostedInputSlot(Receiver* receiver) { receivers().push_back(receiver); }

bool qvPostInput(double handle, const PostedInput& input) {
    const qv::ObjectRef object(static_cast<GObject_tag*>(handle2pointer(handle)));
    // A user acts on what is on the screen, so the peers are brought up to date and earlier input is handled first.
    if (object) ws_ProcessPendingEvents(0);
    for (auto* receive : receivers())
        if (object && receive(object.get(), input)) return true;
    return false;
}
