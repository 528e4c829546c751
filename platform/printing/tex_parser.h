// Reads markup and lays it out as it goes. Text, scripts and words are in tex_markup.cpp; what has parts of its own,
// such as a fraction, is in tex_structures.cpp.
#pragma once

#include "platform/printing/tex_row.h"

namespace tex {

// Declares a parser whose methods share one cursor, place_, into the source text. The small
// reading helpers defined here only move it forward, and the layout methods get their RowWriter
// and Style as arguments, so nested content can be written to a row of its own while reading goes
// on from the same place. Each Level object counts one step of nesting in depth_ for as long as it
// lives, and throws BadMarkup, which carries no details, when the nesting gets too deep.
struct BadMarkup {};

constexpr bool isLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }  // of a word

class Parser {
public:
    // The source is kept as a view, so its text must outlive the parser.
    Parser(WinRec* window, std::string_view source, Markup markup)
        : ruler_(window), source_(source), isFull_(markup == Markup::full) {}

    std::vector<Row> rows(const dqFont&);                            // throws BadMarkup
    const std::string& unknownWord() const { return unknownWord_; }  // the first one; empty for none

private:
    enum class End { ofText, ofGroup, ofIndex, ofBrackets, ofCell };
    class Level;
    using Structure = void (Parser::*)(std::string_view name, RowWriter&, const Style&);

    // Reading the source
    bool isAtEnd() const { return place_ >= source_.size(); }
    // At the end this gives '\0', which a source could also contain, so only isAtEnd tells the two
    // apart.
    char peek() const { return isAtEnd() ? '\0' : source_[place_]; }
    // Without the test for the end, take('\0') would match there and move place_ beyond the
    // source.
    bool take(char c) { return peek() == c && !isAtEnd() ? ++place_, true : false; }
    // Tests single bytes, so a character of several bytes is seen in pieces. The result is a view
    // into the source, empty if the first byte doesn't belong.
    std::string_view takeWhile(auto belongs) {
        const size_t start = place_;
        while (!isAtEnd() && belongs(source_[place_])) ++place_;
        return source_.substr(start, place_ - start);
    }
    void skipBlanks() {
        takeWhile([](char c) { return c == ' ' || c == '\n'; });
    }
    std::string_view takeCharacter();
    std::string_view takeUntil(char end);
    bool comesWord(std::string_view name) const;
    bool takeWord(std::string_view name);
    bool isMark(char c) const;

    // Text and words
    void sequence(RowWriter&, Style, End);
    bool ends(End) const;
    Row argument(const Style&);
    void write(RowWriter&, std::string_view character, const Style&);
    void writeText(RowWriter&, std::string_view, const Style&);
    bool takePrimes(RowWriter&, const Style&);
    void script(RowWriter&, const Style&, bool isRaised);
    // The style is not const here, unlike in most of its neighbours: a change reaches the caller's
    // style, while sequence works on its own copy.
    void command(RowWriter&, Style&);
    void character(RowWriter&, const Style&);
    bool changeStyle(std::string_view name, Style&);
    bool takeColor(Style&);
    bool function(std::string_view name, RowWriter&, const Style&);
    bool structure(std::string_view name, RowWriter&, const Style&);
    void asWritten(std::string_view word, RowWriter&, const Style&);

    // Structures
    static Structure structureNamed(std::string_view name);
    void fraction(std::string_view name, RowWriter&, const Style&);
    void root(std::string_view name, RowWriter&, const Style&);
    void brackets(std::string_view name, RowWriter&, const Style&);
    void operatorName(std::string_view name, RowWriter&, const Style&);
    void modulus(std::string_view name, RowWriter&, const Style&);
    void limits(std::string_view name, RowWriter&, const Style&);
    void accent(const Accent&, RowWriter&, const Style&);
    bool table(RowWriter&, const Style&);
    void largeOperator(std::string_view sign, RowWriter&, const Style&);
    std::string delimiter();
    Row bracket(const std::string& sign, double reach, const Style&) const;
    Row centred(Row, const Style&) const;

    const Ruler ruler_;
    const std::string_view source_;
    const bool isFull_;
    size_t place_ = 0;
    // Starts at -1 so that the first Level brings it to 0.
    int depth_ = -1;  // nesting of groups; the text itself is level 0
    double textSize_ = 0;
    std::string unknownWord_;
};

class Parser::Level {
public:
    explicit Level(Parser& parser) : depth_(parser.depth_) {
        constexpr int deepestNesting = 32;
        if (++depth_ > deepestNesting) {
            // The destructor doesn't run for an object whose constructor throws, so the count is
            // taken back here.
            --depth_;
            throw BadMarkup();
        }
    }
    ~Level() { --depth_; }
    // A copy would lower the count a second time.
    Level(const Level&) = delete;

private:
    int& depth_;
};

}  // namespace tex
