/*
 * Converts property values to Java objects and back, and checks both the Java class and the value
 * that returns. Values get in by two ways: through Seen, which reads and sets properties of a
 * graphics object as Java code would, and through direct calls of toInternal and javaFormOf on a
 * single conversion. All tests share one host, where scripts make the objects, so the fixture
 * deletes them after each test.
 */
#include <cmath>

#include "axes/axes_data.h"
#include "object_model/values/owned_values.h"
#include "peers/java/conversions/java_conversions.h"
#include "peers/java/conversions/java_value.h"
#include "platform/java/array_elements.h"
#include "platform/objects/dictionary.h"
#include "tests/support/test_host.h"

using java::Ref;

namespace {

const std::string types = "com.tavrin.qv.types.";

// Evaluates the expression in the host and gives the Java object that its value becomes, so a test
// can write Java arguments as script text.
Ref objectOf(const std::string& expression) {
    return Ref(javaConvertZevraToClosestJavaObject(host().array(expression)));
}
// Builds an object of the library's own Java types by a script call: make("QVColor", "0, 1.5, 0")
// runs jnew with the full class name and these three arguments.
Ref make(const std::string& type, const std::string& arguments) {
    return objectOf("jnew('" + types + type + "', " + arguments + ")");
}

// A graphics object as Java code sees it.
struct Seen {
    // The expression is turned into an interface value first and that into its Java object. The
    // interface value is released here, so only the Java object is kept.
    explicit Seen(const std::string& expression) {
        QBDataType* interfaces = QBInterfaceType::getType();
        void* interface = interfaces->getZevraConversion()->arrayToValue(host().array(expression));
        object = Ref(interfaces->getJavaConversion()->toJava(interface));
        interfaces->releaseValue(interface);
    }
    Ref get(const char* name) {
        static java::Method method("com/tavrin/qv/GObject", "get", "(Ljava/lang/String;)Ljava/lang/Object;");
        return java::checked([&] { return method(object.get(), {name}).object; });
    }
    void set(const char* name, const Ref& value) {
        static java::Method method("com/tavrin/qv/GObject", "set", "(Ljava/lang/String;Ljava/lang/Object;)V");
        java::checked([&] { return method(object.get(), {name, value}); });
    }
    Ref object;
};

// Deletes all that a test left under the root, so that the next one starts without figures, and
// fails a test that caused a warning it did not take.
class JavaConversions : public testing::Test {
protected:
    void TearDown() override {
        it.run("delete(get(0, 'Children'))");
        EXPECT_EQ(it.takeWarnings(), std::vector<HostError>{});
    }
    TestHost& it = host();
};

// Each case sets a property on a, reads it as a Java object, gives that object to the same
// property of b and compares both as the script sees them. The class is checked too, because a
// round trip alone would also pass with a wrong class that converts both ways. Arrays carry Java's
// own names for them: [D is an array of double, [L...; one of objects.
TEST_F(JavaConversions, CarryAPropertyFromOneObjectToAnother) {
    const struct {
        std::string create, property, value, javaClass;
    } cases[] = {
        {"line", "Marker", "'diamond'", "java.lang.Integer"},
        {"line", "LineWidth", "2.5", "java.lang.Double"},
        {"line", "Tag", "'grüß'", "java.lang.String"},
        {"line", "UserData", "{1 'a'}", "com.tavrin.jqe.types.XZArrayRef"},
        {"line", "ButtonDownFcn", "{@sin 1}", types + "QVCallback"},
        {"line", "UIContextMenu", "uicontextmenu", types + "QVHandle"},
        {"line", "Color", "[0 0.25 1]", types + "QVColor"},
        {"surface", "FaceColor", "[1 0.5 0]", types + "QVMeshColor"},
        {"surface", "FaceColor", "'interp'", types + "QVMeshColor"},
        {"surface", "FaceAlpha", "0.25", types + "QVAlpha"},
        {"surface", "FaceAlpha", "'texturemap'", types + "QVAlpha"},
        {"uicontrol", "String", "{'a'; 'bc'}", "[Ljava.lang.String;"},
        {"uicontrol", "Position", "[1 2 30 40]", types + "QVRectangle"},
        {"axes", "XTick", "[1 2 4]", "[D"},
        {"axes", "XLim", "[2 7]", types + "QVPoint"},
        {"axes", "CameraPosition", "[1 2 3]", types + "QVPoint3"},
        {"axes", "View", "[10 20]", types + "QVView"},
        {"axes", "ColorOrder", "[1 0 0; 0 0.5 1]", "[Lcom.tavrin.qv.types.QVColor;"},
        {"axes", "LineStyleOrder", "{'--'; 'o'}", types + "QVLineStyles"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.property + " " + c.value);
        const dqCallFrame frame;
        it.run("a = " + c.create + "; b = " + c.create + "; set(a, '" + c.property + "', " + c.value + ");");
        const Ref value = Seen("a").get(c.property.c_str());
        EXPECT_EQ(java::getJavaObjectClassName(value.get()), c.javaClass);
        Seen("b").set(c.property.c_str(), value);
        EXPECT_EQ(it.value("get(b, '" + c.property + "')"), it.value("get(a, '" + c.property + "')"));
    }
}

// A refused object gives null. The cases differ in their reason: a number out of range (1.5 as a
// colour part), NaN, a class with three fitting numbers that is no colour, a matrix of 3 rows
// instead of 4, and a text where a number is wanted.
TEST_F(JavaConversions, RejectWhatIsOutOfRangeOrOfAnotherClass) {
    EXPECT_FALSE(ColorPtrJavaConversion().toInternal(make("QVColor", "0, 1.5, 0").get()));
    EXPECT_FALSE(ColorPtrJavaConversion().toInternal(make("QVPoint3", "0, 0, 0").get()));
    EXPECT_FALSE(MeshColorJavaConversion(0).toInternal(make("QVMeshColor", "0, NaN, 0, 0").get()));
    EXPECT_FALSE(AlphaJavaConversion(0).toInternal(make("QVAlpha", "1.5, 0").get()));
    EXPECT_FALSE(ViewJavaConversion().toInternal(make("QVView", "NaN, 0").get()));
    EXPECT_FALSE(XFormJavaConversion().toInternal(objectOf("ones(3, 4)").get()));
    EXPECT_FALSE(DoubleJavaConversion().toInternal(objectOf("'1'").get()));

    static java::Class colors("com/tavrin/qv/types/QVColor");
    // The first colour is valid and the second is not, so one bad element has to reject the whole
    // list.
    const Ref list = java::makeObjectArray(colors, 2, [](int i) { return make("QVColor", i ? "2, 0, 0" : "0, 0, 0"); });
    EXPECT_FALSE(NColorPtrJavaConversion().toInternal(list.get()));

    // This conversion throws where the others return null. The exception arrives as a pointer, and
    // whoever catches it has to delete it.
    try {
        Vector2JavaConversion().toInternal(objectOf("[1 2 3]").get());
        ADD_FAILURE() << "three numbers were accepted";
    } catch (Exception* e) {
        EXPECT_STREQ(e->getTempStaticMessage(), "Value must be a two-element vector");
        delete e;
    }
}

TEST_F(JavaConversions, OfNumbers) {
    using Number = std::unique_ptr<PropertyValue>;
    it.run("h = line; delete(h);");
    // The object behind h was deleted before, and a handle without an object comes in as -1.
    EXPECT_EQ(Number(static_cast<PropertyValue*>(HandleJavaConversion().toInternal(make("QVHandle", "h").get())))->d,
              -1);

    // 0xE9 is 233, above the range of a signed char, where it would turn into -23. It has to stay
    // 233 in both directions.
    const int byte = 0xE9;
    const Ref character = qv::javaFormOf<CharJavaConversion>(&byte);
    static java::Method charValue("java/lang/Character", "charValue", "()C");
    EXPECT_EQ(charValue(character.get()).integer, byte);
    EXPECT_EQ(Number(static_cast<PropertyValue*>(CharJavaConversion().toInternal(character.get())))->i, byte);

    double matrix[16];
    // The matrix is stored by columns, while Java gets an array of rows. Row 1 therefore takes
    // every fourth number from index 1 on: 1, 5, 9, 13. The way back has to restore the order of
    // columns.
    for (int i = 0; i < 16; ++i) matrix[i] = i;
    const Ref rows = qv::javaFormOf<XFormJavaConversion>(matrix);
    EXPECT_EQ(java::doublesIn(java::objectsIn(rows.get())->at(1).get()), (std::vector<double>{1, 5, 9, 13}));
    const std::unique_ptr<double[], qv::Releaser<utFree>> back(
        static_cast<double*>(XFormJavaConversion().toInternal(rows.get())));
    EXPECT_TRUE(std::equal(matrix, matrix + 16, back.get()));

    int numbers[] = {3, -4};
    const NInts ints = {2, numbers};
    const std::unique_ptr<NInts, qv::Releaser<free_NInts>> copy(
        static_cast<NInts*>(NIntsJavaConversion().toInternal(qv::javaFormOf<NIntsJavaConversion>(&ints).get())));
    EXPECT_EQ(std::vector(copy->data, copy->data + copy->count), (std::vector{3, -4}));

    const std::unique_ptr<zkrect, qv::Releaser<utFree>> rectangle(static_cast<zkrect*>(
        RectJavaConversion().toInternal(objectOf("jnew('java.awt.Rectangle', 10, 20, 30, 40)").get())));
    // Java gives a corner and a size, the internal form has four edges: right is 10 + 30 = 40 and
    // bottom is 20 + 40 = 60.
    EXPECT_EQ(*rectangle, (zkrect{.top = 20, .left = 10, .bottom = 60, .right = 40}));
}

TEST_F(JavaConversions, OfTexts) {
    it.run("u = uicontrol; a = axes;");
    // Line ends inside an element split it into lines of their own. The two in a row between a and
    // b leave no empty line, so two elements become three.
    Seen("u").set("String", objectOf("{['a' 10 10 'b'] 'c'}"));
    EXPECT_EQ(it.value("get(u, 'String')"), it.value("{'a'; 'b'; 'c'}"));
    const std::unique_ptr<NStrings> one(
        static_cast<NStrings*>(NStringsJavaConversion().toInternal(objectOf("{''}").get())));
    // A single empty text still counts as one text and not as an empty list.
    EXPECT_EQ(one->getCount(), 1);
    EXPECT_EQ(one->getFormat(), 0);

    // Line styles and markers go in as two lists of codes that differ in length, and come out as
    // one list of three texts.
    const int styles[] = {0, 4}, markers[] = {13, 1, 2};
    static java::Constructor create("com/tavrin/qv/types/QVLineStyles", "([I[I)V");
    Seen("a").set("LineStyleOrder", create({Ref(xzjCreateIntArray(2, styles)), Ref(xzjCreateIntArray(3, markers))}));
    EXPECT_EQ(it.value("get(a, 'LineStyleOrder')"), it.value("{'-'; 'o'; '*'}"));

    static java::Method getText("com/tavrin/qv/types/QVCallback", "getText", "()Ljava/lang/String;");
    // The text of a callback is empty for an empty one, the script itself for a string, and the
    // written form of the cell for a function with arguments.
    for (const auto& [callback, text] : {std::pair{"''", ""}, {"'x = 1;'", "x = 1;"}, {"{@sin 1}", "{@sin 1}"}}) {
        it.run(std::string("set(u, 'Callback', ") + callback + ")");
        EXPECT_EQ(java::textOf(getText(Seen("u").get("Callback").get()).object.get()), text);
    }
}

// The Java value carries a number for the set of styles that its property allows. It depends on
// the object as well as on the name: MarkerFaceColor gives 1 on a line and 2 on a surface.
TEST_F(JavaConversions, NameTheStyleSetOfAProperty) {
    it.run("s = surface; l = line;");
    static java::Method colorSet("com/tavrin/qv/types/QVMeshColor", "getStyleSet", "()I");
    static java::Method alphaSet("com/tavrin/qv/types/QVAlpha", "getStyleSet", "()I");
    EXPECT_EQ(colorSet(Seen("s").get("FaceColor").get()).integer, 0);
    EXPECT_EQ(colorSet(Seen("l").get("MarkerFaceColor").get()).integer, 1);
    EXPECT_EQ(colorSet(Seen("s").get("MarkerFaceColor").get()).integer, 2);
    EXPECT_EQ(colorSet(Seen("s").get("EdgeColor").get()).integer, 3);
    EXPECT_EQ(alphaSet(Seen("s").get("FaceAlpha").get()).integer, 0);
    EXPECT_EQ(alphaSet(Seen("s").get("EdgeAlpha").get()).integer, 1);
}

TEST_F(JavaConversions, OfObjects) {
    const Ref text = objectOf("'a'");
    const std::unique_ptr<JavaValue> held(static_cast<JavaValue*>(JavaObjectJavaConversion().toInternal(text.get())));
    // Converting the held value again and again has to give the same text, so making a Java object
    // from it may not use up the reference that it holds.
    for (int i = 0; i < 3; ++i)
        EXPECT_EQ(java::textOf(qv::javaFormOf<JavaObjectJavaConversion>(held.get()).get()), "a");
    // A value that holds a plain long has no object to give, so its Java form is null.
    const JavaValue number = {7, BeanTypeCode::longValue};
    EXPECT_FALSE(qv::javaFormOf<JavaObjectJavaConversion>(&number));

    it.run("h = line;");
    const Ref annotation = Seen("h").get("Annotation");
    EXPECT_EQ(java::getJavaObjectClassName(annotation.get()), AnnotationJavaConversion().getJavaClassName());
    const ArrayPtr back(static_cast<dqArray_tag*>(AnnotationJavaConversion().toInternal(annotation.get())));
    // The object inside has to come back, so the elements are compared and not the arrays around
    // them.
    EXPECT_EQ(dqObjectAt(back.get(), 0), dqObjectAt(it.array("get(h, 'Annotation')"), 0));
}

}  // namespace
