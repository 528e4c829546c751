// Solids, floors, lines, markers and labels of which none crosses another, or only by a hair: the painters, who sort
// them, show what the depth buffer shows.
#include <algorithm>
#include <cmath>
#include <random>

#include "tests/support/test_host.h"

namespace {

// The same colours as in mark(). Components are 0 or 255, while those of the colormap stay between
// 0.2 and 0.8, so a face cannot be taken for a mark.
constexpr uint32_t markColors[] = {0xff0000, 0xff00ff, 0x00ff00, 0x00ffff};  // of markers and labels only

// Writes the statements of a scene. The same seed gives the same scene.
class Scene {
public:
    explicit Scene(unsigned seed) : random_(seed) {}

    // Far enough apart to be told from each other and from markers and labels
    static std::string colormap() {
        // Row i + 1 holds colorOf(i), which placed() relies on when it colours faces by index.
        std::string rows;
        for (int i = 0; i < colorCount; ++i) rows += colorOf(i) + "; ";
        return "[" + rows + "]";
    }

    // The x limit of 9.25 leaves room for a wall behind the last column of cells, which ends at 9.
    // Solids may reach a height of 2 + 4 = 6 and so pass the lower of the two z limits.
    std::string axes() {
        const bool hasProportions = below(2);
        std::string made =
            "a = axes('Parent', f, 'Position', [0.05 0.05 0.9 0.9], 'Visible', 'off', 'XLim', [0 9.25],"
            "'YLim', [0 9], 'ZLim', [0 " +
            std::string(below(2) ? "9" : "5") + "]";
        if (below(3) == 0) made += ", 'Projection', 'perspective'";
        if (hasProportions) made += ", 'DataAspectRatio', [1 1 " + std::string(below(2) ? "1" : "0.5") + "]";
        return made + ");";
    }

    // Every solid has a cell of its own, so that there always is an order in which they can be drawn.
    std::string objects() {
        // The floor and walls keep clear of the solids. An upright solid in the first column ends
        // at x = 2.5 or before, a turned one at about 2.67, and the second column starts at 3,
        // which leaves 2.75 free for a wall.
        std::string made;
        if (below(4)) made += plane(2, 0);
        if (below(3) == 0) made += plane(0, 9.25);
        if (below(4) == 0) made += plane(0, 2.75);
        // Cell 5, for instance, has its corner at x = 5 % 3 * 3 = 6 and y = 5 / 3 * 3 = 3.
        for (int cell = 0; cell < 9; ++cell)
            if (below(2)) made += solid(cell % 3 * 3, cell / 3 * 3);
        for (int i = below(3); i > 0; --i) made += line();
        // `i` runs from at most 3 down to 1, so the marks of one scene differ in colour and the
        // index stays within the colours of mark().
        for (int i = below(4); i > 0; --i) made += mark(i);
        return made;
    }

    // Solids side by side and on top of each other, which reach into their neighbours.
    std::string block(double overlap) {
        // Grows a shape by half the overlap on every side. The boxes are 2 wide and 2 apart, so
        // they just touch with an overlap of 0, while 0.04 moves each side out by 0.02 and
        // neighbours share a slice of 0.04.
        const auto grown = [&](const Shape& shape, const Point& at, const Point& size) {
            return placed(shape, {size.x + overlap, size.y + overlap, size.z + overlap},
                          {at.x - overlap / 2, at.y - overlap / 2, at.z - overlap / 2}, false);
        };
        std::string made;
        for (int cell = 0; cell < 16; ++cell) {
            const Point at = {0.1 + 2 * (cell % 4), 0.1 + 2 * (cell / 4), 0.1};
            const double height = number(0.5, 3);
            made += grown(shapes()[0], at, {2, 2, height});
            // The upper solid starts where the box below it ends, before both are grown. Its shape
            // is one of the first four, which leaves out the flat wall.
            if (below(2)) made += grown(shapes()[below(4)], {at.x, at.y, at.z + height}, {2, 2, number(0.5, 1.5)});
        }
        return made;
    }

    // Two views in three use a multiple of 7.5 degrees, from -180 to 172.5. The others lie up to
    // 0.99 degrees beyond a multiple of 15, such as 45.01, where sides that were seen exactly
    // edge-on begin to show. At an elevation of 35.264 the three directions of a cube can appear
    // equally shortened, and at 0 the floor is seen edge-on.
    std::string view() {
        static const char* const elevations[] = {"30", "30", "20", "35.264", "45", "10", "60", "0"};
        const double azimuth = below(3) ? -180 + 7.5 * below(48) : 15 * below(24) + 0.01 * below(100);
        return "[" + std::to_string(azimuth) + " " + elevations[below(std::size(elevations))] + "]";
    }

private:
    // Also used for other triples, such as colours and parts of matrix rows.
    struct Point {
        double x, y, z;
    };

    int below(size_t count) { return static_cast<int>(random_() % count); }
    double number(double low, double high) { return low + (high - low) * below(1000) / 999; }
    static std::string text(const Point& p) {
        return std::to_string(p.x) + " " + std::to_string(p.y) + " " + std::to_string(p.z);
    }
    static constexpr int colorCount = 64;
    // The digits of `i` in base 4 choose the components, so `i` must be below 64. For 27 they are
    // 3, 2 and 1, which gives 0.8, 0.6 and 0.4. Neighbouring steps are 51 of 255 apart, far more
    // than isAlike() tolerates.
    static std::string colorOf(int i) {
        return text({0.2 + 0.2 * (i % 4), 0.2 + 0.2 * (i / 4 % 4), 0.2 + 0.2 * (i / 16)});
    }
    std::string color() { return "[" + colorOf(below(colorCount)) + "]"; }
    std::string edges() { return below(2) ? "'none'" : "[0 0 0]"; }

    // A floor or a wall, in one piece or in a grid
    std::string plane(int axis, double at) {
        // A step of 9 gives the four corners of one piece, and a step of 3 gives a grid of 4 by 4
        // points. The loop header ends the matrix rows with semicolons.
        const int step = below(2) ? 9 : 3;
        std::string across, down, level;
        for (int row = 0; row <= 9; row += step, across += ";", down += ";", level += ";")
            for (int column = 0; column <= 9; column += step) {
                across += " " + std::to_string(column);
                down += " " + std::to_string(row);
                level += " " + std::to_string(at);
            }
        // The coordinate along `axis` is constant, and the other two span the plane. For axis 0, y
        // runs across and z runs down the rows; for axis 2, these are x and y.
        std::string places[] = {across, axis == 0 ? across : down, down};
        places[axis] = level;
        return "surface([" + places[0] + "], [" + places[1] + "], [" + places[2] + "], 'FaceColor', " + color() +
               ", 'EdgeColor', " + edges() + ");";
    }

    // Corners lie in the unit cube and are scaled by placed(). Sides count corners from 1, as
    // 'Faces' does, and have three or four of them.
    struct Shape {
        std::vector<Point> corners;
        std::vector<std::vector<int>> sides;
    };
    // The third shape is a double pyramid: four corners at half height, with one point below and
    // one above them. The flat wall stands on the diagonal of its cell.
    static const std::vector<Shape>& shapes() {
        static const std::vector<Shape> shapes = {
            {{{0, 0, 0}, {1, 0, 0}, {1, 1, 0}, {0, 1, 0}, {0, 0, 1}, {1, 0, 1}, {1, 1, 1}, {0, 1, 1}},
             {{1, 2, 3, 4}, {5, 6, 7, 8}, {1, 2, 6, 5}, {2, 3, 7, 6}, {3, 4, 8, 7}, {4, 1, 5, 8}}},  // a box
            {{{0, 0, 0}, {1, 0, 0}, {1, 1, 0}, {0, 1, 0}, {0.5, 0.5, 1}},
             {{1, 2, 3, 4}, {1, 2, 5}, {2, 3, 5}, {3, 4, 5}, {4, 1, 5}}},  // a pyramid
            {{{0.5, 0.5, 0}, {0, 0.5, 0.5}, {0.5, 0, 0.5}, {1, 0.5, 0.5}, {0.5, 1, 0.5}, {0.5, 0.5, 1}},
             {{1, 2, 3}, {1, 3, 4}, {1, 4, 5}, {1, 5, 2}, {6, 2, 3}, {6, 3, 4}, {6, 4, 5}, {6, 5, 2}}},
            {{{0, 0, 0}, {1, 0, 0}, {1, 1, 0}, {0, 1, 0}, {0, 0.5, 1}, {1, 0.5, 1}},
             {{1, 2, 3, 4}, {1, 2, 6, 5}, {3, 4, 5, 6}, {2, 3, 6}, {4, 1, 5}}},  // a roof
            {{{0, 0, 0}, {1, 1, 0}, {1, 1, 1}, {0, 0, 1}}, {{1, 2, 3, 4}}},      // a wall
        };
        return shapes;
    }

    std::string solid(double x, double y) {
        // Numbers 0 and 5 both give the box, which is thus twice as frequent as any other shape.
        const Shape& shape = shapes()[below(6) % 5];
        // The width stays at 2.5 or less, but the depth is the full 3 of a cell in one case of
        // three.
        const Point size = {number(1, 2.5), below(3) ? number(1, 3) : 3, number(0.5, 4)};  // neighbours may touch
        const Point at = {x, y, below(4) ? 0 : number(0, 2)};
        return placed(shape, size, at, below(3) == 0);
    }

    // Returns the statements for one solid of the given size with its lowest corner at `at`. They
    // leave its parent in `t`, and `a` must exist already.
    std::string placed(const Shape& shape, Point size, Point at, bool isTurned) {
        std::string made = "t = a;";
        if (isTurned) {  // about the middle of the cell, within which it stays
            // The factor 0.55 keeps a turned solid in its cell. A corner is at most 1.5 from the
            // middle in x and in y, hence 2.12 along the diagonal, and 2.12 * 0.55 is 1.17, less
            // than half a cell. The shifts `x` and `y` are chosen so that the point (1.5, 1.5)
            // lands on the middle of the cell.
            const double angle = number(0, 6.28), c = std::cos(angle) * 0.55, s = std::sin(angle) * 0.55;
            const double x = at.x + 1.5 - 1.5 * (c - s), y = at.y + 1.5 - 1.5 * (s + c);
            made = "t = qvtransform('Parent', a, 'Matrix', [" + text({c, -s, 0}) + " " + std::to_string(x) + "; " +
                   text({s, c, 0}) + " " + std::to_string(y) + "; 0 0 1 " + std::to_string(at.z) + "; 0 0 0 1]);";
            // The matrix already holds the position, so adding it to the corners as well would
            // move the solid twice.
            at = {};
        }
        if (below(4) == 0) made += "t = qvgroup('Parent', t);";
        std::string places, faces, colors;
        for (const Point& p : shape.corners)
            places += text({at.x + p.x * size.x, at.y + p.y * size.y, at.z + p.z * size.z}) + "; ";
        // Either each side becomes a patch of its own, or all sides share one patch. The colours
        // agree, because index shade + 1 refers to the colormap row made from colorOf(shade).
        const bool areObjects = below(4) == 0;
        const std::string look = ", 'EdgeColor', " + edges() + ", 'FaceColor', ";
        for (const auto& side : shape.sides) {
            std::string face;
            for (int corner : side) face += std::to_string(corner) + " ";
            // Triangles are padded with NaN, since the rows of the 'Faces' matrix must have equal
            // length.
            for (size_t k = side.size(); k < 4; ++k) face += "NaN ";
            faces += face + "; ";
            const int shade = below(colorCount);
            colors += std::to_string(shade + 1) + "; ";
            if (areObjects)
                made += "patch('Parent', t, 'Vertices', [" + places + "], 'Faces', [" + face + "]" + look + "[" +
                        colorOf(shade) + "]);";
        }
        if (areObjects) return made;
        return made + "patch('Parent', t, 'Vertices', [" + places + "], 'Faces', [" + faces +
               "], 'FaceVertexCData', [" + colors + "], 'CDataMapping', 'direct'" + look + "'flat');";
    }

    // Along the floor, between the cells or up the border of one
    std::string line() {
        // These are borders of cells, so a vertical line stands beside the solids and not in them.
        const double x = 6 * below(2), y = 3 * below(4);
        std::string places;
        switch (below(3)) {
            case 0:
                places = "[1 1 1 1] * " + std::to_string(x) + ", [0 3 6 9], [0 0 0 0]";
                break;
            case 1:
                // Starting at x = 4 and ending at 9 keeps this line between the walls at 2.75 and
                // 9.25.
                places = "[4 6 9], [" + text({number(0, 9), number(0, 9), number(0, 9)}) + "], [0 0 0]";
                break;
            default:
                places = "[1 1] * " + std::to_string(x) + ", [1 1] * " + std::to_string(y) + ", [0 5]";
        }
        return "line(" + places + ", 'Parent', a, 'Color', 'b', 'LineWidth', " + std::to_string(1 + 2 * below(2)) +
               ");";
    }

    // Marks sit on corners of cells, with the same colour for the inside and the outline. The
    // parameter hides the method of the same name, hence `this->number`.
    std::string mark(int number) {
        const Point at = {3.0 * below(4), 3.0 * below(4), below(2) ? 0 : this->number(0, 5)};
        const std::string rgb[] = {"'r'", "'m'", "'g'", "'c'"};
        if (below(2)) return "text(" + commas(at) + ", 'Label', 'Parent', a, 'Color', " + rgb[number] + ");";
        return "line(" + commas(at) + ", 'Parent', a, 'LineStyle', 'none', 'Marker', 'square', 'MarkerFaceColor', " +
               rgb[number] + ", 'Color', " + rgb[number] + ");";
    }
    static std::string commas(const Point& p) {
        return std::to_string(p.x) + ", " + std::to_string(p.y) + ", " + std::to_string(p.z);
    }

    std::mt19937 random_;
};

// Compares the components one by one: 0x336699 and 0x35649b are alike, as they differ by 2 in
// each, but 0x366699 is too far from the first.
bool isAlike(uint32_t a, uint32_t b) {  // the renderers round colours differently
    for (int shift : {0, 8, 16})
        if (std::abs(int(a >> shift & 255) - int(b >> shift & 255)) > 2) return false;
    return true;
}
bool isMark(uint32_t color) { return std::ranges::find(markColors, color) != std::end(markColors); }

// Pixels inside an area of one colour in `a` that have none of it around them in `b`. Markers and labels are cut by
// what they stand on in one renderer only.
int strays(const HostPicture& a, const HostPicture& b) {
    // Also the width of the border left out below, so that the squares of 5 by 5 pixels stay
    // within the picture. Whatever is too narrow to fill such a square, like a thin edge, is not
    // counted.
    constexpr int reach = 2;  // to this distance from an edge, the renderers may differ
    int count = 0;
    for (int y = reach; y < a.height - reach; ++y)
        for (int x = reach; x < a.width - reach; ++x) {
            const uint32_t color = a.at(x, y);
            if (isMark(color) || isAlike(color, b.at(x, y))) continue;
            bool isInside = true, isAround = false;
            for (int dy = -reach; dy <= reach; ++dy)
                for (int dx = -reach; dx <= reach; ++dx) {
                    const uint32_t other = b.at(x + dx, y + dy);
                    isInside &= isAlike(a.at(x + dx, y + dy), color);
                    // A mark nearby in `b` may be covering the area that is looked for, so it
                    // counts as found.
                    isAround |= isAlike(other, color) || isMark(other);
                }
            count += isInside && !isAround;
        }
    return count;
}

// Takes the name of the variable that holds the figure, and leaves that figure with the zbuffer
// renderer. Both directions are added up because strays() finds only areas of its first picture
// that the second lacks.
int straysBetweenRenderers(const std::string& figure) {
    const auto drawnBy = [&](const std::string& renderer) {
        host().run("set(" + figure + ", 'Renderer', '" + renderer + "')");
        return host().pixels(figure);
    };
    const HostPicture painted = drawnBy("painters"), buffered = drawnBy("zbuffer");
    return strays(painted, buffered) + strays(buffered, painted);
}

}  // namespace

TEST(SolidScenes, LookAlikeInEachRenderer) {
    TestHost& it = host();
    for (unsigned seed = 1; seed <= 150; ++seed) {
        Scene scene(seed);
        it.run("f = figure('Units', 'pixels', 'Position', [10 10 240 180], 'Color', 'w', 'Colormap', " +
               Scene::colormap() + ");");
        std::string made = scene.axes();
        // A statement of its own, so that axes() draws from the generator before objects(). As
        // operands of one `+`, they could be evaluated in either order.
        made += scene.objects();
        it.run(made);
        // The objects stay and only the view changes, so the painters must find a new order for
        // the same scene.
        for (int turn = 0; turn < 4; ++turn) {
            const std::string view = scene.view();
            it.run("set(a, 'View', " + view + ")");
            EXPECT_EQ(straysBetweenRenderers("f"), 0) << "seed " << seed << ", view " << view << ": " << made;
        }
        it.run("delete(f)");
    }
}

// Rounded data make solids that stand in each other a little. Hidden sides then must not show.
TEST(SolidScenes, LookSolidWhereTheyOverlap) {
    TestHost& it = host();
    // The overlap takes nothing from the generator, so a seed gives the same solids and views for
    // all five values and failures can be compared.
    for (double overlap : {0.0, 0.0001, 0.001, 0.01, 0.04})
        for (unsigned seed = 1; seed <= 15; ++seed) {
            Scene scene(seed);
            it.run("f = figure('Units', 'pixels', 'Position', [10 10 240 180], 'Color', 'w', 'Colormap', " +
                   Scene::colormap() + "); a = axes('Parent', f, 'Position', [0.05 0.05 0.9 0.9], 'Visible', 'off');");
            const std::string made = scene.block(overlap);
            it.run(made);
            for (int turn = 0; turn < 4; ++turn) {
                const std::string view = scene.view();
                it.run("set(a, 'View', " + view + ")");
                EXPECT_EQ(straysBetweenRenderers("f"), 0)
                    << "overlap " << overlap << ", seed " << seed << ", view " << view << ": " << made;
            }
            it.run("delete(f)");
        }
}

// Three bars, each in front of the next: only two red ones may cross in the wrong order.
TEST(SolidScenes, ShowWhichOfTwoThickLinesIsNearer) {
    TestHost& it = host();
    // NaN splits the red line into two bars. Where they cross, the first is at a height of about
    // 7.6 and the second at 2.1. Blue passes over the first red bar, at 7.9 against 1.8, but under
    // the second, at 1.6 against 8.4. Neither line as a whole is therefore on top of the other.
    const std::string red = "line([0 30 NaN 26 18], [0 0 NaN -5 30], [1 9 NaN 1 9], 'Color', 'r', 'LineWidth', 9);",
                      blue = "line([0 20], [-5 30], [9 1], 'Color', 'b', 'LineWidth', 9);";
    for (const std::string& lines : {red + blue, blue + red}) {
        it.run(
            "f = figure('Units', 'pixels', 'Position', [10 10 400 400], 'Color', 'w');"
            "axes('Parent', f, 'Visible', 'off', 'View', [0 85]);" +
            lines);
        EXPECT_EQ(straysBetweenRenderers("f"), 0) << lines;
        it.run("delete(f)");
    }
}

TEST(SolidScenes, ShowTheNearSideOfALineThatWindsAroundAWall) {
    TestHost& it = host();
    // The line makes about three turns of radius 1 around the z axis, and the wall at y = 0 cuts
    // through them. Parts of this one line are thus in front of the wall and parts behind it, and
    // no single place in the drawing order suits all of it.
    it.run(
        "f = figure('Units', 'pixels', 'Position', [10 10 300 220], 'Color', 'w'); t = 0:0.4:19;"
        "a = axes('Parent', f, 'Visible', 'off', 'XLim', [-1.5 1.5], 'YLim', [-1.5 1.5], 'View', [-37 30]);"
        "line(cos(t), sin(t), t / 19, 'Color', 'b', 'Marker', 'o', 'MarkerFaceColor', 'r');"
        "patch([-1.5 1.5 1.5 -1.5], [0 0 0 0], [0 0 1 1], 'c')");
    // Red occurs only as the filling of the markers, so the count tells how much of them is
    // visible.
    const auto redPixels = [&](const std::string& renderer) {
        it.run("set(f, 'Renderer', '" + renderer + "')");
        const HostPicture picture = it.pixels("f");
        int count = 0;
        for (int y = 0; y < picture.height; ++y)
            for (int x = 0; x < picture.width; ++x) count += picture.at(x, y) == 0xff0000;
        return count;
    };
    const int expected = redPixels("zbuffer");
    // The depth buffer sets the measure, and the painters may miss it by a fifth: if it shows 500
    // red pixels, 400 to 600 will pass.
    EXPECT_NEAR(redPixels("painters"), expected, 0.2 * expected);
    it.run("delete(f)");
}
