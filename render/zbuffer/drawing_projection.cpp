// The one value that clipping at the near plane needs to know of the axes being drawn.
#include "include/internal/render_services.h"
#include "include/render_records.h"

static int drawingProjection = 0;

int get_drawing_projection() { return drawingProjection; }
void set_drawing_projection(int projection) { drawingProjection = projection; }
