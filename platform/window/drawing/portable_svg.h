// Mends Cairo's SVG files where programs that show them disagree with it.
#pragma once

#include <string>
#include <string_view>

// Gives the elements names that no other file has: a web page that includes several files looks for a name in all of
// them. The same drawing still gives the same file. Letters become groups, because Qt shows no symbols.
std::string portableSvg(std::string_view svg);
