// A user and a script who work at the same figures at random: they make, place, type, click, choose, copy and close.
// Whatever they do, the program must live on and the toolkit must not complain. Screen is the fixture of one kind of
// figure; it says how to close a window and how to work a menu that may or may not open.
//
//   struct Figures : InLocalLoops { void closeByUser(const std::string& figure); void clickAndChoose(ScreenPoint, ...);
//   }; using Session = RandomSession<Figures>; TEST_F(Session, LeavesTheProgramAlive) { play(); }
//
// Each session prints its seed. The environment chooses others:
//   SESSION_SEED=7 SESSION_STEPS=300 build/tests/NAME      plays one and prints its steps
//   SESSION_SECONDS=600 build-sanitize/tests/NAME          plays one after the other for ten minutes
#pragma once

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <random>

#include "object_model/graphics_object.h"
#include "platform/window/windows.h"
#include "ui/common/component.h"

#include "tests/support/on_screen.h"

// Draws weighted random actions and carries them out as scripts or as real input, until the steps
// are used up or the test fails. Most actions first call take(), which puts a randomly chosen
// object into the script variable h, and then work on h. Errors of these scripts are dropped, so a
// session fails through the checks of the fixture or through the sum at its end. The draws come
// from random_, which is seeded anew for each session.
template <class Screen>
class RandomSession : public Screen {
protected:
    void play() {
        // With the default of 0 seconds the end is already reached after the first session, so the
        // loop plays just one.
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(setting("SESSION_SECONDS", 0));
        unsigned seed = setting("SESSION_SEED", 1);
        do {
            // The next session takes the next seed, so a long run covers a row of numbers, and the
            // one that failed can be played alone.
            playOne(seed++, setting("SESSION_STEPS", 120));
        } while (!this->HasFailure() && std::chrono::steady_clock::now() < end);
    }

private:
    using Point = typename Screen::ScreenPoint;
    using Words = std::initializer_list<const char*>;

    // A variable that is set but does not begin with a number counts as 0, not as the default.
    static int setting(const char* name, int otherwise) {
        const char* value = std::getenv(name);
        return value ? std::atoi(value) : otherwise;
    }
    // Gives 0 to limit - 1. The limit must be above 0, as the remainder of a division by 0 is
    // undefined.
    int below(int limit) { return static_cast<int>(random_() % unsigned(limit)); }
    // A word that is listed more than once is drawn more often: 'normal' three times beside
    // 'modal' makes three windows in four normal.
    std::string oneOf(Words words) { return words.begin()[below(int(words.size()))]; }
    // Left, bottom, width and height. The corner lies at most at 349 and 249, but the size reaches
    // 154 by 64, so a control can stick out of a figure of 400 by 300.
    std::string place() {
        return "[" + std::to_string(below(350)) + " " + std::to_string(below(250)) + " " +
               std::to_string(5 + below(150)) + " " + std::to_string(5 + below(60)) + "]";
    }

    // What a callback does to the objects around it
    std::string callback() {
        // Each entry is a quoted string of the script language, ready to be pasted behind a
        // property name. Quotes inside it are therefore doubled.
        return oneOf({"''", "''", "'k = k + 1;'", "'delete(gcbo)'", "'delete(gcbf)'",
                      "'set(gcbo, ''Enable'', ''off'')'", "'set(gcbo, ''String'', ''new'')'", "'uicontrol;'",
                      "'figure;'", "'drawnow'", "'set(gcbo, ''Position'', [1 1 50 20])'",
                      "'set(gcbf, ''Visible'', ''off'')'", "'error(''on purpose'')'", "'copyobj(gcbo, gcbf);'"});
    }
    std::string style() {
        return oneOf({"'pushbutton'", "'slider'", "'radiobutton'", "'checkbox'", "'togglebutton'", "'edit'", "'text'",
                      "'frame'", "'popupmenu'", "'listbox'"});
    }

    // Sets the script's variable h to one of the objects, if there is any.
    bool take(const std::string& objects) {
        // On an empty list h keeps its old value, which may name a deleted object, so callers must
        // look at the result before they use h.
        run("all = " + objects + ";");
        const int count = static_cast<int>(this->it.number("count(all)"));
        // Scripts count from 1: for three objects, below() gives 0 to 2 and the index is 1 to 3.
        if (count > 0) run("h = all(" + std::to_string(1 + below(count)) + ");");
        return count > 0;
    }
    bool takeControl() { return take("findobj(0, 'Type', 'uicontrol')"); }
    bool takeFigure() { return take("get(0, 'Children')"); }

    // An error is an answer, too.
    void run(const std::string& script) {
        // Noted before it runs, so that a step which ends the program is the last one printed.
        note(script);
        // Callbacks may have deleted or changed what the script names, so errors are expected here
        // and do not fail the test.
        this->it.errorOf(script);
    }
    void note(const std::string& step) {
        if (std::getenv("SESSION_SEED")) std::fprintf(stderr, "%s\n", step.c_str());
    }

    // A point of h on the screen, mostly inside it
    Point pointInObject() {
        // h must name a living object, so this is called right after a take() that succeeded.
        GObject_tag* object = this->objectOf("h");
        GObject_tag* figure = get_parent_figure(object);
        zkrect window = {}, part = {};
        wm_GetWindowRect(gf_window(figure), &window);
        // A figure is its own whole window, measured from 0. For other objects the rectangle is
        // asked for in pixels of the window.
        if (object == figure)
            part = {0, 0, window.bottom - window.top, window.right - window.left};
        else
            getUicontrolPixelPosition(object, &part);
        // The 3 lets the point fall slightly outside: a width of 60 gives offsets of 0 to 62. It
        // also keeps the limit above 0 for an object without any size.
        const int x = part.left + below(part.right - part.left + 3), y = part.top + below(part.bottom - part.top + 3);
        // Turns an offset from the top left, counted from 0, into the form inFigure() takes. In a
        // window 300 high, y = 0 becomes 300, the top row, and y = 299 becomes 1, the bottom row.
        return this->inFigure(x + 1, window.bottom - window.top - y, std::to_string(figure->handle));
    }

    void makeFigure() {
        // Keeps this action from piling up windows. Callbacks that run 'figure;' are not held to
        // this limit.
        if (this->it.number("count(get(0, 'Children'))") < 3)
            run("f = figure('Position', [" + std::to_string(1 + below(400)) + " " + std::to_string(1 + below(300)) +
                " 400 300], 'MenuBar', " + oneOf({"'none'", "'figure'"}) + ", 'WindowStyle', " +
                oneOf({"'normal'", "'normal'", "'normal'", "'modal'"}) + ");");
    }
    void makeControl() {
        // Panels are parents too, so controls also come to lie inside panels that are later
        // deleted along with their figure.
        if (take("[get(0, 'Children'); findobj(0, 'Type', 'uipanel')]"))
            run("uicontrol('Parent', h, 'Style', " + style() + ", 'Position', " + place() + ", 'String', " +
                oneOf({"'a'", "{'one'; 'two'; 'three'}", "''"}) + ", 'Max', " + oneOf({"1", "2"}) +
                ", 'TooltipString', " + oneOf({"''", "'tip'"}) + ", 'Callback', " + callback() + ", 'KeyPressFcn', " +
                callback() + ", 'ButtonDownFcn', " + callback() + ");");
    }
    void makeOther() {
        // Some of the menu entries delete themselves or their figure when chosen, so a menu can
        // lose its ground while it is being worked.
        if (takeFigure())
            run(oneOf({"uipanel('Parent', h, 'Title', 'T', 'Position', [0.1 0.1 0.5 0.5]);",
                       "m = uimenu(h, 'Label', 'M'); uimenu(m, 'Label', 'a', 'Callback', 'k = 1;'); uimenu(m, 'Label', "
                       "'b', 'Callback', 'delete(gcbo)');",
                       "c = uicontextmenu('Parent', h); uimenu(c, 'Label', 'a', 'Callback', 'k = 1;'); uimenu(c, "
                       "'Label', 'b', 'Callback', 'delete(gcbf)'); set([h; get(h, 'Children')], 'UIContextMenu', c)",
                       "axes('Parent', h); plot(1:3);", "t = uitoolbar(h); uipushtool(t, 'CData', zeros(9, 9, 3));"}));
    }
    void placeObject() {
        // Without 'Units' the numbers are read in the units the control has now. After
        // changeObject() has set 'normalized', a width of 50 means fifty times the parent. Figures
        // are moved only when there is no control.
        if (takeControl())
            run("set(h, " + oneOf({"'Position', ", "'Units', 'pixels', 'Position', "}) + place() + ")");
        else if (takeFigure())
            run("set(h, 'Position', [" + std::to_string(below(300)) + " " + std::to_string(below(300)) + " " +
                std::to_string(50 + below(500)) + " " + std::to_string(50 + below(400)) + "])");
    }
    void changeObject() {
        if (!takeControl()) return;
        run("set(h, " +
            oneOf({"'Enable', 'off'", "'Enable', 'on'", "'Enable', 'inactive'", "'Visible', 'off'", "'Visible', 'on'",
                   "'String', 'x|y|z'", "'String', ''", "'Value', 1", "'Value', 7", "'FontSize', 14", "'Max', 3",
                   "'BackgroundColor', 'r'", "'CData', zeros(5, 5, 3)", "'TooltipString', 'other'",
                   "'Units', 'normalized'"}) +
            ")");
        // One time in four the style changes as well, while the other properties keep values that
        // were made for the old style.
        if (below(4) == 0) run("set(h, 'Style', " + style() + ")");
    }
    void changeFigure() {
        if (takeFigure())
            run("set(h, " +
                oneOf({"'Visible', 'off'", "'Visible', 'on'", "'Color', 'c'", "'Resize', 'off'", "'Resize', 'on'",
                       "'MenuBar', 'figure'", "'MenuBar', 'none'", "'WindowStyle', 'normal'", "'Pointer', 'watch'"}) +
                ")");
    }
    void typeText() {
        note("type");
        // Only a visible figure gets the keyboard, since XSetInputFocus raises an X error for a
        // window that is not viewable, and that would fail the test. Without one, the keys go
        // wherever the focus is.
        if (take("findobj(0, 'Type', 'figure', 'Visible', 'on')"))
            this->giveKeyboardTo(std::to_string(this->it.number("h")));
        // Sends one to six keys, about two thirds of them characters and the rest keys that move,
        // confirm, erase or cancel.
        for (int i = below(6); i >= 0; --i)
            if (below(3) > 0)
                this->type(oneOf({"a", "B", " ", "7"}));
            else
                this->pressKey(std::initializer_list<KeySym>{XK_Tab, XK_Return, XK_Down, XK_Up, XK_BackSpace, XK_Escape}
                                   .begin()[below(6)]);
    }
    void clickObject() {
        // Three times in four the target is a control, otherwise a figure.
        if (!(below(4) ? takeControl() : takeFigure())) return;
        note("click");
        below(5) ? this->click(pointInObject()) : this->doubleClick(pointInObject());
    }
    void dragFromObject() {
        if (!takeControl()) return;
        note("drag");
        this->movePointer(pointInObject());
        this->press();
        // The press may have run a callback that deleted objects, so the target is looked up
        // afresh. It can be the same control again.
        if (takeControl()) this->movePointer(pointInObject());
        // Released even when no target is left, so that the button is not still held in the steps
        // that follow.
        this->release();
    }
    // With the third button, or in a popup menu or the menu bar
    void choose() {
        if (!take("[findobj(0, 'Style', 'popupmenu'); get(0, 'Children')]")) return;
        note("choose");
        // The fixture has to bring clickAndChoose(), because whether a menu opens at this point
        // depends on the object, the button and the kind of figure.
        this->clickAndChoose(pointInObject(), below(2) ? Button3 : Button1, below(2) ? XK_Return : XK_Escape);
    }
    void copy() {
        // A control is copied beside itself in half of the cases. Otherwise h is replaced by a
        // figure, which is then read as a whole.
        if (takeControl() && below(2) == 0) return run("copyobj(h, get(h, 'Parent'));");
        if (takeFigure()) run(oneOf({"p = getframe(h);", "p = pixels(h);", "s = handle2struct(h);"}));
    }
    void close() {
        const int way = below(4);
        if (way == 0 && takeFigure()) {
            note("close");
            return this->closeByUser(std::to_string(this->it.number("h")));
        }
        // Way 1 deletes a figure from the script, ways 2 and 3 a control. Way 0 also ends here,
        // with a control, if there was no figure for the user to close.
        if (way == 1 ? takeFigure() : takeControl()) run("delete(h)");
    }

    void playOne(unsigned seed, int steps) {
        // The weights add up to 44, so making or clicking a control comes up 8 times in 44 each.
        const struct {
            int weight;
            void (RandomSession::*act)();
        } actions[] = {
            {2, &RandomSession::makeFigure},  {8, &RandomSession::makeControl},  {2, &RandomSession::makeOther},
            {3, &RandomSession::placeObject}, {4, &RandomSession::changeObject}, {2, &RandomSession::changeFigure},
            {5, &RandomSession::typeText},    {8, &RandomSession::clickObject},  {2, &RandomSession::dragFromObject},
            {3, &RandomSession::choose},      {2, &RandomSession::copy},         {3, &RandomSession::close}};
        int all = 0;
        for (const auto& action : actions) all += action.weight;
        std::printf("session %u of %d steps\n", seed, steps);
        // Flushed at once, because the seed would be lost in the buffer if the session killed the
        // program.
        std::fflush(stdout);
        random_.seed(seed);
        // Clears away what the session before has left, so that a session played alone starts with
        // the same objects as one in a row.
        run("delete(get(0, 'Children')); k = 0; f = figure('Position', [101 201 400 300]);");
        for (int step = 0; step < steps && !this->HasFailure(); ++step) {
            // Walks along the weights until the number drawn is used up. For 11: minus 2 is 9,
            // minus 8 is 1, minus 2 is below 0, so the third action, makeOther, is taken. As the
            // number is less than the sum, the walk stops inside the table.
            int at = below(all);
            const auto* action = actions;
            while ((at -= action->weight) >= 0) ++action;
            (this->*action->act)();
            // Handles what the action set off before the next one is drawn, so that a complaint
            // shows up at the step that caused it.
            this->settle();
        }
        // Shows that scripts still run and give right results after all that has happened.
        EXPECT_EQ(this->it.value("1 + 1"), "2") << "in session " << seed;
    }

    std::mt19937 random_;
};
