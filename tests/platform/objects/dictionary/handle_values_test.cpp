// Dictionary objects as the host language sees them.
#include "object_fixture.h"
#include "platform/core/core.h"

namespace {

QBInterface* numbered[3];  // what the handles 0, 1 and 2 name

// The handle of an object is its index in `numbered`; an object that is not in the table gets -1,
// which objectOf turns back into null.
double handleOf(QBInterface* i) {
    for (int k = 0; k < 3; ++k)
        if (numbered[k] == i) return k;
    return -1;
}
// The range is checked before the cast, so 99 gives null instead of a read past the table. NaN
// fails the comparisons and gives null as well.
QBInterface* objectOf(double handle) { return handle >= 0 && handle < 3 ? numbered[int(handle)] : nullptr; }

class ScaleMethod : public QBMethodInfo {  // multiplies the number of an object
public:
    ScaleMethod() {
        setName("scale");
        // The constructor takes the type of the result, and the arguments follow in call order. A
        // call that does not fit, such as scale(h) without a factor, is refused before invoke
        // runs.
        auto* const signature = new QBMethodSignature("double");
        signature->addArgument(QBInterfaceType::getType());
        signature->addArgument("double");
        addSignature(signature);
    }
    void invoke(QBMethodSignature*, int& nlhs, dqArray_tag** plhs, int, void** args) override {
        // The arguments arrive converted to the types of the signature: the object as the pointer
        // itself, the factor as a pointer to a double. With a Number of 4 and a factor of 3 the
        // script gets 12. The cast to int drops a fraction of the factor.
        recordOf(static_cast<QBInterface*>(args[0]))->number *= int(*static_cast<double*>(args[1]));
        plhs[0] = dqMakeDouble(recordOf(static_cast<QBInterface*>(args[0]))->number);
        nlhs = 1;
    }
};

}  // namespace

// Gives the script a variable `h` for the root and numbers three objects 0, 1 and 2. The Number of
// each equals its handle at the start, which the searches below rely on.
class HandleValuesTest : public Objects {
protected:
    HandleValuesTest() {
        // The converters come first, because the conversion of the root for `h` at the end of this
        // constructor may already need them.
        qbiSetQBInterfaceToHandleConverter(handleOf);
        qbiSetHandleToQBInterfaceConverter(objectOf);
        numbered[0] = root.get();
        numbered[1] = make("one", root.get());
        numbered[2] = make("two", root.get());
        for (int k = 0; k < 3; ++k) recordOf(numbered[k])->number = k;
        inSetVariable("h", qbdtConvertToZevra(QBInterfaceType::getType(), root.get()));
    }
    ~HandleValuesTest() override {
        // The variable and the converters belong to the whole program, not to this fixture, so
        // they must be taken back for the next test. This body runs before the base destructor
        // destroys the root.
        inSetVariable("h", nullptr);
        qbiSetHandleToQBInterfaceConverter(nullptr);
        qbiSetQBInterfaceToHandleConverter(nullptr);
    }
    // What a script prints, or the text of its error.
    static std::string run(const char* script) {
        std::string console;
        utSetConsoleSink(&console);
        const int failed = inEvalCmd(script, 1);
        // Must come before the return, since the sink points to the local `console`.
        utSetConsoleSink(nullptr);
        return failed ? dqGetLastErrMsg() : console;
    }
    dqCallFrame frame;
};

TEST_F(HandleValuesTest, HaveMethods) {
    shapes.addMethod(new ScaleMethod);
    EXPECT_EQ(run("set(h, 'Number', 4); check(get(h, 'num') == 4)"), "");
    EXPECT_EQ(run("s = get(h); check(s.Number == 4)"), "");
    EXPECT_EQ(run("check(scale(h, 3) == 12)"), "");
    EXPECT_EQ(run("scale(h)"), "Method 'scale' does not accept these arguments.");
    EXPECT_EQ(run("get(h, 'Colour')"), "Invalid property 'Colour' of class 'shape'.");
    // The error that NumberProperty adds to its status reaches the script with its text, and its
    // identifier can be asked for afterwards.
    EXPECT_EQ(run("set(h, 'Number', -1)"), "Numbers cannot be negative.");
    EXPECT_STREQ(dqGetLastErrId(), "ZEVRA:test:Negative");
    run("clear_nothing = 0;");
    qbiDestroy(root.get());
    // `h` still holds its value, but the object behind it has been destroyed.
    EXPECT_EQ(run("get(h, 'Number')"), "Invalid handle");
}

TEST_F(HandleValuesTest, AReadMayRemoveInstanceProperties) {
    for (const char* name : {"Width", "Height"})
        root->addInstanceProperty(new QBPropInfoTemplate(name, IntDataType::getType()));
    QBPropInfo* const width = root->getInstanceProperty("Width");
    // get(h) reads all properties in turn, and this listener removes Width and Height in the
    // middle of that walk. The walk must therefore not rely on the list staying as it was, nor on
    // the property it is just reading still belonging to the object.
    root->addListener(width, QBPropInfo::propertyPreGetEvent(), &listen([&](QBEvent*) {
                          // Takes the front anew in each round, because a removal changes the
                          // list.
                          while (!root->getInstanceProperties().empty())
                              root->removeInstanceProperty(root->getInstanceProperties().front());
                      }));
    // The read in progress still delivers the value of Width, 0, after its property was removed;
    // the next call no longer finds it.
    EXPECT_EQ(run("s = get(h); check(s.Width == 0)"), "");
    EXPECT_EQ(run("get(h, 'Width')"), "Invalid property 'Width' of class 'shape'.");
}

TEST_F(HandleValuesTest, FindWalksEachObjectBeforeItsChildren) {
    // Gives "below" the same Number as "two", but one level deeper, so that the depth limit makes
    // a difference.
    recordOf(make("below", numbered[1]))->number = 2;
    // New children come first, so "two" stands before "one", and "below" follows its parent. Depth
    // 0 means the start object alone, depth 1 its children too. An unknown property, or a value of
    // the wrong type, matches no object but is no error.
    const struct {
        const char* arguments;
        std::vector<std::string> found;
    } cases[] = {
        {"h", {"root", "two", "one", "below"}},
        {"h, 'Number', 2", {"two", "below"}},
        {"h, '-depth', 1, 'Number', 2", {"two"}},
        {"h, '-depth', 0", {"root"}},
        {"h, 'Colour', 2", {}},
        {"h, 'Number', 'text'", {}},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(run((std::string("found = find(") + c.arguments + ");").c_str()), "");
        dqArray_tag* const found = inGetVariable("found");
        std::vector<std::string> names;
        for (int k = 0; k < dqCount(found); ++k)
            names.push_back(nameOf(static_cast<QBInterface*>(dqObjectAt(found, k))));
        EXPECT_EQ(names, c.found) << c.arguments;
    }
    // The variable would otherwise keep handles to objects that end with this test.
    inSetVariable("found", nullptr);
}

TEST_F(HandleValuesTest, ConvertToNumbersAndBack) {
    QBDataType* const vectors = QBTypeRepository::getType("handle vector");
    dqArray_tag* const numbers = dqCreateDoubleMatrix(1, 2, 0);
    // Makes the row [2 0], the handles of "two" and the root.
    dqEditReals(numbers)[0] = 2;
    void* const two = qbdtConvertFromZevra(vectors, numbers);
    dqArray_tag* const handles = qbdtConvertToZevra(vectors, two);
    // The converted vector belongs to the caller. It can go as soon as `handles` is made, which is
    // read below without it.
    qbdtDestroy(vectors, two);
    EXPECT_STREQ(dqClassNameOf(handles), "handle.handle");
    EXPECT_STREQ(dqSubclassNameOf(handles), "handle");
    dqArray_tag* const back = dqMustBeFullDouble(handles);
    EXPECT_EQ(dqReals(back)[0], 2);
    EXPECT_EQ(dqReals(back)[1], 0);
    // One number that names no object makes the conversion of the whole vector fail, although the
    // 2 beside it is good.
    dqEditReals(numbers)[1] = 99;
    EXPECT_EQ(errorOf([&] { qbdtConvertFromZevra(vectors, numbers); }), "Invalid handle");
}

TEST_F(HandleValuesTest, OnlyObjectsWithPropertiesOfTheirOwnBecomeHandlesByName) {
    EXPECT_EQ(run("builtin('handle', 1);"), "Invalid handle");
    EXPECT_EQ(run("builtin('handle', []);"), "Invalid handle");
    // Handle 1 was refused above although it names a living object; a property of its own is what
    // makes the difference.
    numbered[1]->addInstanceProperty(new QBPropInfoTemplate("Limits", Real_pointDataType::getType()));
    EXPECT_EQ(run("g = builtin('handle', 1); set(g, 'Limits', [2 Inf]); check(same(get(g, 'Limits'), [2 Inf]))"), "");
    inSetVariable("g", nullptr);
    // The plain number 1 is not a handle value, even now that it can be turned into one.
    EXPECT_EQ(run("check(isqvhandle(1) == false)"), "");
}
