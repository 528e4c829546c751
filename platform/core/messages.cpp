// Message catalogues and the console.
#include "platform/core/messages.h"

#include <poll.h>
#include <pthread.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <csignal>
#include <cstdio>
#include <vector>

#include "platform/core/format_text.h"

namespace {

std::vector<const utMessageCatalogue*>& catalogues() {  // the last one is the primary one
    static auto& all = *new std::vector<const utMessageCatalogue*>;
    return all;
}

const char* findMessage(const utMessageCatalogue& catalogue, int number, int facility) {
    for (int i = 0; i < catalogue.count; ++i)
        if (catalogue.keys[i].number == number && catalogue.keys[i].facility == facility) return catalogue.texts[i];
    return nullptr;
}

const char* findMessage(int id) {
    const int number = id & 0xffff, facility = id >> 16;
    const auto& all = catalogues();
    for (auto catalogue = all.rbegin(); catalogue != all.rend(); ++catalogue) {
        if (const char* text = findMessage(**catalogue, number, facility ? facility : (*catalogue)->facility))
            return text;
        if (!facility) break;  // a bare number means the primary catalogue
    }
    return nullptr;
}

constinit std::string* consoleSink = nullptr;
void (*diary)(const char* text, size_t length) = nullptr;
volatile pthread_t printingThread = 0;
bool (*isDisplayGone)() = nullptr;
bool hasOtherConnections = false;

// Ends the program, as without it, if nobody reads its output any more. The write may have been for something else, as
// when the connection to another computer breaks and takes the display along. Then only printing ends the program.
void handleClosedPipe(int) {
    const int before = errno;
    pollfd streams[] = {{STDOUT_FILENO, 0, 0}, {STDERR_FILENO, 0, 0}};
    if (poll(streams, 2, 0) > 0 && ((streams[0].revents | streams[1].revents) & (POLLERR | POLLHUP)) &&
        (printingThread == pthread_self() || !(hasOtherConnections || (isDisplayGone && isDisplayGone())))) {
        signal(SIGPIPE, SIG_DFL);
        raise(SIGPIPE);  // arrives when this function returns
    }
    errno = before;
}

int print(const std::string& text, FILE* stream) {
    if (consoleSink) {
        consoleSink->append(text);
    } else {
        printingThread = pthread_self();
        fwrite(text.data(), 1, text.size(), stream);
        printingThread = 0;
    }
    if (diary) diary(text.data(), text.size());
    return int(text.size());
}

}  // namespace

void utAddMessageCatalogue(const utMessageCatalogue* catalogue) {
    if (!catalogue) return;
    std::erase(catalogues(), catalogue);
    catalogues().push_back(catalogue);
}

int ut_vsprintm(char* out, size_t limit, int id, va_list arguments) {
    const char* text = findMessage(id);
    if (const core::DecimalPoint point; text) return vsnprintf(out, limit, text, arguments);
    if (limit) *out = 0;
    return 0;
}

int utPrintf(const char* format, ...) {
    CORE_FORMAT_TEXT(text, format);
    return print(text, stdout);
}

int utPrintError(const char* format, ...) {
    CORE_FORMAT_TEXT(text, format);
    utFlushOutput();  // what was printed before it comes first
    return print(text, stderr);
}

void utFlushOutput() {
    printingThread = pthread_self();
    fflush(stdout);
    printingThread = 0;
}

void utSetConsoleSink(std::string* sink) { consoleSink = sink; }
void utCatchClosedPipes(bool (*isGone)()) {
    if (isGone)
        isDisplayGone = isGone;
    else
        hasOtherConnections = true;
    struct sigaction now;
    if (sigaction(SIGPIPE, nullptr, &now) != 0 || now.sa_handler != SIG_DFL) return;
    signal(SIGPIPE, handleClosedPipe);
}
void utSetDiaryHook(void (*write)(const char* text, size_t length)) { diary = write; }
