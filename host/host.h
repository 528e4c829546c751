// The host program without its main(): start-up, commands, prompt, exit. Tests start it in their own process.
#pragma once

#include <string>

#include "platform/core/core.h"

namespace program {

enum class Java { allowed, off };
void start(Java = Java::allowed);  // once: console, path, run modes, the graphics library, the command table

// Runs f as the user's outermost code: errors are printed, temporary arrays are freed. False after an error.
template <class F>
bool runOutermost(F f);

// Reads and runs lines until the program may end, after `exit` or the end of the input. Window events are
// processed meanwhile. False if a line failed that did not come from a terminal.
bool prompt();
// Lets the user look at the figures until all are closed; without a display writes each one to a PNG file
// named after `name` and prints that. False after an error.
bool showFigures(const std::string& name);
// Runs the exit handlers, which close the figures. Returns false if one of them refuses.
bool requestExit();

// Waits for a window event for up to 0.1 s and handles it. An interrupt that ends a callback does not reach the caller.
void handleEvent();

void printError(const std::exception& error);

// --- details
bool runAndReport(void (*call)(void*), void* context);
template <class F>
bool runOutermost(F f) {
    return runAndReport([](void* context) { (*static_cast<F*>(context))(); }, &f);
}

// Each source file registers its own table of commands.
struct Command {
    const char* name;
    dqGateway gateway;
};
template <size_t N>
void registerCommands(const Command (&rows)[N]) {
    for (const Command& row : rows)
        if (row.gateway) inRegisterFunction(row.name, row.gateway);
}
void startLibrary();  // and its commands
void registerFigureCommands();
void registerFigureFileCommands();
void registerInputCommands();
void registerJavaCommands();
void registerPictureCommands();
void registerPlacementCommand();
void registerProgramCommands();
void registerSeriesCommands();
void registerSubplotCommand();

// Keeps the axes of subplot aligned that were copied, or read from a file.
void alignSubplots(double figure);

// --- small helpers of the commands, which reach the library only through its own commands
inline void nothing(int, dqArray_tag**, int, dqArray_tag**) {}
std::string text(const dqArray_tag* a);  // of a character array, "" for others
// The first element; a handle object counts as its handle. NaN when there is no number.
double firstNumber(const dqArray_tag* a);
// Calls the function, and returns the first element of its result.
double number(const char* function, std::initializer_list<dqArray_tag*> arguments);
dqArray_tag* call(const char* function, std::initializer_list<dqArray_tag*> arguments, int outputs = 1);
dqArray_tag* getProperty(double handle, const char* name);
dqArray_tag* handleValue(double handle);  // as the library's commands return it; [] when it is gone

}  // namespace program
