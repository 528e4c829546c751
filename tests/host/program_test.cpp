// The program as users start it: exit codes, and what goes to which stream.
#include <gtest/gtest.h>
#include <sys/wait.h>

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "tests/platform/window/virtual_display.h"

namespace {

// What one run of the program left behind: its exit code, and the complete text of its two
// streams, kept apart so that a test can tell on which one a message came.
struct Result {
    // The exit code from 0 to 255, or -1 when the shell was ended by a signal, which no expected
    // code can equal.
    int status;
    std::string output, errors;
};

// `limits` are commands of the shell that starts the program.
Result start(const std::string& arguments, const std::string& input = "", const std::string& limits = "") {
    const std::string folder = testing::TempDir();
    const std::string inputFile = folder + "/zevra_input", errorFile = folder + "/zevra_errors";
    // The temporary stream is closed at the end of this statement, so the input is completely on
    // disk before the shell opens it.
    std::ofstream(inputFile) << input;
    // The redirections stand after the arguments and so concern the program alone, not the
    // commands in `limits`. With the errors in a file, just one pipe has to be emptied, and the
    // program cannot block on a second one that nobody reads.
    FILE* pipe =
        popen((limits + ZEVRA_PROGRAM " " + arguments + " <'" + inputFile + "' 2>'" + errorFile + "'").c_str(), "r");
    Result result;
    // An int keeps EOF apart from the byte 0xFF, which pictures printed to the standard output may
    // contain. Reading goes on until the pipe is closed, and pclose then collects the status.
    for (int c; (c = fgetc(pipe)) != EOF;) result.output += char(c);
    int status = pclose(pipe);
    result.status = WIFEXITED(status) ? WEXITSTATUS(status) : -1;
    std::stringstream errors;
    // When the file is empty, this insertion sets the fail bit of `errors`, but str() still gives
    // the empty text that is wanted.
    errors << std::ifstream(errorFile).rdbuf();
    result.errors = errors.str();
    return result;
}

}  // namespace

// Compares the exit code and both streams in full for a table of command lines and typed inputs.
// The script words.q fails in its third line when it gets no argument, because words{1} does not
// exist then.
TEST(Program, ExitCodesAndStreams) {
    const std::string script = testing::TempDir() + "/words.q";
    std::ofstream(script) << "words\nif true\n  show(words{1})\nend\n";
    const std::string broken = testing::TempDir() + "/broken.q", caller = testing::TempDir() + "/caller.q";
    std::ofstream(broken) << "x = 1;\nerror('no')\n";
    std::ofstream(caller) << "figure('CreateFcn', 'broken');\n";
    // An empty `arguments` makes the program read its commands from `input`. In the last case the
    // unknown name nothing1 does not end the session: x is still shown, exit leaves before x = 3
    // runs, and the status is 1 because of the earlier error.
    const struct {
        std::string arguments, input;
        int status;
        std::string output, errors;
    } cases[] = {
        {"-e 'x = 1 + 1'", "", 0, "x = 2\n", ""},
        {"-e \"error('My:id', 'no'); x = 1\"", "", 1, "", "error: My:id: no\n"},
        {"-e \"error('no identifier')\"", "", 1, "", "error: no identifier\n"},
        {"-e \"warning('My:id', 'careful'); x = 1\"", "", 0, "x = 1\n", "warning: My:id: careful\n"},
        {"-e 'exit; x = 1'", "", 0, "", ""},
        {"-e 'exit(3)'", "", 1, "", "error: ZEVRA:args:TooManyInputs: Too many input arguments.\n"},
        {"-e 'x = 1' >&-", "", 1, "", "error: The standard output cannot be written.\n"},
        {"-e 'figure; x = 1' >&-", "", 1, "", "error: The standard output cannot be written.\n"},
        {"-e \"savepng(figure, '/dev/stdout')\" >&-", "", 1, "",
         "error: ZEVRA:savepng:CannotWrite: Cannot write '/dev/stdout': Invalid argument\n"},
        {"-e \"figure('CreateFcn', 'error(''no'')');\"", "", 0, "", "Error while evaluating figure CreateFcn.\nno\n"},
        {"-e \"figure('CloseRequestFcn', 'show(''saved''); closereq'); figure('CloseRequestFcn', 'exit', 'DeleteFcn', "
         "'show(''deleted'')');\"",
         "", 0, "deleted\nsaved\n", ""},
        {"'" + caller + "'", "", 0, "", "Error while evaluating figure CreateFcn.\nno\n  in " + broken + ", line 2\n"},
        {"-e \"set(0, 'Units', 'miles')\"", "", 1, "",
         "error: ZEVRA:qv:propswch:FindObjFailed: Bad value for root property: 'Units'.\n"
         "It takes 'inches', 'centimeters', 'normalized', 'points', 'pixels' or 'characters'.\n"},
        {"-e \"axes('Color', 'reddish')\"", "", 1, "",
         "error: ZEVRA:qv:propswch:FindObjFailed: Bad value for axes property: 'Color'.\n"
         "It takes 'none' or a colour: a name such as 'red', or [red green blue] from 0 to 1.\n"},
        {"-e \"line('XData', 'abc')\"", "", 1, "",
         "error: ZEVRA:qv:dt_conv:Matrix_to_NReals:ExpectedNumeric: Value must be numeric\n"
         "The value was for the line property 'XData'.\n"},
        {"-e \"plot(1:3, 'rr')\"", "", 1, "",
         "error: ZEVRA:plot:UnrecognizedLineStyleParameter: Error in color/linetype argument\n"
         "It joins a colour (r g b c m y k w), a line (- -- : -.) and a marker, as in 'r--o'.\n"},
        {"-e \"plot(1:3, 1:3, 'LineWidth')\"", "", 1, "",
         "error: ZEVRA:plot:UnrecognizedLineStyleParameter: Error in color/linetype argument\n"
         "As a property, 'LineWidth' needs a value after it.\n"},
        {"-e \"figure('Name')\"", "", 1, "",
         "error: ZEVRA:Figure:IntegerHandle: Single input must be an existing figure handle or a scalar integer from 1 "
         "to 2147483647\nAs a property, 'Name' needs a value after it.\n"},
        {"-e \"set(0, 'Tag', 'a', 'Units')\"", "", 1, "",
         "error: ZEVRA:set:BadPVPair1: Invalid parameter/value pair arguments\n"
         "As a property, 'Units' needs a value after it.\n"},
        {"", "axes('Positon', 1, 'Tag', 'Title')\n", 1, "",
         "error: ZEVRA:qv:propswch:FindObjFailed: Invalid axes property: 'Positon'.\n"},
        {"-e \"print(1, 'plot.pdf')\"", "", 1, "",
         "error: ZEVRA:args:UnknownOption: Unknown option.\n"
         "It prints the current figure, which figure(h) chooses, as in: print -dpng plot.png\n"},
        {"-e 'x = \"text\"'", "", 1, "",
         "error: ZEVRA:SyntaxError: -e:1:5: unexpected character; texts take single quotes\n"},
        {"-e 'x = (1'", "", 1, "", "error: ZEVRA:SyntaxError: -e:1:7: expected ')' before the end of the text\n"},
        {"--show -e \"figure('Visible', 'off');\"", "", 0, "", ""},  // nobody could close it, so nothing waits for it
        {"'" + script + "' one 'two words'", "", 0, "words = {'one' 'two words'}\none\n", ""},
        {"'" + script + "'", "", 1, "words = {}\n",
         "error: ZEVRA:IndexOutOfRange: Index 1 is out of range: the number of elements is 0.\n  in " + script +
             ", line 3\n"},
        {"/", "", 1, "", "error: ZEVRA:CannotReadFile: The file '/' cannot be read.\n"},
        {"", "x = 1\nfigure('CloseRequestFcn', '1;');\n", 0, "x = 1\n", ""},
        {"", "x = (1\n", 1, "",
         "error: ZEVRA:SyntaxError: prompt:2:1: expected ')' before the end of the text; the '(' of line 1 is still "
         "open\n"},
        {"", "nothing1\nx = [1\n2];\nx\nexit\nx = 3\n", 1, "x = [1; 2]\n",
         "error: ZEVRA:UndefinedFunction: Undefined function or variable 'nothing1'.\n"},
    };
    // EXPECT lets the loop go on after a mismatch, so one run reports the failing cases together,
    // each with its arguments.
    for (const auto& each : cases) {
        Result result = start(each.arguments, each.input);
        EXPECT_EQ(result.status, each.status) << each.arguments;
        EXPECT_EQ(result.output, each.output) << each.arguments;
        EXPECT_EQ(result.errors, each.errors) << each.arguments;
    }
}

// Each callback runs while the command waits, which would go on for ever.
TEST(Program, ExitsFromACallbackWhileAScriptWaits) {
    // Each text posts an event first and then waits for something that does not come, so the
    // callback with exit is the way out. These also run before the display is started.
    const std::string waits[] = {
        "f = figure('KeyPressFcn', 'exit'); post(f, 'key', 'a'); waitfor(f)",
        "f = figure('CloseRequestFcn', 'exit'); post(f, 'close'); waitfor(f, 'Tag', 'done')",
        "f = figure('ResizeFcn', 'exit'); post(f, 'resize', [300 300]); pause(1e9)",
    };
    // These call drawnow before they post, and run on the display alone. In the last one the key
    // callback posts an action to the button b, whose own callback exits, so exit comes from an
    // event that another callback posted. The name b is looked up when the key is handled, by
    // which time the button exists.
    const std::string waitsOnDisplay[] = {
        "f = figure('ResizeFcn', 'exit'); drawnow; post(f, 'resize', [300 300]); waitforbuttonpress",
        "f = figure('ResizeFcn', 'exit'); drawnow; post(f, 'resize', [300 300]); uiopenfile",
        "f = figure('KeyPressFcn', 'post(b, ''action'')'); b = uicontrol('Callback', 'exit'); drawnow; post(f, 'key', "
        "'a'); waitfor(f)",
    };
    // The text ends in `x = 1` without a semicolon, which would print if the wait returned
    // normally. Empty output therefore shows that exit ended the program within the wait. If it
    // hangs, timeout stops it after 60 seconds and returns 124 rather than 0.
    const auto endsDuring = [](const std::string& wait, const std::string& setting) {
        // Frames that were shown leave blocks behind.
        const Result result =
            start("-e \"" + setting + wait + "; x = 1\"", "", "ASAN_OPTIONS=detect_leaks=0 timeout 60 ");
        EXPECT_EQ(result.status, 0) << setting << wait;
        EXPECT_EQ(result.output + result.errors, "") << setting << wait;
    };
    for (const std::string& wait : waits) endsDuring(wait, "");
    VirtualDisplay display;
    ASSERT_TRUE(display.running()) << "Xvfb is needed for this test";
    // Two settings with three plain waits and three display waits make 12 runs here, after the 3
    // without this display.
    for (const char* setting : {"feature('JavaFrames', 0); ", "feature('JavaFrames', 1); "}) {
        for (const std::string& wait : waits) endsDuring(wait, setting);
        for (const std::string& wait : waitsOnDisplay) endsDuring(wait, setting);
    }
    display.stop();
    // Programs inherit the environment of the test process, so a DISPLAY left here would point
    // those of later tests to a server that has stopped.
    unsetenv("DISPLAY");
}

// Lets the file size limit interrupt savepng. Writing beyond the limit raises SIGXFSZ, which by
// default ends a process, so status 1 with the text "File too large" shows that the program
// survived the signal and reported the failed write.
TEST(Program, SaysWhatItCouldNotWrite) {
    const std::string picture = testing::TempDir() + "/limited/plot.png";
    const Result result = start("-e \"plot(1:3); savepng(gcf, '" + picture + "')\"", "",
                                "mkdir -p '" + testing::TempDir() + "/limited'; ulimit -f 2; ");
    EXPECT_EQ(result.status, 1);
    EXPECT_EQ(result.errors, "error: ZEVRA:savepng:CannotWrite: Cannot write '" + picture + "': File too large\n");
    // Neither half a picture nor a temporary file may remain in the folder.
    EXPECT_TRUE(std::filesystem::is_empty(testing::TempDir() + "/limited"));
}

// The limit stands for a full /tmp. It does not concern the pipe that gets the page. Newer versions of Cairo refuse.
TEST(Program, PrintsPostScriptWholeOrNotAtAll) {
    // The second figure has 300 x 300 = 90000 pixels with values from 0 to 63, which makes a far
    // larger page than the plain line does.
    for (const std::string figure : {"plot(1:3)", "image(reshape(mod((1:90000) * 7, 64), 300, 300))"}) {
        const Result result = start("-e \"" + figure + "; print -dps /dev/stdout\"", "", "ulimit -f 1; ");
        // Both outcomes pass, but not a mixture. A refusal needs status 1 and empty output;
        // otherwise the status must be 0 and the page must reach its %%EOF line. The bool compares
        // with the status as 1 or 0.
        const bool isRefused = result.errors.starts_with("error: ZEVRA:print:CannotWrite: ");
        EXPECT_EQ(result.status, isRefused) << figure;
        EXPECT_EQ(result.output.empty(), isRefused) << figure;
        EXPECT_EQ(result.output.ends_with("\nshowpage\n%%Trailer\n%%EOF\n"), !isRefused) << figure;
    }
}

// Writing to an existing file needs rights on the file, while creating one needs rights on the
// folder. The test takes away the latter and expects that report.png can still be replaced, that
// its old content survives a failed attempt, and that new.png is refused.
TEST(Program, SavesOverAFileWhoseFolderTakesNoNewFiles) {
    const std::string folder = testing::TempDir() + "/closed", picture = folder + "/report.png";
    std::filesystem::create_directories(folder);
    // The old file has 100004 bytes, more than the new picture, so leftovers behind a shorter
    // picture would show in the file size.
    std::ofstream(picture) << "old\n" << std::string(100'000, '.');
    // Root may write to a folder in spite of its mode, so for user 0 the substitution yields a
    // setpriv command that drops this capability. For other users it expands to nothing. Because
    // of the cd, the names given to savepng are relative to the folder, and a relative path to the
    // program would no longer work.
    const std::string withoutRights =
        "cd '" + folder + "'; chmod 555 .; $(test $(id -u) != 0 || echo setpriv --bounding-set -dac_override) ";
    // The limit comes first in the shell text, so it holds for the commands that follow, the
    // program included.
    const auto save = [&](const std::string& name, const std::string& limits) {
        return start("-e \"plot(1:3); savepng(gcf, '" + name + "')\"", "", limits + withoutRights).status;
    };
    const auto firstLine = [&] {
        std::string line;
        std::getline(std::ifstream(picture), line);
        return line;
    };
    // The order matters: the failing save must come while the old content is still there to be
    // compared.
    EXPECT_EQ(save("report.png", "ulimit -f 2; "), 1);
    EXPECT_EQ(firstLine(), "old");
    EXPECT_EQ(save("report.png", ""), 0);
    // A PNG file begins with the bytes 89 50 4E 47 0D 0A. getline stops at 0A and drops it, which
    // leaves the carriage return at the end.
    EXPECT_EQ(firstLine(), "\x89PNG\r");
    EXPECT_LT(std::filesystem::file_size(picture), 100'000);
    EXPECT_EQ(save("new.png", ""), 1);
    // Without the write right on the folder, remove_all could not delete the picture in it unless
    // root runs the tests.
    std::filesystem::permissions(folder, std::filesystem::perms(0755));
    std::filesystem::remove_all(folder);
}

// The standard output is a pipe here, the standard error a file.
TEST(Program, KeepsTheOrderOfTextsAndPictures) {
    // Text still in a buffer when the picture is written would come out after it. With a file
    // there is a second danger: on Linux, opening /dev/stderr anew gives a separate position that
    // starts at 0, where a picture could overwrite the first warning.
    const Result result = start(
        "-e \"plot(1:3); show('first'); print -dsvg /dev/stdout; show('last');"
        " warning('first'); print -dsvg /dev/stderr; warning('last')\"");
    EXPECT_TRUE(result.output.starts_with("first\n<?xml")) << result.output.substr(0, 80);
    EXPECT_TRUE(result.output.ends_with("</svg>\nlast\n"));
    EXPECT_TRUE(result.errors.starts_with("warning: first\n<?xml")) << result.errors.substr(0, 80);
    EXPECT_TRUE(result.errors.ends_with("</svg>\nwarning: last\n"));
}

TEST(Program, SaysThatItsDiaryIsNotComplete) {
    const std::string diary = testing::TempDir() + "/diary";
    const Result result =
        start("-e \"set(0, 'DiaryFile', '" + diary + "', 'Diary', 'on'), x = ones(30)\"", "", "ulimit -f 1; ");
    EXPECT_EQ(result.status, 1);
    EXPECT_EQ(result.errors, "error: The diary file '" + diary + "' cannot be written.\n");
}

TEST(Program, KeepsWhatWasTypedWhenTheDisplayIsLost) {
    // Both print "ready" once the key has been posted, and later `typed`. The first reads the edit
    // field in the callback that closes the figure. In the second, each of the first two keys
    // posts the next one, so the third is already queued when the loop begins to wait for the
    // loss, and is handled after it.
    const std::string scripts[] = {
        "f = figure('CloseRequestFcn', 'typed = get(e, ''String''), delete(f)'); e = uicontrol('Style', 'edit');"
        "drawnow; uicontrol(e); post(e, 'key', 'a'); drawnow; show('ready'); waitfor(f)",
        // The second of three keys is being handled when the display is lost, which moves the pointer to the left edge.
        "n = 0; next = 'n = n + 1; if n < 3, post(f, ''key'', ''a''), end,"
        "if n == 2, show(''ready''), warning(''which shows what was printed''), p = 9;"
        "while p(1) > 1, p = get(0, ''PointerLocation''); end,"
        "elseif n == 3, typed = get(f, ''CurrentCharacter''), end';"
        "f = figure('KeyPressFcn', next); post(f, 'key', 'a')",
    };
    for (const std::string frames : {"0", "1"})
        for (const std::string& script : scripts) {
            // Each run needs a display of its own, since it stops it halfway.
            VirtualDisplay display;
            ASSERT_TRUE(display.running()) << "Xvfb is needed for this test";
            const std::string command =
                "timeout 60 " ZEVRA_PROGRAM " --show -e \"feature('JavaFrames', " + frames + ");";
            FILE* pipe = popen((command + script + "\" 2>/dev/null").c_str(), "r");
            char line[80] = "";
            // This blocks until the script has come to its waiting point, so the display is not
            // stopped too early.
            EXPECT_TRUE(fgets(line, sizeof line, pipe));
            EXPECT_STREQ(line, "ready\n");
            display.stop();
            // At the end of the output fgets leaves `line` as it was, so the comparison below
            // would then find the old "ready".
            EXPECT_TRUE(fgets(line, sizeof line, pipe));
            EXPECT_STREQ(line, "typed = 'a'\n") << "with JavaFrames " << frames << ": " << script;
            pclose(pipe);
        }
    unsetenv("DISPLAY");
}

// As when the connection to another computer breaks
TEST(Program, FinishesWhenDisplayAndOutputAreLostTogether) {
    const std::string picture = testing::TempDir() + "/last.png";
    for (const std::string frames : {"0", "1"}) {
        // A picture from the previous round would otherwise satisfy the check at the end.
        std::filesystem::remove(picture);
        VirtualDisplay display;
        ASSERT_TRUE(display.running()) << "Xvfb is needed for this test";
        const std::string script = "feature('JavaFrames', " + frames +
                                   "); plot(1:3); drawnow; warning('ready'), p = 9;"
                                   "while p(1) > 1, drawnow; p = get(0, 'PointerLocation'); end,"
                                   "savepng(gcf, '" +
                                   picture + "')";
        // head leaves after one line, and with it goes the reader of both streams. The status of
        // the pipeline is that of head and says nothing about the program, so the picture serves
        // as the proof that the script ran to its end.
        FILE* pipe = popen(("timeout 60 " ZEVRA_PROGRAM " -e \"" + script + "\" 2>&1 | head -n 1").c_str(), "r");
        char line[80] = "";
        EXPECT_TRUE(fgets(line, sizeof line, pipe));
        EXPECT_STREQ(line, "warning: ready\n");
        display.stop();
        // Waits for the shell that runs the pipeline, so the picture is looked for after the
        // program has finished.
        pclose(pipe);
        EXPECT_TRUE(std::filesystem::exists(picture)) << "with JavaFrames " << frames;
    }
    unsetenv("DISPLAY");
}

TEST(Program, ShowsWhatWasPrintedBeforeAWait) {
    for (const std::string wait : {"pause(1e9)", "drawnow; while true, end"}) {
        // The shell prints its process number, and exec then puts timeout in its place under the
        // same number. The signal sent below thus reaches timeout, which passes it on to the
        // program.
        const std::string start = "echo $$; exec timeout 60 " ZEVRA_PROGRAM " -e \"show('before'); " + wait + "\"";
        FILE* pipe = popen(start.c_str(), "r");
        char process[20] = "", line[80] = "";
        // The second line has to arrive while the program is still waiting, because neither wait
        // ends by itself.
        EXPECT_TRUE(fgets(process, sizeof process, pipe) && fgets(line, sizeof line, pipe)) << wait;
        EXPECT_STREQ(line, "before\n") << wait;
        if (const int id = std::atoi(process)) kill(id, SIGTERM);  // 0 would be all processes of the tests
        pclose(pipe);
    }
}

// Into a pipe or a log file, too, and not only when the figures are closed.
TEST(Program, ShowsAtOnceWhatCallbacksPrint) {
    VirtualDisplay display;
    ASSERT_TRUE(display.running()) << "Xvfb is needed for this test";
    FILE* pipe = popen("timeout 60 " ZEVRA_PROGRAM
                       " --show -e \"feature('JavaFrames', 0); f = figure('KeyPressFcn', 'show(''pressed'')');"
                       " post(f, 'key', 'a')\" 2>&1",
                       "r");
    char line[80] = "";
    // The figure is still open at this point, so the line can come only from output that was
    // passed on right after the callback.
    EXPECT_TRUE(fgets(line, sizeof line, pipe));
    EXPECT_STREQ(line, "pressed\n");
    display.stop();  // which ends the program
    pclose(pipe);
    unsetenv("DISPLAY");
}
