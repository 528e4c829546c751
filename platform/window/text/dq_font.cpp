// dqFont: a font as the user names it, and the arithmetic of its units.
#include <cmath>

#include "platform/window/text/fonts.h"
#include "platform/window/window_proxies.h"
#include "platform/window/windows.h"

namespace {

// Not 2.54: the same factor as for positions, so that equal numbers give equal lengths
constexpr double cmPerInch = 2.53807;

// Converts through points: 2 inches are 2 * 72 = 144 points. A normalized size is a share of the
// reference height, for which 72 points stand in while none is known.
double pointsPerUnit(int units, double referencePoints) {
    switch (units) {
        case dqFont::inches:
            return 72;
        case dqFont::centimeters:
            return 72 / cmPerInch;
        case dqFont::normalized:
            return referencePoints > 0 ? referencePoints : 72;
        case dqFont::pixels:
            // Uses the resolution that holds without a window, so a size in pixels does not depend
            // on where the font is drawn.
            return 1 / wm_PixelsPerPoint(nullptr);
        default:
            return 1;
    }
}

}  // namespace

dqFont::dqFont() = default;
const char* dqFont::getName() const { return name_.c_str(); }
void dqFont::setName(const char* name) {
    name_ = name ? name : "";
    systemName_.clear();
}

const char* dqFont::getSystemName() const {
    using namespace gui_objects;
    const WindowProxy* proxy = WindowProxyRegistry::Find(WINOBJ_FIGURE);
    const std::string placeholder = proxy && proxy->fontProxy ? proxy->fontProxy->getFixedWidthFamily() : "FixedWidth";
    // Only the placeholder is translated. Any other name is returned as it is, even if no such
    // font exists.
    if (name_ != placeholder) return name_.c_str();
    systemName_ = proxy && proxy->fontProxy ? proxy->fontProxy->getFixedWidthFontName() : "";
    // An empty answer, or the placeholder itself, would name no real family, so a fixed one takes
    // its place.
    if (systemName_.empty() || systemName_ == placeholder) systemName_ = "Courier";
    return systemName_.c_str();
}

double dqFont::getSize() const { return size_; }
void dqFont::setSize(double size) {
    // Infinity and NaN would spoil every later conversion, so they become 0. An explicit size also
    // ends the wait for a reference height.
    size_ = std::isfinite(size) ? size : 0;
    awaitsReference_ = false;
}
int dqFont::getUnits() const { return units_; }
void dqFont::setUnits(int units) {
    if (units < inches || units > pixels || units == units_) return;
    // Keeps the length while the unit changes: 36 points become 36 * 1 / 72 = 0.5 inches. This
    // must come before units_ is overwritten.
    size_ *= pointsPerUnit(units_, referencePoints_) / pointsPerUnit(units, referencePoints_);
    units_ = units;
    awaitsReference_ = units == normalized && referencePoints_ == 0;
}
int dqFont::getWeight() const { return weight_; }
void dqFont::setWeight(int weight) { weight_ = weight; }
int dqFont::getAngle() const { return angle_; }
void dqFont::setAngle(int angle) { angle_ = angle; }
void dqFont::setHeightReference(int pixelHeight, WinRec* window) {
    // The point size is read before the reference changes. 12 points made normalized without a
    // reference are stored as 12 / 72; at a reference of 400 points the size becomes 12 / 400 =
    // 0.03, which is still 12 points.
    const double pixelsPerPoint = wm_PixelsPerPoint(window), pointSize = getPointSize();
    referencePoints_ = pixelHeight > 0 && pixelsPerPoint > 0 ? pixelHeight / pixelsPerPoint : 0;
    // Done once, as setSize clears the mark. Afterwards a new reference scales the font: 0.03 of
    // 800 points gives 24.
    if (awaitsReference_ && referencePoints_ > 0) setSize(pointSize / referencePoints_);
}
bool dqFont::getHeightIndependentOfReference() const { return units_ != normalized; }
double dqFont::getPointSize() const { return size_ * pointsPerUnit(units_, referencePoints_); }
double dqFont::getPointSizeForJava() const { return getPointSize(); }
bool dqFont::isEqual(const dqFont& other) const {
    // Compares the values as stored, so 1 inch and 72 points differ. The reference height is left
    // out, and callers that depend on it must compare getPointSize as well.
    return name_ == other.name_ && size_ == other.size_ && units_ == other.units_ && weight_ == other.weight_ &&
           angle_ == other.angle_;
}
void dqFont::setInvalid(int invalid) {
    if (invalid) systemName_.clear();
}
