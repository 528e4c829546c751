// Changes single corners of a patch through a polygon list with the size of its faces: a column for each face, or a
// vector for a single one. What the list does not change stays as it is.
#pragma once

#include <vector>

#include "platform/geometry/patch.h"

namespace gui_objects {

struct PatchCorners : FaceVertexDescriptor {
    // Filled when corners that shared a vertex get one each, because their values differ now: the old vertex of each
    // new one, from 0, or -1. Whatever else has a row for each vertex must follow.
    std::vector<int> oldVertices = {};
};

// Stores x, y or z values (dimension 0 to 2). Returns false, without a change, if the value has another size.
bool moveCorners(PatchCorners&, const dqArray_tag* value, int dimension);

// Returns the colours of the vertices from those of the corners, or null for a value of another size. `old` supplies
// the colours of vertices that no face uses; it may be null.
dqArray_tag* colorsFromCorners(PatchCorners&, const dqArray_tag* value, const dqArray_tag* old);

}  // namespace gui_objects
