// What listeners of a figure's events can read from them.
#include "figure/figure_data.h"
#include "tests/figure/input_test.h"

struct FigureEvents : InputTest {
    // The value of an event's property, as a script sees it
    static std::string read(QBEvent& event, const char* name) {
        QBInterface* data = event.getEventData();
        QBPropInfo* property = data->getProperty(name);
        std::string text;
        ioPrintCellArray(qbdtConvertToZevra(property->getDataType(data), qbiGet(data, property, 0, nullptr)), &text);
        return text;
    }
};

TEST_F(FigureEvents, ButtonEventsTellWhereAndOnWhat) {
    std::string seen;
    FunctionListener reads([&](QBEvent& event) {
        QBInterface* data = event.getEventData();
        seen = std::string(data->getDatabaseClass()->getName()) + ' ' + read(event, "CurrentPoint");
        EXPECT_EQ(qbiGet(data, data->getProperty("CurrentObject"), 0, nullptr), figure()->qbi);
    });
    const struct {
        QBEventInfo* event;
        const char *post, *seen;
    } cases[] = {
        {getWindowButtonDownEventInfo(), "post(f, 'press', [20 30])", "WindowButtonDownEventData [20 30]"},
        {getWindowButtonUpEventInfo(), "post(f, 'release', [21 30])", "WindowButtonUpEventData [21 30]"},
        {getWindowButtonMotionEventInfo(), "post(f, 'motion', [22 30])", "WindowButtonMotionEventData [22 30]"},
    };
    for (const auto& c : cases) {
        figure()->qbi->addListener(figure()->qbi, c.event, &reads);
        after(c.post);
        EXPECT_EQ(seen, c.seen);
    }
}

TEST_F(FigureEvents, FiguresCountWhoListens) {
    const int& count = figureDataOf(figure()).listenerCounts[WINDOW_BUTTON_MOTION_EVENT];
    noteEvents({getWindowButtonMotionEventInfo()});
    {
        FunctionListener second([](QBEvent&) { note("second"); });
        figure()->qbi->addListener(figure()->qbi, getWindowButtonMotionEventInfo(), &second);
        EXPECT_EQ(count, 2);
    }
    EXPECT_EQ(count, 1);
    EXPECT_EQ(after("post(f, 'motion', [20 30])"), "WindowButtonMotionEvent");
    figure()->qbi->removeListener(figure()->qbi, getWindowButtonMotionEventInfo(), &listener);
    EXPECT_EQ(count, 0);
}

TEST_F(FigureEvents, SavingIsToldBeforeAndAfter) {
    FunctionListener reads([&](QBEvent& event) { note(read(event, "Preserialize")); });
    figure()->qbi->addListener(figure()->qbi, getSerializeEventInfo(), &reads);
    figureFireSerializeEvent(figure(), true);
    figureFireSerializeEvent(figure(), false);
    EXPECT_EQ(takeNotes(), "'on', 'off'");
}

TEST_F(FigureEvents, TheClassKnowsThem) {
    std::string names;
    for (const QBEventInfo* event : figure()->qbi->getDatabaseClass()->getEvents())
        names += std::string(event->getName()) + ' ';
    EXPECT_NE(names.find("SerializeEvent FigureUpdateEvent ResizeEvent WindowKeyReleaseEvent WindowKeyPressEvent "
                         "WindowButtonUpEvent "
                         "WindowButtonDownEvent WindowButtonMotionEvent"),
              std::string::npos)
        << names;
    EXPECT_EQ(names.find("ResizeEventInternal"), std::string::npos);
}
