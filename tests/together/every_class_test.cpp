// Every class goes through what other modules do with it: the renderers, containers and transforms, copying, moving,
// saving, printing and capturing. Each object is red, so that a picture shows where it is.
// TEST_FIGURES=native or frames runs this on a virtual display; otherwise there is none.
#include <chrono>

#include "tests/platform/window/virtual_display.h"
#include "tests/support/page_readers.h"

#include <X11/Xutil.h>

namespace {

// Rows of script statements, each of which makes an object h under a parent p, become the
// parameters of three test suites. The fixture opens the figure `one`, runs the row's statements
// and deletes all figures afterwards. The script variables f, p, h, n, `one` and `two` live in the
// shared host and carry the state from step to step, so openFigure has to run before anything that
// reads f or p. Results are judged by printed properties, by the place and amount of red in a
// picture, and by the callback counter n.
const std::string figureKind = std::getenv("TEST_FIGURES") ? std::getenv("TEST_FIGURES") : "";
// Depends on figureKind, so it must stay below it: globals of one file are initialized in order.
// Any value that is not empty starts the display, but just the exact word "frames" turns Java
// frames on.
const auto server = figureKind.empty() ? nullptr : std::make_unique<VirtualDisplay>();

// What has to be there before the object can be seen and used: nothing beyond the library's own
// drawing, any display, or a figure with a Java frame. shows() compares it with figureKind.
enum class Needs { nothing, display, frame };

struct Class {
    // Also the last part of the test's name, so it must be unique in its table and made of
    // letters, digits and underscores.
    const char* name;
    const char* make;      // statements that make h under the parent p
    const char* property;  // one that `make` sets and `reset` takes back
    Needs toShow = Needs::nothing;
    const char* work = nullptr;  // what a user does to h, after which n is one more
    // False for rows whose object puts no red on the screen. For them expectWorking checks the
    // callback alone, if `work` is given.
    bool isRedOnScreen = true;
};

// Coordinates are in the 0 to 10 axes of plotCases, which fill the 288 by 192 figure, so one unit
// is 28.8 by 19.2 pixels. The image's 12 numbers form 2 by 2 by 3 colours: the first four, the red
// plane, are 1 and the rest 0. The qvtransform doubles both coordinates and adds 1 to y, which
// takes its patch from (1,1), (3,1), (2,3) to (2,3), (6,3), (4,7).
const Class inAxes[] = {
    {"line", "h = line([2 6 6], [2 2 7], 'Parent', p, 'Color', 'r', 'LineWidth', 3, 'Marker', 'o');", "Marker"},
    {"series", "h = plot(gca, [2 6], [2 7], 'r', 'LineWidth', 3); set(h, 'Parent', p);", "LineWidth"},
    {"text", "h = text(2, 4, 'HEH', 'Parent', p, 'Color', 'r', 'FontSize', 30, 'FontWeight', 'bold');", "FontSize"},
    {"patch", "h = patch([2 6 4], [2 3 7], 'r', 'Parent', p, 'EdgeColor', 'none');", "EdgeColor"},
    {"surface", "h = surface([2 6], [2 7], zeros(2), 'Parent', p, 'FaceColor', 'r', 'EdgeColor', 'r');", "EdgeColor"},
    {"image",
     "h = image('Parent', p, 'XData', [3 5], 'YData', [3 6], 'CData', reshape(1:12 <= 4, 2, 2, 3) + 0,"
     "'CDataMapping', 'scaled');",
     "CDataMapping"},
    {"rectangle", "h = rectangle('Parent', p, 'Position', [2 2 4 5], 'Curvature', 0.5, 'FaceColor', 'r');",
     "FaceColor"},
    {"qvgroup", "h = qvgroup('Parent', p, 'Tag', 'a'); patch([2 6 4], [2 3 7], 'r', 'Parent', h);", "Tag"},
    {"qvtransform",
     "h = qvtransform('Parent', p, 'Matrix', [2 0 0 0; 0 2 0 1; 0 0 1 0; 0 0 0 1], 'Tag', 'a');"
     "patch([1 3 2], [1 1 3], 'r', 'Parent', h);",
     "Tag"},
};

// Macros rather than constants, because adjacent string literals are joined at compile time. BOX,
// RED and ICON end in a comma and a space, so another argument must follow them; COUNTS does not.
// The box covers 120 * 80 = 9600 pixels, far above the 200 that count as seen.
#define BOX "'Units', 'pixels', 'Position', [60 40 120 80], "
#define RED "'BackgroundColor', [1 0 0], "
#define COUNTS "'n = n + 1;'"
// 16 * 16 * 3 = 768 numbers, of which the first 256, the red plane, are 1.
#define ICON "'CData', reshape(1:768 <= 256, 16, 16, 3) + 0, "
constexpr const char* act = "post(h, 'action')";

// Rows without a `toShow` also run as EveryDrawnClass, through drawnCases. The table's edit enters
// n + 5, so repeated edits enter different numbers: 5 while n is 0, then 6.
const Class inFigures[] = {
    {"axes", "h = axes('Parent', p, " BOX "'Color', 'r', 'XTick', [], 'YTick', []);", "Color"},
    // A light is a child of axes only. The white patch is red only under it.
    {"light",
     "h = uicontainer(p, " BOX "'Tag', 'a'); axes('Parent', h, 'Visible', 'off', 'ZLim', [-1 1]);"
     "light('Color', 'r', 'Position', [0 0 1]); patch([2 4 6], [2 7 3], 'w', 'AmbientStrength', 0, 'DiffuseStrength', "
     "1);",
     "Tag"},
    {"uipanel", "h = uipanel(p, " BOX RED "'BorderType', 'line');", "BorderType"},
    {"uicontainer", "h = uicontainer(p, " BOX RED "'Tag', 'a');", "Tag"},
    {"uiflowcontainer", "h = uiflowcontainer(p, " BOX RED "'Margin', 9); uipanel(h);", "Margin"},
    {"uigridcontainer", "h = uigridcontainer(p, " BOX RED "'Margin', 9, 'GridSize', [1 2]); uipanel(h);", "Margin"},
    {"uijavacontainer", "h = uijavacontainer(p, " BOX "'Tag', 'a');", "Tag", Needs::frame, nullptr, false},
    {"uicontrol", "h = uicontrol(p, " BOX RED "'String', 'Go', 'Callback', " COUNTS ");", "String", Needs::display,
     act},
    {"uitable",
     "h = uitable(p, " BOX RED "'Data', [1 2; 3 4], 'ColumnEditable', true, 'CellEditCallback', " COUNTS ");",
     "CellEditCallback", Needs::frame, "post(h, 'edit', [1 1], sprintf('%d', n + 5))"},
    {"uimenu", "h = uimenu(p, 'Label', 'Go', 'Callback', " COUNTS ");", "Label", Needs::display, act, false},
    {"uicontextmenu", "h = uicontextmenu('Parent', p, 'Tag', 'a'); uimenu(h, 'Label', 'Go');", "Tag", Needs::display,
     nullptr, false},
    {"uitoolbar", "h = uitoolbar(p, 'Tag', 'a'); uipushtool(h, " ICON "'ClickedCallback', " COUNTS ");", "Tag",
     Needs::display, "post(get(h, 'Children'), 'action')"},
};

const Class inToolBars[] = {
    {"uipushtool", "h = uipushtool(p, " ICON "'ClickedCallback', " COUNTS ");", "ClickedCallback", Needs::display, act},
    {"uitoggletool", "h = uitoggletool(p, " ICON "'ClickedCallback', " COUNTS ");", "ClickedCallback", Needs::display,
     act},
    {"uisplittool", "h = uisplittool(p, " ICON "'ClickedCallback', " COUNTS ");", "ClickedCallback", Needs::frame, act},
    {"uitogglesplittool", "h = uitogglesplittool(p, " ICON "'ClickedCallback', " COUNTS ");", "ClickedCallback",
     Needs::frame, act},
};

// Prints the class and the settable properties of h and of all below it, but for those that hold handles.
constexpr const char* describe = R"(
drawnow
for each = transpose(findobj(h))
  for name = transpose(fields(set(each)))
    isHandle = false;
    for other = {'Parent', 'Children', 'UIContextMenu', 'Title', 'XLabel', 'YLabel', 'ZLabel'}
      isHandle = isHandle || same(name, other);
    end
    value = get(each, name{1});
    if !isHandle && count(value) > 0; show({get(each, 'Type'), name{1}}); show(value); end
  end
end
)";

// Where the red pixels of a picture are.
struct RedPart {
    // The first red pixel replaces all four infinities. Without any red the edges stay infinite
    // and the area 0, so test the area before comparing edges.
    double left = INFINITY, top = INFINITY, right = -INFINITY, bottom = -INFINITY, area = 0;

    // `scale` is the size of a picture's pixel in the units wanted. Right and bottom are the far
    // edges of the last red pixel: a single one at x = 10 gives left 10 and right 11 at scale 1.
    explicit RedPart(const HostPicture& picture, double scale = 1) {
        for (int y = 0; y < picture.height; ++y)
            for (int x = 0; x < picture.width; ++x) {
                const uint32_t pixel = picture.at(x, y);
                // Smoothed edges count while they are at least about half red: over white,
                // 0xff8080 is still taken and 0xff8181 is not.
                if (pixel >> 16 < 0xa0 || (pixel >> 8 & 0xff) > 0x80 || (pixel & 0xff) > 0x80) continue;
                left = std::min(left, x * scale), right = std::max(right, (x + 1) * scale);
                top = std::min(top, y * scale), bottom = std::max(bottom, (y + 1) * scale);
                area += scale * scale;
            }
    }
};

// Edges may differ by `pixels`, the area by a quarter of the wanted one, since smoothing changes
// which edge pixels count as red.
void expectAlike(const RedPart& seen, const RedPart& wanted, double pixels) {
    EXPECT_NEAR(seen.left, wanted.left, pixels);
    EXPECT_NEAR(seen.top, wanted.top, pixels);
    EXPECT_NEAR(seen.right, wanted.right, pixels);
    EXPECT_NEAR(seen.bottom, wanted.bottom, pixels);
    EXPECT_NEAR(seen.area, wanted.area, wanted.area * 0.25);
}

struct Case {
    Class of;
    std::string parentIn;  // an expression that makes a parent in the figure `f`
};
// Lets gtest name the class when it prints the parameter of a failed test.
std::ostream& operator<<(std::ostream& out, const Case& c) { return out << c.of.name; }

std::vector<Case> casesOf(std::span<const Class> classes, const char* parentIn) {
    std::vector<Case> cases;
    for (const Class& each : classes) cases.push_back({each, parentIn});
    return cases;
}

// Starts with h under p in the figure `one`, which lies on the left half of the screen.
class EveryClass : public testing::TestWithParam<Case> {
protected:
    void SetUp() override {
        ASSERT_TRUE(!server || server->running()) << "Xvfb is needed for these tests";
        // The switch is set before the figure is opened, and the assertion below makes sure that
        // it took effect. Otherwise a run meant for one kind of figure could test the other
        // unnoticed.
        it.run("n = 0; feature('JavaFrames', " + std::to_string(figureKind == "frames") + ");");
        openFigure("one", 50);
        ASSERT_EQ(it.number("count(get(one, 'JavaFrame'))"), figureKind == "frames");
        // Drops what opening the figure warned of. Warnings from `make` on are kept, and fail the
        // test in TearDown.
        it.takeWarnings();
        it.run(GetParam().of.make);
    }
    // The host outlives the test, so figures left here would be found by the next one. Warnings
    // are taken after the deletion, so those that it causes count too.
    void TearDown() override {
        it.run("delete(get(0, 'Children')); drawnow");
        EXPECT_EQ(it.takeWarnings(), std::vector<HostError>{});
    }

    // Points f and p at the new figure and leaves h alone, so h can then be copied or moved to p.
    // The paper is 3 by 2 and the figure 288 by 192, which is 96 pixels to the unit;
    // IsPrintedAndCaptured relies on this ratio.
    void openFigure(const std::string& name, int left) {
        it.run("f = figure('Position', [" + std::to_string(left) +
               " 300 288 192], 'Color', 'w', 'PaperSize', [3 2],"
               "'PaperPosition', [0 0 3 2], 'InvertHardcopy', 'off'); " +
               name + " = f; p = " + GetParam().parentIn);
    }

    // With native figures a uicontrol shows but a uitable does not; with no display neither does,
    // and expectWorking then returns without checking.
    bool shows() const {
        const Needs needs = GetParam().of.toShow;
        return needs == Needs::nothing || (needs == Needs::display ? !figureKind.empty() : figureKind == "frames");
    }

    // Widgets look different in each toolkit and with the keyboard focus, so only what the library draws is compared.
    void expectSamePicture(const HostPicture& seen, const HostPicture& wanted) const {
        EXPECT_TRUE(GetParam().of.toShow != Needs::nothing || seen.pixels == wanted.pixels);
    }

    // Counts red pixels as the user would see them: on the figure's half of the screen, if there is one.
    double redIn(const std::string& figure) {
        if (!server) return RedPart(it.pixels(figure)).area;
        // Opened at the first use and kept for later tests.
        static Display* const display = XOpenDisplay(nullptr);
        // The halves meet at x = 500: `one` covers 50 to 338 and `two` 550 to 838. XGetImage fails
        // for an area that leaves the screen, so the display must be at least 1000 by 800.
        HostPicture half = {500, 800, {}};
        XImage* image = XGetImage(display, DefaultRootWindow(display), figure == "one" ? 0 : half.width, 0, half.width,
                                  half.height, AllPlanes, ZPixmap);
        // Pixels are appended row by row, the order that HostPicture::at expects. The mask drops
        // bits above the colour, which RedPart would otherwise read as part of the red.
        for (int y = 0; y < half.height; ++y)
            for (int x = 0; x < half.width; ++x) half.pixels.push_back(XGetPixel(image, x, y) & 0xffffff);
        XDestroyImage(image);
        return RedPart(half).area;
    }

    template <class Condition>
    bool waitFor(Condition holds) {
        // Draws once before the first look, so a condition that holds already is still checked
        // against an up-to-date figure. After that it handles events between looks, for at most 20
        // seconds.
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        for (it.run("drawnow"); !holds(); it.run("pause(0.02)"))
            if (std::chrono::steady_clock::now() > end) return false;
        return true;
    }

    void expectWorking(const std::string& figure) {
        const Class& of = GetParam().of;
        if (!shows()) return;
        EXPECT_TRUE(!of.isRedOnScreen || waitFor([&] { return redIn(figure) > 200; })) << "not seen in " << figure;
        if (!of.work) return;
        // Read just before the action, because earlier calls in the same test have already raised
        // n.
        const double before = it.number("n");
        it.run("drawnow;" + std::string(of.work));
        EXPECT_TRUE(waitFor([&] { return it.number("n") == before + 1; })) << "no callback in " << figure;
    }
    void expectGoneFrom(const std::string& figure) {
        EXPECT_TRUE(waitFor([&] { return redIn(figure) == 0; })) << "still seen in " << figure;
    }

    TestHost& it = host();
    ScratchFolder folder;
};

// openFigure changes p but not h, so `first` keeps the source while h becomes the copy that
// `describe` prints. Deleting the source then shows that the copy does not depend on it.
TEST_P(EveryClass, IsCopied) {
    const std::string original = it.printed(describe);
    openFigure("two", 550);
    it.run("first = h; h = copyobj(first, p);");
    EXPECT_EQ(it.printed(describe), original);
    expectSamePicture(it.pixels("two"), it.pixels("one"));
    it.run("delete(first)");
    expectGoneFrom("one");
    expectWorking("two");
}

TEST_P(EveryClass, MovesToAnotherFigure) {
    expectWorking("one");
    // Taken after expectWorking, since the work can change properties, such as the data of a
    // table.
    const std::string before = it.printed(describe);
    const HostPicture picture = it.pixels("one");
    openFigure("two", 550);
    it.run("set(h, 'Parent', p)");
    expectGoneFrom("one");
    // The old figure goes before the comparison, so anything h still needed from it would be
    // missed here.
    it.run("delete(one)");
    EXPECT_EQ(it.printed(describe), before);
    expectSamePicture(it.pixels("two"), picture);
    expectWorking("two");
}

TEST_P(EveryClass, IsHiddenAndReset) {
    const std::string property = GetParam().of.property, value = "get(h, '" + property + "')",
                      factory = it.value("get(0, ['Factory' get(h, 'Type') '" + property + "'])");
    expectWorking("one");
    it.run("set(h, 'Visible', 'off')");
    expectGoneFrom("one");
    it.run("if !same(get(h, 'Type'), 'uicontextmenu'), set(h, 'Visible', 'on'), end");  // it would open, and wait
    expectWorking("one");
    // Makes sure that `make` had changed the property; otherwise the check after the reset would
    // pass even if reset did nothing.
    EXPECT_NE(it.value(value), factory);
    it.run("reset(h); drawnow");
    EXPECT_EQ(it.value(value), factory);
}

TEST_P(EveryClass, IsOpenedByAnotherProcess) {
    // The UserData is saved with h and is how both readers of the file find it again, as handles
    // differ between processes.
    it.run("set(h, 'UserData', 'wanted'); print '" + folder / "saved.fig" + "'");
    folder.write("open.q",
                 "feature('JavaFrames', 0); f = openfigure('saved.fig'); h = findobj(f, 'UserData', 'wanted');" +
                     std::string(describe) + "savepng(f, 'opened.png')");
    // The other process runs without a display, so it has to print the same properties and draw
    // the same picture from the file alone.
    EXPECT_EQ(folder.run("env -u DISPLAY " ZEVRA_PROGRAM " open.q"), it.printed(describe));
    expectSamePicture(pictureOfFile(folder, "opened.png"), it.pixels("one"));

    // The original is closed first, so the red and the callback can come just from the reopened
    // figure. It must return to its old position, because redIn looks for `one` on the left half.
    it.run("delete(one); one = openfigure('" + folder / "saved.fig" + "'); h = findobj(one, 'UserData', 'wanted');");
    expectWorking("one");
}

// What draws itself into the figure's picture
struct EveryDrawnClass : EveryClass {
    RedPart red() { return RedPart(it.pixels("one")); }
    template <class Check>
    void withEachRenderer(Check check) {
        // Leaves out OpenGL without a display, and painters when there is a light, which it does
        // not draw. The check must leave the figure as it found it, because the next renderer
        // starts from there.
        for (const std::string renderer : {"painters", "zbuffer", "OpenGL"}) {
            if ((renderer == "OpenGL" && !server) ||
                (renderer == "painters" && it.number("count(findobj('Type', 'light'))")))
                continue;
            SCOPED_TRACE(renderer);
            it.run("set(one, 'Renderer', '" + renderer + "')");
            // A failure here leaves the function, so the check never compares pictures without
            // red.
            ASSERT_GT(red().area, 200);
            check();
            EXPECT_EQ(it.value("get(one, 'Renderer')"), "'" + renderer + "'");
        }
    }
};

// The reference is drawn before any renderer is set, so all of them are compared with the same
// picture.
TEST_P(EveryDrawnClass, LooksAlikeInEachRenderer) {
    const RedPart first = red();
    withEachRenderer([&] { expectAlike(red(), first, 2); });
}

TEST_P(EveryDrawnClass, LooksTheSameInsideAPanel) {
    // `top` is taken before the panel exists and so does not contain it. Positions count from 1,
    // so [21 11] moves the contents 20 pixels right and 10 up, which lowers `top` by 10 in a
    // picture whose rows run downwards.
    it.run(
        "top = get(one, 'Children'); panel = uipanel(one, 'BorderType', 'none', 'BackgroundColor', 'w',"
        "'Units', 'pixels', 'Position', [21 11 288 192], 'Visible', 'off');");
    withEachRenderer([&] {
        const RedPart outside = red();
        it.run("set(top, 'Parent', panel); set(panel, 'Visible', 'on')");
        EXPECT_NEAR(red().area, outside.area, outside.area * 0.05);
        EXPECT_NEAR(red().left, outside.left + 20, 1);
        EXPECT_NEAR(red().top, outside.top - 10, 1);
        // Hiding the panel has to hide what it contains. The contents then go back to the figure,
        // so that the next renderer finds them outside again.
        it.run("set(panel, 'Visible', 'off')");
        EXPECT_EQ(red().area, 0);
        it.run("set(top, 'Parent', one)");
    });
}

TEST_P(EveryDrawnClass, ShowsThatItIsSelected) {
    withEachRenderer([&] {
        const HostPicture plain = it.pixels("one");
        it.run("set(h, 'Selected', 'on')");
        // A rectangle is expected to look the same when selected; the other types must change.
        const bool hasHandles = it.value("get(h, 'Type')") != "'rectangle'";
        EXPECT_EQ(it.pixels("one").pixels != plain.pixels, hasHandles);
        it.run("set(h, 'Selected', 'off')");
        EXPECT_TRUE(it.pixels("one").pixels == plain.pixels);
    });
}

TEST_P(EveryDrawnClass, IsPrintedAndCaptured) {
    withEachRenderer([&] {
        const RedPart onScreen = red();
        for (const char* name : {"page.png", "page.pdf", "page.ps", "page.svg"}) {
            SCOPED_TRACE(name);
            it.run("print '" + folder / name + "'");
            // Pages are read at 150 pixels to the inch and the screen has 96, so a page pixel
            // counts as 0.64: a page 450 wide becomes 288, the width of the figure.
            expectAlike(RedPart(pictureOfFile(folder, name), 96.0 / 150), onScreen, 3);
        }
        // Repeated until both agree, so a capture taken before the figure has settled does not
        // fail the test.
        EXPECT_TRUE(waitFor([&] { return it.number("same(getframe(one).cdata, pixels(one))") == 1; }));
    });
}

// A suite of its own, because h needs axes as its parent here. gtest does not run the tests of a
// base fixture again for a derived one.
struct EveryPlotClass : EveryDrawnClass {};

TEST_P(EveryPlotClass, FollowsATransform) {
    it.run("outer = qvtransform('Parent', p); inner = qvtransform('Parent', outer);");
    withEachRenderer([&] {
        // Shifted limits give the wanted picture without a transform. The point (2,2) lies 0.4
        // across and 0.1 up in these limits; moved by 2 and -1 to (4,1), it lies at the same place
        // in limits of 0 to 10.
        it.run("set(h, 'Parent', p); set(p, 'XLim', [-2 8], 'YLim', [1 11])");
        const RedPart moved = red();
        it.run(
            "set(p, 'XLim', [0 10], 'YLim', [0 10]); set(h, 'Parent', inner); drawnow;"
            "set(outer, 'Matrix', [1 0 0 2; 0 1 0 0; 0 0 1 0; 0 0 0 1]);"
            "set(inner, 'Matrix', [1 0 0 0; 0 1 0 -1; 0 0 1 0; 0 0 0 1])");
        expectAlike(red(), moved, 1);
    });
}

// Each text follows "p = " in openFigure and can use f, which is set by then.
const auto plotCases = casesOf(inAxes,
                               "axes('Position', [0 0 1 1], 'Visible', 'off', 'NextPlot', 'add',"
                               "'XLim', [0 10], 'YLim', [0 10], 'ZLim', [-1 1]);"),
           figureCases = casesOf(inFigures, "f;"), toolCases = casesOf(inToolBars, "uitoolbar(f);");
// Filters figureCases, so it must be defined after it. Widgets, menus and tools are left out
// because they are not part of the picture that the library draws.
const auto drawnCases = [] {
    std::vector<Case> drawn;
    std::ranges::copy_if(figureCases, back_inserter(drawn),
                         [](const Case& c) { return c.of.toShow == Needs::nothing; });
    return drawn;
}();
const auto className = [](const testing::TestParamInfo<Case>& info) { return info.param.of.name; };

// The same prefix can serve several suites, since the full test name also holds the fixture. A row
// of inAxes therefore runs in all three.
INSTANTIATE_TEST_SUITE_P(InAxes, EveryClass, testing::ValuesIn(plotCases), className);
INSTANTIATE_TEST_SUITE_P(InFigures, EveryClass, testing::ValuesIn(figureCases), className);
INSTANTIATE_TEST_SUITE_P(InToolBars, EveryClass, testing::ValuesIn(toolCases), className);
INSTANTIATE_TEST_SUITE_P(InAxes, EveryDrawnClass, testing::ValuesIn(plotCases), className);
INSTANTIATE_TEST_SUITE_P(InFigures, EveryDrawnClass, testing::ValuesIn(drawnCases), className);
INSTANTIATE_TEST_SUITE_P(InAxes, EveryPlotClass, testing::ValuesIn(plotCases), className);

}  // namespace
