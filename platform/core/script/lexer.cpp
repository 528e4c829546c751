/*
 * Splits script text into tokens, one for each call of next, which skips blanks and a comment,
 * chooses how to read by the first character and leaves position_ just behind the token. After a
 * name, startsWords tells whether the rest of the statement reads as plain words; commandWords
 * then collects them and moves the same position_, so that next goes on behind them. Errors go
 * through fail, which throws a SyntaxError with line, column and a hint from remedy.
 */
#include "platform/core/script/lexer.h"

#include <algorithm>
#include <cstring>

#include "platform/core/format_text.h"

namespace script {
namespace {
// A carriage return is a blank, so CR LF line ends read like LF. A line feed is not, because next
// makes it a token.
bool isBlank(char c) { return c == ' ' || c == '\t' || c == '\r'; }
bool isDigit(char c) { return c >= '0' && c <= '9'; }
bool isLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_'; }
bool endsStatement(char c) { return c == '\0' || c == '\n' || c == ';' || c == ','; }

constexpr const char* longMarks[] = {"==", "!=", "<=", ">=", "&&", "||"};
constexpr const char* operatorCharacters = "+-*/^<>!=&|:";
}  // namespace

size_t Lexer::lineOf(size_t offset) const {
    return 1 + static_cast<size_t>(std::ranges::count(text_.substr(0, offset), '\n'));
}

// For what is often written by mistake, or out of habit.
const char* Lexer::remedy(size_t offset) const {
    const char before = offset > 0 ? at(offset - 1) : '\0', c = at(offset);
    // Zero is excluded first, since strchr would find it as the end of the list.
    const auto isOneOf = [](char each, const char* characters) { return each && std::strchr(characters, each); };
    const auto isWord = [](char each) { return isLetter(each) || isDigit(each); };
    if (before == '\'' && isWord(c)) return "; a text ends at the next quote, and one within it is written twice";
    if (c == '\'' && (isWord(before) || isOneOf(before, ")]}.")))
        return "; a text has a quote at each end, and transpose(x) turns a matrix";
    if (before == '.' && isOneOf(c, "*/^")) return "; without the '.', it works element by element";
    if (text_.substr(offset).starts_with("..")) return "; inside brackets, a statement goes on in the next line";
    if (c == '"') return "; texts take single quotes";
    if (c == '%') return "; a comment starts with '#'";
    if (c == '~')
        return isOneOf(at(offset + 1), ",])") ? "; a name is needed there, used or not" : "; 'not' is written '!'";
    if (c == '&' && at(offset + 1) != '&') return "; 'and' is written '&&'";
    if (c == '|' && at(offset + 1) != '|') return "; 'or' is written '||'";
    return "";
}

void Lexer::fail(size_t offset, const std::string& what) const {
    // In the first line rfind gives npos, and adding 1 wraps it to 0, so columns count from 1
    // there too.
    const size_t column = offset - (text_.substr(0, offset).rfind('\n') + 1) + 1;
    const std::string place = std::to_string(lineOf(offset)) + ":" + std::to_string(column);
    throw SyntaxError(std::string(name_) + ":" + place + ": " + what + remedy(offset), offset >= text_.size());
}

Token Lexer::next() {
    Token token;
    size_t before = position_;
    while (isBlank(at(position_))) ++position_;
    if (at(position_) == '#')
        while (position_ < text_.size() && text_[position_] != '\n') ++position_;
    // A comment counts as a blank, and its line end is left for the next token. Together with
    // blankAfter this tells [a -1] from [a - 1].
    token.blankBefore = position_ > before;
    token.start = position_;
    char c = at(position_);
    if (position_ >= text_.size()) {
        token.kind = TokenKind::textEnd;
    } else if (c == '\n') {
        token.kind = TokenKind::lineEnd;
        ++position_;
    } else if (isDigit(c) || (c == '.' && isDigit(at(position_ + 1)))) {
        readNumber(token);
    } else if (isLetter(c)) {
        token.kind = TokenKind::name;
        while (isLetter(at(position_)) || isDigit(at(position_))) token.text += text_[position_++];
    } else if (c == '\'') {
        token.kind = TokenKind::text;
        readQuoted(token.text, false);
    } else {
        token.kind = TokenKind::mark;
        token.text = c;
        for (const char* mark : longMarks)
            if (text_.substr(position_, 2) == mark) token.text = mark;
        // Pairs were matched above, so a lone '&' or '|' fails here. Zero needs its own test
        // because strchr would accept it.
        if (token.text.size() == 1 && (!c || !std::strchr("+-*/^<>!=()[]{},;:.@", c)))
            fail(position_, "unexpected character");
        position_ += token.text.size();
    }
    token.end = position_;
    token.blankAfter = isBlank(at(position_)) || at(position_) == '\n';
    return token;
}

void Lexer::readNumber(Token& token) {
    token.kind = TokenKind::number;
    auto [end, error] = core::readReal(text_.data() + position_, text_.data() + text_.size(), token.number);
    if (error != std::errc()) fail(position_, "bad number");
    position_ = end - text_.data();
    if (isLetter(at(position_))) fail(position_, "a number is followed by a letter");
}

void Lexer::readQuoted(std::string& out, bool acrossLines) {
    size_t start = position_++;
    for (;; ++position_) {
        char c = at(position_);
        if (position_ >= text_.size() || (c == '\n' && !acrossLines)) fail(start, "this quote is never closed");
        // Looks one character past the quote. A second quote is kept as one character and stepped
        // over by the loop; otherwise the text is done and position_ is already behind its closing
        // quote.
        if (c == '\'' && at(++position_) != '\'') return;
        out += c;
    }
}

// An operator starts a word just when something follows it directly. So "hold on" and "a -b" give
// true, while "a + b", "a = b" and "f (x)" give false.
bool Lexer::startsWords(size_t afterName) const {
    size_t word = afterName;
    while (isBlank(at(word))) ++word;
    if (word == afterName || endsStatement(at(word)) || std::strchr("=(#", at(word))) return false;
    size_t end = word;
    while (at(end) && std::strchr(operatorCharacters, at(end))) ++end;
    return end == word || !(isBlank(at(end)) || endsStatement(at(end)));
}

std::vector<std::string> Lexer::commandWords(size_t from) {
    std::vector<std::string> words;
    position_ = from;
    for (;;) {
        while (isBlank(at(position_))) ++position_;
        if (endsStatement(at(position_)) || at(position_) == '#') return words;
        // Added before its characters are read, so that a pair of quotes gives an empty word.
        // Quoted and bare pieces run together: a'b c'd becomes "ab cd".
        std::string& word = words.emplace_back();
        while (!isBlank(at(position_)) && !endsStatement(at(position_))) {
            if (at(position_) == '\'')
                readQuoted(word, true);  // a file name may hold a line end
            else
                word += text_[position_++];
        }
    }
}

}  // namespace script
