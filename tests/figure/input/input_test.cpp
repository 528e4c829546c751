// Keys, clicks, motion and the wheel: which events and callbacks come, in which order, and what they find in the
// figure.
#include "tests/figure/input_test.h"

using FigureInput = InputTest;

TEST_F(FigureInput, KeysComeInOrder) {
    noteEvents({getWindowKeyPressEventInfo(), getWindowKeyReleaseEventInfo()});
    noteCallbacks("f", {"KeyPressFcn", "KeyReleaseFcn", "WindowKeyPressFcn", "WindowKeyReleaseFcn", "HelpFcn"});
    EXPECT_EQ(after("post(f, 'key', 'a')"),
              "WindowKeyPressEvent, WindowKeyPressFcn, KeyPressFcn, "
              "KeyReleaseFcn, WindowKeyReleaseEvent, WindowKeyReleaseFcn");
    EXPECT_EQ(after("post(f, 'key', 'f1')"),
              "WindowKeyPressEvent, WindowKeyPressFcn, KeyPressFcn, HelpFcn, "
              "KeyReleaseFcn, WindowKeyReleaseEvent, WindowKeyReleaseFcn");
}

TEST_F(FigureInput, KeysTellWhichTheyAre) {
    it.run("set(f, 'KeyPressFcn', @(h, e) note({e.Character e.Modifier e.Key}))");
    EXPECT_EQ(after("post(f, 'key', 'a')"), "{'a' {} 'a'}");
    EXPECT_EQ(after("post(f, 'key', 'Q', {'shift' 'alt'})"), "{'Q' {'shift' 'alt'} 'q'}");
    EXPECT_EQ(it.value("{get(f, 'CurrentCharacter') get(f, 'CurrentKey') get(f, 'CurrentModifier')}"),
              "{'Q' 'q' {'shift' 'alt'}}");
    EXPECT_EQ(after("post(f, 'key', 'leftarrow')"), "{'' {} 'leftarrow'}");
}

TEST_F(FigureInput, CharactersOfTwoBytesAreOneKey) {
    it.run("set(f, 'KeyPressFcn', @(h, e) note(e.Character))");
    UI_EventRecord event(gf_window(figure()));
    for (const int byte : {0xc3, 0xa9}) {
        event.initializeKeyDown(-1, byte, 0);
        ws_InjectEvent(event);
    }
    EXPECT_EQ(after(""), "\xc3\xa9");
}

TEST_F(FigureInput, ClicksComeInOrder) {
    noteEvents({getWindowButtonDownEventInfo(), getWindowButtonUpEventInfo(), getWindowButtonMotionEventInfo()});
    noteCallbacks("f", {"WindowButtonDownFcn", "ButtonDownFcn", "WindowButtonUpFcn", "WindowButtonMotionFcn",
                        "WindowScrollWheelFcn"});
    EXPECT_EQ(after("post(f, 'click', [20 30])"),
              "WindowButtonDownEvent, WindowButtonDownFcn, ButtonDownFcn, WindowButtonUpEvent, WindowButtonUpFcn");
    EXPECT_EQ(after("post(f, 'motion', [21 31])"), "WindowButtonMotionEvent, WindowButtonMotionFcn");
    EXPECT_EQ(after("post(f, 'scroll', 2)"), "WindowScrollWheelFcn");
    it.run("set(f, 'WindowButtonMotionFcn', '')");
    EXPECT_EQ(after("post(f, 'motion', [90 90])"), "WindowButtonMotionEvent");
    EXPECT_EQ(it.value("get(f, 'CurrentPoint')"), "[101 50]") << "moved without a callback that could read it";
}

TEST_F(FigureInput, ClicksTellWhatTheyAreOn) {
    it.run(
        "a = axes('Units', 'pixels', 'Position', [50 20 100 60]); b = axes('Units', 'pixels', 'Position', [160 20 30 "
        "30]);"
        "set([f a b], 'ButtonDownFcn', 'note({gcbo get(f, ''CurrentPoint'') get(f, ''SelectionType'') get(f, "
        "''CurrentAxes'') == a})')");
    const struct {
        const char *post, *seen;
    } cases[] = {
        {"[100 40]", "{a [100 40] 'normal' true}"},           {"[100 41], 'alt'", "{a [100 41] 'alt' true}"},
        {"[100 42], 'extend'", "{a [100 42] 'extend' true}"}, {"[100 43], 'open'", "{a [100 43] 'open' true}"},
        {"[170 30]", "{b [170 30] 'normal' false}"},          {"[5 5]", "{f [5 5] 'normal' false}"},
    };
    for (const auto& c : cases) {
        std::string seen = after("post(f, 'click', " + std::string(c.post) + ")");
        EXPECT_EQ(seen, it.value(c.seen)) << c.post;
    }
}

TEST_F(FigureInput, AnotherFigureBecomesTheCurrentOne) {
    it.run("g = figure('Position', [50 50 200 100]); drawnow");
    noteCallbacks("f", {"WindowButtonDownFcn", "ButtonDownFcn", "WindowButtonUpFcn"});
    EXPECT_EQ(after("post(f, 'click', [20 30])"), "WindowButtonDownFcn, ButtonDownFcn, WindowButtonUpFcn");
    EXPECT_EQ(it.value("get(0, 'CurrentFigure') == f"), "true");
}

TEST_F(FigureInput, CallbacksWaitBehindOneThatIsNotToBeInterrupted) {
    it.run("axes('Units', 'pixels', 'Position', [50 20 100 60], 'ButtonDownFcn', 'note(''axes'')');");
    noteCallbacks("f", {"WindowButtonDownFcn", "ButtonDownFcn", "WindowButtonUpFcn"});
    it.run("set(f, 'KeyPressFcn', 'note(''{''); post(f, ''click'', [100 40]); drawnow; note(''}'')')");
    const struct {
        const char *interruptible, *busyAction, *seen;
    } cases[] = {
        {"on", "queue", "{, WindowButtonDownFcn, axes, WindowButtonUpFcn, }"},
        {"off", "queue", "{, }, WindowButtonDownFcn, axes, WindowButtonUpFcn"},
        {"off", "cancel", "{, }, axes"},  // which has a BusyAction of its own
    };
    for (const auto& c : cases) {
        it.run("post(f, 'click', [5 5]); drawnow; set(f, 'Interruptible', '" + std::string(c.interruptible) +
               "', 'BusyAction', '" + c.busyAction + "')");
        takeNotes();
        EXPECT_EQ(after("post(f, 'key', 'a')"), c.seen) << c.interruptible << ' ' << c.busyAction;
    }
}

// Any event or callback may delete the figure.
TEST_F(FigureInput, AnyCallbackMayDeleteTheFigure) {
    const struct {
        const char *callback, *post;
    } cases[] = {
        {"WindowKeyPressFcn", "'key', 'f1'"},
        {"KeyPressFcn", "'key', 'f1'"},
        {"HelpFcn", "'key', 'f1'"},
        {"KeyReleaseFcn", "'key', 'a'"},
        {"WindowKeyReleaseFcn", "'key', 'a'"},
        {"WindowButtonDownFcn", "'click', [20 30], 'alt'"},
        {"ButtonDownFcn", "'click', [20 30], 'alt'"},
        {"WindowButtonUpFcn", "'click', [20 30], 'alt'"},
        {"WindowButtonMotionFcn", "'motion', [20 30]"},
        {"WindowScrollWheelFcn", "'scroll', 1"},
        {"ResizeFcn", "'resize', [300 200]"},
        {"CloseRequestFcn", "'close'"},
    };
    for (const auto& c : cases) {
        it.run("g = figure('Position', [50 50 200 100]); drawnow; set(g, '" + std::string(c.callback) +
               "', 'delete(gcbo); note(''gone'')')");
        EXPECT_EQ(after("post(g, " + std::string(c.post) + ")"), "gone") << c.callback;
        EXPECT_EQ(it.value("ishandle(g)"), "false") << c.callback;
    }
}

TEST_F(FigureInput, AnyListenerMayDeleteTheFigure) {
    QBEventInfo* const events[] = {getWindowKeyPressEventInfo(),     getWindowKeyReleaseEventInfo(),
                                   getWindowButtonDownEventInfo(),   getWindowButtonUpEventInfo(),
                                   getWindowButtonMotionEventInfo(), getResizeEventInfo(),
                                   getResizeEventInternalInfo()};
    for (QBEventInfo* event : events) {
        it.run("g = figure('Position', [50 50 200 100]); drawnow;");
        noteCallbacks(
            "g", {"KeyPressFcn", "WindowButtonDownFcn", "WindowButtonUpFcn", "WindowButtonMotionFcn", "ResizeFcn"});
        FunctionListener deletes([this](QBEvent&) { it.run("delete(g)"); });
        QBInterface* figure = ggo_qbi(static_cast<GObject_tag*>(handle2pointer(it.number("g"))));
        figure->addListener(figure, event, &deletes);
        it.run(
            "post(g, 'motion', [3 3]); post(g, 'key', 'a'); post(g, 'click', [20 30]); post(g, 'resize', [300 200]); "
            "drawnow; drawnow");
        EXPECT_EQ(it.value("ishandle(g)"), "false") << event->getName();
    }
}
