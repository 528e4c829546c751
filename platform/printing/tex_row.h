// The parts of a row of markup: how they look, how large they are, and the space between them.
#pragma once

#include <map>

#include "platform/printing/tex_markup.h"
#include "platform/printing/tex_words.h"
#include "platform/window/text/glyphs.h"

namespace tex {

struct Style {
    dqFont font;
    std::optional<Color_tag> color = {};
    bool isFormula = false;
    bool isDisplayed = false;      // a formula on a line of its own, which has more room
    bool isMeasuredByInk = false;  // in formulas and their like; other rows are as high as the font's lines
    bool keepsBlanks = false;      // in formulas
    int scriptLevel = 0;           // 1 for a script, 2 for a script of a script
    bool isSlanted = true;         // the letters of formulas, unless a font was chosen
    const Alphabet* alphabet = nullptr;
    bool hasSmallCapitals = false;

    Style scaled(double factor) const;
    Style formula(bool isDisplayed) const;
    Style script() const;
    Style argument(bool isDisplayed = false) const;  // a part of a structure
    Style withLook(const Look&) const;
    bool looksLike(const Style&) const;
};

// Measures at the window's resolution without changing the window's font.
class Ruler {
public:
    // Lengths of a font in pixels
    struct Lengths {
        double em;
        double capHeight;
        double axis;  // the height of the minus sign, around which fractions and brackets are centred
        double rule;  // thickness of rules
    };

    explicit Ruler(WinRec* window) : window_(window) {}

    DeviceFont& fontOf(const Style& style) const { return *uiGetDeviceFont(window_, const_cast<dqFont*>(&style.font)); }
    const Lengths& lengthsOf(const Style&) const;
    Row rowOf(std::string text, const Style&) const;
    // A sign whose ink has the given size, zero for its own. Its stems keep their thickness across the larger side.
    // The ink starts at the row's start and stands on the baseline.
    Row signOfSize(const char* sign, const Style&, double width, double height) const;

private:
    WinRec* window_;
    mutable std::map<const DeviceFont*, Lengths> lengths_;
};

// The lower left corner is at (x, y).
Row ruleOf(const Style&, double x, double y, double width, double height);

// Builds a row. Consecutive texts of the same style become one piece.
class RowWriter {
public:
    // Complete rows go to `lines`. Without `lines`, as for a script, a line break becomes a blank.
    RowWriter(const Ruler& ruler, const Style& style, std::vector<Row>* lines = nullptr)
        : ruler_(ruler), style_(style), lines_(lines) {}

    void text(std::string_view, const Style&, Kind = Kind::ordinary);
    void append(Row, const Style&, Kind = Kind::ordinary);
    void space(double em, const Style&);
    // Belongs to what was written last. A raised script and a lowered one start at the same place.
    void script(Row, bool isRaised, const Style&);
    void prime(const Style&);
    void placeScripts(bool aboveAndBelow);  // of what was written last; integrals and texts have them beside
    void breakLine();
    Row finish();

private:
    struct Part {
        Kind kind = Kind::ordinary;
        bool isSpace = false;
        std::string run = {};  // text that may still grow; the row is made of it at the end
        Style style = {};
        Row row = {};
        bool hasLimits = false;              // scripts above and below
        std::optional<Row> scripts[2] = {};  // lowered, raised
        bool wasRaisedFirst = false;
        std::string primes = {};
        bool isRightToLeft = false;  // its scripts are on its left
    };

    Part& base(const Style&, bool isRaised);
    void smallCapitals(std::string_view, Style);
    void settleOperators();
    void putInDrawingOrder();  // tex_direction.cpp
    void endRun(Part&) const;
    void addScripts(Part&, double lowerStart) const;
    void addLimits(Part&) const;
    void addPrimes(Part&) const;

    const Ruler& ruler_;
    const Style style_;
    std::vector<Row>* lines_;
    std::vector<Part> parts_;
};

}  // namespace tex
