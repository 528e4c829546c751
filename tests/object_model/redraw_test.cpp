// Which objects a redraw request reaches, and that drawing survives listeners that interfere.
#include "bridges/dictionary_bridge.h"
#include "include/internal/figure_services.h"
#include "tests/bridges/listening.h"
#include "tests/object_model/test_classes.h"

// Each of the 16 rounds pairs an erase mode with a victim and deletes the victim from inside the
// notice that the line's PixelBounds were set. The figure and the axes hold the line itself, so
// deleting them takes away the very object whose bounds are being reported.
TEST(Redraw, SurvivesAListenerOfBoundsThatDeletes) {
    TestHost& it = objectHost();
    for (const char* mode : {"normal", "background", "xor", "none"})
        for (const char* victim : {"f", "a", "h", "other"}) {
            it.run("f = figure('Position', [1 1 200 200]); a = axes; h = line([1 9], [5 5], 'EraseMode', '" +
                   std::string(mode) + "'); other = line([1 2], [2 3]); drawnow");
            const QBInterfaceRef line(objectOf("h")->qbi);
            // The victim is looked up each time the listener runs. If the event comes again after
            // the object is gone, objectOf gives null and nothing is deleted twice.
            FunctionListener deletes([&](QBEvent&) {
                if (GObject_tag* object = objectOf(victim)) qbdDestroyObject(object);
            });
            line.get()->addListener(line.get()->getProperty("PixelBounds"), QBPropInfo::propertyPostSetEvent(),
                                    &deletes);
            it.run("set(h, 'LineWidth', 9); drawnow");
            // A victim that is still a handle would mean that the listener never ran, and the
            // round would have shown nothing.
            EXPECT_EQ(it.value("ishandle(" + std::string(victim) + ")"), "false") << mode;
            // Deleting "a", "h" or "other" leaves the figure standing, while "f" is already gone,
            // hence the question first.
            it.run("if ishandle(f), delete(f), end");
        }
}

// The same interference with the 'zbuffer' renderer. Here a text gets new bounds from a longer
// string, instead of a line from its width.
TEST(Redraw, SurvivesThemInTheDepthBuffer) {
    TestHost& it = objectHost();
    for (const char* victim : {"f", "a", "h"}) {
        it.run("f = figure('Renderer', 'zbuffer'); a = axes; h = text(0, 0, 'short'); drawnow");
        const QBInterfaceRef text(objectOf("h")->qbi);
        FunctionListener deletes([&](QBEvent&) {
            if (GObject_tag* object = objectOf(victim)) qbdDestroyObject(object);
        });
        text.get()->addListener(text.get()->getProperty("PixelBounds"), QBPropInfo::propertyPostSetEvent(), &deletes);
        it.run("set(h, 'String', 'much longer'); drawnow");
        EXPECT_EQ(it.value("ishandle(" + std::string(victim) + ")"), "false");
        it.run("if ishandle(f), delete(f), end");
    }
}

TEST(Redraw, OfTheRootReachesEveryFigure) {
    TestHost& it = objectHost();
    // drawnow comes before reset(0), so that exposes left from making the figures are not taken
    // for those the reset asks for.
    it.run("f = figure; g = figure; drawnow; reset(0)");
    for (const char* figure : {"f", "g"}) EXPECT_TRUE(wm_IsExposePending(gf_window(objectOf(figure)))) << figure;
    it.run("delete([f g])");
}

// An erase too many or too few shows as a missing line or as a stale one.
TEST(Redraw, KeepsAnimatedObjectsWhole) {
    TestHost& it = objectHost();
    it.run(
        "f = figure('Position', [1 1 100 100], 'Color', 'k'); a = axes('Position', [0 0 1 1], 'Visible', 'off',"
        "'XLim', [0 10], 'YLim', [0 10]); h = line([1 9], [5 5], 'EraseMode', 'xor', 'Color', 'w', 'Marker', 'square');"
        "g = line([1 9], [8 8], 'EraseMode', 'xor', 'Color', 'w'); drawnow");
    for (const char* change : {
             "set(h, 'YData', [3 3], 'Tag', 5)",  // an error after the first change
             "set(h, 'YData', [4 4])",
             "set(a, 'YLim', [0 11])",
             "set(a, 'Children', flipud(get(a, 'Children')))",
         }) {
        // errorOf is used instead of run because the first change ends in an error. The changes
        // add up: the axes limits change while h lies at 4, where the second change put it.
        it.errorOf(change);
        const std::vector<uint32_t> changed = it.pixels("f").pixels;
        // Drawing once in blue and then going back to black makes the whole figure be painted
        // afresh. The pixels taken before, after the change alone, must equal that fresh picture.
        it.run("set(f, 'Color', 'b'); drawnow; set(f, 'Color', 'k')");
        EXPECT_TRUE(changed == it.pixels("f").pixels) << change;
    }
    it.run("delete(f)");
}
