/*
 * Ends in-place edits of text objects in every way a script can bring about here, and checks what
 * is stored and what the peer is asked to do. SetUp draws two texts and leaves t in editing, so a
 * test begins with an open edit and with u idle. Results are read from the properties of the
 * texts, or from the names of the peer methods that peerCallsOf collected while a script ran.
 */
#include "tests/peers/java/controls/peer_calls.h"
#include "tests/support/scratch_folder.h"

namespace {

struct JavaTextEdit : InFrame {
    void SetUp() override {
        InFrame::SetUp();
        it.run("t = text(0.2, 0.5, 'old'); u = text(0.6, 0.5, 'other'); drawnow; set(t, 'Editing', 'on')");
    }
};

TEST_F(JavaTextEdit, StoresWhatWasTypedWhenTheEditEnds) {
    const ScratchFolder folder;
    const std::string ends[] = {"post(t, 'key', 'escape')",
                                "post(t, 'key', 'return', {'control'})",
                                "post(t, 'action')",
                                "post(f, 'click', [2 2])",
                                "set(t, 'Editing', 'off')",
                                "set(u, 'Editing', 'on')",
                                "print '" + folder / "a.png" + "'"};
    // Each round turns editing off before it replaces the String, so the previous edit cannot
    // store its text over {'a'}. End puts the caret behind a, Return opens a second line and b
    // fills it: {'a'; 'b'}. The change of Color and the drawnow fall in the middle of the edit and
    // must not lose what was typed.
    for (const std::string& end : ends) {
        it.run(
            "set(t, 'Editing', 'off', 'String', {'a'}, 'Editing', 'on'); post(t, 'key', 'end');"
            "post(t, 'key', 'return'); post(t, 'key', 'b'); set(t, 'Color', 'r'); drawnow;" +
            end + "; drawnow");
        EXPECT_EQ(it.value("{get(t, 'Editing') get(t, 'String')}"), it.value("{'off' {'a'; 'b'}}")) << end;
    }
}

TEST_F(JavaTextEdit, ReusesItsPeerAndStoresNoUnchangedText) {
    it.watch("t");
    // Moving the edit from t to u adds no second control, so the peer that showed t now shows u.
    // Nothing was typed into t, so its edit ends without a set of String.
    EXPECT_EQ(peerCallsOf("set(u, 'Editing', 'on')", "addControl"), "");
    EXPECT_EQ(std::ranges::count(it.takeEvents(), "set String"), 0);
    EXPECT_EQ(it.value("get(t, 'Editing')"), "'off'");
}

// Or the field would keep the colour of the text before.
TEST_F(JavaTextEdit, TakesTheFiguresColorWhereAxesHaveNone) {
    it.run("set(gca, 'Color', 'none'); drawnow");
    EXPECT_NE(peerCallsOf("set(u, 'Editing', 'on')", "Background"), "");
}

TEST_F(JavaTextEdit, EndsWithItsTextOrItsFigure) {
    // The default part matches names that contain Control, so this exact result also says that no
    // control is removed: the peer of a deleted text is only hidden. It is removed with the
    // figure, below.
    EXPECT_EQ(peerCallsOf("delete(t); drawnow"), "setControlVisible ");
    it.run("set(u, 'Editing', 'on'); post(u, 'action', 'late')");
    EXPECT_EQ(peerCallsOf("delete(f); drawnow", "removeControl"), "removeControl ");
}

}  // namespace
