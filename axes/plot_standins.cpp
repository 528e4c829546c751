// Answers of plot objects as long as their classes are not built: no object of them exists, so nobody hears these.
#include "include/internal/plot_services.h"

dqArray_tag* get_patch_XData(GObject_tag*) { return nullptr; }
dqArray_tag* get_patch_YData(GObject_tag*) { return nullptr; }
dqArray_tag* get_patch_ZData(GObject_tag*) { return nullptr; }
void compute_transformed_limits(GObject_tag*) {}
