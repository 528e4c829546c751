// Answers of figures and their windows as long as there are no figures: no window, no figure, nothing to draw on.
// Each function leaves this file for the one that really does it.
#include "figure/figure_services.h"

void freeSelectionHandles(SelectionHandles*) {}
