// ColumnFormat and ColumnWidth as a table's peer takes them.
#pragma once

#include "platform/java/calls.h"

struct dqArray_tag;

// Makes an Object[] of a cell array: a text becomes a String, a number a Double, a cell array another Object[], and
// anything else null.
class JavaObjectArrayConverter {
public:
    explicit JavaObjectArrayConverter(const dqArray_tag* borrowed) : input_(borrowed) {}
    xzjObject* getArray();  // lives as long as the converter; null for null and for an empty array

private:
    const dqArray_tag* input_;
    java::Ref converted_;
};
