// Texts cross as UTF-16, because what JNI calls UTF-8 mangles characters beyond 16 bits. Any bytes show as they do in
// plots.
#include "platform/core/utilities.h"
#include "platform/java/jni_access.h"
#include "platform/window/text/glyphs.h"

namespace java {
namespace {

constexpr char32_t replacement = 0xFFFD, firstHigh = 0xD800, firstLow = 0xDC00, lastLow = 0xDFFF;
constexpr char32_t firstPair = 0x10000;

bool isSurrogate(char32_t code) { return code >= firstHigh && code <= lastLow; }

bool isString(xzjObject* object) {
    if (!object) return false;
    static const jclass strings = systemClass("java/lang/String");
    return environment()->IsInstanceOf(raw(object), strings);
}

}  // namespace

Ref makeString(std::string_view text) {
    if (!environment()) return {};
    std::vector<jchar> units;
    units.reserve(text.size() + 1);
    for (const char32_t code : decodeUtf8(text)) {
        if (code >= firstPair) units.push_back(jchar(firstHigh + ((code - firstPair) >> 10)));
        units.push_back(jchar(code >= firstPair ? firstLow + (code & 0x3FF) : code));
    }
    const jstring made = environment()->NewString(units.data(), jsize(units.size()));
    return Ref(takeException() ? nullptr : adopt(made));
}

std::string utf8Of(jstring string) {
    if (!string) return "";
    std::vector<jchar> units(size_t(environment()->GetStringLength(string)));
    environment()->GetStringRegion(string, 0, jsize(units.size()), units.data());
    dropException();
    std::u32string characters;
    characters.reserve(units.size());
    for (size_t i = 0; i < units.size(); ++i) {
        char32_t code = units[i];
        if (code >= firstHigh && code < firstLow && i + 1 < units.size() && units[i + 1] >= firstLow &&
            units[i + 1] <= lastLow)
            code = firstPair + ((code - firstHigh) << 10) + (units[++i] - firstLow);
        characters += isSurrogate(code) ? replacement : code;
    }
    return encodeUtf8(characters);
}

std::string textOf(xzjObject* string) { return isString(string) ? utf8Of(static_cast<jstring>(raw(string))) : ""; }

}  // namespace java

xzjObject* xzjCreateString(const char* text) { return text ? java::makeString(text).release() : nullptr; }

const char* xzjGetString(xzjObject* string) {
    return java::isString(string) ? utStrdup(java::textOf(string).c_str()) : nullptr;
}

void xzjReleaseString(xzjObject*, const char* text) { utFree(const_cast<char*>(text)); }
