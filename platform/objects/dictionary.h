// The object dictionary: the tree of objects, their properties with events, and the references that keep an
// object's node readable while user code may delete it. Everything runs on the interpreter thread.
//
// Property values travel as void*: the address of the number for int and floating-point kinds, the pointer itself
// for pointer kinds. Errors are thrown as pointers, or collected in a QBErrorStatus.
#pragma once

#include "platform/objects/dictionary_class.h"
#include "platform/objects/dictionary_errors.h"
#include "platform/objects/dictionary_events.h"
#include "platform/objects/dictionary_functions.h"
#include "platform/objects/dictionary_interface.h"
#include "platform/objects/dictionary_properties.h"
#include "platform/objects/dictionary_types.h"
