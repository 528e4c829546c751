// Display managers that record the calls to them, in place of a toolkit's managers:
//
//   const qv::DisplayManagerEntry entry(qv::Toolkit::native, &UIPANEL_object, qv::newManager<RecordingPanel>);
//   ...
//   EXPECT_EQ(takeCalls(), "positionChanging positionChanged");
#pragma once

#include <string>
#include <utility>

#include "ui/display_managers/display_manager_factory.h"

inline std::string recordedCalls;
inline void recordCall(const std::string& name) { recordedCalls += (recordedCalls.empty() ? "" : " ") + name; }
inline std::string takeCalls() { return std::exchange(recordedCalls, {}); }

// Records a hook, with a star if it runs outside an update, and calls that of Base. A hook that takes a value has the
// value's type as the second argument.
#define RECORD_HOOK(hook, ...)                              \
    void hook(__VA_ARGS__ __VA_OPT__(value)) override {     \
        recordCall(this->isUpdating() ? #hook : #hook "*"); \
        Base::hook(__VA_OPT__(value));                      \
    }

template <class Base>
class Recording : public Base {
public:
    using Base::Base;

    RECORD_HOOK(fontChanged)
    RECORD_HOOK(backgroundColorChanging)
    RECORD_HOOK(backgroundColorChanged)
    RECORD_HOOK(positionChanging)
    RECORD_HOOK(positionChanged)
    RECORD_HOOK(parentChanging)
    RECORD_HOOK(parentChanged)
    RECORD_HOOK(visibleChanged, int)
    RECORD_HOOK(titleChanged)
    RECORD_HOOK(borderTypeChanged, int)
    RECORD_HOOK(opaqueChanged, int)
};
