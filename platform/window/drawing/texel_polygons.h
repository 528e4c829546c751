// Pages take a textured triangle as polygons, one for each run of texels of the same colour.
#pragma once

#include <functional>
#include <optional>
#include <span>

#include "platform/window/window_types.h"

// uv has the column and row of the texture at each corner. Returns false, without a call of draw, if the texels are too
// small to be worth it.
using TexelColor = std::function<std::optional<uint32_t>(unsigned row, unsigned column)>;  // none: transparent
using DrawTexels = std::function<void(uint32_t color, std::span<const Spoint2> corners)>;
bool drawTexelPolygons(const Spoint2* triangle, const double* uv, unsigned rows, unsigned columns, const TexelColor&,
                       const DrawTexels& draw);
