// Menus and context menus without a display: labels, order, commands, accelerators and the calls to their managers.
#include "include/figures.h"
#include "include/property_access.h"
#include "tests/support/test_host.h"
#include "ui/display_managers/display_manager_factory.h"
#include "ui/menus/menu_display_manager.h"
#include "ui/menus/menu_order.h"
#include "ui/menus/uimenu.h"

namespace {

// Gives each test a figure f with a known place and an empty log. Any warning that a test does not
// take itself makes TearDown fail.
struct Menus : testing::Test {
    void SetUp() override { it.run("f = figure('Position', [101 201 300 400]); log = '';"); }
    void TearDown() override {
        it.run("delete(get(0, 'Children'))");
        EXPECT_EQ(warnings(), "");
    }
    GObject_tag* objectOf(const std::string& name) {
        return static_cast<GObject_tag*>(handle2pointer(it.number(name)));
    }
    void makeThree() { it.run("a = uimenu('Label', 'a'); b = uimenu('Label', 'b'); c = uimenu('Label', 'c');"); }
    std::string positions() { return it.value("[get(a, 'Position') get(b, 'Position') get(c, 'Position')]"); }
    // Joins the identifiers and uses them up. Comparing the result with one identifier therefore
    // also proves that there was just one warning.
    std::string warnings() {
        std::string all;
        for (const HostError& warning : it.takeWarnings()) all += warning.identifier;
        return all;
    }
    TestHost& it = host();
};

// Shared by all recording managers, as the factory creates them and they know nothing of the
// fixture; it must be cleared before each measurement.
std::string calls;

// Like a Java manager, it has no peer until createPeerView is called.
struct RecordingMenu : UIMenuDisplayManager {
    using UIMenuDisplayManager::UIMenuDisplayManager;
    // The label is read at the time of the call, so a changed label already shows its new text.
    void note(const std::string& call) { calls += call + "(" + get_menu_label(getObject()) + ") "; }
    void render(DisplayManager*) override {
        note("render");
        attachOnce();
    }
    void unrender(DisplayManager*) override { note("unrender"); }
    bool isRendered() const override { return false; }
    // A move is not noted itself; it is passed on, and the unrender and render calls that follow
    // make it visible.
    void positionChanged() override { positionMenuAmongSiblings(getObject(), false); }
    void labelChanged() override { note("label"); }
    void finishMenuAction() override { note("finish"); }
    // Submenus get the same kind of manager, so their calls end up in the same record.
    qv::DisplayManagerPtr createChildDisplayManager(QBInterface* child) override {
        return qv::newManager<RecordingMenu>(qv::graphicsObjectOf(child));
    }
};
struct RecordedMenus : Menus {
    std::string callsOf(const std::string& script) {
        calls.clear();
        it.run(script);
        return calls;
    }
    // Recording starts with the menus made after this registration and lasts as long as the
    // fixture.
    const qv::DisplayManagerEntry entry{qv::Toolkit::native, &UIMENU_object, qv::newManager<RecordingMenu>};
};

// A single mark is removed and names the next character, a double one shows one ampersand. With
// several marks the last one counts, so the mark at the end of "E&xit&" cancels the x. A blank
// means no mnemonic, and a lone mark is shown as a blank. Percent signs pass through unchanged.
TEST(MenuLabel, TakesOutMarksAndFindsTheMnemonic) {
    const struct {
        const char *label, *shown;
        char mnemonic;
    } cases[] = {{"&File", "File", 'F'},  {"Save && Exit", "Save & Exit", ' '},
                 {"A&B&C", "ABC", 'C'},   {"E&xit&", "Exit", ' '},
                 {"&", " ", ' '},         {"&&&x", "&x", 'x'},
                 {"&&", "&", ' '},        {"", "", ' '},
                 {"%s &%n", "%s %n", '%'}};
    for (const auto& c : cases) {
        const qv::ui::MenuLabel parsed = qv::ui::parseMenuLabel(c.label);
        EXPECT_EQ(parsed.text, c.shown) << c.label;
        EXPECT_EQ(parsed.mnemonic, c.mnemonic) << c.label;
    }
}

TEST_F(Menus, KeepTheirLabelAsSet) {
    it.run("m = uimenu('Label', 'E&xit');");
    EXPECT_EQ(it.value("get(m, 'Label')"), "'E&xit'");
    // The shown label has lost its mark, while the property and the real label keep it.
    EXPECT_STREQ(get_menu_label(objectOf("m")), "Exit");
    EXPECT_STREQ(get_real_menu_label(objectOf("m")), "E&xit");
    EXPECT_EQ(get_menu_mnemonic(objectOf("m")), 'x');
    EXPECT_EQ(goGetInt(objectOf("m"), "Position"), 1);
}

TEST_F(Menus, MoveToTheirPosition) {
    makeThree();
    EXPECT_EQ(positions(), "[1 2 3]");
    EXPECT_EQ(get_next_menu(objectOf("a")), objectOf("b"));
    // Each step starts from the order the last one left. The moved menu takes its place and the
    // others are numbered by theirs. With 10, c goes last but keeps the number 10, so b and a are
    // 1 and 2. With 0, c goes first and keeps 0, and the others are 2 and 3. Axes take no place
    // among the menus.
    const struct {
        const char *script, *positions;
    } steps[] = {
        {"set(c, 'Position', 1)", "[2 3 1]"}, {"set(c, 'Position', 2)", "[1 3 2]"},
        {"set(a, 'Position', 3)", "[3 2 1]"}, {"set(c, 'Position', 10)", "[2 1 10]"},
        {"set(c, 'Position', 3)", "[2 1 3]"}, {"set(c, 'Position', 0)", "[3 2 0]"},
        {"set(c, 'Position', 2)", "[3 1 2]"}, {"d = uimenu('Position', 1);", "[4 2 3]"},
        {"delete(d); axes;", "[3 1 2]"},      {"set(c, 'Position', 1)", "[3 2 1]"},
    };
    for (const auto& step : steps) {
        it.run(step.script);
        EXPECT_EQ(positions(), step.positions) << step.script;
    }
}

TEST_F(Menus, WarnAboutValuesThatTheyCannotUse) {
    makeThree();
    const char* const notAnIndex = "ZEVRA:qv:set_chk:ExpectedNonNegativeInteger";
    // No case may change the order. Creating a fourth menu at position 9 warns, although set
    // accepts 10 for an existing menu without one, as MoveToTheirPosition shows.
    const struct {
        const char *script, *warning;
    } cases[] = {
        {"set(b, 'Position', -1)", notAnIndex},
        {"set(b, 'Position', 2.5)", notAnIndex},
        {"delete(uimenu('Position', 9))", "ZEVRA:qv:ndm_uimenu:InvalidUimenuPosition"},
        {"set(b, 'BackgroundColor', 'r')", "ZEVRA:Plexiview:NonfunctionalProperty:BackgroundColor"},
    };
    for (const auto& c : cases) {
        it.run(c.script);
        // Taking the warnings here also empties them for the next case and for TearDown.
        EXPECT_EQ(warnings(), c.warning) << c.script;
        EXPECT_EQ(positions(), "[1 2 3]") << c.script;
    }
}

TEST_F(Menus, RefuseBadArgumentsAndLeaveNothingBehind) {
    it.run("x = axes; m = uimenu; s = uimenu(m, 'Accelerator', 'k');");
    const struct {
        const char *script, *identifier;
    } cases[] = {
        {"uimenu(x)", "ZEVRA:uimenu:BadHandle"},
        {"uimenu(m, 'Accelerator', 'ab')", "ZEVRA:qv:set_chck:StringSizeOutsideRange"},
        {"set(s, 'Accelerator', 'ab')", "ZEVRA:qv:set_chck:StringSizeOutsideRange"},
        {"uimenufcn(x, 'HelpAbout')", "ZEVRA:uimenufcn:InvalidFigure"},
    };
    for (const auto& c : cases) EXPECT_EQ(it.errorOf(c.script).identifier, c.identifier) << c.script;
    // These must fail with exactly the error that reset gives for its surplus argument.
    for (const char* script : {"uimenu(f, f)", "uicontextmenu(f)", "uimenufcn(f, 'a', 'b')"})
        EXPECT_EQ(it.errorOf(script), it.errorOf("reset(f, f)")) << script;
    // A menu cannot move into its own submenu or into axes. Here any error will do.
    for (const char* script : {"set(m, 'Parent', s)", "set(m, 'Parent', x)", "uicontextmenu('Position', [1 2 3])"})
        EXPECT_NE(it.errorOf(script).text, "") << script;
    // The four are f, x, m and s. A menu whose creation failed on its accelerator must therefore
    // be gone again.
    EXPECT_EQ(it.number("count(findobj(f))"), 4);
    EXPECT_EQ(it.value("get(s, 'Accelerator')"), "'k'");
}

TEST_F(Menus, CommandsOtherThanAboutNeedJava) {
    // The run mode is shared by the whole process, so it is set back before the results are
    // checked.
    svGetRunMode().java = false;
    it.run("uimenufcn(0, 'WindowCommandWindow'); uimenufcn(f, 'HelpAbout'); uimenufcn(0, 'EditCopy')");
    svGetRunMode().java = true;
    // EditCopy alone warns; the other two commands pass without Java and without a warning.
    EXPECT_EQ(it.takeWarnings(), (std::vector<HostError>{{"ZEVRA:uimenufcn:JavaRequired",
                                                          "Java required for the uimenufcn 'EditCopy' command"}}));
}

TEST_F(Menus, AreCopiedInOrderAndReset) {
    // The copy goes into a new figure and the original is reset afterwards, so the copy must hold
    // its own values. The submenus keep their order: 'second' is still at 2.
    it.run(
        "m = uimenu('Label', 'm', 'Checked', 'on'); uimenu(m, 'Label', 'first'); uimenu(m, 'Label', 'second');"
        "copy = copyobj(m, figure); reset(m);");
    EXPECT_EQ(it.value("get(copy, 'Checked')"), "'on'");
    EXPECT_EQ(it.number("get(findobj(copy, 'Label', 'second'), 'Position')"), 2);
    EXPECT_EQ(it.value("{get(m, 'Label') get(m, 'Checked')}"), "{'' 'off'}");
}

TEST_F(Menus, AreChosenByTheirAcceleratorWithoutADisplay) {
    // The accelerator is a capital K but the key sent is a small k. The figure made last is the
    // current one, so the 1 in the log shows that f became current for the callback.
    it.run(
        "top = uimenu; m = uimenu(top, 'Accelerator', 'K', 'Callback', 'log = [log ''m'' sprintf(''%d'', gcf == f)];');"
        "set(f, 'KeyPressFcn', 'log = [log ''key ''];'); other = figure;");
    // The figure's key function runs first, and the menu follows if it and its parent can be used.
    // The third case enables m again, so the hidden parent alone stops it. In the last one the
    // callback deletes f and overwrites the log, 'key ' included.
    const struct {
        const char *before, *log;
    } cases[] = {{"", "'key m1'"},
                 {"set(m, 'Enable', 'off')", "'key '"},
                 {"set(m, 'Enable', 'on'); set(top, 'Visible', 'off')", "'key '"},
                 {"set(top, 'Visible', 'on'); set(m, 'Callback', 'delete(f); log = ''gone'';')", "'gone'"}};
    for (const auto& c : cases) {
        it.run(std::string(c.before) + "\nlog = ''; post(f, 'key', 'k', {'control'}); drawnow");
        EXPECT_EQ(it.value("log"), c.log) << c.before;
    }
}

TEST_F(Menus, GiveTheirColoursBack) {
    const double before = it.number("size(get(f, 'FixedColors'), 1)");
    // Both menus ask for the same red, yet each holds an entry of its own, which gives two more
    // rows.
    it.run("cm = uicontextmenu; m = uimenu(cm); n = uimenu; set([m n], 'ForegroundColor', 'r'); g = figure;");
    EXPECT_EQ(it.number("size(get(f, 'FixedColors'), 1)"), before + 2);
    // Moving the context menu takes the colour of its child m out of f, and deleting n gives back
    // the other.
    it.run("set(cm, 'Parent', g); delete(n)");
    EXPECT_EQ(it.number("size(get(f, 'FixedColors'), 1)"), before);
}

TEST_F(RecordedMenus, ThatMoveAreRenderedAgainInDisplayOrder) {
    makeThree();
    // The moved menu and the one it passes are taken out, then all are rendered in the new order,
    // even a, which had stayed.
    EXPECT_EQ(callsOf("set(c, 'Position', 2)"), "unrender(c) unrender(b) render(a) render(c) render(b) ");
    // At position 0 a menu is taken out and not rendered again, so only a and c come back.
    EXPECT_EQ(callsOf("set(b, 'Position', 0)"), "unrender(b) unrender(a) unrender(c) render(a) render(c) ");
}

TEST_F(RecordedMenus, FollowTheirChildrenAndRunEachHookOnce) {
    // A parent is rendered before its child, so there is something to attach the child to.
    EXPECT_EQ(callsOf("a = uimenu('Label', 'a'); b = uimenu(a, 'Label', 'b');"), "render(a) render(b) ");
    EXPECT_EQ(callsOf("set(b, 'Label', 'c')"), "label(c) ");
    EXPECT_EQ(callsOf("set(b, 'Parent', f)"), "unrender(c) render(c) ");
}

TEST_F(RecordedMenus, FinishAnActionUnlessItDeletedThem) {
    it.run("a = uimenu('Label', 'a'); b = uimenu('Label', 'b', 'Callback', 'delete(b)');");
    // Drops the render calls from creating the menus.
    calls.clear();
    goMenuActivated(objectOf("a"));
    // The callback deletes b, so there is no finish for it, only the calls of its removal.
    goMenuActivated(objectOf("b"));
    EXPECT_EQ(calls, "finish(a) unrender(b) unrender(b) ");
}

TEST_F(Menus, AContextMenuPopsUpAtItsPositionOrAtARightClick) {
    // Silences rendering, so that only the popup's place and its hiding are recorded.
    struct Popup : RecordingMenu {
        using RecordingMenu::RecordingMenu;
        void render(DisplayManager*) override {}
        void unrender(DisplayManager*) override {}
        void showAt(int x, int y) override { calls += std::to_string(x) + "," + std::to_string(y) + " "; }
        void hide() override { calls += "hide "; }
    };
    const qv::DisplayManagerEntry entry(qv::Toolkit::native, &UICONTEXTMENU_object, qv::newManager<Popup>);
    it.run(
        "cm = uicontextmenu('Callback', 'log = get(get(f, ''CurrentObject''), ''Type'');'); set(f, 'UIContextMenu', "
        "cm);");
    EXPECT_EQ(it.value("{get(cm, 'Visible') get(cm, 'Position')}"), "{'off' [0 0]}");
    const zkrect place = *gf_PixelPosition(objectOf("f"));
    // Popups are placed on the screen, counted from the top left, so the figure's own corner is
    // added.
    const auto at = [&](int x, int y) {
        return std::to_string(place.left + x) + "," + std::to_string(place.top + y) + " ";
    };

    calls.clear();
    // 10.9 is cut to 10, and 20 from the bottom of a figure 400 high is 380 from its top.
    it.run("set(cm, 'Position', [10.9 20], 'Visible', 'on'); set(cm, 'Visible', 'off')");
    // The huge position is clamped to the 16-bit limits; y is counted the other way round and ends
    // at the lowest value.
    it.run("set(cm, 'Position', [1e300 1e300], 'Visible', 'on')");
    // Visible goes back to off here without a hide call to the manager.
    goContextMenuActivated(objectOf("cm"), 0);
    EXPECT_EQ(it.value("get(cm, 'Visible')"), "'off'");
    // A click counts from 1 across, so 51 becomes 50, and 100 from the bottom becomes 300 from the
    // top.
    it.run("post(f, 'click', [51 100], 'alt'); drawnow");
    EXPECT_EQ(calls, at(10, 380) + "hide 32767,-32768 " + at(50, 300));
    EXPECT_EQ(it.value("log"), "'figure'");
    // The local registration ends with this function, before TearDown, so the menu that uses it is
    // deleted here.
    it.run("delete(cm)");
}

}  // namespace
