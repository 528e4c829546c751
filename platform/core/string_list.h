// Lists of strings that remember whether scripts see them as a character matrix or as a cell array.
#pragma once

#include <string>
#include <vector>

struct dqArray_tag;

// Format 0 reads as a character matrix, 1 as a cell array.
class NStrings {
public:
    NStrings() = default;
    explicit NStrings(int count);  // entries null; null entries read as ""
    // Character rows (format 0) or a cell of strings (format 1); empty gives an empty list. Rows of a matrix
    // with several rows lose their trailing blanks, which are padding.
    explicit NStrings(const dqArray_tag* value);

    int getCount() const;
    const char* getStringAt(int i) const;       // 0-based; "" outside the list
    void setStringAt(int i, const char* text);  // stores a copy, grows the list
    void append(const char* text);

    int getFormat() const;
    void setFormat(int format);

    void applyDelimiter(char c);               // splits every entry at c; order and format stay
    dqArray_tag* toCellArray() const;          // count-by-1 cell
    dqArray_tag* toArray() const;              // by format; one string or none gives a char row
    bool equals(const NStrings& other) const;  // same format and strings

private:
    std::vector<std::string> strings_;
    int format_ = 0;
};
