/*
 * Computes the colour that lighting gives to one point and compares it with sums worked out by
 * hand. The cases start from a scene of round numbers, change a few things in it and look at the
 * red channel. Two further tests turn the surface away from the viewer and check that separate
 * light factors, applied to a surface colour, give the same result as the direct computation.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "platform/window/drawing/colors.h"
#include "render/zbuffer/lighting_model.h"

using namespace qv::zbuffer;

namespace {

// A grey surface that faces up, seen from straight above, with one white light there.
struct Scene {
    // The light, the view and the light list point at members of this same scene, so a copied
    // scene would still use the first one's light. The cases therefore build a new scene and
    // change it by reference.
    Color_tag ambient{}, lightColor{};
    RenderLight light{{0, 0, 1}, &lightColor, 0};
    RenderMaterial material{RenderMaterial::phong, RenderMaterial::reverselit, 0.25, 0.5, 0.25, 1, 10};
    RenderViewInfo view{&ambient, {0, 0, 4}, 0};
    RenderLightList lights{&light, 1};
    Triple surface{0.5, 0.5, 0.5}, normal{0, 0, 1}, point{0, 0, 0};

    Scene() {
        ambient.red = ambient.green = ambient.blue = 1;
        lightColor = ambient;
    }
    double lit() const { return LightingComputeColor(surface, normal, point, material, view, lights)[0]; }
};

// Ambient strength 0.25 times surface 0.5. Facing the light adds 0.5 times 0.5 for diffuse light
// and a white highlight of 0.25, together 0.625.
constexpr double ambientOnly = 0.125;

TEST(Lighting, AddsAmbientDiffuseAndHighlight) {
    struct Case {
        const char* name;
        void (*change)(Scene&);
        double red;
    };
    const Case cases[] = {
        {"facing", [](Scene&) {}, ambientOnly + 0.25 + 0.25},
        {"long normal",
         [](Scene& s) {
             s.normal = {0, 0, 5};
         },
         0.625},
        {"no lights", [](Scene& s) { s.lights.count = 0; }, ambientOnly},
        {"no normal",
         [](Scene& s) {
             s.normal = {0, 0, 0};
         },
         ambientOnly},
        {"NaN in the normal",
         [](Scene& s) {
             s.normal = {0, NAN, 1};
         },
         ambientOnly},
        {"infinite normal",
         [](Scene& s) {
             s.normal = {0, 0, INFINITY};
         },
         ambientOnly},
        {"light behind the surface",
         [](Scene& s) {
             s.light.position = {0, 0, -1};
         },
         ambientOnly},
        {"highlight in the surface's colour", [](Scene& s) { s.material.specularColorReflectance = 0; }, 0.5},
        {"highlight in between", [](Scene& s) { s.material.specularColorReflectance = 0.5; }, 0.5625},
        {"grazing light, seen along its mirror image",
         [](Scene& s) {
             // At a right angle there is no diffuse light, but the mirrored ray runs straight to
             // the viewer and gives the full highlight.
             s.light.position = {1, 0, 0};
             s.view.viewVector = {-1, 0, 0};
         },
         ambientOnly + 0.25},
        {"highlight turned away from the viewer",
         [](Scene& s) {
             s.light.position = {1, 0, 0};
             // Just above the surface, so that its front is still seen, with the mirrored ray
             // going the other way.
             s.view.viewVector = {1, 0, 1e-9};
         },
         ambientOnly},
        {"exponent 1",
         [](Scene& s) {
             // 60 degrees from the mirrored ray, a cosine of 0.5: exponent 1 halves the highlight
             // to 0.125, and exponent 2 makes it 0.0625.
             s.view.viewVector = {std::sqrt(3), 0, 1};
             s.material.specularExponent = 1;
         },
         0.5},
        {"exponent 2",
         [](Scene& s) {
             s.view.viewVector = {std::sqrt(3), 0, 1};
             s.material.specularExponent = 2;
         },
         0.4375},
        {"exponent 2.5",
         [](Scene& s) {
             s.view.viewVector = {std::sqrt(3), 0, 1};
             s.material.specularExponent = 2.5;
         },
         0.375 + 0.25 * std::pow(0.5, 2.5)},
        {"local light over the point",
         [](Scene& s) {
             s.light = {{7, 7, 9}, &s.lightColor, 1};
             s.point = {7, 7, 0};
         },
         0.625},
        {"local light in the point",
         [](Scene& s) {
             s.light.style = 1;
             s.light.position = {0, 0, 0};
         },
         ambientOnly},
        {"light without a direction",
         [](Scene& s) {
             s.light.position = {0, 0, 0};
         },
         ambientOnly},
        {"viewer in the point",
         [](Scene& s) {
             s.view.localViewer = 1;
             // The viewer's place equals the point, so there is no direction for a highlight;
             // ambient and diffuse light remain.
             s.point = {0, 0, 4};
         },
         0.375},
        {"too bright", [](Scene& s) { s.material.ambientStrength = 3; }, 1},
    };
    for (const Case& c : cases) {
        Scene scene;
        c.change(scene);
        EXPECT_NEAR(scene.lit(), c.red, 1e-12) << c.name;
    }
}

TEST(Lighting, BackFacesFollowBackFaceLighting) {
    // Seen from below. Lit back faces take diffuse light from above, but the mirrored ray leaves
    // upwards, hence 0.375. With reverselit the normal turns to the viewer, so the light below
    // counts in full and the one above not at all.
    const struct {
        int backFaceLighting;
        double lightAbove, lightBelow;
    } cases[] = {
        {RenderMaterial::unlit, ambientOnly, ambientOnly},
        {RenderMaterial::lit, 0.375, ambientOnly},
        {RenderMaterial::reverselit, ambientOnly, 0.625},
    };
    for (const auto& c : cases) {
        Scene scene;
        scene.view.viewVector = {0, 0, -1};
        scene.material.backFaceLighting = c.backFaceLighting;
        EXPECT_NEAR(scene.lit(), c.lightAbove, 1e-12) << c.backFaceLighting;
        scene.light.position = {0, 0, -1};
        EXPECT_NEAR(scene.lit(), c.lightBelow, 1e-12) << c.backFaceLighting;
    }
}

TEST(Lighting, FactorsGiveTheSameColorsAndAreNotLimited) {
    Scene scene;
    // Makes the channels differ, so that a mix-up between them shows.
    scene.lightColor.green = 0.3;
    scene.normal = {0.3, 0.4, 2};
    scene.material.specularColorReflectance = 0.3;
    const Triple color =
        LightingComputeColor(scene.surface, scene.normal, scene.point, scene.material, scene.view, scene.lights);
    const LightFactors factors =
        LightingComputeFactors(scene.normal, scene.point, scene.material, scene.view, scene.lights);
    for (int i = 0; i < 3; ++i)
        EXPECT_NEAR(litChannel(scene.surface[i], factors.diffuse[i], factors.specular[i], 0.3), color[i], 1e-12);

    const RenderLight two[] = {scene.light, scene.light};
    scene.lights = {const_cast<RenderLight*>(two), 2};
    // Two lights times 0.8 times a cosine of 0.97 come to 1.55 even without ambient light. Factors
    // may pass 1; the limit applies to the finished colour.
    scene.material.diffuseStrength = 0.8;
    EXPECT_GT(LightingComputeFactors(scene.normal, scene.point, scene.material, scene.view, scene.lights).diffuse[0],
              1.5);
}

}  // namespace
