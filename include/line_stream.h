// A fast way to replace the data of a line many times a second, as a scope display does. It bypasses the property
// system: no listener runs and no limits are updated.
#pragma once

#include "include/export.h"
#include "include/value_types.h"

struct GObject_tag;

// Call it once before the first samples. Returns 0, or 1 if there is no memory.
QV_EXPORT int CreateCacheInfoIfNeeded(GObject_tag* line);

// Replaces XData and YData with copies, draws from sample `first` on, and returns 0. Returns 1 and changes nothing if
// memory runs out, if the lengths of x, y and a non-empty ZData differ, if `first` is out of range, or if the line has
// no cache.
QV_EXPORT int SetAndDrawXYDataFast(GObject_tag* line, const NReals* x, const NReals* y, int first);
