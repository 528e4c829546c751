// A figure on a virtual display whose menus are found by their labels. Callbacks add to the variable log.
#pragma once

#include "tests/support/local_loops.h"

#include <Xm/RowColumn.h>

struct MenusOnScreen : InLocalLoops {
    void SetUp() override {
        InLocalLoops::SetUp();
        it.run("log = ''; say = @(word) ['log = [log ''' word ' ''];'];");
    }

    Widget item(const std::string& label) { return labelled(windowOf("f")->shell, label); }
    void choose(std::initializer_list<const char*> path) {
        settle();
        for (const char* label : path)
            if (const Widget found = item(label)) click(inWidget(found));
    }
    std::string takeLog() {
        settle();
        const std::string log = it.value("log");
        it.run("log = '';");
        return log.substr(1, log.size() - 2);
    }

    // What a pane shows, submenus in brackets: "File[Open -Quit*]". A dash is a separator and a star a check mark.
    std::string entriesOf(Widget pane) {
        std::string all;
        const CompositePart& part = reinterpret_cast<CompositeWidget>(pane)->composite;
        for (const Widget child : std::span(part.children, part.num_children)) {
            if (!XtIsManaged(child)) continue;
            unsigned char line = XmNO_LINE, set = XmUNSET;
            Widget submenu = nullptr;
            XtVaGetValues(child, XmNseparatorType, &line, XmNset, &set, XmNsubMenuId, &submenu, nullptr);
            const std::string label = labelOf(child);
            if (line != XmNO_LINE) all += "-";
            if (!label.empty()) all += label + (set ? "*" : "") + (submenu ? "[" + entriesOf(submenu) + "] " : " ");
        }
        return all.substr(0, all.find_last_not_of(' ') + 1);
    }
    std::string bar() {
        settle();
        const Widget menuBar = windowOf("f")->menuBar;
        return XtIsManaged(menuBar) ? entriesOf(menuBar) : "no bar";
    }

    // The drawing area is where Position says, on the screen too.
    void expectPosition(int width, int height) {
        settle();
        EXPECT_EQ(it.value("get(f, 'Position')"),
                  "[101 201 " + std::to_string(width) + " " + std::to_string(height) + "]");
        const Widget work = windowOf("f")->work;
        EXPECT_EQ(std::pair(int(XtWidth(work)), int(XtHeight(work))), std::pair(width, height));
        EXPECT_EQ(inWidget(work, 0, 1).y, DisplayHeight(display, 0) - 200);
    }
    double barsHeight() {
        settle();
        return it.number("sum((get(f, 'OuterPosition') - get(f, 'Position')) * [0 0 0 1])");
    }
};
