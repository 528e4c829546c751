// Answers of plot objects as long as their classes are not built: no object of them exists, so nobody hears these.
#include "include/internal/plot_services.h"

void compute_transformed_limits(GObject_tag*) {}
