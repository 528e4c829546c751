// Lit lines, the edges of lit faces. Colours known at the ends are lit there once, and the unlit slot draws. Rows of
// the colour table, dashes and per-pixel lighting need routines of their own.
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
    // The factors do not depend on the surface's colour. That lets them be computed at the ends
    // and interpolated while the colour changes from pixel to pixel.
    const LightFactors factors = lighting.factors(normal, point);
    return joined(factors.diffuse, factors.specular);
}

// Returns the normal of an edge under flat lighting. The lighting model normalises it.
Triple commonNormal(const LitPrimitiveGeometry& geometry) {
    // A sum serves as well as a mean, since only the direction counts: (1, 0, 0) and (0, 1, 0)
    // give (1, 1, 0), halfway between them.
    const auto& normals = geometry.normals;
    return {normals[0][0] + normals[1][0], normals[0][1] + normals[1][1], normals[0][2] + normals[1][2]};
}

// Lights a surface with factors that change evenly along the line, without asking the lighting
// model again. Lanes 0 to 2 belong to the surface's colour, 3 to 5 to the highlights, in the order
// in which factorsAt joins them.
struct FactorLight {
    Gradient<6> factors;
    double reflectance;

    Triple lit(const Triple& surface) const {
        Triple color;
        for (int i = 0; i < 3; ++i) {
            const double value =
                litChannel(surface[i], factors.value.value[i], factors.value.value[3 + i], reflectance);
            // Limits the upper end only: 1.3 becomes 1, and lower values pass as they are.
            color[i] = value > 1 ? 1 : value;
        }
        return color;
    }
    void advance() { factors.advance(); }
};

// Interpolates the normal and the point and asks the lighting model anew for each colour. It keeps
// a reference to the Lighting, which must outlive the walk.
struct PixelLight {
    Gradient<6> normalAndPoint;
    const Lighting& lighting;

    PixelLight(const LineWalk& walk, const Lighting& lighting)
        : normalAndPoint(walk.gradient(joined(lighting.geometry->normals[0], lighting.geometry->points[0]),
                                       joined(lighting.geometry->normals[1], lighting.geometry->points[1]))),
          lighting(lighting) {}
    Triple lit(const Triple& surface) const {
        // Lanes 0 to 2 hold the normal and 3 to 5 the point, as the constructor joined them.
        return lighting.color(surface, normalAndPoint.value.triple(0), normalAndPoint.value.triple(3));
    }
    void advance() { normalAndPoint.advance(); }
};

// ---- The three lighting modes. Each is made once for a line; `along` returns the light of one pass. ----

struct FlatMode {
    FactorLight light;

    // The step is left empty, so that advancing keeps the factors found at the first end's point
    // with the common normal.
    explicit FlatMode(const Lighting& lighting)
        : light{{factorsAt(lighting, commonNormal(*lighting.geometry), lighting.geometry->points[0]), {}},
                lighting.material->specularColorReflectance} {}
    // The walk does not matter here: all passes share the same factors.
    FactorLight along(const LineWalk&) const { return light; }
};

// Asks the lighting model twice for a line, once at each end, however many passes its width takes.
// Each pass only interpolates between the two results.
struct GouraudMode {
    Lanes<6> atA, atB;
    double reflectance;

    explicit GouraudMode(const Lighting& lighting)
        : atA(factorsAt(lighting, lighting.geometry->normals[0], lighting.geometry->points[0])),
          atB(factorsAt(lighting, lighting.geometry->normals[1], lighting.geometry->points[1])),
          reflectance(lighting.material->specularColorReflectance) {}
    // The gradient runs between the unclipped ends and allows for the cuts, so that clipping a
    // line does not shift its light.
    FactorLight along(const LineWalk& walk) const { return {walk.gradient(atA, atB), reflectance}; }
};

// Has nothing to prepare, since the model is asked during the walk. It passes on a reference, so
// the Lighting must live until the last pass is drawn.
struct PhongMode {
    const Lighting& lighting;

    explicit PhongMode(const Lighting& lighting) : lighting(lighting) {}
    PixelLight along(const LineWalk& walk) const { return {walk, lighting}; }
};

// ---- The routines that light while they draw ----

struct Line {
    // Only refers to the slot's arguments, so a Line must not outlive the call that made it.
    RenderBuffer& buffer;
    const TriVertex *a, *b;
    LineWidth width;

    // Calls draw(walk) for each pass that is not clipped away.
    template <class Draw>
    void forEachPass(Draw draw) const {
        // A pass that is clipped away is skipped by itself; the other passes of a wide line are
        // still drawn.
        forEachWholePass([&](const TriVertex* from, const TriVertex* to) {
            LineWalk walk;
            if (prepareLine(buffer, *from, *to, walk)) draw(walk);
        });
    }
    // Calls draw(from, to) before clipping.
    template <class Draw>
    void forEachWholePass(Draw draw) const {
        // Wide lines are split here and not by calling the slot again, so that a lighting mode
        // made once can serve all passes. A width of 1 or less gives a single pass with the
        // caller's own ends.
        if (width > 1)
            drawPasses(*a, *b, width, draw);
        else
            draw(a, b);
    }
};

void PhongLineFlat(const Line& line, const Triple& color, const Lighting& lighting) {
    // The light is made anew for each pass, because its gradient depends on the length, the cuts
    // and the direction of that walk.
    line.forEachPass([&](const LineWalk& walk) {
        drawWalk(line.buffer, walk, Paint{OneColor{color}, PixelLight(walk, lighting), line.buffer.pixelInfo}, Solid{});
    });
}

void PhongLineRGB(const Line& line, const Triple& atA, const Triple& atB, const Lighting& lighting) {
    line.forEachPass([&](const LineWalk& walk) {
        // Colour and light take their gradients from the same walk, so both start at the same end
        // and advance together.
        const BlendedColor surface{walk.gradient(joined(atA), joined(atB))};
        drawWalk(line.buffer, walk, Paint{surface, PixelLight(walk, lighting), line.buffer.pixelInfo}, Solid{});
    });
}

// Rows cannot be lit at the ends and then blended: a line from row 1 to row 5 crosses rows 2 to 4,
// whose colours need not lie between those of the ends. So the row is looked up along the walk and
// lit there.
template <class Mode>
void drawIndexed(const Line& line, ColorIndex atA, ColorIndex atB, const Lighting& lighting) {
    const ColorRows rows(line.buffer.colorTable);
    // Tested before the mode is made, which may already ask the lighting model.
    if (rows.empty() || std::isnan(atA) || std::isnan(atB)) return;
    const Mode mode(lighting);
    line.forEachPass([&](const LineWalk& walk) {
        const BlendedRow surface(walk, rows, atA, atB);
        drawWalk(line.buffer, walk, Paint{surface, mode.along(walk), line.buffer.pixelInfo}, Solid{});
    });
}
// One instantiation for each mode: the choice is made before the walk, and the loop over the
// pixels does not test it.
constexpr auto FlatLitLineIndexed = drawIndexed<FlatMode>;
constexpr auto GouraudLineIndexed = drawIndexed<GouraudMode>;
constexpr auto PhongLineIndexed = drawIndexed<PhongMode>;

template <class Mode>
void drawStyled(const Line& line, const LineStylePattern& pattern, const Triple& color, const Lighting& lighting) {
    // The ends must be finite before any DashedLine is made, because its constructor writes the
    // phase that the next segment starts from.
    if (!isFinite(*line.a) || !isFinite(*line.b)) return;
    const Mode mode(lighting);
    // Stretched once, outside the passes, because the pattern depends on the window and not on the
    // ends.
    const LineStylePattern stretched = dashesFor(line.buffer, pattern);
    // The whole passes are needed here: dashes are counted from the ends before clipping, and
    // forEachPass would leave out passes that are not visible.
    line.forEachWholePass([&](const TriVertex* from, const TriVertex* to) {
        // Must precede the return below, so that a pass outside the clip area still moves the
        // phase on.
        const DashedLine dashes(stretched, *from, *to);
        LineWalk walk;
        if (!prepareLine(line.buffer, *from, *to, walk)) return;
        const Paint paint{OneColor{color}, mode.along(walk), line.buffer.pixelInfo};
        drawWalk(line.buffer, walk, paint, dashes.along(walk));
    });
}
// There is no flat instantiation, because a flat dashed line has one lit colour and goes to the
// unlit slot.
constexpr auto GouraudLineStyled = drawStyled<GouraudMode>;
constexpr auto PhongLineStyled = drawStyled<PhongMode>;

// ---- Slots ----

void drawBetween(RenderBuffer* buffer, const TriVertex* a, const TriVertex* b, const Triple& atA, const Triple& atB,
                 LineWidth width) {
    // The unlit slot wants one array for each channel, with the two ends side by side. The arrays
    // live on the stack, which suffices because the slot draws before it returns.
    const double red[] = {atA[0], atB[0]}, green[] = {atA[1], atB[1]}, blue[] = {atA[2], atB[2]};
    const TriColorSet colors{red, green, blue, 1, 2};
    buffer->drawLineInterp(buffer, a, b, &colors, width);
}

void drawLitLineFlat(RenderBuffer* buffer, const TriVertex* a, const TriVertex* b, RgbPointer color, LineWidth width,
                     const LitPrimitiveGeometry* geometry, const RenderMaterial* material, const RenderViewInfo* view,
                     const RenderLightList* lights) {
    const Triple surface{color[0], color[1], color[2]};
    switch (material->lightingMode) {
        case RenderMaterial::flat: {
            // One normal and one point give one colour for the whole line, so the light is
            // computed once and the unlit slot does the rest, width included.
            const Triple lit =
                LightingComputeColor(surface, commonNormal(*geometry), geometry->points[0], *material, *view, *lights);
            return buffer->drawLineFlat(buffer, a, b, lit.data(), width);
        }
        case RenderMaterial::gouraud: {
            const Lighting lighting{geometry, material, view, lights};
            // One surface colour becomes two lit ones, so the line goes to the interpolating slot
            // and not to the flat one.
            return drawBetween(buffer, a, b, lighting.color(surface, geometry->normals[0], geometry->points[0]),
                               lighting.color(surface, geometry->normals[1], geometry->points[1]), width);
        }
        case RenderMaterial::phong:
            // The temporary Lighting lives until the call returns, and so outlasts the PixelLight
            // objects that refer to it.
            return PhongLineFlat({*buffer, a, b, width}, surface, {geometry, material, view, lights});
        // With any other mode the surface's colour is drawn as it is, without light.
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
            // Both ends use the face's normal and the first point, so that only the surface's
            // colour changes along the line.
            const auto lit = [&](const Triple& c) {
                return lighting.color(c, geometry->faceNormal, geometry->points[0]);
            };
            return drawBetween(buffer, a, b, lit(atA), lit(atB), width);
        }
        case RenderMaterial::gouraud:
            return drawBetween(buffer, a, b, lighting.color(atA, geometry->normals[0], geometry->points[0]),
                               lighting.color(atB, geometry->normals[1], geometry->points[1]), width);
        case RenderMaterial::phong:
            return PhongLineRGB({*buffer, a, b, width}, atA, atB, lighting);
        default:
            return buffer->drawLineInterp(buffer, a, b, colors, width);
    }
}

void drawLitLineInterpIndex(RenderBuffer* buffer, const TriVertex* a, const TriVertex* b, ColorIndex atA,
                            ColorIndex atB, LineWidth width, const LitPrimitiveGeometry* geometry,
                            const RenderMaterial* material, const RenderViewInfo* view, const RenderLightList* lights) {
    const Line line{*buffer, a, b, width};
    // The Phong routine keeps a reference to this object, so it has to stay alive in this function
    // until the walk is done.
    const Lighting lighting{geometry, material, view, lights};
    switch (material->lightingMode) {
        case RenderMaterial::flat:
            return FlatLitLineIndexed(line, atA, atB, lighting);
        case RenderMaterial::gouraud:
            return GouraudLineIndexed(line, atA, atB, lighting);
        case RenderMaterial::phong:
            return PhongLineIndexed(line, atA, atB, lighting);
        default:
            return buffer->drawLineInterpIndex(buffer, a, b, atA, atB, width);
    }
}

void drawLitLineStyled(RenderBuffer* buffer, const TriVertex* a, const TriVertex* b, const LineStylePattern* pattern,
                       RgbPointer color, RgbPointer unused, LineWidth width, const LitPrimitiveGeometry* geometry,
                       const RenderMaterial* material, const RenderViewInfo* view, const RenderLightList* lights) {
    // A pattern that draws nothing returns before any light is computed, and leaves the dash phase
    // as it was.
    if (!isDrawn(*pattern)) return;
    const Line line{*buffer, a, b, width};
    const Triple surface{color[0], color[1], color[2]};
    switch (material->lightingMode) {
        case RenderMaterial::flat: {
            const Triple lit =
                LightingComputeColor(surface, commonNormal(*geometry), geometry->points[0], *material, *view, *lights);
            // The lit colour replaces the surface's. The argument `unused` can be null, since the
            // unlit slot only hands it on.
            return buffer->drawLineStyled(buffer, a, b, pattern, lit.data(), nullptr, width);
        }
        case RenderMaterial::gouraud:
            return GouraudLineStyled(line, *pattern, surface, {geometry, material, view, lights});
        case RenderMaterial::phong:
            return PhongLineStyled(line, *pattern, surface, {geometry, material, view, lights});
        default:
            return buffer->drawLineStyled(buffer, a, b, pattern, color, unused, width);
    }
}

// Textured lines have no lit form.
template <class... Arguments>
void drawNothing(Arguments...) {}

}  // namespace

void installLitLineSlots(RenderBuffer& buffer) {
    buffer.drawLitLineFlat = drawLitLineFlat;
    buffer.drawLitLineInterp = drawLitLineInterp;
    buffer.drawLitLineInterpIndex = drawLitLineInterpIndex;
    buffer.drawLitLineStyled = drawLitLineStyled;
    // These slots are filled all the same: the buffer starts out zeroed, and a call through an
    // empty slot would be a call through null. The template takes its parameters from the type of
    // each slot.
    buffer.drawLitLineTexture = drawNothing;
    buffer.drawLitLineTextureIndex = drawNothing;
}

}  // namespace qv::zbuffer
