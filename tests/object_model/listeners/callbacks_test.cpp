// Callbacks that run at once, wait, are dropped, fail and are interrupted.
#include "object_model/listeners/callbacks.h"
#include "include/graphics_objects.h"
#include "platform/window/events/events.h"
#include "tests/object_model/test_classes.h"

namespace {

// Drives callbacks through host scripts and reads back the order in which they ran from the script
// variable seen. The fixture makes the objects a, b and c and registers click, which queues an
// object's ButtonDownFcn together with a small payload. Whatever becomes of the callback, release
// frees its payload and adds to this counter, so a test can tell that run and dropped callbacks
// alike gave it up. The last test needs no callbacks and walks object trees directly.
int released = 0;
void release(GObject_tag*, void* argument) {
    utFree(argument);
    ++released;
}

// click(h) does what a button press on the object would: it queues the ButtonDownFcn.
void click(int, dqArray_tag**, int, dqArray_tag** prhs) {
    auto* object = static_cast<GObject_tag*>(handle2pointer(dqFirstValue(prhs[0])));
    // The queue takes over the payload and hands it back through release, even if the callback
    // never runs.
    goQueueCallback(object, object->buttonDownFcn, "ButtonDownFcn", nullptr, utMalloc(1), release, dqMakeDouble(1));
}

std::string quoted(const std::string& script) {  // for a text inside a script
    std::string doubled;
    // Doubling keeps a quote inside the text from ending it: waitfor(b, 'Tag', 'B') becomes
    // waitfor(b, ''Tag'', ''B'').
    for (const char c : script) doubled += c == '\'' ? "''" : std::string(1, c);
    return doubled;
}

class Callbacks : public testing::Test {
protected:
    Callbacks() {
        inRegisterFunction("click", click);
        // Only a refuses to be interrupted, so what is clicked during its callback has to wait. b
        // and c just append their letter.
        it.run(
            "seen = ''; a = testbox('Interruptible', 'off'); b = testbox('ButtonDownFcn', 'seen = [seen ''b''];');"
            "c = testbox('ButtonDownFcn', 'seen = [seen ''c''];');");
        released = 0;
    }
    // Some tests delete objects themselves, hence the check for each handle.
    ~Callbacks() override { it.run("for h = [a b c], if ishandle(h), delete(h), end, end"); }

    TestHost& it = objectHost();
};

}  // namespace

TEST_F(Callbacks, WaitBehindOneThatIsNotToBeInterrupted) {
    // Both clicks wait until a has written its letter, then run in the order they were queued.
    it.run("set(a, 'ButtonDownFcn', 'click(b); click(c); seen = [seen ''a''];'); click(a)");
    EXPECT_EQ(it.value("seen"), "'abc'");
    EXPECT_EQ(released, 3);
    // Once a may be interrupted, b and c run inside its callback, before it reaches its own
    // letter.
    it.run("seen = ''; set(a, 'Interruptible', 'on'); click(a)");
    EXPECT_EQ(it.value("seen"), "'bca'");
}

TEST_F(Callbacks, ThatWaitedComeFirstAsSoonAsEventsAreHandled) {
    // The callback of a is not to be interrupted. Each writes a capital letter at its start and a small one at its end.
    const struct {
        const char *a, *b, *order, *what;
    } cases[] = {
        {"click(b); click(c)", "drawnow", "'AaBCcb'", "b may be waiting for c"},
        {"click(b); click(c)", "click(d); drawnow", "'AaBCcDdb'", "new input does not overtake c"},
        {"click(b); drawnow", "click(c)", "'AaBCcb'", "drawnow changes nothing in a"},
        {"click(b); waitfor(b, 'Tag', 'B')", "", "'ABba'", "a itself waits for b"},
        {"click(b); waitfor(b, 'Tag', 'B'); click(c)", "", "'ABbaCc'", "and may not be interrupted after that"},
    };
    it.run("d = testbox;");
    for (const auto& c : cases) {
        // In the first case a writes A, queues b and c and ends with a. Then b writes B, its
        // drawnow lets c write Cc, and b ends with b, which gives AaBCcb. The Tag of b is emptied
        // for each case, or a waitfor for 'B' would find its value already there.
        it.run("seen = ''; set(a, 'ButtonDownFcn', 'seen = [seen ''A'']; " + quoted(c.a) +
               "; seen = [seen ''a''];'); set(b, 'Tag', '', 'ButtonDownFcn', 'set(b, ''Tag'', ''B''); seen = [seen "
               "''B'']; " +
               quoted(c.b) +
               "; seen = [seen ''b''];'); set(c, 'ButtonDownFcn', 'seen = [seen ''Cc''];'); set(d, 'ButtonDownFcn', "
               "'seen = [seen ''Dd''];'); click(a)");
        EXPECT_EQ(it.value("seen"), c.order) << c.what;
    }
    it.run("delete(d)");
}

TEST_F(Callbacks, OfALongQueueDoNotNestWithoutEnd) {
    // The 50 clicks pile up behind a. Each run of b calls drawnow, which may start the next
    // waiting one inside it, so depth counts how far they nest. Nesting stops at 7 deep, yet all
    // 50 get their run.
    it.run(
        "set(a, 'ButtonDownFcn', 'for k = 1:50, click(b); end'); runs = 0; depth = 0; deepest = 0;"
        "set(b, 'ButtonDownFcn', 'depth = depth + 1; deepest = max(deepest, depth); drawnow; depth = depth - 1; runs = "
        "runs + 1;'); click(a)");
    EXPECT_EQ(it.value("[runs deepest]"), "[50 7]");
}

TEST_F(Callbacks, ThatKeepComingLeaveTheProgramItsTurn) {
    // The callback queues itself again while it runs. The click accounts for two runs, the direct
    // one and one that waited, so before is 2. The third waits until drawnow, which also runs just
    // one and leaves n at 3.
    it.run("n = 0; set(a, 'ButtonDownFcn', 'n = n + 1; if n < 1000, click(a), end'); click(a); before = n; drawnow");
    EXPECT_EQ(it.value("[before n]"), "[2 3]");
    // One more click is still waiting. With n at 1000 its run does not click again, so nothing is
    // left in the queue for later tests.
    it.run("n = 1000; drawnow");
}

TEST_F(Callbacks, AreDroppedWhenTheirObjectSaysSoOrHasGone) {
    // b is dropped because its BusyAction is cancel while a is busy. c does wait, but is deleted
    // before its turn. Their payloads are released all the same, which makes three with that of a.
    it.run(
        "set(b, 'BusyAction', 'cancel'); set(a, 'ButtonDownFcn', 'click(b); click(c); delete(c); seen = [seen "
        "''a''];'); click(a)");
    EXPECT_EQ(it.value("seen"), "'a'");
    EXPECT_EQ(released, 3);
}

TEST_F(Callbacks, GoOnAfterOneThatFails) {
    // An error ends only the callback it occurs in, so b, which was waiting, still runs. The
    // heading ends in a full stop only when the error has no identifier.
    it.run("set(a, 'ButtonDownFcn', 'click(b); error(''My:id'', ''It broke.'')')");
    EXPECT_EQ(it.printed("click(a)"), "Error while evaluating testbox ButtonDownFcn\nIt broke.\n");
    EXPECT_EQ(it.value("seen"), "'b'");
    it.run("set(a, 'ButtonDownFcn', 'error(''It broke.'')')");
    EXPECT_EQ(it.printed("click(a)"), "Error while evaluating testbox ButtonDownFcn.\nIt broke.\n");
}

TEST_F(Callbacks, EndAndAreForgottenWhenTheUserInterrupts) {
    inRegisterFunction("pressControlC", [](int, dqArray_tag**, int, dqArray_tag**) { utSetInterruptPending(1); });
    it.run("set(a, 'ButtonDownFcn', 'click(b); pressControlC; seen = ''never'';')");
    // Calls click straight from C++, so that no script command is running which the interrupt
    // could end. The sink points to a local string and has to be reset before the function
    // returns.
    const auto clickWhileIdle = [this] {
        std::string printed;
        dqArray_tag* object = it.array("a");
        utSetConsoleSink(&printed);
        click(0, nullptr, 1, &object);
        utSetConsoleSink(nullptr);
        return printed;
    };
    EXPECT_EQ(clickWhileIdle(), "Interrupt while evaluating testbox ButtonDownFcn.\n");
    // Neither the rest of a nor the waiting b has run.
    EXPECT_EQ(it.value("seen"), "''");
    // One payload is from a, the other from b, whose callback was forgotten.
    EXPECT_EQ(released, 2);
    // The interrupt is used up by now, so a new callback runs normally.
    it.run("click(c)");
    EXPECT_EQ(it.value("seen"), "'c'");
    it.run("seen = ''; outer = testbox('ButtonDownFcn', 'click(a); seen = ''went on'';');");
    // An empty HostError stands for no error, so the interrupt must reach the script here. It ends
    // a, the callback of outer and the command itself, and none of them gets to write its text.
    for (const char* script : {"click(outer); seen = 'went on';", "click(a); seen = 'went on';"})
        EXPECT_NE(it.errorOf(script), HostError{});
    EXPECT_EQ(it.value("seen"), "''") << "what started the interrupted one ends too";
    it.run("delete(outer)");
}

TEST_F(Callbacks, EndTheCommandThatRunsThemWhenTheUserInterrupts) {
    inRegisterFunction("pressControlC", [](int, dqArray_tag**, int, dqArray_tag**) { utSetInterruptPending(1); });
    // The first DeleteFcn interrupts, so n stays at 1 and the command never reaches n = 10. All
    // three objects are gone nevertheless.
    it.run("n = 0; set([a b c], 'DeleteFcn', 'n = n + 1; pressControlC;')");
    EXPECT_NE(it.errorOf("delete([a b c]); n = 10;"), HostError{});
    EXPECT_EQ(it.value("{n any(ishandle([a b c]))}"), "{1 false}") << "no object stays half deleted";
}

TEST_F(Callbacks, ThatWaitedBehindADirectOneRunWithTheNextEvents) {
    // The DeleteFcn is run by delete itself. b waits behind it, and the end of delete does not
    // start b; only the next handling of events does.
    it.run("set(a, 'DeleteFcn', 'click(b); seen = [seen ''a''];'); delete(a)");
    EXPECT_EQ(it.value("seen"), "'a'");
    ws_ProcessPendingEvents(0);
    EXPECT_EQ(it.value("seen"), "'ab'");
}

TEST_F(Callbacks, SkipTheValueOfAnObjectThatTheirFirstStepDeletes) {
    // This first step runs before the callback value is evaluated. As it deletes b, the value is
    // skipped, but the call still returns 1 and releases the payload.
    auto deleteObject = [](GObject_tag* object, void*) { host().call("delete", {dqMakeDouble(object->handle)}, 0); };
    GObject_tag* object = objectOf("b");
    EXPECT_EQ(goCallInternalCallback(object, object->buttonDownFcn, "ButtonDownFcn", deleteObject, utMalloc(1), release,
                                     nullptr),
              1);
    EXPECT_EQ(it.value("{seen ishandle(b)}"), "{'' false}");
    EXPECT_EQ(released, 1);
    // With neither a value nor a first step there is nothing to run, and the payload is still
    // released.
    EXPECT_EQ(
        goCallInternalCallback(objectOf("c"), nullptr, "ButtonDownFcn", nullptr, utMalloc(1), release, dqMakeDouble(1)),
        1);
    EXPECT_EQ(released, 2);
}

TEST_F(Callbacks, KnowTheirObject) {
    it.run("set(a, 'ButtonDownFcn', 'asked = gcbo;'); click(a); set(b, 'ButtonDownFcn', {@setTag, 'by handle'});");
    EXPECT_EQ(it.value("asked == a"), "true");
    inRegisterFunction("setTag", [](int, dqArray_tag**, int, dqArray_tag** prhs) {
        // prhs[0] is the object and prhs[2] the text that stood after the function in the cell
        // array.
        host().call("set", {prhs[0], dqMakeText("Tag"), prhs[2]}, 0);
    });
    it.run("click(b)");
    EXPECT_EQ(it.value("get(b, 'Tag')"), "'by handle'");
}

TEST(TreeWalk, StopsAtTheFirstMatch) {
    TestHost& it = objectHost();
    // New children go to the front, so first, although made last, is visited before second.
    it.run(
        "top = testbox; second = testbox('Parent', top, 'UserData', 'x'); first = testbox('Parent', top, 'UserData', "
        "5);");
    struct Walk {
        std::vector<double> seen;
        double stopAt;
    } walk = {{}, it.number("first")};
    auto note = [](double handle, void* context) {
        auto* w = static_cast<Walk*>(context);
        w->seen.push_back(handle);
        // A true result ends the walk, so second is never noted.
        return handle == w->stopAt;
    };
    EXPECT_TRUE(goToEachNodeInTree(it.number("top"), note, &walk));
    EXPECT_EQ(walk.seen, (std::vector<double>{it.number("top"), it.number("first")}));
    auto isText = [](const dqArray_tag* value, void*) { return dqIs(value, dqCHAR); };
    // From top the walk passes the number 5 and finds the text 'x' in second. From first it meets
    // only the number.
    EXPECT_TRUE(goToEachUserDataInTree(it.number("top"), isText, nullptr));
    EXPECT_FALSE(goToEachUserDataInTree(it.number("first"), isText, nullptr));
    it.run("delete(top)");
}
