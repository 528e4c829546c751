// Conversions of texts, lists of texts and line style orders.
#include <algorithm>
#include <ranges>

#include "axes/axes_data.h"
#include "peers/java/conversions/java_conversions.h"
#include "platform/java/array_elements.h"

namespace {

constexpr char lineStylesClass[] = "com/tavrin/qv/types/QVLineStyles";

constinit java::Class strings("java/lang/String");

// Empty lines are dropped, but a text without any other line is appended as it is.
void appendLines(NStrings& list, const std::string& text) {
    // The count shows whether the loop added anything: "a\n\nb" adds "a" and "b", while an empty
    // text or a lone newline adds nothing and is then appended whole.
    const int before = list.getCount();
    for (const auto line : std::views::split(text, '\n'))
        if (!line.empty()) list.append(std::string(line.begin(), line.end()).c_str());
    if (list.getCount() == before) list.append(text.c_str());
}

// Several texts read back as a cell, a single one as characters.
void chooseFormat(NStrings& list) { list.setFormat(list.getCount() > 1); }

// The cast turns a negative code into a huge number, so one comparison covers both ends of the
// range. A code outside the table gives an empty text.
const char* textOfCode(std::span<const char* const> texts, int code) {
    return size_t(code) < texts.size() ? texts[size_t(code)] : "";
}
const char* lineStyleCodeToString(int code) {
    // The position is the code, so 2 gives ":". Entries can't be reordered or removed without
    // changing the meaning of stored codes.
    static constexpr const char* texts[] = {"-", "--", ":", "-."};
    return textOfCode(texts, code);
}
const char* markerCodeToString(int code) {
    // As above, the position is the code: 0 gives "+" and 12 gives "h".
    static constexpr const char* texts[] = {"+", "o", "*", ".", "x", "s", "d", "v", "^", ">", "<", "p", "h"};
    return textOfCode(texts, code);
}

}  // namespace

xzjObject* StringJavaConversion::toJavaString(const char* text) { return xzjCreateString(text ? text : ""); }
xzjObject* StringJavaConversion::toJavaTranslated(const char* text, int context, int window) {
    // A null text skips the translation, and toJavaString turns it into an empty String.
    return toJavaString(text ? ioXlateContextWindow(text, context, window) : nullptr);
}
xzjObject* StringJavaConversion::toJava(const void* value) {
    return toJavaTranslated(static_cast<const char*>(value), 0, 0);
}
void* StringJavaConversion::toInternal(xzjObject* object) {
    // The copy is needed because the string returned by textOf ends with this expression, while
    // the result belongs to the caller.
    return strings.has(object) ? utStrdup(java::textOf(object).c_str()) : nullptr;
}

xzjObject* NStringsJavaConversion::toJavaTranslated(const NStrings* list, int context, int window) {
    if (!list) return nullptr;
    // Each element goes through the conversion of a single text, so a null entry becomes an empty
    // String and the Java array has no null in its place.
    const auto textAt = [&](int i) {
        return java::Ref(StringJavaConversion().toJavaTranslated(list->getStringAt(i), context, window));
    };
    return java::makeObjectArray(strings, list->getCount(), textAt).release();
}
xzjObject* NStringsJavaConversion::toJava(const void* value) {
    return toJavaTranslated(static_cast<const NStrings*>(value), 0, 0);
}
void* NStringsJavaConversion::toInternal(xzjObject* object) {
    const auto elements = java::objectsIn(object);
    if (!elements) return nullptr;
    auto list = std::make_unique<NStrings>();
    for (const java::Ref& element : *elements) {
        // Null elements are left out, so the list can be shorter than the Java array and later
        // texts move up.
        if (!element) continue;
        // One element of another class refuses the whole array. The list filled so far is freed by
        // its unique_ptr.
        if (!strings.has(element.get())) return nullptr;
        // An element with line breaks becomes several entries: {"a\nb", "c"} gives three.
        appendLines(*list, java::textOf(element.get()));
    }
    // The format depends on the final count, so this has to follow the loop.
    chooseFormat(*list);
    return list.release();
}

xzjObject* LineStylesJavaConversion::toJava(const void* value) {
    static java::Constructor create(lineStylesClass, "([I[I)V");
    const auto* list = static_cast<const LineStyleList*>(value);
    if (!list) return nullptr;
    const auto arrayOf = [](const std::vector<int>& codes) {
        // The codes go to Java as they are, without a check against the tables of texts. The two
        // arrays are made separately and needn't have the same length.
        return java::Ref(xzjCreateIntArray(int(codes.size()), codes.data()));
    };
    return create({arrayOf(list->styles), arrayOf(list->markers)}).release();
}
void* LineStylesJavaConversion::toInternal(xzjObject* object) {
    static java::Class lineStyles(lineStylesClass);
    static java::Method getLineStyles(lineStylesClass, "getLineStyles", "()[I"),
        getMarkers(lineStylesClass, "getMarkers", "()[I");
    if (!lineStyles.has(object)) return nullptr;
    auto list = std::make_unique<LineStyleList>();
    // A getter that returns no int array counts as an empty list instead of making the whole
    // conversion fail.
    list->styles = java::intsIn(getLineStyles(object).object.get()).value_or(std::vector<int>());
    list->markers = java::intsIn(getMarkers(object).object.get()).value_or(std::vector<int>());
    // The shorter list is filled up with its "none" code, so that one index serves both in the
    // loop below. Three styles and one marker give a marker list of three whose last two entries
    // are MARKER_NONE.
    const size_t count = std::max(list->styles.size(), list->markers.size());
    list->styles.resize(count, LINE_NONE);
    list->markers.resize(count, MARKER_NONE);
    // Each place gets one text. The line style wins, and the marker is used only where the style
    // is LINE_NONE.
    for (size_t i = 0; i < count; ++i)
        list->strings.append(list->styles[i] != LINE_NONE ? lineStyleCodeToString(list->styles[i])
                                                          : markerCodeToString(list->markers[i]));
    chooseFormat(list->strings);
    return list.release();
}
