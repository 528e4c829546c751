// Paper sizes in inches, portrait. The types are the values of the figure property PaperType.
#pragma once

#include "platform/window/window_types.h"

double hcPaperWidth(WinRec*, int type, int unused);   // 8.5 for an unknown type
double hcPaperHeight(WinRec*, int type, int unused);  // 11 for an unknown type
int hcMatchSize(double width, double height);         // a type with nearly this size; -1 for none
