// jplace, in frames without a window.
#include "platform/java/host_values.h"
#include "tests/support/in_frame.h"

namespace {

constexpr uint32_t red = 0xff0000;

// Starts with the red component `part`.
struct Placed : InFrame {
    // Makes the figure blue, so that red can come from the component alone. 16711680 is 0xff0000,
    // the same number as the red searched for in the pixels.
    void SetUp() override {
        InFrame::SetUp();
        it.run("part = jnew('javax.swing.JPanel'); set(f, 'Color', 'b');");
        static java::Method setBackground("java/awt/Component", "setBackground", "(Ljava/awt/Color;)V");
        setBackground(javaOf("part").get(), {javaOf("jnew('java.awt.Color', 16711680)")});
    }
    java::Ref javaOf(const std::string& expression) { return java::Ref(qJava2jObject(it.array(expression))); }

    // What is red in a figure, as a Position in pixels; empty if nothing is.
    std::vector<int> redPart(const std::string& figure = "f") {
        it.run("drawnow");
        const HostPicture picture = it.pixels(figure);
        // The first red pixel in row order is the top left corner. The run of red in its row gives
        // the width, and the count of red divided by that the height, which holds for a single
        // full rectangle. In a figure 300 pixels high, a top row of 150 and a height of 100 give
        // 300 - 150 - 100 + 1 = 51 from the bottom.
        const auto first = std::ranges::find(picture.pixels, red);
        if (first == picture.pixels.end()) return {};
        const int index = int(first - picture.pixels.begin()), left = index % picture.width;
        const int width = int(std::count(first, first + (picture.width - left), red));
        const int height = picture.count(red) / width;
        return {left + 1, picture.height - index / picture.width - height + 1, width, height};
    }
};

TEST_F(Placed, FollowsItsContainer) {
    // The steps build on each other. A position in the container is added to the container's own,
    // both counted from 1: 101 + 11 - 1 = 111 and 51 + 21 - 1 = 71. The margin of 25 leaves 350 by
    // 300 of the 400 by 350 figure.
    it.run("outer = uicontainer(f, 'Units', 'pixels', 'Position', [101 51 200 100]); c = jplace(part, outer);");
    const struct {
        const char* change;
        std::vector<int> place;
    } steps[] = {
        {"", {101, 51, 200, 100}},
        {"set(c, 'Units', 'pixels', 'Position', [11 21 30 40])", {111, 71, 30, 40}},
        {"set(outer, 'Position', [1 1 200 100])", {11, 21, 30, 40}},
        {"set(f, 'Position', [101 201 400 350])", {11, 21, 30, 40}},
        {"set(outer, 'Visible', 'off')", {}},
        {"set(outer, 'Visible', 'on'); set(c, 'Visible', 'off')", {}},
        {"set(c, 'Visible', 'on')", {11, 21, 30, 40}},
        {"set(c, 'Parent', uigridcontainer(f, 'Margin', 25))", {26, 26, 350, 300}},
        {"delete(get(c, 'Parent'))", {}},
    };
    for (const auto& step : steps) {
        it.run(step.change);
        EXPECT_EQ(redPart(), step.place) << step.change;
    }
}

TEST_F(Placed, MovesToAnotherFigureOrContainer) {
    it.run("c = jplace(part); g = figure('Position', [1 1 50 60]); set(c, 'Parent', g)");
    EXPECT_EQ(redPart("f"), std::vector<int>{});
    EXPECT_EQ(redPart("g"), (std::vector{1, 1, 50, 60}));
    // The part is placed in f while c is still in g, so deleting g must not take it out of f.
    it.run("jplace(part, f); delete(g)");
    EXPECT_EQ(redPart("f"), (std::vector{1, 1, 400, 300}));
}

TEST_F(Placed, HasAPrintImage) {
    it.run("c = jplace(part); set(c, 'Units', 'pixels', 'Position', [1 1 3 2]);");
    EXPECT_EQ(printImageOf("c").drawnWith({{red, '#'}}), "###\n###\n");
    EXPECT_EQ(printImageOf("uijavacontainer(f)").width, 0);
}

TEST_F(Placed, RefusesWhatCannotBePlaced) {
    it.run("feature('JavaFrames', 0); native = figure; a = axes('Parent', f);");
    const std::pair<const char*, const char*> cases[] = {
        {"jplace(3)", "ZEVRA:jplace:BadComponent"},
        {"jplace(jnew('java.lang.Object'), f)", "ZEVRA:jplace:BadComponent"},
        {"jplace(part, native)", "ZEVRA:jplace:BadParent"},
        {"jplace(part, 'f')", "ZEVRA:jplace:BadParent"},
        {"jplace(part, 0)", "ZEVRA:jplace:BadParent"},
        {"jplace(part, a)", "ZEVRA:Uicontainer:InvalidParent"},
    };
    for (const auto& [script, identifier] : cases) EXPECT_EQ(it.errorOf(script).identifier, identifier) << script;
    // The figure is deleted by a create function, while jplace is still at work.
    it.run("set(f, 'DefaultQvjavacomponentCreateFcn', 'delete(f)'); jplace(part, f); drawnow");
}

}  // namespace
