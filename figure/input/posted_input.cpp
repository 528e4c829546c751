#include "figure/input/posted_input.h"

#include <vector>

#include "include/property_access.h"
#include "object_model/object_ref.h"
#include "platform/core/exceptions.h"
#include "platform/window/events/events.h"

namespace {

// Made on first use: modules fill it while the library loads.
std::vector<qv::PostedInputSlot::Receiver*>& receivers() {
    static std::vector<qv::PostedInputSlot::Receiver*> all;
    return all;
}

// As far as the properties tell
bool isReachable(GObject_tag* object) {
    constexpr int on = 1;
    if (goGetInt(object, "Enable") != on) return false;
    for (GObject_tag* at = object; at && at->classId != UICONTEXTMENU_object; at = ggo_parent(at)) {
        if (!at->visible) return false;
        if (at->classId == UIMENU_object && goGetInt(at, "Enable") != on) return false;
    }
    return true;
}

bool deliver(const qv::ObjectRef& object, const PostedInput& input) {
    for (auto* receive : receivers())
        if (object && receive(object.get(), input)) return true;
    return false;
}

bool deliverIfReady(const qv::ObjectRef& object, const PostedInput& input) {
    if (!object || !isReachable(object.get())) return false;
    try {
        return deliver(object, input);
    } catch (const Tavrin::QException&) {
        return false;  // a list may not have that entry yet
    }
}

}  // namespace

qv::PostedInputSlot::PostedInputSlot(Receiver* receiver) { receivers().push_back(receiver); }

bool qvPostInput(double handle, const PostedInput& input) {
    const qv::ObjectRef object(static_cast<GObject_tag*>(handle2pointer(handle)));
    if (!object) return false;
    ws_ProcessExposeEvents();  // a user acts on what is on the screen, so the peers are brought up to date
    if (deliverIfReady(object, input)) return true;
    // The callbacks of earlier input may be what makes the object ready. Otherwise they must not run here: the first
    // one may be waiting for this input.
    ws_ProcessPendingEvents(0);
    return deliver(object, input);
}
