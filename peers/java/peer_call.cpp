/*
 * Turns native values into arguments for Java peers and sends those that need several arguments at
 * once. The send functions end in callPeer, which looks up the peer after the arguments are made.
 * The other functions build one Java value each, and PeerImage keeps a picture's pixels together
 * with its size.
 */
#include "peers/java/peer_call.h"

#include "peers/java/conversions/java_conversions.h"
#include "platform/core/string_list.h"
#include "platform/window/drawing/colors.h"
#include "platform/window/text/font_files.h"
#include "platform/window/text/fonts.h"
#include "ui/display_managers/cdata_pixels.h"

namespace qv::javaPeers {

void sendPosition(JavaViewContainer& view, java::Method& method, std::span<const double, 4> position) {
    callPeer(view, method, {position[0], position[1], position[2], position[3]});
}

void sendFont(JavaViewContainer& view, java::Method& method, const dqFont& font, double points) {
    callPeer(view, method, {familyOf(font), points, font.getAngle(), font.getWeight()});
}

void sendCData(JavaViewContainer& view, java::Method& method, const dqArray_tag* cdata) {
    // Returns early to spare the conversion of a picture that no peer would receive.
    if (!view.getPeer()) return;
    const PeerImage image(cdata);
    callPeer(view, method, {image.pixels, image.width, image.height});
}

java::Ref awtColor(const Color_tag* color) {
    static java::Constructor create("java/awt/Color", "(FFF)V");
    // Clamps to 0 to 1: 1.2 becomes 1 and -0.1 becomes 0. NaN fails the comparison and becomes 0
    // too.
    const auto part = [](double value) { return value > 0 ? std::min(value, 1.0) : 0.0; };  // Color throws for others
    return color ? create({part(color->red), part(color->green), part(color->blue)}) : java::Ref();
}

const char* familyOf(const dqFont& font) {
    // Falls back to the font's own name when no installed face matches.
    const FontFace* face = findFontFace(font.getSystemName(), font.getWeight(), font.getAngle());
    return face ? face->family.c_str() : font.getSystemName();
}

java::Ref doublesOf(std::span<const double> values) {
    return java::Ref(xzjCreateDoubleArray(int(values.size()), values.data()));
}

java::Ref translated(const char* text, TextUse use) {
    // The context travels as the enum's number, 0 for plain, 1 for menu and 2 for tooltip, so
    // reordering TextUse changes what the conversion receives.
    return java::Ref(StringJavaConversion().toJavaTranslated(text, int(use), use != TextUse::plain));
}

java::Ref stringsOf(const NStrings& strings, TextUse use) {
    return java::Ref(NStringsJavaConversion().toJavaTranslated(&strings, int(use), use != TextUse::plain));
}

// The width follows from the length of the pixel array: 12 pixels in 3 rows give a width of 4.
// Without pixels the early return leaves both sizes at 0.
PeerImage::PeerImage(const dqArray_tag* cdata) : pixels(cdataToJavaIntArray(cdata)) {
    if (!pixels) return;
    height = int(dqRows(cdata));
    width = xzjGetArrayLength(pixels.get()) / height;
}

}  // namespace qv::javaPeers
