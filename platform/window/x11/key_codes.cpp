/*
 * Two constant tables drive the conversion both ways: runs of consecutive symbols, and single
 * symbols with a code each. Both functions search the runs first, then the singles, and take the
 * first match. Several symbols may share a code, so a symbol turned into a code and back can come
 * out different.
 */
#include "platform/window/x11/key_codes.h"

#include <X11/keysym.h>

namespace {

struct Range {
    unsigned long first, last;
    int code;
};
// The lower-case letters must stay ahead of the capitals: both give 10 to 35, and the way back
// takes the first.
constexpr Range ranges[] = {
    {XK_0, XK_9, 0},
    {XK_a, XK_z, 10},
    {XK_A, XK_Z, 10},
    {XK_F1, XK_F24, 37},
    {XK_KP_0, XK_KP_9, 62},
    {XK_Escape, XK_Escape, 36},
    {XK_Num_Lock, XK_Num_Lock, 61},
};

struct Key {
    unsigned long symbol;
    int code;
};
// The keypad's navigation symbols share codes with its digits: XK_KP_Begin and XK_KP_5 both give
// 67, which turns back into XK_KP_5.
constexpr Key keys[] = {
    {XK_KP_Add, 72},        {XK_KP_Divide, 73},    {XK_KP_Multiply, 74},
    {XK_KP_Subtract, 75},   {XK_KP_Decimal, 76},   {XK_KP_Separator, 77},
    {XK_KP_Insert, 62},     {XK_KP_End, 63},       {XK_KP_Down, 64},
    {XK_KP_Next, 65},       {XK_KP_Left, 66},      {XK_KP_Begin, 67},
    {XK_KP_Right, 68},      {XK_KP_Home, 69},      {XK_KP_Up, 70},
    {XK_KP_Prior, 71},      {XK_KP_Delete, 76},    {XK_KP_Enter, 95},
    {XK_Left, 78},          {XK_Right, 79},        {XK_Up, 80},
    {XK_Down, 81},          {XK_Home, 82},         {XK_End, 83},
    {XK_Delete, 84},        {XK_Prior, 85},        {XK_Next, 86},
    {XK_Insert, 87},        {XK_Pause, 88},        {XK_Scroll_Lock, 89},
    {XK_Sys_Req, 90},       {XK_Print, 91},        {XK_BackSpace, 92},
    {XK_Tab, 93},           {XK_ISO_Left_Tab, 93}, {XK_Linefeed, 94},
    {XK_Return, 95},        {XK_space, 96},        {XK_Shift_L, 97},
    {XK_Shift_R, 97},       {XK_Caps_Lock, 98},    {XK_Control_L, 99},
    {XK_Control_R, 99},     {XK_Alt_L, 100},       {XK_Alt_R, 100},
    {XK_Meta_L, 101},       {XK_Meta_R, 101},      {XK_Clear, 102},
    {XK_Execute, 103},      {XK_Help, 104},        {XK_Cancel, 105},
    {XK_Select, 106},       {XK_Super_L, 107},     {XK_Super_R, 107},
    {XK_Menu, 108},         {XK_grave, 109},       {XK_minus, 110},
    {XK_equal, 111},        {XK_backslash, 112},   {XK_bracketleft, 113},
    {XK_bracketright, 114}, {XK_semicolon, 115},   {XK_apostrophe, 116},
    {XK_comma, 117},        {XK_period, 118},      {XK_slash, 119},
};

}  // namespace

// XK_F3 lies two past XK_F1, so it gives 37 + 2 = 39.
int keyCodeOf(unsigned long symbol) {
    for (const Range& range : ranges)
        if (symbol >= range.first && symbol <= range.last) return range.code + static_cast<int>(symbol - range.first);
    for (const Key& key : keys)
        if (key.symbol == symbol) return key.code;
    return -1;
}

unsigned long keySymbolOf(int code) {
    for (const Range& range : ranges)
        if (code >= range.code && code - range.code <= static_cast<int>(range.last - range.first))
            return range.first + (code - range.code);
    // XK_KP_Enter precedes XK_Return in the table with the same code; skipping it makes 95 turn
    // back into XK_Return.
    for (const Key& key : keys)
        if (key.code == code && key.symbol != XK_KP_Enter) return key.symbol;
    return 0;
}
