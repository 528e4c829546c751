// Where in a script file an error was raised.
#pragma once

#include <string>

namespace script {

struct Node;
struct Script;

// Call both inside a catch block; they refer to the exception being handled.
void noteErrorPlace(const Script&, const Node&);  // a statement or a row; the innermost one in a file is kept
std::string errorPlace();                         // "plot.q, line 3"; empty if no file was running

}  // namespace script
