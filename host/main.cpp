// zevra                     a prompt
// zevra script.q [words]    runs a script; the words are in the cell `words`
// zevra -e 'commands'       runs text
// With --show before a script, its figures stay to be looked at. With -nojvm the program runs without Java.
#include <cstdio>
#include <cstring>
#include <span>

#include "host/host.h"

namespace {

struct Arguments {
    const char* commands = nullptr;
    const char* script = nullptr;
    bool show = false;
    program::Java java = program::Java::allowed;
    std::span<char*> words;
};

bool readArguments(std::span<char*> given, Arguments& result) {
    size_t i = 1;
    for (; i < given.size() && given[i][0] == '-'; ++i) {
        if (!std::strcmp(given[i], "--show"))
            result.show = true;
        else if (!std::strcmp(given[i], "-nojvm"))
            result.java = program::Java::off;
        else if (!std::strcmp(given[i], "-e") && i + 1 < given.size())
            result.commands = given[++i];
        else
            return false;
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
    if (fflush(stdout) == 0 && !ferror(stdout)) return succeeded ? 0 : 1;
    fprintf(stderr, "error: The standard output cannot be written.\n");
    return 1;
}

}  // namespace

int main(int argc, char** argv) {
    Arguments arguments;
    if (!readArguments({argv, size_t(argc)}, arguments)) {
        fprintf(stderr, "usage: zevra [-nojvm] [[--show] script.q [words] | -e 'commands']\n");
        return 2;
    }
    if (!program::runOutermost([&] { program::start(arguments.java); })) return 1;
    if (!arguments.commands && !arguments.script) {
        program::prompt();
        return exitStatus(true);
    }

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
