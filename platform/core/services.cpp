// Console window, number format, diary, run modes, user events and the search path.
#include "platform/core/services.h"

#include <sys/ioctl.h>
#include <sys/stat.h>
#include <time.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <vector>

#include "platform/core/utilities.h"

namespace {

// One record for all console, diary, event and path settings. `unwrittenDiary` names the last file
// that lost text, and `path` is searched in the order of its entries.
struct State {
    bool more = false, stopped = false;
    int linesOnPage = 0;
    int format = 1;
    char newline[2] = "\n";
    std::string language;
    std::string diaryFile = "diary";
    FILE* diary = nullptr;
    std::string unwrittenDiary;
    svRunMode mode{};
    std::vector<void (*)()> commits;
    std::vector<std::string> path;
    std::string found;
    int (*createEvent)(svUserEventHandler) = nullptr;
    void (*postEvent)(int, intptr_t) = nullptr;
};
State& state() {
    // Created on first use and never destroyed, so the functions here still work when called from
    // destructors at program exit.
    static State& all = *new State;
    return all;
}

winsize windowSize() {
    winsize size{};
    // Also falls back when the terminal reports a size of zero; rows come first in winsize.
    if (ioctl(STDOUT_FILENO, TIOCGWINSZ, &size) != 0 || size.ws_col == 0 || size.ws_row == 0) return {24, 80, 0, 0};
    return size;
}

// Only failures are recorded, and a later success does not clear the name.
void noteDiary(bool isWritten) {
    if (!isWritten) state().unwrittenDiary = state().diaryFile;
}

void writeDiary(const char* text, size_t length) {
    if (!state().diary) return;
    // Flushing after each piece brings a failed write to light at once and keeps the file current.
    noteDiary(fwrite(text, 1, length, state().diary) == length && fflush(state().diary) == 0);
}

void closeDiary() {
    // The hook goes first, so no console text is sent to a file that is being closed. Closing
    // counts as a write too, since fclose can fail on buffered text.
    utSetDiaryHook(nullptr);
    if (state().diary) noteDiary(fclose(state().diary) == 0);
    state().diary = nullptr;
}

// Closes first, so a second call does not leak the open file. Text is appended, and the hook is
// set only once the file is open.
void openDiary() {
    closeDiary();
    state().diary = fopen(state().diaryFile.c_str(), "a");
    if (!state().diary)
        dqErrorMsgIdAndTxt("ZEVRA:diary:CannotOpen", "The diary file '%s' cannot be opened: %s.",
                           state().diaryFile.c_str(), strerror(errno));
    utSetDiaryHook(writeDiary);
}

}  // namespace

int ioGetNumWindowColumns() { return windowSize().ws_col; }
int ioGetNumWindowRows() { return windowSize().ws_row; }

bool ioIsMoreOn() { return state().more; }
void ioMoreControl(bool off) { state().more = !off; }
void ioResetStopPrinting() {
    state().stopped = false;
    state().linesOnPage = 0;
}

// Listings call this after each line. On a terminal, with paging on, it waits for Enter after a full page.
bool ioStopPrinting() {
    State& now = state();
    // Once the user has stopped, the answer stays true until ioResetStopPrinting, so the rest of
    // the listing is skipped.
    if (now.stopped || !now.more || !isatty(STDIN_FILENO) || !isatty(STDOUT_FILENO)) return now.stopped;
    // One row is left for the prompt: in a window of 24 rows the 23rd line brings it up.
    if (++now.linesOnPage < ioGetNumWindowRows() - 1) return false;
    now.linesOnPage = 0;
    printf("-- more (q: stop) --");
    fflush(stdout);
    char answer[80];
    // The end of input counts as stopping; any line that does not begin with q goes on.
    now.stopped = !fgets(answer, sizeof answer, stdin) || answer[0] == 'q';
    return now.stopped;
}

const char* ioXlateContextWindow(const char* text, int, int) { return text; }
void ioLanguageSwitcher(const char* language) { state().language = language ? language : ""; }
int GetPrtfmt() { return state().format; }
void SetPrtfmt(int format) { state().format = format >= 1 && format <= 13 ? format : 1; }
char* GetNewline() { return state().newline; }

void nmDiaryFcn(const char* onOrOff) {
    if (utStrmatchi(onOrOff, "on"))
        openDiary();
    else
        closeDiary();
}
bool nmIsDiaryEnabled() { return state().diary; }
const char* nmUnwrittenDiary() { return state().unwrittenDiary.empty() ? nullptr : state().unwrittenDiary.c_str(); }
const char* nmGetDiaryFile() { return state().diaryFile.c_str(); }
void nmSetDiaryFile(const char* file) {
    const bool isOn = state().diary;
    // Must happen before the name changes, because a failure on closing is noted under the current
    // name.
    closeDiary();
    state().diaryFile = file ? file : "";
    if (isOn) openDiary();
}

svRunMode& svGetRunMode() { return state().mode; }
bool svJavaUseJVM() { return state().mode.java; }
bool svIsJavaEnabled() { return state().mode.java; }
bool svJavaUseAWT() { return state().mode.javaAWT; }
bool svJavaUseDesktop() { return state().mode.javaDesktop; }
bool svIsStandaloneMode() { return state().mode.standalone; }
bool svIsEngineEvalMode() { return state().mode.engine; }

const char* svXlate(const char* text) { return text; }

void svSleep(double seconds) {
    constexpr double slice = 0.05;  // an interrupt is noticed within this time
    while (seconds > 0 && !utIsInterruptPending()) {
        // Sleeps in slices: 0.12 seconds become 0.05, 0.05 and 0.02, with a look at the interrupt
        // before each.
        double now = std::min(seconds, slice);
        timespec time{0, long(now * 1e9)};
        nanosleep(&time, nullptr);
        seconds -= now;
    }
}

void svRegisterDatabaseCommitCallback(void (*f)()) { state().commits.push_back(f); }
void svCommitDatabaseUpdateCallbacks() {
    // Uses an index and reads the size anew, so a callback may register another one, which then
    // runs in the same round.
    for (size_t i = 0; i < state().commits.size(); ++i) state().commits[i]();
}

void mtInitializeCallbackServiceFromEventLoop(int (*create)(svUserEventHandler), void (*post)(int, intptr_t)) {
    state().createEvent = create;
    state().postEvent = post;
}
int svWS_CreateUserEvent(svUserEventHandler handler) { return state().createEvent ? state().createEvent(handler) : -1; }
void svWS_PostUserEvent(int type, intptr_t argument) {
    // Events posted before the event loop has registered are dropped silently.
    if (state().postEvent) state().postEvent(type, argument);
}

void mdAddPath(const char* folder) { state().path.push_back(folder); }

const char* mdFindFirstFileName(const char* name) {
    if (!name || !*name) return nullptr;
    for (const std::string& folder : state().path) {
        state().found = folder + "/" + name;
        struct stat status;
        // Folders and other special files of that name are passed over. The name is kept in the
        // state, so the returned pointer outlives this call.
        if (stat(state().found.c_str(), &status) == 0 && S_ISREG(status.st_mode)) return state().found.c_str();
    }
    return nullptr;
}
