// Enumerated strings: the words that a property accepts, with their values.
#pragma once

struct utEnumEntry {
    const char* name;
    int value;
    int status;
    const char* warningId;
    const char* warningText;
};
struct utEnumTable {
    int count;
    utEnumEntry* entries;
    void* reserved;
};
// The value of a word, in any case, or of a unique abbreviation; -1 no match, -2 ambiguous. result: 0 none, 1
// found, 2 ambiguous. The last two receive the entry's warning, or nulls. Any of the three pointers may be
// null.
int utEnumStrs_string_to_EnumValue(const utEnumTable* table, const char* text, int* result, const char** warnId,
                                   const char** warnText);
// The first entry with the value, or null.
const char* utEnumStrs_EnumValue_to_string(const utEnumTable* table, int value);
