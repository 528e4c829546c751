/*
 * Rewrites an SVG text in one pass from tag to tag. Text between the changes is copied as it is,
 * symbol tags become g tags, and each name found is replaced by blanks and a number. Only when the
 * whole text stands is its hash turned into letters that fill the blanks, so the prefix depends on
 * the content alone.
 */
#include "platform/window/drawing/portable_svg.h"

#include <algorithm>
#include <cstdint>
#include <unordered_map>
#include <vector>

using namespace std::string_view_literals;

namespace {

constexpr size_t prefixLength = 8;  // letters: with thousands of files on one page, two hardly ever have the same

// Calls visit(start, end) for each name in a tag: id="glyph0-1", xlink:href="#glyph0-1", clip-path="url(#clip1)".
template <class Visit>
void forEachNameIn(std::string_view tag, Visit visit) {
    for (size_t at = 0; (at = tag.find("=\"", at)) != std::string_view::npos;) {
        const std::string_view attribute = tag.substr(0, at);
        const size_t start = at + 2, end = tag.find('"', start);
        if (end == std::string_view::npos) return;
        const std::string_view value = tag.substr(start, end - start);
        constexpr std::string_view reference = "url(#";
        // The space keeps out attributes whose names merely end in id.
        if (attribute.ends_with(" id"))
            visit(start, end);
        else if (attribute.ends_with("href") && value.starts_with('#'))
            visit(start + 1, end);
        else if (const size_t found = value.find(reference); found != std::string_view::npos)
            visit(start + found + reference.size(), start + std::min(value.find(')', found), value.size()));
        // Goes on from the closing quote, so that text inside a value is not taken for an
        // attribute.
        at = end;
    }
}

std::string prefixFor(std::string_view content) {
    uint64_t hash = 14695981039346656037u;  // FNV-1a
    for (const unsigned char byte : content) hash = (hash ^ byte) * 1099511628211u;
    std::string prefix;
    for (size_t i = 0; i < prefixLength; ++i, hash /= 26) prefix += char('a' + hash % 26);
    return prefix;
}

}  // namespace

std::string portableSvg(std::string_view svg) {
    std::unordered_map<std::string_view, size_t> numbers;
    std::vector<size_t> prefixes;  // their places
    std::string renamed;
    renamed.reserve(svg.size() + svg.size() / 8);
    size_t copied = 0;
    for (size_t tag = svg.find('<'), end; tag != std::string_view::npos; tag = svg.find('<', end)) {
        // An unclosed tag extends to the end of the text.
        end = std::min(svg.find('>', tag), svg.size());
        for (const auto& [symbol, group] : {std::pair("<symbol"sv, "<g"), {"</symbol"sv, "</g"}}) {
            if (!svg.substr(tag).starts_with(symbol)) continue;
            renamed.append(svg, copied, tag - copied).append(group);
            copied = tag + symbol.size();
        }
        forEachNameIn(svg.substr(tag, end - tag), [&](size_t nameStart, size_t nameEnd) {
            const std::string_view name = svg.substr(tag + nameStart, nameEnd - nameStart);
            renamed.append(svg, copied, tag + nameStart - copied);
            prefixes.push_back(renamed.size());
            // emplace keeps the number of a known name, so an id and the references to it get the
            // same one. The first name gets 0.
            renamed.append(prefixLength, ' ')
                .append(std::to_string(numbers.emplace(name, numbers.size()).first->second));
            copied = tag + nameEnd;
        });
    }
    renamed.append(svg, copied);
    // Hashed while the blanks are still in place. They are as long as the prefix, so filling them
    // leaves the remembered places right.
    const std::string prefix = prefixFor(renamed);
    for (const size_t place : prefixes) renamed.replace(place, prefixLength, prefix);
    return renamed;
}
