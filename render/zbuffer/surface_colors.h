// Looks up a pixel's colour in the colour table or in a texture. Indices that are out of range are clamped.
#pragma once

#include <algorithm>
#include <cstdint>

#include "include/render_records.h"
#include "platform/window/drawing/colors.h"
#include "render/zbuffer/buffer_values.h"

namespace qv::zbuffer {

class ColorRows {
public:
    explicit ColorRows(const Colortable_tag* table)
        : map_(table ? table->map : nullptr), count_(map_ ? table->length : 0) {}

    bool empty() const { return count_ <= 0; }  // then operator[] must not be called
    int32_t limit(int32_t row) const { return std::clamp(row, 0, count_ - 1); }
    Triple operator[](int32_t row) const {
        const double* red = map_ + limit(row);
        return {red[0], red[count_], red[2 * static_cast<int64_t>(count_)]};
    }

private:
    const double* map_;
    int32_t count_;
};

class Texels {
public:
    explicit Texels(const TriTexture& texture)
        : texture_(texture), last_(static_cast<int64_t>(texture.runCount) * texture.runLength - 1) {}

    bool empty() const { return last_ < 0 || texture_.runLength < 0 || !texture_.red; }
    // u at or beyond the run length reaches into the next run.
    Triple operator()(int64_t u, int64_t v) const {
        const int64_t texel = std::clamp<int64_t>(u + v * texture_.runLength, 0, last_);
        return {texture_.red[texel], texture_.green[texel], texture_.blue[texel]};
    }

private:
    TriTexture texture_;
    int64_t last_;
};

}  // namespace qv::zbuffer
