// The places of nested containers, which are computed once while a figure is drawn.
#include "include/property_access.h"
#include "include/ui_objects.h"
#include "platform/core/pass_memory.h"
#include "tests/ui/containers/container_test.h"

namespace {

// Checks that places remembered during a pass are dropped as soon as something they depend on
// changes. SetUp nests three containers, so a change to the figure or the outer panel has to reach
// the innermost one through two parents. Each test hands its changes to expectToFollow, which
// reads the place before and after the change within one pass, then once more when that pass is
// over.
class ContainerPlaces : public ContainerTest {
protected:
    void SetUp() override {
        ContainerTest::SetUp();
        it.run(
            "outer = uipanel(f, 'Title', 'Outer', 'TitlePosition', 'leftbottom', 'Position', [0.1 0.1 0.8 0.8]);"
            "middle = uipanel(outer, 'Units', 'points', 'Position', [9 9 90 60]);"
            "inner = uicontainer(middle, 'Position', [0.25 0.25 0.5 0.5]); other = uipanel(f); drawnow");
    }
    // Changes something during a pass that knows the places already, and reads the innermost one in the same pass.
    template <class Change>
    void expectToFollow(const Change& change, const std::string& what) {
        GObject_tag* inner = object("inner");
        zkrect before, during;
        {
            const PassMemory pass(PassMemory::on);
            // The rectangle is copied, so the later read in this pass cannot alter the value to
            // compare with. This read also makes the place known before the change.
            before = *getUiContainerInnerPixelPosition(inner);
            change();
            during = *getUiContainerInnerPixelPosition(inner);
        }
        EXPECT_NE(during, before) << what;
        EXPECT_EQ(during, *getUiContainerInnerPixelPosition(inner)) << what;
    }
};

// The scripts build on each other: nothing is undone between them, so each must move the inner
// container from where the previous one left it. The resolution matters because middle is measured
// in points.
TEST_F(ContainerPlaces, FollowWhatUserCodeChangesWhileTheyAreInUse) {
    it.run("resolution = get(0, 'ScreenPixelsPerInch');");
    for (const char* script : {
             "set(outer, 'Position', [0.2 0.2 0.7 0.7])",
             "set(outer, 'BorderWidth', 7)",
             "set(outer, 'BorderType', 'none')",
             "set(outer, 'FontSize', 30)",
             "set(outer, 'Title', {'two', 'lines'})",
             "set(outer, 'TitlePosition', 'lefttop')",
             "set(f, 'Position', [10 10 400 250])",
             "post(f, 'resize', [350 220]); drawnow",
             "set(0, 'ScreenPixelsPerInch', 2 * resolution)",
             "set(middle, 'Parent', other)",
             "set(middle, 'Parent', f)",
         })
        expectToFollow([&] { it.run(script); }, script);
    // The resolution belongs to the root, which outlives the figures that TearDown deletes.
    it.run("set(0, 'ScreenPixelsPerInch', resolution)");
}

TEST_F(ContainerPlaces, FollowWhatTheLibraryItselfSets) {
    GObject_tag* outer = object("outer");
    const zevraRect moved = {0.3, 0.3, 0.5, 0.5};
    expectToFollow([&] { goSetPointer(outer, "Position", const_cast<zevraRect*>(&moved)); }, "Position");
    expectToFollow([&] { goSetInt(outer, "BorderWidth", 5); }, "BorderWidth");
}

}  // namespace
