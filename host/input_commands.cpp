// post: adds input to a figure's event queue, or sends it to the widget of another object. For examples and tests.
#include <algorithm>
#include <cmath>

#include "host/host.h"
#include "host/windows_of_figures.h"
#include "include/posted_input.h"
#include "platform/window/window.h"
#include "platform/window/x11/key_codes.h"

namespace program {
namespace {

// What the post functions share, filled once by postCommand. The window is null for input that
// goes to a peer, and detail points into the command's arguments, so a Posted must not outlive the
// call.
struct Posted {
    WinRec* window;
    const dqArray_tag* detail;  // third argument, null when there is none
    int modifiers;              // held down
    std::string selection;      // SelectionType that a press shall have
};

struct Named {
    const char* name;
    int value;
};
// Compares whole names, with case, and returns null when none fits, so that each caller can raise
// an error in its own words.
template <size_t N>
const Named* findNamed(const Named (&rows)[N], const std::string& name) {
    const Named* found = std::find_if(rows, rows + N, [&](const Named& row) { return name == row.name; });
    return found == rows + N ? nullptr : found;
}

constexpr Named modifierNames[] = {{"shift", MOD_SHIFT}, {"control", MOD_CONTROL}, {"alt", MOD_ALT}};

int modifiersFrom(const dqArray_tag* names) {
    int modifiers = 0;
    for (int i = 0; i < dqCount(names); ++i) {
        const Named* found = findNamed(modifierNames, text(dqCellAt(names, i)));
        if (!found) dqErrorMsgIdAndTxt("ZEVRA:post:BadModifier", "Modifiers are 'shift', 'control' and 'alt'.");
        // Combined as bits, so order and repeats do not matter: {'shift', 'alt'} gives MOD_SHIFT |
        // MOD_ALT, and an empty cell gives 0.
        modifiers |= found->value;
    }
    return modifiers;
}

std::pair<double, double> twoNumbers(const Posted& posted) {
    constexpr double farthest = 32000;  // window coordinates have 16 bits
    const double* values = dqReals(posted.detail);
    // The comparisons are negated so that NaN is refused as well, since every comparison with it
    // is false. The limit itself is out: 31999 passes, 32000 does not.
    if (!values || dqCount(posted.detail) != 2 || !(std::abs(values[0]) < farthest) ||
        !(std::abs(values[1]) < farthest))
        dqErrorMsgIdAndTxt("ZEVRA:post:BadArgument", "Two numbers are expected: [x y] or [width height].");
    return {values[0], values[1]};
}

// Window pixels from a point as the figure's CurrentPoint gives it: from the lower left, counted from 1.
std::pair<int, int> pointFrom(const Posted& posted) {
    auto [x, y] = twoNumbers(posted);
    zkrect rect;
    wm_GetWindowRect(posted.window, &rect);
    // Fractions are cut off, x starts at 0 and y is turned over. In a window 400 pixels high, [1
    // 1] becomes (0, 399), the lowest row, and [1 400] becomes (0, 0).
    return {int(x) - 1, rect.bottom - rect.top - int(y)};
}

// The name is null for a key that keyFrom makes from a single character, so use it just for
// searching the table.
struct Key {
    const char* name;
    int code, character;
};
// Keys without a character of their own, under the names that a figure's key events have for them.
constexpr Key namedKeys[] = {
    {"escape", 36, 27},   {"f1", 37, 0},        {"leftarrow", 78, 0}, {"rightarrow", 79, 0}, {"uparrow", 80, 0},
    {"downarrow", 81, 0}, {"home", 82, 0},      {"end", 83, 0},       {"delete", 84, 127},   {"pageup", 85, 0},
    {"pagedown", 86, 0},  {"backspace", 92, 8}, {"tab", 93, 9},       {"return", 95, 13},    {"shift", 97, 0},
    {"control", 99, 0},   {"alt", 100, 0},
};

Key keyFrom(const Posted& posted) {
    std::string name = text(posted.detail);
    Key key{};
    // A name of one byte stands for itself, and its key code is looked up. Everything else must be
    // in namedKeys, so an empty name ends in the error below.
    if (name.size() == 1) {
        key = {nullptr, keyCodeOf(static_cast<unsigned char>(name[0])), static_cast<unsigned char>(name[0])};
    } else {
        auto found =
            std::find_if(std::begin(namedKeys), std::end(namedKeys), [&](const Key& row) { return name == row.name; });
        if (found == std::end(namedKeys))
            dqErrorMsgIdAndTxt("ZEVRA:post:BadKey", "There is no key '%s'.", name.c_str());
        key = *found;
    }
    return key;
}

void postKey(const Posted& posted) {
    // An unknown key raises its error here, before anything is queued, so no press is left without
    // its release.
    const Key key = keyFrom(posted);
    UI_EventRecord down(posted.window), up(posted.window);
    down.initializeKeyDown(key.code, key.character, posted.modifiers);
    up.initializeKeyUp(key.code, key.character, posted.modifiers);
    ws_InjectEvent(down);
    ws_InjectEvent(up);
}

// The button that gives a press the wanted SelectionType.
int buttonOf(const Posted& posted) {
    constexpr int left = 1, middle = 2, right = 3;
    // The empty name is the case without a selection argument. "open" shares the left button with
    // "normal"; postPress tells them apart.
    constexpr Named buttons[] = {{"", left}, {"normal", left}, {"open", left}, {"extend", middle}, {"alt", right}};
    const Named* found = findNamed(buttons, posted.selection);
    if (!found) dqErrorMsgIdAndTxt("ZEVRA:post:BadSelection", "A selection is 'normal', 'extend', 'alt' or 'open'.");
    return found->value;
}
void postPress(const Posted& posted) {
    auto [x, y] = pointFrom(posted);
    UI_EventRecord event(posted.window);
    // The last argument is true for "open" alone, the one thing that sets it apart from a "normal"
    // press.
    event.initializeButtonDown(buttonOf(posted), x, y, posted.modifiers, posted.selection == "open");
    ws_InjectEvent(event);
}
void postRelease(const Posted& posted) {
    auto [x, y] = pointFrom(posted);
    UI_EventRecord event(posted.window);
    event.initializeButtonUp(buttonOf(posted), x, y, posted.modifiers);
    ws_InjectEvent(event);
}
void postClick(const Posted& posted) {
    // A wrong point or selection raises its error in postPress before that queues its event, so a
    // click is queued whole or not at all.
    postPress(posted);
    postRelease(posted);
}
void postMotion(const Posted& posted) {
    auto [x, y] = pointFrom(posted);
    UI_EventRecord event(posted.window);
    // Button 0 is none of the three that buttonOf gives; a selection passed with a motion has no
    // effect.
    event.initializeButtonMotion(0, x, y, posted.modifiers);
    ws_InjectEvent(event);
}
void postScroll(const Posted& posted) {
    constexpr int mostNotches = 1000, linesPerNotch = 3;
    double count = dqFirstValue(posted.detail);
    // Negated like the test in twoNumbers, so that NaN is refused too. The sign is kept and a
    // fraction is cut off below: 2.7 scrolls by 2, and -0.5 by 0.
    if (!(std::abs(count) < mostNotches))
        dqErrorMsgIdAndTxt("ZEVRA:post:BadArgument", "The count of a scroll is a number.");
    zkrect rect;
    wm_GetWindowRect(posted.window, &rect);
    UI_EventRecord event(posted.window);
    // The wheel turns over the middle of the window, as no point is passed: at (280, 210) in a
    // window of 560 by 420.
    event.initializeScrollWheel((rect.right - rect.left) / 2, (rect.bottom - rect.top) / 2, posted.modifiers,
                                int(count), linesPerNotch);
    ws_InjectEvent(event);
}
void postResize(const Posted& posted) {
    auto [width, height] = twoNumbers(posted);
    zkrect rect;
    wm_GetWindowRect(posted.window, &rect);
    // The upper left corner stays where it is. With left at 100, a width of 560 puts right at 660.
    // The window is not resized here; the new rectangle travels in the event.
    rect.right = rect.left + int(width);
    rect.bottom = rect.top + int(height);
    UI_EventRecord event(posted.window);
    event.initializeGeometry(&rect);
    ws_InjectEvent(event);
}
void postClose(const Posted& posted) {
    UI_EventRecord event(posted.window);
    event.initializeWindowEvent(UIEV_CLOSE);
    ws_InjectEvent(event);
}

// postCommand looks the kind up here. A new kind that needs nothing beyond Posted takes one
// function and one row.
constexpr struct {
    const char* name;
    void (*post)(const Posted&);
} kinds[] = {
    {"key", postKey},       {"click", postClick},   {"press", postPress},   {"release", postRelease},
    {"motion", postMotion}, {"scroll", postScroll}, {"resize", postResize}, {"close", postClose},
};

void deliver(double handle, const PostedInput& input) {
    if (!qvPostInput(handle, input))
        dqErrorMsgIdAndTxt("ZEVRA:post:NoWidget", "This object has no widget on a display that could take the input.");
}

// post(table, 'edit', [row column], value) and post(table, 'select', cells)
void postToTable(const std::string& kind, int nrhs, dqArray_tag** prhs) {
    const bool isEdit = kind == "edit";
    const int inputs = isEdit ? 4 : 3;
    // Checked before prhs[2] and prhs[3] are read. An 'edit' with three arguments lacks its value,
    // and a 'select' with four has one too many.
    if (nrhs != inputs) dqErrMsg(nrhs < inputs ? StandardError::notEnoughInputs : StandardError::tooManyInputs);
    deliver(firstNumber(prhs[0]), {.value = isEdit ? prhs[3] : nullptr, .kind = kind.c_str(), .cells = prhs[2]});
}

void postToPeer(double handle, const std::string& kind, const Posted& posted) {
    // Declared outside the branch because input.key points to it until deliver has returned.
    UI_EventRecord press;
    PostedInput input{.value = posted.detail};
    if (kind == "key") {
        const Key key = keyFrom(posted);
        press.initializeKeyDown(key.code, key.character, posted.modifiers);
        // Replaces the whole input, so the value set above is dropped and a key is sent without
        // one.
        input = {.key = &press, .kind = "key"};
    }
    deliver(handle, input);
}

bool isObjectWithoutWindow(double handle) {
    auto* proxy = gui_objects::WindowProxyRegistry::Find(WINOBJ_FIGURE);
    // True for a valid object that has no window of its own. An invalid handle gives false, so a
    // key for it goes on to windowOfFigure like one for a figure.
    return proxy && proxy->isObjectValid(handle) && !proxy->HandleToWinRec(handle);
}

// post(figure, kind[, detail][, selection][, modifiers]), post(h, 'action'[, value]), post(h, 'key', key[, modifiers])
void postCommand(int, dqArray_tag**, int nrhs, dqArray_tag** prhs) {
    if (nrhs < 2) dqErrMsg(StandardError::notEnoughInputs);
    const std::string kind = text(prhs[1]);
    // Split off before the loop below, which would take the fourth argument of 'edit', the new
    // value, for a selection or modifiers.
    if (kind == "edit" || kind == "select") return postToTable(kind, nrhs, prhs);
    Posted posted{nullptr, nrhs > 2 ? prhs[2] : nullptr, 0, ""};
    // From the fourth argument on, the type decides and not the place: a cell adds modifiers,
    // anything else sets the selection, and the last one counts. post(f, 'press', [10 20],
    // {'shift'}, 'alt') gives MOD_SHIFT and the selection "alt".
    for (int i = 3; i < nrhs; ++i) {
        if (dqIs(prhs[i], dqCELL))
            posted.modifiers |= modifiersFrom(prhs[i]);
        else
            posted.selection = text(prhs[i]);
    }
    const double handle = firstNumber(prhs[0]);
    // Must come before windowOfFigure, since these inputs go to the widget by handle and need no
    // window.
    if (kind == "action" || (kind == "key" && isObjectWithoutWindow(handle))) return postToPeer(handle, kind, posted);
    posted.window = windowOfFigure(prhs[0]);
    for (const auto& row : kinds)
        if (kind == row.name) return row.post(posted);
    dqErrorMsgIdAndTxt("ZEVRA:post:BadKind", "There is no input '%s'.", kind.c_str());
}

constexpr Command commands[] = {{"post", postCommand}};

}  // namespace

void registerInputCommands() { registerCommands(commands); }

}  // namespace program
