// The event queue: adding and removing entries. x11/event_loop.cpp delivers them.
#include "platform/window/events/queue.h"

#include <algorithm>
#include <deque>
#include <variant>

#include "platform/window/display_link.h"
#include "platform/window/window_proxies.h"
#include "platform/window/window_state.h"

namespace {

struct UserEvent {
    int id;
    intptr_t argument;
};
// The owner is only compared, by forgetCallsOf, and not used as an object here.
struct Call {
    std::function<void()> run;
    const void* owner;
};
// Numbers never fall from front to back: new entries go to the end with the next number, and those
// put back stand in front with 0. deliverNext and deliverNewerThan depend on this.
struct Entry {
    uint64_t number;  // in order of arrival; put back at the front: 0
    std::variant<UI_EventRecord, UserEvent, Call> what;
    bool fromDevice = false;
};

// Allocated once and not freed, so that code which runs while the program exits can still use it.
std::deque<Entry>& queue() {
    static auto& entries = *new std::deque<Entry>;
    return entries;
}
uint64_t lastNumber = 0;

std::vector<void (*)(intptr_t)>& userHandlers() {
    static auto& handlers = *new std::vector<void (*)(intptr_t)>;
    return handlers;
}

int entriesRunning = 0;  // each may handle further events

void run(Entry& entry) {
    // The destructor lowers the count even if a handler throws; otherwise KeysForText would
    // compare its depth with a wrong number.
    struct Running {
        Running() { ++entriesRunning; }
        ~Running() { --entriesRunning; }
    } const running;
    if (auto* event = std::get_if<UI_EventRecord>(&entry.what)) {
        // An event that was put back was recorded already, and its release may have arrived since.
        if (entry.number != 0) notePointer(*event);
        dispatchEvent(*event);
    } else if (const auto* user = std::get_if<UserEvent>(&entry.what)) {
        // The index needs no check, because ws_PostUserEvent lets only known ids in. A null
        // handler has done its work by waking the loop.
        if (const auto handler = userHandlers()[user->id]) handler(user->argument);
    } else {
        std::get<Call>(entry.what).run();
    }
}

// Pointer motion and key repeats arrive faster than figures are drawn. Only the last of several in a row is kept;
// otherwise a figure would keep reacting long after the user has stopped.
bool takesPlaceOf(const UI_EventRecord& last, const UI_EventRecord& event) {
    if (last.getType() != event.getType() || last.getWinRec() != event.getWinRec()) return false;
    const UI_EventRecord::Details &before = last.details(), &now = event.details();
    // Keys without a key code have -1 and are not merged. A change of modifiers between two
    // presses also keeps both.
    const bool repeats = event.getType() == UIEV_KEY_DOWN && now.keyCode >= 0 && now.keyCode == before.keyCode &&
                         now.keyChar == before.keyChar && now.modifiers == before.modifiers;
    return event.getType() == UIEV_MOTION || repeats;
}

}  // namespace

// Events without a native event are all kept, even several motions in a row.
void queueEvent(UI_EventRecord event) {
    if (event.nativeEvent()) return queueDeviceEvent(std::move(event));
    queue().push_back({++lastNumber, std::move(event)});
}
// Only the last entry can be replaced. Motions to 10, 20 and 30 in a row leave the one to 30, but
// a press or a posted call between two motions keeps both.
void queueDeviceEvent(UI_EventRecord event) {
    if (!queue().empty() && queue().back().fromDevice)
        if (const auto* last = std::get_if<UI_EventRecord>(&queue().back().what); last && takesPlaceOf(*last, event))
            queue().pop_back();
    // A replacement gets a new number, so a pass whose limit was taken earlier leaves it for the
    // next one.
    queue().push_back({++lastNumber, std::move(event), true});
}
void queueCall(std::function<void()> call, const void* owner) {
    queue().push_back({++lastNumber, Call{std::move(call), owner}});
}

static void confirmTypingEverywhere() {
    if (fireTypingInFrames) fireTypingInFrames();
    confirmTyping();
}
void ws_InjectEvent(const UI_EventRecord& event) {
    // Done before the event is queued, so that whatever this adds to the queue is delivered ahead
    // of it.
    if (comesAfterTyping(event)) confirmTypingEverywhere();
    queueEvent(event);
}
void confirmTypingOnLostDisplay() {
    if (!noticeLoss()) return;
    confirmTypingEverywhere();
    // The program may end before the next pass, and all that its user did before the loss still counts.
    const uint64_t last = newestEntry();
    // A press that someone waits for stays in the queue, since the wait takes it without delivery.
    while (!(isPressAwaited() && pressComesNext()) && deliverNext(last)) {
    }
}

void remember_event(UI_EventRecord* event) {
    if (!event) return;
    // Inserted after the events that were put back earlier, so that a press stays ahead of its release.
    const auto place = std::find_if(queue().begin(), queue().end(), [](const Entry& entry) { return entry.number; });
    // The queue gets a copy. With 0 as its number the event passes any limit of deliverNext.
    // Putting back a press and then its release ahead of entry 7 gives press, release, 7.
    queue().insert(place, {0, *event});
}

// The id is the index of the handler. Handlers are not removed, so an id stays valid.
int ws_CreateUserEvent(void (*handler)(intptr_t)) {
    userHandlers().push_back(handler);
    return static_cast<int>(userHandlers().size()) - 1;
}
void ws_PostUserEvent(int id, intptr_t argument) {
    if (id >= 0 && id < static_cast<int>(userHandlers().size()))
        queue().push_back({++lastNumber, UserEvent{id, argument}});
}

bool queueIsEmpty() { return queue().empty(); }
// The number given out last, even if its entry has been delivered or removed since.
uint64_t newestEntry() { return lastNumber; }

bool deliverNext(uint64_t upTo) {
    if (queue().empty() || queue().front().number > upTo) return false;
    // Taken out before it runs, because its handler may itself add, remove or deliver entries.
    Entry entry = std::move(queue().front());
    queue().pop_front();
    ws_RunHandler([&] { run(entry); });
    return true;
}

// With 0, 11, 13 and 14 in the queue and 12 as the number, 13 and 14 run while 0 and 11 stay. The
// newer ones leave the queue first, so entries that their handlers add are not part of this call.
void deliverNewerThan(uint64_t number) {
    const auto first = std::ranges::find_if(queue(), [number](const Entry& entry) { return entry.number > number; });
    std::vector<Entry> newer(std::make_move_iterator(first), std::make_move_iterator(queue().end()));
    queue().erase(first, queue().end());
    for (Entry& entry : newer) ws_RunHandler([&] { run(entry); });
}

// Null also when a user event or a call comes next, so the tests built on this do not look past
// it.
static const UI_EventRecord* nextEvent() {
    return queue().empty() ? nullptr : std::get_if<UI_EventRecord>(&queue().front().what);
}
bool geometryComesNext() { return nextEvent() && nextEvent()->getType() == UIEV_GEOMETRY; }
bool isPress(const UI_EventRecord& event) {
    return event.getType() == UIEV_BUTTON_DOWN || event.getType() == UIEV_KEY_DOWN;
}
bool comesAfterTyping(const UI_EventRecord& event) {
    const int type = event.getType();
    return isPress(event) || type == UIEV_SCROLL || type == UIEV_ACCELERATOR || type == UIEV_CLOSE;
}
bool pressComesNext() { return nextEvent() && isPress(*nextEvent()); }

std::optional<UI_EventRecord> takeEvent(const std::function<bool(const UI_EventRecord&)>& wanted) {
    for (auto entry = queue().begin(); entry != queue().end(); ++entry)
        if (auto* event = std::get_if<UI_EventRecord>(&entry->what); event && wanted(*event)) {
            // Moved out before erase destroys it. The loop must end here, since erase makes its
            // iterator invalid.
            UI_EventRecord taken = std::move(*event);
            queue().erase(entry);
            return taken;
        }
    return std::nullopt;
}

void forgetCallsOf(const void* owner) {
    std::erase_if(queue(), [&](const Entry& entry) {
        const auto* call = std::get_if<Call>(&entry.what);
        return call && call->owner == owner;
    });
}

void forgetEventsOf(const WinRec* window) {
    std::erase_if(queue(), [&](const Entry& entry) {
        const auto* event = std::get_if<UI_EventRecord>(&entry.what);
        return event && event->getWinRec() == window;
    });
    // Keys that were set aside for the window are no longer in the queue and need their own
    // removal.
    KeysForText::forget(window);
}

PointerState& pointerState() {
    static PointerState state;
    return state;
}

void notePointer(const UI_EventRecord& event) {
    const int type = event.getType();
    // The range covers press, release, motion and scroll, whose type numbers are 3 to 6. The
    // window must be alive because its position is read next.
    if (type < UIEV_BUTTON_DOWN || type > UIEV_SCROLL || !isLiveWindow(event.getWinRec())) return;
    const zkrect& place = event.getWinRec()->geometry.inner;
    PointerState& pointer = pointerState();
    pointer.x = place.left + event.details().x;
    pointer.y = place.top + event.details().y;
    // Each button has its own bit: 1 and 3 held give 2 + 8 = 10, and releasing 1 leaves 8. The
    // mask keeps the shift below 32.
    const unsigned button = 1u << (event.details().button & 31);
    if (type == UIEV_BUTTON_DOWN)
        pointer.buttons |= button;
    else if (type == UIEV_BUTTON_UP)
        pointer.buttons &= ~button;
}

// Head of a chain that runs through outer_ to the older objects. They must end in the reverse
// order of their creation, since each destructor makes its outer one the head again.
static KeysForText* innermostKeys = nullptr;
KeysForText::KeysForText(WinRec* window)
    : window_(window), depth_(entriesRunning), outer_(std::exchange(innermostKeys, this)) {}
// Keys that nobody took go back to the front of the queue in the order they came, unless the
// window is gone.
KeysForText::~KeysForText() {
    innermostKeys = outer_;
    if (isLiveWindow(window_))
        for (UI_EventRecord& key : keys_) remember_event(&key);
}
bool KeysForText::keep(const UI_EventRecord& event) {
    const bool isKey = event.getType() == UIEV_KEY_DOWN || event.getType() == UIEV_KEY_UP;
    KeysForText* keys = innermostKeys;
    // A callback that runs meanwhile may wait for a key itself.
    if (!isKey || !keys || keys->window_ != event.getWinRec() || entriesRunning > keys->depth_ + 1) return false;
    keys->keys_.push_back(event);
    return true;
}
void KeysForText::forget(const WinRec* window) {
    for (KeysForText* keys = innermostKeys; keys; keys = keys->outer_)
        if (keys->window_ == window) keys->keys_.clear();
}
// Leaves the list empty, so the destructor does not put back keys that were taken.
std::vector<UI_EventRecord> KeysForText::take() {
    return innermostKeys ? std::exchange(innermostKeys->keys_, {}) : std::vector<UI_EventRecord>();
}
