// The triangle slots. Each chooses the source of a pixel's colour and its lighting; triangle_rasterizer.h
// draws.
#include <cmath>

#include "render/zbuffer/buffer_slots.h"
#include "render/zbuffer/lighting_model.h"
#include "render/zbuffer/surface_colors.h"
#include "render/zbuffer/triangle_rasterizer.h"

namespace qv::zbuffer {
namespace {

// ---- What colours a pixel ----

struct OneColor {
    // The number of carried values has to match the Lanes that the draw function hands over for
    // each vertex. One colour for the whole triangle needs none.
    static constexpr size_t carried = 0, texels = 0;
    Triple rgb;

    Triple color(const auto&) const { return rgb; }
};

// The three carried values are red, green and blue, in the order in which drawColors fills them,
// so the blended lanes are the colour itself.
struct BlendedColor {
    static constexpr size_t carried = 3, texels = 0;

    Triple color(const auto& values) const { return values.surface.triple(); }
};

// What is blended across the triangle is the row number, and the table is read at each pixel.
// Between vertices with rows 10 and 20 appear the table's colours from the rows between, not a mix
// of the two end colours.
struct TableRow {
    static constexpr size_t carried = 1, texels = 0;
    ColorRows rows;

    // The blended row need not be a whole number, and it must fit int32_t before it can serve as
    // an index. C++ leaves a plain conversion of a floating-point value outside that range
    // undefined.
    Triple color(const auto& values) const { return rows[saturate<int32_t>(values.surface.value[0])]; }
};

// The carried values are u and v, from drawTexture. The plane is read only once the pixel's own
// coordinates are known, so lighting cannot be worked into the colour beforehand.
struct Texel {
    static constexpr size_t carried = 2, texels = 2;
    Texels plane;

    Triple color(const auto& values) const { return plane(values.u(), values.v()); }
};

// ---- How it is lit ----

struct NothingCarried {
    // With a count of 0, Triangle::draw never touches light.lighting, so a light derived from this
    // needs no such member.
    static constexpr size_t carried = 0;
    Lanes<0> atVertex(const Lanes<0>&) const { return {}; }
};

struct Unlit : NothingCarried {
    // Serves colours that are taken as they come: the caller's single colour, a table row or a
    // texel. Blended vertex colours go through UnlitInRange instead.
    uint32_t pixel(const Triple& surface, const Lanes<0>&, const _TrueColorPixelInfo_tag& format) const {
        return packPixelRGB(surface.data(), format);
    }
};

struct UnlitInRange : NothingCarried {
    // Gets the blended colours of drawTriangleInterp, among them those that drawLitVertices has
    // lit before.
    uint32_t pixel(const Triple& surface, const Lanes<0>&, const _TrueColorPixelInfo_tag& format) const {
        return packPixelClamped(surface[0], surface[1], surface[2], format);
    }
};

// The factors do not contain the surface's colour. That lets FaceLight work them out once per
// triangle and VertexLight once per vertex, while the table or the texture still supplies a
// different colour at each pixel.
uint32_t litPixel(const Triple& surface, const LightFactors& factors, const Lighting& lighting,
                  const _TrueColorPixelInfo_tag& format) {
    const auto lit = [&](int i) {
        return litChannel(surface[i], factors.diffuse[i], factors.specular[i],
                          lighting.material->specularColorReflectance);
    };
    return packPixelClamped(lit(0), lit(1), lit(2), format);
}

// Keeps a reference to the Lighting, which must therefore outlive the drawing.
struct FaceLight : NothingCarried {
    const Lighting& lighting;
    LightFactors factors;

    // The light is worked out here, once, from the face normal and the first vertex's point. All
    // pixels then share these factors, and only the surface's colour differs between them.
    explicit FaceLight(const Lighting& lighting)
        : lighting(lighting), factors(lighting.factors(lighting.geometry->faceNormal, lighting.geometry->points[0])) {}
    uint32_t pixel(const Triple& surface, const Lanes<0>&, const _TrueColorPixelInfo_tag& format) const {
        return litPixel(surface, factors, lighting, format);
    }
};

struct VertexLight {
    static constexpr size_t carried = 6;  // normal and point until clipping is done, then the two factors
    const Lighting& lighting;

    // Lanes 0 to 2 come in as the normal and leave as the diffuse factor; lanes 3 to 5 come in as
    // the point and leave as the specular factor. Both uses need six lanes, so one count covers
    // them.
    Lanes<6> atVertex(const Lanes<6>& normalAndPoint) const {
        const LightFactors factors = lighting.factors(normalAndPoint.triple(), normalAndPoint.triple(3));
        return joined(factors.diffuse, factors.specular);
    }
    // The lanes hold blended factors by now, no longer a normal and a point. Blending factors
    // instead of finished colours keeps the detail of a texture or colour table inside the
    // triangle.
    uint32_t pixel(const Triple& surface, const Lanes<6>& factors, const _TrueColorPixelInfo_tag& format) const {
        return litPixel(surface, {factors.triple(), factors.triple(3)}, lighting, format);
    }
};

struct PixelLight {
    static constexpr size_t carried = 6;
    const Lighting& lighting;

    // Passing the values on unchanged has the normal and the point themselves blended, so that
    // pixel() can work out the light anew at each place. A highlight can thus appear inside the
    // triangle even if no vertex has one.
    Lanes<6> atVertex(const Lanes<6>& normalAndPoint) const { return normalAndPoint; }
    uint32_t pixel(const Triple& surface, const Lanes<6>& normalAndPoint, const _TrueColorPixelInfo_tag& format) const {
        const Triple lit = lighting.color(surface, normalAndPoint.triple(), normalAndPoint.triple(3));
        return packPixelRGB(lit.data(), format);
    }
};

// ---- Drawing one triangle ----

struct Triangle {
    // A Triangle owns neither the buffer nor the vertices. It only bundles them for the length of
    // one slot call.
    RenderBuffer& buffer;
    const TriVertex *a, *b, *c;

    // at(i) returns the surface's values at vertex i.
    template <class Surface, class Light, class At>
    void draw(const Surface& surface, const Light& light, At at) const {
        // Gives the light's raw values at a vertex, the normal first and then the point, which is
        // the order that VertexLight and PixelLight read.
        const auto lit = [&](int vertex) -> Lanes<Light::carried> {
            // This has to be decided at compile time: the discarded branch names light.lighting,
            // which Unlit and UnlitInRange do not have.
            if constexpr (Light::carried == 0)
                return {};
            else
                return joined(light.lighting.geometry->normals[vertex], light.lighting.geometry->points[vertex]);
        };
        // Each vertex is handed over as its position, the surface's values and the light's values.
        // The array index has to match the vertex: 0 is a, 1 is b and 2 is c.
        TriangleRasterizer<Surface, Light>(buffer, surface, light)
            .draw({*a, at(0), lit(0)}, {*b, at(1), lit(1)}, {*c, at(2), lit(2)});
    }
};

template <class Light>
void drawColor(const Triangle& triangle, const Triple& rgb, const Light& light) {
    triangle.draw(OneColor{rgb}, light, [](int) { return Lanes<0>{}; });
}

template <class Light>
void drawColors(const Triangle& triangle, const TriColorSet& colors, const Light& light) {
    // TriColorSet keeps one array per channel, so the values of a vertex are gathered from three
    // arrays at the same index.
    triangle.draw(BlendedColor{}, light, [&](int i) {
        return Lanes<3>{colors.red[i], colors.green[i], colors.blue[i]};
    });
}

template <class Light>
void drawRows(const Triangle& triangle, const Triple& rows, const Light& light) {
    const ColorRows table(triangle.buffer.colorTable);
    // A sum is NaN as soon as one of its terms is, so one test covers all three rows: {1, NaN, 3}
    // drops the whole triangle. Infinite rows of opposite sign also add up to NaN. Without a table
    // there is no colour to look up, and nothing is drawn.
    if (table.empty() || std::isnan(rows[0] + rows[1] + rows[2])) return;
    triangle.draw(TableRow{table}, light, [&](int i) { return Lanes<1>{rows[i]}; });
}

template <class Light>
void drawTexture(const Triangle& triangle, const TriTexCoords& coords, const TriTexture& texture, const Light& light) {
    const Texels texels(texture);
    if (texels.empty()) return;
    // One NaN at a corner would spread to the coordinates blended from it, so the whole triangle
    // is left out.
    for (const TexCoord& corner : coords.vertex)
        if (std::isnan(corner.u) || std::isnan(corner.v)) return;
    triangle.draw(Texel{texels}, light, [&](int i) { return Lanes<2>{coords.vertex[i].u, coords.vertex[i].v}; });
}

// The routines that light while they draw.
constexpr auto FlatLitTriangleIndexed = drawRows<FaceLight>;
// Only table rows and textures need flat and Gouraud routines of their own. Where the vertex
// colours are known, drawLitTriangleFlat and drawLitTriangleInterp light them beforehand and use
// an unlit slot.
constexpr auto FlatLitTriangleTexture = drawTexture<FaceLight>;
constexpr auto GouraudTriangleIndexed = drawRows<VertexLight>;
constexpr auto GouraudTriangleTexture = drawTexture<VertexLight>;
// Lighting at each pixel cannot be done beforehand for any kind of surface, so all four have a
// routine here.
constexpr auto PhongTriangleFlat = drawColor<PixelLight>;
constexpr auto PhongTriangleRGB = drawColors<PixelLight>;
constexpr auto PhongTriangleIndexed = drawRows<PixelLight>;
constexpr auto PhongTriangleTexture = drawTexture<PixelLight>;

// ---- Slots ----

void drawTriangleFlat(RenderBuffer* buffer, const TriVertex* a, const TriVertex* b, const TriVertex* c,
                      RgbPointer color) {
    drawColor({*buffer, a, b, c}, {color[0], color[1], color[2]}, Unlit{});
}

void drawTriangleInterp(RenderBuffer* buffer, const TriVertex* a, const TriVertex* b, const TriVertex* c,
                        const TriColorSet* colors) {
    drawColors({*buffer, a, b, c}, *colors, UnlitInRange{});
}

void drawTriangleInterpIndex(RenderBuffer* buffer, const TriVertex* a, const TriVertex* b, const TriVertex* c,
                             ColorIndex atA, ColorIndex atB, ColorIndex atC) {
    drawRows({*buffer, a, b, c}, {atA, atB, atC}, Unlit{});
}

void drawTriangleTexture(RenderBuffer* buffer, const TriVertex* a, const TriVertex* b, const TriVertex* c,
                         const TriTexCoords* coords, const TriTexture* texture) {
    drawTexture({*buffer, a, b, c}, *coords, *texture, Unlit{});
}

// Colours known at the vertices are lit there once, and the unlit slot draws them.
void drawLitVertices(const Triangle& t, std::array<Triple, 3> colors, const Lighting& lighting) {
    const LitPrimitiveGeometry& geometry = *lighting.geometry;
    // In flat mode the three colours may still differ, but all are lit with the same normal and
    // point. Otherwise each is lit with its own vertex's values. The colours are a copy and can be
    // overwritten.
    if (lighting.material->lightingMode == RenderMaterial::flat)
        colors = lighting.colors(colors, geometry.faceNormal, geometry.points[0]);
    else
        for (int i = 0; i < 3; ++i) colors[i] = lighting.color(colors[i], geometry.normals[i], geometry.points[i]);
    // Here a, b and c are the lit colours; the vertices are t.a, t.b and t.c.
    const auto& [a, b, c] = colors;
    // Turns colours per vertex into arrays per channel. From (0.1, 0.2, 0.3), (0.4, 0.5, 0.6) and
    // (0.7, 0.8, 0.9), red becomes 0.1, 0.4, 0.7.
    const double red[] = {a[0], b[0], c[0]}, green[] = {a[1], b[1], c[1]}, blue[] = {a[2], b[2], c[2]};
    // The set points to arrays of this function, so the slot must be done with it when it returns.
    const TriColorSet set = {red, green, blue, 1, 3};
    // The call goes through the buffer, so a slot that has been replaced there also draws the lit
    // triangles.
    t.buffer.drawTriangleInterp(&t.buffer, t.a, t.b, t.c, &set);
}

void drawLitTriangleFlat(RenderBuffer* buffer, const TriVertex* a, const TriVertex* b, const TriVertex* c,
                         RgbPointer color, const LitPrimitiveGeometry* geometry, const RenderMaterial* material,
                         const RenderViewInfo* view, const RenderLightList* lights) {
    const Triangle triangle{*buffer, a, b, c};
    const Triple rgb = {color[0], color[1], color[2]};
    switch (material->lightingMode) {
        case RenderMaterial::flat: {
            // One colour, normal and point give one lit colour for the whole face, so the flat
            // slot is enough.
            const Triple lit =
                LightingComputeColor(rgb, geometry->faceNormal, geometry->points[0], *material, *view, *lights);
            return buffer->drawTriangleFlat(buffer, a, b, c, lit.data());
        }
        case RenderMaterial::gouraud:
            // The three colours start out equal, but each is lit with its own normal and point, so
            // the result has to be blended.
            return drawLitVertices(triangle, {rgb, rgb, rgb}, {geometry, material, view, lights});
        case RenderMaterial::phong:
            // The Lighting is a temporary to which PixelLight holds a reference. It lives until
            // the end of this full expression, and so until the triangle is drawn.
            return PhongTriangleFlat(triangle, rgb, PixelLight{{geometry, material, view, lights}});
        default:
            // Any other mode draws the caller's colour unlit.
            return buffer->drawTriangleFlat(buffer, a, b, c, color);
    }
}

void drawLitTriangleInterp(RenderBuffer* buffer, const TriVertex* a, const TriVertex* b, const TriVertex* c,
                           const TriColorSet* colors, const LitPrimitiveGeometry* geometry,
                           const RenderMaterial* material, const RenderViewInfo* view, const RenderLightList* lights) {
    const Triangle triangle{*buffer, a, b, c};
    const Lighting lighting{geometry, material, view, lights};
    const auto rgb = [&](int i) -> Triple { return {colors->red[i], colors->green[i], colors->blue[i]}; };
    switch (material->lightingMode) {
        // Both modes share a call because drawLitVertices looks at the mode itself.
        case RenderMaterial::flat:
        case RenderMaterial::gouraud:
            return drawLitVertices(triangle, {rgb(0), rgb(1), rgb(2)}, lighting);
        case RenderMaterial::phong:
            return PhongTriangleRGB(triangle, *colors, PixelLight{lighting});
        default:
            return buffer->drawTriangleInterp(buffer, a, b, c, colors);
    }
}

void drawLitTriangleInterpIndex(RenderBuffer* buffer, const TriVertex* a, const TriVertex* b, const TriVertex* c,
                                ColorIndex atA, ColorIndex atB, ColorIndex atC, const LitPrimitiveGeometry* geometry,
                                const RenderMaterial* material, const RenderViewInfo* view,
                                const RenderLightList* lights) {
    const Triangle triangle{*buffer, a, b, c};
    const Lighting lighting{geometry, material, view, lights};
    const Triple rows = {atA, atB, atC};
    switch (material->lightingMode) {
        // The colour is known only after the table is read at the pixel, so even flat light is
        // carried to the pixels as factors.
        case RenderMaterial::flat:
            return FlatLitTriangleIndexed(triangle, rows, FaceLight(lighting));
        case RenderMaterial::gouraud:
            return GouraudTriangleIndexed(triangle, rows, VertexLight{lighting});
        case RenderMaterial::phong:
            return PhongTriangleIndexed(triangle, rows, PixelLight{lighting});
        default:
            return buffer->drawTriangleInterpIndex(buffer, a, b, c, atA, atB, atC);
    }
}

void drawLitTriangleTexture(RenderBuffer* buffer, const TriVertex* a, const TriVertex* b, const TriVertex* c,
                            const TriTexCoords* coords, const TriTexture* texture, const LitPrimitiveGeometry* geometry,
                            const RenderMaterial* material, const RenderViewInfo* view, const RenderLightList* lights) {
    const Triangle triangle{*buffer, a, b, c};
    const Lighting lighting{geometry, material, view, lights};
    switch (material->lightingMode) {
        // As with table rows, the texel is not known before the pixel is drawn, so each mode
        // lights while drawing.
        case RenderMaterial::flat:
            return FlatLitTriangleTexture(triangle, *coords, *texture, FaceLight(lighting));
        case RenderMaterial::gouraud:
            return GouraudTriangleTexture(triangle, *coords, *texture, VertexLight{lighting});
        case RenderMaterial::phong:
            return PhongTriangleTexture(triangle, *coords, *texture, PixelLight{lighting});
        default:
            return buffer->drawTriangleTexture(buffer, a, b, c, coords, texture);
    }
}

}  // namespace

// The lit slots call the unlit ones through the same buffer, so both groups have to be in place
// before a lit triangle is drawn.
void installTriangleSlots(RenderBuffer& buffer) {
    buffer.drawTriangleFlat = drawTriangleFlat;
    buffer.drawTriangleInterp = drawTriangleInterp;
    buffer.drawTriangleInterpIndex = drawTriangleInterpIndex;
    buffer.drawTriangleTexture = drawTriangleTexture;
    buffer.drawLitTriangleFlat = drawLitTriangleFlat;
    buffer.drawLitTriangleInterp = drawLitTriangleInterp;
    buffer.drawLitTriangleInterpIndex = drawLitTriangleInterpIndex;
    buffer.drawLitTriangleTexture = drawLitTriangleTexture;

    // Faces are never patterned, so these slots draw nothing.
    buffer.drawTriangleStyled = [](auto...) {};
    // A generic lambda without captures converts to whatever function pointer type the slot has.
    // The slot can be called like the others, and its arguments are ignored.
    buffer.drawLitTriangleStyled = [](auto...) {};
    buffer.drawLitTriangleStyledIndex = [](auto...) {};
}

}  // namespace qv::zbuffer
