// The object dictionary: the tree of objects, their properties with events, and the references that keep an
// object's node readable while user code may delete it. Everything runs on the interpreter thread.
//
// Property values travel as void*: the address of the number for int and floating-point kinds, the pointer itself
// for pointer kinds. Errors are thrown as pointers, or collected in a QBErrorStatus.
#pragma once

#include "platform/objects/dictionary/classes.h"
#include "platform/objects/dictionary/errors.h"
#include "platform/objects/dictionary/events.h"
#include "platform/objects/dictionary/functions.h"
#include "platform/objects/dictionary/interface.h"
#include "platform/objects/dictionary/properties.h"
#include "platform/objects/dictionary/types.h"
