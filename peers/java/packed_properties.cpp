/*
 * Gathers properties of different kinds into two flat lists, one of numbers and one of texts, and
 * passes them to Java in a single call. Numbers carry their own counts, while texts are told apart
 * by position alone. The order of the add calls is therefore part of the agreement with the Java
 * side.
 */
#include "peers/java/packed_properties.h"

#include "platform/window/drawing/colors.h"
#include "platform/window/text/fonts.h"

namespace qv::javaPeers {

// Adding 5, then a null colour, then pure red gives 1, 5, 0, 3, 1, 0, 0.
PackedProperties& PackedProperties::add(std::span<const double> values) {
    numbers_.push_back(double(values.size()));
    numbers_.insert(numbers_.end(), values.begin(), values.end());
    return *this;
}

PackedProperties& PackedProperties::addColor(const Color_tag* color) {
    // A null colour still writes its count of 0, so the properties after it keep their places.
    if (!color) return add(std::span<const double>());
    const double parts[] = {color->red, color->green, color->blue};
    return add(parts);
}

PackedProperties& PackedProperties::addFont(const dqFont& font, double points) {
    return add(points).add(font.getAngle()).add(font.getWeight()).addText(familyOf(font));
}

PackedProperties& PackedProperties::addText(const char* text) {
    texts_.append(text ? text : "");
    return *this;
}

PackedProperties& PackedProperties::addTexts(const NStrings& texts) {
    // No count is stored with the texts, so the reader has to learn it in another way, as the
    // table does with its name counts.
    for (int i = 0; i < texts.getCount(); ++i) texts_.append(texts.getStringAt(i));
    return *this;
}

void PackedProperties::send(JavaViewContainer& view, java::Method& method, const dqArray_tag* cdata) const {
    const PeerImage image(cdata);
    callPeer(view, method, {doubles(), strings(), image.pixels, image.width, image.height});
}

}  // namespace qv::javaPeers
