// The slots for triangles and lines. Each chooses the source of the colour and the lighting; primitives.cpp makes
// the geometry.
#include <algorithm>
#include <optional>
#include <vector>

#include "include/render_shading.h"
#include "platform/window/drawing/colors.h"
#include "render/opengl/primitives.h"
#include "render/zbuffer/surface_colors.h"

namespace qv::opengl {
namespace {

using Corner = const TriVertex*;
using MaybePaint = std::optional<Paint>;  // none: there is no colour, and nothing is drawn

// ---- Colour ----

Paint oneColor(RgbPointer rgb) {
    // A single colour fills all three places, so interpolation leaves it constant. With no feature
    // bits set, the shader takes the colour as it stands, and a line reads just the first two
    // places.
    const auto color = pixelColor(rgb);
    return {0, {color, color, color}, {}};
}

// `count` is 3 for a triangle and 2 for a line, and must not exceed the three places in Paint.
// Places beyond it stay zero.
Paint cornerColors(const TriColorSet& colors, int count) {
    Paint paint{};
    for (int i = 0; i < count; ++i)
        paint.color[i] = {static_cast<float>(colors.red[i]), static_cast<float>(colors.green[i]),
                          static_cast<float>(colors.blue[i])};
    return paint;
}

// Puts the row indices where the colours would go. The shader interpolates the index and looks up
// the colormap at each pixel, so a face passes through the rows between its corners instead of
// blending their RGB values.
MaybePaint rows(RenderBuffer* buffer, double a, double b, double c) {
    Canvas& canvas = canvasOf(buffer);
    const Colortable_tag* table = buffer->colorTable;
    // One NaN makes the sum NaN, so a single test covers all three indices. Infinities of opposite
    // sign also add up to NaN and draw nothing.
    if (!table || !table->map || std::isnan(a + b + c)) return std::nullopt;
    const int count = table->length;
    // While the flag is set, the colormap already in the frame is used and `table` is not read
    // again. A failed upload leaves the flag clear, so the next primitive tries again.
    if (!canvas.hasColormap) {
        // The map holds all reds, then all greens, then all blues. With 256 rows the greens start
        // at 256 and the blues at 512. It is passed as one run of `count` entries.
        auto colormap =
            uploadColors({table->map, table->map + count, table->map + 2 * int64_t{count}, 1, count}, nullptr);
        if (!colormap) return std::nullopt;
        canvas.frame.setColormap(std::move(colormap));
        canvas.hasColormap = true;
    }
    // The shader reads only the first component. It drops the fraction and clamps to the table, so
    // 2.7 means entry 2.
    const auto row = [](double index) { return std::array<float, 3>{static_cast<float>(index)}; };
    return Paint{colormapRows, {row(a), row(b), row(c)}, {}};
}

// The address of the texel data identifies a texture. The two overloads let texels() treat both
// kinds alike.
const void* sourceOf(const TriTexture& texture) { return texture.red; }
const void* sourceOf(const IndexTexture& texture) { return texture.index; }

std::shared_ptr<const ColorTable> upload(const Canvas& canvas, const TriTexture& texture) {
    return uploadColors(texture, canvas.plane);
}

// The software slots cannot do this conversion: they look up only the texels of one primitive at a time.
std::shared_ptr<const ColorTable> upload(const Canvas& canvas, const IndexTexture& texture) {
    // Turns indices into RGB before the upload, so that the shader can treat both kinds of texture
    // the same way.
    const zbuffer::ColorRows rows(canvas.buffer.colorTable);
    const int64_t count = int64_t{texture.runCount} * texture.runLength;
    // This also keeps `planes` from being empty when its elements are addressed below.
    if (rows.empty() || count < 1) return nullptr;
    // The three channels lie one after another. With 4 texels, texel 1 is stored at 1, 5 and 9.
    std::vector<double> planes(3 * count);
    for (int64_t i = 0; i < count; ++i) {
        // A value above INT32_MAX would turn negative in the cast, so it is capped first and stays
        // a large index.
        const Triple rgb = rows[static_cast<int32_t>(std::min<uint32_t>(texture.index[i], INT32_MAX))];
        for (int channel = 0; channel < 3; ++channel) planes[channel * count + i] = rgb[channel];
    }
    // `planes` is freed on return, so its contents must be read within this call.
    return uploadColors({&planes[0], &planes[count], &planes[2 * count], texture.runCount, texture.runLength},
                        canvas.plane);
}

// Passes texture coordinates in place of colours and makes sure that the frame holds the right
// texture. A texture is uploaded only when its address differs from the last one, so
// `textureSource` may stay set only as long as the memory there keeps its contents.
template <class AnyTexture>
MaybePaint texels(RenderBuffer* buffer, std::span<const TexCoord> corners, const AnyTexture& texture) {
    Canvas& canvas = canvasOf(buffer);
    if (!sourceOf(texture)) return std::nullopt;
    if (sourceOf(texture) != canvas.textureSource) {
        auto table = upload(canvas, texture);
        if (!table) return std::nullopt;
        canvas.frame.setTexture(std::move(table));
        // Recorded only after a successful upload, so that a failed one is not mistaken for the
        // current texture.
        canvas.textureSource = sourceOf(texture);
    }
    Paint paint{textured, {}, {}};
    for (size_t i = 0; i < corners.size(); ++i) {
        // One NaN coordinate drops the whole primitive, since interpolation would spread it over
        // the face.
        if (std::isnan(corners[i].u + corners[i].v)) return std::nullopt;
        paint.color[i] = {static_cast<float>(corners[i].u), static_cast<float>(corners[i].v), 0};
    }
    return paint;
}

// ---- Light ----

std::array<float, 4> record(const Triple& a, double last) {
    return {static_cast<float>(a[0]), static_cast<float>(a[1]), static_cast<float>(a[2]), static_cast<float>(last)};
}

// Only the first half is scaled. For lighting by pixel that is the normal; the point in the second
// half must keep its true position.
std::array<float, 6> joined(const Triple& a, double scale, const Triple& b) {
    std::array<float, 6> both;
    for (int i = 0; i < 3; ++i) {
        both[i] = static_cast<float>(a[i] * scale);
        both[3 + i] = static_cast<float>(b[i]);
    }
    return both;
}

// The last four arguments of a lit slot
struct Light {
    // The slots fill this struct from their trailing arguments by position, so the order of the
    // fields must match the order of those arguments. The pointers are borrowed for the length of
    // one call.
    const LitPrimitiveGeometry* geometry;
    const RenderMaterial* material;
    const RenderViewInfo* view;
    const RenderLightList* lights;

    bool isByPixel() const { return material->lightingMode == RenderMaterial::phong; }

    // The order of the records must match the Light block in shaders.cpp: three fixed ones, then
    // two for each light. Two lights therefore give 7 records.
    void sendTo(Canvas& canvas) const {
        const auto scaled = [](const Color_tag& c, double by) { return Triple{c.red * by, c.green * by, c.blue * by}; };
        canvas.light = {
            record(scaled(*view->ambientLightColor, material->ambientStrength), material->specularColorReflectance),
            record(view->viewVector, view->localViewer != PROJECTION_ORTHOGRAPHIC),
            record({material->diffuseStrength, material->specularStrength, material->specularExponent},
                   material->backFaceLighting)};
        // A negative count is treated as zero, because a span would turn it into a huge size.
        for (const RenderLight& light : std::span(lights->lights, std::max(lights->count, 0))) {
            canvas.light.push_back(record(light.position, light.style == LIGHT_LOCAL));
            canvas.light.push_back(record(scaled(*light.color, 1), 0));
        }
        canvas.frame.setLight(canvas.light);
    }

    // Computes the light on the CPU. The shader later multiplies the pixel's colour by the diffuse
    // half and adds the specular half.
    std::array<float, 6> factors(const Triple& normal, const Triple& point) const {
        const auto [diffuse, specular] = zbuffer::LightingComputeFactors(normal, point, *material, *view, *lights);
        return joined(diffuse, 1, specular);
    }

    // Normals are scaled down because the square of their length may overflow a float.
    double normalScale(int corners) const {
        // One scale serves all corners, because the direction of an interpolated normal depends on
        // their relative lengths. A largest part of 4e30 turns (0, 3e30, 4e30) into (0, 0.75, 1).
        // If all normals are zero, the scale is 1, which avoids a division by zero.
        double largest = 0;
        for (int i = 0; i < corners; ++i)
            for (double part : geometry->normals[i]) largest = std::max(largest, std::abs(part));
        return largest > 0 ? 1 / largest : 1;
    }

    // Adds lighting to a paint. An empty paint stays empty, and a mode outside the range from flat
    // to phong returns the paint unlit.
    MaybePaint on(RenderBuffer* buffer, MaybePaint paint, int corners) const {
        const int mode = material->lightingMode;
        if (!paint || mode < RenderMaterial::flat || mode > RenderMaterial::phong) return paint;
        // Needed for factors too: the shader reads the specular colour reflectance from this block
        // for every lit pixel.
        sendTo(canvasOf(buffer));
        paint->features |= isByPixel() ? litByPixel : litByFactors;
        const double scale = isByPixel() ? normalScale(corners) : 1;
        // Phong passes normals and points for the shader to light, and Gouraud passes factors for
        // each corner. Flat computes the factors once, from the face normal and the first point,
        // and copies them so that they stay constant over the face.
        for (int i = 0; i < corners; ++i) {
            if (mode == RenderMaterial::phong)
                paint->light[i] = joined(geometry->normals[i], scale, geometry->points[i]);
            else if (mode == RenderMaterial::gouraud)
                paint->light[i] = factors(geometry->normals[i], geometry->points[i]);
            else
                paint->light[i] = i > 0 ? paint->light[0] : factors(geometry->faceNormal, geometry->points[0]);
        }
        return paint;
    }
};

// ---- Slots ----

void triangle(RenderBuffer* buffer, Corner a, Corner b, Corner c, const MaybePaint& paint) {
    // The paint is made before this call, so the frame already has the colormap, texture and light
    // that the triangle needs.
    if (paint) addTriangle(canvasOf(buffer), *a, *b, *c, *paint);
}

void line(RenderBuffer* buffer, Corner a, Corner b, LineWidth width, const MaybePaint& paint,
          const LineStylePattern* dashes = nullptr) {
    if (paint) addLine(canvasOf(buffer), *a, *b, width, *paint, dashes);
}

// If the colours at the corners are known and the lighting is not per pixel, the software slot lights them and calls
// the unlit slot.
void installTriangleSlots(RenderBuffer& slots) {
    slots.drawTriangleFlat = [](RenderBuffer* buffer, Corner a, Corner b, Corner c, RgbPointer rgb) {
        triangle(buffer, a, b, c, oneColor(rgb));
    };
    slots.drawTriangleInterp = [](RenderBuffer* buffer, Corner a, Corner b, Corner c, const TriColorSet* colors) {
        triangle(buffer, a, b, c, cornerColors(*colors, 3));
    };
    slots.drawTriangleInterpIndex = [](RenderBuffer* buffer, Corner a, Corner b, Corner c, double p, double q,
                                       double r) { triangle(buffer, a, b, c, rows(buffer, p, q, r)); };
    // One lambda serves both kinds of texture. The type of the slot it is assigned to decides
    // `texture`, and with it the overload of upload().
    const auto drawTextured = [](RenderBuffer* buffer, Corner a, Corner b, Corner c, const TriTexCoords* places,
                                 const auto* texture) {
        triangle(buffer, a, b, c, texels(buffer, places->vertex, *texture));
    };
    slots.drawTriangleTexture = drawTextured;
    slots.drawTriangleTextureIndex = drawTextured;
    slots.drawLitTriangleFlat = [](RenderBuffer* buffer, Corner a, Corner b, Corner c, RgbPointer rgb,
                                   auto... lighting) {
        const Light light{lighting...};
        // Goes through the canvas's saved slot, because the buffer's own slot is this lambda and
        // would call itself.
        if (!light.isByPixel()) return canvasOf(buffer).software.drawLitTriangleFlat(buffer, a, b, c, rgb, lighting...);
        triangle(buffer, a, b, c, light.on(buffer, oneColor(rgb), 3));
    };
    slots.drawLitTriangleInterp = [](RenderBuffer* buffer, Corner a, Corner b, Corner c, const TriColorSet* colors,
                                     auto... lighting) {
        const Light light{lighting...};
        if (!light.isByPixel())
            return canvasOf(buffer).software.drawLitTriangleInterp(buffer, a, b, c, colors, lighting...);
        triangle(buffer, a, b, c, light.on(buffer, cornerColors(*colors, 3), 3));
    };
    // Never handed to the software slot: the colour is not known until the shader looks up the
    // row, so the light has to travel with the paint and be applied afterwards.
    slots.drawLitTriangleInterpIndex = [](RenderBuffer* buffer, Corner a, Corner b, Corner c, double p, double q,
                                          double r, auto... lighting) {
        triangle(buffer, a, b, c, Light{lighting...}.on(buffer, rows(buffer, p, q, r), 3));
    };
    const auto drawLitTextured = [](RenderBuffer* buffer, Corner a, Corner b, Corner c, const TriTexCoords* places,
                                    const auto* texture, auto... lighting) {
        triangle(buffer, a, b, c, Light{lighting...}.on(buffer, texels(buffer, places->vertex, *texture), 3));
    };
    slots.drawLitTriangleTexture = drawLitTextured;
    slots.drawLitTriangleTextureIndex = drawLitTextured;
}

void installLineSlots(RenderBuffer& slots) {
    slots.drawLineFlat = [](RenderBuffer* buffer, Corner a, Corner b, RgbPointer rgb, LineWidth width) {
        line(buffer, a, b, width, oneColor(rgb));
    };
    slots.drawLineInterp = [](RenderBuffer* buffer, Corner a, Corner b, const TriColorSet* colors, LineWidth width) {
        line(buffer, a, b, width, cornerColors(*colors, 2));
    };
    slots.drawLineInterpIndex = [](RenderBuffer* buffer, Corner a, Corner b, double p, double q, LineWidth width) {
        // A line has two ends. The repeated q fills the third place, which is not read, and adds
        // nothing new to the NaN test.
        line(buffer, a, b, width, rows(buffer, p, q, q));
    };
    const auto drawTextured = [](RenderBuffer* buffer, Corner a, Corner b, const LineTexCoords* places,
                                 const auto* texture, LineWidth width) {
        line(buffer, a, b, width, texels(buffer, places->vertex, *texture));
    };
    slots.drawLineTexture = drawTextured;
    slots.drawLineTextureIndex = drawTextured;
    // The second colour is ignored. The gaps between dashes get alpha 0 in the shader, so what
    // lies behind them stays visible.
    slots.drawLineStyled = [](RenderBuffer* buffer, Corner a, Corner b, const LineStylePattern* dashes, RgbPointer rgb,
                              RgbPointer, LineWidth width) { line(buffer, a, b, width, oneColor(rgb), dashes); };
    slots.drawLitLineFlat = [](RenderBuffer* buffer, Corner a, Corner b, RgbPointer rgb, LineWidth width,
                               auto... lighting) {
        const Light light{lighting...};
        if (!light.isByPixel()) return canvasOf(buffer).software.drawLitLineFlat(buffer, a, b, rgb, width, lighting...);
        line(buffer, a, b, width, light.on(buffer, oneColor(rgb), 2));
    };
    slots.drawLitLineInterp = [](RenderBuffer* buffer, Corner a, Corner b, const TriColorSet* colors, LineWidth width,
                                 auto... lighting) {
        const Light light{lighting...};
        if (!light.isByPixel())
            return canvasOf(buffer).software.drawLitLineInterp(buffer, a, b, colors, width, lighting...);
        line(buffer, a, b, width, light.on(buffer, cornerColors(*colors, 2), 2));
    };
    slots.drawLitLineInterpIndex = [](RenderBuffer* buffer, Corner a, Corner b, double p, double q, LineWidth width,
                                      auto... lighting) {
        line(buffer, a, b, width, Light{lighting...}.on(buffer, rows(buffer, p, q, q), 2));
    };
    // Takes the shader path in every lighting mode, so the dashes, the colour and the light
    // factors stay together in one paint.
    slots.drawLitLineStyled = [](RenderBuffer* buffer, Corner a, Corner b, const LineStylePattern* dashes,
                                 RgbPointer rgb, RgbPointer, LineWidth width, auto... lighting) {
        line(buffer, a, b, width, Light{lighting...}.on(buffer, oneColor(rgb), 2), dashes);
    };
}

}  // namespace

// Overwrites the buffer's slots. The canvas's `software` must not be copied from the buffer after
// this, or the fallback of the lit slots would call itself.
void installMeshSlots(RenderBuffer& buffer) {
    installTriangleSlots(buffer);
    installLineSlots(buffer);
}

}  // namespace qv::opengl
