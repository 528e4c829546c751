// Input for the peer of a control, a menu, a tool, a table or an edited text, as if a user had given it. For examples
// and tests.
#pragma once

#include "include/export.h"

struct dqArray_tag;
class UI_EventRecord;

struct PostedInput {
    const UI_EventRecord* key = nullptr;  // a key to press and release; null for the peer's action
    const dqArray_tag* value = nullptr;   // of an action: the Value to reach, or the text to type. May be null
    const char* kind = "action";          // or "key"; for a table also "edit" and "select"
    const dqArray_tag* cells = nullptr;   // of "edit" and "select": one row [row column] for each cell
};

// Returns false when the handle names no object with a peer. Raises an error for a value that the peer cannot take.
// Callbacks run when events are processed next.
QV_EXPORT bool qvPostInput(double handle, const PostedInput&);
