// Lines wider than a pixel are drawn as several lines of one pixel, moved to both sides. They overlap, and an even
// width has its extra pixel above or on the left.
#pragma once

#include <cmath>

#include "render/zbuffer/line_rasterizer.h"

namespace qv::zbuffer {

// Calls drawMoved(x, y) for offsets in steps of half a pixel, from `start` to just short of `target`.
template <class DrawMoved>
void drawPassesTowards(const TriVertex& start, double targetX, double targetY, DrawMoved drawMoved) {
    const double wayX = targetX - start.x, wayY = targetY - start.y;
    double stepX = wayX < 0 ? -0.5 : 0.5, stepY = wayY < 0 ? -0.5 : 0.5;  // 0 once the target is reached
    double x = 0, y = 0;
    const auto restX = [&] { return targetX - (start.x + x); };
    const auto restY = [&] { return targetY - (start.y + y); };
    // Chooses the step that stays closer to the straight line.
    const auto stepsInX = [&] {
        if (restX() == 0 || stepX == 0) return false;
        if (restY() == 0 || stepY == 0) return true;
        return std::abs(wayY * restX() - (restY() - stepY) * wayX) >
               std::abs((restX() - stepX) * wayY - restY() * wayX);
    };
    do {
        if (stepsInX())
            x += stepX;
        else
            y += stepY;
        if (stepX * restX() < 0) {
            x += restX();
            stepX = 0;
        }
        if (stepY * restY() < 0) {
            y += restY();
            stepY = 0;
        }
        if (stepX * restX() <= 0 && stepY * restY() <= 0) return;
        drawMoved(x, y);
    } while (true);
}

// Calls draw(a, b) with the ends of each pass.
template <class Draw>
void drawPasses(const TriVertex& a, const TriVertex& b, int width, Draw draw) {
    if (!std::isfinite(a.x) || !std::isfinite(a.y) || !std::isfinite(b.x) || !std::isfinite(b.y)) return;
    const int32_t phase = lineStylePhase;
    const auto drawMoved = [&](double x, double y) {
        lineStylePhase = phase;  // so that the dashes of all passes lie side by side
        const TriVertex movedA{a.x + x, a.y + y, a.z}, movedB{b.x + x, b.y + y, b.z};
        draw(&movedA, &movedB);
    };
    drawMoved(0, 0);
    if (a.y == b.y || a.x == b.x) {
        for (int pass = 1; pass < width; ++pass) {
            const double offset = pass % 2 ? -(pass + 1) / 2 : pass / 2;
            if (a.y == b.y)
                drawMoved(0, offset);
            else
                drawMoved(offset, 0);
        }
        return;
    }
    const double dx = b.x - a.x, dy = b.y - a.y, length = std::sqrt(dx * dx + dy * dy);
    const double oneSide = width / (2 * length), otherSide = (width - 1) / (2 * length);
    drawPassesTowards(a, a.x + oneSide * dy, a.y - oneSide * dx, drawMoved);
    drawPassesTowards(a, a.x - otherSide * dy, a.y + otherSide * dx, drawMoved);
}

}  // namespace qv::zbuffer
