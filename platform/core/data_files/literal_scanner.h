// The characters of a data file: blanks, words, quoted texts and numbers.
#pragma once

#include <algorithm>
#include <bit>
#include <charconv>
#include <cmath>
#include <limits>
#include <numbers>
#include <optional>

#include "platform/core/data_files/literals.h"
#include "platform/core/format_text.h"
#include "platform/core/saturate.h"

namespace data_files {

// Everything works on the one cursor `at`, and going back means assigning an earlier position to
// it. Loops need no test for the end where the final zero byte, being no blank, letter or digit,
// stops them.
class Scanner {
public:
    // The scanner relies on the zero byte that ends every std::string.
    explicit Scanner(const std::string& text) : at(text.data()), begin_(at), end_(at + text.size()) {}

    [[noreturn]] void fail(const std::string& what) const {
        // At the end of the text, whatever was expected is missing because the file stops, so that
        // is reported instead.
        if (atEnd()) throw LiteralError("The file is cut off");
        throw LiteralError(what + " in line " + std::to_string(1 + std::count(begin_, at, '\n')));
    }
    bool atEnd() const { return at == end_; }

    void skipBlanks() {  // and a comment, but not the end of the line
        while (*at == ' ' || *at == '\t' || *at == '\r') ++at;
        // The line break stays, because it can end an assignment or a row.
        if (*at == '#') at = std::find(at, end_, '\n');
    }
    void skipLines() {
        for (skipBlanks(); *at == '\n'; skipBlanks()) ++at;
    }
    bool take(char c) { return *at == c && (++at, true); }
    bool takeOnAnyLine(char c) {
        skipLines();
        return take(c);
    }
    void expect(char c) {
        if (!takeOnAnyLine(c)) fail(std::string("'") + c + "' is expected");
    }

    std::string_view word() {  // empty when none starts here
        const char* start = at;
        while (isLetter(*at) || (at > start && isDigit(*at))) ++at;
        return {start, at};
    }

    std::string quoted() {
        std::string text;
        // A doubled quote stands for one: in 'it''s' take() passes the first of the two, the
        // second is then seen and added, and the loop goes on.
        for (++at; !take('\'') || *at == '\''; text += *at++)
            if (atEnd() || *at == '\n') fail("A quote is not closed");
        return text;
    }

    // Returns nullopt and consumes nothing if no number starts here. Clamps to the range of an integer type.
    template <class T>
    std::optional<T> number() {
        if constexpr (std::is_floating_point_v<T>) {
            return real<T>();
        } else if constexpr (std::is_same_v<T, bool>) {
            const std::optional<double> value = real<double>();
            return value ? std::optional(*value != 0) : std::nullopt;
        } else {
            T exact;
            const auto [next, error] = std::from_chars(at, end_, exact);
            // Whole numbers skip double, which would turn 9007199254740993 into 9007199254740992.
            // If a point or letter follows, as in 2.5 or 1e3, or the number is out of range, it is
            // read again as double, rounded and clamped: 300 becomes 255 in uint8_t.
            if (error == std::errc() && *next != '.' && !isLetter(*next)) return at = next, exact;
            const std::optional<double> value = real<double>();
            return value ? std::optional(qv::saturate<T>(std::round(*value))) : std::nullopt;
        }
    }

    const char* at;

private:
    static bool isDigit(char c) { return c >= '0' && c <= '9'; }
    static bool isLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_'; }

    template <class T>
    std::optional<T> real() {
        // Looks past a minus sign without consuming it; the final zero byte keeps this index
        // within the text.
        const char first = at[*at == '-'];
        if (!isDigit(first) && first != '.') return named<T>();
        T value = 0;
        const auto [next, error] = core::readReal(at, end_, value);
        if (error != std::errc()) fail("A number is expected");
        at = next;
        return value;
    }

    template <class T>
    std::optional<T> named() {
        const char* start = at;
        const T sign = take('-') ? -1 : 1;
        const std::string_view name = word();
        if (name == "Inf") return sign * std::numeric_limits<T>::infinity();
        if (name == "pi") return sign * std::numbers::pi_v<T>;
        if (name == "NaN") return take('(') ? nanFromBits<T>() : std::numeric_limits<T>::quiet_NaN();
        // Gives back the minus sign and the word, so that the caller can try another kind of
        // literal.
        at = start;
        return std::nullopt;
    }

    template <class T>
    T nanFromBits() {
        BitsOf<T> bits = 0;
        at = std::from_chars(at, end_, bits, 16).ptr;
        // If no digits can be read, `bits` stays 0, which is no NaN, and the literal fails. Bits
        // that form an ordinary number are refused too.
        if (!take(')') || !std::isnan(std::bit_cast<T>(bits))) fail("The bits of a NaN are expected");
        return std::bit_cast<T>(bits);
    }

    const char *begin_, *end_;
};

}  // namespace data_files
