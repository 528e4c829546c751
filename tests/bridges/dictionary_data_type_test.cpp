// Values of properties as the dictionary handles them.
#include <memory>

#include "bridges/annotation_classes.h"
#include "bridges/dictionary_bridge.h"
#include "object_model/values/conversion.h"
#include "tests/object_model/test_classes.h"

namespace {

QBDataType* typeOf(const char* property) {
    // Called for its effect, since the result is dropped: the test classes have to be there before
    // their types are looked up. "Style" leads to the type testboxStyleType.
    objectHost();
    return QBTypeRepository::getType((std::string("testbox") + property + "Type").c_str());
}

// A host value through the property's type; an error as its text.
std::string through(const char* property, const char* value) {
    dqCallFrame frame;
    QBDataType* type = typeOf(property);
    try {
        void* own = type->getZevraConversion()->arrayToValue(objectHost().array(value));
        // The first value is released before the copy is read, so a copy that merely shared its
        // storage would show up here.
        void* copy = type->copyValue(own);
        type->releaseValue(own);
        std::string text;
        ioPrintCellArray(type->getZevraConversion()->valueToArray(copy), &text);
        EXPECT_TRUE(type->isEqual(copy, copy));
        type->releaseValue(copy);
        return text;
    } catch (Exception* e) {
        // Exceptions are thrown as pointers that the catcher owns. The text is copied into the
        // returned string before the pointer frees the exception.
        return std::unique_ptr<Exception>(e)->getTempStaticMessage();
    }
}

std::string iconDisplayStyle(QBInterface* annotation) {
    // Goes through the entry that belongs to the annotation, and turns the stored number into its
    // word with the type that the entry itself reports.
    auto* entry =
        static_cast<QBInterface*>(qbiGet(annotation, annotation->getProperty("LegendInformation"), 0, nullptr));
    QBPropInfo* style = entry->getProperty("IconDisplayStyle");
    return style->getDataType(entry)->getEnumerationType()->valueToString(qbiGet(entry, style, 0, nullptr));
}

}  // namespace

TEST(PropertyDataTypes, ConvertCopyAndCompare) {
    // Words may be shortened if one match is left, regardless of case: 'D' fits both dashed and
    // the hidden dots and is refused. Count cuts 3.7 down to 3, while Width refuses more than one
    // element.
    const struct {
        const char *property, *value, *expected;
    } cases[] = {
        {"Style", "'dashed'", "'dashed'"},
        {"Style", "'D'", "Ambiguous value 'D'."},
        {"Style", "'wavy'", "Invalid value 'wavy'."},
        {"Style", "7", "Invalid value 'non-char'."},
        {"Width", "2.5", "2.5"},
        {"Width", "[1 2]", "Value must be scalar"},
        {"Count", "3.7", "3"},
        {"Label", "'abc'", "'abc'"},
        {"Label", "5", "Invalid value 'non-char'."},
        {"Color", "'red'", "[1 0 0]"},
        {"Color", "'reddish'", "Invalid value 'reddish'."},
        {"Data", "{1 'a'}", "{1 'a'}"},
        {"Points", "[1 2 3]", "[1 2 3]"},
    };
    for (const auto& c : cases) EXPECT_EQ(through(c.property, c.value), c.expected) << c.property << " " << c.value;

    const struct {
        const char* property;
        int code, size;
    } kinds[] = {{"Style", 3, 4}, {"Width", 6, 8}, {"Color", 7, 8}};
    for (const auto& k : kinds) {
        EXPECT_EQ(typeOf(k.property)->getTypeCode(), k.code) << k.property;
        EXPECT_EQ(typeOf(k.property)->getStorageSize(), k.size) << k.property;
    }
    dqCallFrame frame;
    // A null value still gives an array, of the class that suits the property: characters for
    // Label, double for Data.
    EXPECT_TRUE(dqIs(typeOf("Label")->getZevraConversion()->valueToArray(nullptr), dqCHAR));
    EXPECT_TRUE(dqIs(typeOf("Data")->getZevraConversion()->valueToArray(nullptr), dqDOUBLE));
}

TEST(PropertyDataTypes, ListTheirVisibleWords) {
    dqCallFrame frame;
    QBDataType* style = typeOf("Style");
    EnumerationType* words = style->getEnumerationType();
    // The count and the list leave out hidden words, though the value of dots is still valid.
    EXPECT_EQ(words->getNumberOfValues(), 2);
    std::string text;
    ioPrintCellArray(style->getZevraConversion()->getCellArrayOfPossibleValues(), &text);
    EXPECT_EQ(text, "{'solid'; 'dashed'}");

    int dots = 2, none = 9;
    // A known value gives its status, an unknown one gives -1 instead of an error.
    EXPECT_EQ(words->getValueStatus(&dots), 2);  // hidden, but there
    EXPECT_EQ(words->getValueStatus(&none), -1);
    EXPECT_STREQ(words->valueToString(words->stringToValue("dots")), "dots");
    EXPECT_TRUE(words->isAmbiguous("d"));
    // Hidden words count when a short form is resolved, so "d" stays ambiguous and gives null. The
    // full word "dots" is found.
    EXPECT_EQ(words->stringToValue("d"), nullptr);
    // Types without words or text have no such helpers and return null, so callers have to check.
    EXPECT_EQ(typeOf("Width")->getEnumerationType(), nullptr);
    EXPECT_EQ(typeOf("Width")->getRegexpComparison(), nullptr);
    EXPECT_TRUE(typeOf("Label")->getRegexpComparison()->matches("^a.c$", "abc"));
}

TEST(Annotations, EachHaveALegendEntryOfTheirOwn) {
    objectHost();
    QBInterface *first = newAnnotation("on"), *second = newAnnotation("children");
    EXPECT_EQ(iconDisplayStyle(first), "on");
    EXPECT_EQ(iconDisplayStyle(second), "children");

    QBPropInfo* legendInformation = first->getProperty("LegendInformation");
    EXPECT_FALSE(legendInformation->isExternalSetAccess());
    // The internal client gets past the closed external access, and the set still must not replace
    // the entry. Otherwise first would report "children" like second.
    legendInformation->setValue(QBDatabaseClient::getInternalClient(), first, second);  // changes nothing
    EXPECT_EQ(iconDisplayStyle(first), "on");
    // newAnnotation() hands its reference to the caller, who has to release it.
    qbiReleaseReference(first);
    qbiReleaseReference(second);
}
