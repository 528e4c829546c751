// How values look at the prompt: as the script would write them while that fits on a line, else one row a
// line.
#include <algorithm>
#include <cmath>
#include <vector>

#include "platform/core/arrays/element_types.h"
#include "platform/core/format_text.h"
#include "platform/core/services.h"
#include "platform/core/stack_guard.h"
#include "platform/core/utilities.h"

namespace {

using script::isNumeric;
using script::withElementType;

// Formats values for the prompt or for a string. literalOf() builds the one-line form and calls
// itself through rowText() and itemText() for cells and through structText() for fields.
// printValue() uses that line if it fits the window or has no longer form; otherwise numbers go to
// printNumbers() in columns, and the rest is listed row by row. Lines of a listing pass through
// Printer, whose result tells the callers to stop.
constexpr int mostElementsOnALine = 200;  // bounds the work; the window's width is usually the tighter limit

struct NumberFormat {
    const char* format;
    bool wholeInFull;  // prints 1234567 in full, where the format alone would round it
};
constexpr NumberFormat numberFormats[] = {
    {"%.5g", true}, {"%.15g", true}, {"%.4e", false}, {"%.14e", false}, {"%.5g", false}, {"%.15g", false},
};

std::string numberText(double value) {
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value > 0 ? "Inf" : "-Inf";
    // The setting counts from 1. A 0 wraps to a huge index, and whatever lies outside the table
    // gets the first row.
    size_t row = GetPrtfmt() - 1;
    const NumberFormat& style = numberFormats[row < std::size(numberFormats) ? row : 0];
    // With %.5g, 1234567 would become 1.2346e+06, so a whole number below 1e10 is written with
    // %.0f. From 1e10 on the format decides.
    bool whole = style.wholeInFull && value == std::floor(value) && std::abs(value) < 1e10;
    return core::formatted(whole ? "%.0f" : style.format, value + 0.0);  // no minus before a zero
}

std::string elementText(const dqArray_tag* a, int i) {
    dqClassID cls = dqClassOf(a);
    const void* elements = dqElements(a);
    if (cls == dqLOGICAL) return static_cast<const bool*>(elements)[i] ? "true" : "false";
    std::string text = withElementType(cls, [&](auto zero) {
        // std::to_string() widens 8-bit integers to int, so they come out as numbers and not as
        // characters.
        auto value = static_cast<const decltype(zero)*>(elements)[i];
        if constexpr (std::is_floating_point_v<decltype(zero)>)
            return numberText(value);
        else
            return std::to_string(value);
    });
    if (const double* imaginary = dqImags(a)) {
        std::string part = numberText(imaginary[i]);
        // A negative part brings its own sign: 3 and -2 give 3-2i, and 3 and 0 give 3+0i.
        text += (part[0] == '-' ? "" : "+") + part + "i";
    }
    return text;
}

std::string sizeText(const dqArray_tag* a) {
    std::string text;
    for (int d = 0; d < dqDimCount(a); ++d) text += (d ? " x " : "") + std::to_string(dqDims(a)[d]);
    return text + " " + dqClassNameOf(a);
}

std::string quoted(const dqArray_tag* a, int row) {
    std::string text = "'";
    const char* characters = static_cast<const char*>(dqElements(a));
    for (int column = 0; column < dqGetN(a); ++column) {
        // Elements are stored column by column, so neighbours in a row lie dqRows(a) apart. A
        // quote inside is doubled: it's becomes 'it''s'.
        char c = characters[column * dqRows(a) + row];
        text += c;
        if (c == '\'') text += c;
    }
    return text + "'";
}

std::string literalOf(const dqArray_tag* a);

// Reads element 0, so the caller must have checked that there is exactly one.
std::string structText(const dqArray_tag* a) {
    std::string text = "struct(";
    for (int k = 0; k < dqFieldCount(a); ++k) {
        const char* name = dqFieldNameAt(a, k);
        text += (k ? ", '" : "'") + std::string(name) + "', " + literalOf(dqFieldAt(a, 0, name));
    }
    return text + ")";
}

std::string objectText(const dqArray_tag* a, int i) {
    const dqElementOps* ops = dqElementOpsOf(a);
    void* object = dqObjectAt(a, i);
    // An object without a text function, or with an empty text, is shown as its class name in
    // angle brackets.
    std::string text = object && ops && ops->text ? ops->text(object) : "";
    return text.empty() ? std::string("<") + dqClassNameOf(a) + ">" : text;
}

std::string itemText(const dqArray_tag* a, int row, int column) {
    int i = column * dqRows(a) + row;
    if (dqIs(a, dqCELL)) return literalOf(dqCellAt(a, i));
    return isNumeric(a) ? elementText(a, i) : objectText(a, i);
}

std::string rowText(const dqArray_tag* a, int row) {
    if (dqIs(a, dqCHAR)) return quoted(a, row);
    std::string text;
    for (int column = 0; column < dqGetN(a); ++column) text += (column ? " " : "") + itemText(a, row, column);
    return text;
}

// One line, as a script would write it; a value that is too long, too deep or has no literal is shown as size and
// class.
std::string literalOf(const dqArray_tag* a) {
    if (stackIsLow()) return "[" + sizeText(a) + "]";
    int count = dqCount(a);
    // Comes before the test for empty arrays, so that an empty struct array shows its size and
    // class and not [].
    if (dqIs(a, dqSTRUCT)) return count == 1 ? structText(a) : sizeText(a);
    if (dqIs(a, dqCHAR) && dqRows(a) <= 1 && dqDimCount(a) == 2) return count ? quoted(a, 0) : "''";
    if (count == 0) return dqIs(a, dqCELL) ? "{}" : "[]";
    if (dqDimCount(a) > 2 || (count > mostElementsOnALine && !dqIs(a, dqCHAR))) return "[" + sizeText(a) + "]";
    // A single element needs no brackets, but a cell keeps its braces: {5} is not 5.
    bool cell = dqIs(a, dqCELL), single = count == 1 && !cell;
    std::string text = single ? "" : cell ? "{" : "[";
    for (int row = 0; row < dqRows(a); ++row) text += (row ? "; " : "") + rowText(a, row);
    if (!single) text += cell ? "}" : "]";
    dqClassID cls = dqClassOf(a);
    // Bare numbers in a script are doubles, so other numeric classes are wrapped in the name of
    // their class.
    if (script::isInteger(cls) || cls == dqSINGLE) return dqClassNameOf(a) + ("(" + text + ")");
    return text;
}

class Printer {
public:
    explicit Printer(std::string* sink) : sink_(sink) {}
    // Returns false once the user has stopped the listing.
    bool line(const std::string& text) {
        if (sink_)
            *sink_ += text + "\n";
        else
            utPrintf("%s\n", text.c_str());
        // A listing into a string cannot be stopped and gives true each time.
        return sink_ || !(ioStopPrinting() || utIsInterruptPending());
    }

private:
    std::string* sink_;
};

// Numbers in columns of one width, in as many blocks as the window needs; `first` is where a page of an array
// with more dimensions begins.
void printColumns(Printer& out, const dqArray_tag* a, int first, int columns) {
    int rows = dqRows(a);
    std::vector<std::string> texts(size_t(rows) * columns);
    size_t width = 0;
    for (size_t i = 0; i < texts.size(); ++i) {
        texts[i] = elementText(a, first + int(i));
        // All texts are made before the first line, because the widest one sets the width for
        // every block. The 2 is the gap between columns.
        width = std::max(width, texts[i].size() + 2);
    }
    // The array must have an element, since width starts at 0 and divides here. With 80 characters
    // and a width of 8, 25 columns appear as 1 to 10, 11 to 20 and 21 to 25. A number wider than
    // the window still gets a column.
    int atOnce = std::max<int>(1, ioGetNumWindowColumns() / int(width));
    for (int start = 0; start < columns; start += atOnce) {
        int end = std::min(start + atOnce, columns);
        if (atOnce < columns &&
            !out.line("  columns " + std::to_string(start + 1) + " to " + std::to_string(end) + ":"))
            return;
        for (int row = 0; row < rows; ++row) {
            std::string text;
            for (int column = start; column < end; ++column) {
                const std::string& item = texts[size_t(column) * rows + row];
                text += std::string(width - item.size(), ' ') + item;
            }
            if (!out.line(text)) return;
        }
    }
}

void printNumbers(Printer& out, const std::string& name, const dqArray_tag* a) {
    int columns = dqDims(a)[1], page = dqRows(a) * columns;
    if (dqDimCount(a) == 2) {
        if (out.line(name + " =")) printColumns(out, a, 0, columns);
        return;
    }
    for (int k = 0; k < dqCount(a) / page; ++k) {
        std::string place;
        // Splits the page number into subscripts, the third dimension running fastest. For 2 x 3 x
        // 4 x 2, page k = 5 gives 5 % 4 + 1 = 2, then 1 % 2 + 1 = 2, so (:, :, 2, 2).
        int rest = k;
        for (int d = 2; d < dqDimCount(a); ++d) {
            place += ", " + std::to_string(rest % dqDims(a)[d] + 1);
            rest /= dqDims(a)[d];
        }
        if (!out.line(name + "(:, :" + place + ") =")) return;
        printColumns(out, a, k * page, columns);
    }
}

void printValue(Printer& out, const std::string& name, const dqArray_tag* a) {
    if (dqIs(a, dqSTRUCT) && dqCount(a) == 1 && dqFieldCount(a) > 0) {
        if (!out.line(name + " =")) return;
        for (int k = 0; k < dqFieldCount(a); ++k) {
            const char* field = dqFieldNameAt(a, k);
            if (!out.line("  " + std::string(field) + ": " + literalOf(dqFieldAt(a, 0, field)))) return;
        }
        return;
    }
    // For most of these literalOf() would give no more than size and class. An empty line sends
    // them to the full listings below; a struct array has none and keeps its line.
    bool described = dqCount(a) > 0 && (dqDimCount(a) > 2 || dqCount(a) > mostElementsOnALine);
    std::string line = described && !dqIs(a, dqSTRUCT) ? "" : name + " = " + literalOf(a);
    // Beyond the width, a line is still used where splitting would gain nothing: a struct array,
    // at most one element, or one row of text.
    if (!line.empty() && (int(line.size()) <= ioGetNumWindowColumns() || dqIs(a, dqSTRUCT) ||
                          dqRows(a) * dqGetN(a) <= 1 || (dqIs(a, dqCHAR) && dqRows(a) == 1))) {
        out.line(line);
    } else if (isNumeric(a) && !dqIs(a, dqCHAR)) {
        printNumbers(out, name, a);
    } else {
        bool cell = dqIs(a, dqCELL);
        if (!out.line(name + (cell ? " = {" : " = ["))) return;
        for (int row = 0; row < dqRows(a); ++row)
            if (!out.line("  " + rowText(a, row))) return;
        out.line(cell ? "}" : "]");
    }
}

}  // namespace

// Ignores the window's width and adds no line end, unlike ioPrintValue().
void ioPrintCellArray(const dqArray_tag* cell, std::string* sink) {
    std::string text = literalOf(cell);
    if (sink)
        *sink += text;
    else
        utPrintf("%s", text.c_str());
}

void ioPrintValue(const char* name, const dqArray_tag* value, std::string* sink) {
    // Declared out here because `value` points into it until printing is done.
    script::Value full;
    if (dqHasSparseStore(value)) {
        full = script::convertTo(value, dqDOUBLE);
        value = full.get();
    }
    Printer out(sink);
    // A stop left over from an earlier listing would otherwise end this one after its first line.
    ioResetStopPrinting();
    printValue(out, name, value);
}
