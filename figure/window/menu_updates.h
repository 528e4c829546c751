// A figure can hold back the changes to the peers of its menus and tool bars. A Java frame does so except while it
// rebuilds them at a commit; a native figure only while one of them is being made.
#pragma once

#include "figure/window/native_record.h"

// False without a window. While updates are held it also notes that a rebuild is due.
bool gf_MenuUpdateEnabled(double figureHandle);
void sf_MenuUpdateEnabled(double figureHandle, bool enabled);

// Allows or holds updates until the end of the scope, and then does the opposite. The figure may be deleted meanwhile.
class MenuUpdateScope {
public:
    MenuUpdateScope(GObject_tag* figure, bool enabled) : figure_(figure), enabled_(enabled) { switchTo(enabled); }
    ~MenuUpdateScope() { switchTo(!enabled_); }
    MenuUpdateScope(const MenuUpdateScope&) = delete;

private:
    void switchTo(bool enabled) const {
        if (figure_.record()) sf_MenuUpdateEnabled(figure_.record()->handle, enabled);
    }
    qv::ObjectRef figure_;
    bool enabled_;
};

// Renders or unrenders all menus and tool bars of a Java frame. In a native figure it only clears the note.
void rebuildFigureMenus(GObject_tag* figure, bool render);
