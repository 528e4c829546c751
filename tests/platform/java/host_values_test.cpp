/*
 * Checks how interpreter values become Java objects and return, and how jnew picks a constructor
 * and reports failure. Values are written as interpreter text, evaluated by the host, passed
 * through the conversion and compared as printed text, so shape and type count as well as numbers.
 * Values without a plain Java counterpart travel as an XZArrayRef, which must be released and
 * cannot be converted back afterwards.
 */
#include "platform/java/host_values.h"

#include "platform/java/calls.h"
#include "tests/support/test_host.h"

using namespace java;

namespace {

Method toString("java/lang/Object", "toString", "()Ljava/lang/String;");

std::string written(const dqArray_tag* value) {
    std::string text;
    ioPrintCellArray(value, &text);
    return text;
}

TEST(JavaValues, CrossAsTheClosestObjectAndBack) {
    const char* const reference = "com.tavrin.jqe.types.XZArrayRef";
    // Plain Java objects lose what Java cannot express: uint8(200) returns as the double 200, and
    // [1 2 3] returns as a column because a double[] has no orientation. Mixed cells and logical
    // arrays go by reference and so return unchanged.
    const struct {
        const char *value, *javaClass, *back;
    } cases[] = {
        {"'tëxt'", "java.lang.String", "'tëxt'"},
        {"{'a' 'bc'}", "[Ljava.lang.String;", "{'a'; 'bc'}"},
        {"true", "java.lang.Boolean", "true"},
        {"uint8(200)", "java.lang.Double", "200"},
        {"[1 2 3]", "[D", "[1; 2; 3]"},
        {"[1 2 3; 4 5 6]", "[[D", "[1 2 3; 4 5 6]"},
        {"[]", "", "[]"},
        {"{1 'a'}", reference, "{1 'a'}"},
        {"[true false]", reference, "[true false]"},
        {"jnew('java.lang.Integer', 5)", "java.lang.Integer", "5"},
        {"jnew('java.lang.Character', 'x')", "java.lang.Character", "'x'"},
    };
    for (const auto& c : cases) {
        const dqCallFrame frame;
        xzjObject* object = javaConvertZevraToClosestJavaObject(host().array(c.value));
        EXPECT_EQ(getJavaObjectClassName(object), c.javaClass) << c.value;
        // Both sides are printed by the interpreter's own rules, so spacing and quoting in the
        // table need not match its output.
        EXPECT_EQ(written(javaConvertJavaObjectToClosestZevraArray(object)), host().value(c.back)) << c.value;
    }
}

TEST(JavaValues, ArrayReferenceGivesItsElementsUntilItIsReleased) {
    static Method getElements("com/tavrin/jqe/types/XZArrayRef", "getElements", "()Ljava/lang/Object;");
    static Method getElement("com/tavrin/jqe/types/XZArrayRef", "getElement", "(I)Ljava/lang/Object;");
    static Method release("com/tavrin/jqe/types/XZArrayRef", "release", "()V");
    const dqCallFrame frame;
    const Ref numbers(jCreateXZArrayRef(host().array("uint8([1 2; 3 4])")));
    // Elements come out column by column: [1 2; 3 4] is stored as 1, 3, 2, 4.
    EXPECT_EQ(written(jPrimitiveArray2dqArray(getElements(numbers.get()).object.get())), host().value("[1; 3; 2; 4]"));
    const Ref cell(jCreateXZArrayRef(host().array("{1 'two'}")));
    EXPECT_EQ(textOf(getElement(cell.get(), {1}).object.get()), "two");
    // Java counts from 0, so index 1 gave the second cell and 2 is past the end. checked turns the
    // pending Java exception into a C++ one.
    EXPECT_THROW(checked([&] { return getElement(cell.get(), {2}); }), Tavrin::QException);
    release(cell.get());
    host().run("drawnow");
    EXPECT_THROW(jXZArrayRef2qArray(cell.get()), Tavrin::QException);
}

TEST(Jnew, CallsTheConstructorThatTheValuesFit) {
    // The values decide between overloads. 255, 0, 1 fit the int constructor of Color, but 0.5
    // forces the float one, where 1 means full red and 0.5 gives 0.5 * 255 + 0.5 = 128. Class
    // names may use slashes or dots, and 72 and 105 are the character codes of "Hi".
    const struct {
        const char *arguments, *text;
    } cases[] = {
        {"'java.awt.Color', 255, 0, 1", "java.awt.Color[r=255,g=0,b=1]"},
        {"'java.awt.Color', 1, 0.5, 0", "java.awt.Color[r=255,g=128,b=0]"},
        {"'java/awt/Rectangle', jnew('java.awt.Dimension', 3, 4)", "java.awt.Rectangle[x=0,y=0,width=3,height=4]"},
        {"'java.lang.StringBuilder', 'abc'", "abc"},
        {"'java.lang.String', [72 105], 0, 2", "Hi"},
        {"'java.util.concurrent.atomic.AtomicBoolean', true", "true"},
    };
    for (const auto& c : cases) {
        const dqCallFrame frame;
        const Ref made(qJava2jObject(host().array(std::string("jnew(") + c.arguments + ")")));
        EXPECT_EQ(textOf(toString(made.get()).object.get()), c.text);
    }
    host().run("s = jnew('javax.swing.JSlider', 0, 10, 5); t = s;");
    EXPECT_EQ(host().value("class(s)"), "'javax.swing.JSlider'");
    const dqCallFrame frame;
    // s and t refer to one Java object and compare equal; a separately made slider does not.
    EXPECT_TRUE(dqAreMatricesEqualNanOptional(host().array("s"), host().array("t"), 0));
    EXPECT_FALSE(dqAreMatricesEqualNanOptional(host().array("s"), host().array("jnew('javax.swing.JSlider')"), 0));
}

TEST(Jnew, RaisesJavasText) {
    // The failures come from three stages: finding the class, matching a constructor (1.5 fits no
    // int parameter of Point), and the constructor itself, which rejects a minimum of 5 above a
    // maximum of 1.
    const struct {
        const char *arguments, *text;
    } cases[] = {
        {"'no.Such'", "java.lang.ClassNotFoundException: no.Such"},
        {"'java.awt.Point', 1.5, 2",
         "java.lang.NoSuchMethodException: No public constructor of java.awt.Point takes these values."},
        {"'javax.swing.JSlider', 5, 1, 3", "java.lang.IllegalArgumentException: invalid range properties"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(host().errorOf(std::string("jnew(") + c.arguments + ")"),
                  (HostError{"ZEVRA:Java:Exception", c.text}));
    // A number in place of the class name gets jnew's own identifier instead of the Java one.
    EXPECT_EQ(host().errorOf("jnew(1)").identifier, "ZEVRA:jnew:BadClassName");
}

}  // namespace
