// The script interpreter as the rest of the system calls it: commands by name, text to run, callback values. Scripts,
// callbacks and the prompt all run through here. See services.h for the console.
#pragma once

#include <string>

#include "platform/core/arrays/arrays.h"

// Calls a command, handle source or dictionary method by name. Errors propagate to the caller; results belong to the
// caller's context.
void inCallFcn(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs, const char* name);
// The same, but catches errors: returns 0, or 1 after any error. Then the last error is set, the outputs are null, and
// nothing was printed. Interrupts are never caught.
int inCallFcnWithTrap(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs, const char* name);
// Runs statements in the base workspace; with trap 1 errors are caught as above.
int inEvalCmd(const char* command, int trap);
// Runs the value of a callback: text as statements, a function handle or the function in a cell with (handle,
// eventData, further cells ...). A null handle or eventData reads as an empty double. Errors propagate to the caller.
void inRunCallbackValue(const dqArray_tag* value, const dqArray_tag* handle, const dqArray_tag* eventData);

// Registers a command, replacing one of the same name. Null removes it.
void inRegisterFunction(const char* name, dqGateway f);
bool inIsFunction(const char* name);
// Quotes text as one word of command syntax, so that blanks, quotes and semicolons in a file name cannot add
// statements.
std::string inQuoteWord(const char* text);

// Methods of dictionary objects. `has` tests a value for a name; `call` runs the method with the object
// as first argument, and returns false when there is no such method after all.
void inSetMethodHooks(bool (*has)(const dqArray_tag* value, const char* name),
                      bool (*call)(const char* name, int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs));

// Function handles (class dqFUNCTION): their source text, such as "@sin" or "@(h, e) delete(h)".
dqArray_tag* inMakeFunctionHandle(const char* source);  // raises a syntax error for text that is no function handle
void inCallFunctionHandle(const dqArray_tag* f, int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs);

// Runs a script file in the base workspace; `name` is used in its errors.
void inRunFile(const char* path);
void inRunText(const char* text, const char* name);
// True while the text ends inside brackets or inside for, while, if or try: a prompt then asks for another
// line.
bool inNeedsMoreInput(const char* text);
// False if text that needs more input still does after this line. Much quicker than parsing all of it again.
bool inMayCompleteInput(const char* line);

// Variables of the base workspace: a shared copy on the array list, null when there is none; null removes
// one.
dqArray_tag* inGetVariable(const char* name);
void inSetVariable(const char* name, const dqArray_tag* value);

void inEcho(int on);  // prints statements as they run
int inGetEcho();
int inGetMaxFrameCount();
void inSetMaxFrameCount(
    int count);             // calls nested deeper raise "ZEVRA:RecursionLimit"; never fewer than 10 or more than 400
bool inGetFeatureFreeze();  // while true, drawnow accepts a number as event limit
unsigned inGetGraphicsStatus();  // value 16 is on while a graphics callback runs
void inSetGraphicsStatus(unsigned status);
// While quitting, every running script and callback ends with a DebuggerQuitException: at its next statement, or as
// soon as it handles events.
void inSetQuitting(bool on);
bool inIsDebuggerQuit();
void inThrowIfQuitting();

// Who reads input: 0 is the prompt; 4 is a reader that also wants the keys typed in figures, which then forward them.
int mnGetInputRequester();
void mnSetInputRequester(int requester);
