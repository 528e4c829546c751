// Regular expressions.
#pragma once

bool utRegexp(const char* pattern, const char* text);  // found anywhere in the text; a bad pattern is false
