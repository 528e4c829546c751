// Which conversion serves which data type.
#include <algorithm>
#include <set>

#include "include/internal/java_conversions.h"
#include "object_model/properties/record.h"
#include "peers/java/conversions/java_conversions.h"

namespace {

using Words = std::set<std::string_view>;

// Returns the place of the property's words among the known sets, or the number of sets if they are none of them.
int styleSetOf(const PropertyRecord* record, std::initializer_list<Words> known) {
    // A set ignores the order of the table's entries and any repeated word, so only the choice of
    // words decides the match.
    Words words;
    // The table is tested on each pass, so a record without one skips the loop and leaves an empty
    // set, which matches none of the lists passed below.
    for (int i = 0; record->enumTable && i < record->enumTable->count; ++i)
        words.insert(record->enumTable->entries[i].name);
    // For a color, the words "auto" and "none" give 1, whatever their order in the table. Words
    // that match no list give 4 for a color and 1 for an alpha, the lengths of their lists.
    return int(std::ranges::find(known, words) - known.begin());
}

// The caller owns the result and gets a new object on each call. The record must not be null,
// because its data type is read at once.
std::unique_ptr<JavaConversion> makeConversion(const PropertyRecord* record) {
    using enum qv::DataType;
    using std::make_unique;
    switch (record->dataType) {
        // Types that share a case must have the same stored form, since the conversion casts the
        // address it gets without a check. Here both are read as an int.
        case enumeration:
        case integer:
            return make_unique<IntJavaConversion>();
        case colorSpec:
            // The position in this list becomes the style set number, so reordering the lists
            // changes what Java receives. A list added at the end keeps 0 to 3 but moves the
            // number for unknown words from 4 to 5.
            return make_unique<MeshColorJavaConversion>(styleSetOf(record, {{"none", "flat", "interp", "texturemap"},
                                                                            {"none", "auto"},
                                                                            {"none", "auto", "flat"},
                                                                            {"none", "flat", "interp"}}));
        case alphaSpec:
            return make_unique<AlphaJavaConversion>(styleSetOf(record, {{"flat", "interp", "texturemap"}}));
        case callback:
            return make_unique<QCallbackJavaConversion>();
        case javaValue:
            return make_unique<JavaObjectJavaConversion>();
        case real:
            return make_unique<DoubleJavaConversion>();
        case character:
            return make_unique<CharJavaConversion>();
        case handle:
        case contextMenu:
            return make_unique<HandleJavaConversion>();
        case stringList:
            return make_unique<NStringsJavaConversion>();
        case intVector:
            return make_unique<NIntsJavaConversion>();
        case string:
            return make_unique<StringJavaConversion>();
        case array:
            return make_unique<XZArrayRefJavaConversion>();
        case realVector:
            return make_unique<NRealsJavaConversion>();
        case view:
            return make_unique<ViewJavaConversion>();
        case transform:
            return make_unique<XFormJavaConversion>();
        case position:
            return make_unique<RealRectJavaConversion>();
        // Both are held as a Real_point, two doubles, unlike pixelPoint below, whose Point has
        // integer coordinates.
        case point:
        case limits:
            return make_unique<RealPointJavaConversion>();
        case point3:
        case textPosition:
            return make_unique<RealPoint3JavaConversion>();
        case rectangle:
            return make_unique<RectJavaConversion>();
        case pixelPoint:
            return make_unique<PointJavaConversion>();
        case color:
        case colorOrNone:
            return make_unique<ColorPtrJavaConversion>();
        case colorList:
            return make_unique<NColorPtrJavaConversion>();
        case pair:
            return make_unique<Vector2JavaConversion>();
        case lineStyleOrder:
            return make_unique<LineStylesJavaConversion>();
        case annotation:
            return make_unique<AnnotationJavaConversion>();
        // A data type without a conversion gives null, so callers have to test the result.
        default:
            return nullptr;
    }
}
// Nothing else here calls makeConversion. The construction of this static object passes it to the
// hook, so the object has to stay although its name is not used.
const qv::HookRegistration hook(makeJavaConversion, makeConversion);

}  // namespace
