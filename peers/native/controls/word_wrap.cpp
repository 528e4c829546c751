/*
 * Takes lines off the front of a text one by one: each grows character by character while the
 * caller's fits accepts it, and is then cut back to the end of its last whole word.
 */
#include "peers/native/controls/word_wrap.h"

#include <algorithm>

namespace qv::native {
namespace {

size_t endOfCharacter(std::string_view text, size_t start) {
    size_t end = start + 1;
    while (end < text.size() && (text[end] & 0xC0) == 0x80) ++end;
    return end;
}

size_t lengthOfFirstLine(std::string_view text, const std::function<bool(std::string_view)>& fits) {
    size_t length = endOfCharacter(text, 0);
    while (length < text.size() && fits(text.substr(0, endOfCharacter(text, length))))
        length = endOfCharacter(text, length);
    if (length == text.size()) return length;
    // The search includes the first character that did not fit. With room for three, "one two"
    // therefore still gives "one", because the blank at 3 ends the word.
    const size_t blank = text.rfind(' ', length);
    const size_t lastOfWord = blank == text.npos ? text.npos : text.find_last_not_of(' ', blank);
    return lastOfWord == text.npos ? length : lastOfWord + 1;
}

}  // namespace

std::vector<std::string_view> wrapWords(std::string_view text, const std::function<bool(std::string_view)>& fits,
                                        size_t mostLines) {
    std::vector<std::string_view> lines;
    while (!text.empty() && lines.size() < mostLines) {
        const size_t length = lines.emplace_back(text.substr(0, lengthOfFirstLine(text, fits))).size();
        text.remove_prefix(std::min(text.find_first_not_of(' ', length), text.size()));
    }
    return lines;
}

}  // namespace qv::native
