// Line specs: colour, line style and marker in one short text such as 'r--o', in any order.
#include <algorithm>
#include <cctype>
#include <cstring>
#include <string>
#include <utility>

#include "object_model/values/owned_values.h"
#include "platform/core/name_case.h"
#include "platform/window/drawing/marker_shapes.h"

namespace {

// A letter may be followed by the rest of its full name, or by the beginning of that rest.
constexpr struct {
    char letter;
    const char* rest;
    double rgb[3];
} colors[] = {
    {'y', "ellow", {1, 1, 0}}, {'m', "agenta", {1, 0, 1}}, {'c', "yan", {0, 1, 1}},  {'r', "ed", {1, 0, 0}},
    {'g', "reen", {0, 1, 0}},  {'b', "lue", {0, 0, 1}},    {'w', "hite", {1, 1, 1}}, {'k', "", {0, 0, 0}},
};
constexpr const char* restOfBlack = "lack";

class Scanner {
public:
    explicit Scanner(const char* text) : text_(foldName(text ? text : "")) {}

    bool isAtEnd() {
        while (peek() == ' ') ++place_;
        return place_ >= text_.size();
    }
    ColorPtr color() {
        for (const auto& c : colors) {
            if (!take(c.letter)) continue;
            bool isBlack = c.letter == 'b' && peek(1) == 'a';
            takeRest(isBlack ? restOfBlack : c.rest);
            return ColorPtr(isBlack ? create_ColorPtr() : create_ColorPtrFromRGB(c.rgb[0], c.rgb[1], c.rgb[2]));
        }
        return nullptr;
    }
    int lineStyle() {  // -1 for none
        if (take(':')) return LINE_DOT;
        if (!take('-')) return -1;
        return take('-') ? LINE_DASH : take('.') ? LINE_DASHDOT : LINE_SOLID;
    }
    int marker() {  // -1 for none
        for (int marker = 0; marker < int(std::size(markerShapes)); ++marker) {
            const char* name = markerShapes[marker].name;
            if (marker != MARKER_NONE && take(*name)) return takeRest(name + 1), marker;
        }
        return -1;
    }

private:
    char peek(size_t ahead = 0) const { return place_ + ahead < text_.size() ? text_[place_ + ahead] : '\0'; }
    bool take(char c) { return peek() == c && ++place_; }
    void takeRest(const char* rest) {
        while (*rest && take(*rest)) ++rest;
    }

    std::string text_;
    size_t place_ = 0;
};

// Fails for a second value of the same kind, and if the caller has passed no output for it.
bool store(int value, int* out, bool& isKnown) {
    if (!out || std::exchange(isKnown, true)) return false;
    *out = value;
    return true;
}

}  // namespace

bool parseLineSpec(const char* text, Color_tag** color, int* lineStyle, int* marker) {
    Scanner scan(text);
    ColorPtr found;
    bool hasLineStyle = false, hasMarker = false;
    while (!scan.isAtEnd()) {
        if (ColorPtr next = scan.color()) {
            if (found) return false;
            found = std::move(next);
        } else if (int style = scan.lineStyle(); style >= 0) {
            if (!store(style, lineStyle, hasLineStyle)) return false;
        } else if (int sign = scan.marker(); sign < 0 || !store(sign, marker, hasMarker)) {
            return false;
        }
    }
    if (found && !color) return false;
    if (found) *color = found.release();
    return true;
}

void StripWhiteSpace(char* text) {
    if (!text) return;
    char* end = std::remove_if(text, text + std::strlen(text), [](unsigned char c) { return std::isspace(c) != 0; });
    *end = '\0';
}

const char* stringAbbreviates(const char* abbreviation, const char* name) {
    if (!abbreviation) abbreviation = "";
    if (!name) name = "";
    return nameStartsWith(name, abbreviation) ? name + std::strlen(abbreviation) : nullptr;
}
