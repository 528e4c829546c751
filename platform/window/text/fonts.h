// Fonts and text. One engine measures and draws for every target, so a width is the same on screen, in a
// bitmap and, scaled, on a page.
#pragma once

#include <cstdint>
#include <string>

#include "platform/window/window_types.h"

struct Set_tag;
struct DeviceFont;  // face, pixel size, glyph cache; borrowed

class dqFont {  // a font as the user names it; a plain value
public:
    enum Units { inches = 0, centimeters = 1, normalized = 2, points = 3, pixels = 4 };

    dqFont();  // Helvetica, 10, points, normal, normal
    const char* getName() const;
    void setName(const char*);
    const char* getSystemName() const;  // the family really used; "FixedWidth" becomes the root's fixed-width font
    double getSize() const;             // in the current units
    void setSize(double);
    int getUnits() const;
    void setUnits(int);     // keeps the physical size
    int getWeight() const;  // 0 light 1 normal 2 demi 3 bold
    void setWeight(int);
    int getAngle() const;  // 0 normal 1 italic 2 oblique
    void setAngle(int);
    void setHeightReference(int pixels, WinRec*);  // what normalized sizes are a fraction of
    bool getHeightIndependentOfReference() const;  // false for normalized units
    double getPointSize() const;                   // reference applied
    double getPointSizeForJava() const;
    bool isEqual(const dqFont&) const;  // the five user values
    void setInvalid(int);               // clears the cached system name

private:
    std::string name_ = "Helvetica";
    mutable std::string systemName_;
    double size_ = 10;
    int units_ = points;
    int weight_ = 1;
    int angle_ = 0;
    double referencePoints_ = 0;    // height of the reference; 0: not set
    bool awaitsReference_ = false;  // the size was converted to normalized units before there was a reference
};

// Device fonts
DeviceFont* uiGetDeviceFont(WinRec*, dqFont*);  // from the window's cache set, made on first use
void uiDestroyDeviceFontCache(Set_tag*);        // destroys every device font in the set; windows look theirs up again
void wm_SetFontCache(WinRec*, Set_tag*);        // without a set the layer uses one of its own
void ZJR_AddCMFontsToPath();                    // TeX fonts to fontconfig's application set, once

// Text state of a window
int wm_SetWindowFont(WinRec*, dqFont*);
int wm_SetUnadjWindowFont(WinRec*, DeviceFont*);  // exactly this device font, whatever the target's resolution
int wm_SetTextAlignment(WinRec*, int h, int v);   // TextHorzAlign, TextVertAlign
int wm_SetTextRotation(WinRec*, int degrees);     // counterclockwise

// Sizes in pixels
int wm_StringWidth(WinRec*, const char*);
int wm_StringHeight(WinRec*);                         // baseline up to the top of the line
int wm_StringDescent(WinRec*);                        // baseline down
int wm_StringCapHeight(WinRec*);                      // of "X"
int wm_LineSpacing(WinRec*);                          // height + descent, exactly
int wm_GetTextExtent(WinRec*, const char*, zkrect*);  // relative to the anchor, alignment and rotation applied

int wm_DrawString(WinRec*, const char*);  // one line at the pen; the pen stays

// Text as one byte per pixel, non-zero where text is. The offset is the anchor's position inside the bitmap.
Bump_tag* wm_DrawStringIntoBitmap(WinRec*, const char*, int degrees);  // null for an empty string
void GetBumpOffsets(Bump_tag*, int* x, int* y);
void GetBumpSize(Bump_tag*, int* w, int* h);
const uint8_t* GetBumpData(Bump_tag*);
void DestroyBump(Bump_tag*);
