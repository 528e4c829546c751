// Paper sizes in inches, portrait. The types are the values of the figure property PaperType.
#pragma once

#include "platform/window/window_types.h"

namespace hardcopy {

// Other libraries pass these as numbers, so their order stays.
enum PaperType {
    usLetter,
    usLegal,
    a0,
    a1,
    a2,
    a3,
    a4Letter,
    a4,
    a5,
    b0,
    b1,
    b2,
    b3,
    b4,
    b5,
    ansiA,
    ansiB,
    ansiC,
    ansiD,
    ansiE,
    archA,
    archB,
    archC,
    archD,
    archE,
    tabloid,
    customPaper  // any other size
};

}  // namespace hardcopy

double hcPaperWidth(WinRec*, int type, int unused);   // 8.5 for an unknown type
double hcPaperHeight(WinRec*, int type, int unused);  // 11 for an unknown type
int hcMatchSize(double width, double height);         // a type with nearly this size; -1 for none
