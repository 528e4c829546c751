// Advice on an error: what may help the user to mend it. Reports print it on a line below the text of the error, which
// itself stays as it is, for programs and scripts that compare it.
#pragma once

#include <string>

void dqAdvise(const std::string& advice);         // on the last error, unless it already has advice
std::string dqReportOf(const std::string& text);  // the text and, if it is that of the last error, the advice on it
