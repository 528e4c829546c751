// A window that lives as long as a test, with a method table to put hooks into and a log of their calls.
#pragma once

#include <cstdlib>
#include <string>

#include "platform/window/window.h"

// These tests run without a display, whatever the machine has.
inline const bool displayIsHidden = unsetenv("DISPLAY") == 0;

inline std::string hookLog;  // hooks are plain functions and cannot carry it
inline std::string takeLog() { return std::exchange(hookLog, {}); }

struct TestWindow {
    WinRec* window = wr_Create();
    WindowMethods* methods = wm_Create();

    explicit TestWindow(int width = 120, int height = 80) {
        hookLog.clear();
        swr_ObjectClass(window, WINOBJ_FIGURE);
        swr_Methods(window, methods);
        wm_SkipResize(window, true);
        create_figure_window(window);
        const zkrect place = {50, 40, 50 + height, 40 + width};
        wm_SetWindowRect(window, &place);
        wm_SkipResize(window, false);
        wm_ShowWindow(window);
        wm_SetExposePending(window, 0);
    }
    ~TestWindow() {
        if (window) {
            wm_DestroyWindow(window);
            wr_Destroy(window);
        }
        wm_Destroy(methods);
    }
    TestWindow(const TestWindow&) = delete;
    TestWindow& operator=(const TestWindow&) = delete;

    void press(int x, int y, int button = 1, int modifiers = 0) const {
        UI_EventRecord record(window);
        record.initializeButtonDown(button, x, y, modifiers, false);
        ws_InjectEvent(record);
    }
    void move(int x, int y) const {
        UI_EventRecord record(window);
        record.initializeButtonMotion(1, x, y, 0);
        ws_InjectEvent(record);
    }
    void release(int x, int y, int button = 1) const {
        UI_EventRecord record(window);
        record.initializeButtonUp(button, x, y, 0);
        ws_InjectEvent(record);
    }
    void key(int character) const {
        UI_EventRecord record(window);
        record.initializeKeyDown(10, character, 0);
        ws_InjectEvent(record);
    }
};
