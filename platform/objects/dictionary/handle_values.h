// Dictionary objects in host arrays.
#pragma once

#include <string>

#include "platform/core/arrays/arrays.h"
#include "platform/objects/dictionary/interface.h"

bool isHandleArray(const dqArray_tag* a);
dqArray_tag* makeHandleArray(int rows, int columns);  // elements empty
QBInterface* handleAt(const dqArray_tag* a, int k);   // no reference added; null for an empty element
QBInterface* interfaceOfNumber(double handle);        // no reference added; throws when it names no object
std::string textOf(const dqArray_tag* a);             // throws for anything but text
void setFromArray(QBInterface* i, QBPropInfo* p, const dqArray_tag* value, QBDatabaseClient* c);
