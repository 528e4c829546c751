// Raising errors, printing warnings, and the last error of the process.
#pragma once

// Raises a QException. Text from outside is an argument of "%s", never the format.
[[noreturn]] void dqErrorMsgIdAndTxt(const char* id, const char* format, ...) __attribute__((format(printf, 2, 3)));

// The host's numbered errors. Their texts are in errors.cpp.
enum class StandardError {
    tooManyInputs = 1,
    notEnoughInputs = 2,
    tooManyOutputs = 3,
    expectedNumericData = 9,
    sizesDisagree = 10,
    groupDoesNotPair = 13,
    unknownOption = 15,
    outOfMemory = 18,
    expectedFinite = 28,
    integerOutOfRange = 74,
};
[[noreturn]] void dqErrMsg(StandardError);

// Prints "Warning: " and the text, and returns.
void dqWarningMsgIdAndTxt(const char* id, const char* format, ...) __attribute__((format(printf, 2, 3)));
// Receives warnings instead of the console; null restores the console.
void dqSetWarningHook(void (*hook)(const char* id, const char* text));

// The last error stays until the next one or an explicit set; "" when there is none.
const char* dqGetLastErrMsg();
const char* dqGetLastErrId();
void dqSetLastErrIdAndMsg(const char* id, const char* text);

// 1: reports go to the console; -1 and 0: they do not. Returns the old mode.
int dqSetErrorMode(int mode);

// A translator is called inside catch (...). It rethrows, and raises a host error for the types it knows;
// what was thrown as a pointer it deletes.
void dqAddExceptionTranslator(void (*translate)());
// Call inside catch (...): rethrows the current exception as a host error.
[[noreturn]] void dqThrowHostError();
// Called just before a rethrow. It does nothing, because contexts free their lists during stack unwinding.
void dqCleanupForThrow();
