// A figure f of 200 by 100 pixels, and a log of its events and callbacks in the order in which they came. Scripts write
// to the log with note(text).
#pragma once

#include "figure/figure_events.h"
#include "include/internal/figure_services.h"
#include "object_model/gateways/gateways.h"
#include "tests/bridges/listening.h"
#include "tests/support/test_host.h"

struct InputTest : testing::Test {
    InputTest() {
        inRegisterFunction("note", [](int, dqArray_tag**, int, dqArray_tag** prhs) {
            std::string text;
            if (dqIs(prhs[0], dqCHAR))
                text = qv::textOf(prhs[0]);
            else
                ioPrintCellArray(prhs[0], &text);
            note(text);
        });
        it.run("f = figure('Position', [50 50 200 100]); drawnow");
        takeNotes();
    }
    ~InputTest() override { it.run("delete(get(0, 'Children'))"); }

    GObject_tag* figure() { return static_cast<GObject_tag*>(handle2pointer(it.number("f"))); }
    // Lets callbacks of an object note their names.
    void noteCallbacks(const std::string& object, std::initializer_list<const char*> names) {
        for (const std::string name : names) it.run("set(" + object + ", '" + name + "', 'note(''" + name + "'')')");
    }
    void noteEvents(std::initializer_list<QBEventInfo*> events) {
        QBInterface* i = figure()->qbi;
        for (QBEventInfo* event : events) i->addListener(i, event, &listener);
    }
    // What happens when the posted input is handled
    std::string after(const std::string& script) {
        it.run(script + "; drawnow");
        return takeNotes();
    }

    TestHost& it = host();
    FunctionListener listener{[](QBEvent& event) { note(event.getInfo()->getName()); }};
};
