// Lit lines, the edges of lit faces. Colours known at the ends are lit there once, and the unlit slot draws. Rows of
// the colour table, dashes and light by the pixel need lines of their own.
#include <cmath>

#include "render/zbuffer/buffer_slots.h"
#include "render/zbuffer/lighting_model.h"
#include "render/zbuffer/line_paints.h"
#include "render/zbuffer/page_dashes.h"
#include "render/zbuffer/wide_lines.h"

namespace qv::zbuffer {
namespace {

// Six lanes: the factor for the surface's colour and the one for its highlights.
Lanes<6> factorsAt(const Lighting& lighting, const Triple& normal, const Triple& point) {
    const LightFactors factors = lighting.factors(normal, point);
    return joined(factors.diffuse, factors.specular);
}

// The direction in which an edge of one colour is lit as a whole; the model does not mind its length.
Triple commonNormal(const Lighting& lighting) {
    const auto& normals = lighting.geometry->normals;
    return {normals[0][0] + normals[1][0], normals[0][1] + normals[1][1], normals[0][2] + normals[1][2]};
}

struct FactorLight {
    Gradient<6> factors;
    double reflectance;

    Triple lit(const Triple& surface) const {
        Triple color;
        for (int i = 0; i < 3; ++i) {
            const double value =
                litChannel(surface[i], factors.value.value[i], factors.value.value[3 + i], reflectance);
            color[i] = value > 1 ? 1 : value;
        }
        return color;
    }
    void advance() { factors.advance(); }
};

struct PixelLight {
    Gradient<6> normalAndPoint;
    const Lighting& lighting;

    PixelLight(const LineWalk& walk, const Lighting& lighting)
        : normalAndPoint(walk.gradient(joined(lighting.geometry->normals[0], lighting.geometry->points[0]),
                                       joined(lighting.geometry->normals[1], lighting.geometry->points[1]))),
          lighting(lighting) {}
    Triple lit(const Triple& surface) const {
        return lighting.color(surface, normalAndPoint.value.triple(0), normalAndPoint.value.triple(3));
    }
    void advance() { normalAndPoint.advance(); }
};

// Draws a line of any width; drawOne(walk) draws what is seen of each pass.
template <class DrawOne>
void drawLitLine(RenderBuffer& buffer, const TriVertex& a, const TriVertex& b, LineWidth width, DrawOne drawOne) {
    const auto drawPass = [&](const TriVertex* a, const TriVertex* b) {
        LineWalk walk;
        if (prepareLine(buffer, *a, *b, walk)) drawOne(walk);
    };
    if (width > 1)
        drawPasses(a, b, width, drawPass);
    else
        drawPass(&a, &b);
}

// Calls draw(light) with a function that gives the light along a walk, as the lighting mode asks.
template <class Draw>
void withLight(const Lighting& lighting, Draw draw) {
    const LitPrimitiveGeometry& geometry = *lighting.geometry;
    const double reflectance = lighting.material->specularColorReflectance;
    if (lighting.material->lightingMode == RenderMaterial::phong) {
        draw([&](const LineWalk& walk) { return PixelLight(walk, lighting); });
    } else if (lighting.material->lightingMode == RenderMaterial::gouraud) {
        const Lanes<6> atA = factorsAt(lighting, geometry.normals[0], geometry.points[0]);
        const Lanes<6> atB = factorsAt(lighting, geometry.normals[1], geometry.points[1]);
        draw([&](const LineWalk& walk) { return FactorLight{walk.gradient(atA, atB), reflectance}; });
    } else {
        const Lanes<6> everywhere = factorsAt(lighting, commonNormal(lighting), geometry.points[0]);
        draw([&](const LineWalk&) { return FactorLight{{everywhere, {}}, reflectance}; });
    }
}

void drawBetween(RenderBuffer* buffer, const TriVertex* a, const TriVertex* b, const Triple& atA, const Triple& atB,
                 LineWidth width) {
    const double red[] = {atA[0], atB[0]}, green[] = {atA[1], atB[1]}, blue[] = {atA[2], atB[2]};
    const TriColorSet colors{red, green, blue, 1, 2};
    buffer->drawLineInterp(buffer, a, b, &colors, width);
}

void drawLitLineFlat(RenderBuffer* buffer, const TriVertex* a, const TriVertex* b, RgbPointer color, LineWidth width,
                     const LitPrimitiveGeometry* geometry, const RenderMaterial* material, const RenderViewInfo* view,
                     const RenderLightList* lights) {
    const Lighting lighting{geometry, material, view, lights};
    const Triple surface{color[0], color[1], color[2]};
    const auto litAt = [&](int end) { return lighting.color(surface, geometry->normals[end], geometry->points[end]); };
    switch (material->lightingMode) {
        case RenderMaterial::flat: {
            const Triple lit = lighting.color(surface, commonNormal(lighting), geometry->points[0]);
            return buffer->drawLineFlat(buffer, a, b, lit.data(), width);
        }
        case RenderMaterial::gouraud:
            return drawBetween(buffer, a, b, litAt(0), litAt(1), width);
        case RenderMaterial::phong:
            return drawLitLine(*buffer, *a, *b, width, [&](const LineWalk& walk) {
                drawWalk(*buffer, walk, Paint{OneColor{surface}, PixelLight(walk, lighting), buffer->pixelInfo},
                         Solid{});
            });
        default:
            return buffer->drawLineFlat(buffer, a, b, color, width);
    }
}

void drawLitLineInterp(RenderBuffer* buffer, const TriVertex* a, const TriVertex* b, const TriColorSet* colors,
                       LineWidth width, const LitPrimitiveGeometry* geometry, const RenderMaterial* material,
                       const RenderViewInfo* view, const RenderLightList* lights) {
    const Lighting lighting{geometry, material, view, lights};
    const Triple atA = vertexColor(*colors, 0), atB = vertexColor(*colors, 1);
    switch (material->lightingMode) {
        case RenderMaterial::flat: {
            const auto lit = [&](const Triple& c) {
                return lighting.color(c, geometry->faceNormal, geometry->points[0]);
            };
            return drawBetween(buffer, a, b, lit(atA), lit(atB), width);
        }
        case RenderMaterial::gouraud:
            return drawBetween(buffer, a, b, lighting.color(atA, geometry->normals[0], geometry->points[0]),
                               lighting.color(atB, geometry->normals[1], geometry->points[1]), width);
        case RenderMaterial::phong:
            return drawLitLine(*buffer, *a, *b, width, [&](const LineWalk& walk) {
                const BlendedColor surface{walk.gradient(joined(atA), joined(atB))};
                drawWalk(*buffer, walk, Paint{surface, PixelLight(walk, lighting), buffer->pixelInfo}, Solid{});
            });
        default:
            return buffer->drawLineInterp(buffer, a, b, colors, width);
    }
}

void drawLitLineInterpIndex(RenderBuffer* buffer, const TriVertex* a, const TriVertex* b, ColorIndex atA,
                            ColorIndex atB, LineWidth width, const LitPrimitiveGeometry* geometry,
                            const RenderMaterial* material, const RenderViewInfo* view, const RenderLightList* lights) {
    if (material->lightingMode < RenderMaterial::flat || material->lightingMode > RenderMaterial::phong)
        return buffer->drawLineInterpIndex(buffer, a, b, atA, atB, width);
    const ColorRows rows(buffer->colorTable);
    if (rows.empty() || std::isnan(atA) || std::isnan(atB)) return;
    withLight({geometry, material, view, lights}, [&](auto lightAlong) {
        drawLitLine(*buffer, *a, *b, width, [&](const LineWalk& walk) {
            const BlendedRow surface(walk, rows, atA, atB);
            drawWalk(*buffer, walk, Paint{surface, lightAlong(walk), buffer->pixelInfo}, Solid{});
        });
    });
}

void drawLitLineStyled(RenderBuffer* buffer, const TriVertex* a, const TriVertex* b, const LineStylePattern* pattern,
                       RgbPointer color, RgbPointer unused, LineWidth width, const LitPrimitiveGeometry* geometry,
                       const RenderMaterial* material, const RenderViewInfo* view, const RenderLightList* lights) {
    if (!isDrawn(*pattern)) return;
    const Lighting lighting{geometry, material, view, lights};
    const Triple surface{color[0], color[1], color[2]};
    switch (material->lightingMode) {
        case RenderMaterial::flat: {
            const Triple lit = lighting.color(surface, commonNormal(lighting), geometry->points[0]);
            return buffer->drawLineStyled(buffer, a, b, pattern, lit.data(), nullptr, width);
        }
        case RenderMaterial::gouraud:
        case RenderMaterial::phong:
            return withLight(lighting, [&](auto lightAlong) {
                drawLitLine(*buffer, *a, *b, width, [&](const LineWalk& walk) {
                    const Paint paint{OneColor{surface}, lightAlong(walk), buffer->pixelInfo};
                    drawWalk(*buffer, walk, paint, Dashes(dashesFor(*buffer, *pattern), walk));
                });
            });
        default:
            return buffer->drawLineStyled(buffer, a, b, pattern, color, unused, width);
    }
}

// No caller lights a textured line.
template <class... Arguments>
void drawNothing(Arguments...) {}

}  // namespace

void installLitLineSlots(RenderBuffer& buffer) {
    buffer.drawLitLineFlat = drawLitLineFlat;
    buffer.drawLitLineInterp = drawLitLineInterp;
    buffer.drawLitLineInterpIndex = drawLitLineInterpIndex;
    buffer.drawLitLineStyled = drawLitLineStyled;
    buffer.drawLitLineTexture = drawNothing;
    buffer.drawLitLineTextureIndex = drawNothing;
}

}  // namespace qv::zbuffer
