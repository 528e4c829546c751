#include "platform/window/drawing/color_bands.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <vector>

#include "platform/core/saturate.h"

namespace {

struct Corner {
    double x, y, row;
};
using Corners = std::vector<Corner>;

size_t after(size_t k, size_t count) { return k + 1 < count ? k + 1 : 0; }

// Whether the sides turn one way only, and once around. Neighbouring corners must differ.
bool isConvex(const Corners& p) {
    bool turnsLeft = false, turnsRight = false;
    int tops = 0;
    for (size_t a = 0; a < p.size(); ++a) {
        const size_t b = after(a, p.size()), c = after(b, p.size());
        const double turn = (p[b].x - p[a].x) * (p[c].y - p[b].y) - (p[b].y - p[a].y) * (p[c].x - p[b].x);
        turnsLeft |= turn > 0;
        turnsRight |= turn < 0;
        tops += p[b].y < p[a].y && p[c].y >= p[b].y;
    }
    return !(turnsLeft && turnsRight) && tops <= 1;
}

// The corner where the side from a to b reaches `place`, a fraction of its length.
Corner between(const Corner& a, const Corner& b, double place) {
    return {std::lerp(a.x, b.x, place), std::lerp(a.y, b.y, place), std::lerp(a.row, b.row, place)};
}

// A polygon whose colour changes evenly along its sides, and between them along each row of pixels.
class Shading {
public:
    Shading(Corners whole, std::span<const uint32_t> table, const DrawBand& draw)
        : whole_(std::move(whole)), table_(table), draw_(draw) {}

    void drawBands() const {
        const std::vector<Band> bands = findBands();
        for (size_t i = 0; i < bands.size(); ++i) {
            std::vector<Corners> parts = {whole_};
            if (i > 0) parts = cut(parts, bands[i].firstRow, 1);
            if (i + 2 < bands.size()) parts = cut(parts, bands[i + 2].firstRow, -1);  // the next band covers the rest
            for (const Corners& part : parts) draw(bands[i].color, part);
        }
    }

private:
    struct Band {
        int firstRow;
        uint32_t color;
    };
    std::vector<Band> findBands() const {
        const auto [lowest, highest] = std::ranges::minmax(whole_, {}, &Corner::row);
        const auto [left, right] = std::ranges::minmax(whole_, {}, &Corner::x);
        const auto [top, bottom] = std::ranges::minmax(whole_, {}, &Corner::y);
        const auto tableRow = [&](double row) { return std::clamp(qv::saturate<int>(row), 0, int(table_.size()) - 1); };
        const int first = tableRow(lowest.row), last = tableRow(highest.row);
        constexpr double narrowest = 2;  // pixels, at 600 an inch; the eye could not tell narrower bands apart
        const int most = std::max(1, qv::saturate<int>(std::max(right.x - left.x, bottom.y - top.y) / narrowest));
        const int step = (last - first) / most + 1;
        std::vector<Band> bands;
        for (int row = first; row <= last; row += step) {
            const uint32_t color = table_[std::min(row + step / 2, last)];
            if (bands.empty() || bands.back().color != color) bands.push_back({row, color});
        }
        return bands;
    }

    // Returns what has at least the given table row, or with the sign -1, at most.
    std::vector<Corners> cut(const std::vector<Corners>& parts, double row, int sign) const {
        std::vector<Corners> kept;
        for (const Corners& part : parts) {
            const auto isKept = [&](const Corner& c) { return sign * (c.row - row) >= 0; };
            const auto outside = std::ranges::find_if_not(part, isKept);
            if (outside == part.end())
                kept.push_back(part);
            else
                join(piecesOfOutline(part, outside - part.begin(), row, isKept), row, kept);
        }
        return kept;
    }

    // The runs of kept corners, each between the places where the outline enters and leaves what is kept.
    template <class IsKept>
    static std::vector<Corners> piecesOfOutline(const Corners& part, size_t outside, double row, IsKept isKept) {
        std::vector<Corners> pieces;
        for (size_t k = 0, a = outside; k < part.size(); ++k, a = after(a, part.size())) {
            const Corner &from = part[a], &to = part[after(a, part.size())];
            const bool enters = !isKept(from) && isKept(to), leaves = isKept(from) && !isKept(to);
            if (enters) pieces.emplace_back();
            if (isKept(from)) pieces.back().push_back(from);
            if (enters || leaves) pieces.back().push_back(between(from, to, (row - from.row) / (to.row - from.row)));
        }
        return pieces;
    }

    // Closes the pieces along the places that have the table row. There is at most one in a row of pixels, so of the
    // ends of all pieces, the first two from the top belong together, then the next two, and so on.
    void join(std::vector<Corners> pieces, double row, std::vector<Corners>& joined) const {
        std::vector<double> ends;
        for (const Corners& piece : pieces) ends.insert(ends.end(), {piece.front().y, piece.back().y});
        std::ranges::sort(ends);
        const auto pairOf = [&](const Corner& end) {
            return (std::ranges::lower_bound(ends, end.y) - ends.begin()) / 2;
        };
        while (!pieces.empty()) {
            Corners whole = std::move(pieces.back());
            pieces.pop_back();
            const Corner start = whole.front();
            for (auto next = pieces.begin(); pairOf(whole.back()) != pairOf(start) && next != pieces.end();) {
                if (pairOf(next->front()) != pairOf(whole.back())) {
                    ++next;
                    continue;
                }
                addBorder(Corner(whole.back()), next->front(), row, whole);
                whole.insert(whole.end(), next->begin(), next->end());
                pieces.erase(next);
                next = pieces.begin();
            }
            addBorder(Corner(whole.back()), start, row, whole);
            joined.push_back(std::move(whole));
        }
    }

    void addBorder(const Corner& from, const Corner& to, double row, Corners& added) const {
        if (whole_.size() == 3 || std::abs(to.y - from.y) < 2) return;  // in a triangle it is straight
        const double y = (from.y + to.y) / 2;
        const Corner middle = {placeOf(row, y), y, row};
        if (!(std::abs(middle.x - (from.x + to.x) / 2) > 1)) return;
        addBorder(from, middle, row, added);
        added.push_back(middle);
        addBorder(middle, to, row, added);
    }
    // Where the row of pixels has a table row. NaN if it has it everywhere or nowhere.
    double placeOf(double row, double y) const {
        Corner ends[2] = {};
        int count = 0;
        for (size_t a = 0; a < whole_.size() && count < 2; ++a) {
            const Corner &from = whole_[a], &to = whole_[after(a, whole_.size())];
            if ((from.y <= y) != (to.y <= y)) ends[count++] = between(from, to, (y - from.y) / (to.y - from.y));
        }
        return count < 2 || ends[0].row == ends[1].row
                   ? NAN
                   : std::lerp(ends[0].x, ends[1].x, (row - ends[0].row) / (ends[1].row - ends[0].row));
    }

    void draw(uint32_t color, const Corners& part) const {
        if (part.size() < 3) return;
        std::vector<Spoint2> points;
        points.reserve(part.size());
        for (const Corner& c : part)
            points.push_back({qv::saturate<int16_t>(std::round(c.x)), qv::saturate<int16_t>(std::round(c.y))});
        draw_(color, points);
    }

    const Corners whole_;
    const std::span<const uint32_t> table_;
    const DrawBand& draw_;
};

}  // namespace

bool hasColorBands(std::span<const Spoint2> polygon, const double* rows) {
    Corners outline;
    for (size_t k = 0; k < polygon.size(); ++k) {
        const Spoint2 p = polygon[k];
        if (!std::isfinite(rows[k])) return false;
        // Corners in the same place can have different colours, but do not matter for the shape.
        if (!(p == polygon[after(k, polygon.size())])) outline.push_back({double(p.x), double(p.y), rows[k]});
    }
    return outline.size() < 3 || isConvex(outline);
}

void drawColorBands(std::span<const Spoint2> polygon, const double* rows, std::span<const uint32_t> table,
                    const DrawBand& draw) {
    Corners corners;
    for (size_t k = 0; k < polygon.size(); ++k)
        corners.push_back({double(polygon[k].x), double(polygon[k].y), rows[k]});
    Shading(std::move(corners), table, draw).drawBands();
}
