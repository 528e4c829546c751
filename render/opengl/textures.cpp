/*
 * Creates and deletes textures and packs colours with their alphas into tables for the shaders.
 * uploadColors checks its input, thins out the entries if there are too many, converts them to
 * bytes, and only then enters a context. The Texture constructor leaves the new texture bound, and
 * the upload that follows relies on this.
 */
#include "render/opengl/textures.h"

#include <algorithm>
#include <climits>
#include <vector>

#include "render/opengl/context.h"
#include "render/opengl/shaders.h"

namespace qv::opengl {

Texture::Texture(GLenum format, int width, int height) {
    gl.GenTextures(1, &name_);
    bindTo(tableUnit);
    gl.TexStorage2D(GL_TEXTURE_2D, 1, format, width, height);
    gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    gl.TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
}

Texture::~Texture() {
    // In a later context the same name could belong to another texture, so a lost one is not
    // deleted.
    if (!isAlive()) return;
    const ContextUse use;
    gl.DeleteTextures(1, &name_);
}

bool Texture::isAlive() const { return context_ == contextNumber && isContextAlive(); }

void Texture::bindTo(int unit) const {
    gl.ActiveTexture(GL_TEXTURE0 + unit);
    gl.BindTexture(GL_TEXTURE_2D, name_);
}

std::shared_ptr<const ColorTable> uploadColors(const TriTexture& colors, const float* alphas) {
    const int64_t count = int64_t{colors.runCount} * colors.runLength;
    if (!driver() || !colors.red || colors.runLength < 1 || count < 1 || count > INT_MAX) return nullptr;
    const auto dividedUp = [](int64_t a, int64_t b) { return static_cast<int>((a + b - 1) / b); };
    // With 200,000,000 entries and a limit of 16384 rows, step is 2, kept 100,000,000 and height
    // 12208.
    const int step = dividedUp(count, int64_t{tableWidth} * driver()->maxTextureSize), kept = dividedUp(count, step);
    const int width = std::min(kept, tableWidth), height = dividedUp(kept, tableWidth);

    std::vector<uint32_t> texels(static_cast<size_t>(width) * height);
    for (int64_t i = 0; i < kept; ++i) {
        const int64_t entry = i * step;
        // Adding half a step makes channelByte round: 0.25 gives 64, not 63.
        const uint32_t alpha = alphas ? channelByte(alphas[entry] + 0.5 / 255) : 255;
        texels[i] = alpha << 24 | channelByte(colors.red[entry]) << 16 | channelByte(colors.green[entry]) << 8 |
                    channelByte(colors.blue[entry]);
    }
    const ContextUse use;
    auto texture = std::make_unique<Texture>(GL_RGBA8, width, height);
    gl.TexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, width, height, GL_BGRA, GL_UNSIGNED_INT_8_8_8_8_REV, texels.data());
    return std::make_shared<ColorTable>(
        ColorTable{std::move(texture), colors.runLength, static_cast<int>(count - 1), step});
}

}  // namespace qv::opengl
