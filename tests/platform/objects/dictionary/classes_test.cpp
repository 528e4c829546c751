/*
 * Tests how a class finds its properties, derives from another, tells that it is in use and
 * creates objects with stored properties, and how an enumeration type reads words. The tests start
 * from the fixture's `shapes` class and `root` object and declare further classes as locals, a
 * subclass after its superclass. That order matters, because locals are destroyed in reverse and a
 * living subclass counts as a use of its superclass. Lookups return null for an unknown name but
 * throw for an ambiguous one, so the two outcomes are checked in different ways.
 */
#include "object_fixture.h"
#include "platform/core/arrays/arrays.h"

using ClassesTest = Objects;

TEST_F(ClassesTest, FindsPropertiesInAnyCaseAndByUniqueAbbreviations) {
    ShapeClass lines("line", &shapes);
    const char* const names[] = {"LineStyle", "LineWidth", "X", "XData", "Marker", "MarkerFaceColorAndMore"};
    for (const char* name : names) lines.addProperty(new NumberProperty(name));
    // A full match wins over longer names that begin with the same letters: "x" finds X although
    // XData fits too. "lines" fits LineStyle alone, and "num" reaches the inherited Number. The
    // empty string, which begins every name, finds nothing instead of being ambiguous.
    const struct {
        const char *asked, *found;
    } cases[] = {
        {"LineStyle", "LineStyle"},
        {"LINESTYLE", "LineStyle"},
        {"lines", "LineStyle"},
        {"x", "X"},
        {"xd", "XData"},
        {"marker", "Marker"},
        {"markerf", names[5]},
        {"markerfacecolorandmore", names[5]},
        {"number", "Number"},
        {"num", "Number"},
        {"Line Style", "nothing"},
        {"", "nothing"},
    };
    for (const auto& c : cases) {
        const QBPropInfo* const p = lines.getProperty(c.asked);
        EXPECT_STREQ(p ? p->getName() : "nothing", c.found) << "for '" << c.asked << "'";
    }
    // Both LineStyle and LineWidth begin with "Line" and neither equals it, so the lookup throws
    // instead of choosing one.
    EXPECT_EQ(errorOf([&] { lines.getProperty("Line"); }), "Ambiguous property 'Line' of class 'line'.");

    auto* const own = new NumberProperty("Number");
    // A property of the class itself hides the inherited one of the same name, while lookups in
    // the superclass still give the old one.
    lines.addProperty(own);
    EXPECT_EQ(lines.getProperty("number"), own);
    EXPECT_EQ(shapes.getProperty("number"), number);
    // Six names from the loop and one Number; the hidden Number of `shapes` is not counted beside
    // it.
    EXPECT_EQ(lines.getProperties().size(), 7u);
    shapes.addProperty(new NumberProperty("Added"));
    EXPECT_NE(lines.getProperty("added"), nullptr) << "a later property of the superclass counts too";
    // Deleting a property also takes it out of its class, so the next lookup gets through to the
    // superclass again.
    delete own;
    EXPECT_EQ(lines.getProperty("number"), number);
}

TEST_F(ClassesTest, KnowsItsAncestors) {
    ShapeClass lines("line", &shapes), dashes("dash", &lines), others("other");
    EXPECT_TRUE(dashes.isA(&shapes) && dashes.isA(&dashes));
    EXPECT_FALSE(shapes.isA(&dashes) || dashes.isA(&others) || dashes.isA(nullptr));
    // `dashes` derives from `lines`, so its ancestry changes too, though it was not touched
    // itself.
    lines.setSuperClass(&others);
    EXPECT_TRUE(dashes.isA(&others));
    EXPECT_FALSE(dashes.isA(&shapes));
    // The chain is now dash, line, other. Putting `others` under `dashes` would close it to a
    // circle, and a walk up the superclasses would not end.
    EXPECT_EQ(errorOf([&] { others.setSuperClass(&dashes); }), "A class cannot derive from itself.");
}

TEST_F(ClassesTest, AreInUseByInterfacesAndSubclasses) {
    ShapeClass lines("line", &shapes);
    EXPECT_FALSE(lines.isInUse());
    {
        const ShapeClass dashes("dash", &lines);
        EXPECT_TRUE(lines.isInUse());
    }
    EXPECT_FALSE(lines.isInUse());
    {
        const Object line(lines.createObject(QBDatabaseClient::getInternalClient(), root.get()));
        // This ends the object, but `line` still holds a reference to its handle. The class stays
        // in use until that is released at the closing brace.
        qbiDestroy(line.get());
        EXPECT_TRUE(lines.isInUse()) << "its handle still names its class";
    }
    EXPECT_FALSE(lines.isInUse());
}

TEST_F(ClassesTest, RunTimeClassesAddStoredProperties) {
    static QBApplication package("series");  // packages live as long as the program
    QBApplicationManager::addApplication(&package);
    QBDerivedClass series("lineseries", &shapes);
    series.addProperty(new QBPropInfoTemplate("XMode", IntDataType::getType()));
    series.addProperty(new QBPropInfoTemplate("Source", QBTypeRepository::getType("ZEVRA array")));
    package.addClass(&series);
    EXPECT_EQ(QBApplication::getClassFromFullName("series.lineseries"), &series);
    EXPECT_STREQ(series.getFullName(), "series.lineseries");
    EXPECT_EQ(errorOf([&] { package.addClass(&series); }), "'lineseries' is already defined.");

    dqCallFrame frame;
    // Names and values alternate, and the 4 passed below counts the entries, not the pairs. The
    // names are found in any case, and the double 3 is converted to the int that XMode stores.
    dqArray_tag* args[] = {dqMakeText("xmode"), dqMakeDouble(3), dqMakeText("source"), dqMakeText("x(:,2)")};
    Object made(series.createObject(QBDatabaseClient::getInternalClient(), root.get(), args, 4));
    EXPECT_EQ(made->getParent(), root.get());
    EXPECT_TRUE(made->getDatabaseClass()->isA(&shapes));
    EXPECT_EQ(*static_cast<int*>(qbiGet(made.get(), made->getProperty("XMode"), 0, nullptr)), 3);
    char text[20];
    dqCopyString(static_cast<dqArray_tag*>(qbiGet(made.get(), made->getProperty("Source"), 0, nullptr)), text,
                 sizeof text);
    EXPECT_STREQ(text, "x(:,2)");

    // Text cannot become the int of XMode, so creation fails while the properties are being set.
    // The count of 1 below is `made` alone.
    args[1] = dqMakeText("three");
    EXPECT_EQ(errorOf([&] { series.createObject(QBDatabaseClient::getInternalClient(), root.get(), args, 4); }),
              "The value must be a number.");
    EXPECT_EQ(root->getChildCount(), 1) << "no half-made object stays";
    // `series` is a local and the root is destroyed later, in the fixture's destructor. A child
    // left under the root would outlive its class.
    qbiDestroy(made.get());
}

TEST_F(ClassesTest, WordsReadAsTheyWereAddedAndInAnyCase) {
    EnumStringType type("style");
    for (const char* word : {"on", "off", "Children", "child"}) type.addValue(word);
    // "childr" fits Children alone, while "CHILD" is a full match for child although Children
    // begins with it too. "o" could be on or off and so has no answer.
    const struct {
        const char *asked, *answer;
    } cases[] = {{"Off", "off"}, {"childr", "Children"}, {"CHILD", "child"},
                 {"o", nullptr}, {"none", nullptr},      {"", nullptr}};
    // An unknown and an ambiguous word look the same here, since both end as a null text.
    // arrayToValue, used below, throws and tells them apart.
    for (const auto& c : cases)
        EXPECT_STREQ(type.valueToString(type.stringToValue(c.asked)), c.answer) << "for " << c.asked;
    dqCallFrame frame;
    EXPECT_EQ(errorOf([&] { type.arrayToValue(dqMakeText("o")); }), "Ambiguous value 'o'.");
    EXPECT_EQ(errorOf([&] { type.arrayToValue(dqMakeText("none")); }), "Invalid value 'none'.");
    EXPECT_EQ(*static_cast<uint8_t*>(qbdtConvertFromZevra(QBTypeRepository::getType("on/off"), dqMakeText("On"))), 1);
}
