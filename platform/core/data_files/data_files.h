// Data files are text: assignments of literals, with comments after #. Reading one runs nothing. vltOpen, in
// services.h, is the older interface; the forms of literals are listed in literals.h.
#pragma once

#include <string>
#include <vector>

struct dqArray_tag;

// The values of all variables, on the array list. A file that is damaged anywhere gives no values.
struct vltContents {
    enum class Failure { none, cannotRead, badFile } failure = Failure::none;
    std::string reason;
    std::vector<dqArray_tag*> values;
};
vltContents vltRead(const char* path);

struct vltWritten {
    std::string failure;  // the reason; empty after a success
    // For each value that has no literal and was written as []: the names of the fields that lead to it
    std::vector<std::vector<std::string>> omitted;
};
vltWritten vltWrite(const char* path, const char* name, const dqArray_tag* value);  // a failure leaves the old file
