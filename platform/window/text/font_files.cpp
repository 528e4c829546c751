/*
 * Finds the font file that serves a family, weight and angle, opens it with FreeType, and keeps
 * the open face until the process ends. A name goes first to three fixed files, then to a
 * fontconfig match; a single character that a font lacks goes to a match by character set. Both
 * ways end in openFace, where equal requests share one FontFace, so its current size is shared too
 * and atSize has to come before any measuring or loading. Answers are remembered, null included,
 * so a folder added later does not change a name that was already looked up.
 */
#include "platform/window/text/font_files.h"

#include <fontconfig/fontconfig.h>
#include <ft2build.h>
#include FT_FREETYPE_H
#include <unistd.h>

#include <map>
#include <memory>
#include <set>
#include <tuple>
#include <unordered_map>

#include "platform/core/arrays/arrays.h"
#include "platform/core/utilities.h"

namespace {

// The unique_ptr does not call this for null, so a failed match can be held and tested like a good
// one.
struct PatternRelease {
    void operator()(FcPattern* pattern) const { FcPatternDestroy(pattern); }
};
using Pattern = std::unique_ptr<FcPattern, PatternRelease>;

constexpr int weights[] = {FC_WEIGHT_LIGHT, FC_WEIGHT_REGULAR, FC_WEIGHT_DEMIBOLD, FC_WEIGHT_BOLD};
constexpr int slants[] = {FC_SLANT_ROMAN, FC_SLANT_ITALIC, FC_SLANT_OBLIQUE};

// Keeps a style code inside its table: within(7, 4) gives 3 and within(-1, 3) gives 0.
int within(int code, int count) { return code < 0 ? 0 : code >= count ? count - 1 : code; }

// Fontconfig answers with the nearest font it has instead of refusing, so a result does not prove
// that the family, style or characters were found. A null family leaves the choice to the
// configuration.
Pattern match(const char* family, int weight, int angle, const FcCharSet* characters) {
    FcInit();  // Newer versions warn without it. It does nothing the second time.
    Pattern wanted(FcPatternCreate());
    if (family) FcPatternAddString(wanted.get(), FC_FAMILY, reinterpret_cast<const FcChar8*>(family));
    FcPatternAddInteger(wanted.get(), FC_WEIGHT, weights[within(weight, 4)]);
    FcPatternAddInteger(wanted.get(), FC_SLANT, slants[within(angle, 3)]);
    FcPatternAddBool(wanted.get(), FC_SCALABLE, FcTrue);
    FcPatternAddBool(wanted.get(), FC_COLOR, FcFalse);  // such fonts have pictures in place of outlines
    if (characters) FcPatternAddCharSet(wanted.get(), FC_CHARSET, characters);
    // FcFontMatch expects both substitutions first: one applies the configured aliases, the other
    // fills in properties that are still unset.
    FcConfigSubstitute(nullptr, wanted.get(), FcMatchPattern);
    FcDefaultSubstitute(wanted.get());
    FcResult result;
    return Pattern(FcFontMatch(nullptr, wanted.get(), &result));
}

// Copies the value, because the characters belong to the pattern. A missing key gives an empty
// string.
std::string text(const Pattern& pattern, const char* key) {
    FcChar8* value = nullptr;
    return FcPatternGetString(pattern.get(), key, 0, &value) == FcResultMatch ? reinterpret_cast<const char*>(value)
                                                                              : "";
}

// A missing key leaves 0, which is the first face of a file for FC_INDEX and the upright style for
// FC_SLANT.
int number(const Pattern& pattern, const char* key) {
    int value = 0;
    FcPatternGetInteger(pattern.get(), key, 0, &value);
    return value;
}

// The TeX families have their own encoding instead of Unicode; its codes are used unchanged.
void selectCharacters(FT_Face face) {
    // FreeType selects a Unicode table by itself when it opens a face, so charmap is null here
    // just for fonts without one.
    if (!face->charmap && face->num_charmaps > 0) FT_Set_Charmap(face, face->charmaps[0]);
}

FontFace* openFace(const std::string& path, int index, bool embolden, bool slant, const std::string& family) {
    static auto& faces = *new std::map<std::tuple<std::string, int, bool, bool>, std::unique_ptr<FontFace>>;
    // The synthesised styles are part of the key, so one file can be open several times, each with
    // its own size. The family is not, so the first caller's name stays. A failed open leaves a
    // null entry, and the next request tries again.
    auto& face = faces[{path, index, embolden, slant}];
    if (!face) {
        FT_Face opened = nullptr;
        if (path.empty() || !freetype() || FT_New_Face(freetype(), path.c_str(), index, &opened) != 0) return nullptr;
        selectCharacters(opened);
        face.reset(new FontFace{opened, 0, embolden, slant, family, path});
    }
    return face.get();
}

FontFace* openFace(const Pattern& found, int weight, int angle) {
    if (!found) return nullptr;
    const std::string path = text(found, FC_FILE);
    const int index = number(found, FC_INDEX);
    bool embolden = false, slant = false;
    // Light or normal upright text needs nothing synthesised, which saves reading the file here.
    if (weight >= 2 || angle > 0) {
        // Only the file tells its style. For a family with a single one, such as Symbol, the match repeats what was
        // asked for.
        int faces = 0;
        const Pattern file(FcFreeTypeQuery(reinterpret_cast<const FcChar8*>(path.c_str()), static_cast<unsigned>(index),
                                           nullptr, &faces));
        const Pattern& style = file ? file : found;
        // Bold asked of a regular file compares 80 with 180, so the outlines get thickened; a file
        // that is demibold already is left as it is.
        embolden = weight >= 2 && number(style, FC_WEIGHT) < FC_WEIGHT_DEMIBOLD;
        slant = angle > 0 && number(style, FC_SLANT) == FC_SLANT_ROMAN;
    }
    return openFace(path, index, embolden, slant, text(found, FC_FAMILY));
}

// The three families that nearly every figure uses are taken straight from their metric-compatible files. Fontconfig
// finds the same ones, but reading its configuration takes a third of the time of a small plot.
FontFace* openStandardFace(const std::string& family, int weight, int angle) {
    constexpr struct {
        const char *family, *used, *file;
    } standard[] = {{"Helvetica", "Nimbus Sans", "NimbusSans"},
                    {"Times", "Nimbus Roman", "NimbusRoman"},
                    {"Courier", "Nimbus Mono PS", "NimbusMonoPS"}};
    // Indexed by bold, then by slanted: weight 2 with angle 0 gives -Bold.otf. Light shares the
    // regular file and oblique the italic one.
    constexpr const char* styles[2][2] = {{"-Regular.otf", "-Italic.otf"}, {"-Bold.otf", "-BoldItalic.otf"}};
    for (const auto& known : standard)
        if (family == known.family)
            for (const char* folder : {"/usr/share/fonts/opentype/urw-base35/", "/usr/share/fonts/urw-base35/"})
                if (const std::string path = std::string(folder) + known.file + styles[weight >= 2][angle > 0];
                    access(path.c_str(), R_OK) == 0)
                    return openFace(path, 0, false, false, known.used);
    return nullptr;
}

// The family that fontconfig returns for any unknown name. Getting it means that the name was not found.
const std::string& lastResortFamily() {
    static const std::string family = [] {
        const Pattern pattern = match(nullptr, 1, 0, nullptr);
        return pattern ? text(pattern, FC_FAMILY) : std::string();
    }();
    return family;
}

void reportStandIn(const std::string& family, const std::string& used) {
    static auto& reported = *new std::set<std::string>;
    for (const char* generic : {"", "sans", "sans-serif", "serif", "monospace"})
        if (utStrmatchi(family.c_str(), generic)) return;
    // A substitute other than the last resort, such as a configured alias, stays silent. The
    // insertion comes last, so a name is recorded only when its warning is given, and then just
    // once.
    if (!utStrmatchi(family.c_str(), used.c_str()) && used == lastResortFamily() && reported.insert(family).second)
        dqWarningMsgIdAndTxt("ZEVRA:font:NotFound", "Font '%s' is not available; '%s' is used instead.", family.c_str(),
                             used.c_str());
}

}  // namespace

FT_Library freetype() {
    // Tried once. A failure stays null for good, and openFace then opens nothing.
    static FT_Library library = [] {
        FT_Library made = nullptr;
        return FT_Init_FreeType(&made) == 0 ? made : nullptr;
    }();
    return library;
}

FontFace* findFontFace(const std::string& family, int weight, int angle) {
    static auto& found = *new std::map<std::tuple<std::string, int, int>, FontFace*>;
    // The null goes in before the search, so a family without any font is not searched for again.
    const auto [place, isNew] = found.try_emplace({family, weight, angle}, nullptr);
    if (!isNew) return place->second;
    if ((place->second = openStandardFace(family, weight, angle))) return place->second;
    FontFace* face = openFace(match(family.c_str(), weight, angle, nullptr), weight, angle);
    place->second = face;
    static bool reportedNone = false;
    if (face) {
        reportStandIn(family, face->family);
    } else if (!reportedNone) {
        reportedNone = true;
        dqWarningMsgIdAndTxt("ZEVRA:font:NoFonts", "No usable font file was found; text is shown as boxes.");
    }
    return face;
}

FontFace* findFaceWith(char32_t character, int weight, int angle) {
    static auto& found = *new std::map<std::tuple<char32_t, int, int>, FontFace*>;
    const auto [place, isNew] = found.try_emplace({character, weight, angle}, nullptr);
    if (!isNew) return place->second;
    FcCharSet* characters = FcCharSetCreate();
    FcCharSetAddChar(characters, character);
    FontFace* face = openFace(match(nullptr, weight, angle, characters), weight, angle);
    FcCharSetDestroy(characters);
    // The match may lack the character in spite of the character set, so the face itself is asked.
    // Otherwise the null stays as the remembered answer.
    if (face && FT_Get_Char_Index(face->face, character) != 0) place->second = face;
    return place->second;
}

FT_Face atSize(FontFace* font, int32_t size) {
    if (font->size != size) {
        // Width 0 means the same as the height, and at 72 dpi a point is one pixel, so a size of
        // 640 gives an em of 10 pixels.
        FT_Set_Char_Size(font->face, 0, size, 72, 72);
        font->size = size;
    }
    return font->face;
}

void addFontFolder(const char* path) {
    FcInit();
    FcConfigAppFontAddDir(nullptr, reinterpret_cast<const FcChar8*>(path));
}

std::vector<std::string> installedFontFamilies() {
    FcInit();
    const Pattern scalable(FcPatternBuild(nullptr, FC_SCALABLE, FcTypeBool, FcTrue, nullptr));
    // With the family as the only property asked for, the styles of one family merge into one
    // entry.
    const std::unique_ptr<FcObjectSet, void (*)(FcObjectSet*)> wanted(FcObjectSetBuild(FC_FAMILY, nullptr),
                                                                      FcObjectSetDestroy);
    const std::unique_ptr<FcFontSet, void (*)(FcFontSet*)> fonts(FcFontList(nullptr, scalable.get(), wanted.get()),
                                                                 FcFontSetDestroy);
    std::vector<std::string> families;
    for (int i = 0; fonts && i < fonts->nfont; ++i)
        if (FcChar8* name = nullptr; FcPatternGetString(fonts->fonts[i], FC_FAMILY, 0, &name) == FcResultMatch)
            families.emplace_back(reinterpret_cast<const char*>(name));
    return families;
}
