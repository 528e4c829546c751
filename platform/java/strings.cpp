// Texts cross as UTF-16, because what JNI calls UTF-8 mangles characters beyond 16 bits.
#include "platform/core/utilities.h"
#include "platform/java/jni_access.h"

namespace java {
namespace {

constexpr char32_t replacement = 0xFFFD, firstHigh = 0xD800, firstLow = 0xDC00, lastLow = 0xDFFF;
constexpr char32_t firstPair = 0x10000, lastCharacter = 0x10FFFF;

bool isSurrogate(char32_t code) { return code >= firstHigh && code <= lastLow; }

// Takes one character off the text, or one invalid byte.
char32_t takeCharacter(std::string_view& text) {
    const auto lead = static_cast<unsigned char>(text[0]);
    text.remove_prefix(1);
    if (lead < 0x80) return lead;
    const size_t following = lead >= 0xF0 ? 3 : lead >= 0xE0 ? 2 : 1;
    if (lead < 0xC0 || lead > 0xF4 || text.size() < following) return replacement;
    char32_t code = lead & (0x3F >> following);
    for (const unsigned char byte : text.substr(0, following)) {
        if ((byte & 0xC0) != 0x80) return replacement;
        code = code << 6 | (byte & 0x3F);
    }
    constexpr char32_t smallest[] = {0, 0x80, 0x800, firstPair};
    if (code < smallest[following] || code > lastCharacter || isSurrogate(code)) return replacement;
    text.remove_prefix(following);
    return code;
}

void appendCharacter(std::string& text, char32_t code) {
    const int following = code < 0x80 ? 0 : code < 0x800 ? 1 : code < firstPair ? 2 : 3;
    constexpr unsigned char leads[] = {0, 0xC0, 0xE0, 0xF0};
    text += char(leads[following] | code >> 6 * following);
    for (int i = following - 1; i >= 0; --i) text += char(0x80 | (code >> 6 * i & 0x3F));
}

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
    while (!text.empty()) {
        const char32_t code = takeCharacter(text);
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
    std::string text;
    for (size_t i = 0; i < units.size(); ++i) {
        char32_t code = units[i];
        if (code >= firstHigh && code < firstLow && i + 1 < units.size() && units[i + 1] >= firstLow &&
            units[i + 1] <= lastLow)
            code = firstPair + ((code - firstHigh) << 10) + (units[++i] - firstLow);
        appendCharacter(text, isSurrogate(code) ? replacement : code);
    }
    return text;
}

std::string textOf(xzjObject* string) { return isString(string) ? utf8Of(static_cast<jstring>(raw(string))) : ""; }

}  // namespace java

xzjObject* xzjCreateString(const char* text) { return text ? java::makeString(text).release() : nullptr; }

const char* xzjGetString(xzjObject* string) {
    return java::isString(string) ? utStrdup(java::textOf(string).c_str()) : nullptr;
}

void xzjReleaseString(xzjObject*, const char* text) { utFree(const_cast<char*>(text)); }
