// Random scenes look the same however they come about: repainted in part or as a whole, in each renderer, and after
// they were copied, saved, resized or moved.
#include <random>

#include "tests/support/scratch_folder.h"
#include "tests/support/test_host.h"

namespace {

// Writes the statements of a scene. The same seed gives the same scene.
class Scene {
public:
    // The methods share this one generator, so what one returns depends on the calls made before
    // it as well as on the seed.
    explicit Scene(unsigned seed) : random_(seed) {}

    std::string figure() { return "f = figure('Units', 'pixels', 'Position', [10 10 240 180], 'Color', 'w');"; }

    // Up to two axes, one of them perhaps in a panel that is too small for it.
    std::string axes() {
        std::string made = "a = axes('Parent', f, 'Position', [0.15 0.15 0.7 0.7], 'XLim', [0 10], 'YLim', [0 10]);";
        // One scene in three gets this second axes. It spans -20 to 130 by -10 to 120 inside a
        // panel of at most 140 by 120 pixels, so the left and bottom are cut off in any case, and
        // in a small panel the other sides too.
        if (below(3) == 0)
            made += "p = uipanel(f, 'Units', 'pixels', 'Position', [" + numbers({0, 0, 60, 40}, {120, 90, 140, 120}) +
                    "], 'BorderType', 'none', 'BackgroundColor', 'w'); a(2) = axes('Parent', p, 'Units', 'pixels', "
                    "'Position', [-20 -10 150 130],"
                    "'XLim', [0 10], 'YLim', [0 10]);";
        // `t` holds the parents for the objects: either the axes themselves, or the same list with
        // its last entry replaced by a transform inside the last axes. With a single axes, `t(1)`
        // and `t(end)` are the same parent.
        made += "t = " + std::string(below(2) ? "a" : "a(1); t(count(a)) = " + transform()) + ";";
        // In this order, because with depth lines lie on faces, and rectangles on patches, whichever came first.
        const int count = 3 + below(5);
        // The kind `4 * i / count` does not decrease: seven objects get the kinds 0, 0, 1, 1, 2,
        // 2, 3, and three objects get 0, 1, 2. Objects are created without a parent and then
        // moved, in turn, to the first and last entry of `t`. `h(end)` is the new object only if
        // the caller has emptied `h` beforehand.
        for (int i = 0; i < count; ++i)
            made += "h(" + std::to_string(i + 1) + ") = " + object(4 * i / count) + "set(h(end), 'Parent', t(" +
                    (i % 2 ? "end" : "1") + "));";
        return made;
    }

    // A plot with automatic limits, perhaps a camera, and labels that the axes or the user has placed
    std::string plot() {
        // The order of the rows matters: the row with labels sets `l`, and the next row changes
        // whatever `l` refers to. If the row with labels is left out, `l` is still the YLabel
        // fetched when the axes were made.
        const std::vector<const char*> looks[] = {
            {"surface([1 2 3; 2 3 40; 1 1 1], 'Parent', t);", "patch([1 2 3], [1 3 1], 'r', 'Parent', t);"},
            {"text(1, 2, 'Word', 'Parent', t);", "text(0.4, 0.6, 'Word', 'Parent', t, 'Units', 'normalized');"},
            {"set(a(end), 'View', [-37.5 30]);", "set(a(end), 'View', [20 60], 'Projection', 'perspective');"},
            {"l = get(a(end), 'XLabel'); set(l, 'String', 'A label');",
             "l = get(a(end), 'Title'); set(l, 'String', 'T^2');"},
            {"drawnow; set(l, 'Position', [2 2]);", "drawnow; set(l, 'Units', 'normalized', 'Position', [0.3 0.4]);",
             "set(l, 'Units', 'pixels');", "set(l, 'Rotation', 30, 'Color', 'r');"},
            {"set(a(end), 'DataAspectRatio', [1 1 1]);", "set(a(end), 'CameraViewAngle', 8);",
             "set(a(end), 'CameraPosition', [10 20 30]);", "drawnow; set(a(end), 'CameraUpVector', [1 1 0]);"},
            {"set(a(end), 'XScale', 'log');", "set(a(end), 'YDir', 'reverse');", "set(a(end), 'XAxisLocation', 'top');",
             "set(a(end), 'XLim', [0 100]);", "set(a(end), 'Units', 'inches');"},
        };
        // The caller must have set `a`, if only to `[]`, because the new axes are appended. The
        // line goes into a transform, a group or the axes themselves, with equal chance. Its last
        // x lies between 3 and 3002, so the automatic limits have to cope with very different
        // ranges.
        std::string made = "a(end + 1) = axes('Parent', f, 'OuterPosition', [" +
                           numbers({0, 0, 0.6, 0.6}, {0.3, 0.3, 1, 1}) + "]); l = get(a(end), 'YLabel'); t = " +
                           (below(3) ? below(2) ? transform() : "qvgroup('Parent', a(end))" : "a(end)") +
                           "; line([1 2 " + std::to_string(3 + below(3000)) + "], [1 9 5], 'Parent', t);";
        // A row is applied half of the time, and then with one of its alternatives.
        for (const auto& some : looks)
            if (below(2)) made += some[size_t(below(some.size()))];
        return made;
    }

    // Expects `f`, `a` and `h` as axes() leaves them. `h(1)` to `h(3)` exist because at least
    // three objects are made. The `drawnow` between hiding and showing makes these two repaints
    // instead of none.
    std::string change() {
        static const char* const changes[] = {
            "set(h(1), 'Visible', 'off')",
            "set(h(2), 'Visible', 'off'); drawnow; set(h(2), 'Visible', 'on')",
            "set(a(end), 'XLim', [1 7])",
            "set(a(1), 'XLim', [4.999 5.001], 'YLim', [4.999 5.001])",
            "set(a(1), 'Children', flipud(get(a(1), 'Children')))",
            "set(a(1), 'Position', [0.2 0.3 0.7 0.9])",
            "set(a(1), 'Position', [-0.2 -0.1 0.7 0.5])",
            "set(f, 'Children', flipud(get(f, 'Children')))",
            "set(findobj(f, 'Type', 'uipanel'), 'Position', [30 20 100 90])",
            "set(findobj(f, 'Type', 'line'), 'LineWidth', 5)",
            "set(findobj(f, 'Type', 'line'), 'Marker', 'pentagram', 'MarkerSize', 15)",
            "delete(h(3))",
        };
        return changes[below(std::size(changes))];
    }

private:
    // Gives 0 to count - 1 and takes one number from the generator; `count` must not be 0.
    int below(size_t count) { return static_cast<int>(random_() % count); }
    // Both ends can be reached, as below(1000) runs from 0 to 999. With 333, number(-2, 12) is -2
    // + 14 * 333 / 999, about 2.667.
    std::string number(double low, double high) { return std::to_string(low + (high - low) * below(1000) / 999); }
    // Pairs the lists by position, so `high` needs at least as many entries as `low`.
    std::string numbers(std::initializer_list<double> low, std::initializer_list<double> high) {
        std::string text;
        for (size_t i = 0; i < low.size(); ++i) text += number(low.begin()[i], high.begin()[i]) + " ";
        return text;
    }
    // The matrices turn, scale, mirror and shear in the plane; the last row is common to them and
    // added below. The first one takes (5, 5) to (0.8 * 5 - 0.6 * 5 + 3, 0.6 * 5 + 0.8 * 5 - 1) =
    // (4, 6).
    std::string transform() {
        static const char* const matrices[] = {"0.8 -0.6 0 3; 0.6 0.8 0 -1; 0 0 1 0",
                                               "1.5 0 0 -2; 0 0.7 0 1; 0 0 0.5 0", "-1 0 0 9; 0 1 0 0; 0 0 1 0",
                                               "1 0.5 0 -2; 0 1 0 0; 0 0 1 0"};
        return "qvtransform('Parent', a(end), 'Matrix', [" + std::string(matrices[below(4)]) + "; 0 0 0 1])";
    }
    // The range goes 2 beyond the limits of 0 to 10 on both sides, so that objects are also
    // clipped by their axes.
    std::string places(int count) {
        std::string text = "[";
        for (int i = 0; i < count; ++i) text += number(-2, 12) + " ";
        return text + "]";
    }
    std::string color() {
        static const char* const colors[] = {"'r'", "'g'", "'b'", "'m'", "'c'", "'y'"};  // others are rounded apart
        return colors[below(std::size(colors))];
    }

    // Kinds 0 to 2 are filled areas and anything else is a line. The x and y lists of one object
    // need the same length, which is why `count` is drawn once and used twice.
    std::string object(int kind) {
        static const char* const markers[] = {"none", "o", "square", "diamond", "^", "pentagram", "hexagram", "x"};
        if (kind == 0) {
            const int count = 3 + below(2);
            return "patch(" + places(count) + ", " + places(count) + ", " + color() + ", 'EdgeColor', 'none');";
        }
        if (kind == 1)
            return "surface([1 4 8], " + places(3) + ", zeros(3), 'EdgeColor', 'none', 'FaceColor', " + color() + ");";
        if (kind == 2)
            return "rectangle('Position', [" + numbers({-2, -2, 1, 1}, {8, 8, 9, 9}) + "], 'Curvature', " +
                   std::to_string(below(2)) + ", 'FaceColor', " + color() + ");";
        const int count = 2 + below(4);
        return "line(" + places(count) + ", " + places(count) + ", 'Color', " + color() + ", 'LineWidth', " +
               std::to_string(1 + below(5)) + ", 'Marker', '" + markers[below(std::size(markers))] +
               "', 'MarkerFaceColor', " + color() + ");";
    }

    // One more or one less draw anywhere changes what follows it, and so the scenes behind the
    // seeds.
    std::mt19937 random_;
};

// Compares by index, so both pictures must have the same size.
int differences(const HostPicture& a, const HostPicture& b) {
    int count = 0;
    for (size_t i = 0; i < a.pixels.size(); ++i) count += a.pixels[i] != b.pixels[i];
    return count;
}

// Pixels inside an area of one colour in `a` that have none of it around them in `b`. The last row or column of an area
// may belong to it in one renderer only.
int strays(const HostPicture& a, const HostPicture& b) {
    // The outermost pixels are skipped so that the 3 by 3 squares stay within the picture. An area
    // shifted by one pixel is not counted, since its colour is still found next to the pixel in
    // `b`. The result depends on the order of the arguments, so callers need both directions.
    int count = 0;
    for (int y = 1; y < a.height - 1; ++y)
        for (int x = 1; x < a.width - 1; ++x) {
            const uint32_t color = a.at(x, y);
            if (color != b.at(x, y) && a.part(x - 1, y - 1, 3, 3).count(color) == 9)
                count += b.part(x - 1, y - 1, 3, 3).count(color) == 0;
        }
    return count;
}

struct RandomScenes : testing::Test {
    // Removes what a test has left under the root, since the host is shared with the tests that
    // follow.
    void TearDown() override { it.run("delete(get(0, 'Children'))"); }
    TestHost& it = host();
};

}  // namespace

TEST_F(RandomScenes, AreRepaintedInPartAsTheyAreAsAWhole) {
    for (const std::string renderer : {"painters", "zbuffer"})
        for (unsigned seed = 1; seed <= 60; ++seed) {
            Scene scene(seed);
            // Without `h = []`, handles of a longer earlier scene would remain, and `h(end)` in
            // the new statements would mean one of those. The final `drawnow` puts the scene on
            // screen first, so that the change has something to repaint in part.
            it.run(scene.figure() + "set(f, 'Renderer', '" + renderer + "'); h = [];" + scene.axes() + "drawnow");
            const std::string change = scene.change();
            it.run(change);
            const HostPicture partly = it.pixels("f");
            // The `drawnow` in the middle is essential: without it, the two colours would cancel
            // out before anything was painted anew.
            it.run("set(f, 'Color', 'y'); drawnow; set(f, 'Color', 'w')");
            EXPECT_EQ(differences(partly, it.pixels("f")), 0) << renderer << ", seed " << seed << ": " << change;
            it.run("delete(f)");
        }
}

TEST_F(RandomScenes, AreKeptByCopiesFilesAndMoves) {
    const ScratchFolder folder;
    // The quotes are part of the text, so it can be put into statements as it is.
    const std::string file = "'" + (folder / "scene.fig") + "'";
    // Each step leaves the figure to be compared in `g` and must give `f` back as it was, because
    // the next step starts from it. The `drawnow` calls make the other size take effect before it
    // is undone.
    const std::string steps[] = {
        "g = copyobj(f, 0);",
        "print(" + file + "); g = openfigure(" + file + ");",
        "set(f, 'Position', [10 10 200 270]); drawnow; set(f, 'Position', [10 10 240 180]); g = f;",
        "h = figure('Position', [10 10 200 270]); set(a, 'Parent', h); drawnow; set(a, 'Parent', f); "
        "delete(h); g = f;",
    };
    for (unsigned seed = 1; seed <= 60; ++seed) {
        Scene scene(seed);
        // `a` is emptied because plot() appends to it and would otherwise keep axes of deleted
        // figures. Every third seed has two plots.
        const std::string made = scene.figure() + "a = [];" + scene.plot() + (seed % 3 ? "" : scene.plot());
        it.run(made);
        const HostPicture before = it.pixels("f");
        for (const std::string& step : steps) {
            it.run(step);
            EXPECT_EQ(differences(it.pixels("g"), before), 0) << "seed " << seed << ": " << made << step;
        }
        // Deleting `f` alone would leave the figures that the first two steps opened.
        it.run("delete(get(0, 'Children'))");
    }
}

TEST_F(RandomScenes, LookAlikeInEachRenderer) {
    for (unsigned seed = 1; seed <= 60; ++seed) {
        Scene scene(seed);
        const std::string made = scene.figure() + "h = [];" + scene.axes();
        it.run(made);
        it.run("set(findobj(f, 'Type', 'axes'), 'XTick', [], 'YTick', []); set(f, 'Renderer', 'painters')");
        // Limits 0.02 wide enlarge the scene 500 times. The first axes are 0.7 * 240 = 168 pixels
        // wide, which makes 8400 pixels per unit, so a corner at x = 12 lies 58800 pixels from the
        // middle.
        if (seed % 3 == 0) it.run("set(a(1), 'XLim', [4.99 5.01], 'YLim', [4.99 5.01])");
        const HostPicture painted = it.pixels("f");
        it.run("set(f, 'Renderer', 'zbuffer')");
        const HostPicture buffered = it.pixels("f");
        EXPECT_LE(strays(painted, buffered), 0) << "seed " << seed << ": " << made;
        EXPECT_LE(strays(buffered, painted), 0) << "seed " << seed << ": " << made;
        it.run("delete(f)");
    }
}

TEST_F(RandomScenes, KeepTheirPixelsWhenALineWithHeightsIsAdded) {
    for (unsigned seed = 1; seed <= 60; ++seed) {
        Scene scene(seed);
        const std::string made = scene.figure() + "set(f, 'Renderer', 'painters'); h = [];" + scene.axes();
        it.run(made);
        const HostPicture flat = it.pixels("f");
        // The heights 0 and 1 bring depth into a flat scene. That must not change the order in
        // which the older objects cover each other.
        it.run("line([4 4.5], [6 7], [0 1], 'Parent', a(1), 'Color', [0 0 0.2])");
        const HostPicture sorted = it.pixels("f");
        int changed = 0;
        // The new line's own pixels are left out: its blue of 0.2 is 51, or 0x33, a colour that
        // the scene's objects do not use.
        for (size_t i = 0; i < flat.pixels.size(); ++i)
            changed += flat.pixels[i] != sorted.pixels[i] && sorted.pixels[i] != 0x000033;
        EXPECT_EQ(changed, 0) << "seed " << seed << ": " << made;
        it.run("delete(f)");
    }
}
