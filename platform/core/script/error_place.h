// Where in a script file an error was raised.
#pragma once

#include <string>

namespace script {

struct Node;
struct Script;

// Both are called inside a catch block, and are about the exception that it handles.
void noteErrorPlace(const Script&, const Node& statement);  // the first statement in a file counts
std::string errorPlace();                                   // "plot.q, line 3"; empty if no file was running

}  // namespace script
