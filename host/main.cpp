// The program's arguments and its exit status.
#include <fcntl.h>
#include <langinfo.h>
#include <unistd.h>

#include <clocale>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <span>
#include <string_view>

#include "host/host.h"
#include "platform/java/machine.h"

namespace {

constexpr char usage[] = R"(usage: zevra [options] [script.q [words]]

Runs a script, which finds the words after its name in the cell `words`. Without a script or -e, gives a prompt.

  -e 'statements'  run this text in place of a script
  --show           keep the figures until they are closed; without a display, write each to a PNG file
  -nojvm           never load Java
  --help           print this text
)";

struct Arguments {
    const char* commands = nullptr;
    const char* script = nullptr;
    bool show = false;
    bool help = false;
    program::Java java = program::Java::allowed;
    std::span<char*> words;
};

bool readArguments(std::span<char*> given, Arguments& result) {
    size_t i = 1;
    for (; i < given.size() && given[i][0] == '-'; ++i) {
        if (!std::strcmp(given[i], "--show"))
            result.show = true;
        else if (!std::strcmp(given[i], "--help"))
            result.help = true;
        else if (!std::strcmp(given[i], "-nojvm"))
            result.java = program::Java::off;
        else if (!std::strcmp(given[i], "-e") && i + 1 < given.size())
            result.commands = given[++i];
        else {
            const bool isKnown = !std::strcmp(given[i], "-e");
            fprintf(stderr, isKnown ? "error: The text after %s is missing.\n\n" : "error: There is no option %s.\n\n",
                    given[i]);
            return false;
        }
    }
    if (i < given.size() && !result.commands) result.script = given[i++];
    result.words = given.subspan(i);
    return true;
}

void setWords(std::span<char*> words) {
    dqArray_tag* cell = dqCreateCellMatrix(1, int(words.size()));
    for (size_t i = 0; i < words.size(); ++i) dqPutInCell(cell, int(i), dqMakeText(words[i]));
    inSetVariable("words", cell);
}

std::string folderOf(const std::string& path) {
    size_t end = path.rfind('/');
    return end == std::string::npos ? "." : path.substr(0, end == 0 ? 1 : end);
}

std::string withoutFolderAndEnding(std::string path) {
    path.erase(0, path.rfind('/') + 1);
    return path.substr(0, path.rfind('.'));
}

int exitStatus(bool succeeded) {
    utFlushOutput();
    if (ferror(stdout)) {
        fprintf(stderr, "error: The standard output cannot be written.\n");
        succeeded = false;
    }
    if (const char* diary = nmUnwrittenDiary()) {
        fprintf(stderr, "error: The diary file '%s' cannot be written.\n", diary);
        succeeded = false;
    }
    return succeeded ? 0 : 1;
}

// A file or connection that is opened later must not take the number of a standard stream that the caller closed.
// What is written to such a stream fails, as it would without this: nothing can open a folder for writing.
void fillClosedStreams() {
    for (int stream = STDIN_FILENO; stream <= STDERR_FILENO; ++stream)
        if (fcntl(stream, F_GETFD) == -1)  // the next file takes the lowest free number
            open(stream == STDIN_FILENO ? "/dev/null" : "/", O_RDONLY);
}

// Texts here are UTF-8 everywhere. Java reads the letters that are typed, and writes file names, in the locale that the
// environment names, or in the program's where that one is not installed.
void useUtf8() {
    // Macs send this through ssh. No locale here has that name, and the fonts would complain about it.
    if (const char* letters = std::getenv("LC_CTYPE"); letters && std::string_view(letters) == "UTF-8")
        setenv("LC_CTYPE", "C.UTF-8", 1);
    if (const char* users = std::setlocale(LC_CTYPE, "")) {
        if (std::string_view(nl_langinfo(CODESET)) == "UTF-8") return;
        setenv("FC_LANG", users, 0);  // fonts are chosen by the language
        const char* strongest = std::getenv("LC_ALL");
        setenv(strongest && *strongest ? "LC_ALL" : "LC_CTYPE", "C.UTF-8", 1);
    }
    std::setlocale(LC_CTYPE, "C.UTF-8");
}

int run(int argc, char** argv) {
    fillClosedStreams();
    useUtf8();
    Arguments arguments;
    if (!readArguments({argv, size_t(argc)}, arguments)) {
        fputs(usage, stderr);
        return 2;
    }
    if (arguments.help) {
        printf("%s\nThe language and its commands are in scripts.md, the objects in objects.md, both in\n%s/docs\n",
               usage, utGetLibraryFolder().c_str());
        return exitStatus(true);
    }
    if (!program::runOutermost([&] { program::start(arguments.java); })) return 1;
    // Nothing is opened or loaded yet. The first figure finds out whether a frame can be had, and warns if not.
    const char* display = std::getenv("DISPLAY");
    svGetRunMode().javaAWT = svJavaUseJVM() && display && *display;
    if (!arguments.commands && !arguments.script) return exitStatus(program::prompt());

    bool succeeded = program::runOutermost([&] {
        setWords(arguments.words);
        if (arguments.commands) {
            inRunText(arguments.commands, "-e");
        } else {
            mdAddPath(folderOf(arguments.script).c_str());  // for the scripts beside it
            inRunFile(arguments.script);
        }
    });
    if (succeeded && arguments.show && !inIsDebuggerQuit())
        succeeded = program::showFigures(withoutFolderAndEnding(arguments.script ? arguments.script : "figure"));
    program::requestExit();  // a figure may refuse to close, but the script has ended
    return exitStatus(succeeded);
}

}  // namespace

int main(int argc, char** argv) {
    const int status = run(argc, argv);
    if (!java::isRunning()) return status;
    // Java's threads go on until the end, and would meet libraries that exit() has taken down.
    fflush(nullptr);
    _exit(status);
}
