// The prompt in a terminal, which passes on one line at a time.
#include <fcntl.h>
#include <gtest/gtest.h>
#include <poll.h>
#include <pty.h>
#include <sys/wait.h>
#include <termios.h>
#include <unistd.h>

#include <string>

namespace {

// Pastes the text and ends the input. Returns what the program prints after its first line, with the prompts.
std::string paste(const std::string& text) {
    // Flags not set here stay zero, so the terminal does not turn \n into \r\n on output and the
    // expected texts can use a bare \n.
    termios settings{};
    settings.c_lflag = ICANON;  // no echo
    settings.c_cc[VEOF] = 4;
    int terminal = -1;
    const pid_t program = forkpty(&terminal, nullptr, &settings, nullptr);
    if (program == 0) {
        // The alarm outlives execl: a program that hangs is killed after 60 seconds and fails the
        // status check, while the poll below has no timeout of its own.
        alarm(60);
        execl("/bin/sh", "sh", "-c", "exec " ZEVRA_PROGRAM " -nojvm", nullptr);
        _exit(127);
    }
    // With blocking writes a long paste could stall both sides, the test on a full input queue and
    // the program on output that nobody reads.
    fcntl(terminal, F_SETFL, O_NONBLOCK);
    // In canonical mode byte 4 ends the input only at the start of a line, so the text has to end
    // with a newline.
    const std::string input = text + '\4';
    std::string output;
    for (size_t sent = 0;;) {
        pollfd ready{terminal, short(POLLIN | (sent < input.size() ? POLLOUT : 0)), 0};
        poll(&ready, 1, -1);
        if (ready.revents & POLLIN) {
            char buffer[4096];
            const ssize_t count = read(terminal, buffer, sizeof buffer);
            if (count <= 0) break;
            output.append(buffer, size_t(count));
        } else if (ready.revents & POLLHUP) {
            break;
        } else if (const ssize_t count = write(terminal, &input[sent], input.size() - sent); count > 0) {
            sent += size_t(count);
        }
    }
    close(terminal);
    int status = -1;
    waitpid(program, &status, 0);
    EXPECT_EQ(status, 0);
    return output.substr(output.find('\n') + 1);
}

}  // namespace

TEST(Prompt, RunsEachStatementWhenItIsComplete) {
    // A statement opens with "> " and each further line of it adds two spaces. The second text has
    // four lines, so 1 + 3 * 2 = 7 spaces stand between > and its result.
    const struct {
        const char *text, *output;
    } cases[] = {
        {"a = 1\nb = 2\n", "> a = 1\n> b = 2\n> \n"},
        {"a = {1 'it''s ]'  # }\n'[' (1\n+ 1)\n}\n", ">       a = {1 'it''s ]'; '[' 2}\n> \n"},
        {"for k = 1:2\nif k == 2\nk  # (\nend\nend\n", ">         k = 2\n> \n"},
        {"for k = 1:2\nshow a#b; end\n", ">   a#b\na#b\n> \n"},
        {"x = [1 2)\ny = 1\n", "> error: ZEVRA:SyntaxError: prompt:1:9: expected a value before ')'\n> y = 1\n> \n"},
        {"x = [1 2\n",
         ">   error: ZEVRA:SyntaxError: prompt:2:1: expected ']' before the end of the text; the '[' of line 1 is "
         "still open\n\n"},
    };
    for (const auto& each : cases) EXPECT_EQ(paste(each.text), each.output) << each.text;
}

// 16000 rows of 20 bytes make 320000 bytes, which go out in many partial writes. The ) in each
// row's comment must not count as a bracket.
TEST(Prompt, TakesALongPasteAtOnce) {
    std::string cell = "x = {";
    for (int row = 0; row < 16000; ++row) cell += "'Brenda' [2 3]  # )\n";
    const std::string output = paste(cell + "}; size(x)\n");
    EXPECT_TRUE(output.ends_with(" ans = [16000 2]\n> \n")) << output.substr(output.find_first_not_of("> "));
}

TEST(Prompt, RefusesALineThatTheTerminalCutsOff) {
    // 1025 times "100 " gives 4100 bytes, more than the 4095 that the message names. The line
    // after it must still run.
    std::string numbers;
    while (numbers.size() < 4100) numbers += "100 ";
    EXPECT_EQ(
        paste("x = [" + numbers + "];\nx = 1\n"),
        "> error: ZEVRA:prompt:LongLine: A terminal passes on at most 4095 bytes of a line, so the end of this one "
        "may be missing. Write it into a script.\n> x = 1\n> \n");
}
