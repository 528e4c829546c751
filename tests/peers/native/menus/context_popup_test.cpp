/*
 * Drives a context menu with pointer and key events and checks which callbacks ran from the log
 * they write. An open menu keeps the script busy, so a test hands its next actions to meanwhile
 * first and then runs the script command that opens the menu. The callbacks leave their labels in
 * the log, which takeLog returns. Further tests repeat this under a small window manager that runs
 * in its own thread with its own display connection, where stacking and keyboard focus depend on
 * requests being carried out late.
 */
#include <thread>

#include "tests/peers/native/menus/menus_on_screen.h"

namespace {

struct Popup : MenusOnScreen {
    void SetUp() override {
        MenusOnScreen::SetUp();
        // The separator, the check mark and the hidden item without a label are there for the
        // comparison of entries; the hidden one must not appear in it.
        it.run(
            "cm = uicontextmenu('Callback', say('open'), 'Position', [50 200]); set(f, 'UIContextMenu', cm);"
            "a = uimenu(cm, 'Label', 'a', 'Callback', say('a')); sub = uimenu(cm, 'Label', 'sub', 'Separator', 'on');"
            "b = uimenu(sub, 'Label', 'b', 'Checked', 'on', 'Callback', say('b')); uimenu(cm, 'Visible', 'off');");
        shell = windowOf("f")->shell;
    }
    // The label is searched for at the moment of the call, so this belongs inside a step that runs
    // while the menu is open.
    ScreenPoint at(const char* label) { return middleOf(labelled(shell, label)); }
    bool isUp() {
        return findWidget(shell, [](Widget widget) { return XtName(widget) == std::string("popup"); });
    }
    // Sends the press alone; the release is left to the steps, since its time and place decide
    // between a click and a drag. The steps have to be registered before drawnow, which handles
    // the press and opens the menu.
    void pressRightButton(const std::vector<std::function<void()>>& whileOpen) {
        movePointer(inFigure(100, 200));
        sendButton(Button3, true);
        XSync(display, False);
        meanwhile(whileOpen);
        it.run("drawnow");
    }
    Widget shell = nullptr;
};

TEST_F(Popup, StaysAfterTheOpeningClickAndRunsTheChosenItem) {
    pressRightButton({[&] { sendButton(Button3, false); },
                      [&] {
                          EXPECT_EQ(entriesOf(XtParent(labelled(shell, "a"))), "a -sub[b*]");
                          sendClick(at("sub"));
                      },
                      [&] { sendClick(at("b")); }});
    EXPECT_EQ(takeLog(), "open b ");
    EXPECT_FALSE(isUp());
}

TEST_F(Popup, FollowsTheKeyboardAfterTheOpeningClick) {
    const auto openAndType = [&](std::initializer_list<KeySym> keys) {
        std::vector<std::function<void()>> steps = {[&] { sendButton(Button3, false); }};
        // The key is captured by value because the step runs after this loop has ended.
        for (const KeySym key : keys) steps.push_back([this, key] { sendKey(key); });
        pressRightButton(steps);
        return takeLog();
    };
    EXPECT_EQ(openAndType({XK_Return}), "open a ");
    // The first item is already selected when the menu opens, so Down reaches sub, one Return
    // opens it and the next chooses b.
    EXPECT_EQ(openAndType({XK_Down, XK_Return, XK_Return}), "open b ");
    EXPECT_EQ(openAndType({XK_Escape}), "open ");
}

TEST_F(Popup, FollowsTheKeyboardAlsoWhenTheClickWasOverBeforeItOpened) {
    movePointer(inFigure(100, 200));
    for (const bool down : {true, false}) sendButton(Button3, down);
    XSync(display, False);
    meanwhile({[&] { sendKey(XK_Return); }});
    it.run("drawnow");
    EXPECT_EQ(takeLog(), "open a ");
}

TEST_F(Popup, ChoosesAtTheEndOfADrag) {
    pressRightButton({[&] { sendMotion(at("a")); }, [&] { sendButton(Button3, false); }});
    EXPECT_EQ(takeLog(), "open a ");
}

TEST_F(Popup, OpensAfterAPopupControlThatCouldNot) {
    it.run(
        "uicontrol('Style', 'popupmenu', 'String', 'x', 'Position', [20 20 99 20]); uicontrol('Position', [200 20 99 "
        "20]);");
    settle();
    allowMenusThatCannotOpen();
    // When the program gets to the first press, the button is up again and the pointer has gone on
    // to the push button, so the popup control cannot open its menu.
    for (const ScreenPoint place : {inFigure(60, 30), inFigure(250, 30)}) {  // both while the program is busy
        sendMotion(place);
        constexpr int apart = 5;  // milliseconds
        for (const bool down : {true, false}) XTestFakeButtonEvent(display, Button1, down, apart);
    }
    XSync(display, False);
    settle();
    pressRightButton({[&] { sendMotion(at("a")); }, [&] { sendButton(Button3, false); }});
    EXPECT_EQ(takeLog(), "open a ");
}

// Carries out what the program asks for, a little later, and knows no request of modern desktops.
class OldManager {
public:
    // Selecting SubstructureRedirectMask on the root window turns the map and configure requests
    // of other clients into events for this connection. XSync makes that take effect before the
    // constructor returns, and the thread starts only afterwards, so the two do not use the
    // connection at once.
    OldManager() {
        XSelectInput(display_, DefaultRootWindow(display_), SubstructureRedirectMask);
        XSync(display_, False);
        thread_ = std::jthread([this](const std::stop_token& stop) {
            for (; !stop.stop_requested(); usleep(10000))
                while (XPending(display_)) carryOutNext();
        });
    }
    ~OldManager() {
        // Assigning an empty jthread asks the old one to stop and joins it, which has to happen
        // before the connection it reads from is closed.
        thread_ = {};
        XCloseDisplay(display_);
    }

private:
    void carryOutNext() {
        XEvent event;
        XNextEvent(display_, &event);
        if (event.type == MapRequest) XMapWindow(display_, event.xmaprequest.window);
        if (event.type != ConfigureRequest) return;
        const XConfigureRequestEvent& asked = event.xconfigurerequest;
        // Passes on all fields as asked; value_mask tells the server which of them count.
        XWindowChanges changes = {asked.x,     asked.y,     asked.width, asked.height, asked.border_width,
                                  asked.above, asked.detail};
        XConfigureWindow(display_, asked.window, unsigned(asked.value_mask), &changes);
    }

    Display* display_ = XOpenDisplay(nullptr);
    std::jthread thread_;
};

struct UnderOldManager : Popup {
    void SetUp() override {
        Popup::SetUp();
        // Error 3 is BadWindow. Xlib has one error handler for the whole process, so errors of the
        // manager's thread arrive here too. The blank after the 3 keeps numbers such as 30 from
        // matching.
        ZJR_SetComplaintHook([](const char* text) {
            // The manager may come too late for a window that has gone.
            if (std::string_view(text).find("X error 3 ") == std::string_view::npos) ADD_FAILURE() << text;
        });
    }
    OldManager manager;
};

TEST_F(UnderOldManager, AMenuStaysAboveItsFigure) {
    // XQueryTree lists the children from bottom to top, so the last one is the topmost.
    const auto topWindow = [&] {
        Window root = 0, parent = 0, *windows = nullptr;
        unsigned count = 0;
        XQueryTree(display, DefaultRootWindow(display), &root, &parent, &windows, &count);
        const Window top = windows[count - 1];
        XFree(windows);
        return top;
    };
    pressRightButton({[&] { sendButton(Button3, false); },
                      [&] { EXPECT_EQ(topWindow(), XtWindow(XtParent(XtParent(labelled(shell, "a"))))); },
                      [&] { sendKey(XK_Escape); }});
}

TEST_F(UnderOldManager, ANewFigureHasTheKeyboardAndAModalOneReturnsIt) {
    const auto hasKeyboard = [&](const std::string& figure) {
        settle();
        Window focus = 0;
        int revert = 0;
        XGetInputFocus(display, &focus, &revert);
        return focus == XtWindow(windowOf(figure)->shell);
    };
    it.run("g = figure('Position', [600 200 99 99]);");
    EXPECT_TRUE(hasKeyboard("g"));
    // Hiding the modal figure has to return the keyboard to g just as deleting it does.
    for (const char* end : {"delete(modal)", "set(modal, 'Visible', 'off')"}) {
        it.run("modal = figure('Position', [700 400 99 99], 'WindowStyle', 'modal');");
        EXPECT_TRUE(hasKeyboard("modal"));
        it.run(end);
        EXPECT_TRUE(hasKeyboard("g")) << end;
    }
}

TEST_F(Popup, ShownByASetEndsInEveryWayWithVisibleOff) {
    const ScreenPoint corner = inFigure(51, 200);
    // Choosing the item has to stay last, because its callback deletes a.
    const std::function<void()> endings[] = {
        [&] {
            sendClick({corner.x + 200, corner.y + 100});
        },
        [&] { sendKey(XK_Escape); },
        [&] { utSetInterruptPending(1); },
        [&] {
            EXPECT_NEAR(at("a").x, corner.x, 50);
            EXPECT_NEAR(at("a").y, corner.y, 20);
            sendClick(at("a"));
        },
    };
    it.run("set(a, 'Callback', 'log = [log ''a '']; delete(a)')");
    for (const auto& ending : endings) {
        meanwhile({ending});
        // An interrupt may end the command with an error, which errorOf takes up; the flag is then
        // cleared so that it does not stop the next script.
        it.errorOf("set(cm, 'Visible', 'on')");
        utSetInterruptPending(0);
        EXPECT_EQ(it.value("get(cm, 'Visible')"), "'off'");
        settle();
        EXPECT_FALSE(isUp());
    }
    // Only the last ending chose an item, and a menu shown by a set does not run its own callback,
    // so there is no open in the log.
    EXPECT_EQ(takeLog(), "a ");
}

}  // namespace
