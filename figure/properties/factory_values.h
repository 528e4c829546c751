// Factory values of figures that are tables.
#pragma once

#include "include/value_types.h"

struct PropertyRecord;

namespace qv::figure {

extern const NReals factoryColormap;   // 64 colours around the wheel, from red to red
extern const NReals factoryDithermap;  // 64 colours that mix well
extern const NReals factoryAlphamap;   // 64 steps from 0 to 1

// Initialisers of their rows
void onesAsPointerShape(PropertyRecord*);
void topLeftAsHotSpot(PropertyRecord*);
void closereqAsCallback(PropertyRecord*);

const QCallback* standardCloseRequestFcn();  // lives for the process

}  // namespace qv::figure
