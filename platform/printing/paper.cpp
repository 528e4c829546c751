#include "platform/printing/paper.h"

#include <cmath>

using namespace hardcopy;

namespace {

struct Paper {
    PaperType type;
    double width, height;
    bool isSecondName = false;  // an alias of another type's size; hcMatchSize never returns it
};
constexpr double mm = 1 / 25.4;

// In the order in which a size is looked up
constexpr Paper papers[] = {
    {usLetter, 8.5, 11},
    {usLegal, 8.5, 14},
    {tabloid, 11, 17},
    {a4, 210 * mm, 297 * mm},
    {a5, 148 * mm, 210 * mm},
    {a3, 297 * mm, 420 * mm},
    {a2, 420 * mm, 594 * mm},
    {a1, 594 * mm, 841 * mm},
    {a0, 841 * mm, 1189 * mm},
    {b0, 1000 * mm, 1414 * mm},
    {b1, 707 * mm, 1000 * mm},
    {b2, 500 * mm, 707 * mm},
    {b3, 353 * mm, 500 * mm},
    {b4, 250 * mm, 353 * mm},
    {b5, 176 * mm, 250 * mm},
    {ansiC, 17, 22},
    {ansiD, 22, 34},
    {ansiE, 34, 44},
    {archA, 9, 12},
    {archB, 12, 18},
    {archC, 18, 24},
    {archD, 24, 36},
    {archE, 36, 48},
    {ansiA, 8.5, 11, true},
    {ansiB, 11, 17, true},
    {a4Letter, 210 * mm, 297 * mm, true},
};

const Paper& paperOf(int type) {
    for (const Paper& paper : papers)
        if (paper.type == type) return paper;
    return papers[0];
}

// Positions count 2.53807 cm to the inch, so a size given in centimeters comes out 0.08 percent too large.
bool isNearly(double given, double size) { return std::abs(given - size) <= 0.0015 * size; }

}  // namespace

double hcPaperWidth(WinRec*, int type, int) { return paperOf(type).width; }
double hcPaperHeight(WinRec*, int type, int) { return paperOf(type).height; }

int hcMatchSize(double width, double height) {
    for (const Paper& paper : papers)
        if (!paper.isSecondName && isNearly(width, paper.width) && isNearly(height, paper.height)) return paper.type;
    return -1;
}
