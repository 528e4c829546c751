// Splits script text into tokens, on demand: what a word means can depend on what the parser has just read.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/core/exceptions.h"

namespace script {

class SyntaxError : public Tavrin::QException {
public:
    SyntaxError(std::string text, bool endReached)
        : QException("ZEVRA:SyntaxError", std::move(text)), endReached(endReached) {}
    bool endReached;  // the text is incomplete, and more input could make it valid
};

enum class TokenKind { name, number, text, mark, lineEnd, textEnd };

struct Token {
    TokenKind kind = TokenKind::textEnd;
    size_t start = 0, end = 0;  // in the script's text
    bool blankBefore = false, blankAfter = false;
    double number = 0;
    std::string text;  // a name, an operator or bracket, or the contents of quotes
    bool is(const char* mark) const { return kind == TokenKind::mark && text == mark; }
    bool isName(const char* name) const { return kind == TokenKind::name && text == name; }
};

class Lexer {
public:
    Lexer(std::string_view text, std::string_view scriptName) : text_(text), name_(scriptName) {}
    Token next();
    // The rest of a statement in command syntax, `from` being the offset after its first name. Lexing continues after
    // it.
    std::vector<std::string> commandWords(size_t from);
    // True when what follows a statement's first name makes it a command with words.
    bool startsWords(size_t afterName) const;
    [[noreturn]] void fail(size_t offset, const std::string& what) const;
    size_t lineOf(size_t offset) const;  // counted from 1

private:
    char at(size_t offset) const { return offset < text_.size() ? text_[offset] : '\0'; }
    const char* remedy(size_t offset) const;
    void readNumber(Token& token);
    void readQuoted(std::string& out, bool acrossLines);

    std::string_view text_, name_;
    size_t position_ = 0;
};

}  // namespace script
