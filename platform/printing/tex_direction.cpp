// The order of a row's parts when some of them are written from right to left
#include <algorithm>
#include <utility>

#include "platform/printing/tex_row.h"
#include "platform/window/text/shaping.h"

namespace tex {

// Hebrew and Arabic run from right to left, past all parts of the line. Formulas keep their order.
void RowWriter::putInDrawingOrder() {
    const auto mayRunLeft = [](const Part& part) { return std::ranges::any_of(decodeUtf8(part.run), needsShaping); };
    if (std::ranges::none_of(parts_, mayRunLeft)) return;
    constexpr char32_t isolate = 0x2066, endOfIsolate = 0x2069, object = 0xFFFC, rightToLeftMark = 0x200F;
    std::u32string line;
    std::vector<size_t> owners;  // the part of each character
    bool isInFormula = false;
    const auto add = [&](std::u32string_view text, size_t owner) {
        line += text;
        owners.insert(owners.end(), text.size(), owner);
    };
    for (size_t i = 0; i < parts_.size(); ++i) {
        const Part& part = parts_[i];
        if (std::exchange(isInFormula, part.style.isFormula) != part.style.isFormula)
            add({isInFormula ? &isolate : &endOfIsolate, 1}, parts_.size());
        if (isInFormula)
            add(U"x", i);
        else if (part.isSpace)
            add(U" ", i);
        else if (part.run.empty())
            add({&object, 1}, i);
        else
            add(decodeUtf8(part.run), i);
    }
    std::vector<Part> ordered;
    for (const DirectedPart& directed : directedParts(line)) {
        const size_t first = ordered.size();
        for (size_t start = directed.start, end = start; start < directed.end; start = end) {
            const size_t owner = owners[start];
            while (end < directed.end && owners[end] == owner) ++end;
            if (owner == parts_.size()) continue;
            Part& whole = parts_[owner];
            std::u32string text = line.substr(start, end - start);
            // Signs alone do not tell their direction, and a bracket would not be turned around.
            const bool isSigns = std::ranges::none_of(text, needsShaping) && text.find_first_not_of(U' ') != text.npos;
            if (directed.isRightToLeft && isSigns) text += rightToLeftMark;
            const bool isText = !whole.style.isFormula && !whole.run.empty();
            Part& part = ordered.emplace_back(Part{.kind = whole.kind, .isSpace = whole.isSpace, .style = whole.style});
            part.run = isText ? encodeUtf8(text) : whole.run;
            part.isRightToLeft = directed.isRightToLeft;
            if (end < line.size() && owners[end] == owner) continue;  // the rest belongs to the end of the text
            part.row = std::move(whole.row);
            part.hasLimits = whole.hasLimits;
            std::ranges::move(whole.scripts, part.scripts);
            part.wasRaisedFirst = whole.wasRaisedFirst;
            part.primes = whole.primes;
        }
        if (directed.isRightToLeft) std::reverse(ordered.begin() + std::ptrdiff_t(first), ordered.end());
    }
    parts_ = std::move(ordered);
}

}  // namespace tex
