// Which values properties accept, and the errors for those that they reject.
#include "object_model/properties/set_checks.h"

#include "object_model/properties/defaults.h"
#include "tests/object_model/test_classes.h"

using namespace qv;

namespace {

// Stays -1 until the class gets its number, which is written through the pointer in valuesClass.
int TESTVALUES_object = -1;

// Members held through Owned are freed with the function that fits their type.
struct ValuesData {  // one field for each set-check
    // Without a second argument the memory goes back through utFree, as for the plain strings, the
    // AlphaSpec and the rectangles. Types with a release function of their own name it.
    template <class T, auto Free = utFree>
    using Owned = std::unique_ptr<T, Releaser<Free>>;

    Owned<char> name, remark, key;
    // The one owning pointer that is raw, so the destructor has to delete it.
    NStrings* words = nullptr;
    Owned<NReals, free_NReals> ticks;
    Owned<dqArray_tag, dqReleaseArray> numbers;
    Owned<Color_tag, destroy_ColorPtr> back;
    Owned<ColorSpec, free_ColorSpec> face;
    Owned<AlphaSpec> alpha;
    Owned<zevraRect> frame, inset;
    Real_point limits = {}, place = {};
    Real_point3 target = {};
    zkrect edges = {};
    Point cell = {};
    double width = 0, strength = 0, fraction = 0, offset = 0, link = 0;
    int depth = 0, lineStyle = 0, marker = 0;
    // The unique_ptr members rule out copying and this destructor suppresses the implicit move, so
    // words has one owner and is deleted once.
    ~ValuesData() { delete words; }
};

constexpr PropertyEnumEntry noneEntries[] = {{"none", 0, 0, nullptr, nullptr}};
constexpr PropertyEnumTable noneTable = enumTable(noneEntries);
// Shared by Face and Alpha, which accept a word from this table or a value of their own kind.
constexpr PropertyEnumEntry faceEntries[] = {{"none", 0, 0, nullptr, nullptr}, {"flat", 1, 0, nullptr, nullptr}};
constexpr PropertyEnumTable faceTable = enumTable(faceEntries);
// The order of the entries is the order in which the choices are printed. The numbers are what the
// int field stores, and they need not be consecutive: 'none' is 4.
constexpr PropertyEnumEntry lineEntries[] = {{"-", 0, 0, nullptr, nullptr},
                                             {"--", 1, 0, nullptr, nullptr},
                                             {":", 2, 0, nullptr, nullptr},
                                             {"none", 4, 0, nullptr, nullptr}};
constexpr PropertyEnumTable lineTable = enumTable(lineEntries);
constexpr PropertyEnumEntry markerEntries[] = {
    {"+", 0, 0, nullptr, nullptr}, {"o", 1, 0, nullptr, nullptr}, {"none", 13, 0, nullptr, nullptr}};
constexpr PropertyEnumTable markerTable = enumTable(markerEntries);
// The 1 is the number of 'flat' in faceEntries, and there is no colour with it.
constexpr ColorSpec flat = {1, nullptr};
// Here -1 matches no entry of faceEntries, so the number 1.0 counts as the value.
constexpr AlphaSpec opaque = {-1, 1.0};

// Each row ties a name and a data type to a field of ValuesData. Rows without a check of their own
// are still guarded by their type: Name refuses two lines of text, Offset refuses NaN and Limits
// refuses [2 1]. The 13 given to Marker is the number of 'none' in markerEntries, since the
// field's own 0 would mean '+'.
constexpr PropertyRow rows[] = {
    row<DataType::string>("Name", field<&ValuesData::name>),
    row<DataType::string>("Remark", field<&ValuesData::remark>).check(Matrix_to_multi_line_string_set_check_fcn),
    row<DataType::string>("Key", field<&ValuesData::key>).check(Matrix_to_char_set_check_fcn),
    row<DataType::stringList>("Words", field<&ValuesData::words>),
    row<DataType::realVector>("Ticks", field<&ValuesData::ticks>).check(Matrix_to_increasing_NReals_set_check_fcn),
    row<DataType::array>("Numbers", field<&ValuesData::numbers>).check(Matrix_to_numeric_set_check_fcn),
    row<DataType::colorOrNone>("Back", field<&ValuesData::back>).values(noneTable),
    row<DataType::colorSpec>("Face", field<&ValuesData::face>)
        .values(faceTable)
        .factory(static_cast<const void*>(&flat)),
    row<DataType::alphaSpec>("Alpha", field<&ValuesData::alpha>)
        .values(faceTable)
        .factory(static_cast<const void*>(&opaque)),
    row<DataType::position>("Frame", field<&ValuesData::frame>),
    row<DataType::position>("Inset", field<&ValuesData::inset>).check(Matrix_to_inset_set_check_fcn),
    row<DataType::limits>("Limits", field<&ValuesData::limits>),
    row<DataType::point>("Place", field<&ValuesData::place>),
    row<DataType::point3>("Target", field<&ValuesData::target>),
    row<DataType::rectangle>("Edges", field<&ValuesData::edges>),
    row<DataType::pixelPoint>("Cell", field<&ValuesData::cell>),
    row<DataType::real>("Width", field<&ValuesData::width>).check(Matrix_to_positive_Real_set_check_fcn),
    row<DataType::real>("Strength", field<&ValuesData::strength>).check(Matrix_to_nonnegative_Real_set_check_fcn),
    row<DataType::real>("Fraction", field<&ValuesData::fraction>).check(Matrix_to_Real_0_1_set_check_fcn),
    row<DataType::real>("Offset", field<&ValuesData::offset>),
    row<DataType::handle>("Link", field<&ValuesData::link>),
    row<DataType::integer>("Depth", field<&ValuesData::depth>).check(Matrix_to_nonnegative_int_set_check_fcn),
    row<DataType::enumeration>("LineStyle", field<&ValuesData::lineStyle>)
        .values(lineTable)
        .check(Matrix_to_LineStyle_set_check_fcn),
    row<DataType::enumeration>("Marker", field<&ValuesData::marker>).values(markerTable).factory(13),
};

// Objects of this class just carry data: destroy has nothing to do and okToRender answers false.
const ClassDescriptor valuesClass = {
    .name = "testvalues",
    .id = &TESTVALUES_object,
    .rows = rows,
    .privateRecord = privateRecordOf<ValuesData>(),
    .methods = {.destroy = [](GObject_tag*) {}, .okToRender = [](GObject_tag*, int) { return false; }}};
// Registers the class while the program starts, before main runs the tests. Objects of one file
// are initialised from top to bottom, so this has to stay below the descriptor.
const ClassRegistration registration(valuesClass);

// A fresh object is made for each test and deleted after it, so values stored by one test do not
// reach the next. Defaults on the root do outlive it and are removed by the tests that set them.
class SetChecks : public testing::Test {
protected:
    SetChecks() {
        object_ = goCreateObject(TESTVALUES_object);
        // Scripts reach the object through the variable h.
        inSetVariable("h", dqMakeDouble(object_->handle));
    }
    ~SetChecks() override { it.run("delete(h)"); }
    // The value is pasted into the script as source text, so strings bring their own quotes. An
    // empty error text counts as success, and the property is then read back, so a single string
    // can stand for either outcome: "0.5" for Width gives "0.5", and "0" gives the message of its
    // check.
    std::string set(const std::string& property,
                    const std::string& value) {  // the stored value, or the error's text
        HostError error = it.errorOf("set(h, '" + property + "', " + value + ")");
        return error.text.empty() ? it.value("get(h, '" + property + "')") : error.text;
    }

    // Initialised before the body of the constructor runs, so the host is ready when the object is
    // created there.
    TestHost& it = objectHost();
    GObject_tag* object_;
};

}  // namespace

TEST_F(SetChecks, AcceptOrExplain) {
    // The general message, expected where a check refuses a value without saying more.
    const std::string refused = "Bad value for testvalues property: ";
    // Several rows come in pairs around a limit. Frame refuses a width of 0 where Inset accepts
    // it; Place takes the [2 1] that Limits refuses; Strength takes the 0 that Width refuses.
    // Fraction includes both 0 and 1 but not 1.0000001. Ticks must rise strictly, so [0 1 1]
    // fails, and so does [0 NaN 1], since NaN is not greater than 0.
    const struct {
        // The outcome can differ from what was given. The two lines of Remark are joined with a
        // line feed, 1.9 in Edges loses its fraction and becomes 1, and the blanks in ' - - ' are
        // ignored, which leaves '--'. 'wavy' is neither a line style nor a marker and is refused.
        std::string property, value, outcome;
    } cases[] = {
        {"Name", "'abc'", "'abc'"},
        {"Name", "''", "''"},
        {"Name", "['ab'; 'cd']", "Value must be a single-line string"},
        {"Name", "5", "Value must be a string"},
        {"Remark", "['ab'; 'cd']", "'ab\ncd'"},
        {"Remark", "5", "Value must be a string"},
        {"Key", "'a'", "'a'"},
        {"Key", "'ab'", "String value must either be a single character or ''"},
        {"Key", "5", refused + "'Key'."},
        {"Words", "{'a' 'bc'}", "{'a'; 'bc'}"},
        {"Ticks", "[0 1 2]", "[0 1 2]"},
        {"Ticks", "[0 1 1]", "Values must be monotonically increasing"},
        {"Ticks", "[0 NaN 1]", "Values must be monotonically increasing"},
        {"Ticks", "[]", "[]"},
        {"Numbers", "int8([1 2; 3 4])", "[1 2; 3 4]"},
        {"Numbers", "'abc'", "Value must be numeric"},
        {"Back", "'red'", "[1 0 0]"},
        {"Back", "'none'", "'none'"},
        {"Back", "'no'", refused + "'Back'."},
        {"Face", "'flat'", "'flat'"},
        {"Face", "[0 1 0]", "[0 1 0]"},
        {"Face", "'lava'", refused + "'Face'."},
        {"Alpha", "'flat'", "'flat'"},
        {"Alpha", "0.5", "0.5"},
        {"Alpha", "1.5", "Alpha value must be between 0.0 and 1.0"},
        {"Frame", "[1 2 3 4]", "[1 2 3 4]"},
        {"Frame", "[1 2 0 4]", "Width and height must be > 0"},
        {"Frame", "[1 2 NaN 4]", "Values must be finite and non-NaN"},
        {"Inset", "[0 0 0 0]", "[0 0 0 0]"},
        {"Inset", "[0 -1 0 0]", "Values must be >= 0"},
        {"Inset", "[0 Inf 0 0]", "Values must be finite and non-NaN"},
        {"Limits", "[1 2]", "[1 2]"},
        {"Limits", "[2 1]", refused + "'Limits'\nValues must be increasing and non-NaN."},
        {"Place", "[2 1]", "[2 1]"},
        {"Target", "[1 2 3]", "[1 2 3]"},
        {"Target", "[1 2]", "Value must be a 3 element numeric vector"},
        {"Target", "'abc'", "Value must be a 3 element numeric vector"},
        {"Target", "[1 Inf 3]", "Values must be finite"},
        {"Edges", "[1.9 2 3 4]", "[1 2 3 4]"},
        {"Edges", "int8([1 2 3 4])", "[1 2 3 4]"},
        {"Edges", "[1 2 3]", "Value must be a 4 element vector"},
        {"Cell", "[3 4]", "[3 4]"},
        {"Width", "0.5", "0.5"},
        {"Width", "0", "Value must be finite and greater than zero"},
        {"Width", "Inf", "Value must be finite and greater than zero"},
        {"Strength", "0", "0"},
        {"Strength", "-1", "Value must be finite and greater than or equal to zero"},
        {"Fraction", "0", "0"},
        {"Fraction", "1", "1"},
        {"Fraction", "1.0000001", "Value must be between zero and one inclusive"},
        {"Fraction", "NaN", "Value must be between zero and one inclusive"},
        {"Offset", "-2", "-2"},
        {"Offset", "NaN", "Value must be finite"},
        {"LineStyle", "' - - '", "'--'"},
        {"LineStyle", "'wavy'", refused + "'LineStyle'."},
    };
    for (const auto& c : cases) EXPECT_EQ(set(c.property, c.value), c.outcome) << c.property << " = " << c.value;
    // Refusals in this table must come as errors alone. The list would also show warnings left
    // over from earlier tests, which is why those take theirs.
    EXPECT_EQ(it.takeWarnings(), std::vector<HostError>());
}

TEST_F(SetChecks, RefuseWithAWarning) {
    // Empties the list, so that the comparison below sees just the warnings of this test.
    it.takeWarnings();
    EXPECT_EQ(set("Depth", "-1"), "Bad value for testvalues property: 'Depth'.");
    EXPECT_EQ(set("Link", "0.123"), "Bad value for testvalues property: 'Link'.");
    // The error itself has the general text; the reason comes separately as a warning. The order
    // is that of the two sets, Depth before Link.
    std::vector<HostError> expected = {
        {"ZEVRA:qv:set_chk:ExpectedNonNegativeInteger", "Property value must be an integer >= 0"},
        {"ZEVRA:qv:set_chk:Matrix_to_Handle_set_check_fcn:BadHandle", "Invalid handle"}};
    EXPECT_EQ(it.takeWarnings(), expected);
    // The handle of an existing object is accepted, even that of the object itself, whereas 0.123
    // belongs to none.
    it.run("set(h, 'Link', h)");
    EXPECT_EQ(it.value("get(h, 'Link') == h"), "true");
}

TEST_F(SetChecks, TakeAMarkerGivenAsLineStyle) {
    it.takeWarnings();
    // Neither '+' nor 'o' is in lineEntries, but both are in markerEntries. The value goes to
    // Marker, and LineStyle becomes 'none'. This has to work for a default on the root as well as
    // for a plain property.
    it.run("set(0, 'DefaultTestvaluesLineStyle', '+'); set(h, 'LineStyle', 'o')");
    EXPECT_EQ(it.takeWarnings().size(), 1u);  // only the first time
    EXPECT_EQ(it.value("get(h, {'Marker' 'LineStyle'})"), "{'o' 'none'}");
    EXPECT_EQ(it.value("{get(0, 'DefaultTestvaluesMarker') get(0, 'DefaultTestvaluesLineStyle')}"), "{'+' 'none'}");
    // The single set of the LineStyle default has stored two defaults, so both have to be removed.
    it.run("set(0, 'DefaultTestvaluesMarker', 'remove', 'DefaultTestvaluesLineStyle', 'remove')");
}

TEST_F(SetChecks, StoreDefaults) {
    // The three differ in how they are held: a string, an array and a plain number.
    it.run("set(0, 'DefaultTestvaluesName', 'x', 'DefaultTestvaluesNumbers', [1 2], 'DefaultTestvaluesWidth', 3)");
    EXPECT_EQ(
        it.value(
            "{get(0, 'DefaultTestvaluesName') get(0, 'DefaultTestvaluesNumbers') get(0, 'DefaultTestvaluesWidth')}"),
        "{'x' [1 2] 3}");
    // A default passes the same check as a value set on an object, and the error names testvalues
    // rather than the root.
    EXPECT_EQ(it.errorOf("set(0, 'DefaultTestvaluesWidth', -3)").text, "Value must be finite and greater than zero");
    EXPECT_EQ(it.errorOf("set(0, 'DefaultTestvaluesKey', 5)").text, "Bad value for testvalues property: 'Key'.");
    it.run(
        "set(0, 'DefaultTestvaluesName', 'remove', 'DefaultTestvaluesNumbers', 'remove', 'DefaultTestvaluesWidth', "
        "'remove')");
}

TEST_F(SetChecks, ListPossibleValues) {
    // Braces mark the factory value. For Alpha that is a number and not one of the words, so they
    // enclose "an Alpha" instead. LineStyle has no factory value in its row, and its 0 stands for
    // '-'.
    const struct {
        const char *property, *printed;
    } cases[] = {
        {"LineStyle", "[ {-} | -- | : | none ]\n"},
        {"Face", "[ none | {flat} ] -or- a ColorSpec.\n"},
        {"Alpha", "[ none | flat ] -or- {an Alpha}.\n"},
        {"ButtonDownFcn", "string -or- function handle -or- cell array\n"},
        {"Name", "A testvalues's \"Name\" property does not have a fixed set of property values.\n"},
    };
    for (const auto& c : cases) EXPECT_EQ(it.printed(std::string("set(h, '") + c.property + "')"), c.printed);
    // For a default without fixed choices nothing is printed, unlike the sentence that the object
    // itself gives for Name.
    EXPECT_EQ(it.printed("set(0, 'DefaultTestvaluesName')"), "");
}
