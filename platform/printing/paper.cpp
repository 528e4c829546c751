#include "platform/printing/paper.h"

#include <cmath>

namespace {

struct Paper {
    int type;
    double width, height;
    bool isSecondName = false;  // an alias of another type's size; hcMatchSize never returns it
};
constexpr double mm = 1 / 25.4;

// In the order in which a size is looked up
constexpr Paper papers[] = {
    {0, 8.5, 11},                   // usletter
    {1, 8.5, 14},                   // uslegal
    {25, 11, 17},                   // tabloid
    {7, 210 * mm, 297 * mm},        // A4
    {8, 148 * mm, 210 * mm},        // A5
    {5, 297 * mm, 420 * mm},        // A3
    {4, 420 * mm, 594 * mm},        // A2
    {3, 594 * mm, 841 * mm},        // A1
    {2, 841 * mm, 1189 * mm},       // A0
    {9, 1000 * mm, 1414 * mm},      // B0
    {10, 707 * mm, 1000 * mm},      // B1
    {11, 500 * mm, 707 * mm},       // B2
    {12, 353 * mm, 500 * mm},       // B3
    {13, 250 * mm, 353 * mm},       // B4
    {14, 176 * mm, 250 * mm},       // B5
    {17, 17, 22},                   // C
    {18, 22, 34},                   // D
    {19, 34, 44},                   // E
    {20, 9, 12},                    // arch-A
    {21, 12, 18},                   // arch-B
    {22, 18, 24},                   // arch-C
    {23, 24, 36},                   // arch-D
    {24, 36, 48},                   // arch-E
    {15, 8.5, 11, true},            // A
    {16, 11, 17, true},             // B
    {6, 210 * mm, 297 * mm, true},  // a4letter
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
