// Faces and vertices: extents, normals, and conversions to and from lists of polygons.
//
// A face is a row of vertex numbers from 1, read up to the first NaN.
#pragma once

#include "platform/core/arrays/arrays.h"
#include "platform/geometry/matrix.h"

namespace gui_objects {

// Pairs for x, y and z over the vertices that faces use. An entry for which there is no vertex is NaN.
struct FaceVertexExtents {
    double limits[6];    // lowest, highest
    double nearZero[6];  // largest negative, smallest positive
    bool hasZeroZ() const { return limits[4] == 0 && limits[5] == 0; }
};
// Throws InvalidDataException if a face names a vertex that does not exist.
FaceVertexExtents computeFaceVertexExtents(const dqArray_tag* faces, const dqArray_tag* vertices);

struct FaceVertexDescriptor {
    dqArray_tag *faces, *vertices;  // persistent; replaced ones are destroyed by the conversion
    int counts[3];                  // numbers of x, y and z values
};
// Puts the x, y or z values (dimension 0 to 2) of a polygon list into the faces and vertices: an m-by-n value
// means n faces of m corners, a vector one face. Always true.
bool convert_XYZ_to_FaceVertex(FaceVertexDescriptor&, const dqArray_tag* value, int dimension);

// Colours of a polygon list from colours given for each vertex or face. The caller destroys the result.
dqArray_tag* convert_FaceVertexCData_to_CData(int vertexCount, const dqArray_tag* faces, const dqArray_tag* data);

// How many leading vertex numbers of a face lie in 1 .. vertexCount.
unsigned howManyPatchVerticesAreOk(unsigned face, unsigned faceCount, unsigned columns, const double* faces,
                                   unsigned vertexCount);

class PatchProxy {
public:
    virtual ~PatchProxy();
    virtual dqArray_tag* getFaces() = 0;
    virtual dqArray_tag* getVertices() = 0;
    virtual void setVertexNormals(dqArray_tag*) = 0;  // stores a copy, as does the next setter
    virtual dqArray_tag* getVertexNormals() = 0;      // never called: it would recompute the normals
    virtual void setFaceNormals(dqArray_tag*) = 0;
    virtual dqArray_tag* getFaceNormals() = 0;
    virtual int getNormalMode() = 0;
    virtual void setNormalMode(int) = 0;
};
void computePatchNormals(PatchProxy&);

}  // namespace gui_objects
