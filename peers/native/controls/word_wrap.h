// Breaks a paragraph of static text into lines.
#pragma once

#include <functional>
#include <string_view>
#include <vector>

namespace qv::native {

// Breaks at blanks, which are left out there, and inside a word only when it does not fit on a line of its own. Every
// line holds at least one character. The text is UTF-8; the lines are parts of it.
std::vector<std::string_view> wrapWords(std::string_view text, const std::function<bool(std::string_view)>& fits,
                                        size_t mostLines);

}  // namespace qv::native
