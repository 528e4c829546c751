// Scope guards for the state of a figure's window. Each restores the state at the end of the scope, also after an
// error, unless the figure was deleted meanwhile.
#pragma once

#include "figure/window/native_record.h"

template <int FigureNativeRecord::*Counter>
class FigureStateGuard {
public:
    explicit FigureStateGuard(GObject_tag* figure) : figure_(figureNativeRecord(figure) ? figure : nullptr) {
        if (FigureNativeRecord* record = this->record()) ++(record->*Counter);
    }
    ~FigureStateGuard() {
        if (FigureNativeRecord* record = this->record()) --(record->*Counter);
    }
    FigureStateGuard(const FigureStateGuard&) = delete;

protected:
    FigureNativeRecord* record() const { return figureNativeRecord(figure_.record()); }

private:
    qv::ObjectRef figure_;
};
using FigureResizeEventGuard = FigureStateGuard<&FigureNativeRecord::resizeEvents>;
using FigureResizeFcnGuard = FigureStateGuard<&FigureNativeRecord::resizeFcns>;
using FigureInExposeGuard = FigureStateGuard<&FigureNativeRecord::exposes>;

// The window is not drawn meanwhile. An expose that arrives is requested again at the end.
class FigureExposeHoldGuard : FigureStateGuard<&FigureNativeRecord::exposeHolds> {
public:
    using FigureStateGuard::FigureStateGuard;
    ~FigureExposeHoldGuard() {
        FigureNativeRecord* record = this->record();
        if (record && std::exchange(record->exposeRequestedWhileHeld, false)) wm_CauseExpose(record->window);
    }
};

// The library takes over a rectangle that the window reported. `callbacks` says whether the resize callbacks are due;
// once a guard has set that, it holds until the outermost guard ends.
class FigurePositionSetGuard : FigureStateGuard<&FigureNativeRecord::positionSets> {
public:
    FigurePositionSetGuard(GObject_tag* figure, bool callbacks) : FigureStateGuard(figure) {
        FigureNativeRecord* record = this->record();
        if (record && !record->positionSetFlag) record->positionSetFlag = callbacks;
    }
    ~FigurePositionSetGuard() {
        FigureNativeRecord* record = this->record();
        if (record && record->positionSets == 1) record->positionSetFlag = false;
    }
};

// The window does not report the changes of its rectangle that the library makes meanwhile.
class FigureResizeSkipGuard {
public:
    explicit FigureResizeSkipGuard(GObject_tag* figure)
        : figure_(figure), old_(wm_SkipResize(gf_window(figure), true)) {}
    ~FigureResizeSkipGuard() { wm_SkipResize(gf_window(figure_.record()), old_); }
    FigureResizeSkipGuard(const FigureResizeSkipGuard&) = delete;

private:
    qv::ObjectRef figure_;
    bool old_;
};

class CurrentWindowGuard {  // restores the current window
public:
    CurrentWindowGuard() : window_(get_current_Window()) {}
    ~CurrentWindowGuard() { set_current_Window(window_); }
    CurrentWindowGuard(const CurrentWindowGuard&) = delete;

private:
    WinRec* window_;
};
