// Figures in frames of the Java library. This build has none: every figure has a window of its own.
#pragma once

#include "include/figures.h"
#include "include/internal/figure_services.h"

bool QKV_IsJavaFrame(WinRec*);
