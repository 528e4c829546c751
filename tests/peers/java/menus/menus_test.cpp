// Menus and context menus in Java frames without a window.
#include "tests/peers/java/menus/swing_bars.h"
#include "tests/support/in_frame.h"

namespace {

// Runs menu commands in the interpreter and compares the Swing components they lead to with a line
// such as "M[a | (b)]". Each test starts with the figure f and one menu m in its bar. Most post an
// action through choose, which runs callbacks and lets a menu make its items, and then read the
// bar with bar or a single component with ask. Some also record the calls that peers receive, to
// check when and in which order they are made.
struct JavaMenus : InFrame {
    void SetUp() override {
        InFrame::SetUp();
        it.run("seen = ''; m = uimenu(f, 'Label', '&M');");
    }
    // The drawnow commits waiting changes before the components are read, so a test may set a
    // property and compare at once.
    std::string bar() {
        it.run("drawnow");
        return swing::entriesOf(swing::menuBarOf(windowOf("f")));
    }
    // Runs no drawnow itself: the context menu must already have been shown by a script, because
    // showing it is what makes its items.
    std::string popup(const std::string& menu) { return swing::entriesOf(swing::componentOf(objectOf(menu))); }
    void choose(const std::string& menu) { it.run("post(" + menu + ", 'action'); drawnow"); }
    java::Value ask(const std::string& menu, const char* name, const char* signature) {
        return swing::ask(swing::componentOf(objectOf(menu)), name, signature);
    }
    // KeyStroke.toString gives a form such as "ctrl pressed K". Without an accelerator the stroke
    // is null and the text is expected to be empty.
    std::string acceleratorOf(const std::string& menu) {
        const java::Ref stroke = ask(menu, "getAccelerator", "()Ljavax/swing/KeyStroke;").object;
        return swing::textOf(stroke, "toString");
    }
};

TEST_F(JavaMenus, ItemsGetPeersAfterTheCallbackOfTheirMenu) {
    it.run(
        "a = uimenu(m, 'Label', 'a'); uimenu(a, 'Label', 'deep'); leaf = uimenu(f, 'Label', 'L');"
        "set(m, 'Callback', 'uimenu(m, ''Label'', ''new'', ''Separator'', ''on'', ''Enable'', ''off'');');");
    // The brackets of M are empty although a and deep exist as objects: their peers wait until M
    // is opened.
    EXPECT_EQ(bar(), "M[] L[]");
    // Words match as parts of names, so "initializePeer" also records initializePeerProperty.
    swing::Calls calls({"addMenu", "initializePeer", "finishMenuAction"});
    // A menu without children has no items to make, so none of the watched calls may appear.
    choose("leaf");
    EXPECT_EQ(calls.take(), "");
    choose("m");
    // Three pairs stand for a, deep and new. The last is created by the callback of m, so the
    // callback must run before the items are made, and finishMenuAction must come after all of
    // them.
    EXPECT_EQ(calls.take(),
              "initializePeerProperty addMenu initializePeerProperty addMenu initializePeerProperty "
              "addMenu finishMenuAction");
    EXPECT_EQ(bar(), "M[a[deep] | (new)] L[]");
}

TEST_F(JavaMenus, ChangesReachThePeer) {
    it.run("a = uimenu(m, 'Label', 'a'); b = uimenu(m, 'Label', 'b');");
    choose("m");
    // Each step builds on the state left by the one before, so their order matters. In a label
    // "&&" is a literal ampersand and a single "&" vanishes: "x && &y" reads "x & y". Hiding b
    // also hides its separator. Once c moves to f, b has no children and loses its brackets, and
    // in the bar the separator of c draws nothing. A modal figure has no bar, and after the return
    // to normal M is empty until it is opened again.
    const std::pair<const char*, const char*> steps[] = {
        {"set(a, 'Label', 'x && &y')", "M[x & y b]"},
        {"set(a, 'Label', '<html><b>a')", "M[<html><b>a b]"},
        {"set(a, 'Label', 'a'); set(b, 'Separator', 'on', 'Enable', 'off')", "M[a | (b)]"},
        {"set(b, 'Visible', 'off')", "M[a]"},
        {"set(b, 'Visible', 'on', 'Enable', 'on'); c = uimenu(b, 'Label', 'c'); post(m, 'action')", "M[a | b[c]]"},
        {"set(c, 'Parent', f)", "M[a | b] c[]"},
        {"set(c, 'Separator', 'on'); delete(b)", "M[a] c[]"},
        {"set(f, 'WindowStyle', 'modal')", ""},
        {"set(f, 'WindowStyle', 'normal')", "M[] c[]"},
    };
    for (const auto& [script, expected] : steps) {
        it.run(std::string(script) + "; drawnow");
        EXPECT_EQ(bar(), expected) << script;
    }
    // The bar was made anew, so a has a component again only after m is opened.
    choose("m");
    it.run("set(a, 'Label', '<html>a&b&c', 'ForegroundColor', [1 0 0], 'Accelerator', 'k')");
    // The index counts the tag as well: "<html>" takes 0 to 5 and a is at 6.
    EXPECT_EQ(ask("a", "getDisplayedMnemonicIndex", "()I").toInt(), 8);
    // getRGB puts alpha in the top byte, so opaque red is 0xffff0000, which is negative as a Java
    // int.
    EXPECT_EQ(swing::ask(ask("a", "getForeground", "()Ljava/awt/Color;").object, "getRGB", "()I").toInt(),
              int(0xffff0000));
    EXPECT_EQ(acceleratorOf("a"), "ctrl pressed K");
    // Swing keeps its HTML view under the client property "html". Its absence shows that the tags
    // are displayed as plain text.
    EXPECT_FALSE(swing::ask(swing::componentOf(objectOf("a")), "getClientProperty",
                            "(Ljava/lang/Object;)Ljava/lang/Object;", {"html"})
                     .object);
}

TEST_F(JavaMenus, PeersFollowPosition) {
    it.run("b = uimenu(f, 'Label', 'B'); c = uimenu(f, 'Label', 'C'); drawnow");
    // Positions count from 1. At 10, beyond the three menus, m leaves the bar without a warning at
    // first; the next step changes just b, and the warning comes then because m is still out of
    // range. Position 0 warns at once. A valid position brings m back.
    const struct {
        const char *script, *expected;
        bool warns = false;
    } steps[] = {
        {"set(c, 'Position', 1)", "C[] M[] B[]"}, {"set(c, 'Position', 2)", "M[] C[] B[]"},
        {"set(m, 'Position', 10)", "C[] B[]"},    {"uimenu(b)", "C[] B[]", true},
        {"set(m, 'Position', 3)", "C[] B[] M[]"}, {"set(m, 'Position', 0)", "C[] B[]", true},
        {"set(m, 'Position', 1)", "M[] C[] B[]"},
    };
    const HostError parked = {"ZEVRA:qv:jdm_uimenu:InvalidUimenuPosition", "Invalid uimenu position - not rendering"};
    for (const auto& step : steps) {
        it.run(step.script);
        EXPECT_EQ(bar(), step.expected) << step.script;
        // The flag serves as the length of the vector: one warning if true, none if false.
        EXPECT_EQ(it.takeWarnings(), std::vector<HostError>(step.warns, parked)) << step.script;
    }
}

TEST_F(JavaMenus, PostDoesOnlyWhatAUserCould) {
    it.run("sub = uimenu(m); item = uimenu(sub, 'Callback', 'seen = [seen ''i''];');");
    choose("item");  // before any menu was open
    for (const std::string object : {"m", "sub", "item"})
        for (const std::string property : {"'Enable'", "'Visible'"}) {
            // One property of one level is off at a time, so a disabled or hidden ancestor must be
            // enough to block item.
            it.run("set(" + object + ", " + property + ", 'off');");
            choose("item");
            it.run("set(" + object + ", " + property + ", 'on');");
        }
    it.run("post(item, 'key', 'x'); post(item, 'key', 'return'); drawnow");
    // One i comes from the first choose and one from the return key. The six blocked attempts and
    // the key x add nothing.
    EXPECT_EQ(it.value("seen"), "'ii'");
    EXPECT_EQ(it.errorOf("post(item, 'action', 1)").text, "A menu or tool takes no value.");
}

TEST_F(JavaMenus, AnAcceleratorRunsItsCallbackOnceWithOrWithoutAPeer) {
    it.run("uimenu(m, 'Label', 'k', 'Accelerator', 'k', 'Callback', 'seen = [seen ''k''];'); drawnow");
    // In the first round k has no component yet, since m has not been opened by an action. A key
    // handled twice in either round would leave more than two letters.
    for (int i = 0; i < 2; ++i) it.run("post(f, 'key', 'k', {'control'}); drawnow");
    EXPECT_EQ(bar(), "M[k]");
    EXPECT_EQ(it.value("seen"), "'kk'");
    it.run("set(f, 'WindowStyle', 'modal'); post(f, 'key', 'z', {'control'});");
    EXPECT_EQ(bar(), "");
}

TEST_F(JavaMenus, CallbacksMayDeleteTheirMenuOrFigure) {
    // The item lies below both menus and the figure, so it is gone in all nine combinations,
    // whichever object is deleted. Each round makes its own figure g, which keeps f alive.
    for (const std::string doomed : {"gcbo", "top", "g"})
        for (const std::string chosen : {"top", "sub", "item"}) {
            it.run(
                "g = figure; top = uimenu(g); sub = uimenu(top); item = uimenu(sub);"
                "set(" +
                chosen + ", 'Callback', 'delete(" + doomed + ")');");
            choose(chosen);
            EXPECT_EQ(it.number("ishandle(item)"), 0) << chosen << " deletes " << doomed;
        }
}

TEST_F(JavaMenus, AMenuOpensAfterItsCallbackFailed) {
    it.run("set(m, 'Callback', 'error(''broken'')'); uimenu(m, 'Label', 'a');");
    it.printed("post(m, 'action'); drawnow");
    // Another menu after the failure shows that the bar still takes changes.
    it.run("uimenu(f, 'Label', 'B');");
    EXPECT_EQ(bar(), "M[a] B[]");
}

TEST_F(JavaMenus, AContextMenuMakesItsItemsWhenItIsShown) {
    // Commits f and m first, so that their own calls are not recorded.
    it.run("drawnow");
    swing::Calls calls({"ContextMenu", "addMenu", "FireCallback"});
    it.run("c = uicontextmenu; a = uimenu(c, 'Label', 'a', 'Accelerator', 'a'); b = uimenu(c, 'Label', 'b');");
    EXPECT_EQ(calls.take(), "addContextMenu addContextMenu");
    it.run("set(c, 'Visible', 'on'); set(c, 'Visible', 'off');");
    // Both items are made at the first showing and before showContextMenu, so the popup is
    // complete when it appears.
    EXPECT_EQ(calls.take(), "addMenu startFireCallback addMenu startFireCallback showContextMenu hideContextMenu");
    EXPECT_EQ(acceleratorOf("a"), "");
    it.run("set(a, 'Accelerator', 'b'); uimenu(c, 'Label', 'first', 'Position', 1); set(c, 'Visible', 'on');");
    // A context menu shows no accelerator, whether it was set before or after the item got its
    // peer.
    EXPECT_EQ(acceleratorOf("a"), "");
    EXPECT_EQ(popup("c"), "first a b");
    // The new figure needs components of its own, so the items must be made again in the same
    // order.
    it.run("set(c, 'Visible', 'off'); set(c, 'Parent', figure); set(c, 'Visible', 'on');");
    EXPECT_EQ(popup("c"), "first a b") << "rendered again";
}

}  // namespace
