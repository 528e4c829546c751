// Answers of plot objects as long as their classes are not built: no object of them exists, so nobody hears these.
// Weak, so that each real function takes its place by itself; this file goes with the last of them.
#include "include/internal/plot_services.h"

#define STAND_IN __attribute__((weak))

STAND_IN dqArray_tag* get_patch_XData(GObject_tag*) { return nullptr; }
STAND_IN dqArray_tag* get_patch_YData(GObject_tag*) { return nullptr; }
STAND_IN dqArray_tag* get_patch_ZData(GObject_tag*) { return nullptr; }
STAND_IN void compute_transformed_limits(GObject_tag*) {}
