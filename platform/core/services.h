// Services around the interpreter: console and number format, diary, feature switches, run modes, user
// events, the search path and data files.
#pragma once

#include <cstdint>
#include <string>

#include "platform/core/arrays/arrays.h"

// Console
int ioGetNumWindowColumns();  // terminal size, 80 by 24 when there is none
int ioGetNumWindowRows();
bool ioIsMoreOn();  // listings stop after each page
void ioMoreControl(bool off);
void ioResetStopPrinting();
bool ioStopPrinting();                                              // true after the user ended a paged listing
void ioPrintCellArray(const dqArray_tag* cell, std::string* sink);  // {'a' [1 2 3] @f}; null sink: console
// A value as the prompt shows it, "name = value" and a newline at the end; null sink: console.
void ioPrintValue(const char* name, const dqArray_tag* value, std::string* sink);
const char* ioXlateContextWindow(const char* text, int, int);
void ioLanguageSwitcher(const char* language);

// Number format 1 to 13: short, long, shortE, longE, shortG, longG, hex, bank, +, rational, debug, shortEng,
// longEng. The first six differ, the rest print as short.
int GetPrtfmt();
void SetPrtfmt(int format);
char* GetNewline();  // writable, 2 bytes: "\n" loose, "" compact

// Diary: a file that console text is copied to
void nmDiaryFcn(const char* onOrOff);
bool nmIsDiaryEnabled();
const char* nmGetDiaryFile();
const char* nmUnwrittenDiary();  // a file that has lost some of its text; null if all could be written
void nmSetDiaryFile(const char* file);

// Feature switches. Callers read and write `value` directly, so an entry never moves.
struct svFeatureEntry {
    const char* name;
    int value;
    void (*changed)(int);
    dqGateway gateway;
};
void svRegisterFeature(const char* name, int value, void (*changed)(int), dqGateway gateway);
svFeatureEntry* svFindFeatureEntry(const char* name);  // null when unknown
bool svIsFeatureEnabled(const char* name);
// The command `feature`: value of a switch, or a new value for it.
void svFeatureGateway(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs);

// Run modes, set by the host program before start-up
struct svRunMode {
    bool java, javaAWT, javaDesktop, standalone, engine;
};
svRunMode& svGetRunMode();
bool svJavaUseJVM();
bool svIsJavaEnabled();
bool svJavaUseAWT();
bool svJavaUseDesktop();
bool svIsStandaloneMode();
bool svIsEngineEvalMode();

const char* svXlate(const char* text);  // translation for labels and titles: the text itself
void svSleep(double seconds);           // ends early on an interrupt; 0 or less returns at once
void svRegisterDatabaseCommitCallback(void (*f)());
void svCommitDatabaseUpdateCallbacks();  // runs them in order of registration

// User events: posted now, handled later by the event loop, in order, each in a call frame.
using svUserEventHandler = void (*)(intptr_t argument);  // the argument is an int or a record
void mtInitializeCallbackServiceFromEventLoop(int (*create)(svUserEventHandler),
                                              void (*post)(int type, intptr_t argument));
// Returns the new event type, or -1 before the event loop has registered its functions.
int svWS_CreateUserEvent(svUserEventHandler handler);
void svWS_PostUserEvent(int type, intptr_t argument);

// Search path
//
// Returns the full name in the first folder that has the file, or null. Valid until the next call.
const char* mdFindFirstFileName(const char* name);
void mdAddPath(const char* folder);

// Data files: assignments whose right sides are literals. Opening one never runs code.
struct vltFile;
vltFile* vltOpen(const char* path, const char* mode);  // only "r"; null when it cannot be opened
dqArray_tag* vltGetNextVariable(vltFile* file);        // on the array list; null at the end or at a syntax error
void vltClose(vltFile* file);
