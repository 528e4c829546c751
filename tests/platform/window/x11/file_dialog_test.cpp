/*
 * Drives the file and folder dialogs with simulated keys and clicks and compares what they answer.
 * Each test hands ask() a list of steps, which ask() registers with meanwhile() before it opens
 * the dialog, because that call returns only after a step has ended the dialog. The steps look up
 * their widgets when they run, as the dialog is not there yet when the list is built. The answer
 * comes back as one string without the path of the temporary folder, so the expected values hold
 * wherever that folder lies.
 */
#include <unistd.h>

#include <fstream>

#include "platform/window/dialogs.h"
#include "platform/window/file_choice.h"

#include "tests/support/local_loops.h"

#include <X11/Xatom.h>
#include <Xm/List.h>

namespace {

namespace fs = std::filesystem;
// The values go into the request as plain numbers, so their order matters.
enum Mode { folderMode, saveMode, openMode };

struct FileDialog : InLocalLoops {
    void SetUp() override {
        InLocalLoops::SetUp();
        fs::create_directories(root + "/sub");
        // "sub" has to exist before its file can be written. The names cover a capital, a hidden
        // file, one without an ending and one that only the second filter matches.
        for (const char* name : {"b.txt", "A.txt", "c.dat", ".hidden.txt", "plain", "sub/d.txt"})
            std::ofstream(root + "/" + name) << "x";
    }
    void TearDown() override {
        fs::remove_all(root);
        InLocalLoops::TearDown();
    }

    // "folder below the root|names|filter", or "cancelled"
    std::string ask(Mode mode, std::initializer_list<std::function<void()>> steps, bool several = false) {
        const char *patterns[] = {"*.txt", "*.dat;*.bin"}, *descriptions[] = {"Texts", "Data"};
        // Zeroed, so that `directory` and `names` are null until the dialog fills them in.
        SelectFileParamInfo request = {};
        request.title = "Test";
        request.startDirectory = root.c_str();
        request.patterns = patterns;
        request.descriptions = descriptions;
        request.count = 2;
        request.mode = mode;
        request.multiSelect = several;
        request.defaultName = proposal;
        meanwhile(steps);
        if (!(mode == folderMode ? wsSelectDir : wsSelectFile)(&request)) return "cancelled";
        // `directory` ends with a slash, so the root itself leaves "/" and its subfolder "/sub/".
        // On return `multiSelect` no longer holds the flag set above but the index of the chosen
        // filter, from 0: "Data" gives 1.
        const std::string result = std::string(request.directory).substr(root.size()) + "|" +
                                   (request.names ? request.names : "") + "|" + std::to_string(request.multiSelect);
        // Both texts belong to the caller once the dialog has succeeded.
        utFree(request.directory);
        utFree(request.names);
        return result;
    }
    static Widget named(std::string_view name) {
        return findWidget(dialogs(), [&](Widget widget) { return XtName(widget) == name; });
    }
    // Positions count from 1, as Motif does, and the row must be scrolled into view or there are
    // no bounds. The point lies 10 pixels inside the row at half its height, in coordinates of the
    // screen.
    ScreenPoint row(const char* list, int position) {
        const Widget found = named(list);
        Position x = 0, y = 0;
        Dimension width = 0, height = 0;
        EXPECT_TRUE(XmListPosToBounds(found, position, &x, &y, &width, &height)) << list << " " << position;
        XtTranslateCoords(found, x + 10, y + height / 2, &x, &y);
        return {x, y};
    }
    // Keeps the next click from being taken as the second half of a double click. XSync first
    // brings the earlier events to the server; the wait is then twice the limit, as that is in
    // milliseconds and usleep takes microseconds: 200 ms give 400000.
    void outlastDoubleClick() {
        XSync(display, False);
        usleep(2000 * XtGetMultiClickTime(display));
    }
    // Keeps the pointer, not the text, so `line` must outlive the dialog, as a literal does.
    std::function<void()> typing(const char* line) {
        return [=, this] { sendLine(line); };
    }
    std::function<void()> pressing(const char* label) {
        return [=, this] { sendClick(middleOf(labelled(dialogs(), label))); };
    }
    std::function<void()> clicking(const char* list, int position, int times = 1) {
        return [=, this] { sendClick(row(list, position), times); };
    }

    // The name that a dialog starts with; null proposes none.
    char* proposal = nullptr;
    // Normalized because ask() cuts off as many characters as this has: a doubled slash here would
    // shift the cut.
    const std::string root = fs::absolute(testing::TempDir() + "file_dialog").lexically_normal();
};

TEST_F(FileDialog, ListsWhatItsPatternsMatch) {
    using Names = std::vector<std::string>;
    EXPECT_EQ(listFolder(root, "*.txt; *.dat").files, (Names{"A.txt", "b.txt", "c.dat"}));
    // "*.*" also takes "plain", which has no dot, while hidden files need a pattern that starts
    // with a dot itself.
    EXPECT_EQ(listFolder(root, "*.*").files, (Names{"A.txt", "b.txt", "c.dat", "plain"}));
    EXPECT_EQ(listFolder(root, ".*").files, (Names{".hidden.txt"}));
    EXPECT_EQ(listFolder(root, "*").folders, (Names{"..", "sub"}));
    // Even a folder that does not exist offers the way up.
    EXPECT_EQ(listFolder(root + "/none", "*").folders, (Names{".."}));
}

TEST_F(FileDialog, OpensWhatIsClickedOrTyped) {
    EXPECT_EQ(ask(openMode, {clicking("files", 2), pressing("Open")}), "/|b.txt|0");
    // Row 1 of the folders is "..", so row 2 is "sub". The double click enters it, and the files
    // are then those of "sub".
    EXPECT_EQ(ask(openMode, {clicking("folders", 2, 2), clicking("files", 1, 2)}), "/sub/|d.txt|0");
    // A typed path counts from the folder shown, here "sub", and may name a file that the filter
    // hides.
    EXPECT_EQ(ask(openMode, {typing("sub"), typing("../c.dat")}), "/|c.dat|0");
    EXPECT_EQ(ask(openMode, {clicking("folders", 2), typing(""), clicking("files", 1), typing("")}), "/sub/|d.txt|0");
    const auto openFilters = [&] {
        sendClick(middleOf(named("OptionButton")));
        outlastDoubleClick();
    };
    EXPECT_EQ(ask(openMode, {openFilters, pressing("Data"), clicking("files", 1, 2)}), "/|c.dat|1");
    // Without the wait, this click could join the one before it into a double click, which opens a
    // file at once.
    const auto addSecond = [&] {
        outlastDoubleClick();
        changeKey(XK_Control_L, true);
        sendClick(row("files", 2));
        changeKey(XK_Control_L, false);
    };
    EXPECT_EQ(ask(openMode, {clicking("files", 1), addSecond, pressing("Open")}, true), "/|A.txt;b.txt|0");
}

TEST_F(FileDialog, AsksBeforeReplacingAndAddsTheEnding) {
    EXPECT_EQ(ask(saveMode, {typing("new")}), "/|new.txt|0");
    EXPECT_EQ(ask(saveMode, {typing("b"), pressing("Replace")}), "/|b.txt|0");
    // Escape answers only the question whether to replace "b.txt". The dialog stays with the name
    // in its field, so "2" is appended, and as "b.txt2" has an ending, none is added.
    EXPECT_EQ(ask(saveMode, {typing("b.txt"), [&] { sendKey(XK_Escape); }, typing("2")}), "/|b.txt2|0");
}

TEST_F(FileDialog, ProposesANameThatGivesWayToWhatIsTyped) {
    char name[] = "mine";
    proposal = name;
    // Stands for another program that owns the primary selection; it is never mapped.
    const Window other = XCreateSimpleWindow(display, DefaultRootWindow(display), 0, 0, 1, 1, 0, 0, 0);
    XSetSelectionOwner(display, XA_PRIMARY, other, CurrentTime);
    EXPECT_EQ(ask(saveMode, {typing("yours")}), "/|yours.txt|0");
    EXPECT_EQ(ask(saveMode, {typing("")}), "/|mine.txt|0");
    // The proposal starts out selected as a whole: one BackSpace removes it, whereas End drops the
    // selection and keeps the text.
    EXPECT_EQ(ask(saveMode, {[&] { sendKey(XK_BackSpace); }, typing("yours")}), "/|yours.txt|0");
    EXPECT_EQ(ask(saveMode, {[&] { sendKey(XK_End); }, typing("2")}), "/|mine2.txt|0");
    // Selecting the proposal is not the user's doing, so it must not take the primary selection
    // away from its owner.
    EXPECT_EQ(XGetSelectionOwner(display, XA_PRIMARY), other) << "the text for the middle button is lost";

    // Two ways for the user to select the name: dragging from the middle of the field to its left
    // edge, and Control+A. Unlike the proposal, these do take over the primary selection.
    const std::function<void()> selections[] = {
        [&] {
            const ScreenPoint end = middleOf(named("name"));
            sendMotion(end);
            sendButton(Button1, true);
            sendMotion({end.x - XtWidth(named("name")) / 2, end.y});
            sendButton(Button1, false);
        },
        [&] {
            changeKey(XK_Control_L, true);
            sendKey(XK_a);
            changeKey(XK_Control_L, false);
        },
    };
    for (const auto& select : selections) {
        // Given back each time, or the second round would pass on the ownership gained in the
        // first.
        XSetSelectionOwner(display, XA_PRIMARY, other, CurrentTime);
        const auto look = [&] { EXPECT_EQ(XGetSelectionOwner(display, XA_PRIMARY), XtWindow(named("name"))); };
        EXPECT_EQ(ask(saveMode, {select, look, typing("yours")}), "/|yours.txt|0");
    }
    XDestroyWindow(display, other);
}

TEST_F(FileDialog, ChoosesFolders) {
    EXPECT_EQ(ask(folderMode, {typing("")}), "/||0");
    EXPECT_EQ(ask(folderMode, {clicking("folders", 2), pressing("Choose")}), "/sub/||0");
}

TEST_F(FileDialog, IsCancelledByEscapeItsButtonOrAnInterrupt) {
    // A name that does not exist leaves the dialog open, so it still takes Escape to end it.
    EXPECT_EQ(ask(openMode, {typing("missing"), [&] { sendKey(XK_Escape); }}), "cancelled");
    EXPECT_EQ(ask(saveMode, {typing("no/where"), pressing("Cancel")}), "cancelled");
    EXPECT_EQ(ask(folderMode, {[] { utSetInterruptPending(1); }}), "cancelled");
    // The pending interrupt would otherwise reach whatever runs next.
    utSetInterruptPending(0);
}

TEST_F(FileDialog, KeepsFiguresRepaintingButTakesTheirInput) {
    it.run("set(f, 'Position', [1 1 150 150], 'WindowButtonDownFcn', 'n = n + 1;'); n = 0;");
    const ScreenPoint inside = inFigure(20, 20);
    // The first step repaints the figure and clicks into it while the dialog is open; the second
    // sees the new color on the screen. That click must be lost: `n` is 1 from the click after the
    // dialog alone.
    ask(openMode, {[&] {
                       it.run("set(f, 'Color', 'g')");
                       sendClick(inside);
                   },
                   [&] { EXPECT_EQ(pixelAt(inside), 0x00ff00u); }, pressing("Cancel")});
    click(inside);
    EXPECT_EQ(it.number("n"), 1);
}

TEST_F(FileDialog, ControlKeysWorkInTheNameField) {
    const auto withControl = [this](std::initializer_list<KeySym> keys) {
        changeKey(XK_Control_L, true);
        for (const KeySym key : keys) sendKey(key);
        changeKey(XK_Control_L, false);
    };
    // Control+A selects "old", and the other two keys must neither insert a letter nor drop the
    // selection, or the typed line would not replace everything. Characters serve as keys here
    // since keysyms of Latin letters equal their codes.
    const auto replaceAll = [&] {
        for (const KeySym key : std::string_view("old")) sendKey(key);
        withControl({XK_a, XK_b, XK_s});
        sendLine("new.txt");
    };
    EXPECT_EQ(ask(saveMode, {replaceAll}), "/|new.txt|0");
}

}  // namespace
