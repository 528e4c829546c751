// Textures in the driver: the targets of a frame, and the tables in which pixels look up their colour.
#pragma once

#include <memory>

#include "include/render_records.h"
#include "render/opengl/driver.h"

namespace qv::opengl {

class Texture {
public:
    Texture(GLenum format, int width, int height);  // within a ContextUse; stays bound to the unit for tables
    ~Texture();
    Texture(const Texture&) = delete;

    void bindTo(int unit) const;
    GLuint name() const { return name_; }
    bool isAlive() const;  // false once its context is lost

private:
    const int context_ = contextNumber;
    GLuint name_ = 0;
};

// A texture or a colormap. Entry i is texel i / step, counted row after row.
struct ColorTable {
    std::unique_ptr<Texture> texture;
    int runLength, last;
    int step;  // above 1 if there are more entries than the driver takes
};

// `alphas` may be null. Returns null if there are no colours, or no context.
std::shared_ptr<const ColorTable> uploadColors(const TriTexture&, const float* alphas);

// Truncates like the Z-buffer, so that a colour gives the same pixel in both.
inline uint32_t channelByte(double value) {
    return value > 0 ? (value < 1 ? static_cast<uint32_t>(value * 255) : 255) : 0;
}

}  // namespace qv::opengl
