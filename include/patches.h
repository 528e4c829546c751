// The geometry of patches, for other libraries of the host. Faces and corners are counted from 0.
// The object must be a patch. Nothing is returned that the caller has to free.
#pragma once

#include "include/export.h"

struct GObject_tag;

QV_EXPORT int getNumFaces(GObject_tag* patch);

// Returns how many leading indices of the face name a vertex, and 0 for a face beyond the last one.
// A negative face raises the host's error for integers out of range.
QV_EXPORT int getNumVertices(GObject_tag* patch, int face);

// Stores the position, colour and alpha of one corner. A colour or an alpha that the data do not give is NaN.
// Returns 1 if a coordinate is NaN or there is no such corner, and 0 otherwise.
QV_EXPORT int getPatchVertexData(GObject_tag* patch, int face, int corner, double* x, double* y, double* z, double* red,
                                 double* green, double* blue, double* alpha);
