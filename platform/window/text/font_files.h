// Font files: which file serves a family, and the open faces. Nothing here runs before the first text is measured.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

struct FT_FaceRec_;
struct FT_LibraryRec_;

struct FontFace {
    FT_FaceRec_* face;
    int32_t size;          // set on the face at the moment, 1/64 pixel
    bool embolden, slant;  // synthesised from the outlines, as the family lacks that weight or slant
    std::string family;    // the family really used
    std::string path;
};

FT_LibraryRec_* freetype();  // null when it cannot start

// Codes of dqFont; null when there is no font at all
FontFace* findFontFace(const std::string& family, int weight, int angle);
FontFace* findFaceWith(char32_t character, int weight, int angle);  // a fallback face, or null
FT_FaceRec_* atSize(FontFace*, int32_t size);
std::vector<std::string> installedFontFamilies();  // of scalable fonts, in no order
void addFontFolder(const char* path);              // searched like the system's own folders
