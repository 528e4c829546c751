// Dialogs of the window system, and tool bars with their icons.
#pragma once

#include <cstdint>

#include "platform/window/window_types.h"

struct _WidgetRec;
struct dqArray_tag;
class dqFont;

struct SelectFileParamInfo {
    const char* title;
    int x, y;
    const char *startDirectory, *defaultName;
    const char **patterns, **descriptions;  // descriptions may be null
    int count;
    const char **defaultPatterns, **defaultDescriptions;
    int zero;
    int mode;                 // 0 directory, 1 save, 2 open
    char *directory, *names;  // out, from utMalloc; directory ends in "/"; several names joined by ";"
    int multiSelect;          // in: flag; out: chosen filter from 0
};
int wsSelectFile(SelectFileParamInfo*);  // 0 when cancelled
int wsSelectDir(SelectFileParamInfo*);
int ws_getrgb(double* r, double* g, double* b, const char* title);  // in: start colour; changed only when chosen
int ws_GetFont(WinRec*, bool given, dqFont*, const char* title);    // edits the font in place only when chosen

int showFileDialog(SelectFileParamInfo*);  // the Motif dialog for all three modes; cancelled without a display

// The implementations of the functions above. A null one means "cancelled". Tests install their own.
struct DialogHooks {
    decltype(&wsSelectFile) selectFile, selectDir;
    decltype(&ws_getrgb) rgb;
    decltype(&ws_GetFont) font;
};
extern DialogHooks wsDialogHooks;

class ToolButtonCallbackTable {
public:
    virtual ~ToolButtonCallbackTable();
    virtual void setActionCallback(void (*)(void*));
    virtual void setClientData(void*);

protected:
    void (*action_)(void*) = nullptr;
    void* clientData_ = nullptr;
};
class WmToolButton : public ToolButtonCallbackTable {
public:
    virtual void release();  // deletes the button
    virtual void setVisible(bool);
    virtual void setEnabled(bool);
    virtual void setTooltip(const char*);
    virtual void setSeparator(bool);
    virtual void setIcon(WSCData*);      // copied; null for none
    virtual _WidgetRec* widget() const;  // null without a display
};
class WmPushButton : public WmToolButton {};
class WmToggleButton : public WmToolButton {
public:
    virtual bool getState();
    virtual void setState(bool);

private:
    bool state_ = false;
};
class WmToolbar {
public:
    virtual ~WmToolbar();
    virtual void release();
    virtual void setVisible(bool);
    virtual WmPushButton* makePushButton();
    virtual WmToggleButton* makeToggleButton();
};
WmToolbar* wm_CreateToolbar(WinRec*);        // null for a record without a window
void wm_UpdateToolbar(WinRec*, WmToolbar*);  // makes room for its changes now, not at the next pump pass
// Icon pixels. Sets *trueColor to 1 for M-by-N-by-3 data.
WSCData* wm_CreateWSCData(WinRec*, Colortable_tag*, dqArray_tag* cdata, uint8_t* trueColor);
void wm_DestroyWSCData(WinRec*, WSCData*);
