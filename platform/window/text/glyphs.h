// Glyphs: device fonts, laid-out runs and their coverage. text.cpp turns a window's text state into runs; a
// target draws a run either glyph by glyph or, on pixels, through its mask.
#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "platform/window/window_types.h"

struct FT_FaceRec_;
struct DeviceFont;
class dqFont;
struct FontFace;  // one font file, shared by all sizes (font_files.h)

// Coverage of one glyph or one run, 0 to 255. left and top are the first pixel's position relative to the origin.
struct TextMask {
    int left = 0, top = 0, width = 0, height = 0;
    std::vector<uint8_t> coverage;
};

struct PlacedGlyph {
    uint16_t face;  // index into the font's faces: 0 is its own, the others are fallbacks
    uint32_t index;
    int32_t dx, dy;  // from the run's origin, 1/64 pixel, rotation applied, y down
};

// Characters that are drawn by one or more glyphs together
struct GlyphCluster {
    int start, bytes;  // in the run's text
    int glyphs;
};

struct GlyphRun {
    DeviceFont* font = nullptr;
    int degrees = 0;      // counterclockwise, 0 to 359
    int32_t advance = 0;  // along the baseline, 1/64 pixel
    std::vector<PlacedGlyph> glyphs;
    std::string text;                    // valid UTF-8, for pages that keep text as text
    std::vector<GlyphCluster> clusters;  // in the order of the glyphs; none if there is a glyph for each character
};

struct InkBox {
    double left = 0, top = 0, right = 0, bottom = 0;  // pixels from the origin, y down; all zero without ink
};

struct DeviceFont {
    std::string family;                          // as requested
    int weight = 1, angle = 0;                   // codes of dqFont
    int32_t size = 0;                            // em in 1/64 pixel
    double stretch = 1;                          // of the letters' height; the lines are measured without it
    bool hasRoomForAccents = false;              // see uiGetFontWithRoom
    int height = 0, descent = 0, capHeight = 0;  // whole pixels
    std::vector<FontFace*> faces;                // empty when the machine has no font at all
    void* xftFont = nullptr;  // opened by the toolkit on demand, never closed: widgets may still show it

    struct Character {
        uint16_t face;
        uint32_t index;
        int32_t advance;
        bool known;
    };
    std::array<Character, 128> ascii{};
    std::unordered_map<char32_t, Character> others;
    std::unordered_map<uint64_t, TextMask> masks;
    std::unordered_map<uint64_t, InkBox> inks;                   // of level glyphs; see inkOfRun
    std::map<std::pair<int, std::string>, GlyphRun> shapedRuns;  // by degrees and text
};

// What is shown for a character that no font has: a frame that stands on the baseline. In 1/64 pixel.
struct LetterFrame {
    explicit LetterFrame(int32_t size)
        : left(size / 12), right(size / 2), top(size * 7 / 10), thickness(size < 1024 ? 64 : size / 16) {}
    int32_t left, right, top, thickness;
};

int32_t missingLetterWidth(int32_t size);

std::u32string decodeUtf8(std::string_view);  // any bytes, like the next function
std::string encodeUtf8(std::u32string_view);
std::string validUtf8(std::string_view);  // bytes that are not valid UTF-8 are read as Latin-1, as they are drawn
DeviceFont* makeDeviceFont(const std::string& family, int weight, int angle, int32_t size);
uint16_t faceWith(DeviceFont*, char32_t);  // which of the font's faces draws it; out of range for none
bool hasGlyph(const DeviceFont*, uint16_t face, char32_t);
GlyphRun layOutRun(DeviceFont*, std::string_view text, int degrees);
int uiLetterOverhang(WinRec*, dqFont*);  // pixels by which letters leave their line's box, at most
// The font with its letters that many times as high, at an unchanged width: for brackets that grow with what they hold
DeviceFont* uiGetStretchedFont(WinRec*, const dqFont&, double stretch);
// For widgets that draw all letters in one font: the font, or if it lacks a letter of the text, the one that has it
DeviceFont* uiGetFontWithLetters(WinRec*, DeviceFont*, std::string_view text);
// The same font for widgets, whose lines have room for the accents of capitals, too
DeviceFont* uiGetFontWithRoom(WinRec*, DeviceFont*);
int accentsAbove(DeviceFont*, std::string_view line);    // pixels by which they leave the line; 0 for plain letters
int32_t measureRun(DeviceFont*, std::string_view text);  // 1/64 pixel
// Hinting moves edges by less than a pixel, but the second accent of a small capital by up to two. `any`: the box holds
// the letters with hinting, as on the screen, and without it, as on pages.
enum class Hinting { none, any };
InkBox inkOfRun(DeviceFont*, std::string_view text, Hinting = Hinting::none);
enum class Shades { all, blackAndWhite };                 // the latter has a coverage of 0 or 255 everywhere
TextMask runMask(const GlyphRun&, Shades = Shades::all);  // every pixel once, the larger coverage where glyphs meet
