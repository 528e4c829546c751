// The effects of a request to close a figure.
#include "tests/figure/input_test.h"

using FigureClose = InputTest;

TEST_F(FigureClose, IsForItsCallbackToDecide) {
    const struct {
        const char *callback, *notes;
        bool stays;
    } cases[] = {
        {"'closereq'", "", false},
        {"'note(''no'')'", "no", true},
        {"''", "", true},
        {"'note(''try''); nosuchcommand'", "try", true},
        {"'note(''bye''); delete(g)'", "bye", false},
        {"'note(''once''); post(g, ''close''); drawnow'", "once", true},
        {"'set(g, ''CloseRequestFcn'', ''delete(gcbo)''); note(''next time'')'", "next time", true},
    };
    for (const auto& c : cases) {
        it.run("g = figure('CloseRequestFcn', " + std::string(c.callback) + "); drawnow");
        EXPECT_EQ(after("post(g, 'close')"), c.notes) << c.callback;
        EXPECT_EQ(it.value("ishandle(g)"), c.stays ? "true" : "false") << c.callback;
    }
    EXPECT_EQ(after("post(g, 'close')"), "");
    EXPECT_EQ(it.value("ishandle(g)"), "false") << "closing was not possible again";
}

TEST_F(FigureClose, MakesTheFigureTheCurrentOne) {
    it.run("set(f, 'CloseRequestFcn', 'note(get(0, ''CurrentFigure''))'); g = figure; drawnow");
    EXPECT_EQ(after("post(f, 'close')"), "1");
}
