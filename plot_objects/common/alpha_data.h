// From alpha data (AlphaData, FaceVertexAlphaData) to alphas between 0 and 1, for patches, surfaces and images.
#pragma once

#include <span>
#include <vector>

#include "include/render_blending.h"
#include "include/render_buffer.h"
#include "include/value_types.h"
#include "platform/core/arrays/arrays.h"

struct GObject_tag;

namespace qv::plot {

// The values of AlphaDataMapping and of AlphaSpec::mode.
enum class AlphaMapping : int8_t { direct = 0, scaled = 1, none = 2 };
enum AlphaMode { ALPHA_VALUE = noNamedMode, ALPHA_FLAT = 0, ALPHA_INTERP = 1, ALPHA_TEXTURE = 2 };

// Returns the record to fill in. Null if the object is drawn opaque: it is not transparent, or the buffer cannot blend.
Blending* blendingFor(const GObject_tag*, const RenderBuffer*);

inline float limitAlpha(double alpha) { return alpha > 0 ? (alpha < 1 ? static_cast<float>(alpha) : 1) : 0; }  // NaN: 0

// Returns an alpha for each element, in their order, through the figure's Alphamap and the axes' ALim.
std::vector<float> alphasOf(GObject_tag*, const dqArray_tag* data, AlphaMapping);

}  // namespace qv::plot
