/*
 * Turns script values into a plain list of strings and back. The constructor from a value sets
 * format 1 for a cell and 0 otherwise, and toArray later picks the shape of its result by that
 * format. Single entries change through setStringAt, on which append is built, while
 * applyDelimiter replaces the whole list.
 */
#include "platform/core/string_list.h"

#include "platform/core/arrays/arrays.h"

namespace {

// Characters are stored column by column, so neighbours in a row lie `rows` apart: in a 2-by-3
// matrix, row 1 takes elements 1, 3 and 5.
std::string textOfRow(const dqArray_tag* value, int row) {
    const int rows = dqRows(value), columns = dqGetN(value);
    const char* text = static_cast<const char*>(dqElements(value));
    std::string result;
    result.reserve(columns);
    for (int column = 0; column < columns; ++column) result += text[size_t(column) * rows + row];
    // In a row of blanks alone the search gives npos, and adding 1 wraps it to 0, so the entry
    // becomes "".
    if (rows > 1) result.resize(result.find_last_not_of(' ') + 1);  // padding
    return result;
}

[[noreturn]] void refuse() {
    dqErrorMsgIdAndTxt("ZEVRA:strings:ExpectedStrings", "Value must be a string or a cell array of strings");
}

}  // namespace

NStrings::NStrings(int count) : strings_(count > 0 ? count : 0) {}

NStrings::NStrings(const dqArray_tag* value) : format_(dqIs(value, dqCELL)) {
    if (format_ == 1) {
        for (int i = 0; i < dqCount(value); ++i) {
            const dqArray_tag* element = dqCellAt(value, i);
            if (dqHoldsNothing(element))
                strings_.emplace_back();
            else if (dqIs(element, dqCHAR) && dqRows(element) == 1)
                strings_.push_back(textOfRow(element, 0));
            else
                refuse();
        }
    } else if (!dqHoldsNothing(value)) {
        // The type matters only when there is content: an empty value that is not a cell gives an
        // empty list in format 0.
        if (!dqIs(value, dqCHAR)) refuse();
        for (int row = 0; row < dqRows(value); ++row) strings_.push_back(textOfRow(value, row));
    }
}

int NStrings::getCount() const { return int(strings_.size()); }

const char* NStrings::getStringAt(int i) const { return i >= 0 && i < getCount() ? strings_[i].c_str() : ""; }

// Writing at 4 in a list of 2 fills entries 2 and 3 with "" and makes the count 5. A negative
// index is ignored.
void NStrings::setStringAt(int i, const char* text) {
    if (i < 0) return;
    std::string copy = text ? text : "";  // `text` may point into the list, which resize can move
    if (i >= getCount()) strings_.resize(size_t(i) + 1);
    strings_[i] = std::move(copy);
}

void NStrings::append(const char* text) { setStringAt(getCount(), text); }

int NStrings::getFormat() const { return format_; }
void NStrings::setFormat(int format) { format_ = format; }

void NStrings::applyDelimiter(char c) {
    std::vector<std::string> parts;
    for (const std::string& text : strings_) {
        size_t start = 0, end;
        // Empty parts are kept: "a,,b" split at a comma gives "a", "" and "b".
        while ((end = text.find(c, start)) != std::string::npos) {
            parts.push_back(text.substr(start, end - start));
            start = end + 1;
        }
        parts.push_back(text.substr(start));
    }
    strings_ = std::move(parts);
}

dqArray_tag* NStrings::toCellArray() const {
    dqArray_tag* cell = dqCreateCellMatrix(getCount(), 1);
    for (int i = 0; i < getCount(); ++i) dqPutInCell(cell, i, dqMakeText(getStringAt(i)));
    return cell;
}

dqArray_tag* NStrings::toArray() const {
    if (format_ == 1) return toCellArray();
    if (getCount() <= 1) return dqMakeText(getStringAt(0));
    std::vector<const char*> rows;
    for (const std::string& text : strings_) rows.push_back(text.c_str());
    return dqMakeTextRows(getCount(), rows.data());
}

bool NStrings::equals(const NStrings& other) const { return format_ == other.format_ && strings_ == other.strings_; }
