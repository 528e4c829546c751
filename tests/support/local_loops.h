// Operates popups and dialogs, whose loops do not return until they have ended. Include this header last.
//
//   meanwhile({[&] { send(middleOf(labelled("Cancel")), Button1); }});
//   EXPECT_EQ(wsSelectFile(&request), 0);
#pragma once

#include <deque>
#include <functional>

#include "tests/support/on_screen.h"

#include <Xm/Label.h>
#include <Xm/LabelG.h>
#include <Xm/XmP.h>

// Drives a blocking popup or dialog from inside its own event loop. A test queues steps with
// meanwhile() and then makes the call that blocks; a toolkit timer, which that loop dispatches,
// runs one step each time the input has gone quiet. The steps find widgets by label and send fake
// input to them. Steps left over at the end, or a long silence after the last one, fail the test.
class InLocalLoops : public OnScreen {
protected:
    void TearDown() override {
        // The timer holds a pointer to this object, so it must not outlive the test.
        if (timer_) XtRemoveTimeOut(timer_);
        EXPECT_TRUE(steps_.empty()) << "a loop has ended early";
        OnScreen::TearDown();
    }

    // The toolkit complains about a menu whose window has gone, or whose click has been followed by another one.
    static void allowMenusThatCannotOpen() {
        ZJR_SetComplaintHook([](const char* text) {
            if (std::string_view(text).find("XtGrabPointer failed") == std::string_view::npos) ADD_FAILURE() << text;
        });
    }

    // Each step runs after all input of the previous one has been handled. Steps must not process events themselves.
    void meanwhile(const std::vector<std::function<void()>>& steps) {
        // Whatever a step captures by reference must live until the step has run, which is after
        // this function returns.
        steps_.insert(steps_.end(), steps.begin(), steps.end());
        quietTicks_ = 0;
        if (!timer_) arm();
    }

    // Handles events until every step has run.
    void finishSteps() {
        while (!steps_.empty()) it.run("pause(0.01)");
    }

    void sendMotion(ScreenPoint point) { XTestFakeMotionEvent(display, -1, point.x, point.y, CurrentTime); }
    void sendButton(unsigned button, bool down) { XTestFakeButtonEvent(display, button, down, CurrentTime); }
    void sendClick(ScreenPoint point, int times = 1) {
        sendMotion(point);
        // Even turns press and odd ones release, so two clicks send four events.
        for (int i = 0; i < 2 * times; ++i) sendButton(Button1, i % 2 == 0);
    }
    void sendKey(KeySym symbol) {
        // A symbol is plain if its key gives it without Shift: where "a" and "A" share a key, only
        // "A" needs Shift held around it.
        const bool isPlain = XkbKeycodeToKeysym(display, XKeysymToKeycode(display, symbol), 0, 0) == symbol;
        if (!isPlain) changeKey(XK_Shift_L, true);
        for (const bool down : {true, false}) changeKey(symbol, down);
        if (!isPlain) changeKey(XK_Shift_L, false);
    }
    void sendLine(std::string_view ascii) {
        // Printable ASCII characters have key symbols equal to their codes.
        for (const KeySym symbol : ascii) sendKey(symbol);
        sendKey(XK_Return);
    }

    static ScreenPoint middleOf(Widget widget) {
        Position x = 0, y = 0;
        // A null widget, as labelled() returns after a failure, gives the corner 0, 0 instead of a
        // crash.
        if (widget) XtTranslateCoords(widget, XtWidth(widget) / 2, XtHeight(widget) / 2, &x, &y);
        return {x, y};
    }
    static std::string labelOf(Widget widget) {
        if (!XmIsLabel(widget) && !XmIsLabelGadget(widget)) return "";
        XmString string = nullptr;
        // The toolkit hands out a copy of the label, which is freed below like the unparsed text.
        XtVaGetValues(widget, XmNlabelString, &string, nullptr);
        auto* text = static_cast<char*>(
            XmStringUnparse(string, nullptr, XmMULTIBYTE_TEXT, XmMULTIBYTE_TEXT, nullptr, 0, XmOUTPUT_ALL));
        const std::string label = text ? text : "";
        XtFree(text);
        XmStringFree(string);
        return label;
    }
    // The first managed widget below root, its popups included, that passes the test.
    static Widget findWidget(Widget root, const std::function<bool(Widget)>& test) {
        // A widget being destroyed can still be in its parent's lists until the toolkit finishes
        // the job.
        if (root->core.being_destroyed) return nullptr;
        if (!XtIsShell(root) && XtIsManaged(root) && test(root)) return root;
        std::vector<Widget> below;
        // Gadgets have no popup list, hence the check.
        if (XtIsWidget(root)) below.assign(root->core.popup_list, root->core.popup_list + root->core.num_popups);
        if (XtIsComposite(root)) {
            const CompositePart& part = reinterpret_cast<CompositeWidget>(root)->composite;
            below.insert(below.end(), part.children, part.children + part.num_children);
        }
        for (const Widget child : below)
            if (const Widget found = findWidget(child, test)) return found;
        return nullptr;
    }
    static Widget labelled(Widget root, const std::string& label) {
        const Widget found = findWidget(root, [&](Widget widget) { return labelOf(widget) == label; });
        EXPECT_TRUE(found) << "nothing is labelled " << label;
        return found;
    }
    static Widget dialogs() { return ZJR_GetRootDisplayInfo()->appShell(); }

private:
    void arm() {
        timer_ = XtAppAddTimeOut(
            ZJR_GetAppContext(), 20, [](XtPointer self, XtIntervalId*) { static_cast<InLocalLoops*>(self)->step(); },
            this);
    }
    void step() {
        // A timeout fires only once, so its id is void from here on and must not be removed.
        timer_ = 0;
        XSync(display, False);
        // XSync has fetched all events caused so far; any still unhandled restart the count. A
        // step thus needs two quiet ticks in a row, about 40 ms.
        quietTicks_ = XPending(display) ? 0 : quietTicks_ + 1;
        // 500 ticks of 20 ms. The count gets this far only with no steps left, as a waiting step
        // resets it at 2.
        if (constexpr int tenSeconds = 500; quietTicks_ == tenSeconds) {
            ADD_FAILURE() << "a loop goes on after the last step";
            utSetInterruptPending(1);
        } else if (quietTicks_ >= 2 && !steps_.empty()) {
            quietTicks_ = 0;
            const std::function<void()> next = std::move(steps_.front());
            steps_.pop_front();
            next();
            // Sends the step's input and waits until the server has processed it, so that the next
            // tick sees the resulting events.
            XSync(display, False);
        }
        // Armed again only after the step, so that steps never overlap.
        arm();
    }

    std::deque<std::function<void()>> steps_;
    XtIntervalId timer_ = 0;
    int quietTicks_ = 0;
};
