// Printed pages, as other programs read them.
#include "platform/printing/print.h"

#include <regex>
#include <set>

#include "figure/print/print_proxy.h"
#include "tests/host/every_class.h"
#include "tests/support/page_readers.h"

namespace {

constexpr uint32_t black = 0x000000, white = 0xffffff, red = 0xff0000;

int occurrences(const std::string& text, const std::string& word) {
    int count = 0;
    for (size_t at = text.find(word); at != std::string::npos; at = text.find(word, at + 1)) ++count;
    return count;
}

// The renderers do not all round a colour in the same way.
bool isNearly(uint32_t a, uint32_t b) {
    // Compares blue, green and red by themselves, as one step in red is 0x10000 in the whole
    // number. 0x8e8e00 and 0x8f8d00 are nearly equal.
    const auto agree = [&](int shift) { return std::abs(int(a >> shift & 0xff) - int(b >> shift & 0xff)) <= 1; };
    return agree(0) && agree(8) && agree(16);
}

// The share of blocks whose mean colours differ clearly. Blocks, because programs differ in how they smooth edges.
double disagreement(const HostPicture& a, const HostPicture& b) {
    // A block has 144 pixels, so a channel differs clearly when its differences add up to more
    // than 40 * 144 = 5760. They are added with their signs, so a pixel that is too light makes up
    // for one that is too dark. Two pictures of 1200 by 900 have 7500 blocks, and a limit of 0.01
    // allows fewer than 75 of them to differ.
    constexpr int side = 12, clearly = 40;
    int blocks = 0, different = 0;
    // Only whole blocks that fit into both pictures count. Strips at the right and bottom and what
    // one picture has beyond the other are left out, so sizes have to be compared elsewhere.
    for (int top = 0; top + side <= std::min(a.height, b.height); top += side)
        for (int left = 0; left + side <= std::min(a.width, b.width); left += side, ++blocks) {
            int sums[3] = {};
            // One counter for channel, column and row: i = 40 is channel 1, green, of pixel 13,
            // which is column 1 of row 1.
            for (int i = 0; i < side * side * 3; ++i) {
                const int x = left + i / 3 % side, y = top + i / 3 / side, shift = 8 * (i % 3);
                sums[i % 3] += int(a.at(x, y) >> shift & 0xff) - int(b.at(x, y) >> shift & 0xff);
            }
            different += std::ranges::any_of(sums, [](int sum) { return std::abs(sum) > clearly * side * side; });
        }
    // Without a single block this is 0.0 / 0, not a number, and then both EXPECT_LT and EXPECT_GT
    // fail.
    return double(different) / blocks;
}

struct Print : testing::Test {
    // Runs before the folder is removed. The host is held by reference, so the figures live
    // outside this object and do not go away with it.
    ~Print() override { it.run("delete(get(0, 'Children'))"); }
    void print(const std::string& name) { it.run("print '" + folder / name + "'"); }
    HostPicture picture(const std::string& name) { return pictureOfFile(folder, name); }
    HostPicture printedPng() { return print("a.png"), picture("a.png"); }
    TestHost& it = host();
    ScratchFolder folder;
};

}  // namespace

TEST_F(Print, AllFormatsShowTheSamePicture) {
    it.run(figureOfEveryClass + std::string("set(f, 'PaperPosition', [0.2 3 8 6]);"));
    for (const std::string renderer : {"painters", "zbuffer"}) {
        it.run("set(f, 'Renderer', '" + renderer + "');");
        for (const char* name : {"a.pdf", "a.ps", "a.svg"}) print(name);
        const HostPicture png = printedPng();
        ASSERT_EQ(std::pair(png.width, png.height), std::pair(1200, 900));
        // A white page to compare the png with: were nothing drawn at all, the formats would agree
        // too.
        HostPicture blank = png;
        std::ranges::fill(blank.pixels, white);
        EXPECT_GT(disagreement(png, blank), 0.05);

        // At 150 pixels per inch, 0.2 inches from the left are 30 pixels. The paper is 11 inches
        // high, so 11 - 3 - 6 = 2 inches or 300 pixels lie above the figure. The SVG holds the
        // figure without the paper around it and needs no cut.
        EXPECT_LT(disagreement(png, picture("a.pdf").part(30, 300, 1200, 900)), 0.01) << renderer;
        EXPECT_LT(disagreement(png, picture("a.ps").part(30, 300, 1200, 900)), 0.01) << renderer;
        EXPECT_LT(disagreement(png, picture("a.svg")), 0.01) << renderer;
    }
}

TEST_F(Print, PagesHaveThePapersSizeAndOrientation) {
    it.run("f = figure; axes;");
    // The sizes are in points, 72 to the inch: 5 by 3 inches are 360 by 216, and a tabloid sheet
    // on its side is 17 * 72 = 1224 wide.
    for (const auto& [settings, size] : {std::pair("'PaperType', 'usletter'", "612 x 792"),
                                         {"'PaperType', 'tabloid', 'PaperOrientation', 'landscape'", "1224 x 792"},
                                         {"'PaperSize', [5 3]", "360 x 216"}}) {
        it.run("set(f, " + std::string(settings) + ")");
        print("a.pdf");
        print("a.ps");
        // pdfinfo reads no PostScript, so the page becomes a PDF first. Without /None, Ghostscript
        // could turn the page after the direction of its text and hide a wrong orientation.
        folder.run("gs -q -dSAFER -sDEVICE=pdfwrite -dAutoRotatePages=/None -o ps.pdf a.ps");
        EXPECT_EQ(occurrences(folder.run("pdfinfo a.pdf; pdfinfo ps.pdf"), size), 2) << settings;
    }
    it.run("set(f, 'PaperPositionMode', 'auto', 'Position', [1 1 192 96])");
    EXPECT_NEAR(printedPng().width, 300, 1);
}

// As users make a page that looks like the window.
TEST_F(Print, ThePaperCanBeAsLargeAsTheFigure) {
    it.run("f = figure('PaperPositionMode', 'auto');");
    for (int size = 100; size <= 1000; size += 37) {
        const std::string pixels = std::to_string(size), halved = std::to_string(size / 2);
        // p(3:4) is the width and height in inches. Once the paper has just this size, the
        // position has to begin at its corner, so 96 times the new one is [0 0 width height] in
        // pixels.
        it.run("set(f, 'Position', [1 1 " + pixels + " " + halved +
               "]); p = get(f, 'PaperPosition'); set(f, 'PaperSize', p(3:4)); p = 96 * get(f, 'PaperPosition');");
        EXPECT_LT(it.number("max(abs(p - [0 0 " + pixels + " " + halved + "]))"), 1e-6) << size;
    }
    print("PAGE.PDF");  // endings may be in capitals
    // The last size of the loop is 988 by 494, and 988 * 72 / 96 = 741.
    EXPECT_EQ(occurrences(folder.run("pdfinfo PAGE.PDF"), "741 x 370.5 pts"), 1);
    const std::string png = (print("a.png"), folder.read("a.png"));
    // 150 dots per inch are 150 / 0.0254 = 5905.5 dots per meter, rounded up. PNG stores the
    // number in four bytes with the highest first, here 0, 0, 23 and 18.
    constexpr unsigned char dotsPerMeter[] = {0, 0, 5906 >> 8, 5906 & 255};
    // The horizontal density follows the chunk's name. The string to compare is built from a
    // range, because from a plain pointer it would end at the first zero.
    EXPECT_EQ(png.substr(png.find("pHYs") + 4, 4), std::string(std::begin(dotsPerMeter), std::end(dotsPerMeter)));
}

// Other programs scale the cells, so the edges have to stay sharp and at their place.
TEST_F(Print, ImagesArePrintedAsCells) {
    // The second case cuts through cells and turns both axes round. The third has true colours
    // with a NaN and runs from x = 6 down to 1. The last shows about 30 by 31 of its 200 by 200
    // cells.
    const struct {
        const char *image, *limits;
    } cases[] = {
        {"'CData', 64 * reshape(mod((1:400) * 7, 20) / 20, 20, 20)", "'XLim', [0.5 20.5], 'YLim', [0.5 20.5]"},
        {"'CData', 64 * reshape(mod((1:400) * 7, 20) / 20, 20, 20)",
         "'XLim', [3.2 9.7], 'YLim', [1.4 20], 'XDir', 'reverse', 'YDir', 'reverse'"},
        {"'XData', [6 1], 'YData', [1 2], 'CData', reshape([0 1 1 NaN 0 1 1 0 0 1 0 1 1 0 1 0 0 0], 2, 3, 3)",
         "'XLim', [0 8], 'YLim', [0 3]"},
        {"'CData', 64 * reshape(mod((1:40000) * 7, 200) / 200, 200, 200)", "'XLim', [10 40], 'YLim', [20 51]"}};
    for (const auto& c : cases) {
        it.run("delete(get(0, 'Children')); axes('Position', [0 0 1 1], " + std::string(c.limits) + "); image(" +
               c.image + ");");
        const HostPicture png = printedPng();
        for (const char* name : {"a.pdf", "a.ps", "a.svg"}) {
            print(name);
            // The default place on the paper is 0.25 inches from the left, which is 37.5 pixels,
            // and 2.5 inches or 375 pixels from the top.
            const HostPicture page =
                name == std::string("a.svg") ? picture(name) : picture(name).part(38, 375, 1200, 900);
            // The loop below uses an index of the png in the page, so the test has to stop here if
            // the sizes differ.
            ASSERT_EQ(std::pair(page.width, page.height), std::pair(png.width, png.height)) << name << c.limits;
            int different = 0;
            for (size_t i = 0; i < png.pixels.size(); ++i) different += png.pixels[i] != page.pixels[i];
            EXPECT_LT(different, 0.05 * double(png.pixels.size())) << name << c.limits;
            EXPECT_LT(std::filesystem::file_size(folder / name), 40'000u) << name << c.limits;
        }
    }
}

// Some programs leave out a line without a length, also one with round ends.
TEST_F(Print, DotsShowInEveryProgram) {
    // One inch is one unit of the axes, so the dots at x = 1, 3 and 5 have their centres at pixels
    // 150, 450 and 750 in row 150. The third is a point followed by NaN, which is a line without a
    // length.
    it.run(
        "f = figure('Renderer', 'painters', 'PaperSize', [8 2], 'PaperPosition', [0 0 8 2]);"
        "axes('Position', [0 0 1 1], 'Visible', 'off', 'XLim', [0 8], 'YLim', [0 2]);"
        "line(1, 1, 'Marker', '.', 'MarkerSize', 90, 'Color', 'r');"
        "line(3, 1, 'Marker', 'o', 'MarkerSize', 30, 'MarkerFaceColor', 'r'); line([5 NaN], [1 NaN], 'Color', 'r');");
    for (const char* name : {"a.pdf", "a.ps", "a.svg"}) {
        print(name);
        std::vector<HostPicture> pages = {picture(name)};
        if (name == std::string("a.pdf")) pages.push_back(pictureInMupdf(folder, name));
        for (const HostPicture& page : pages)
            for (const int x : {150, 450, 750}) EXPECT_LT(page.part(x - 2, 148, 5, 5).count(white), 25) << x << name;
    }
}

TEST_F(Print, ManyDotsTakeLittleRoom) {
    // The multiples of 0.618034, without their whole part, spread evenly and are the same in each
    // run, unlike random numbers. 100,000 bytes leave 20 for each of the 5000 dots.
    it.run("f = figure('Renderer', 'painters'); x = mod((1:5000) * 0.618034, 1); plot(x, mod(x * 997, 1), '.');");
    for (const char* name : {"a.pdf", "a.svg"}) {
        print(name);
        EXPECT_LT(std::filesystem::file_size(folder / name), 100'000u) << name;
    }
}

// The window draws all of these with depth, as they have many faces.
TEST_F(Print, FlatPlotsStayTextWithThousandsOfFaces) {
    it.run("x = mod((1:4000) * 0.618034, 1); y = mod(x * 997, 1); corners = {[x; x + 0.01; x], [y; y; y + 0.01]};");
    // isText tells whether the page can be drawn without turning it into pixels. The last case has
    // its many markers and its depth in different axes, and stays text.
    const struct {
        const char* scene;
        bool isText;
    } cases[] = {
        {"plot(x, y, 'o')", true},
        {"patch(corners{:}, 'r')", true},
        {"surface(reshape(x, 50, 80))", true},
        {"surface(reshape(x, 50, 80)); set(gca, 'View', [40 30])", false},
        {"surface(zeros(600))", false},
        {"patch(corners{:}, 'r'); set(gca, 'View', [40 30])", true},
        {"subplot(2, 1, 1); plot(x, y, 'o'); subplot(2, 1, 2); surface([1 2; 3 1]); set(gca, 'View', [40 30])", true}};
    for (const auto& c : cases) {
        it.run("f = figure; " + std::string(c.scene) + "; set(get(gca, 'Title'), 'String', 'Label'); drawnow");
        const HostPicture before = it.pixels("f");
        const std::string renderer = it.value("get(f, 'Renderer')");
        EXPECT_NE(renderer, "'painters'") << c.scene;
        qv::FigureDocumentProxy page;
        page.setObject(page.objectFromHandle(it.number("f")));
        // The places of lines are four times as fine as those of pixels.
        EXPECT_EQ(page.needsRenderer(wm_GetZPolyMin(page.getWindow())), !c.isText) << c.scene;
        print("a.pdf");
        // pdftotext finds letters, not pictures of them. The bool counts as 1 or 0, so a label
        // that is there twice fails too.
        EXPECT_EQ(occurrences(folder.run("pdftotext a.pdf -"), "Label"), c.isText) << c.scene;
        EXPECT_EQ(it.value("get(f, 'Renderer')"), renderer) << c.scene;
        EXPECT_TRUE(it.pixels("f").pixels == before.pixels) << c.scene;
    }
}

TEST_F(Print, EachFaceOfASurfaceIsOnePath) {
    // 31 by 31 points make 30 * 30 = 900 faces. The limit of 1350 paths is passed if each face is
    // split in two, which would take 1800.
    it.run(
        "f = figure('Renderer', 'painters'); a = axes('Visible', 'off');"
        "for j = 1:31, z(1:31, j) = sin(j / 5) * cos((1:31) / 5); end");
    for (const char* look : {"surface(z); set(a, 'View', [0 90])", "surface(z); set(a, 'View', [40 30])"}) {
        it.run("delete(get(a, 'Children')); " + std::string(look));
        print("a.svg");
        const std::string svg = folder.read("a.svg");
        EXPECT_LT(occurrences(svg, "<path"), 1.5 * 900) << look;  // some stay in two halves
        EXPECT_LT(svg.size(), 1.5 * 900 * 120) << look;
    }
}

// Where two antialiased faces meet, what lies behind them would shine through.
TEST_F(Print, NeighbouringFacesShowNoSeamInAnSvg) {
    it.run(
        "figure('Color', 'k', 'InvertHardcopy', 'off', 'Renderer', 'painters');"
        "axes('Position', [0 0 1 1], 'Visible', 'off', 'View', [25 60]);"
        "surface(zeros(20), 'FaceColor', 'r', 'EdgeColor', 'none');");
    print("a.svg");
    // The middle of the picture. Red is the highest byte, so the smallest pixel is above 0xf00000
    // only if the red of each one is at least 0xf0, and black from behind would lower it.
    const HostPicture inside = picture("a.svg").part(450, 300, 300, 300);
    EXPECT_GT(*std::ranges::min_element(inside.pixels), 0xf00000u);
}

// Each face covers the ends of the lines beside it.
TEST_F(Print, LinesRunOnFromFaceToFace) {
    // Three rows of points lie at y = 0, 1 and 2, each moved by 0.7 to the right of the one
    // before, so the faces lean. The middle row is a white line of 19 pieces with faces on both
    // sides.
    it.run(
        "figure('Color', 'k', 'InvertHardcopy', 'off', 'Renderer', 'painters');"
        "axes('Position', [0 0 1 1], 'Visible', 'off', 'XLim', [1 20], 'YLim', [0 2]);"
        "x = [1:20; (1:20) + 0.7; (1:20) + 1.4]; y = [0 * x(1, :); 0 * x(1, :) + 1; 0 * x(1, :) + 2];"
        "surface(x, y, 0 * x, 'FaceColor', 'r', 'EdgeColor', 'w', 'MeshStyle', 'row')");
    for (const std::string name : {"a.svg", "a.pdf", "a.ps"}) {
        print(name);
        const HostPicture page = picture(name);
        // The middle line is at half of 900 pixels, so rows 440 to 459 hold it. In the other
        // formats the figure begins at 38, 375, which gives 138 and 815.
        const HostPicture line = name == "a.svg" ? page.part(100, 440, 1000, 20) : page.part(138, 815, 1000, 20);
        // Red faces and the black background have no green, so green shows the line, also where
        // smoothing has made it darker.
        const auto isLine = [](uint32_t color) { return (color >> 8 & 0xff) > 0x60; };
        int gaps = 0;
        for (int x = 0; x < line.width; ++x)
            gaps += std::ranges::none_of(line.part(x, 0, 1, line.height).pixels, isLine);
        EXPECT_EQ(gaps, 0) << name;
    }
}

TEST_F(Print, CirclesTakeLittleRoomInAnSvg) {
    it.run(
        "f = figure('Renderer', 'painters', 'PaperPosition', [0.2 3 8 6]); axes('XLim', [3 98], 'Visible', 'off');"
        "line(1:100, sin((1:100) / 9), 'LineStyle', 'none', 'Marker', 'o', 'MarkerSize', 12, 'LineWidth', 4)");
    print("a.svg");
    EXPECT_LT(disagreement(printedPng(), picture("a.svg")), 0.01);
    EXPECT_LT(folder.read("a.svg").size(), 100 * 150);
}

// As pixels, the 1682 triangles of the surface would take 2 MB.
TEST_F(Print, FacesOfManyColorsArePathsAndLookAsOnTheScreen) {
    // k numbers the 900 points, mod(k, 30) gives their rows and floor(k / 30) their columns, so z
    // is a smooth 30 by 30 surface. face draws one polygon whose corners take their colours
    // straight from the colormap.
    it.run(
        "f = figure('Renderer', 'painters', 'PaperPosition', [0.2 3 8 6]); k = reshape(0:899, 30, 30);"
        "z = sin(mod(k, 30) / 10) * cos(floor(k / 30) / 10); own = {'FaceColor', 'interp', 'EdgeColor', 'none'};"
        "face = @(x, y, c) patch(x, y, c, 'CDataMapping', 'direct', own{:});");
    // Some faces have colours that are no simple slope: opposite corners of one colour, two
    // corners with the colours 60 and 1 at the same point, a corner that points inwards, or a
    // colormap of three colours.
    const struct {
        const char *look, *scene;
    } cases[] = {
        {"surface", "surface(z, own{:}); set(gca, 'View', [30 40])"},
        {"texture", "surface(z, 'FaceColor', 'texturemap', 'EdgeColor', 'none'); set(gca, 'View', [30 40])"},
        {"few texels", "surface([0 1; 0 1], [1 9 NaN; 30 5 6], 'FaceColor', 'texturemap', 'EdgeColor', 'none')"},
        {"fine texture", "surface([0 1; 0 1], 64 * k / 900, 'CDataMapping', 'direct', 'FaceColor', 'texturemap')"},
        {"bent bands", "face([0 1 0.8 0.1], [0 0.3 1 0.6], [1 60 20 40])"},
        {"saddle", "face([0 1 1 0], [0 0 1 1], [1 64 1 64])"},
        {"two corners in one place", "face([0 1 1 0], [0 0.5 0.5 1], [1 60 1 60])"},
        {"notch", "face([0 1 1 0.5 0], [0 0 1 0.3 1], [1 60 20 40 5])"},
        {"few colors", "set(f, 'Colormap', [1 0 0; 0 1 0; 0 0 1]); face([0 1 1 0], [0 0 1 1], [1 3 5 2])"},
    };
    for (const auto& c : cases) {
        it.run(std::string("delete(get(f, 'Children')); axes('Visible', 'off');") + c.scene);
        const HostPicture png = printedPng();
        for (const char* name : {"a.pdf", "a.svg"}) {
            print(name);
            // The PDF has the whole paper, 8.5 inches or 1275 pixels wide, and is cut to the
            // figure. The SVG is 1200 wide and stays whole.
            const HostPicture page = picture(name);
            EXPECT_LT(disagreement(png, page.width > 1200 ? page.part(30, 300, 1200, 900) : page), 0.01)
                << c.look << " in " << name;
            EXPECT_LT(folder.read(name).size(), 500'000) << c.look << " in " << name;
        }
    }
}

// Programs smooth the edges of a picture's transparent parts.
TEST_F(Print, PicturesHaveNoRims) {
    // The hole of NaN, 21 by 51 cells, is the transparent part. The paper is 4 by 4 inches and the
    // figure fills it, so a page is 600 by 600 pixels.
    it.run(
        "f = figure('Renderer', 'painters', 'PaperSize', [4 4], 'PaperPosition', [0 0 4 4]);"
        "axes('Position', [0 0 1 1], 'Visible', 'off', 'View', [30 40]);"
        "c = reshape(1 + mod((1:10000) * 0.618034, 1), 100, 100); c(20:40, 20:70) = NaN;");
    for (const char* picture : {"surface([0 1; 0 1], [0 0; 1 1], [0 0; 0.5 0.5], c, 'FaceColor', 'texturemap', "
                                "'EdgeColor', 'none', 'CDataMapping', 'direct')",
                                "set(gca, 'View', [0 90]); image('XData', [0 1], 'YData', [0 1], 'CData', c)"}) {
        it.run("delete(get(gca, 'Children')); set(f, 'Colormap', [0.8 0.8 1; 0.9 0.9 1]);" + std::string(picture));
        print("a.pdf");
        // The this-> is needed, because the loop's variable picture hides the method. The darker
        // blue has a red of 0.8 * 255 = 204 or 0xcc, so a pixel at or below 0xc00000 has taken
        // darkness from somewhere else.
        for (const HostPicture& page : {this->picture("a.pdf"), pictureInMupdf(folder, "a.pdf")})
            EXPECT_GT(*std::ranges::min_element(page.pixels), 0xc00000u) << "dark: " << picture;
    }
}

// The two triangles of the texture are drawn one after the other, each with its edges.
TEST_F(Print, PicturesHaveNoGapsInSpace) {
    it.run(
        "f = figure('Renderer', 'painters', 'PaperSize', [4 4], 'PaperPosition', [0 0 4 4], 'Colormap', zeros(2, 3));"
        "axes('Position', [0 0 1 1], 'Visible', 'off', 'View', [30 40]); c = reshape(1 + mod(1:10000, 2), 100, 100);"
        "s = surface([0 1; 0 1], [0 0; 1 1], [0 0; 0 0], c, 'FaceColor', 'texturemap', 'CDataMapping', 'direct');");
    for (const char* edges : {"'none'", "'k'"}) {
        it.run("set(s, 'EdgeColor', " + std::string(edges) + ")");
        print("a.pdf");
        for (const HostPicture& page : {picture("a.pdf"), pictureInMupdf(folder, "a.pdf")}) {
            const HostPicture inside = page.part(200, 250, 200, 100);
            EXPECT_LT(*std::ranges::max_element(inside.pixels), 0x100000u) << edges;
        }
    }
}

// What was drawn before a picture stays below it, also where the picture covers only one side of a line.
TEST_F(Print, PicturesCoverWhatWasDrawnBefore) {
    // A texture covers 0.3 of the width, and one NaN gives it a transparent part. The second
    // begins at 0.51 or pixel 306, and the line at 0.52 or pixel 312 is drawn between the two.
    it.run(
        "f = figure('Renderer', 'painters', 'PaperSize', [4 4], 'PaperPosition', [0 0 4 4], 'Colormap', [0 0 1; 0 0 "
        "1]);"
        "axes('Position', [0 0 1 1], 'Visible', 'off', 'XLim', [0 1], 'YLim', [0 1]); c = ones(50); c(1) = NaN;"
        "texture = @(x) surface([x x + 0.3; x x + 0.3], [0 0; 1 1], zeros(2), c, 'FaceColor', 'texturemap',"
        "                       'EdgeColor', 'none', 'CDataMapping', 'direct');"
        "texture(0.1); over = line([0.52 0.52], [0 1], 'Color', 'r'); texture(0.51);");
    // 20 points are 42 pixels, so the wide line reaches from 291 to 333 and sticks out on the left
    // of the texture. Columns 310 to 319 are on the covered side, where no red may be left.
    for (const char* width : {"1", "20"}) {
        it.run("set(over, 'LineWidth', " + std::string(width) + ")");
        print("a.pdf");
        EXPECT_EQ(picture("a.pdf").part(310, 200, 10, 200).count(red), 0) << width;
    }
    // 200 by 200 faces of 3 pixels each lie below the line, and the same again above it.
    it.run(
        "delete(get(gca, 'Children')); map = @() surface((0:200) / 200, (0:200) / 200, zeros(201), 'EdgeColor', "
        "'none'); map(); line([0.2 0.8], [0.5 0.5], 'Color', 'r', 'LineWidth', 1.5); map();");
    print("a.pdf");
    EXPECT_EQ(picture("a.pdf").count(red), 0) << "below small faces";
}

TEST_F(Print, LinesOfManyPointsHaveNoGap) {
    // 256 points go up and down in the left half, and one more piece leads from there to the
    // corner at 1, 1. That last piece passes x = 0.75, y = 0.75, which is pixel 450, 150.
    it.run(
        "figure('Renderer', 'painters', 'PaperSize', [4 4], 'PaperPosition', [0 0 4 4]);"
        "axes('Position', [0 0 1 1], 'Visible', 'off', 'XLim', [0 1], 'YLim', [0 1]); k = 0:255;"
        "line([k / 512 1], [mod(k, 2) / 2 1], 'Color', 'r', 'LineWidth', 5);");
    print("a.pdf");
    EXPECT_EQ(picture("a.pdf").at(450, 150), red);
}

// What has few faces, or lines around them, stays sharp at any magnification. Neighbours on a picture become a part of
// it.
TEST_F(Print, DenseFacesBecomeOnePicture) {
    // The colormap has dark reds without green or blue, so white paper between faces shows as
    // blue. noise gives numbers that look random but are the same in each run, and map draws n by
    // n faces of them.
    it.run(
        "f = figure('Color', 'w', 'InvertHardcopy', 'off', 'Renderer', 'painters', 'PaperSize', [8 6],"
        "           'PaperPosition', [0 0 8 6], 'Colormap', [transpose(0:63) / 200, zeros(64, 2)]);"
        "bare = {'EdgeColor', 'none'}; smooth = {'FaceColor', 'interp'};"
        "noise = @(n) reshape(mod((1:n * n) * 0.618034 * (1 + mod(1:n * n, 7)), 1), n, n);"
        "map = @(n, look) surface((0:n) / n, (0:n) / n, zeros(n + 1), noise(n + 1), look{:});"
        "y = transpose((0:39) / 39); y = y(:, ones(1, 40)); x = transpose(y) + 0.1 * sin(3 * y);"
        "bent = @(picture) surface(1.2 * x - 0.1, y, 0 * x, picture, 'FaceColor', 'texturemap', bare{:});");
    // A picture is expected for 40,000 bare faces, but also for 1600 when their colours are
    // blended, and for a texture on flat or bent ground. 144 bare faces, or 1600 with lines around
    // them, stay paths.
    const struct {
        const char* scene;
        int pictures;
        size_t largest;  // kB, in any format
    } cases[] = {
        {"map(12, bare)", 0, 30},
        {"map(40, {})", 0, 200},
        {"map(200, bare)", 1, 500},
        {"map(40, smooth)", 1, 2000},
        {"bent(noise(200))", 1, 1000},
        {"surface([0 1], [0 1], zeros(2), noise(64), 'FaceColor', 'texturemap')", 1, 500},
    };
    for (const auto& c : cases) {
        // The patch is two green rectangles side by side, together from 0.2 to 0.4 in x and in y.
        // It is drawn last, on top of the faces.
        it.run(
            "delete(get(f, 'Children')); axes('Position', [0 0 1 1], 'Visible', 'off', 'XLim', [0 1], 'YLim', [0 1]);" +
            std::string(c.scene) + "; patch([2 3; 3 4; 3 4; 2 3] / 10, [2 2; 2 2; 4 4; 4 4] / 10, 'g', bare{:});");
        for (const char* name : {"a.pdf", "a.ps", "a.svg"}) {
            print(name);
            EXPECT_LT(std::filesystem::file_size(folder / name), c.largest * 1000) << c.scene << name;
            std::vector<HostPicture> pages = {picture(name)};
            if (name == std::string("a.pdf")) pages.push_back(pictureInMupdf(folder, name));
            for (const HostPicture& page : pages) {
                const HostPicture inside = page.part(600, 100, 500, 700);
                const auto isPale = [](uint32_t color) { return (color & 0xff) > 0x20; };
                EXPECT_EQ(std::ranges::count_if(inside.pixels, isPale), 0) << "a net in " << c.scene << name;
                // Inside the left green rectangle: 320 / 1200 = 0.27 and 1 - 650 / 900 = 0.28.
                EXPECT_EQ(page.at(320, 650), 0x00ff00u) << c.scene << name;
            }
        }
        const std::string svg = folder.read("a.svg");
        EXPECT_EQ(occurrences(svg, "<image"), c.pictures) << c.scene;
        EXPECT_EQ(occurrences(svg, "fill=\"#00ff00\""), c.pictures ? 0 : 2) << "the squares after " << c.scene;
    }
}

TEST_F(Print, WhatLiesAmongFineFacesIsSeen) {
    // One unit is 150 pixels. The white surface of 40 by 40 faces takes columns 300 to 900 and
    // rows 150 to 750, so each line begins and ends outside it. The lines, texts and patches are
    // drawn later and have to stay in front, in their order.
    it.run(
        "f = figure('Renderer', 'painters', 'PaperSize', [8 6], 'PaperPosition', [0 0 8 6], 'Colormap', ones(2, 3));"
        "axes('Position', [0 0 1 1], 'Visible', 'off', 'XLim', [0 8], 'YLim', [0 6]); bare = {'EdgeColor', 'none'};"
        "surface(2:0.1:6, 1:0.1:5, zeros(41), bare{:});"
        "text(3, 4, 'Above'); line([1 7], [3 3], 'Color', 'r', 'LineWidth', 3);"
        "text(3, 1.5, 'Half covered', 'FontSize', 30); line([1 7], [2 2], 'Color', 'r', 'LineWidth', 3);"
        "patch([3.8 6 6 3.8], [1.1 1.1 2.3 2.3], 'b', bare{:});"
        // narrower than the pixels of a picture
        "x = 2.5 + (0:19) / 7; y = 0 * x; patch([x; x; x + 0.002; x + 0.002], [y + 4; y + 5; y + 5; y + 4], 'g', "
        "bare{:});");
    for (const char* name : {"a.pdf", "a.ps", "a.svg"}) {
        print(name);
        const HostPicture page = picture(name);
        // The first line is in front along its whole length. The second, at row 600, is not looked
        // at in column 700, because the blue patch covers it there.
        for (const int x : {200, 450, 700, 1000}) EXPECT_EQ(page.at(x, 450), red) << name << x;
        for (const int x : {200, 450, 1000}) EXPECT_EQ(page.at(x, 600), red) << name << x;
        EXPECT_EQ(page.part(580, 570, 300, 150).count(0x0000ff), 300 * 150) << name;
        int bars = 0;
        // Counts from left to right where green begins to exceed blue. The bars are 0.002 * 150 =
        // 0.3 pixels wide and 21 apart, so they may be pale, but have to be there and separate.
        for (int x = 1, was = 0; x < page.width; ++x) {
            const uint32_t color = page.at(x, 190);
            const int isBar = int(color >> 8 & 0xff) - int(color & 0xff) > 20;
            bars += isBar && !was;
            was = isBar;
        }
        EXPECT_EQ(bars, 20) << name;
    }
    const std::string text = folder.run("pdftotext a.pdf -"), svg = folder.read("a.svg");
    for (const char* label : {"Above", "Half covered"}) EXPECT_EQ(occurrences(text, label), 1) << label;
    EXPECT_EQ(occurrences(svg, "<image"), 1);
    EXPECT_EQ(occurrences(svg, "stroke=\"#ff0000\""), 2) << "lines that stay lines";
}

// As polygons, it takes more than a gigabyte of memory.
TEST_F(Print, ASmoothMapIsOnePictureOnAPosterToo) {
    it.run(
        "figure('Renderer', 'painters', 'PaperSize', [33 46], 'PaperPosition', [0 0 33 46]); n = 100;"
        "surface(1:n, 1:n, zeros(n), reshape(mod((1:n * n) * 0.618034, 1), n, n), 'FaceColor', 'interp',"
        "        'EdgeColor', 'none');");
    print("a.pdf");
    EXPECT_EQ(occurrences(folder.read("a.pdf"), "/Subtype /Image"), 1);
}

// Each color is a short piece of a wide line.
TEST_F(Print, EdgesOfManyColorsHaveNoGaps) {
    // The lower edge runs from 1, 2 to 7, 3, which is from pixel 150, 600 up by one for each 6 to
    // the right. 20 points are about 42 pixels, so 15 above and below the middle are still on the
    // line, where a gap would be black.
    it.run(
        "figure('Color', 'k', 'InvertHardcopy', 'off', 'Renderer', 'painters', 'PaperPosition', [0 0 8 6]);"
        "axes('Position', [0 0 1 1], 'Visible', 'off', 'XLim', [0 8], 'YLim', [0 6]);"
        "patch([1 7 7 1], [2 3 5 5], [1 60 30 10], 'FaceColor', 'none', 'EdgeColor', 'interp', 'LineWidth', 20);");
    print("a.svg");
    for (const HostPicture& page : {printedPng(), picture("a.svg")})
        for (int x = 200; x < 1000; ++x)
            for (const int aside : {-15, 15})
                ASSERT_NE(page.at(x, 600 - (x - 150) / 6 + aside), black) << x << ", " << aside;
}

// As in a web page, where a name means the first element that has it.
TEST_F(Print, SvgFilesCanShareAPage) {
    it.run("f = figure('PaperPosition', [0 0 4 3]); axes('Position', [0 0 1 1], 'Visible', 'off');");
    std::string page = R"(<svg xmlns="http://www.w3.org/2000/svg" width="8in" height="3in">)";
    std::vector<HostPicture> alone;
    for (const char* scene : {"text(0.2, 0.5, 'First', 'FontSize', 50); line([0 1], [0 1])",
                              "text(0.2, 0.5, 'Other', 'FontSize', 50); line([0 1], [1 0])"}) {
        it.run(std::string("delete(get(gca, 'Children'));") + scene);
        print("a.svg");
        const std::string svg = folder.read("a.svg");
        // The text before <svg is cut off, because an XML declaration may stand only at the start
        // of a document. alone does not hold this drawing yet, so the places are 0in and 4in.
        page += "<svg x='" + std::to_string(4 * alone.size()) + "in'>" + svg.substr(svg.find("<svg")) + "</svg>";
        alone.push_back(picture("a.svg"));
        print("a.svg");
        EXPECT_TRUE(folder.read("a.svg") == svg) << "A figure gives the same file again";
    }
    folder.write("page.svg", page + "</svg>");
    const HostPicture both = picture("page.svg");
    for (const int i : {0, 1}) EXPECT_LT(disagreement(both.part(600 * i, 0, 600, 450), alone[i]), 0.01) << i;
}

TEST_F(Print, EachLabelIsThereOnceAndAsText) {
    // The resize function draws the figure again when its size changes, and no label may come onto
    // the page twice for that. The bytes 239 191 191 are U+FFFF in UTF-8.
    it.run(
        "f = figure('ResizeFcn', 'drawnow'); a = axes; set(get(a, 'Title'), 'String', 'Größe <1');"
        "text(0.2, 0.5, 'Moving', 'EraseMode', 'xor'); set(get(a, 'YLabel'), 'String', 'Upright');"
        "text(0.5, 0.2, char([239 191 191]));");  // a character that XML forbids
    print("a.pdf");
    print("a.svg");
    const std::string pdf = folder.run("pdftotext -raw a.pdf -"), svg = folder.read("a.svg");
    for (const char* label : {"Größe", "Moving", "Upright"}) {
        EXPECT_EQ(occurrences(pdf, label), 1) << label;
        EXPECT_EQ(occurrences(svg, label), 1) << label;  // pdftotext would merge two that lie on each other
    }
    EXPECT_EQ(occurrences(svg, "<symbol"), 0) << "Qt would show no letters";
    EXPECT_EQ(occurrences(svg, "fill-opacity=\"0\""), occurrences(svg, "fill=\"#000\" fill-opacity=\"0\""))
        << "LaTeX would show each label twice";
    folder.run("rsvg-convert -o svg.png a.svg");
    EXPECT_EQ(occurrences(folder.run("pdffonts a.pdf"), " no "), 0);  // all are embedded
}

TEST_F(Print, LettersThatNoFontHasAreFramesAsOnTheScreen) {
    it.run(
        "f = figure('Color', [1 1 1], 'PaperPosition', [0.2 3 8 6]); axes('Position', [0 0 1 1], 'Visible', 'off');"
        "text(0.3, 0.5, '\u0378\u0378\u0378\u0378', 'FontSize', 60, 'Color', [0 0 0], 'Rotation', 30);");
    const HostPicture png = printedPng();
    EXPECT_GT(std::ranges::count(png.pixels, black), 1000);
    print("a.pdf");
    EXPECT_LT(disagreement(png, picture("a.pdf").part(30, 300, 1200, 900)), 0.01);
}

TEST_F(Print, ToTheStandardOutputKeepsWhatIsThere) {
    folder.write("log", "before\n");
    // The file printed to is also the program's standard output, opened by the shell for
    // appending. Emptying it would lose the first line, and output still held in a buffer could
    // come in the wrong order.
    folder.run(ZEVRA_PROGRAM " -e \"figure; print('-dsvg', 'log'); show('after')\" >>log");
    const std::string log = folder.read("log");
    EXPECT_TRUE(log.starts_with("before\n<?xml") && log.ends_with("</svg>\nafter\n")) << log;
}

TEST_F(Print, WhitePaperChangesOnlyWhatLiesOnTheBackground) {
    it.run(  // one unit of the axes is 150 pixels
        "f = figure('Colormap', [0 0 0; 1 1 1]);"
        "axes('Position', [0 0 1 1], 'Visible', 'off', 'XLim', [0 8], 'YLim', [0 6]);"
        "image('XData', [0.5 1.5], 'YData', 0.5, 'CData', [1 2]);"
        "own = patch([3 5 5 3], [0 0 2 2], 'r', 'EdgeColor', 'none');"
        "line([3.2 4.8], [1 1], 'Color', 'w', 'LineWidth', 20); line([0 2], [3 3], 'Color', 'w', 'LineWidth', 20);"
        "line([3 5], [3 3], 'Color', 'r', 'LineWidth', 20); line([6 8], [3 3], 'Color', 'y', 'LineWidth', 20);"
        "rectangle('Position', [0.5 4 2 1], 'EdgeColor', 'w', 'LineWidth', 20);"
        "box = text(4, 5, '          ', 'FontSize', 30);");
    constexpr uint32_t yellow = 0xffff00, olive = 0x8e8e00;
    // The page is white instead of the figure's colour when inverts is on. White lines on it then
    // become black, unless the figure was white already. Yellow lines become olive if the figure
    // is dark, but stay yellow on [0.8 0.8 1]. The patch keeps its colour, though it is the
    // figure's too, and the text's box follows the background.
    const struct {
        const char *color, *inverts;
        uint32_t own, background, whiteLine, yellowLine;
    } cases[] = {{"[0 0 0]", "on", black, white, black, olive},
                 {"[0.4 0.4 0.4]", "on", 0x666666, white, black, olive},
                 {"[0.8 0.8 1]", "on", 0xccccff, white, black, yellow},
                 {"[1 1 1]", "on", white, white, white, yellow},
                 {"[0 0 1]", "off", 0x0000ff, 0x0000ff, white, yellow}};
    for (const std::string renderer : {"painters", "zbuffer", "OpenGL"})
        for (const auto& c : cases) {
            it.run("color = " + std::string(c.color) + "; set(f, 'Renderer', '" + renderer +
                   "', 'Color', color, 'InvertHardcopy', '" + c.inverts +
                   "'); set(own, 'FaceColor', color); set(box, 'BackgroundColor', color)");
            const HostPicture page = printedPng();
            const struct {
                const char* what;
                int x, y;
                uint32_t expected;
            } places[] = {{"background", 1100, 850, c.background},
                          {"black cell", 75, 825, black},
                          {"white cell", 225, 825, white},
                          {"patch in the figure's colour", 600, 630, c.own},
                          {"white line on it", 600, 750, white},
                          {"white line", 150, 450, c.whiteLine},
                          {"red line", 600, 450, red},
                          {"yellow line", 1050, 450, c.yellowLine},
                          {"white outline", 75, 225, c.whiteLine},
                          {"text's box in the figure's colour", 650, 150, c.background}};
            for (const auto& place : places)
                EXPECT_TRUE(isNearly(page.at(place.x, place.y), place.expected))
                    << renderer << c.color << place.what << std::hex << page.at(place.x, place.y);
        }
    EXPECT_EQ(it.value("get(own, 'FaceColor')"), it.value("color"));
}

TEST_F(Print, WhitePaperChangesLinesThatShowMostlyOnIt) {
    // The pixel looked at is at x = 1.5, near the left end of the line from 1 to 7. A patch under
    // 1 of its 6 units leaves it mostly on paper, so it turns black. One under 5 of them keeps it
    // white. If the patch is in front, drawn later or with the greater z, the visible rest from 1
    // to 2 decides.
    const struct {
        const char *below, *line, *above;
        uint32_t expected;
    } cases[] = {
        {"patch([3.5 4.5 4.5 3.5], [0 0 6 6], 'r')", "[1 7], [3 3]", "", black},
        {"rectangle('Position', [3 2 2 2], 'Curvature', [1 1], 'FaceColor', 'r')", "[1 7], [3 3]", "", black},
        {"image('XData', 4, 'YData', 3, 'CData', 1)", "[1 4 7], [3 3 3]", "", black},
        {"patch([0 6 6 0], [0 0 6 6], 'r')", "[1 7], [3 3]", "", white},
        {"", "[1 7], [3 3]", "patch([2 8 8 2], [0 0 6 6], 'r')", black},
        {"patch([0 6 6 0], [0 0 6 6], [-1 -1 -1 -1], 'r')", "[1 7], [3 3], [1 1]", "", white},
        {"patch([2 8 8 2], [0 0 6 6], [1 1 1 1], 'r')", "[1 7], [3 3], [-1 -1]", "", black},
    };
    for (const std::string renderer : {"painters", "zbuffer"})
        for (const auto& c : cases) {
            it.run("delete(get(0, 'Children')); figure('Color', 'k', 'Renderer', '" + renderer + "');" +
                   "axes('Position', [0 0 1 1], 'Visible', 'off', 'XLim', [0 8], 'YLim', [0 6]);" + c.below +
                   "; line(" + c.line + ", 'Color', 'w', 'LineWidth', 20);" + c.above);
            EXPECT_TRUE(isNearly(printedPng().at(225, 450), c.expected)) << renderer << c.below << c.line << c.above;
        }
}

TEST_F(Print, WhitePaperChangesColorsInTheMarkupOfTexts) {
    // The texts are red, so black or white letters come from the markup. The left half is bare
    // background, the right half a blue face.
    it.run(
        "figure('Color', 'k'); axes('Position', [0 0 1 1], 'Visible', 'off', 'XLim', [0 8], 'YLim', [0 6]);"
        "patch([4 8 8 4], [0 0 6 6], 'b', 'EdgeColor', 'none');"
        "look = {'Color', 'r', 'FontSize', 60, 'FontWeight', 'bold'};"
        "text(0.5, 4, '\\color{white}HH', look{:}); text(4.5, 4, '\\textcolor{white}{HH}', look{:});"
        "text(0.5, 2, '\\textcolor{white}{HH}', look{:}, 'Interpreter', 'latex');"
        "text(4.5, 2, '\\color{white}HH', look{:}, 'BackgroundColor', 'k');");
    for (const std::string renderer : {"painters", "zbuffer"}) {
        it.run("set(gcf, 'Renderer', '" + renderer + "')");
        const HostPicture page = printedPng();
        const auto part = [&](int column, int row) { return page.part(600 * column, 450 * row, 600, 450); };
        EXPECT_GT(part(0, 0).count(black), 1000) << renderer;
        EXPECT_GT(part(0, 1).count(black), 1000) << renderer << ", latex";
        EXPECT_GT(part(1, 0).count(white), 1000) << renderer << ", on a face";
        EXPECT_GT(part(1, 1).count(white), 1000) << renderer << ", in a box on a face";
    }
    EXPECT_GT(it.pixels("gcf").count(white), 1000);
}

// Tick labels stand on the paper, and the grid on the face.
TEST_F(Print, AnAxesWithItsOwnFaceKeepsItsGrid) {
    it.run(
        "f = figure('Color', [0.2 0.2 0.2]); a = axes('Color', 'k', 'XColor', 'w', 'YColor', 'w', 'YLim', [0 1],"
        "'YTick', 0.5, 'YGrid', 'on', 'GridLineStyle', '-', 'LineWidth', 10, 'FontSize', 40, 'FontWeight', 'bold');");
    for (const std::string renderer : {"painters", "zbuffer"}) {
        it.run("set(f, 'Renderer', '" + renderer + "')");
        const HostPicture page = printedPng();
        // One column of pixels through the middle, from a quarter to three quarters of the height.
        // It crosses the grid line at 0.5, which is 10 points or about 21 pixels wide. The strip
        // at the left edge holds the tick label.
        const HostPicture column = page.part(page.width / 2, page.height / 4, 1, page.height / 2),
                          labels = page.part(0, page.height / 4, page.width / 9, page.height / 2);
        EXPECT_GT(column.count(black), 300) << renderer;
        EXPECT_GT(column.count(white), 5) << renderer;
        EXPECT_GT(labels.count(black), 100) << renderer;
    }
}

TEST_F(Print, WhatOnlyTheScreenShowsIsNotOnThePage) {
    it.run("f = figure; a = axes; h = [a, line(1:3, 1:3), text(2, 1.5, 'x'), rectangle('Position', [1 1 1 1])];");
    for (const std::string renderer : {"painters", "zbuffer"}) {
        it.run("set(h, 'Selected', 'off'); set(f, 'Pointer', 'arrow', 'Renderer', '" + renderer + "')");
        const HostPicture plain = printedPng();
        it.run(
            "set(h, 'Selected', 'on'); set(f, 'Pointer', 'fullcrosshair'); drawnow; post(f, 'motion', [200 200]); "
            "drawnow");
        EXPECT_TRUE(printedPng().pixels == plain.pixels) << renderer;
    }
}

TEST_F(Print, ALitSurfaceIsShaded) {
    it.run(
        "figure; axes('View', [20 50]); light('Position', [1 0 1]);"
        "surface([0 0 0; 0 1 0; 0 0 0], 'FaceColor', 'r', 'EdgeColor', 'none', 'FaceLighting', 'phong');");
    print("a.pdf");
    // A set keeps each shade once. The pixels without green and blue are shades of red, and one
    // colour for each of the 4 faces would stay far below 50.
    std::set<uint32_t> reds;
    for (uint32_t pixel : picture("a.pdf").pixels)
        if (!(pixel & 0xffff)) reds.insert(pixel);
    EXPECT_GT(reds.size(), 50u);
}

TEST_F(Print, AnAxesIsPrintedAlone) {
    it.run(
        "figure; a = axes('Position', [0.1 0.1 0.3 0.8], 'Color', 'r'); text(0.5, 0.5, 'Mine');"
        "axes('Position', [0.6 0.1 0.3 0.8], 'Color', 'b'); text(0.5, 0.5, 'Other');");
    // Given the handle of an axes, hcPrint has to leave out the other one with its text. The red
    // face is 0.3 * 1200 = 360 by 0.8 * 900 = 720 pixels, less its text and lines.
    hcPrint(it.number("a"), "axes", (folder / "a.pdf").c_str(), "pdf");
    const std::string text = folder.run("pdftotext a.pdf -");
    const HostPicture page = picture("a.pdf");
    EXPECT_EQ(std::tuple(occurrences(text, "Mine"), occurrences(text, "Other"), page.count(0x0000ff)),
              std::tuple(1, 0, 0));
    EXPECT_NEAR(page.count(red), 360 * 720, 8000);
}

TEST_F(Print, SaysWhyAnObjectHasNoPage) {
    it.run("h = line;");
    const std::string path = folder / "a.pdf";
    const std::pair<const char*, std::string> cases[] = {
        {"h", "Plexiview object specified must be a Figure or Axes"},
        {"h + 1", "Cannot write '" + path + "': There is no object with this handle"}};
    for (const auto& [handle, reason] : cases) try {
            hcPrint(it.number(handle), "figure", path.c_str(), "pdf");
            ADD_FAILURE() << handle;
        } catch (const Tavrin::QException& error) {
            EXPECT_EQ(error.what(), reason);
        }
}

TEST_F(Print, PixelsKeepTheirSizeInInches) {
    // The axes begins 96 pixels or 1 inch from the left and bottom and is 2 by 1 inches. That
    // makes 300 by 150 pixels on the page, 150 from the left and 6 - 1 - 1 = 4 inches or 600 from
    // the top.
    it.run(
        "f = figure; a = axes('Units', 'pixels', 'Position', [97 97 192 96], 'Color', 'r'); drawnow;"
        "widths = []; set(f, 'ResizeFcn', 'p = get(f, ''Position''); widths = [widths p(3)];');");
    const HostPicture page = printedPng();
    EXPECT_NEAR(page.part(150, 600, 300, 150).count(red), 300 * 150, 1500);
    EXPECT_NEAR(page.count(red), 300 * 150, 1500);
    // During printing a resize function sees pixels of the screen, 96 to the inch, not the 1200 of
    // the page.
    EXPECT_NEAR(it.number("widths(1)"), 8 * 96, 1e-6);

    it.run(
        "set(a, 'Visible', 'off', 'Units', 'normalized', 'Position', [0 0 1 1]);"
        "line([0 1], [0.5 0.5], 'LineStyle', '--', 'Color', 'r', 'LineWidth', 3);");
    print("a.pdf");
    std::vector<HostPicture> pages = {printedPng(), picture("a.pdf")};
    it.run("set(f, 'Renderer', 'zbuffer');");
    pages.push_back(printedPng());
    for (const HostPicture& dashed : pages) {
        int dashes = 0;
        // A dash begins where a red pixel follows another colour. The pattern repeats after 14
        // pixels of the screen, so 768 / 14 gives about 55 dashes on the PNG and the PDF alike.
        for (int x = 1, y = dashed.height / 2; x < dashed.width; ++x)
            dashes += dashed.at(x, y) == red && dashed.at(x - 1, y) != red;
        EXPECT_NEAR(dashes, 8 * 96 / 14, 2);
    }
}

TEST_F(Print, APageHasItsTextsWhereTheWindowHasThem) {
    struct PlacedText {
        std::string text;
        double x, y;  // points
    };
    const auto textsAt = [&](int resolution) {
        hcPrint(it.number("f"), "figure", (folder / "a.svg").c_str(), "svg", resolution);
        std::vector<PlacedText> texts;
        const std::string svg = folder.read("a.svg");
        const std::regex element(R"(<text transform="translate\((\S+) (\S+)\)[^>]*>([^<]*))");
        for (std::sregex_iterator found(svg.begin(), svg.end(), element), end; found != end; ++found)
            texts.push_back({(*found)[3], std::stod((*found)[1]), std::stod((*found)[2])});
        return texts;
    };
    std::string labels;
    for (const std::string label : {"Title", "XLabel", "YLabel", "ZLabel"})
        labels += "set(get(gca, '" + label + "'), 'String', '" + label + "');";
    for (const std::string& scene :
         {"plot(1e4 * (1:9)); " + labels, "plot(1:3); set(gca, 'YScale', 'log'); " + labels,
          "surface(1e4 * [1 2; 3 1]); set(gca, 'View', [-37 30], 'Position', [0.3 0.4 0.4 0.4]); " + labels})
        for (const char* size : {"560 420", "300 220", "250 190"}) {
            it.run("f = figure('PaperPositionMode', 'auto', 'Position', [1 1 " + std::string(size) + "]); " + scene);
            const std::vector<PlacedText> window = textsAt(96), page = textsAt(600);
            ASSERT_EQ(window.size(), page.size()) << scene << size;
            for (size_t i = 0; i < window.size(); ++i) {
                constexpr double rounding = 3;
                EXPECT_EQ(window[i].text, page[i].text) << scene << size;
                EXPECT_NEAR(window[i].x, page[i].x, rounding) << window[i].text << " in " << scene << size;
                EXPECT_NEAR(window[i].y, page[i].y, rounding) << window[i].text << " in " << scene << size;
            }
        }
}

TEST_F(Print, MarginsLimitsBordersAndTitlesKeepTheirSizeInInches) {
    // Sizes in pixels of the screen grow by 150 / 96 on the page. The limits of 128 and 96 become
    // 200 and 150, and a margin of 16 takes 25 from each side, which leaves 150 by 100 in red.
    it.run(
        "f = figure; p = uipanel('BorderType', 'line', 'BorderWidth', 16, 'HighlightColor', 'b', 'Title', 'x');"
        "w = uiflowcontainer(p, 'FlowDirection', 'righttoleft', 'Margin', 32);"
        "g = uigridcontainer(w, 'Margin', 16); uicontainer(g, 'BackgroundColor', 'r');"
        "set(g, 'WidthLimits', [2 128], 'HeightLimits', [96 96]); drawnow");
    const HostPicture before = it.pixels("f");
    print("a.pdf");
    for (const HostPicture& page : {printedPng(), picture("a.pdf")}) EXPECT_NEAR(page.count(red), 150 * 100, 500);
    const HostPicture row = printedPng().part(0, 150, 1200, 1);
    EXPECT_EQ(std::pair(row.count(0x0000ff), row.count(red)), std::pair(2 * 25, 150));
    EXPECT_TRUE(it.pixels("f").pixels == before.pixels);
}

TEST_F(Print, PointsBetweenGapsAreAsLargeAsPixelsOfTheScreen) {
    it.run(
        "f = figure('Color', 'k', 'InvertHardcopy', 'off'); axes('Visible', 'off', 'XLim', [0 5], 'YLim', [0 2]);"
        "line([1 2 3 4], [1 NaN 1 NaN], 'Color', 'w');");
    for (const char* look : {"'Renderer', 'painters'", "'Renderer', 'zbuffer'"}) {
        it.run("set(f, " + std::string(look) + ")");
        // A pixel counts by how much of it is white, so a smoothed point is not lost. A pixel of
        // the screen is 1.56 pixels of the page wide, and the two points together have to cover
        // more than 2 * 1.5.
        double covered = 0;  // in pixels of the page
        for (const uint32_t pixel : printedPng().pixels) covered += (pixel & 0xff) / 255.0;
        EXPECT_GT(covered, 2 * 1.5) << look;
    }
}

TEST_F(Print, TheFigureKeepsItsValuesAndPixels) {
    it.run(figureOfEveryClass);
    it.run(
        "set(f, 'Units', 'normalized', 'Position', [0.1234 0.2 0.4111 0.4]); drawnow;"
        "values = @() {get(f) get(flat) get(solid) get(get(flat, 'Title'))}; values();");
    for (const char* settings : {"'Renderer', 'painters'", "'Renderer', 'zbuffer'", "'Visible', 'off'"}) {
        it.run("set(f, " + std::string(settings) + "); drawnow");
        const HostPicture before = it.pixels("f");
        const std::string values = it.value("values()");
        print("a.pdf");
        EXPECT_GT(printedPng().count(red), 100) << settings;
        EXPECT_EQ(it.value("values()"), values) << settings;
        EXPECT_TRUE(it.pixels("f").pixels == before.pixels) << settings;
    }
}

TEST_F(Print, LeavesNoFileWhenItCannotDraw) {
    const std::string command = "print '" + folder / "a.pdf'", start = "Cannot write '" + folder / "a.pdf': ";
    // Printing calls the resize function, which here deletes the figure in the middle of the work.
    it.run("f = figure; axes; drawnow; set(f, 'ResizeFcn', 'delete(f)');");
    EXPECT_EQ(it.errorOf(command), (HostError{"ZEVRA:print:CannotWrite", start + "The figure was deleted"}));
    it.run("f = figure('PaperPosition', [0 0 1e-9 1]);");
    EXPECT_EQ(it.errorOf(command).identifier, "ZEVRA:print:CannotWrite");
    EXPECT_EQ(it.errorOf("print a.doc").identifier, "ZEVRA:print:BadFormat");
    EXPECT_EQ(it.errorOf("print -dpng").identifier, "ZEVRA:print:NoFileName");
    EXPECT_EQ(folder.fileCount(), 0);

    // The resize function removes itself first, so that it runs once, and then tries to print
    // while the outer print is at work. That inner print has to fail without harm to the outer
    // one, so outer.pdf is the single file. Quotes are doubled for each level of strings.
    it.run("f = figure; drawnow; refused = 0; path = '" + folder / "a.pdf';" +
           "set(f, 'ResizeFcn', 'set(f, ''ResizeFcn'', ''''); try; print(path); catch; refused = 1; end');");
    print("outer.pdf");
    EXPECT_EQ(std::pair(it.number("refused"), folder.fileCount()), std::pair(1.0, 1L));
}

TEST_F(Print, TextsInPanelsContrastWithThem) {
    // The line is white and turns black where the panel behind it is light. The panel 'k' has the
    // colour of the figure, and the line on it comes out black, as on bare paper.
    constexpr struct {
        const char* panel;
        uint32_t line;
    } cases[] = {{"[0.9 0.9 0.9]", black}, {"[0 0 0.4]", white}, {"'k'", black}};
    it.run(
        "f = figure('Color', 'k'); p = uipanel('Parent', f, 'Position', [0 0 1 1]); axes('Parent', p, 'Position', "
        "[0 0 1 1], 'Visible', 'off', 'XLim', [0 1], 'YLim', [0 1]); line([0 1], [0.5 0.5], 'Color', 'w', "
        "'LineWidth', 20)");
    for (const auto& c : cases) {
        it.run("set(p, 'BackgroundColor', " + std::string(c.panel) + ")");
        EXPECT_TRUE(isNearly(printedPng().at(600, 450), c.line)) << c.panel;
    }
}

TEST_F(Print, LinesInATransformContrastWithThePage) {  // the turned patch would hide a line if it were turned twice
    // The matrix turns by 90 degrees: x, y goes to -y, x. The line from 0, 4 to 0, 8 then lies at
    // x = -8 to -4 on the paper, and the other at x = 4 to 8 on the patch that is not turned.
    it.run(
        "f = figure('Color', 'k'); axes('Position', [0 0 1 1], 'Visible', 'off', 'XLim', [-10 10], 'YLim', [-10 10]);"
        "patch([4 8 8 4], [-2 -2 2 2], 'b'); turned = qvtransform('Matrix', [0 -1 0 0; 1 0 0 0; 0 0 1 0; 0 0 0 1]);"
        "patch([4 8 8 4], [-2 -2 2 2], 'b', 'Parent', turned);"
        "line([0 0], [4 8], 'Color', 'w', 'LineWidth', 20, 'Parent', turned);"
        "line([0 0], [-8 -4], 'Color', 'w', 'LineWidth', 20, 'Parent', turned);");
    const HostPicture page = printedPng();
    EXPECT_TRUE(isNearly(page.at(240, 450), black));
    EXPECT_TRUE(isNearly(page.at(960, 450), white)) << "on a face outside the transform";
}
