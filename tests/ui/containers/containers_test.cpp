// The five container classes through their commands.
#include "include/internal/ui_containers.h"
#include "tests/ui/containers/container_test.h"

namespace {

using Containers = ContainerTest;
// Drives the container classes by script and checks the values read back, the errors, the computed
// rectangles and the painted pixels. Tests that hold for every class loop over these command
// names, and the others pick the class whose behaviour they need. All of them start from the black
// figure f of the fixture, so a pixel of 0 means that nothing covers the figure there.
const std::string commands[] = {"uicontainer", "uipanel", "uiflowcontainer", "uigridcontainer", "uijavacontainer"};
constexpr uint32_t red = 0xff0000, green = 0x00ff00, blue = 0x0000ff;

// For each class this reads the defaults, changes some of them, copies the container and only then
// resets the original. The copy must keep the changed values and its axes, while the original gets
// its colour back.
TEST_F(Containers, AreCreatedReadResetAndCopied) {
    for (const std::string& command : commands) {
        SCOPED_TRACE(command);
        it.run("c = " + command + "; all = get(c); choices = set(c);");
        EXPECT_EQ(it.value("{all.Parent == f, all.Units, all.Position, all.Clipping}"),
                  "{true 'normalized' [0 0 1 1] 'on'}");
        EXPECT_EQ(it.value("all.BackgroundColor"), it.value("get(0, 'FactoryUicontrolBackgroundColor')"));
        EXPECT_EQ(dqFindField(it.array("all"), "JavaFrame"), -1) << "it is hidden";
        it.run(
            "set(c, 'Units', 'pixels', 'Position', [5 6 70 80], 'BackgroundColor', 'none'); axes('Parent', c);"
            "d = copyobj(c, f); reset(c); drawnow");
        EXPECT_EQ(it.value("get(d, {'Position', 'BackgroundColor'})"), "{[5 6 70 80] 'none'}");
        EXPECT_EQ(it.value("get(get(d, 'Children'), 'Type')"), "'axes'");
        // A reset leaves the position alone and takes back only the colour.
        EXPECT_EQ(it.value("get(c, {'Position', 'BackgroundColor'})"), it.value("{[5 6 70 80], all.BackgroundColor}"));
        // The object deletes itself while it is being created, so the command has no handle to
        // return and gives an empty array.
        EXPECT_EQ(it.value(command + "('CreateFcn', 'delete(gcbo)')"), "[]");
    }
    EXPECT_EQ(it.takeWarnings(), std::vector<HostError>{});
}

// A string, a row cell, a column cell and an empty string must each come back in the same form,
// not converted to one common form.
TEST_F(Containers, GiveTheirTitleBackAsItWasGiven) {
    for (const std::string title : {"'abc'", "{'abc'}", "{'a'; 'bc'}", "''"})
        EXPECT_EQ(it.value("get(uipanel('Title', " + title + "), 'Title')"), title);
}

TEST_F(Containers, MayLoseTheirFigureWhileTheyAreDeleted) {
    for (const std::string& command : commands) {
        // Deleting c runs its DeleteFcn, which deletes the figure around it while the deletion of
        // c is still under way.
        it.run("g = figure; c = " + command + "(g, 'DeleteFcn', 'delete(g)');");
        it.run("inside = uipanel(c, 'Title', 'x'); uicontrol(inside); uitable(c); drawnow; delete(c)");
        EXPECT_EQ(it.value("get(0, 'Children') == f"), "true") << command;
    }
}

TEST_F(Containers, RefuseBadInput) {
    // Three of these are direct children of f: c, g and a. The panel inside belongs to c, which is
    // why the count at the end is 3 and why moving c into inside would form a loop.
    it.run("c = uicontainer; inside = uipanel(c); g = uigridcontainer; a = axes;");
    const std::pair<const char*, HostError> cases[] = {
        {"uipanel(a)",
         {"ZEVRA:Uicontainer:InvalidParent", "Parent handle must be a figure or uicontainer or uibuttongroup."}},
        {"uipanel({1})",
         {"ZEVRA:Uicontainer:InvalidInputArgument", "Arguments may only include parent handle and param/value pairs"}},
        {"set(c, 'Parent', inside)",
         {"ZEVRA:Uicontainer:InvalidParent",
          "You are trying to set the parent property to a descendant child object."}},
        {"set(g, 'GridSize', [1 2 3])", {"ZEVRA:UIGRIDCONTAINER:GridSize", "Grid Layout Matrix must be a 1x2 matrix"}},
        {"set(g, 'VerticalWeight', [1; 2])",
         {"ZEVRA:UIGRIDCONTAINER:GridSize", "Grid Layout Matrix must be a 1xN matrix"}},
        {"set(g, 'Margin', 0)",
         {"ZEVRA:qv:set_chck:ExpectedFinitePositive", "Value must be finite and greater than zero"}},
        {"set(inside, 'TitleHandle', a)", {"ZEVRA:Uipanel:InvalidTitle", "Title must be an existing uicontrol."}},
    };
    for (const auto& [script, error] : cases) EXPECT_EQ(it.errorOf(script), error) << script;
    // For these it matters only that there is an error, not how it is worded.
    for (const char* script : {"uipanel(f, f)", "uipanel('Position', [0 0 NaN 1])", "uipanel('BorderWidth', -1)",
                               "uijavacontainer('JavaPeer', 3)"})
        EXPECT_NE(it.errorOf(script).text, "") << script;
    EXPECT_EQ(dqCount(it.array("get(f, 'Children')")), 3) << "no half-made object stays";
}

TEST_F(Containers, ListTheirOwnPropertiesFirst) {
    const std::string listing = it.printed("get(uipanel)");
    EXPECT_LT(listing.find("TitlePosition"), listing.find("BackgroundColor"));
    EXPECT_LT(listing.find("BackgroundColor"), listing.find("BeingDeleted"));
    // find returns npos, the largest value, for a missing name, so the comparison above would hold
    // even if BeingDeleted were not listed.
    EXPECT_NE(listing.find("BeingDeleted"), std::string::npos);
}

// Panel p spans 10 to 118 across and 122 to 180 down, since script positions start at 1 and count
// from the bottom of the 200 pixel figure. Its border takes 4 pixels on each side, twice the
// BorderWidth, which leaves an inside of 100 by 50. There c starts halfway, at 14 + 50 = 64, and
// is 75 wide, so it ends at 139, beyond the panel.
TEST_F(Containers, PlaceChildrenInsideTheBorder) {
    it.run(
        "p = uipanel(f, 'Units', 'pixels', 'Position', [11 21 108 58], 'BorderWidth', 2);"
        "c = uicontainer(p, 'Position', [0.5 0 0.75 1]); d = uicontainer(c);");
    EXPECT_EQ(*getUiContainerInnerPixelPosition(object("p")), (zkrect{126, 14, 176, 114}));
    EXPECT_EQ(it.value("getpixelposition(d, 1)"), "[65 25 75 50]");
    zkrect shown = *getUiContainerPixelPosition(object("d"));
    clipRectToUiContainers(object("d"), &shown);
    // The right edge is cut from 139 to 118, the outer edge of p and not the inner one at 114.
    EXPECT_EQ(shown, (zkrect{126, 64, 176, 118}));
    it.run("set(c, 'Units', 'pixels')");
    // In pixels the position counts from the inside of p: half of 100 pixels, plus 1.
    EXPECT_EQ(it.value("get(c, 'Position')"), "[51 1 75 50]");
}

// The red container covers 10 to 110 across and 110 to 190 down. The green one takes its left
// half, so 50 by 80 pixels stay red. Its margin of 10 keeps x = 12 green, while x = 35 lies in the
// blue axes.
TEST_F(Containers, ArePaintedWithTheirAxesByEveryRenderer) {
    for (const std::string renderer : {"painters", "zbuffer"}) {
        SCOPED_TRACE(renderer);
        // The figure is emptied first because both renderers use the same one.
        it.run("delete(get(f, 'Children')); set(f, 'Renderer', '" + renderer +
               "');"
               "c = uicontainer(f, 'Units', 'pixels', 'Position', [11 11 100 80], 'BackgroundColor', 'r');"
               "w = uiflowcontainer(c, 'Position', [0 0 0.5 1], 'BackgroundColor', 'g', 'Margin', 10);"
               "d = uicontainer(w); a = axes('Parent', d, 'Position', [0 0 1 1], 'Color', 'b'); drawnow");
        HostPicture picture = it.pixels("f");
        EXPECT_EQ(picture.count(red), 50 * 80);
        EXPECT_EQ(picture.at(12, 150), green);
        EXPECT_EQ(picture.at(35, 150), blue);

        it.run("set(c, 'Position', [161 11 100 80]); drawnow");  // a move sends no event
        picture = it.pixels("f");
        EXPECT_EQ(picture.at(35, 150), 0u);
        // The move is 150 pixels to the right, so the blue point at 35 is now at 185.
        EXPECT_EQ(picture.at(185, 150), blue);
        it.run("set(c, 'Visible', 'off'); drawnow");
        EXPECT_EQ(it.pixels("f").count(0), 300 * 200);
    }
}

// Everything is drawn once while visible and then hidden through the panel alone. Selection
// handles and the xor line must vanish with it, leaving all 300 * 200 pixels black.
TEST_F(Containers, HideTheHandlesAndAnimatedObjectsInsideThem) {
    it.run(
        "p = uipanel(f); uicontrol(p, 'Selected', 'on'); a = axes('Parent', p, 'Selected', 'on');"
        "line([0 1], [0 1], 'Parent', a, 'EraseMode', 'xor'); drawnow; set(p, 'Visible', 'off'); drawnow");
    EXPECT_EQ(it.pixels("f").count(0), 300 * 200);
}

// No picture is compared; the point is that drawing gets to its end. Sizes such as 1e300 do not
// fit in an int, and the grid of one pixel has no room for its margins, let alone for its
// children.
TEST_F(Containers, DrawExtremeValuesHarmlessly) {
    for (const std::string renderer : {"painters", "zbuffer"})
        it.run(
            "set(f, 'Renderer', '" + renderer +
            "');"
            "p = uipanel(f, 'Position', [-1e300 0 1e300 1e300], 'BorderWidth', 1e300, 'Title', 'x'); axes('Parent', p);"
            "uipanel(uipanel(p, 'Position', [1e300 1e300 1e300 1e300]), 'Position', [1e300 0 1 1]);"
            "g = uigridcontainer(f, 'Units', 'pixels', 'Position', [1 1 1 1], 'GridSize', [1e300 1e300], 'Margin', "
            "1e300);"
            "axes('Parent', g); axes('Parent', uipanel(g, 'FontUnits', 'normalized', 'Title', 'x')); drawnow");
}

}  // namespace
