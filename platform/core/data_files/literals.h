// The literals of data files. Those of the script language, without operators and variables:
//
//   1  -2.5e3  Inf  NaN  pi  true  'text'  [1 2; 3 4]  {1, 'a'}  struct('a', 1)  struct([])  [struct(...), struct(...)]
//   uint8([1 2])  char([10 0])  logical(1)      any class; the numbers are read in that class, so none loses a bit
//   reshape(value, 2, 0, 3)
//
// And those that only data files have:
//
//   NaN(7ff8000000000001)                       a NaN with these bits
//   complex(real, imaginary)
//   sparse(rows, int32(starts), int32(rowOfValue), values)      compressed columns, counted from 0
//   fields('a', 'b')                            an empty struct array that has fields
//   function('@(x) x + a', struct('a', 1))      a function handle and what it captured
//
// No form makes more elements than it spells out, so reading needs memory in proportion to the text.
#pragma once

#include <cstdio>
#include <stdexcept>
#include <string_view>

#include "platform/core/data_files/data_files.h"
#include "platform/core/script/value.h"

namespace data_files {

constexpr int deepestValue = 1000;  // cells, structs and function handles inside each other

struct ClassName {
    std::string_view name;
    dqClassID id;
};
inline constexpr ClassName classNames[] = {{"double", dqDOUBLE}, {"single", dqSINGLE}, {"logical", dqLOGICAL},
                                           {"char", dqCHAR},     {"int8", dqINT8},     {"uint8", dqUINT8},
                                           {"int16", dqINT16},   {"uint16", dqUINT16}, {"int32", dqINT32},
                                           {"uint32", dqUINT32}, {"int64", dqINT64},   {"uint64", dqUINT64}};

template <class Real>
using BitsOf = std::conditional_t<sizeof(Real) == sizeof(uint64_t), uint64_t, uint32_t>;

struct LiteralError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// Both throw LiteralError.
std::vector<script::Value> readAssignments(const std::string& text);
void writeAssignment(FILE*, const char* name, const dqArray_tag* value, vltWritten& result);

}  // namespace data_files
