// Display managers for controls and tables that have a fake peer and record the calls to them.
#pragma once

#include "tests/support/test_host.h"
#include "tests/ui/recording_manager.h"
#include "ui/controls/uicontrol.h"
#include "ui/tables/uitable.h"

// Replaces what a control or table would do on screen with flags, fixed answers and notes of the
// call, so a test can compare what was asked of its manager. The two final classes add the calls
// that are particular to a control or a table. InFigure supplies the figure, and
// WithRecordingPeers adds the entries that pair each object class with its recording manager.
template <class Manager>
class RecordingComponent : public Recording<Manager> {
public:
    using Base = Recording<Manager>;
    using Base::Base;

    int selectionType = 1;

    void render(DisplayManager*) override {
        // std::exchange returns the old flag, so attaching happens on the first render only, while
        // placing happens again on the first render after an unrender.
        if (!std::exchange(attached_, true)) this->attachToObject(static_cast<DisplayManager*>(this));
        if (!std::exchange(rendered_, true)) this->placeForPeer();
    }
    void unrender(DisplayManager*) override { rendered_ = false; }
    bool isRendered() const override { return rendered_; }
    int getSelectionType() override { return selectionType; }
    void updateFont() override { recordCall("updateFont"); }
    void updatePosition() override { recordCall("updatePosition"); }
    void requestFocus() override { recordCall("requestFocus"); }
    void getPrintImage(int, dqArray_tag** plhs) override { plhs[0] = dqMakeText("image"); }
    void keyEvent(void*) override {}

    RECORD_HOOK(valueChanged)
    RECORD_HOOK(stringChanged)
    RECORD_HOOK(unitsChanged)
    RECORD_HOOK(listboxTopQueried)
    RECORD_HOOK(extentQueried)
    RECORD_HOOK(dataChanged)
    RECORD_HOOK(columnWidthChanged)

private:
    bool attached_ = false, rendered_ = false;
};

struct RecordingControl final : RecordingComponent<UIControlDisplayManager> {
    using RecordingComponent::RecordingComponent;
    void applyCData(dqArray_tag*) override { recordCall("applyCData"); }
    void changeStyle(DisplayManager*, UicontrolStyle style) override {
        recordCall("changeStyle");
        // The style is also written to the object itself, so the change takes effect there and is
        // not merely recorded.
        uicontrolSetStyleValue(getObject(), style);
    }
};

struct RecordingTable final : RecordingComponent<UITableDisplayManager> {
    using RecordingComponent::RecordingComponent;
    void updateCellAt(int row, int column) override {
        recordCall("updateCellAt(" + std::to_string(row) + "," + std::to_string(column) + ")");
    }
    void recreatePeer() override {}
};

// The figure f, of 400 by 300 pixels and without a display.
struct InFigure : testing::Test {
    InFigure() {
        it.run("f = figure('Position', [1 1 400 300]); drawnow");
        it.takeWarnings();
        // Calls caused by making the figure are dropped, so a test sees only its own.
        takeCalls();
    }
    ~InFigure() override { it.run("delete(get(0, 'Children'))"); }
    GObject_tag* objectOf(const char* expression) {
        return static_cast<GObject_tag*>(handle2pointer(it.number(expression)));
    }
    TestHost& it = host();
};

// The entries are built after InFigure's constructor has made f, and destroyed before its
// destructor deletes the figures.
struct WithRecordingPeers : InFigure {
    const qv::DisplayManagerEntry controls{qv::Toolkit::native, &UICONTROL_object, qv::newManager<RecordingControl>};
    const qv::DisplayManagerEntry tables{qv::Toolkit::native, &UITABLE_object, qv::newManager<RecordingTable>};
};
