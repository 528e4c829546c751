// Property rows that most plot objects share, each made from the field that a class keeps the value in:
//
//   constexpr PropertyRow rows[] = {displayName<&LineData::displayName>, annotation<&LineData::annotation>, eraseMode,
//                                   lineWidth<&LineData::lineWidth>, marker<&LineData::marker>, parent, ...};
//
// A class can adjust a row in its own table: displayName<&LightData::displayName>.status(hidden).
#pragma once

#include "include/render_records.h"
#include "object_model/object_deletion.h"
#include "object_model/properties/set_checks.h"
#include "object_model/properties/words.h"
#include "object_model/values/equality.h"
#include "object_model/values/owned_values.h"
#include "platform/window/drawing/marker_shapes.h"
#include "plot_objects/common/alpha_data.h"
#include "plot_objects/common/annotation.h"

using ColorSpecPtr = std::unique_ptr<ColorSpec, qv::Releaser<free_ColorSpec>>;

namespace qv::plot {

// Words and their values, in the order of listings.
inline constexpr PropertyEnumEntry eraseModeWords[] = {word("normal", ERASE_NORMAL),
                                                       word("background", ERASE_BACKGROUND), word("xor", ERASE_XOR),
                                                       word("none", ERASE_NONE)};
// Builds the word table for markers at compile time: the index sequence expands to one entry for
// each shape, with the shape's name as the word and its place in markerShapes as the value. The
// third shape, for example, gets the value 2. Marker fields hold these values, so constants such
// as MARKER_NONE must agree with the order of markerShapes, and a new order there changes what a
// stored number means.
template <size_t... marker>
constexpr auto wordsOfMarkers(std::index_sequence<marker...>) {
    // A function cannot return a plain array, so the entries travel inside a local struct. Callers
    // get its type through auto and reach the array as entries.
    struct {
        PropertyEnumEntry entries[sizeof...(marker)];
    } words = {{word(markerShapes[marker].name, int(marker))...}};
    return words;
}
// The sequence is as long as markerShapes, so a shape added there gets its word without a change
// here.
inline constexpr auto markerWords = wordsOfMarkers(std::make_index_sequence<std::size(markerShapes)>());

// The values of ColorSpec::mode.
enum ColorMode {
    // The mode of a spec that carries a colour through its pointer, as blackSpec and whiteSpec do.
    // It must differ from the values 0 to 4 below, or a given colour would be taken for one of the
    // words.
    COLOR_GIVEN = noNamedMode,
    COLOR_NONE = 0,
    COLOR_FLAT = 1,
    COLOR_INTERP = 2,
    // None of the word tables below lists this mode, so a row that uses them has no word for it.
    COLOR_TEXTURE = 3,
    COLOR_AUTO = 4
};
// The marker colour rows start as "auto" for the edge and "none" for the face, so a table that is
// passed to them needs both words.
inline constexpr PropertyEnumEntry lineMarkerColorWords[] = {word("none", COLOR_NONE), word("auto", COLOR_AUTO)};
// Adds "flat" to the words that line markers accept. A class picks one of the two tables through
// the Words argument of the marker colour rows.
inline constexpr PropertyEnumEntry meshMarkerColorWords[] = {word("none", COLOR_NONE), word("auto", COLOR_AUTO),
                                                             word("flat", COLOR_FLAT)};
// There is no "auto" here, unlike in the marker tables, so autoColor does not suit a row that uses
// these words.
inline constexpr PropertyEnumEntry edgeColorWords[] = {word("none", COLOR_NONE), word("flat", COLOR_FLAT),
                                                       word("interp", COLOR_INTERP)};
inline constexpr PropertyEnumEntry colorMappingWords[] = {word("direct", MAPPING_DIRECT),
                                                          word("scaled", MAPPING_SCALED)};
// Alpha can be left unmapped, so it has a "none" that colorMappingWords lacks. The casts give the
// plain int that an entry holds.
inline constexpr PropertyEnumEntry alphaMappingWords[] = {word("none", int(AlphaMapping::none)),
                                                          word("direct", int(AlphaMapping::direct)),
                                                          word("scaled", int(AlphaMapping::scaled))};
// FaceLighting and EdgeLighting share these words, but only FaceLighting names a factory value,
// which is flat.
inline constexpr PropertyEnumEntry lightingWords[] = {
    word("none", RenderMaterial::none), word("flat", RenderMaterial::flat), word("gouraud", RenderMaterial::gouraud),
    word("phong", RenderMaterial::phong)};
inline constexpr PropertyEnumEntry backFaceLightingWords[] = {word("unlit", RenderMaterial::unlit),
                                                              word("lit", RenderMaterial::lit),
                                                              word("reverselit", RenderMaterial::reverselit)};

// The tables must follow the word arrays, because they are built from them at compile time. They
// are inline variables, so each is the same object in every source file. The marker colour rows
// depend on that: they take a table by reference as a template argument, which needs an object
// with static storage and one identity across the program.
inline constexpr PropertyEnumTable eraseModeTable = enumTable(eraseModeWords),
                                   markerTable = enumTable(markerWords.entries),
                                   lineMarkerColorTable = enumTable(lineMarkerColorWords),
                                   meshMarkerColorTable = enumTable(meshMarkerColorWords),
                                   edgeColorTable = enumTable(edgeColorWords),
                                   colorMappingTable = enumTable(colorMappingWords),
                                   alphaMappingTable = enumTable(alphaMappingWords),
                                   lightingTable = enumTable(lightingWords),
                                   backFaceLightingTable = enumTable(backFaceLightingWords);

// Constant specs for use as factory values. The first three only name a mode and have no colour;
// the last two point at shared constant colours, and the casts are there because the pointer in
// ColorSpec is not const. Nothing may write through that pointer, and none of these specs may be
// handed to a ColorSpecPtr, which would try to free static storage.
inline constexpr ColorSpec noColor = {COLOR_NONE, nullptr}, autoColor = {COLOR_AUTO, nullptr},
                           flatColor = {COLOR_FLAT, nullptr},
                           blackSpec = {COLOR_GIVEN, const_cast<Color_tag*>(&blackColor)},
                           whiteSpec = {COLOR_GIVEN, const_cast<Color_tag*>(&whiteColor)};
// A given alpha value, not a named mode; 1 lets nothing behind the object show through.
inline constexpr AlphaSpec opaque = {ALPHA_VALUE, 1};

// ---- Every plot object ----

template <auto Member>
inline constexpr PropertyRow displayName =
    row<DataType::string>("DisplayName", field<Member>).check(Matrix_to_multi_line_string_set_check_fcn);

// Member: an AnnotationSlot
template <auto Member>
inline constexpr PropertyRow annotation =
    row<DataType::annotation>("Annotation").get(readAnnotation<Member>).access(readOnlyAccess);

// The value lies in the base record, so one constant serves all classes and no member has to be
// passed in.
inline constexpr PropertyRow eraseMode =
    row<DataType::enumeration>("EraseMode", field<&GObject_tag::eraseMode>)
        .values(eraseModeTable)
        .status(earlyWarning)
        .warning("ZEVRA:Plexiview:ObsoletedProperty:EraseMode", "%s %s property will be obsoleted with QV2.");

// No field stands behind this row. Reading asks the object tree for the parent's handle, and
// setting moves the object within the tree. Annotation has no setter and uses readOnlyAccess
// alone; canSet is added here for the setter.
inline constexpr PropertyRow parent =
    row<DataType::handle>("Parent")
        .get([](GObject_tag* object, const PropertyRecord*) { return PropertyValue(goGetParentHandle(object)); })
        .set(goReparentByHandle)
        .check(Matrix_to_Parent_set_check_fcn)
        .access(readOnlyAccess | canSet | abortsSet)
        .status(overridesCommon);

// ---- Lines and edges ----

template <auto Member>
inline constexpr PropertyRow lineSmoothing =
    row<DataType::enumeration>("LineSmoothing", field<Member>).values(onOffTable).status(hidden);
template <auto Member>
inline constexpr PropertyRow lineStyle = row<DataType::enumeration>("LineStyle", field<Member>)
                                             .values(lineStyleTable)
                                             .check(Matrix_to_LineStyle_set_check_fcn);
// Widths are compared approximately, so one that differs from the stored width only by a rounding
// counts as the same value.
template <auto Member>
inline constexpr PropertyRow lineWidth = row<DataType::real>("LineWidth", field<Member>)
                                             .factory(0.5)
                                             .check(Matrix_to_positive_Real_set_check_fcn)
                                             .equal(Real_isNearlyEqual);

// ---- Markers. The colours are in ColorSpecPtr fields ----

template <auto Member>
inline constexpr PropertyRow marker =
    row<DataType::enumeration>("Marker", field<Member>).values(markerTable).factory(MARKER_NONE);
template <auto Member>
inline constexpr PropertyRow markerSize =
    row<DataType::real>("MarkerSize", field<Member>).factory(6.0).check(Matrix_to_positive_Real_set_check_fcn);
// The table is a parameter because objects differ in the words they accept: a line passes
// lineMarkerColorTable where a mesh passes meshMarkerColorTable.
template <auto Member, const PropertyEnumTable& Words>
inline constexpr PropertyRow markerEdgeColor =
    row<DataType::colorSpec>("MarkerEdgeColor", field<Member>).values(Words).factory(&autoColor);
// The edge starts as "auto" and the face as "none", so a marker whose colours nobody has set has
// an outline but no filling.
template <auto Member, const PropertyEnumTable& Words>
inline constexpr PropertyRow markerFaceColor =
    row<DataType::colorSpec>("MarkerFaceColor", field<Member>).values(Words).factory(&noColor);

// ---- Lighting. The fields are in the base record ----

inline constexpr PropertyRow
    faceLighting = row<DataType::enumeration>("FaceLighting", field<&GObject_tag::faceLighting>)
                       .values(lightingTable)
                       .factory(RenderMaterial::flat),
    edgeLighting = row<DataType::enumeration>("EdgeLighting", field<&GObject_tag::edgeLighting>).values(lightingTable),
    backFaceLighting = row<DataType::enumeration>("BackFaceLighting", field<&GObject_tag::backFaceLighting>)
                           .values(backFaceLightingTable)
                           .factory(RenderMaterial::reverselit),
    ambientStrength = row<DataType::real>("AmbientStrength", field<&GObject_tag::ambientStrength>)
                          .factory(0.3)
                          .check(Matrix_to_nonnegative_Real_set_check_fcn),
    diffuseStrength = row<DataType::real>("DiffuseStrength", field<&GObject_tag::diffuseStrength>)
                          .factory(0.6)
                          .check(Matrix_to_nonnegative_Real_set_check_fcn),
    specularStrength = row<DataType::real>("SpecularStrength", field<&GObject_tag::specularStrength>)
                           .factory(0.9)
                           .check(Matrix_to_nonnegative_Real_set_check_fcn),
    specularExponent = row<DataType::real>("SpecularExponent", field<&GObject_tag::specularExponent>)
                           .factory(10.0)
                           .check(Matrix_to_positive_Real_set_check_fcn),
    specularColorReflectance =
        row<DataType::real>("SpecularColorReflectance", field<&GObject_tag::specularColorReflectance>)
            .factory(1.0)
            .check(Matrix_to_Real_0_1_set_check_fcn);

}  // namespace qv::plot
