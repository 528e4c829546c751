// The class of images: its properties, and how it reacts to their changes.
#include "plot_objects/image/image_object.h"

#include "include/images.h"
#include "include/internal/axes_services.h"
#include "include/internal/print_services.h"
#include "plot_objects/common/data_limits.h"
#include "plot_objects/common/fixed_colors.h"
#include "plot_objects/common/plot_class.h"

using namespace qv;

namespace {

// ---- Properties ----

void setColors(GObject_tag* object, PropertyValue value, PropertyRecord*) {
    // The check also fills colorRange, which followColors later copies into the colour limits
    // without a second scan of the data.
    ImageObject& image = imageOf(object);
    image.colors = image_check_data(value.as<dqArray_tag>(), &image.colorRange);
}
void setAlphas(GObject_tag* object, PropertyValue value, PropertyRecord*) {
    imageOf(object).alphas = image_check_data(value.as<dqArray_tag>(), nullptr);
}
// The set-checks convert too, because the dictionary would replace the identifier of an error that a setter raises.
dqArray_tag* checkedColors(dqArray_tag* value) { return image_check_data(value, nullptr).release(); }
// Alphas have no TrueColor form, so an array with three dimensions, which CData may have, yields
// null here before any conversion.
dqArray_tag* checkedAlphas(dqArray_tag* value) { return dqDimCount(value) > 2 ? nullptr : checkedColors(value); }
// A double 1, together with the factory mapping `none`, is what isOpaque accepts, so a new image
// starts out opaque.
void makeOpaqueAlpha(PropertyRecord* record) {
    dqArray_tag* one = dqMakeDouble(1);
    dqSetArrayScope(one, 0);
    record->factory = one;
}

// Reading the property gives the default positions if none were set, so it reflects the cell
// count. Setting stores a copy of the numbers, and setting an empty list brings the defaults back,
// because positionsAlong ignores an empty list.
template <int Axis>
constexpr PropertyRow positionsRow(const char* name) {
    return row<DataType::realVector>(name)
        .get([](GObject_tag* object, const PropertyRecord*) {
            return PropertyValue(imageOf(object).positionsAlong(Axis));
        })
        .set([](GObject_tag* object, PropertyValue value, PropertyRecord*) {
            imageOf(object).positions[Axis].given.reset(dup_NReals(value.as<NReals>()));
        })
        .factory(&noNumbers);
}

// The setters store values but do not update what is derived from them, such as dataLimits,
// trueColor and transparent. That is left to the listeners below and, for a new image, to `start`.
// A new property that affects derived state therefore needs entries in both tables.
constexpr PropertyRow rows[] = {
    row<DataType::array>("AlphaData", field<&ImageObject::alphas>)
        .set(setAlphas)
        .check(convertAndStore<checkedAlphas>)
        .initialise(makeOpaqueAlpha),
    row<DataType::enumeration>("AlphaDataMapping", field<&ImageObject::alphaMapping>)
        .values(plot::alphaMappingTable)
        .factory(plot::AlphaMapping::none),
    plot::annotation<&ImageObject::annotation>,
    row<DataType::array>("CData", field<&ImageObject::colors>)
        .set(setColors)
        .check(convertAndStore<checkedColors>)
        .initialise([](PropertyRecord* record) { record->factory = image::newDefaultPicture(); }),
    row<DataType::enumeration>("CDataMapping", field<&ImageObject::isScaled>).values(plot::colorMappingTable),
    plot::displayName<&ImageObject::displayName>,
    plot::eraseMode,
    plot::parent,
    positionsRow<plot::xDimension>("XData"),
    positionsRow<plot::yDimension>("YData"),
};
static_assert(namesAreUnique(rows));

// ---- What follows from the data ----

void updateEdges(ImageObject& image, int axis) {
    // The edges depend on the cell count as well as on the positions, so both a change of CData
    // and one of XData or YData must lead here.
    ComputeImageEdges(image.positionsAlong(axis), image.cellCount(axis), &image.dataLimits.low(axis),
                      &image.dataLimits.high(axis));
}

// Both axes are updated even though only the colours changed, because a different number of rows
// or columns moves the default positions and alters the cell size between given ones.
void followColors(ImageObject& image) {
    updateEdges(image, plot::xDimension);
    updateEdges(image, plot::yDimension);
    plot::clearLimits(&image, plot::colorDimension);
    // For integer data without elements the low limit is above the high one, which marks the range
    // as empty.
    image.dataLimits.low(plot::colorDimension) = image.colorRange.x;
    image.dataLimits.high(plot::colorDimension) = image.colorRange.y;
    image.trueColor = image.isTrueColor();
}

// Looks only at a single unmapped alpha: a double must be 1 and a uint8 must be 255. A matrix of
// alphas counts as transparent even if all its elements are 1, because they are not scanned.
bool isOpaque(const ImageObject& image) {
    const dqArray_tag* alphas = image.alphas.get();
    if (dqCount(alphas) != 1 || image.alphaMapping != plot::AlphaMapping::none) return false;
    if (dqIs(alphas, dqDOUBLE)) return dqFirstValue(alphas) == 1;
    return !dqIs(alphas, dqUINT8) || dqFirstValue(alphas) == UINT8_MAX;
}

// Needed after each change of AlphaData, since both the alpha limits and the transparent flag
// depend on the values.
void followAlphas(ImageObject& image) {
    plot::updateLimits(&image, plot::alphaDimension, image.alphas.get());
    image.transparent = !isOpaque(image);
}

// ---- Reactions ----

void colorsChanged(const PropertyChange& change) {
    // The limits must be up to date before the axes are told that their child's data have changed.
    followColors(imageOf(change.object));
    axis_child_data_changed(change.object);
}
template <int Axis>
void positionsChanged(const PropertyChange& change) {
    // Only the edges along the changed axis depend on these positions; the other axis and the
    // colour limits stay valid.
    updateEdges(imageOf(change.object), Axis);
    axis_child_data_changed(change.object);
}
void alphasChanged(const PropertyChange& change) {
    followAlphas(imageOf(change.object));
    axis_child_data_changed(change.object);
}
void alphaMappingChanged(const PropertyChange& change) {
    // The mapping changes neither the alphas nor their limits, so only the flag is recomputed and
    // the axes are not notified.
    change.object->transparent = !isOpaque(imageOf(change.object));
}
// CDataMapping has no effect on TrueColor images, whose colours are never looked up through the
// colour limits, so they skip the work.
template <Reaction* React>
void ifIndexed(const PropertyChange& change) {
    if (!imageOf(change.object).isTrueColor()) React(change);
}

// `undraw` runs while the old data are still in place. After the change, the derived state is
// updated by one entry and the redraw is requested by a separate one, listed after it; keep that
// order when adding properties.
constexpr ListenerBinding listeners[] = {
    // property, before the change, after it
    {"AlphaData", undraw, alphasChanged},
    {"AlphaData", nullptr, redraw},
    {"AlphaDataMapping", undraw, alphaMappingChanged},
    {"AlphaDataMapping", nullptr, redraw},
    {"CData", undraw, colorsChanged},
    {"CData", nullptr, redraw},
    {"CDataMapping", ifIndexed<undraw>, ifIndexed<redraw>},
    {"EraseMode", eraseModeCheck, redraw},
    {"Parent", nullptr, plot::installColorTable},
    {"XData", undraw, positionsChanged<plot::xDimension>},
    {"XData", nullptr, redraw},
    {"YData", undraw, positionsChanged<plot::yDimension>},
    {"YData", nullptr, redraw},
};

// ---- The class ----

void start(GObject_tag* object) {
    // Derives limits and flags from the initial property values, with the same functions that the
    // listeners use after later changes.
    plot::startFlat(object, 1);
    followColors(imageOf(object));
    followAlphas(imageOf(object));
}

const ClassDescriptor imageClass = {
    .name = "image",
    .id = &IMAGE_object,
    .rows = rows,
    .record = objectRecordOf<ImageObject>(),
    .methods = {.transform = image::transform,
                .destroy = [](GObject_tag*) {},  // the record owns everything
                .objectInRect = image::isInRect,
                .render = image::paint,
                .zBufferRenderer = image::drawIntoBuffer,
                .okToRender = image::isOkToRender,
                .getSubobjPoly = image::outlineOf},
    .listeners = listeners,
    .defaultParent = image_dictionary_parent,
    .hasQuietStart = true,
    .initialise = start,
    .badPropertyId = "ZEVRA:qv:image:BadProperty",
};
const ClassRegistration registration(imageClass);
// The answer is the same for every image; its alphas and visibility are not consulted.
const DrawnColorsRegistration colorsOnPages(&IMAGE_object,
                                            [](GObject_tag*) { return DrawnColors{.coversGround = true}; });

}  // namespace

// Serves both the class descriptor and the form of the image command that has settings only.
GObject_tag* image_dictionary_parent(GObject_tag* candidate) { return plot::currentAxes(candidate); }
