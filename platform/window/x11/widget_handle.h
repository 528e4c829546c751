// Owns a widget that may be destroyed before its owner: with its window, or with the display. Includes X and Motif.
#pragma once

#include <utility>

#include "platform/window/display_link.h"
#include "platform/window/x11/toolkit.h"

class WidgetHandle {
public:
    WidgetHandle() = default;
    explicit WidgetHandle(Widget widget) { reset(widget); }
    WidgetHandle(const WidgetHandle&) = delete;
    ~WidgetHandle() { reset(); }

    Widget get() const { return displayOpened() ? widget_ : nullptr; }  // null once the widget is gone
    explicit operator bool() const { return get() != nullptr; }

    // Gives up the widget without destroying it.
    Widget release() {
        if (widget_) XtRemoveCallback(widget_, XmNdestroyCallback, forget, this);
        const Widget released = get();
        widget_ = nullptr;
        return released;
    }
    // Destroys the present widget. It leaves the layout at once, although the toolkit may free it later.
    void reset(Widget next = nullptr) {
        if (const Widget old = std::exchange(widget_, next)) {
            XtRemoveCallback(old, XmNdestroyCallback, forget, this);
            if (displayOpened() && !XtIsShell(old)) XtUnmanageChild(old);
            if (displayOpened()) XtDestroyWidget(old);
        }
        if (next) XtAddCallback(next, XmNdestroyCallback, forget, this);
    }

private:
    static void forget(Widget, XtPointer handle, XtPointer) { static_cast<WidgetHandle*>(handle)->widget_ = nullptr; }

    Widget widget_ = nullptr;
};
