// Default values, factory values and reset.
#include "object_model/properties/defaults.h"
#include "bridges/dictionary_bridge.h"
#include "tests/bridges/listening.h"
#include "tests/object_model/test_classes.h"

// The root, outer and inner hold three, two and one defaults for testitem, so a lookup climbs a
// different number of levels for each property. Style has no default at any level and has to end
// at its factory value.
TEST(Defaults, NearestOneWins) {
    TestHost& it = objectHost();
    it.run(
        "set(0, 'DefaultTestitemWidth', 2, 'DefaultTestitemCount', 2, 'DefaultTestitemLabel', 'root');"
        "outer = testbox; set(outer, 'DefaultTestitemWidth', 3, 'DefaultTestitemCount', 3);"
        "inner = testbox('Parent', outer); set(inner, 'DefaultTestitemWidth', 4);");
    // For the parent inner, Width 4 is inner's own default, Count 3 comes from outer, Label 'root'
    // from the root and Style 'solid' from the factory. Under the root itself just the root's
    // three defaults count, which gives 2, 2 and 'root'.
    const struct {
        const char *parent, *values;
    } cases[] = {
        {"inner", "{4 3 'root' 'solid'}"},
        {"outer", "{3 3 'root' 'solid'}"},
        {"0", "{2 2 'root' 'solid'}"},
    };
    for (const auto& c : cases) {
        it.run(std::string("i = testitem('Parent', ") + c.parent + ");");
        EXPECT_EQ(it.value("{get(i, 'Width') get(i, 'Count') get(i, 'Label') get(i, 'Style')}"), c.values) << c.parent;
        it.run("delete(i)");
    }
    // A query for a default climbs in the same way: inner holds no Count, so outer's 3 is the
    // answer, while the factory value stays 0 whatever the defaults are.
    EXPECT_EQ(it.value("{get(inner, 'DefaultTestitemCount') get(0, 'FactoryTestitemCount')}"), "{3 0}");

    // The word 'default' replaces the 9 with inner's 4. The word 'factory' passes over the root's
    // 'root' and takes 'none'.
    it.run("i = testitem('Parent', inner, 'Width', 9); set(i, 'Width', 'default', 'Label', 'factory');");
    EXPECT_EQ(it.value("{get(i, 'Width') get(i, 'Label')}"), "{4 'none'}");
    // With inner's own Width gone, the next holder upwards is outer, with 3.
    it.run("set(inner, 'DefaultTestitemWidth', 'remove'); set(i, 'Width', 'default');");
    EXPECT_EQ(it.value("get(i, 'Width')"), "3");
    // The defaults on the root do not go away with the boxes, so they have to be removed by name.
    // Left in place, they would change the testitems of later tests.
    it.run(
        "delete(outer); set(0, 'DefaultTestitemWidth', 'remove', 'DefaultTestitemCount', 'remove', "
        "'DefaultTestitemLabel', 'remove');");
    EXPECT_EQ(it.value("get(0, 'DefaultTestitem')"), "0 x 0 struct");
}

TEST(Defaults, AreListedInTheOrderInWhichTheyWereSet) {
    TestHost& it = objectHost();
    // The second set of Width replaces the 2 and also moves the entry to the end, behind Label and
    // Tag.
    it.run(
        "b = testbox; set(b, 'DefaultTestitemWidth', 2, 'DefaultTestitemLabel', 'x', 'DefaultTestplainTag', 't');"
        "set(b, 'DefaultTestitemWidth', 3);");
    EXPECT_EQ(it.value("get(b, 'Default')"),
              "struct('defaultTestitemLabel', 'x', 'defaultTestplainTag', 't', 'defaultTestitemWidth', 3)");
    // Naming a class drops the testplain entry and keeps the order of the others.
    EXPECT_EQ(it.value("get(b, 'DefaultTestitem')"), "struct('defaultTestitemLabel', 'x', 'defaultTestitemWidth', 3)");
    EXPECT_EQ(it.printed("set(b, 'DefaultTestitem')"), "\tdefaultTestitemLabel : \n\tdefaultTestitemWidth : \n");
    it.run("delete(b)");
}

TEST(Defaults, InheritedLimitsAreManual) {
    TestHost& it = objectHost();
    // The item is given no LimitsMode and no default for it exists. Applying the default of Limits
    // at creation has to turn the mode by itself.
    it.run("b = testbox; set(b, 'DefaultTestitemLimits', [2 5]); i = testitem('Parent', b);");
    EXPECT_EQ(it.value("{get(i, 'Limits') get(i, 'LimitsMode')}"), "{[2 5] 'manual'}");
    it.run("delete(b)");
}

TEST(Defaults, BelongOnlyAboveTheClassesTheyAreFor) {
    objectHost();
    // A class does not count as above itself, so a figure refuses defaults for figures; a uimenu
    // accepts those for uimenu. With -1 in place of a class, axes are accepted as holder and a
    // line is refused.
    const struct {
        int defaults, holder;
        bool allowed;
    } cases[] = {
        {LINE_object, AXES_object, true},
        {LINE_object, FIGURE_object, true},
        {LINE_object, ROOT_object, true},
        {FIGURE_object, FIGURE_object, false},
        {UIMENU_object, UIMENU_object, true},
        {TEXT_object, LINE_object, false},
        {FIGURE_object, AXES_object, false},
        {UICONTROL_object, AXES_object, false},
        {UITABLE_object, AXES_object, false},
        {UIMENU_object, AXES_object, false},
        {ROOT_object, FIGURE_object, false},
        {LINE_object, UIMENU_object, false},
        {-1, AXES_object, true},
        {-1, LINE_object, false},
    };
    for (const auto& c : cases)
        EXPECT_EQ(canBeAncestorClass(c.defaults, c.holder), c.allowed)
            << utGetClassName(c.defaults) << " in " << utGetClassName(c.holder);
}

TEST(Reset, RestoresFactoryValuesUnderTheDefaultsOfTheAncestors) {
    TestHost& it = objectHost();
    it.run(
        "b = testbox; set(b, 'DefaultTestitemWidth', 3); i = testitem('Parent', b, 'Width', 9, 'Label', 'mine', "
        "'UserData', 5, 'Limits', [2 5]);"
        "set(i, 'DefaultTestboxWidth', 7); reset(i)");
    // Width falls back to b's default 3 rather than the factory value; Label has no default above
    // it and becomes 'none'.
    EXPECT_EQ(it.value("{get(i, 'Width') get(i, 'Label') get(i, 'UserData')}"), "{3 'none' []}");
    // The set of Limits had turned the mode to manual, so a reset has to restore both; an ordinary
    // set of the old limits would leave 'manual' behind.
    EXPECT_EQ(it.value("{get(i, 'Limits') get(i, 'LimitsMode')}"), "{[0 1] 'auto'}");
    EXPECT_EQ(it.value("get(i, 'Parent') == b"), "true");       // not a property that a reset touches
    EXPECT_EQ(it.value("get(i, 'DefaultTestboxWidth')"), "1");  // its own defaults are gone
    it.run("set(i, 'Width', 4)");                               // and sets work again
    EXPECT_EQ(it.value("get(i, 'Width')"), "4");
    it.run("delete(b)");
}

TEST(Reset, SurvivesDeletionOfTheHolderByAListener) {
    TestHost& it = objectHost();
    // Two defaults are set on b, so one may still be waiting to be applied when the set of the
    // other destroys b.
    it.run("b = testbox; set(b, 'DefaultTestitemLabel', 'x', 'DefaultTestitemWidth', 3); i = testitem('Parent', b);");
    QBInterface* item = objectOf("i")->qbi;
    // Destroying b takes its child i along, so both the holder of the defaults and the object
    // being reset vanish inside the reset.
    FunctionListener deletesAll([&](QBEvent&) { qbdDestroyObject(objectOf("b")); });
    item->addListener(item->getProperty("Label"), QBPropInfo::propertyPostSetEvent(), &deletesAll);
    it.run("reset(i)");
    EXPECT_EQ(it.value("ishandle(i)"), "false");
}
