// What get and set show without a property name.
#include "bridges/dictionary_bridge.h"
#include "object_model/properties/defaults.h"
#include "tests/bridges/listening.h"
#include "tests/object_model/test_classes.h"

namespace {

// The part of the listing that follows testbox's own properties in get(b). Parent is [0], the
// handle of the root, because the box is created without a parent.
const char* const commonValues =
    "\tBeingDeleted = off\n\tButtonDownFcn = \n\tChildren = []\n\tClipping = on\n\tCreateFcn = \n\tDeleteFcn = "
    "\n\tBusyAction = queue\n"
    "\tHandleVisibility = on\n\tHitTest = on\n\tInterruptible = on\n\tParent = [0]\n\tSelected = "
    "off\n\tSelectionHighlight = on\n"
    "\tTag = \n\tType = testbox\n\tUIContextMenu = []\n\tUserData = []\n\tVisible = on\n\n";
// BeingDeleted and Type are listed among the values but not here, since they cannot be set. Braces
// mark the default choice; Selected has none because it takes no default.
const char* const commonChoices =
    "\tButtonDownFcn: string -or- function handle -or- cell array\n\tChildren\n\tClipping: [ {on} | off ]\n"
    "\tCreateFcn: string -or- function handle -or- cell array\n\tDeleteFcn: string -or- function handle -or- cell "
    "array\n"
    "\tBusyAction: [ {queue} | cancel ]\n\tHandleVisibility: [ {on} | callback | off ]\n\tHitTest: [ {on} | off ]\n"
    "\tInterruptible: [ {on} | off ]\n\tParent\n\tSelected: [ on | off ]\n\tSelectionHighlight: [ {on} | off "
    "]\n\tTag\n\tUIContextMenu\n"
    "\tUserData\n\tVisible: [ {on} | off ]\n\n";

// Splits a name such as "v.Width" at the point, has the host evaluate "v" and looks for the field
// "Width" in the result. The index found is negative when the struct has no such field.
bool hasField(const std::string& field) {
    size_t point = field.find('.');
    return dqFindField(host().array(field.substr(0, point)), field.c_str() + point + 1) >= 0;
}

}  // namespace

TEST(Listings, OfValuesAndPossibleValues) {
    TestHost& it = objectHost();
    // The 3 by 3 Data is listed by its size, while the short row Points is written out.
    it.run("b = testbox('Data', ones(3), 'Points', [1 2 3], 'Label', 'x', 'Color', [0 0.5 1]);");
    EXPECT_EQ(it.printed("get(b)"),
              std::string("\tWidth = [1]\n\tStyle = solid\n\tCount = [0]\n\tLabel = x\n\tColor = [0 0.5 1]\n\tData = [ "
                          "(3 by 3) double array]\n"
                          "\tPoints = [1 2 3]\n\tLimits = [0 1]\n\tLimitsMode = auto\n\tChangedFcn = \n\n") +
                  commonValues);
    // Properties without a fixed set of values appear as a bare name. Style shows two choices
    // here; its third, 'dots', stays hidden while HideUndocumented is on.
    EXPECT_EQ(it.printed("set(b)"),
              std::string(
                  "\tWidth\n\tStyle: [ {solid} | dashed ]\n\tCount\n\tLabel\n\tColor\n\tData\n\tPoints\n\tLimits\n"
                  "\tLimitsMode: [ {auto} | manual ]\n\tChangedFcn: string -or- function handle -or- cell array\n\n") +
                  commonChoices);
    it.run("delete(b)");
}

TEST(Listings, AsStructs) {
    TestHost& it = objectHost();
    it.run("b = testbox; v = get(b); s = set(b);");
    EXPECT_EQ(it.value("{v.Width v.Label v.Visible v.Type}"), "{1 'none' 'on' 'testbox'}");
    // In the struct from set, a property with fixed choices holds a column of them and a free one
    // such as Width an empty cell.
    EXPECT_EQ(it.value("{s.Style s.Width}"), "{{'solid'; 'dashed'} {}}");
    // s.Type is missing for another reason than the rest: Type is read-only, so it is no part of
    // what set lists, and it is not among the names expected below either.
    for (const char* hidden : {"v.Secret", "v.Old", "v.XLimInclude", "s.Secret", "s.Type"})
        EXPECT_FALSE(hasField(hidden)) << hidden;
    // Both structs are taken while the setting is off, and the same script turns it on again,
    // since the root keeps it beyond this test.
    it.run("set(0, 'HideUndocumented', 'off'); v = get(b); s = set(b); set(0, 'HideUndocumented', 'on');");
    for (const char* shown : {"v.Secret", "v.Old", "v.XLimInclude", "s.Secret"}) EXPECT_TRUE(hasField(shown)) << shown;
    // The setting hides single choices of a property as well as whole properties.
    EXPECT_EQ(it.value("s.Style"), "{'solid'; 'dashed'; 'dots'}");
    // Drops the warnings gathered so far, so that a later test that compares the list of warnings
    // does not find them.
    it.takeWarnings();
    it.run("delete(b)");
}

TEST(Listings, OfFactoryValues) {
    TestHost& it = objectHost();
    it.run("f = get(0, 'FactoryTestitem'); all = get(0, 'Factory');");
    // The field names are built from the word factory, the class and the property, so structs of
    // several classes can be merged without clashes.
    EXPECT_EQ(it.value("{f.factoryTestitemWidth f.factoryTestitemLabel f.factoryTestitemVisible}"), "{1 'none' 'on'}");
    // Type and Secret are left out of the class's own struct. Width is in that struct but not in
    // the one for the whole root, because testitem is a class of the tests.
    for (const char* hidden : {"f.factoryTestitemType", "f.factoryTestitemSecret", "all.factoryTestitemWidth"})
        EXPECT_FALSE(hasField(hidden)) << hidden;
    EXPECT_TRUE(hasField("all.factoryRootTag"));  // of all built-in classes
}

TEST(Listings, ShowValuesBriefly) {
    TestHost& it = objectHost();
    // A real row of up to six numbers is written out, so 1:6 appears in full and 1:7 as its size.
    // A 2 by 3 matrix also has six numbers but is no row, and a complex number is shown by its
    // size too. An empty array is [] whatever its other dimension. The rows of a char matrix go on
    // lines of their own, and a text of 60 characters is too long to show.
    const struct {
        const char *value, *shown;
    } cases[] = {
        {"[1 2.5 -3]", "[1 2.5 -3]"},
        {"[Inf -Inf NaN]", "[Inf -Inf NaN]"},
        {"1:6", "[1 2 3 4 5 6]"},
        {"1:7", "[ (1 by 7) double array]"},
        {"zeros(2, 3)", "[ (2 by 3) double array]"},
        {"complex(1, 2)", "[ (1 by 1) double array]"},
        {"zeros(0, 3)", "[]"},
        {"'text'", "text"},
        {"['ab'; 'cd']", "\n\t\tab\n\t\tcd"},
        {"{1}", "[ (1 by 1) cell array]"},
        {"ones(2, 2, 2)", "[ (2 by 2 by 2) double array]"},
        {"char(zeros(1, 60) + 32)", "[ (1 by 60) char array]"},
    };
    for (const auto& c : cases) {
        const dqArray_tag* value = it.array(c.value);
        std::string shown;
        // The sink points at a local string, so it must be taken away again before the string's
        // life ends with the round.
        utSetConsoleSink(&shown);
        printValueBrief(value);
        utSetConsoleSink(nullptr);
        EXPECT_EQ(shown, c.shown) << c.value;
    }
}

TEST(Listings, LeaveOutWhatAListenerDeletes) {
    TestHost& it = objectHost();
    // With errors off, a value that vanishes during the query has to come out as [] and not as an
    // error.
    const qv::PropertyErrorsOff quiet;
    // UserData is one of the common properties and Data one of testbox's own, so both kinds are
    // tried.
    for (const char* property : {"UserData", "Data"}) {
        it.run("b = testbox;");
        QBInterface* box = objectOf("b")->qbi;
        FunctionListener deletesIt([&](QBEvent&) { qbdDestroyObject(objectOf("b")); });
        // The event comes before the value is read, so the object is already gone when the query
        // gets to the reading.
        box->addListener(box->getProperty(property), QBPropInfo::propertyPreGetEvent(), &deletesIt);
        EXPECT_EQ(it.value("get(b, '" + std::string(property) + "')"), "[]");
        EXPECT_EQ(it.value("ishandle(b)"), "false");
    }
}

TEST(Listings, EndWhenAListenerDeletesTheObject) {
    TestHost& it = objectHost();
    it.run("b = testbox;");
    QBInterface* box = objectOf("b")->qbi;
    FunctionListener deletesIt([&](QBEvent&) { qbdDestroyObject(objectOf("b")); });
    // Count is third in the listing, after Width and Style. The object thus dies with part of the
    // listing done and the rest to come.
    box->addListener(box->getProperty("Count"), QBPropInfo::propertyPreGetEvent(), &deletesIt);
    // Errors are on in this test, so the listing must end with this one and not carry on with a
    // destroyed object.
    EXPECT_EQ(it.errorOf("get(b)"),
              (HostError{"ZEVRA:qv:qbd_interface:CannotGetProperty", "The object has been destroyed."}));
}
