// The Projection of the axes being drawn, which clipping at the near plane depends on.
#include "include/internal/render_services.h"
#include "include/render_records.h"

static int drawingProjection = PROJECTION_ORTHOGRAPHIC;

int get_drawing_projection() { return drawingProjection; }
void set_drawing_projection(int projection) { drawingProjection = projection; }
