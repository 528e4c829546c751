// Pointer shapes on the display.
#include <X11/cursorfont.h>

#include <map>

#include "platform/window/display_link.h"
#include "platform/window/window_state.h"
#include "platform/window/windows.h"
#include "platform/window/x11/motif_peer.h"

namespace {

// Turns pointer numbers into X cursors and sets them on windows. A standard number is looked up in
// this table and its cursor is cached per display, while a window's custom shape is built from its
// cells and kept in the window's record. Numbers without an entry here get the left arrow.
constexpr struct {
    int pointer;
    unsigned glyph;
} shapes[] = {
    {POINTER_ARROW, XC_left_ptr},
    {POINTER_IBEAM, XC_xterm},
    {POINTER_CROSSHAIR, XC_crosshair},
    {POINTER_WATCH, XC_watch},
    {POINTER_TOPL, XC_top_left_corner},
    {POINTER_TOPR, XC_top_right_corner},
    {POINTER_BOTL, XC_bottom_left_corner},
    {POINTER_BOTR, XC_bottom_right_corner},
    {POINTER_CIRCLE, XC_circle},
    {POINTER_CROSS, XC_cross},
    {POINTER_FLEUR, XC_fleur},
    {POINTER_LEFT, XC_left_side},
    {POINTER_TOP, XC_top_side},
    {POINTER_RIGHT, XC_right_side},
    {POINTER_BOTTOM, XC_bottom_side},
    {POINTER_HAND, XC_hand2},
};

// Two colours and a mask, as the protocol's cursors have.
Cursor cursorFrom(Display* display, const CustomCursor& cursor) {
    // Rows are padded to whole bytes: a width of 17 takes 3.
    const int stride = (cursor.width + 7) / 8;
    std::vector<char> black(size_t(stride) * cursor.height), opaque(black.size());
    for (int y = 0; y < cursor.height; ++y)
        for (int x = 0; x < cursor.width; ++x) {
            const uint8_t cell = cursor.cells[size_t(y) * cursor.width + x];
            // Bitmap data has its leftmost pixel in the lowest bit, so x = 10 is bit 2 of byte 1.
            const char bit = static_cast<char>(1 << (x & 7));
            // Cell 0 is transparent, 1 is black, and other values are white: opaque, but not set
            // in the shape.
            if (cell == 1) black[size_t(y) * stride + x / 8] |= bit;
            if (cell != 0) opaque[size_t(y) * stride + x / 8] |= bit;
        }
    const Window root = DefaultRootWindow(display);
    const Pixmap shape = XCreateBitmapFromData(display, root, black.data(), cursor.width, cursor.height);
    const Pixmap mask = XCreateBitmapFromData(display, root, opaque.data(), cursor.width, cursor.height);
    XColor foreground{}, background{};
    background.red = background.green = background.blue = 0xffff;
    const Cursor made = XCreatePixmapCursor(display, shape, mask, &foreground, &background, cursor.hotX, cursor.hotY);
    // The server lets both bitmaps go once the cursor is made.
    XFreePixmap(display, shape);
    XFreePixmap(display, mask);
    return made;
}

}  // namespace

Cursor ZJR_PointerToCursor(zjrDisplayInformation* information, int pointer) {
    Display* display = information ? information->getXDisplay() : nullptr;
    if (!display || !displayOpened()) return None;
    static auto& made = *new std::map<std::pair<Display*, int>, Cursor>;
    // A new entry starts as None, so a cursor that could not be made is tried again on the next
    // call.
    Cursor& cursor = made[{display, pointer}];
    if (cursor) return cursor;
    // A single transparent cell hides the pointer.
    if (pointer == POINTER_FULLCROSSHAIR) return cursor = cursorFrom(display, {1, 1, 0, 0, {0}});
    for (const auto& shape : shapes)
        if (shape.pointer == pointer) return cursor = XCreateFontCursor(display, shape.glyph);
    return cursor = XCreateFontCursor(display, XC_left_ptr);
}

Cursor cursorOf(ZjrXWindow* record, int pointer) {
    const CustomCursor& custom = record->window->appearance.cursor;
    // A custom pointer without cells is not in the table and so becomes the arrow.
    if (pointer != POINTER_CUSTOM || custom.cells.empty()) return ZJR_PointerToCursor(record->display, pointer);
    return record->customCursor = cursorFrom(record->display->getXDisplay(), custom);
}

void ZJR_ChangeCursor(Cursor cursor, Display* display, Window window) {
    // With None, the window shows its parent's cursor.
    if (display && window && displayOpened()) XDefineCursor(display, window, cursor);
}

void ZJR_ChangeAllCursors(WinRec* window, int pointer) {
    // This comes first because the window may be gone already.
    if (!isLiveWindow(window)) return;
    if (MotifPeer* peer = motifPeerOf(window)) peer->setCursor(pointer);
}
