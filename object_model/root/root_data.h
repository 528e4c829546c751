// The root's private record.
#pragma once

#include <memory>
#include <span>
#include <string>

#include "include/internal/root_services.h"
#include "object_model/listeners/listener_list.h"
#include "object_model/properties/rows.h"
#include "object_model/values/units.h"

struct RootData {
    RootData();
    ~RootData();
    RootData(const RootData&) = delete;
    RootData& operator=(const RootData&) = delete;

    WinRec* window = nullptr;      // the screen
    GObject_tag* owner = nullptr;  // the window's class data point here
    zkrect screen = {};            // as it was at the start
    int units = UNITS_PIXELS;
    bool hideUndocumented = true;
    bool showHiddenHandles = false;
    int screenDepth = 0;
    double screenPixelsPerInch = 0;
    std::string language;
    std::unique_ptr<char, qv::Releaser<utFree>> fixedWidthFontName;
    dqArray_tag* callbackObject = nullptr;
    ListenerList* updateListeners = nullptr;
    bool updatePending = false;  // the next commit has to notify the update listeners

    // Values of the last read; the object system's reads borrow them.
    dqArray_tag* monitorPositions = nullptr;
    zevraRect screenSize = {};
    Real_point pointerLocation = {};
    Point commandWindowSize = {}, terminalDimensions = {};
};

inline RootData& rootDataOf(const GObject_tag* root) { return *static_cast<RootData*>(root->privateData); }
RootData* rootData();  // null before the root is created and after it is destroyed

extern const std::span<const qv::PropertyRow> rootRows;
void rootScreenChanged(GObject_tag* root);  // replaces the fonts, then notifies every object
