// What the properties of a table accept, and what the entries of ColumnFormat mean.
#pragma once

#include <optional>

#include "include/value_types.h"

// Each returns a new value to store, or raises an error.
ColorList* checkUitableBackgroundColor(dqArray_tag*);
dqArray_tag* checkUitableData(dqArray_tag*);
dqArray_tag* checkColumnEditable(dqArray_tag*);
dqArray_tag* checkColumnWidth(dqArray_tag*);
dqArray_tag* checkColumnFormat(dqArray_tag*);

enum class ColumnKind { unspecified, numeric, logical, text };

namespace qv::ui {
std::optional<ColumnKind> kindOfFormatName(const dqArray_tag* name);  // empty if it is not a format name
}  // namespace qv::ui
