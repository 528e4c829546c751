/*
 * Checks beans as graphics objects: converting property values both ways, their place in the tree,
 * copying and saving, and the wrappers made for plain Java objects. Values are set and read by
 * script and compared with what a second script gives. Objects made by hcreate belong to the tree,
 * while a wrapper from jnew lives as long as values or a parent refer to it. Swing classes
 * registered by a test are cleared again at its end.
 */
#include "include/java_beans.h"
#include "tests/host/every_class.h"
#include "tests/peers/java/beans/bean_test.h"

namespace {

// The cases run in order on one object, so the first value of a repeated name is what the case
// before it left. Where back is missing, the value must return as given. Primitive bytes wrap, 200
// - 256 = -56, while the boxed byte stops at 127. Fractions are cut towards zero, and elements of
// Counts stop at 2147483647.
TEST_F(Beans, HaveAPropertyOfEachType) {
    const struct {
        std::string name, first, given, back = given;
    } cases[] = {
        {"Tiny", "0", "200", "-56"},
        {"Flag", "'off'", "'on'"},
        {"Letter", "0", "40000"},
        {"Letter", "40000", "'ü'", "252"},
        {"Small", "0", "-300"},
        {"Count", "7", "-5"},
        {"Large", "0", "-2.9", "-2"},
        {"Large", "-2", "2 ^ 40"},
        {"Ratio", "0", "0.25"},
        {"Level", "0.5", "1e300"},
        {"Text", "'first'", "'grüß'"},
        {"Color", "'none'", "[1 0 0.2]"},
        {"Color", "[1 0 0.2]", "'none'"},
        {"Point", "[]", "[3 4]"},
        {"Box", "[0 0 0 0]", "[10 20 40 60]"},
        {"Vector", "[]", "[1 2 3]", "[1; 2; 3]"},
        {"Matrix", "[]", "[1 2 3; 4 5 6]"},
        {"Names", "''", "{'ab' 'cd'}", "['ab'; 'cd']"},
        {"Anything", "[]", "'text'"},
        {"Anything", "'text'", "{1 'a'}"},
        {"Anything", "{1 'a'}", "[]"},
        {"LevelMode", "'kept'", "'new'"},
        {"UserData", "0", "3"},
        {"Counts", "[]", "[1 -2.5 1e10]", "[1; -2; 2147483647]"},
        {"Counts", "[1; -2; 2147483647]", "7"},
        {"Letters", "[]", "'text'"},
        {"Letters", "'text'", "[]", "''"},
        {"Flags", "[]", "[true false]", "[true; false]"},
        {"BoxedTiny", "[]", "200", "127"},
        {"BoxedFlag", "[]", "true"},
        {"BoxedFlag", "true", "0", "false"},
        {"BoxedLetter", "[]", "'a'"},
        {"BoxedSmall", "[]", "-300"},
        {"BoxedSmall", "-300", "-1e10", "-32768"},
        {"BoxedCount", "[]", "-5"},
        {"BoxedCount", "-5", "[]"},
        {"BoxedLarge", "[]", "2 ^ 40"},
        {"BoxedRatio", "[]", "0.25"},
        {"BoxedLevel", "[]", "1e300"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const std::string get = "get(b, '" + c.name + "')";
        EXPECT_EQ(it.value(get), it.value(c.first));
        it.run("set(b, '" + c.name + "', " + c.given + ")");
        EXPECT_EQ(it.value(get), it.value(c.back));
    }
    it.run("set(b, 'Font', jnew('java.awt.Font', 'Serif', 0, 21));");
    EXPECT_EQ(it.value("get(get(b, 'Font'), 'Size')"), "21");
    // The Font here is a new Java object, so findobj must compare Java values by equality and not
    // by identity.
    EXPECT_EQ(it.number("findobj('Large', 2 ^ 40, 'Ratio', 0.25, 'Font', jnew('java.awt.Font', 'Serif', 0, 21))"),
              it.number("b"));
    // The Matrix of b has 6 elements and would satisfy the test, but the walk must visit UserData
    // alone, which is 3 here.
    EXPECT_FALSE(goToEachUserDataInTree(
        0, [](const dqArray_tag* value, void*) { return dqCount(value) > 5; }, nullptr));
}

// The exception text contains %s, which must come through unchanged; used as a format, it would be
// garbled.
TEST_F(Beans, JavaExceptionsBecomeErrors) {
    it.run("j = jnew('zevratest.Sample$Failing');");
    for (const char* script : {"get(j, 'Count')", "get(j, 'Level')", "get(j, 'Text')", "set(j, 'Count', 1)",
                               "set(j, 'Level', 1)", "set(j, 'Text', 'a')"})
        EXPECT_EQ(it.errorOf(script), javaError("java.lang.IllegalStateException: 100%s")) << script;
    const char* notRead = "java.lang.IllegalStateException: 100%s";
    // Reading everything at once turns a failing property into [] and a warning instead of
    // stopping.
    EXPECT_EQ(it.value("{get(j).Tag get(j).Count}"), "{'' []}") << "one that cannot be read does not hide the others";
    for (const HostError& warning : it.takeWarnings()) EXPECT_NE(warning.text.find(notRead), std::string::npos);
    EXPECT_EQ(
        it.errorOf("set(b, 'Font', 'Serif')"),
        javaError("java.lang.IllegalArgumentException: setFont(Ljava/awt/Font;)V cannot take a java.lang.String."));
    // [D is Java's name for an array of double, which is what [1 2] is turned into.
    EXPECT_EQ(it.errorOf("set(b, 'Fonts', [1 2])"),
              javaError("java.lang.IllegalArgumentException: setFonts([Ljava/awt/Font;)V cannot take a [D."));
}

// The slider itself limits Value to its Maximum, so 20 reads back as 10. The abbreviation 'vert'
// is completed to one of the names that set lists as choices.
TEST_F(Beans, SwingComponentsAreBeans) {
    it.run(
        "hregister('button', 'bean', 'javax.swing.JButton'); hregister('slider', 'bean', 'javax.swing.JSlider');"
        "p = hcreate('button', 'Text', 'Go', 'Visible', 'off', 'DefaultCapable', 'off', 'Background', 'r');"
        "s = hcreate('slider', 'Maximum', 10, 'Value', 20, 'Orientation', 'vert');"
        "every = get(p); choices = set(s);");
    EXPECT_EQ(it.value("{every.Text every.Visible every.DefaultCapable every.Background}"),
              "{'Go' 'off' 'off' [1 0 0]}");
    EXPECT_EQ(it.value("get(s, {'Value' 'Orientation'})"), "{10 'VERTICAL'}");
    EXPECT_EQ(it.value("choices.Orientation"), it.value("{'VERTICAL'; 'HORIZONTAL'}"));
    EXPECT_NE(it.printed("get(p)").find("\tText = Go\n"), std::string::npos);
    it.run("delete([p s]); hregister('button', 'clear'); hregister('slider', 'clear');");
}

// The new b takes the index that the old one freed. With no free index left, e must get one beyond
// the last.
TEST_F(Beans, FreedIndicesAreGivenAgain) {
    it.run("c = hcreate('sample'); d = hcreate('sample');");
    const int first = bean("b")->index, last = bean("d")->index;
    it.run("delete(b); b = hcreate('sample'); e = hcreate('sample');");
    EXPECT_EQ(bean("b")->index, first);
    EXPECT_GT(bean("e")->index, last);
}

// The pairs are applied after the object exists, so a bad one must delete it again. Otherwise the
// root would have a second child.
TEST_F(Beans, ABadPairDeletesTheNewObject) {
    EXPECT_NE(it.errorOf("hcreate('sample', 'Flag', 'maybe')"), HostError{});
    EXPECT_EQ(it.number("get(0, 'Children')"), it.number("b"));
}

TEST_F(Beans, TakeAnyParentButTheirOwnDescendants) {
    EXPECT_EQ(it.value("get(b, 'Parent')"), "0");
    it.run("c = hcreate('sample', 'Parent', b, 'CreateFcn', 'made = gcbo;');");
    EXPECT_EQ(it.value("[get(b, 'Children') made]"), it.value("[c c]"));
    // c is a child of b at this point, so accepting it as the parent would close a loop in the
    // tree.
    EXPECT_EQ(it.errorOf("set(b, 'Parent', c)").text, "Bad value for sample property: 'Parent'.");
    it.run("set(c, 'Parent', []);");
    EXPECT_EQ(it.value("get(c, 'Parent')"), "[]");
    // c goes back under b so that deleting b has to delete it too.
    it.run("set(c, 'Parent', b); delete(b);");
    EXPECT_EQ(it.value("ishandle(c)"), "false");
}

// A bean that is not placed draws nothing. One is put under each object of the figure, the layout
// is forced by moving the figure there and back, and the pixels must be the same.
TEST_F(Beans, DisturbNoParent) {
    it.run(figureOfEveryClass);
    it.run("drawnow");
    const HostPicture before = it.pixels("f");
    // The list is taken before the loop, so the new beans do not become parents themselves.
    it.run("all = findobj(f);");
    const int count = dqCount(it.array("all"));
    for (int i = 1; i <= count; ++i) it.run("hcreate('sample', 'Parent', all(" + std::to_string(i) + "));");
    it.run("set(f, 'Position', get(f, 'Position') + 1); set(f, 'Position', get(f, 'Position') - 1); drawnow");
    EXPECT_TRUE(it.pixels("f").pixels == before.pixels);
    it.run("g = copyobj(f, 0); drawnow");
    EXPECT_EQ(dqCount(it.array("findobj(g, 'Type', 'sample')")), count);
}

// Some properties limit each other. A new range model has a maximum of 100, so setting Value 250
// before Maximum 500 would cut it to 100. A copy must therefore come out right whatever order its
// properties are stored in.
TEST_F(Beans, KeepTheirValuesInCopiesAndSavedFigures) {
    it.run(
        "hregister('range', 'bean', 'javax.swing.DefaultBoundedRangeModel'); f = figure;"
        "r = hcreate('range', 'Parent', f, 'Maximum', 500, 'Extent', 200, 'Value', 250);");
    for (const char* copy : {"copyobj(r, f)", "struct2handle(handle2struct(r), f)"})
        EXPECT_EQ(it.value("get(" + std::string(copy) + ", {'Maximum' 'Extent' 'Value'})"), "{500 200 250}") << copy;
    it.run(
        "hregister('area', 'bean', 'javax.swing.JTextArea'); t = hcreate('area', 'Parent', f);"
        "set(t, 'Text', 'one'); set(t, 'CaretPosition', 2);");  // which an empty text refuses
    for (const char* copy : {"copyobj(t, f)", "struct2handle(handle2struct(t), f)"})
        EXPECT_EQ(it.value("get(" + std::string(copy) + ", 'Text')"), "'one'") << copy;
    it.run("delete(f); hregister('range', 'clear'); hregister('area', 'clear')");

    it.run(
        "set(b, 'Color', 'r', 'Names', {'ab' 'cd'}, 'BoxedCount', 4, 'Font', jnew('java.awt.Font', 'Serif', 0, 21));");
    for (const char* copy : {"copyobj(b, 0)", "struct2handle(handle2struct(b), 0)"})
        EXPECT_EQ(
            it.value("get(" + std::string(copy) + ", {'Color' 'Names' 'BoxedCount' 'Font'})"),
            "{[1 0 0] ['ab'; 'cd'] 4 []}")  // other Java objects cannot be in a file, and are not shared by copies
            << copy;
}

// j and k hold the same Java object and so share one wrapper with two references. h is a plain
// number and does not count. The wrapper goes at the drawnow after the last reference is cleared.
TEST_F(Beans, AJavaObjectGetsAWrapperThatLivesWhileValuesReferToIt) {
    it.run("j = jnew('zevratest.Sample'); set(j, 'Count', 3); h = double(j); k = get(j, 'Self');");
    EXPECT_EQ(it.value("get(h, {'Type' 'Parent' 'Count'})"), "{'zevratest.Sample' [] 3}");
    EXPECT_EQ(it.value("[double(k) findobj(k) ishandle(k)]"), it.value("[h h 1]"));
    EXPECT_EQ(bean("h")->referenceCount, 2);
    it.run("j = []; drawnow");
    EXPECT_TRUE(bean("h"));
    it.run("k = []; drawnow");
    EXPECT_FALSE(bean("h"));

    // Being in the tree keeps a wrapper alive without a variable. TearDown deletes this one as a
    // child of the root.
    it.run("j = jnew('zevratest.Sample'); h = double(j); set(j, 'Parent', 0); j = []; drawnow");
    EXPECT_TRUE(bean("h"));
}

// Count is stored in the Java object and survives, while Tag belongs to the deleted wrapper and
// starts empty in the new one.
TEST_F(Beans, ADeletedWrapperIsMadeAgain) {
    it.run("j = jnew('zevratest.Sample'); set(j, 'Count', 3, 'Tag', 'old'); delete(j);");
    EXPECT_EQ(it.value("get(j, {'Count' 'Tag'})"), "{3 ''}");
}

// A new wrapper must read the state of the object and not apply initial values to it, or the
// button would become visible again.
TEST_F(Beans, WrappingLeavesTheJavaObjectAsItIs) {
    it.run("j = jnew('javax.swing.JButton', 'Go'); set(j, 'Visible', 'off'); delete(j);");
    EXPECT_EQ(it.value("get(j, {'Text' 'Visible'})"), "{'Go' 'off'}");
}

// Called with a figure's handle, the release function must do nothing.
TEST_F(Beans, OnlyBeansCountReferences) {
    it.run("f = figure;");
    qvDestroyJavaObject(it.number("f"));
    EXPECT_EQ(it.value("ishandle(f)"), "true");
}

TEST_F(Beans, TheSwitchDeprecatesWrappers) {
    it.run(
        "feature('EnableJavaAsGObject', 1); j = jnew('zevratest.Sample'); get(j, 'Count');"
        "feature('EnableJavaAsGObject', 2);");
    EXPECT_EQ(it.takeWarnings(),
              (std::vector<HostError>{{"ZEVRA:qv:JavaSet", "Deprecated use of get/set on a Java object."}}));
}

}  // namespace
