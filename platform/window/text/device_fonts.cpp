// Device fonts of a window: the caches that own them, and which one a window draws with.
#include <algorithm>
#include <cmath>
#include <unordered_set>

#include "platform/core/utilities.h"
#include "platform/window/text/font_files.h"
#include "platform/window/text/glyphs.h"
#include "platform/window/window_state.h"
#include "platform/window/windows.h"

namespace {

// Incremented whenever device fonts are destroyed, so that windows look theirs up again.
uint32_t cacheVersion = 1;

// The live caches. A window may still point to a cache that its owner has destroyed.
std::unordered_set<Set_tag*>& knownCaches() {
    // Never freed, so that it can still be used while other static objects are being destroyed.
    static auto& sets = *new std::unordered_set<Set_tag*>;
    return sets;
}

Set_tag* ownCache() {
    // Serves windows without a live cache of their own. It is made at the first use and is not
    // entered in knownCaches.
    static Set_tag* set = utCreateSet();
    return set;
}

Set_tag* cacheOf(const WinRec* window) {
    // The stored pointer is looked up but not followed until it is known to be live, since its
    // cache may have been destroyed.
    return window && window->text.cache && knownCaches().contains(window->text.cache) ? window->text.cache : ownCache();
}

TextState& stateOf(const WinRec* window) {
    // All calls without a window share this one state.
    static auto& screen = *new TextState;
    return window ? const_cast<WinRec*>(window)->text : screen;
}

int32_t sizeInPixels(double points, double pixelsPerPoint) {
    // Sizes count in 1/64 pixel: 12 points at 1.5 pixels per point give 12 * 1.5 * 64 = 1152,
    // which is 18 pixels. The result stays between 1 and 2000 pixels, and a size that is not a
    // number fails the comparison and becomes 1 pixel.
    const double size = points * pixelsPerPoint * 64;
    return size >= 64 ? static_cast<int32_t>(std::min(std::round(size), 64.0 * 2000)) : 64;
}

DeviceFont* deviceFont(const WinRec* window, const std::string& family, int weight, int angle, int32_t size,
                       double stretch, bool hasRoomForAccents = false) {
    Set_tag* cache = cacheOf(window);
    // One font is kept for each combination of these properties. Repeated requests therefore
    // return the same pointer, which stays valid until the cache is destroyed.
    for (int i = 0, n = utGetSetCount(cache); i < n; ++i) {
        auto* known = static_cast<DeviceFont*>(utGetSetElement(cache, i));
        if (known->size == size && known->weight == weight && known->angle == angle && known->stretch == stretch &&
            known->hasRoomForAccents == hasRoomForAccents && known->family == family)
            return known;
    }
    DeviceFont* made = makeDeviceFont(family, weight, angle, size);
    // Stretch and room are part of the key above, so they must be set before another search can
    // meet this font.
    made->stretch = stretch;
    made->hasRoomForAccents = hasRoomForAccents;
    utAddToSet(cache, made);
    return made;
}

DeviceFont* deviceFont(const WinRec* window, const dqFont& font, double points, double pixelsPerPoint,
                       double stretch = 1) {
    return deviceFont(window, font.getSystemName(), font.getWeight(), font.getAngle(),
                      sizeInPixels(points, pixelsPerPoint), stretch);
}

}  // namespace

DeviceFont* currentFont(const WinRec* window) {
    TextState& state = stateOf(window);
    const double pixelsPerPoint = wm_PixelsPerPoint(const_cast<WinRec*>(window));
    // The version has to match before the pointer is handed out. It changes when any cache is
    // destroyed, so a window may look up its font again although its own cache still exists.
    const bool alive = state.font && state.cacheVersion == cacheVersion;
    // A font set by pointer is kept at any resolution, while one found by name is replaced when
    // the pixels per point change.
    if (alive && (state.exact || state.pixelsPerPoint == pixelsPerPoint)) return state.font;
    // Reached by an exact font only when it was cleared or a cache was destroyed. The window then
    // returns to the font it last had by name.
    state.exact = false;
    state.points = state.named.getPointSize();
    state.pixelsPerPoint = pixelsPerPoint;
    state.font = deviceFont(window, state.named, state.points, pixelsPerPoint);
    state.cacheVersion = cacheVersion;
    return state.font;
}

void useFont(WinRec* window, const dqFont& font) {
    TextState& state = stateOf(window);
    // isEqual leaves out the reference height, so the points are compared too: a normalized size
    // of 0.1 is 20 points at a reference of 200 and 30 at 300. After an exact font the named one
    // is always set again.
    if (!state.exact && state.points == font.getPointSize() && state.named.isEqual(font)) return;
    state.named = font;
    // The lookup waits for currentFont, which also clears the exact mark.
    state.font = nullptr;
}

void useFont(WinRec* window, DeviceFont* font) {
    TextState& state = stateOf(window);
    state.font = font;
    // Null ends the use of an exact font, and currentFont then goes back to the named one.
    state.exact = font != nullptr;
    state.cacheVersion = cacheVersion;
}

DeviceFont* uiGetDeviceFont(WinRec* window, dqFont* font) {
    return font ? deviceFont(window, *font, font->getPointSize(), wm_PixelsPerPoint(window)) : currentFont(window);
}

DeviceFont* uiGetStretchedFont(WinRec* window, const dqFont& font, double stretch) {
    return deviceFont(window, font, font.getPointSize(), wm_PixelsPerPoint(window), stretch);
}

DeviceFont* uiGetFontWithLetters(WinRec* window, DeviceFont* font, std::string_view text) {
    for (const char32_t character : decodeUtf8(text))
        if (const uint16_t face = faceWith(font, character); face > 0 && face < font->faces.size())
            return deviceFont(window, font->faces[face]->family, font->weight, font->angle, font->size, 1);
    return font;
}

DeviceFont* uiGetFontWithRoom(WinRec* window, DeviceFont* font) {
    // The room is part of the key, so this is a separate font and the given one is left unchanged.
    return deviceFont(window, font->family, font->weight, font->angle, font->size, font->stretch, true);
}

// Letters with two accents, from a font that stands in for a flat one, extend by a little more than half the font size.
int uiLetterOverhang(WinRec* window, dqFont* font) { return uiGetDeviceFont(window, font)->size / 64 * 5 / 8; }

void uiDestroyDeviceFontCache(Set_tag* cache) {
    if (!cache) return;
    while (utGetSetCount(cache) > 0) {
        auto* font = static_cast<DeviceFont*>(utGetSetElement(cache, utGetSetCount(cache) - 1));
        // Taken out before it is deleted, so that the set holds no dangling pointer. Working from
        // the end, the loop stops when the set is empty.
        utRemoveFromSet(cache, font);
        delete font;
    }
    knownCaches().erase(cache);
    // Fonts that windows still hold may be gone now. The new version makes currentFont look them
    // up again without visiting the windows.
    ++cacheVersion;
}

void wm_SetFontCache(WinRec* window, Set_tag* cache) {
    if (!window) return;
    // Registered here, as cacheOf ignores a cache it does not know and would use the common one.
    if (cache) knownCaches().insert(cache);
    // The font found by name belongs to the previous cache and is looked up again in the new one.
    // An exact font was chosen by the caller and stays.
    if (window->text.cache != cache && !window->text.exact) window->text.font = nullptr;
    window->text.cache = cache;
}
