// Lines, shapes and markers: pictures of each, and what holds for all of them.
#include <gtest/gtest.h>

#include <random>

#include "tests/platform/window/small_picture.h"

namespace {

// One drawing and the pixels it must leave: # black, r red, b blue, . paper. The pictures begin
// with a line break because the raw strings do. The drawings are also repeated under other modes
// below, so they must not rely on state left by another case.
struct Case {
    const char* name;
    void (*draw)(WinRec*);
    int width, height;
    const char* picture;
};

const Case cases[] = {
    {"line through both ends", [](WinRec* w) { drawLine(w, 1, 0, 10, 2); }, 12, 3, R"(
.###........
....####....
........###.
)"},
    {"a frame reaches one pixel further than the fill",
     [](WinRec* w) {
         // Left, top, right, bottom, unlike zkrect. The frame from 1 to 5 has ink in column 5 and
         // row 3, while the fill from 8 to 12 ends at column 11 and row 2.
         draw(w, wm_FrameRect, 1, 0, 5, 3);
         draw(w, wm_PaintRect, 8, 0, 12, 3);
     },
     13, 4, R"(
.#####..####.
.#...#..####.
.#...#..####.
.#####.......
)"},
    {"a fill owns its left and top edges",
     [](WinRec* w) {
         // Row y holds 5 - y pixels, from 5 in row 0 down to 1 in row 4; the corners at x = 5 and
         // y = 5 are not covered.
         draw(w, paint, {{0, 0}, {5, 0}, {0, 5}});
     },
     6, 6, R"(
#####.
####..
###...
##....
#.....
......
)"},
    {"even-odd fill",
     [](WinRec* w) {
         // One path holds both rectangles. The way from 0, 0 to 2, 1 is walked once forth and, on
         // closing, once back, so it cancels out and leaves no seam; the inside of the inner one
         // is enclosed twice and stays paper.
         draw(w, paint, {{0, 0}, {7, 0}, {7, 5}, {0, 5}, {0, 0}, {2, 1}, {5, 1}, {5, 4}, {2, 4}, {2, 1}});
     },
     7, 5, R"(
#######
##...##
##...##
##...##
#######
)"},
    {"outline closes",
     [](WinRec* w) {
         draw(w, wm_DrawPoly, {{0, 0}, {4, 0}, {0, 4}});
     },
     5, 5, R"(
#####
#..#.
#.#..
##...
#....
)"},
    {"one point of a line",
     [](WinRec* w) {
         // A path without length still leaves one pixel, whether it has one point or the same
         // point twice.
         draw(w, wm_PolyLine, {{1, 1}});
         draw(w, wm_DrawPoly, {{3, 1}, {3, 1}});
         wm_Point(w, 5, 1);
     },
     7, 3, R"(
.......
.#.#.#.
.......
)"},
    {"dashes",
     [](WinRec* w) {
         // The type also serves as y, so the patterns lie one under another. Dashes start with a
         // gap of 4 and have 10 pixels of ink; dots have 1 and a gap of 4; dash-dots have 10, 4,
         // 1, 4. LINE_NONE leaves its row empty.
         for (int type : {LINE_DASH, LINE_DOT, LINE_DASHDOT, LINE_NONE}) {
             wm_SetLineType(w, type);
             drawLine(w, 0, type, 29, type);
         }
     },
     30, 5, R"(
..............................
....##########....##########..
#....#....#....#....#....#....
##########....#....##########.
..............................
)"},
    {"wide line with mitred corner",
     [](WinRec* w) {
         // The width is rounded down to 3 whole pixels. The mitre fills the outer corner at 8, 0,
         // where a round join of a wider line would cut it.
         wm_SetLineWidth(w, 3.9);
         wm_SetLineJoin(w, JOIN_MITER);
         draw(w, wm_PolyLine, {{1, 1}, {7, 1}, {7, 5}});
     },
     10, 6, R"(
.########.
.########.
.########.
......###.
......###.
......###.
)"},
    {"wide line with round corner",
     [](WinRec* w) {
         // No join is chosen, so the round one is what a window starts with. At this width it
         // takes just the pixel at 9, 0 off the corner.
         wm_SetLineWidth(w, 5);
         draw(w, wm_PolyLine, {{0, 2}, {7, 2}, {7, 7}});
     },
     11, 8, R"(
#########..
##########.
##########.
##########.
##########.
.....#####.
.....#####.
.....#####.
)"},
    {"wide dashes around corners",
     [](WinRec* w) {
         // The pattern runs along the whole path: ink from 4 to 13 and from 18 to 27, then again
         // from 32. The corners at the distances 9 and 25 fall into the first two dashes, which
         // therefore bend with the path instead of starting anew. The lengths are the same as for
         // a thin line.
         wm_SetLineWidth(w, 5);
         wm_SetLineType(w, LINE_DASH);
         draw(w, wm_PolyLine, {{0, 2}, {9, 2}, {9, 18}, {20, 18}});
     },
     21, 21, R"(
....#######..........
....########.........
....########.........
....########.........
....########.........
.......#####.........
.......#####.........
.....................
.....................
.....................
.....................
.......#####.........
.......#####.........
.......#####.........
.......#####.........
.......#####.........
.......#####....#####
.......#####....#####
.......#####....#####
.......#####....#####
........####....#####
)"},
    {"fill and frame of an oval fit together",
     [](WinRec* w) {
         // The fill comes second and covers the frame except at its right and lower edge, with no
         // paper between them. The second fill shows the same shape alone.
         draw(w, wm_FrameOval, 0, 0, 9, 9);
         const Color_tag color = colorOf(red);
         wm_SetFGColorPtr(w, &color);
         draw(w, wm_PaintOval, 0, 0, 9, 9);
         draw(w, wm_PaintOval, 11, 0, 20, 9);
     },
     21, 10, R"(
...rrr#.......rrr....
..rrrrr#.....rrrrr...
.rrrrrrr#...rrrrrrr..
rrrrrrrrr#.rrrrrrrrr.
rrrrrrrrr#.rrrrrrrrr.
rrrrrrrrr#.rrrrrrrrr.
rrrrrrrrr#.rrrrrrrrr.
.rrrrrrr#...rrrrrrr..
..rrrrr#.....rrrrr...
...####..............
)"},
    {"round rectangles",
     [](WinRec* w) {
         // Here the order is top, left, bottom, right: the frame is 9 wide and 6 high and reaches
         // column 9 and row 6, the fill ends one earlier.
         const zkrect frame = {0, 0, 6, 9}, fill = {0, 12, 6, 21};
         wm_FrameRoundRect(w, &frame, 4, 4);
         wm_PaintRoundRect(w, &fill, 4, 4);
     },
     22, 7, R"(
.########....#######..
#........#..#########.
#........#..#########.
#........#..#########.
#........#..#########.
#........#..#########.
.########.............
)"},
    {"open markers",
     [](WinRec* w) {
         // A size of 6 spans 7 pixels, 3 on either side of the middle. Points are smaller: size 6
         // gives one pixel and size 7 gives three, both odd, so that they keep a middle.
         drawMarker(w, MARKER_PLUS, 6, 3, 3);
         drawMarker(w, MARKER_CROSS, 6, 10, 3);
         drawMarker(w, MARKER_STAR, 6, 17, 3);
         drawMarker(w, MARKER_POINT, 6, 23, 3);
         drawMarker(w, MARKER_POINT, 7, 27, 3);
     },
     30, 7, R"(
...#.............#............
...#....#...#..#.#.#..........
...#.....#.#....###.......###.
#######...#...#######..#..###.
...#.....#.#....###.......###.
...#....#...#..#.#.#..........
...#.............#............
)"},
    {"filled markers",
     [](WinRec* w) {
         int x = 3;
         // Markers are 7 wide and stand 8 apart, which leaves one column of paper between their
         // boxes.
         for (int kind : {MARKER_CIRCLE, MARKER_SQUARE, MARKER_DIAMOND, MARKER_UP, MARKER_DOWN, MARKER_LEFT})
             drawMarker(w, kind, 6, x, 3), x += 8;
         // Goes on top of the circle and must leave it as it is.
         drawMarker(w, MARKER_NONE, 6, 3, 3);
     },
     47, 7, R"(
..###...#######....#.......#....#######.......#
.#rrr#..#rrrrr#...#r#......#....#rrrrr#.....###
#rrrrr#.#rrrrr#..#rrr#....#r#....#rrr#....##rr#
#rrrrr#.#rrrrr#.#rrrrr#...#r#....#rrr#..##rrrr#
#rrrrr#.#rrrrr#..#rrr#...#rrr#....#r#.....##rr#
.#rrr#..#rrrrr#...#r#....#rrr#....#r#.......###
..###...#######....#....#######....#..........#
)"},
    {"round marker of the factory size", [](WinRec* w) { drawMarker(w, MARKER_CIRCLE, 8, 4, 4); }, 9, 9, R"(
...###...
.##rrr##.
.#rrrrr#.
#rrrrrrr#
#rrrrrrr#
#rrrrrrr#
.#rrrrr#.
.##rrr##.
...###...
)"},
    {"a quarter of a larger marker", [](WinRec* w) { drawMarker(w, MARKER_CIRCLE, 22, 0, 0); }, 12, 12, R"(
rrrrrrrrrrr#
rrrrrrrrrrr#
rrrrrrrrrrr#
rrrrrrrrrrr#
rrrrrrrrrr#.
rrrrrrrrrr#.
rrrrrrrrr#..
rrrrrrrr#...
rrrrrrr#....
rrrrrr#.....
rrrr##......
####........
)"},
    {"circles under a wide pen",
     [](WinRec* w) {
         // The outer width stays odd so that the centre keeps its pixel: 11 for size 10 with pen
         // 2, 11 for size 8 with pen 3, and 7 for size 2 with pen 6. In the last one the pen hides
         // the whole face.
         wm_SetLineWidth(w, 2);
         drawMarker(w, MARKER_CIRCLE, 10, 5, 5);
         wm_SetLineWidth(w, 3);
         drawMarker(w, MARKER_CIRCLE, 8, 17, 5);
         wm_SetLineWidth(w, 6);
         drawMarker(w, MARKER_CIRCLE, 2, 27, 5);
     },
     31, 11, R"(
...#####.......#####...........
..#######.....#######..........
.###rrr###...#########....###..
###rrrrr###.####rrr####..#####.
##rrrrrrr##.###rrrrr###.#######
##rrrrrrr##.###rrrrr###.#######
##rrrrrrr##.###rrrrr###.#######
###rrrrr###.####rrr####..#####.
.###rrr###...#########....###..
..#######.....#######..........
...#####.......#####...........
)"},
};

TEST(Shapes, LookLikeTheirPictures) {
    for (const Case& c : cases) {
        SmallPicture picture(c.width, c.height);
        c.draw(picture.window);
        EXPECT_EQ(picture.text(), c.picture) << c.name;
    }
}

TEST(Shapes, FacesOfMarkersStayWithinTheirEdges) {
    constexpr int side = 80, middle = side / 2;
    // MARKER_NONE comes after all kinds that draw something, so it ends the loop.
    for (int kind = 0; kind < MARKER_NONE; ++kind)
        for (int size = 1; size <= 60; ++size)
            for (const int width : {1, 2, 3, 8}) {
                SmallPicture picture(side, side);
                wm_SetLineWidth(picture.window, width);
                drawMarker(picture.window, kind, size, middle, middle);
                const auto at = [&](int x, int y) { return picture.buffer.row(y)[x]; };
                int leaks = 0, lopsided = 0;
                // Leaves out the border because neighbours and mirrored pixels are read too: x = 1
                // has its mirror at 79, while x = 0 would need column 80.
                for (int y = 1; y + 1 < side; ++y)
                    for (int x = 1; x + 1 < side; ++x) {
                        const auto isPaper = [&](int dx, int dy) { return at(x + dx, y + dy) == white; };
                        const bool isOpen = isPaper(1, 0) || isPaper(-1, 0) || isPaper(0, 1) || isPaper(0, -1);
                        // A red pixel with paper directly above, below, left or right of it lies
                        // outside the edge or in a gap of it.
                        leaks += at(x, y) == red && isOpen;
                        // The middle is 40, so column 38 must match column 42. This is demanded of
                        // the round kinds alone, as triangles point to one side.
                        lopsided += at(x, y) != at(side - x, y) || at(x, y) != at(x, side - y);
                    }
                EXPECT_EQ(leaks, 0) << kind << " of size " << size << " and width " << width;
                const bool isRound = kind == MARKER_CIRCLE || kind == MARKER_POINT;
                EXPECT_TRUE(!isRound || !lopsided) << kind << " of size " << size << " and width " << width;
            }
}

// Lines that cross themselves, joins and filled markers would toggle some pixels back if they were touched
// twice.
TEST(Shapes, TwiceWithXorRestoresAndOnceShowsTheForeground) {
    for (const Case& c : cases) {
        SmallPicture picture(c.width, c.height), plain(c.width, c.height);
        picture.foreground(blue);
        // On white paper this mode shows the foreground itself, and the same drawing again brings
        // the white back.
        picture.mode(DRAW_XOR, white);
        c.draw(picture.window);
        // Without this, a case that draws nothing in this mode would pass the comparison below.
        EXPECT_NE(picture.text(), plain.text()) << c.name;
        // Set again because the case with the ovals leaves red behind; its frame would otherwise
        // be drawn blue once and red once and not cancel out.
        picture.foreground(blue);
        c.draw(picture.window);
        EXPECT_EQ(picture.text(), plain.text()) << c.name;
    }
    SmallPicture picture(7, 7);
    picture.foreground(blue);
    picture.mode(DRAW_XOR, white);
    // Crosses itself at 3, 3 and ends by going back up its own column from row 6 to row 2. Each
    // pixel it touches must still be toggled once, so no gap may appear in the cross.
    draw(picture.window, wm_PolyLine, {{0, 3}, {6, 3}, {3, 0}, {3, 6}, {3, 2}});
    EXPECT_EQ(picture.text(), R"(
...b...
...bb..
...b.b.
bbbbbbb
...b...
...b...
...b...
)");
}

TEST(Shapes, BackgroundModeDrawsInTheColorBehind) {
    for (const Case& c : cases) {
        SmallPicture picture(c.width, c.height), plain(c.width, c.height);
        c.draw(picture.window);
        // The second drawing must hit exactly the pixels of the first to bring back clean paper,
        // including those for which a case chose a colour of its own.
        picture.mode(DRAW_BACKGROUND, white);
        c.draw(picture.window);
        EXPECT_EQ(picture.text(), plain.text()) << c.name;
    }
}

// A grid with its inner points moved at random, its cells drawn as triangles, quadrangles and pentagons.
TEST(Shapes, NeighbouringFacesNeitherOverlapNorLeaveGaps) {
    std::mt19937 random(3);
    for (int round = 0; round < 200; ++round) {
        constexpr int cells = 4, size = 10;
        Spoint2 grid[cells + 1][cells + 1];
        for (int r = 0; r <= cells; ++r)
            for (int c = 0; c <= cells; ++c) {
                const bool inner = r > 0 && r < cells && c > 0 && c < cells;
                // Inner points move by -5 to 4 in both directions. With points 10 apart,
                // neighbours cannot change places: 10 becomes at most 14 and 20 at least 15.
                // Border points stay, so the outline remains a square.
                const auto moved = [&](int i) {
                    return int16_t(i * size + (inner ? int(random() % size) - size / 2 : 0));
                };
                grid[r][c] = {moved(c), moved(r)};
            }
        SmallPicture picture(cells * size + 1, cells * size + 1);
        picture.foreground(red);
        // Makes both errors visible: a pixel covered twice turns white again, and one not covered
        // stays white.
        picture.mode(DRAW_XOR, white);
        for (int r = 0; r < cells; ++r)
            for (int c = 0; c < cells; ++c) {
                const Spoint2 a = grid[r][c], b = grid[r][c + 1], d = grid[r + 1][c + 1], e = grid[r + 1][c];
                if ((r + c) % 3 == 0) {
                    draw(picture.window, paint, {a, b, d, e});
                } else if ((r + c) % 3 == 1) {
                    // Uses b twice, so the pentagon has a side without length, which must not
                    // disturb the fill.
                    draw(picture.window, paint, {a, b, b, d, e});
                } else {
                    // Both triangles have the diagonal from a to d but walk it in opposite
                    // directions; its pixels must go to one of them.
                    draw(picture.window, paint, {a, b, d});
                    draw(picture.window, paint, {e, d, a});
                }
            }
        SmallPicture whole(cells * size + 1, cells * size + 1);
        whole.foreground(red);
        // Covers columns and rows 0 to 39. The pictures are one larger, so faces that spill over
        // the right or lower edge are noticed.
        draw(whole.window, wm_PaintRect, 0, 0, cells * size, cells * size);
        ASSERT_EQ(picture.text(), whole.text()) << "round " << round;
    }
}

// The triangles between the first corner and each side cover the polygon an odd number of times, and the rest an even
// one.
TEST(Shapes, LargePolygonsAreTheSumOfTriangles) {
    constexpr int16_t size = 60;
    std::mt19937 random(9);
    const auto place = [&] { return int16_t(random() % size); };
    // tangle crosses itself all over. teeth starts with the two lower corners and then goes up and
    // down from left to right, with six or seven points in a column.
    std::vector<Spoint2> tangle, teeth = {{size, size}, {0, size}};
    for (int i = 0; i < 400; ++i) {
        tangle.push_back({place(), place()});
        teeth.push_back({int16_t(i * size / 400), place()});
    }
    for (const auto& points : {tangle, teeth}) {
        SmallPicture whole(size, size), sum(size, size);
        for (const SmallPicture* picture : {&whole, &sum}) {
            picture->foreground(red);
            picture->mode(DRAW_XOR, white);
        }
        draw(whole.window, paint, points);
        // A fan of triangles from the first point: 400 points give 398 of them. Drawing with xor
        // counts coverings modulo 2, which is the even-odd rule by which the polygon is filled.
        for (size_t i = 2; i < points.size(); ++i) draw(sum.window, paint, {points[0], points[i - 1], points[i]});
        EXPECT_EQ(whole.text(), sum.text());
    }
}

TEST(Shapes, SameLineInBothDirectionsAndFromAnyPart) {
    std::mt19937 random(5);
    // Covers the whole range of int16_t, from -32768 to 32767, so differences between two points
    // need more than 16 bits.
    const auto far = [&] { return int16_t(int(random() % 65536) - 32768); };
    for (int round = 0; round < 300; ++round) {
        const Spoint2 a = {far(), far()}, b = {int16_t(random() % 40), int16_t(random() % 30)};
        SmallPicture forth(40, 30), back(40, 30), parts(40, 30);
        drawLine(forth.window, a.x, a.y, b.x, b.y);
        // The other direction must choose the same pixels, also where the exact line passes
        // halfway between two of them and where most of it lies outside.
        drawLine(back.window, b.x, b.y, a.x, a.y);
        ASSERT_EQ(forth.text(), back.text()) << a.x << ' ' << a.y << ' ' << b.x << ' ' << b.y;
        // b lies within the picture, so the end of the line must be there after the long way.
        EXPECT_EQ(forth.buffer.row(b.y)[b.x], black);
    }
}

TEST(Shapes, DashesRunOnThroughALine) {
    for (int type : {LINE_DASH, LINE_DOT, LINE_DASHDOT})
        for (double width : {1, 3}) {
            SmallPicture whole(60, 5), pieces(60, 5), lines(60, 5);
            for (SmallPicture* picture : {&whole, &pieces, &lines}) {
                wm_SetLineType(picture->window, type);
                wm_SetLineWidth(picture->window, width);
            }
            draw(whole.window, wm_PolyLine, {{2, 2}, {57, 2}});
            // The same way with stops: a point given twice and a step of a single pixel must
            // neither restart the pattern nor move it on.
            draw(pieces.window, wm_PolyLine, {{2, 2}, {9, 2}, {9, 2}, {23, 2}, {24, 2}, {57, 2}});
            EXPECT_EQ(whole.text(), pieces.text()) << "type " << type << " width " << width;
            for (const auto& [from, to] : {std::pair(2, 9), {9, 10}, {10, 24}, {24, 57}}) {
                // The way already covered since x = 2, so that a line of its own takes up the
                // pattern where the last one stopped: the line from 24 starts at 22.
                wm_SetDashStart(lines.window, from - 2);
                drawLine(lines.window, from, 2, to, 2);
            }
            EXPECT_EQ(whole.text(), lines.text()) << "type " << type << " width " << width;
        }
}

// A clipped repaint must draw the same pixels as the whole drawing.
TEST(Shapes, ClipCutsWithoutChangingAPixel) {
    std::mt19937 random(7);
    for (int round = 0; round < 400; ++round) {
        std::vector<Spoint2> points(2 + random() % 6);
        // Three of four rounds stay near the picture, from -20 to 59; the fourth reaches about
        // 15000 to either side, so nearly all of the drawing is cut off.
        const int spread = round % 4 ? 80 : 30000;
        for (Spoint2& p : points)
            p = {int16_t(int(random() % spread) - spread / 2 + 20), int16_t(int(random() % spread) - spread / 2 + 20)};
        const auto drawAll = [&](SmallPicture& picture) {
            // The different divisors mix line types, widths, joins and kinds of drawing without
            // trying all combinations. The result is 0 to 3, which leaves out LINE_NONE.
            wm_SetLineType(picture.window, round % 5 % 4);
            wm_SetLineWidth(picture.window, 1 + round % 7);
            wm_SetLineJoin(picture.window, round % 2);
            draw(picture.window, round % 3 ? wm_PolyLine : round % 2 ? wm_DrawPoly : paint, points);
        };
        SmallPicture whole(40, 40), clipped(40, 40);
        drawAll(whole);

        ClipRegion* region = wm_CreateClipRegion(clipped.window);
        // The first two overlap, and the third goes beyond the picture. As top, left, bottom,
        // right they are the three conditions on x and y below.
        for (const zkrect& r : {zkrect{3, 2, 20, 15}, zkrect{10, 10, 30, 25}, zkrect{35, 0, 99, 99}})
            wm_UnionRectRegion(clipped.window, &r, region);
        wm_SetClipRegion(clipped.window, region);
        wm_DestroyClipRegion(clipped.window, region);  // the window keeps its own
        drawAll(clipped);
        for (int y = 0; y < 40; ++y)
            for (int x = 0; x < 40; ++x) {
                const bool inside =
                    (x >= 2 && x < 15 && y >= 3 && y < 20) || (x >= 10 && x < 25 && y >= 10 && y < 30) || y >= 35;
                // Inside the clip the pixels match the full drawing, so cutting must not change
                // how a line is rounded or where its dashes fall; outside, the paper stays
                // untouched.
                ASSERT_EQ(clipped.buffer.row(y)[x], inside ? whole.buffer.row(y)[x] : white)
                    << "round " << round << " at " << x << ", " << y;
            }
    }
}

TEST(Shapes, LinesFromNumbersBeyondAllRangesKeepTheirWay) {
    // Neither end fits into 16 bits, yet the slope must survive. In the second line NaN breaks the
    // path, so the last point stands alone.
    const Real_point3 diagonal[] = {{-1e6, -1e6, 0}, {1e6, 1e6, 0}},
                      away[] = {{-1e300, 2, 0}, {1e300, 2, 0}, {NAN, NAN, 0}, {0.9, 4.9, 0}};
    SmallPicture picture(5, 5);
    wm_PolyLineRP3(picture.window, diagonal, 2);
    EXPECT_EQ(picture.text(), "\n#....\n.#...\n..#..\n...#.\n....#\n");
    picture.clear();
    wm_PolyLineRP3(picture.window, away, 4);
    // A row takes 6 characters after the first line break, so row 2 starts at 13 and row 4 at 25.
    EXPECT_EQ(picture.text().substr(13, 5), "#####");
    // 0.9 and 4.9 are rounded down to pixel 0, 4.
    EXPECT_EQ(picture.text().substr(25, 5), "#....");
}

TEST(Methods, OwnerMayReplaceASlot) {
    SmallPicture picture(3, 1);
    WindowMethods* methods = wm_Create();
    swr_Methods(picture.window, methods);
    // Replaced after the table went to the window, so the call below must look the slot up when it
    // draws. The generic lambda fits whatever parameters follow the window.
    methods->PaintRect = [](WinRec*, auto...) { return 1; };
    draw(picture.window, wm_PaintRect, 0, 0, 3, 1);
    EXPECT_EQ(picture.text(), "\n...\n");
    // Without a window there is no table to ask, and the call returns 0.
    EXPECT_EQ(wm_PaintRect(nullptr, nullptr), 0);
    // Takes the table from the window before it is destroyed, since the picture lives on until the
    // end of the test.
    swr_Methods(picture.window, nullptr);
    wm_Destroy(methods);
}

}  // namespace
