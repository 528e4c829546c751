// The fonts of widgets and the strings that they show, with other fonts for letters that the usual one lacks.
#include <Xm/Xm.h>

#include <algorithm>

#include "platform/window/text/font_files.h"
#include "platform/window/text/glyphs.h"
#include "platform/window/text/shaping.h"
#include "platform/window/x11/motif_peer.h"

namespace {

// The lines of most fonts are only as high as their capitals, and widgets cut off what leaves a line.
void makeRoomForAccents(Display* display, XftFont* font) {
    int descent = 0;
    for (const FcChar32 letter : {U'À', U'Å', U'Ő', U'Ẫ', U'g', U'ç', U'ộ'}) {
        if (!XftCharExists(display, font, letter)) continue;
        XGlyphInfo ink;
        XftTextExtents32(display, font, &letter, 1, &ink);
        font->ascent = std::max<int>(font->ascent, ink.y);
        descent = std::max(descent, ink.height - ink.y);
    }
    if (descent > 0) font->descent = descent;  // often less than before, so that the line still fits into a low widget
}

// Fonts that differ in nothing but their room share their lines, unless they differ in "minspace", which has no effect.
XftFont* openFont(Display* display, const char* family, double size, int weight, int slant, bool hasRoomForAccents) {
    XftFont* font = XftFontOpen(display, DefaultScreen(display), XFT_FAMILY, XftTypeString, family, XFT_PIXEL_SIZE,
                                XftTypeDouble, size, XFT_WEIGHT, XftTypeInteger, weight, XFT_SLANT, XftTypeInteger,
                                slant, XFT_MINSPACE, XftTypeBool, int(hasRoomForAccents), nullptr);
    if (font && hasRoomForAccents) makeRoomForAccents(display, font);
    return font;
}

}  // namespace

void ZJR_AllocateSystemFont(DeviceFont* font) {
    Display* display = ZJR_GetRootDisplayInfo()->getXDisplay();
    if (!font || font->xftFont || !display) return;
    constexpr int weights[] = {FC_WEIGHT_LIGHT, FC_WEIGHT_REGULAR, FC_WEIGHT_DEMIBOLD, FC_WEIGHT_BOLD};
    constexpr int slants[] = {FC_SLANT_ROMAN, FC_SLANT_ITALIC, FC_SLANT_OBLIQUE};
    font->xftFont = openFont(display, font->family.c_str(), font->size / 64.0, weights[font->weight & 3],
                             slants[font->angle > 2 || font->angle < 0 ? 0 : font->angle], font->hasRoomForAccents);
}
XftFont* ZJR_XftFontOf(DeviceFont* font) { return font ? static_cast<XftFont*>(font->xftFont) : nullptr; }

int ZJR_WidthInWidgets(XftFont* font, std::string_view utf8) {
    constexpr size_t longest = 200;  // the 16 bits of a width might overflow
    int width = 0;
    while (!utf8.empty()) {
        size_t part = std::min(utf8.size(), longest);
        while (part < utf8.size() && (utf8[part] & 0xC0) == 0x80) --part;  // not within a letter
        XGlyphInfo size;
        XftTextExtentsUtf8(ZJR_GetRootDisplayInfo()->getXDisplay(), font, reinterpret_cast<const FcChar8*>(utf8.data()),
                           int(part), &size);
        width += size.xOff;
        utf8.remove_prefix(part);
    }
    return width;
}

XmFontListEntry ZJR_CreateFontListEntry(XftFont* font, zjrDisplayInformation* display) {
    if (!font || !display || !display->getXDisplay()) return nullptr;
    // Motif closes a rendition's font with the last widget that shows it, so the rendition gets a reference of its own.
    Display* target = display->getXDisplay();
    if (display == ZJR_GetRootDisplayInfo()) {
        font = XftFontCopy(target, font);
    } else {
        const int ascent = font->ascent, descent = font->descent;
        FcPattern* pattern = FcPatternDuplicate(font->pattern);
        font = XftFontOpenPattern(target, pattern);
        if (!font) FcPatternDestroy(pattern);
        if (font) font->ascent = ascent, font->descent = descent;  // with their room for accents
    }
    if (!font) return nullptr;
    // An entry made directly from such a font is ignored by the widgets; a rendition is not.
    Arg arguments[3];
    XtSetArg(arguments[0], XmNfontType, XmFONT_IS_XFT);
    XtSetArg(arguments[1], XmNxftFont, font);
    XtSetArg(arguments[2], XmNloadModel, XmLOAD_IMMEDIATE);
    return reinterpret_cast<XmFontListEntry>(
        XmRenditionCreate(display->appShell(), const_cast<char*>(XmFONTLIST_DEFAULT_TAG), arguments, 3));
}

XmFontList ZJR_CreateFontList(DeviceFont* font, zjrDisplayInformation* display) {
    ZJR_AllocateSystemFont(font);
    XmFontListEntry entry = ZJR_CreateFontListEntry(ZJR_XftFontOf(font), display);
    if (!entry) return nullptr;
    const XmFontList list = XmFontListAppendEntry(nullptr, entry);
    XmFontListEntryFree(&entry);
    return list;
}

void ZJR_SetDefaultFonts(Widget shell) {
    dqFont plain;
    const XmFontList list = ZJR_CreateFontList(uiGetDeviceFont(nullptr, &plain), ZJR_WidgetToDisplayInfo(shell));
    if (!list) return;
    XtVaSetValues(shell, XmNbuttonRenderTable, list, XmNlabelRenderTable, list, XmNtextRenderTable, list, nullptr);
    XmFontListFree(list);
}

namespace {

// Text in one font. Its tag names a family that stands in, or is the default one.
XmString createSegment(std::string text, const std::string& tag) {
    if (tag.empty()) return XmStringCreateLocalized(text.data());
    return XmStringGenerate(text.data(), nullptr, XmCHARSET_TEXT, const_cast<char*>(tag.c_str()));
}

// The family that texts in figures fall back to; empty for letters that the usual font has, or none
std::string fallbackFamily(char32_t character) {
    dqFont plain;
    DeviceFont* font = uiGetDeviceFont(nullptr, &plain);
    const uint16_t face = faceWith(font, character);
    return face > 0 && face < font->faces.size() ? font->faces[face]->family : "";
}

XmString createLine(std::string_view line) {
    XmString whole = nullptr;
    std::string segment, tag;
    for (const char32_t character : decodeUtf8(inVisualOrder(line))) {
        const std::string family = character == ' ' ? tag : fallbackFamily(character);
        if (family != tag && !segment.empty()) {
            whole = XmStringConcatAndFree(whole, createSegment(segment, tag));
            segment.clear();
        }
        tag = family;
        segment += encodeUtf8({&character, 1});
    }
    return XmStringConcatAndFree(whole, createSegment(segment, tag));
}

}  // namespace

XmString ZJR_CreateString(std::string_view text) {
    constexpr char32_t firstUnusual = 0x250;  // the usual fonts have all letters before it
    std::string valid = validUtf8(text);
    if (std::ranges::none_of(decodeUtf8(valid), [](char32_t c) { return c >= firstUnusual; }))
        return XmStringCreateLocalized(valid.data());
    XmString whole = nullptr;
    for (size_t start = 0; start <= valid.size();) {
        const size_t end = std::min(valid.find('\n', start), valid.size());
        if (start > 0) whole = XmStringConcatAndFree(whole, XmStringSeparatorCreate());
        whole = XmStringConcatAndFree(whole, createLine(std::string_view(valid).substr(start, end - start)));
        start = end + 1;
    }
    return whole;
}

// The toolkit asks for a font when a string names one that the widget's list lacks. It then keeps the answer in the
// list.
void ZJR_AddFallbackFont(Widget display, XtPointer, XtPointer data) {
    auto& missing = *static_cast<XmDisplayCallbackStruct*>(data);
    const XmRendition usual =
        XmRenderTableGetRendition(missing.render_table, const_cast<char*>(XmFONTLIST_DEFAULT_TAG));
    if (!usual) return;
    XftFont* font = nullptr;
    Arg arguments[3];
    XtSetArg(arguments[0], XmNxftFont, &font);
    XmRenditionRetrieve(usual, arguments, 1);
    double size = 0;
    int weight = FC_WEIGHT_REGULAR, slant = FC_SLANT_ROMAN;
    if (font && FcPatternGetDouble(font->pattern, FC_PIXEL_SIZE, 0, &size) == FcResultMatch) {
        FcPatternGetInteger(font->pattern, FC_WEIGHT, 0, &weight);
        FcPatternGetInteger(font->pattern, FC_SLANT, 0, &slant);
        FcBool hasRoomForAccents = FcFalse;
        FcPatternGetBool(font->pattern, FC_MINSPACE, 0, &hasRoomForAccents);
        XftFont* standIn = openFont(XtDisplay(display), missing.tag, size, weight, slant, hasRoomForAccents);
        XtSetArg(arguments[0], XmNfontType, XmFONT_IS_XFT);
        XtSetArg(arguments[1], XmNxftFont, standIn);
        XtSetArg(arguments[2], XmNloadModel, XmLOAD_IMMEDIATE);
        XmRendition added = standIn ? XmRenditionCreate(display, missing.tag, arguments, 3) : nullptr;
        if (added) {
            missing.render_table = XmRenderTableAddRenditions(missing.render_table, &added, 1, XmMERGE_REPLACE);
            XmRenditionFree(added);
        }
    }
    XmRenditionFree(usual);
}

void ZJR_AddCMFontsToPath() {
    static const bool added = [] {
        for (const char* folder :
             {"/usr/share/texmf/fonts/type1/public/amsfonts/cm",
              "/usr/share/texlive/texmf-dist/fonts/type1/public/amsfonts/cm", "/usr/share/fonts/truetype/lyx"})
            addFontFolder(folder);
        return true;
    }();
    (void)added;
}
