// Forwards to the dialog hooks. A missing hook returns 0, which callers take as "cancelled".
#include "platform/window/dialogs.h"

#include "platform/window/x11/modal_dialog.h"

// Sends each dialog request through wsDialogHooks, a global table whose entries can be replaced
// while the program runs; files and directories start out with the same function, which has only
// the info it is given to tell them apart.
DialogHooks wsDialogHooks = {showFileDialog, showFileDialog, showColorDialog, showFontDialog};

int wsSelectFile(SelectFileParamInfo* info) { return wsDialogHooks.selectFile ? wsDialogHooks.selectFile(info) : 0; }
int wsSelectDir(SelectFileParamInfo* info) { return wsDialogHooks.selectDir ? wsDialogHooks.selectDir(info) : 0; }
int ws_getrgb(double* r, double* g, double* b, const char* title) {
    return wsDialogHooks.rgb ? wsDialogHooks.rgb(r, g, b, title) : 0;
}
int ws_GetFont(WinRec* window, bool given, dqFont* font, const char* title) {
    return wsDialogHooks.font ? wsDialogHooks.font(window, given, font, title) : 0;
}
