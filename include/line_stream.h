// New samples into a line, many times a second: a scope display. Properties, limits and listeners are not notified of
// them.
#pragma once

#include "include/export.h"
#include "include/value_types.h"

struct GObject_tag;

QV_EXPORT int CreateCacheInfoIfNeeded(GObject_tag* line);  // once, before the first samples. 0; 1: no memory

// Replaces XData and YData and draws from sample `first` on. 1, and nothing changes, when memory runs out, when x and y
// have different lengths or do not go with ZData, for a `first` beyond them, and for a line without a cache.
QV_EXPORT int SetAndDrawXYDataFast(GObject_tag* line, const NReals* x, const NReals* y, int first);
