// Colour objects and colour tables.
#include "platform/window/drawing/colors.h"

#include <algorithm>

namespace {

// Rounds to the nearest step by adding 0.5 before the cast truncates: 0.5 gives 127.5 + 0.5 = 128,
// while 1 and above give 255.5, cut to 255.
uint32_t channel(double value) {
    return value > 0 ? uint32_t(std::min(value, 1.0) * 255 + 0.5) : 0;  // NaN is not above 0
}

// Copies first: the new data may be the old data.
void replaceMap(double*& map, int32_t& length, const double* data, int newLength) {
    // Null data or a negative length counts as no rows, which leaves the table with a null map and
    // length 0.
    newLength = data ? std::max(newLength, 0) : 0;
    double* copy = newLength ? new double[size_t(newLength) * 3] : nullptr;
    std::copy_n(data, size_t(newLength) * 3, copy);
    delete[] map;
    map = copy;
    length = newLength;
}

uint32_t nextVersion() {
    static uint32_t version = 0;  // shared by all tables, so that a new table at an old address differs too
    return ++version;
}

}  // namespace

uint32_t packedColor(double r, double g, double b) { return channel(r) << 16 | channel(g) << 8 | channel(b); }
uint32_t packedColor(const Color_tag& color) { return packedColor(color.red, color.green, color.blue); }

Color_tag* create_ColorPtr() { return create_ColorPtrFromRGB(0, 0, 0); }
Color_tag* create_ColorPtrFromRGB(double r, double g, double b) {
    return new Color_tag{r, g, b, 0, -1, packedColor(r, g, b)};
}
Color_tag* copy_ColorPtr(const Color_tag* color) {
    // Builds a new colour from the three values instead of copying the struct, so that the mark
    // and the place stay behind and two objects do not claim one slot.
    return color ? create_ColorPtrFromRGB(color->red, color->green, color->blue) : nullptr;
}
Color_tag* duplicate_ColorPtr(const Color_tag* color) { return copy_ColorPtr(color); }
void destroy_ColorPtr(Color_tag* color) { delete color; }

bool gotten(const Color_tag* color) { return color && color->allocated; }
void set_gotten(Color_tag* color, bool on) {
    if (color) color->allocated = on;
}

bool suIsSameColor(const Color_tag* a, const Color_tag* b) {
    if (!a || !b) return a == b;
    // Compares the doubles exactly and ignores mark, place and pixel. A NaN component makes a
    // colour differ even from itself.
    return a->red == b->red && a->green == b->green && a->blue == b->blue;
}

Colortable_tag* create_ColortablePtr() {
    auto* table = new Colortable_tag{};
    table->version = nextVersion();
    return table;
}

void destroy_ColortablePtr(Colortable_tag* table) {
    if (!table) return;
    delete[] table->map;
    delete[] table->dither;
    delete[] table->fixed;
    delete[] table->fixedUsed;
    delete table;
}

int get_ColortablePtr_colormap_length(const Colortable_tag* table) { return table ? table->length : 0; }

void set_ColortablePtr_colormap_data(Colortable_tag* table, const double* map, int length) {
    if (!table) return;
    replaceMap(table->map, table->length, map, length);
    table->installed = 0;
    // Makes packedRows rebuild although the table's address is the same. The dither map needs no
    // new version, since packedRows does not read it.
    table->version = nextVersion();
}

void set_ColortablePtr_dithermap_data(Colortable_tag* table, const double* map, int length) {
    if (table) replaceMap(table->dither, table->ditherLength, map, length);
}

void set_ColortablePtr_min_colormap_length(Colortable_tag* table, int length) {
    if (table) table->minLength = length;
}

// The place counts only under the mark: after set_gotten(color, false) the old number is still in
// the field, but the answer is -1.
int fixed_ColorPtr_to_index(const Color_tag* color) { return gotten(color) ? color->place : -1; }

const std::vector<uint32_t>& packedRows(const Colortable_tag* table) {
    static std::vector<uint32_t> rows;
    static const Colortable_tag* packedTable = nullptr;
    static uint32_t packedVersion = 0;
    const int length = get_ColortablePtr_colormap_length(table);
    // One cache serves all tables, so alternating between two of them repacks at each call. A hit
    // rests on address and version alone: rows written straight into the map under the old version
    // would not show.
    if (table && table == packedTable && table->version == packedVersion) return rows;
    rows.resize(length);
    for (int i = 0; i < length; ++i)
        rows[i] = packedColor(table->map[i], table->map[length + i], table->map[2 * length + i]);
    packedTable = table;
    packedVersion = table ? table->version : 0;
    return rows;
}
