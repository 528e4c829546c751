// The prompt: reads lines from standard input while window events are processed.
#include <poll.h>
#include <unistd.h>

#include <cstdio>

#include "host/host.h"

namespace program {
namespace {

enum class Input { line, end, interrupted, quit };

class LineReader {
public:
    // Waits for a line, and processes events meanwhile.
    Input read(std::string& line) {
        for (;;) {
            size_t end = text_.find('\n');
            if (end != std::string::npos || (ended_ && !text_.empty())) {
                line = text_.substr(0, end);
                text_.erase(0, end == std::string::npos ? end : end + 1);
                return Input::line;
            }
            if (ended_) return Input::end;
            if (inIsDebuggerQuit()) return Input::quit;
            if (utHandlePendingInterrupt()) {
                utClearInterruptHandled();
                return Input::interrupted;
            }
            if (canFill())
                fill();
            else
                handleEvent();  // returns at least every 0.1 s
        }
    }

    // Whether more is there already, as in a paste or a file.
    bool hasMore() const { return !text_.empty() || canFill(); }

    // Returns true if reading can continue after the end of the input, as it can after Control-D on a terminal.
    bool resume() {
        ended_ = !isatty(STDIN_FILENO);
        return !ended_;
    }

private:
    static bool canFill() {
        pollfd input{STDIN_FILENO, POLLIN, 0};
        return poll(&input, 1, 0) > 0;
    }
    void fill() {
        char buffer[4096];
        ssize_t count = ::read(STDIN_FILENO, buffer, sizeof buffer);
        if (count > 0)
            text_.append(buffer, size_t(count));
        else if (count == 0 || errno != EINTR)
            ended_ = true;
    }

    std::string text_;
    bool ended_ = false;
};

constexpr size_t longestTerminalLine = 4095;
bool isCutOff(const std::string& line) { return line.size() >= longestTerminalLine && isatty(STDIN_FILENO); }

void showPrompt(const char* text) {
    if (!isatty(STDIN_FILENO)) return;
    printf("%s", text);
    fflush(stdout);
}

}  // namespace

bool prompt() {
    LineReader reader;
    std::string text, line;
    bool succeeded = true;
    const auto runStatement = [&] {
        const bool isDone = runOutermost([&] { inRunText(text.c_str(), "prompt"); });
        succeeded = succeeded && (isDone || isatty(STDIN_FILENO));  // a user sees the error
    };
    showPrompt(("The commands are described in " + utGetLibraryFolder() + "/docs/scripts.md.\n> ").c_str());
    for (;;) {
        Input input = reader.read(line);
        if (input == Input::line && isCutOff(line)) {
            runOutermost([] {
                dqErrorMsgIdAndTxt("ZEVRA:prompt:LongLine",
                                   "A terminal passes on at most %zu bytes of a line, so the end of this one may be "
                                   "missing. Write it into a script.",
                                   longestTerminalLine);
            });
        } else if (input == Input::line) {
            // Parsing everything after each line of a long paste would take time with the square of their number.
            const bool staysOpen = !text.empty() && !inMayCompleteInput(line.c_str()) && reader.hasMore();
            text += line + "\n";
            if (staysOpen || inNeedsMoreInput(text.c_str())) {
                showPrompt("  ");
                continue;
            }
            runStatement();
        } else if (input == Input::interrupted) {
            printf("\n");
        } else if (input == Input::end && !text.empty()) {
            runStatement();  // reports that it is not complete
        }
        text.clear();
        if (input == Input::end) showPrompt("\n");
        if ((input == Input::end || inIsDebuggerQuit()) && requestExit()) return succeeded;
        if (input == Input::end && !reader.resume()) return succeeded;
        showPrompt("> ");
    }
}

}  // namespace program
