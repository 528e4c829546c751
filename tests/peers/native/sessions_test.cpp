// Random sessions in native figures, without a window manager.
#include "tests/support/random_sessions.h"

#include "platform/window/dialogs.h"

#include "tests/support/local_loops.h"

namespace {

struct NativeFigures : InLocalLoops {
    void SetUp() override {
        InLocalLoops::SetUp();
        allowMenusThatCannotOpen();
        // A drag across the menu bar can choose Open, which would wait for an answer.
        wsDialogHooks.selectFile = [](SelectFileParamInfo*) { return 0; };
    }
    void closeByUser(const std::string& figure) {
        HandleWMClose(nullptr, windowOf(figure), nullptr);
        settle();
    }
    // Menus run loops of their own, which end only when something is chosen or the menu is closed.
    void clickAndChoose(ScreenPoint point, unsigned button, KeySym key) {
        meanwhile({[=, this] { sendButton(button, false); }, [this] { sendKey(XK_Down); }, [=, this] { sendKey(key); },
                   [this] { sendKey(XK_Escape); }, [this] { sendKey(XK_Escape); }});
        movePointer(point);
        sendButton(button, true);
        XSync(display, False);
        finishSteps();
    }
};

using NativeSession = RandomSession<NativeFigures>;

TEST_F(NativeSession, LeavesTheProgramAlive) { play(); }

}  // namespace
