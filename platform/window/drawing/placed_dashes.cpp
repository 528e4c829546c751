/*
 * Finds the visible dashes of one line. Its steps are first limited to the target's bounds plus
 * the stroke width; each remaining step is looked up in the pattern, and neighbours that are on
 * are joined into one dash. The result is empty without a target or a pattern.
 */
#include "platform/window/drawing/placed_dashes.h"

#include <cmath>

#include "platform/window/drawing/dash_patterns.h"
#include "platform/window/drawing/internals.h"
#include "platform/window/drawing/line_steps.h"
#include "platform/window/windows.h"

std::vector<Dash> placedDashes(WinRec* window, Spoint2 a, Spoint2 b, int lineType, int64_t offset) {
    const DashPattern& pattern = dashPatterns[lineType];
    const DrawTarget* target = currentTarget(window);
    std::vector<Dash> dashes;
    if (!target || !pattern.count) return dashes;
    const LineSteps line(a, b);
    const int margin = int(std::min(currentStroke(window).width, 32767.0));
    const zkrect bounds = target->bounds();
    int first = 0, end = line.length + 1;
    line.clip({bounds.top - margin, bounds.left - margin, bounds.bottom + margin, bounds.right + margin}, first, end);

    const double stretch = target->pixelsPerInch() / wm_PixelWidthPerIn(nullptr);  // above 1 on a page
    const auto isOn = [&](int step) {
        double place = std::fmod((offset + step) / stretch + pattern.phase, pattern.period);
        // fmod keeps the sign, so a negative place needs one period added: -3 in a period of 12
        // becomes 9.
        if (place < 0) place += pattern.period;
        int i = 0;
        while (i + 1 < pattern.count && place >= pattern.lengths[i]) place -= pattern.lengths[i++];
        // Even parts are dashes, odd ones gaps.
        return i % 2 == 0;
    };
    for (int step = first; step < end;) {
        const int from = step;
        const bool drawn = isOn(from);
        while (step < end && isOn(step) == drawn) ++step;
        // A line of one pixel has length 0.
        const double length = std::max(line.length, 1);
        if (drawn) dashes.push_back({line.pixel(from), line.pixel(step - 1), from / length, (step - 1) / length});
    }
    return dashes;
}
