/*
 * Drives the standard menus of a native figure with mouse and keyboard and checks what they show
 * and what they change. The fixture puts a hook in place of the file dialog, which takes its reply
 * from one string, so Open and Save As go on without waiting for a user. A test sets that string,
 * chooses entries by their labels, and then looks at the widgets, the interpreter's variables, the
 * callbacks' log or the temporary directory.
 */
#include <filesystem>

#include "platform/window/dialogs.h"

#include "tests/peers/native/menus/menus_on_screen.h"

namespace {

// At namespace scope because the hook is a lambda without captures. SetUp does not clear it, so a
// test that reaches the dialog sets it first.
std::string answer;  // of the file dialog; empty cancels it

struct DefaultMenus : MenusOnScreen {
    void SetUp() override {
        MenusOnScreen::SetUp();
        // With "a.q" the request gets the temporary directory and that name, and the result is 1.
        // With an empty answer both pointers are null and the result is 0, as after Cancel.
        wsDialogHooks.selectFile = [](SelectFileParamInfo* request) {
            request->directory = answer.empty() ? nullptr : utStrdup(testing::TempDir().c_str());
            request->names = answer.empty() ? nullptr : utStrdup(answer.c_str());
            return int(!answer.empty());
        };
    }
    void TearDown() override {
        // The hook outlives the fixture object, so the real dialog has to be put back for later
        // tests.
        wsDialogHooks.selectFile = showFileDialog;
        MenusOnScreen::TearDown();
    }
    // Checks and cleans up at once: remove is true if there was a file to delete, so a second call
    // for the same name tells whether it was written again.
    static bool takeFile(const std::string& name) { return std::filesystem::remove(testing::TempDir() + name); }
};

TEST_F(DefaultMenus, FollowMenuBarAndStandFirst) {
    const std::string standard =
        "File[New[Q-File Figure] Open... Close Save Save As... Page Position... Print... Properties...] Window[] "
        "Help[Zevra Help... About Zevra...]";
    EXPECT_EQ(bar(), standard);
    it.run("set(f, 'MenuBar', 'none')");
    EXPECT_EQ(bar(), "no bar");
    // Mine is made before the standard menus come back, yet they must stand in front of it.
    it.run("uimenu('Label', 'Mine'); set(f, 'MenuBar', 'figure')");
    EXPECT_EQ(bar(), standard + " Mine");
    it.run("set(f, 'MenuBar', 'none')");
    EXPECT_EQ(bar(), "Mine");
    expectPosition(400, 300);
}

TEST_F(DefaultMenus, MakeListAndCloseFigures) {
    choose({"File", "New", "Figure"});
    // The third figure is invisible and must not be listed. Making f current again lets the choice
    // of g show in gcf.
    it.run("g = gcf; set(g, 'Position', [601 201 200 200], 'Name', 'other'); figure('Visible', 'off'); figure(f);");
    choose({"Window"});
    EXPECT_EQ(entriesOf(XtParent(item("Figure 1"))), "Figure 1 Figure 2: other");
    choose({"Figure 2: other"});
    EXPECT_EQ(it.number("gcf"), it.number("g"));
    // choose() looks in the shell of f, so this closes f and leaves g, which then has to be closed
    // by its key.
    choose({"File", "Close"});
    EXPECT_EQ(it.number("ishandle(f)"), 0);
    giveKeyboardTo("g");
    pressKey(XK_w, XK_Control_L);
    EXPECT_EQ(it.number("ishandle(g)"), 0);
}

TEST_F(DefaultMenus, MayBeOpenWhenTheirFigureIsDeleted) {
    choose({"File"});
    // The File menu is still open as its figure goes, and the new f takes the same place on the
    // screen.
    it.run("delete(f); g = figure; f = figure('Position', [101 201 400 300]); drawnow");
    settle();
    const Widget dialog = windowOf("g")->shell;
    XtAddGrab(dialog, True, False);  // as a dialog does
    click(inWidget(windowOf("f")->work));
    settle();
    XtRemoveGrab(dialog);
    EXPECT_EQ(it.number("ishandle(f)"), 1);
}

TEST_F(DefaultMenus, LeaveAnAcceleratorToTheFiguresOwnMenu) {
    // Wide claims the key of the standard Close. CloseRequestFcn just logs, so f outlives a close.
    it.run(
        "set(f, 'CloseRequestFcn', say('close'));"
        "wide = uimenu(uimenu('Label', 'View'), 'Label', 'Wide', 'Accelerator', 'w', 'Callback', say('wide'));");
    settle();
    pressKey(XK_w, XK_Control_L);
    EXPECT_EQ(takeLog(), "wide ");
    it.run("post(f, 'key', 'w', {'control'})");
    EXPECT_EQ(takeLog(), "wide ");
    choose({"File", "Close"});
    EXPECT_EQ(takeLog(), "close ");
    it.run("set(wide, 'Parent', f); drawnow");  // in the bar itself it has no accelerator of the toolkit's
    pressKey(XK_w, XK_Control_L);
    EXPECT_EQ(takeLog(), "wide ");
    // A disabled item gives the key up, and the standard Close gets it.
    it.run("set(wide, 'Enable', 'off'); drawnow");
    pressKey(XK_w, XK_Control_L);
    EXPECT_EQ(takeLog(), "close ");
}

TEST_F(DefaultMenus, SaveRemembersOnlyANameThatWorked) {
    it.run("set(f, 'HandleVisibility', 'off')");
    answer = "missing/a.fig";
    choose({"File", "Save As..."});
    EXPECT_FALSE(XtIsSensitive(item("Save")));

    // The quote and the assignment would end a string or change log if the name went into a
    // command as it is; log must still be '' at the end.
    const std::string name = answer = "it's; log = 1.fig";
    choose({"File", "Save As..."});
    EXPECT_TRUE(takeFile(name));
    // A cancelled dialog writes nothing and keeps the remembered name, which Save then uses.
    answer = "";
    choose({"File", "Save As..."});
    EXPECT_FALSE(takeFile(name));
    choose({"File", "Save"});
    EXPECT_TRUE(takeFile(name));
    EXPECT_EQ(it.value("{log get(f, 'HandleVisibility')}"), "{'' 'off'}");
}

TEST_F(DefaultMenus, SayWhatTheProgramLacks) {
    // Open... asks for a file first, and a cancelled dialog would end it before any message.
    answer = "a.q";
    const struct {
        std::initializer_list<const char*> path;
        const char* lack;
    } cases[] = {{{"File", "New", "Q-File"}, "editor"},
                 {{"File", "Page Position..."}, "page dialog"},
                 {{"File", "Open..."}, "editor"},
                 {{"File", "Print..."}, "print dialog"},
                 {{"File", "Properties..."}, "property editor"},
                 {{"Help", "Zevra Help..."}, "help browser"}};
    for (const auto& c : cases) {
        choose(c.path);
        EXPECT_NE(std::string(dqGetLastErrMsg()).find(std::string("has no ") + c.lack), std::string::npos) << c.lack;
        choose({"OK"});  // the window says it too
    }
    choose({"Help", "About Zevra..."});
    choose({"OK"});
}

}  // namespace
