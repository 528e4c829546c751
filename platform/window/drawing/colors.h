// Colour objects and the colour table of a figure. A colour's allocation mark says that it holds a slot in a table,
// where index bitmaps find it.
#pragma once

#include <cstdint>
#include <vector>

struct Color_tag {
    double red, green, blue;  // first, 0 to 1: others read a colour as three doubles
    uint8_t allocated;
    int32_t place;   // in the table's fixed colours, while allocated
    uint32_t pixel;  // 0x00RRGGBB
};

Color_tag* create_ColorPtr();  // black, not allocated
Color_tag* create_ColorPtrFromRGB(double r, double g, double b);
Color_tag* copy_ColorPtr(const Color_tag*);       // null for null; the copy is not allocated
Color_tag* duplicate_ColorPtr(const Color_tag*);  // the same
void destroy_ColorPtr(Color_tag*);                // frees the object only, never its table slot; null ignored
bool gotten(const Color_tag*);                    // the allocation mark
void set_gotten(Color_tag*, bool);
bool suIsSameColor(const Color_tag*, const Color_tag*);  // same three values, or both null

uint32_t packedColor(double r, double g, double b);  // 0x00RRGGBB, each value limited to 0 to 1, NaN as 0
uint32_t packedColor(const Color_tag&);

struct Colortable_tag {
    int32_t length;
    double* map;  // row i: red map[i], green map[length + i], blue map[2 * length + i]
    int32_t ditherLength;
    double* dither;
    int32_t minLength;
    uint8_t shareColors;
    uint8_t installed;   // 0 makes callers install the table
    uint8_t dithered;    // always 0
    int32_t fixedCount;  // number of table slots, freed ones included
    double (*fixed)[3];  // the colours of the slots; a freed slot is reused
    uint8_t* fixedUsed;  // one per slot
    uint32_t version;    // increased by every change of the map
    int32_t firstFree;   // no slot before this one is free
};

Colortable_tag* create_ColortablePtr();
void destroy_ColortablePtr(Colortable_tag*);
int get_ColortablePtr_colormap_length(const Colortable_tag*);  // 0 for null
// Copies the rows, and clears `installed`.
void set_ColortablePtr_colormap_data(Colortable_tag*, const double* map, int length);
void set_ColortablePtr_dithermap_data(Colortable_tag*, const double* map, int length);
void set_ColortablePtr_min_colormap_length(Colortable_tag*, int);
// Its slot in the table, from 0; stable while allocated; -1 when not allocated.
int fixed_ColorPtr_to_index(const Color_tag*);
const std::vector<uint32_t>& packedRows(const Colortable_tag*);  // the map as 0x00RRGGBB; valid until the next call
