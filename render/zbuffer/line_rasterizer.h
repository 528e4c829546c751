// The rasteriser for lines of every kind: it clips them and walks them pixel by pixel with a depth test. Template
// arguments choose where the colour of a pixel comes from, how it is lit, and whether the line is dashed.
// line_slots.cpp and lit_line_slots.cpp combine them.
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>

#include "render/zbuffer/buffer_values.h"
#include "render/zbuffer/interpolants.h"
#include "render/zbuffer/line_clipper.h"

namespace qv::zbuffer {

// Position in the dash pattern at which the next dashed line starts; shared by all buffers. One object draws its
// segments one after another and resets it before the first.
extern int32_t lineStylePhase;

constexpr int32_t positiveRemainder(int64_t value, int32_t period) {
    const auto rest = static_cast<int32_t>(value % period);
    return rest < 0 ? rest + period : rest;
}

// A value that changes by the same step with each pixel.
template <size_t count>
struct Gradient {
    Lanes<count> value, step;
    void advance() { value += step; }
};

// A clipped line, ready to be walked from its upper end (or its left one on a single row) to the other.
struct LineWalk {
    TriVertex start;  // not yet truncated to whole pixels
    TriVertexInt first;
    int32_t length = 0;               // pixels to go after the first; 0: the line lies in one pixel
    int32_t minor = 0;                // steps to the side among them
    int64_t along = 0, diagonal = 0;  // offsets in the buffer of the two kinds of step
    int32_t depthStep = 0;
    LineCuts cuts;
    bool reversed = false;  // from the side of the caller's second end to that of the first

    // Interpolates a value given at the caller's two ends, in the direction of the walk.
    template <size_t count>
    Gradient<count> gradient(const Lanes<count>& atA, const Lanes<count>& atB) const {
        const Lanes<count> from = cuts.a >= 0 ? between(atA, atB, cuts.a) : atA;
        const Lanes<count> to = cuts.b >= 0 ? between(atA, atB, cuts.b) : atB;
        const Lanes<count> step = (to - from) / length;
        return reversed ? Gradient<count>{to, step * -1.0} : Gradient<count>{from, step};
    }
};

// Returns false if the line is clipped away entirely.
bool prepareWalk(const RenderBuffer& buffer, TriVertex a, TriVertex b, LineWalk& walk);

struct Solid {
    bool isSet() const { return true; }
    void advance() {}
};

class Dashes {
public:
    Dashes(const LineStylePattern& pattern, int32_t position, bool reversed)
        : bits_(pattern.bits), period_(pattern.period), step_(reversed ? -1 : 1), position_(position) {}
    bool isSet() const { return bits_ >> position_ & 1; }
    void advance() {
        position_ += step_;
        if (position_ == period_) position_ = 0;
        if (position_ < 0) position_ = period_ - 1;
    }

private:
    uint32_t bits_;
    int32_t period_, step_, position_;
};

// The dashes of a line before it is clipped. Positions count from the caller's first end, whichever way the line is
// walked, so that a pattern continues along a polyline: the last pixel of a segment and the first of the next share one
// position. What is clipped away counts too. Otherwise each pass of a wide line would begin its dashes at its own cut.
class DashedLine {
public:
    DashedLine(const LineStylePattern& pattern, const TriVertex& a, const TriVertex& b)
        : pattern_(pattern), start_(a), phase_(lineStylePhase) {
        lineStylePhase = positionAt(std::trunc(b.x), std::trunc(b.y));
    }
    Dashes along(const LineWalk& walk) const {
        return {pattern_, positionAt(walk.first.x, walk.first.y), walk.reversed};
    }

private:
    int32_t positionAt(double x, double y) const {
        const double steps = std::max(std::abs(x - std::trunc(start_.x)), std::abs(y - std::trunc(start_.y)));
        return positiveRemainder(phase_ + static_cast<int64_t>(std::fmod(steps, pattern_.period)), pattern_.period);
    }

    const LineStylePattern pattern_;
    const TriVertex& start_;
    const int32_t phase_;
};

// `paint.pixel()` returns the packed colour and is called only for drawn pixels; `paint.advance()` steps by one pixel.
template <class Paint, class Pattern>
void drawWalk(const RenderBuffer& buffer, const LineWalk& walk, Paint paint, Pattern pattern) {
    uint32_t* const depths = buffer.depthBuffer;
    uint32_t* const pixels = buffer.colorBuffer;
    int64_t place = int64_t{walk.first.y} * buffer.width + walk.first.x;
    int64_t error = 2 * int64_t{walk.minor} - walk.length;
    const int64_t errorAlong = 2 * int64_t{walk.minor}, errorDiagonal = errorAlong - 2 * int64_t{walk.length};
    uint32_t depth = walk.first.z;
    for (int32_t left = walk.length;; --left) {
        if (depth <= depths[place] && pattern.isSet()) {
            depths[place] = depth;
            pixels[place] = paint.pixel();
        }
        if (left == 0) return;
        const bool aside = error > 0;
        error += aside ? errorDiagonal : errorAlong;
        place += aside ? walk.diagonal : walk.along;
        depth += static_cast<uint32_t>(walk.depthStep);
        paint.advance();
        pattern.advance();
    }
}

}  // namespace qv::zbuffer
