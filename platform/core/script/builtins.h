// What the files of built-in functions share. To add a function, write a gateway and a row in its file's
// table.
#pragma once

#include <string>

#include "platform/core/arrays/arrays.h"
#include "platform/core/script/interpreter.h"

namespace script {

struct Builtin {
    const char* name;
    dqGateway gateway;
};

template <size_t N>
bool registerBuiltins(const Builtin (&rows)[N]) {
    for (const Builtin& row : rows) inRegisterFunction(row.name, row.gateway);
    return true;
}

inline void needArguments(int nrhs, int fewest, int most) {
    if (nrhs < fewest) dqErrMsg(StandardError::notEnoughInputs);
    if (nrhs > most) dqErrMsg(StandardError::tooManyInputs);
}

// The text of a character array; raises an error for others.
std::string textOf(const dqArray_tag* a);

// sprintf for scripts: consumes the numbers and texts in `arguments` in order, and repeats the format while any are
// left.
std::string formatArguments(const std::string& format, int count, dqArray_tag** arguments);

}  // namespace script
