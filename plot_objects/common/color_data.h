// Colours given by the data of a mesh (CData, FaceVertexCData): rows of the colormap, or true colours of any numeric
// class.
#pragma once

#include <cmath>
#include <vector>

#include "include/render_records.h"
#include "platform/core/arrays/arrays.h"
#include "platform/window/drawing/colors.h"

namespace qv::plot {

// A row of the colormap in element 0, or red, green and blue from 0 to 1. All NaN means no colour.
using MeshColor = Triple;
inline constexpr MeshColor noMeshColor = {NAN, NAN, NAN};
inline bool isColor(const MeshColor& color) { return color[0] == color[0]; }

using ElementReader = double(const void* elements, size_t place);
ElementReader* readerOf(dqClassID);  // null for a class without numeric elements
double fullIntensityOf(dqClassID);   // the value that means full red, green, blue or alpha

// Reads indexed and true colours through one interface. The data are borrowed.
class MeshColors {
public:
    // rows: made by the object's Transform method, row after row of the m-by-n data; not read for true colours, which
    // are m-by-n-by-3. A list of n colours is n-by-1, or of true colours n-by-3 with columns = 1.
    MeshColors(const dqArray_tag* data, bool isTrueColor, int m, int n, const double* rows);

    bool isIndexed() const { return !planes_; }
    int rowCount() const { return m_; }
    int columnCount() const { return n_; }

    // An index beyond the data returns the colour of the nearest element.
    MeshColor operator()(int r, int c) const;
    bool areAllColors() const;

private:
    MeshColor rgb(size_t place) const;

    const void* planes_ = nullptr;
    double (*read_)(const void*, size_t) = nullptr;
    double highest_ = 1;  // the value of full red, green or blue
    int m_, n_;
    const double* rows_;
    friend class ColorPlanes;
};

// The colours as a texture, in planes of red, green and blue. Indices are clamped to the colormap.
class ColorPlanes {
public:
    ColorPlanes(const MeshColors&, const Colortable_tag*);
    TriTexture texture() const;  // points into this object; empty if there are no colours

private:
    int rows_, columns_;
    std::vector<double> values_;
};

}  // namespace qv::plot
