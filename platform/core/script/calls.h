// Running whole texts and files, and the limits on nested user code.
#pragma once

#include "platform/core/script/walker.h"

namespace script {

// One level of nested user code; raises "ZEVRA:RecursionLimit" at the nesting limit.
class CallLevel {
public:
    CallLevel();
    ~CallLevel();
    CallLevel(const CallLevel&) = delete;
    CallLevel& operator=(const CallLevel&) = delete;
};
bool isRunning();         // whether any user code is running
uint64_t commandCount();  // run by user code so far. While it stays the same, user code has changed nothing.

Value parseFunctionHandle(const std::string& text, Scope* scope);  // captures from the scope
void runText(std::string_view text, std::string_view name, Scope* scope);
void runFile(const char* path, Scope* scope);

}  // namespace script
