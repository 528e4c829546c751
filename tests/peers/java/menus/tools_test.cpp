// Tool bars and tools in Java frames without a window.
#include "figure/window/native_record.h"
#include "tests/peers/java/menus/swing_bars.h"
#include "tests/support/in_frame.h"

namespace {

// Builds tool bars and the four kinds of tools by script, commits them with drawnow and checks
// their Swing components, stored states and callbacks. SetUp puts the bar b into the figure f and
// defines note, which makes callbacks that append a word to seen; seenAfter clears seen, runs a
// script and returns the words in the order they came. A split tool is a box with two buttons, and
// buttonOf picks the first, so that one test can serve every kind.
constexpr const char* allTools[] = {"uipushtool", "uitoggletool", "uisplittool", "uitogglesplittool"};

struct JavaTools : InFrame {
    void SetUp() override {
        InFrame::SetUp();
        // note('on') gives the text "seen = [seen 'on '];", so a result such as 'off click ' shows
        // both which callbacks ran and their order.
        it.run("seen = ''; b = uitoolbar(f); note = @(word) ['seen = [seen ''' word ' ''];'];");
    }
    // Commits first, because a new tool has no component until then.
    java::Ref componentOf(const std::string& object) {
        it.run("drawnow");
        return swing::componentOf(objectOf(object));
    }
    java::Ref buttonOf(const std::string& tool) {
        const java::Ref component = componentOf(tool);
        return swing::is(component, "javax/swing/Box") ? swing::childOf(component, 0) : component;
    }
    std::string bar() { return swing::entriesOf(componentOf("b")); }
    // Any entry can stand for its whole drop-down: the parent's children are listed, including the
    // entry itself.
    std::string dropDownAround(const std::string& entry) {
        return swing::entriesOf(swing::ask(componentOf(entry), "getParent", "()Ljava/awt/Container;").object);
    }
    std::string seenAfter(const std::string& script) {
        it.run("seen = ''; " + script + "; drawnow");
        return it.value("seen");
    }
};

TEST_F(JavaTools, TheBarAndItsToolsComeAtTheNextCommit) {
    swing::Calls calls({"Tool", "initializePeer"});
    it.run(
        "uipushtool(b, 'TooltipString', 'p', 'Enable', 'off'); uitoggletool(b, 'TooltipString', 't', 'State', 'on');"
        "uisplittool(b, 'TooltipString', 's', 'Separator', 'on'); uitogglesplittool(b, 'Visible', 'off');");
    EXPECT_EQ(calls.take(), "");
    it.run("drawnow");
    // The blank in front lets the repeated text match the line that Calls joins with blanks.
    const std::string tool = " initializePeerProperty addToolbutton";
    // The hidden fourth tool gets a peer too, although it is missing from the entries below.
    EXPECT_EQ(calls.take(), "setToolbarVisible addToolbar" + tool + tool + tool + tool);
    // p is disabled, t is pressed, and s appears twice because each of its two buttons has the
    // same tool tip.
    EXPECT_EQ(bar(), "(p) t* | {s s}");
    EXPECT_EQ(it.value("get(f, 'Position')"), "[101 201 400 300]");
    it.run("set(b, 'Visible', 'off')");
    EXPECT_FALSE(swing::ask(componentOf("b"), "isVisible", "()Z").toBool());
}

TEST_F(JavaTools, ChangesReachEveryKindOfTool) {
    for (const std::string kind : allTools) {
        SCOPED_TRACE(kind);
        it.run("t = " + kind +
               "(b); drawnow; set(t, 'TooltipString', 'x', 'Separator', 'on', 'Enable', 'off');"
               "set(t, 'CData', ones(5, 7, 3));");
        // In a split tool the box and both buttons are disabled, hence the nested parentheses.
        EXPECT_EQ(bar(), kind.find("split") == kind.npos ? "| (x)" : "| ({(x) (x)})");
        // CData of 5 rows and 7 columns must become an icon 7 wide and 5 high.
        const java::Ref icon = swing::ask(buttonOf("t"), "getIcon", "()Ljavax/swing/Icon;").object;
        EXPECT_EQ(swing::ask(icon, "getIconWidth", "()I").toInt(), 7);
        EXPECT_EQ(swing::ask(icon, "getIconHeight", "()I").toInt(), 5);
        it.run("set(t, 'CData', [], 'TooltipString', '', 'Visible', 'off');");
        EXPECT_FALSE(swing::ask(buttonOf("t"), "getIcon", "()Ljavax/swing/Icon;").object);
        EXPECT_EQ(swing::labelOf(buttonOf("t")), "");
        // The separator has to vanish together with its tool, or a bar would remain in the line.
        EXPECT_EQ(bar(), "");
        it.run("delete(t)");
    }
}

TEST_F(JavaTools, AClickStoresStateAndSendsNothingBack) {
    for (const std::string kind : {"uitoggletool", "uitogglesplittool"}) {
        SCOPED_TRACE(kind);
        it.run("t = " + kind +
               "(b, 'OnCallback', note('on'), 'OffCallback', note('off'), 'ClickedCallback', note('click'));");
        // The callback depends on the change of State, not on a button. The drawnow in seenAfter
        // then makes the peer, before the recording starts.
        EXPECT_EQ(seenAfter("set(t, 'State', 'on')"), "'on '") << "before the tool has a peer";
        swing::Calls calls({"setState"});
        // The tool was on, so the click turns it off: first OffCallback, then ClickedCallback.
        EXPECT_EQ(seenAfter("post(t, 'action')"), "'off click '");
        EXPECT_EQ(seenAfter("post(t, 'action')"), "'on click '");
        // The button has already switched itself on a click, so its state is not sent to it again.
        EXPECT_EQ(calls.take(), "");
        EXPECT_EQ(seenAfter("set(t, 'State', 'off')"), "'off '");
        // A change by the program does have to reach the button, and with exactly one call.
        EXPECT_EQ(calls.take(), "setState");
        EXPECT_EQ(seenAfter("set(t, 'Enable', 'off'); post(t, 'action')"), "''");

        // The tool is off, the click turns it on, and the callback sets it off again while the
        // click is still being handled. The button must end up released as well.
        it.run("set(t, 'Enable', 'on', 'OnCallback', 'set(t, ''State'', ''off'')'); post(t, 'action');");
        EXPECT_FALSE(swing::ask(buttonOf("t"), "isSelected", "()Z").toBool()) << "the callback's State counts";
    }
}

TEST_F(JavaTools, ADropDownHoldsMenusAndTools) {
    for (const std::string kind : {"uisplittool", "uitogglesplittool"}) {
        SCOPED_TRACE(kind);
        // The callback adds a menu with a child each time the drop-down opens, to show that
        // entries made at the last moment are included.
        it.run("s = " + kind +
               "(b, 'Callback', 'uimenu(uimenu(s, ''Label'', ''new''), ''Label'', ''deep'');');"
               "p = uipushtool(s, 'TooltipString', 'p', 'ClickedCallback', note('p')); t = uitoggletool(s, "
               "'TooltipString', 't');"
               "m = uimenu(s, 'Label', 'm', 'Callback', note('m'));");
        EXPECT_EQ(dropDownAround("p"), "p t m");
        EXPECT_FALSE(figureNativeRecord(objectOf("f"))->menuRebuildDeferred) << "or every commit would rebuild";
        swing::Calls calls({"addMenu", "showMenu"});
        it.run("post(s, 'key', 'downarrow'); drawnow");
        // The two calls of addMenu are for new and deep. They precede showMenu, so the callback
        // has run before the list appears.
        EXPECT_EQ(calls.take(), "addMenu addMenu showMenu");
        EXPECT_EQ(dropDownAround("p"), "p t m new[deep]");
        // t has no callback and adds no word; its click shows in State instead.
        EXPECT_EQ(seenAfter("post(p, 'action'); post(m, 'action'); post(t, 'action')"), "'p m '");
        EXPECT_EQ(it.value("get(t, 'State')"), "'on'");

        it.run("set(t, 'Parent', b); delete(p);");
        EXPECT_EQ(dropDownAround("m"), "m new[deep]");
        it.run("delete(s)");
        // t left the drop-down for the bar before s was deleted, so it survives and keeps its
        // pressed state.
        EXPECT_EQ(bar(), "t*");
        it.run("delete(t)");
    }
}

TEST_F(JavaTools, CallbacksMayDeleteTheirToolOrFigure) {
    const struct {
        // A split tool opens its list with the down arrow, so its case replaces the default
        // action.
        std::string kind, callback, input = "'action'";
    } cases[] = {
        {"uipushtool", "ClickedCallback"},
        {"uitoggletool", "OnCallback"},
        {"uitogglesplittool", "OnCallback"},
        {"uisplittool", "Callback", "'key', 'downarrow'"},
    };
    for (const auto& c : cases)
        for (const std::string doomed : {"t", "row", "g"}) {
            SCOPED_TRACE(c.kind + " deletes " + doomed);
            // For the toggle tools, "late" would come from a ClickedCallback that runs after
            // OnCallback has deleted the tool. For the push tool the second set replaces that
            // note. Deleting the row or the figure takes t with it.
            it.run("g = figure; row = uitoolbar(g); t = " + c.kind +
                   "(row, 'ClickedCallback', note('late'));"
                   "set(t, '" +
                   c.callback + "', 'delete(" + doomed + ")');");
            EXPECT_EQ(seenAfter("post(t, " + c.input + ")"), "''");
            EXPECT_EQ(it.number("ishandle(t)"), 0);
        }
}

}  // namespace
