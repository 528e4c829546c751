// Shaded polygons, images, bitmaps, capture and PNG files.
#include <gtest/gtest.h>
#include <png.h>

#include <cmath>
#include <cstdio>
#include <string>

#include "platform/core/utilities.h"
#include "tests/platform/window/small_picture.h"

namespace {

// White, black, red, blue
struct Table {
    Colortable_tag* table = create_ColortablePtr();
    Table() {
        // Column by column: four reds, four greens, four blues. The third row is thus 1, 0, 0,
        // red.
        const double map[] = {1, 0, 1, 0, 1, 0, 0, 0, 1, 0, 0, 1};
        set_ColortablePtr_colormap_data(table, map, 4);
    }
    ~Table() { destroy_ColortablePtr(table); }
    operator Colortable_tag*() const { return table; }
};

// The order in which the image calls expect the corners: top left, bottom left, bottom right, top
// right.
constexpr Spoint2 corners(int16_t left, int16_t top, int16_t right, int16_t bottom, int i) {
    const Spoint2 all[] = {{left, top}, {left, bottom}, {right, bottom}, {right, top}};
    return all[i];
}

TEST(Images, FlipFlagsTurnColumnsAndRows) {
    const Table table;
    // Values count table rows from 1, so 2 is black and 4 blue. 99 takes the last row, and NaN
    // shows as white. Without flags the first row of cells lies at the bottom, so the picture
    // begins with 3 and 99: red, blue.
    const double cells[] = {1, 2, 3, 4, NAN, 99};  // three rows, two columns: the rows 1 4, 2 NaN, 3 99
    const struct {
        int fx, fy;
        const char* picture;
    } cases[] = {
        {0, 0, "\nrrbb\n##..\n..bb\n"},
        {1, 0, "\nbbrr\n..##\nbb..\n"},
        {0, 1, "\n..bb\n##..\nrrbb\n"},
        {1, 1, "\nbb..\n..##\nbbrr\n"},
    };
    for (const auto& c : cases) {
        SmallPicture picture(4, 3);
        Spoint2 place[4];
        for (int i = 0; i < 4; ++i) place[i] = corners(0, 0, 4, 3, i);
        wm_WarpImage(picture.window, place, 3, 2, cells, IMG_DOUBLE, c.fx, c.fy, table, nullptr);
        EXPECT_EQ(picture.text(), c.picture) << c.fx << c.fy;
    }
}

TEST(Images, ShowTheirSourcePartAndEveryType) {
    const Table table;
    // Integer types count table rows from 0, unlike doubles: 1 is black, 3 blue, and 200 takes the
    // last row.
    const uint8_t bytes[] = {0, 1, 2, 3, 2, 200};
    const uint16_t words[] = {0, 1, 2, 3, 2, 60000};
    Spoint2 place[4];
    for (int i = 0; i < 4; ++i) place[i] = corners(-3, 0, 6, 1, i);  // three pixels left of the window
    const Real_rect part = {1.5, 0, 6, 1};                           // starts in the middle of the second cell
    // 4.5 cells over 9 pixels make 2 pixels a cell. The half cell and the next one fill the three
    // pixels left of the window, so the picture starts with the fourth cell, 3, blue.
    for (const auto& [data, type] : {std::pair<const void*, int>{bytes, IMG_UINT8}, {words, IMG_UINT16}}) {
        SmallPicture picture(6, 1);
        wm_WarpImage(picture.window, place, 1, 6, data, type, 0, 1, table, &part);
        EXPECT_EQ(picture.text(), "\nbbrrbb\n") << type;
    }
    // Three planes of two cells each: reds 1 0, greens 0 0, blues 0 1, so red and then blue. The
    // other types hold the same with their own full scale, 65535, 255 or 1.
    const double real[] = {1, 0, 0, 0, 0, 1}, bad[] = {NAN, 0, 0};
    const uint16_t word[] = {65535, 0, 0, 0, 0, 65535};
    const uint8_t byte[] = {255, 0, 0, 0, 0, 255}, logical[] = {1, 0, 0, 0, 0, 1};
    for (const auto& [data, type] : {std::pair<const void*, int>{real, IMG_DOUBLE},
                                     {word, IMG_UINT16},
                                     {byte, IMG_UINT8},
                                     {logical, IMG_LOGICAL}}) {
        SmallPicture picture(2, 1);
        for (int i = 0; i < 4; ++i) place[i] = corners(0, 0, 2, 1, i);
        wm_WarpImageTrueColor(picture.window, place, nullptr, nullptr, data, type, 1, 2, 0, 0);
        EXPECT_EQ(picture.text(), "\nrb\n") << type;
        // One cell with a NaN covers the whole place and must leave the pixels drawn before.
        wm_WarpImageTrueColor(picture.window, place, nullptr, nullptr, bad, IMG_DOUBLE, 1, 1, 0, 0);
        EXPECT_EQ(picture.text(), "\nrb\n");
    }
}

TEST(ShadedPolygons, InterpolateTableRows) {
    const Table table;
    // Values count rows from 0 and are rounded down. Along the line below they are 1, 1.8, 2.6,
    // 3.4, 4.2 and 5: twice black, red, then blue, as anything past 3 takes the last row.
    const double rows[] = {1, 5, 5, 1};
    SmallPicture picture(6, 3);
    Spoint2 points[] = {{0, 0}, {4, 0}, {4, 2}, {0, 2}};
    const Polygon2 face = {points, 4};
    wm_FillInterpPoly(picture.window, &face, rows, table);
    EXPECT_EQ(picture.text(), "\n#rbb..\n#rbb..\n......\n");
    Spoint2 ends[] = {{0, 2}, {5, 2}};
    const Polygon2 line = {ends, 2};
    wm_DrawInterpPoly(picture.window, &line, rows, table);
    EXPECT_EQ(picture.text(), "\n#rbb..\n#rbb..\n##rbbb\n");
}

TEST(ShadedPolygons, MapTexelsOntoTriangles) {
    const Table table;
    // Numbers count table rows from 0, and the first coordinate in uv runs through them fastest,
    // so 1 and 2 lie side by side at the top. The negative one shows as white.
    const int32_t texels[] = {1, 2, 3, -32768};
    const double uv[] = {0, 0, 2, 0, 0, 2}, otherHalf[] = {2, 2, 0, 2, 2, 0};
    // The triangles share the diagonal and together cover all 16 pixels.
    Spoint2 upper[] = {{0, 0}, {4, 0}, {0, 4}}, lower[] = {{4, 4}, {0, 4}, {4, 0}};
    const Polygon2 first = {upper, 3}, second = {lower, 3};
    SmallPicture picture(4, 4);
    wm_WarpTriangle(picture.window, &first, table, 2, 2, uv, texels);
    wm_WarpTriangle(picture.window, &second, table, 2, 2, otherHalf, texels);
    EXPECT_EQ(picture.text(), "\n##rr\n##rr\nbb..\nbb..\n");
}

TEST(PolygonMask, CoversTheFill) {
    Spoint2 points[] = {{-1, 2}, {3, 2}, {-1, 5}};
    const Polygon2 triangle = {points, 3};
    const double values[] = {0, 4, 0};
    zkrect bounds;
    void* plane;
    uint8_t* mask;
    ASSERT_EQ(AllocatePolygonPixmap(&triangle, &bounds, &plane, &mask), 1);
    FillInterpPoly(&triangle, values, &bounds, plane, mask);
    std::string picture;
    // The bounds include the far corners: x from -1 to 3 and y from 2 to 5, so 5 columns by 4
    // rows, stored row by row. The fill itself leaves the last column and row empty.
    for (int i = 0; i < 20; ++i) picture += mask[i] ? '#' : '.';
    EXPECT_EQ(picture, "####.###..##........");
    // The third pixel is x = 1, halfway between 0 at x = -1 and 4 at x = 3.
    EXPECT_DOUBLE_EQ(static_cast<double*>(plane)[2], 2);
    // Both buffers belong to the caller.
    utFree(plane);
    utFree(mask);
}

TEST(Capture, ReadsPlanesColumnByColumn) {
    SmallPicture picture(2, 2);
    picture.buffer.row(0)[1] = 0x010203;
    // Three planes of 3 columns by 2 rows. The set pixel is third in each plane, after the two
    // rows of column 0; the column outside the window reads as white.
    uint8_t planes[3 * 3 * 2];
    const zkrect r = {0, 0, 2, 3};  // one column more than there is
    wm_GetImageTrueColor(picture.window, &r, planes);
    EXPECT_EQ(std::string(planes, planes + 18), std::string("\xff\xff\1\xff\xff\xff"
                                                            "\xff\xff\2\xff\xff\xff"
                                                            "\xff\xff\3\xff\xff\xff",
                                                            18));
}

TEST(Bitmaps, ShowTableRowsAndFixedColors) {
    const Table table;
    SmallPicture picture(4, 2);
    Color_tag first = colorOf(red), second = colorOf(blue);
    Color_tag* colors[] = {&first, &second};
    wm_AllocateFixedColors(picture.window, colors, 2, table);
    wm_DeallocateFixedColors(picture.window, colors, 1, table);
    EXPECT_EQ(fixed_ColorPtr_to_index(&first), -1);
    EXPECT_EQ(fixed_ColorPtr_to_index(&second), 1);  // keeps its place
    wm_AllocateFixedColors(picture.window, colors, 1, table);
    EXPECT_EQ(fixed_ColorPtr_to_index(&first), 0);  // the freed one

    // 0 to 3 are rows of the table, and fixed colours follow: 4 is place 0, red, and 5 is place 1,
    // blue. The bitmap starts at x = -1, so its first pixel is cut off.
    const uint32_t indices[] = {1, 4, 5, 0};
    WinSysBitData* bitmap = wm_CreateWinSysBitData(picture.window, indices, 4, 1, table);
    const zkrect place = {1, -1, 2, 3};
    wm_WinSysBitBlit(picture.window, &place, bitmap);
    // The pixels are already in the picture, so the bitmap may go before they are compared.
    wm_FreeWinSysBitData(picture.window, bitmap);
    EXPECT_EQ(picture.text(), "\n....\nrb..\n");
}

TEST(Png, HoldsThePixels) {
    const std::string path = testing::TempDir() + "drawn.png";
    const uint32_t pixels[] = {0x010203, white, red, blue, black, 0x102030};
    ASSERT_TRUE(wm_WritePng(path.c_str(), pixels, 3, 2));
    png_image image = {};
    image.version = PNG_IMAGE_VERSION;
    ASSERT_TRUE(png_image_begin_read_from_file(&image, path.c_str()));
    image.format = PNG_FORMAT_RGB;
    uint8_t rgb[18];
    // The sizes are checked first because rgb holds just 3 * 2 * 3 bytes; && keeps libpng from
    // writing a larger image into it.
    ASSERT_TRUE(image.width == 3 && image.height == 2 && png_image_finish_read(&image, nullptr, rgb, 0, nullptr));
    for (int i = 0; i < 6; ++i)
        EXPECT_EQ(packedColor(rgb[3 * i] / 255.0, rgb[3 * i + 1] / 255.0, rgb[3 * i + 2] / 255.0), pixels[i]);
    std::remove(path.c_str());
    // A directory that does not exist makes the call return false.
    EXPECT_FALSE(wm_WritePng("/nowhere/drawn.png", pixels, 3, 2));
}

}  // namespace
