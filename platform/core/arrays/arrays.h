// Host arrays: the values that scripts, commands and properties exchange.
//
// An array is a small header (dimensions, list links) that points to a reference-counted store (the elements). A shared
// copy is a new header on the same store, and the store is copied before a write (copy-on-write). So read
// through the const functions and write through the dqEdit... ones, never through a cast.
//
// Numeric elements are column-major, real and imaginary parts apart. Cells and structs own their elements. A
// new array is on the list of the innermost context (contexts.h), unless a line below says otherwise.
#pragma once

#include <string>

#include "platform/core/contexts.h"
#include "platform/core/errors.h"

struct dqArray_tag;
using dqArray = dqArray_tag;

enum dqClassID {
    dqNO_CLASS = 0,  // an empty array without a class; passes the numeric checks while empty
    dqDOUBLE = 1,
    dqSTRUCT = 2,
    dqSINGLE = 3,
    dqLOGICAL = 4,  // one byte, 0 or 1
    dqCHAR = 5,     // one byte of UTF-8
    dqINT8 = 6,
    dqUINT8 = 7,
    dqINT16 = 8,
    dqUINT16 = 9,
    dqINT32 = 10,
    dqUINT32 = 11,
    dqINT64 = 12,
    dqUINT64 = 13,
    dqCELL = 14,
    dqFUNCTION = 15,
    dqOPAQUE = 16,  // class objects and dictionary handles
    dqJAVA = 17,
    dqOBJECT = 18  // object stored as a struct (older class system); treated as a struct everywhere
};

// How the elements of function handle, opaque and Java arrays behave; one static table for each kind.
// retain and release are called when arrays are copied, made unshared or freed; they must not throw.
struct dqElementOps {
    const char* className;     // e.g. "handle.handle"
    const char* subclassName;  // e.g. "handle"; may be null
    void (*retain)(void*);
    void (*release)(void*);
    bool (*equal)(const void*, const void*);
    std::string (*text)(const void*);
    dqArray_tag* (*toDouble)(const dqArray_tag*);  // may be null: then the array does not convert
};

// Creation. Elements are zero, cells and fields empty. Out of memory raises standard error 18, more than 2^31
// - 1 elements or a negative size 74.
dqArray_tag* dqCreateDoubleMatrix(int rows, int cols,
                                  int complex);  // complex: 0 real, 1 with an imaginary part
dqArray_tag* dqCreateNumericMatrix(int rows, int cols, dqClassID cls, int complex);
dqArray_tag* dqMakeNumeric(int ndims, const int* dims, dqClassID cls, int complex);  // also logical and char
dqArray_tag* dqMakeDouble(double value);
dqArray_tag* dqCreateLogicalScalar(bool value);
dqArray_tag* dqMakeText(const char* text);                    // 1-by-n; null and "" give 0-by-0 char
dqArray_tag* dqMakeTextRows(int n, const char* const* rows);  // rows padded with blanks
dqArray_tag* dqCreateCellMatrix(int rows, int cols);
dqArray_tag* dqMakeStruct(int rows, int cols, int nfields, const char* const* names);
// Double, compressed columns; fill it through dqEditSparse.
dqArray_tag* dqMakeSparse(int rows, int cols, int nzmax, int complex);
// Classes 15 to 17, elements null.
dqArray_tag* dqMakeObjects(int rows, int cols, dqClassID cls, const dqElementOps* ops);

// Copies, scope, release
dqArray_tag* dqCreateSharedCopy(const dqArray_tag* a);  // null for null
// Persistent: what property setters store; null for null.
dqArray_tag* dqCreateSharedCopyNotOnArrayList(const dqArray_tag* a);
dqArray_tag* dqCreateDeepCopy(const dqArray_tag* a);  // its own elements at every level
void dqUnshareArray(dqArray_tag* a);                  // own elements in place, at every level
void dqUnshareShallowEx(dqArray_tag* a);              // the same, top level only
void dqSetArrayScope(dqArray_tag* a, int scope);      // 0: persistent; 1: on the innermost context's list
void dqReleaseArray(dqArray_tag* a);                  // null ignored, and so is an element that is still in a container

// Queries. All accept null, which has no class and no elements.
dqClassID dqClassOf(const dqArray_tag* a);
const char* dqClassNameOf(const dqArray_tag* a);           // "double", "cell" ..., or the element table's
const char* dqSubclassNameOf(const dqArray_tag* a);        // from the element table, "" otherwise
const dqElementOps* dqElementOpsOf(const dqArray_tag* a);  // classes 15 to 17; null otherwise
bool dqIsA(const dqArray_tag* a, const char* className);   // exact class-name test, e.g. "handle.handle"
bool dqIs(const dqArray_tag* a, dqClassID cls);            // dqSTRUCT also accepts class 18
bool dqHoldsNumbers(const dqArray_tag* a);  // double, single and the integer classes; not char, not logical
bool dqHasImaginary(const dqArray_tag* a);
bool dqHasSparseStore(const dqArray_tag* a);
bool dqHoldsNothing(const dqArray_tag* a);  // no elements
int dqRows(const dqArray_tag* a);           // first dimension
int dqGetN(const dqArray_tag* a);           // product of the other dimensions
int dqDimCount(const dqArray_tag* a);       // at least 2
const int* dqDims(const dqArray_tag* a);
int dqCount(const dqArray_tag* a);
// Changes only the header. Raises an error if the store holds too few elements.
void dqReshapeHeader(dqArray_tag* a, int rows, int cols);

// Numeric elements. A sparse array returns null here; the dqEdit... functions make it full themselves.
const double* dqReals(const dqArray_tag* a);  // double class only, null otherwise
const double* dqImags(const dqArray_tag* a);  // the same; null without an imaginary part
// Real and imaginary part in the array's class; null unless numeric, logical or char.
const void* dqElements(const dqArray_tag* a);
const void* dqImagElements(const dqArray_tag* a);
double* dqEditReals(dqArray_tag* a);
double* dqEditImags(dqArray_tag* a);  // makes a zero imaginary part when missing
void* dqEditElements(dqArray_tag* a);
void* dqEditImagElements(dqArray_tag* a);   // as dqEditImags, for every class of numbers
double dqFirstValue(const dqArray_tag* a);  // first element as a double, NaN when empty or not numeric
// Makes `a` a view of the caller's data; null ends the view and leaves `a` empty. Copies of `a` get their own elements.
void dqBorrowColumn(dqArray_tag* a, const double* data, int rows, int cols);

struct dqSparseParts {
    int* rows;          // row of each stored value, ascending within a column
    int* columnStarts;  // cols + 1 entries; the last one is the number of values in use
    double* reals;
    double* imags;  // null without an imaginary part
};
dqSparseParts dqEditSparse(dqArray_tag* a);  // unshares first; all null for a full array

// Cells. Indices count from 0; writing outside the array raises standard error 74.
const dqArray_tag* dqCellAt(const dqArray_tag* c, int i);  // null when empty
// Takes ownership of value and destroys the previous element.
void dqPutInCell(dqArray_tag* c, int i, dqArray_tag* value);
void dqSetCopyInCell(dqArray_tag* c, int i, const dqArray_tag* value);  // stores a copy
dqArray_tag* dqTakeCell(dqArray_tag* c, int i);                         // takes the element out; it is on no list

// Structs. Fields count from 0 in creation order.
int dqFieldCount(const dqArray_tag* s);
const char* dqFieldNameAt(const dqArray_tag* s, int k);   // valid until the struct changes; null if k is out of range
int dqFindField(const dqArray_tag* s, const char* name);  // exact case, -1 when missing
int dqNewField(dqArray_tag* s, const char* name);         // its number, old or new; -1 when it cannot be added
void dqDropField(dqArray_tag* s, int k);
const dqArray_tag* dqFieldAt(const dqArray_tag* s, int i, const char* name);  // null when missing or empty
// Takes ownership of value and destroys the previous one. Adds the field if it is missing.
void dqPutInField(dqArray_tag* s, int i, const char* name, dqArray_tag* value);
dqArray_tag* dqTakeField(dqArray_tag* s, int i, const char* name);  // takes the value out; it is on no list

// Objects
//
// Returns a borrowed pointer; null for an empty element or another kind of array.
void* dqObjectAt(const dqArray_tag* a, int i);
void dqPutObject(dqArray_tag* a, int i, void* object);  // retains it, releases the previous one

// Conversions return the same array when nothing had to change, else a new one that the caller destroys.
dqArray_tag* dqMustBeFull(dqArray_tag* a);  // sparse to full, class kept
// Accepts numbers, logicals, chars, sparse arrays, empties without a class and objects that convert; raises
// "ZEVRA:array:NotNumeric" for others.
dqArray_tag* dqMustBeFullDouble(dqArray_tag* a);
dqArray_tag* dqToFullDouble(dqArray_tag* a);     // the same, null instead of the error
dqArray_tag* dqTranspose(const dqArray_tag* a);  // two dimensions, always new

// Returns the rows joined with newlines, or null for a non-char array. Free it with dqFree.
char* dqArrayToString(const dqArray_tag* a);
// Truncates what does not fit and always terminates. Returns false if it truncated or `a` is not char.
bool dqCopyString(const dqArray_tag* a, char* buffer, int size);

// 1 when class, size, complexity and every element are equal, recursively; else 0. With nanEqual 0 a NaN
// equals nothing.
int dqAreMatricesEqualNanOptional(const dqArray_tag* a, const dqArray_tag* b, int nanEqual);
