// Built-in functions of text, errors and checks.
#include <cmath>
#include <cstring>
#include <limits>
#include <variant>
#include <vector>

#include "platform/core/arrays/element_types.h"
#include "platform/core/exceptions.h"
#include "platform/core/format_text.h"
#include "platform/core/script/arithmetic.h"
#include "platform/core/script/builtins.h"
#include "platform/core/services.h"
#include "platform/core/utilities.h"

namespace script {
namespace {

using Item = std::variant<double, std::string>;

// Flattens the arguments into one list, in which a text counts as one item and any other array as
// one item per element. The arguments [1 2] and 'ab' become 1, 2, "ab"; an empty numeric array
// adds nothing.
std::vector<Item> itemsOf(int count, dqArray_tag** arguments) {
    std::vector<Item> items;
    for (int i = 0; i < count; ++i) {
        if (dqIs(arguments[i], dqCHAR)) {
            items.emplace_back(textOf(arguments[i]));
            continue;
        }
        Value numbers = convertTo(arguments[i], dqDOUBLE);
        for (int k = 0; k < dqCount(numbers.get()); ++k) items.emplace_back(dqReals(numbers.get())[k]);
    }
    return items;
}

// Measures the text with a first snprintf call and writes it with a second, so it is not cut off.
// The format is put together at run time, where the compiler cannot check it: it must hold exactly
// one conversion, and one that suits T.
template <class T>
std::string printed(const std::string& format, T value) {
    const core::DecimalPoint point;
    int length = std::snprintf(nullptr, 0, format.c_str(), value);
    if (length < 0) dqErrorMsgIdAndTxt("ZEVRA:sprintf:TooLong", "The formatted text is too long.");
    std::string text(size_t(length) + 1, '\0');
    std::snprintf(text.data(), text.size(), format.c_str(), value);
    text.pop_back();
    return text;
}

// `flags` is the text between % and the conversion character, already checked.
std::string convert(const std::string& flags, char conversion, const Item& item) {
    const std::string* text = std::get_if<std::string>(&item);
    if (text) return printed("%" + flags + "s", text->c_str());
    double number = core::withoutSignOfNan(std::get<double>(item));
    // NaN fails the comparison with its own floor, and infinity fails the limit. The limit lies
    // below 2^63, so a whole number fits the long long it is cast to further down.
    bool whole = number == std::floor(number) && std::abs(number) < 9e18;
    // Falls back to a floating format where an integer conversion would lose something, and for
    // %s. So %d prints 2.5 as "2.5" and %s prints 3 as "3", while %s prints 1e10 through %g as
    // "1e+10".
    if (std::strchr("sdiuxXoc", conversion) && (!whole || conversion == 's'))
        return printed("%" + flags + (whole && std::abs(number) < 1e10 ? ".0f" : "g"), number);
    if (std::strchr("diuxXo", conversion)) return printed("%" + flags + "ll" + conversion, (long long)number);
    if (conversion == 'c') return printed("%" + flags + "c", int(number) & 0xff);
    return printed("%" + flags + conversion, number);
}

std::string withoutEscapes(const std::string& text) {
    constexpr const char *letters = "nrtabfv\\", *meanings = "\n\r\t\a\b\f\v\\";
    std::string result;
    for (size_t i = 0; i < text.size(); ++i) {
        // The two strings above run in parallel: the position of a letter in one finds its meaning
        // in the other. An unknown escape such as \q, or a backslash at the very end, stays as it
        // is.
        const char* letter = text[i] == '\\' && i + 1 < text.size() ? std::strchr(letters, text[i + 1]) : nullptr;
        result += letter ? meanings[letter - letters] : text[i];
        // Steps over the letter as well. Of two backslashes and an n, the second backslash is thus
        // used up and the n stays a letter.
        i += letter != nullptr;
    }
    return result;
}

void sprintfFunction(int, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    needArguments(nrhs, 1, std::numeric_limits<int>::max());
    plhs[0] = dqMakeText(formatArguments(textOf(prhs[0]), nrhs - 1, prhs + 1).c_str());
}

// show(x) prints a text as it is, anything else as the prompt does.
void showFunction(int, dqArray_tag**, int nrhs, dqArray_tag** prhs) {
    needArguments(nrhs, 1, 1);
    if (dqIs(prhs[0], dqCHAR))
        utPrintf("%s\n", textOf(prhs[0]).c_str());
    else
        ioPrintValue("ans", prhs[0], nullptr);
}

void str2doubleFunction(int, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    needArguments(nrhs, 1, 1);
    double number = std::numeric_limits<double>::quiet_NaN();
    if (dqIs(prhs[0], dqCHAR) && dqRows(prhs[0]) == 1) {
        std::string text = textOf(prhs[0]);
        constexpr const char* blanks = " \t\r\n";
        // A text of blanks is erased as a whole here. The next line then finds nothing, and npos +
        // 1 wraps to 0, which is a valid place to erase from.
        text.erase(0, text.find_first_not_of(blanks));
        text.erase(text.find_last_not_of(blanks) + 1);
        // '+-3' keeps its plus, since dropping it would turn the text into a valid -3.
        if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.erase(0, 1);
        auto [end, error] = core::readReal(text.data(), text.data() + text.size(), number);
        if (error == std::errc::invalid_argument || end != text.data() + text.size())
            number = std::numeric_limits<double>::quiet_NaN();
    }
    plhs[0] = dqMakeDouble(number);
}

// getcolumn('x', 2, 'expression') is 'x(:,2)': how a series names the column that it shows.
void getcolumnFunction(int, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    needArguments(nrhs, 3, 3);
    plhs[0] = dqMakeText((textOf(prhs[0]) + "(:," + printed("%.0f", dqFirstValue(prhs[1])) + ")").c_str());
}

// error(text), error(format, values ...) and error(identifier, format, values ...); warning alike.
struct Message {
    std::string identifier, text;
};
Message messageFrom(int nrhs, dqArray_tag** prhs) {
    needArguments(nrhs, 1, std::numeric_limits<int>::max());
    std::string first = textOf(prhs[0]);
    if (nrhs == 1) return {"", first};
    // 'a:b' counts as an identifier, but 'Value: %d' does not, because of its space and percent
    // sign. After an identifier the next argument has to be a text, or textOf raises an error.
    bool identifier = first.find(':') != std::string::npos && first.find_first_of(" %") == std::string::npos;
    if (!identifier) return {"", formatArguments(first, nrhs - 1, prhs + 1)};
    return {first, formatArguments(textOf(prhs[1]), nrhs - 2, prhs + 2)};
}
void errorFunction(int, dqArray_tag**, int nrhs, dqArray_tag** prhs) {
    Message message = messageFrom(nrhs, prhs);
    // Passed as an argument for "%s", because the finished text may contain percent signs that
    // must not be read as a format again.
    dqErrorMsgIdAndTxt(message.identifier.c_str(), "%s", message.text.c_str());
}
void warningFunction(int, dqArray_tag**, int nrhs, dqArray_tag** prhs) {
    Message message = messageFrom(nrhs, prhs);
    dqWarningMsgIdAndTxt(message.identifier.c_str(), "%s", message.text.c_str());
}

void checkFunction(int, dqArray_tag**, int nrhs, dqArray_tag** prhs) {
    needArguments(nrhs, 1, 2);
    if (isTrue(prhs[0])) return;
    dqErrorMsgIdAndTxt("ZEVRA:check:Failed", "Check failed%s%s.", nrhs > 1 ? ": " : "",
                       nrhs > 1 ? textOf(prhs[1]).c_str() : "");
}

// checkerror(identifier, command) expects the command to raise that error.
void checkerrorFunction(int, dqArray_tag**, int nrhs, dqArray_tag** prhs) {
    needArguments(nrhs, 2, 2);
    std::string expected = textOf(prhs[0]), command = textOf(prhs[1]);
    if (!inEvalCmd(command.c_str(), 1))
        dqErrorMsgIdAndTxt("ZEVRA:check:Failed", "'%s' should have raised %s.", command.c_str(), expected.c_str());
    if (expected != dqGetLastErrId())
        dqErrorMsgIdAndTxt("ZEVRA:check:Failed", "'%s' should have raised %s, not %s: %s", command.c_str(),
                           expected.c_str(), std::string(dqGetLastErrId()).c_str(),
                           std::string(dqGetLastErrMsg()).c_str());
}

constexpr Builtin rows[] = {
    {"sprintf", sprintfFunction},       {"show", showFunction},
    {"str2double", str2doubleFunction}, {"getcolumn", getcolumnFunction},
    {"error", errorFunction},           {"warning", warningFunction},
    {"check", checkFunction},           {"checkerror", checkerrorFunction},
};
// The initialiser registers the table during static initialisation. The table is constexpr, so it
// is ready before any such initialiser runs.
[[maybe_unused]] const bool registered = registerBuiltins(rows);

}  // namespace

std::string textOf(const dqArray_tag* a) {
    char* text = dqArrayToString(a);
    if (!text)
        dqErrorMsgIdAndTxt("ZEVRA:ExpectedText", "Text is expected here, not a value of class %s.", dqClassNameOf(a));
    std::string result = text;
    dqFree(text);
    return result;
}

// Repeats the format until the items are used up, and stops at the first conversion that finds
// none left: '%d and %d;' with 1, 2, 3 gives '1 and 2;3 and '. Without any items the format runs
// once and its conversions print nothing, so 'a%db' gives 'ab'.
std::string formatArguments(const std::string& format, int count, dqArray_tag** arguments) {
    std::vector<Item> items = itemsOf(count, arguments);
    std::string result, pattern = withoutEscapes(format);
    size_t used = 0;
    do {
        size_t before = used;
        for (size_t i = 0; i < pattern.size(); ++i) {
            // For a % at the very end, pattern[i + 1] is the zero that std::string keeps at index
            // size(). The search below then finds no conversion, and the format is refused.
            if (pattern[i] != '%' || pattern[i + 1] == '%') {
                result += pattern[i];
                i += pattern[i] == '%';
                continue;
            }
            size_t end = pattern.find_first_not_of("+-#0123456789. ", i + 1);
            // An asterisk is not among the characters skipped above, so a width taken from an
            // argument is refused. At most 11 characters may stand between the % and the
            // conversion.
            if (end == std::string::npos || !std::strchr("diouxXeEfgGcs", pattern[end]) || end - i > 12)
                dqErrorMsgIdAndTxt("ZEVRA:sprintf:BadFormat", "The format '%s' is not understood.", format.c_str());
            if (used == items.size() && used > 0) return result;
            if (used < items.size()) result += convert(pattern.substr(i + 1, end - i - 1), pattern[end], items[used++]);
            i = end;
        }
        if (used == before) break;  // nothing in the format takes values
    } while (used < items.size());
    return result;
}

}  // namespace script
