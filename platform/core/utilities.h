// The helpers over the C library, one header for each source.
#pragma once

#include "platform/core/enumerated_strings.h"
#include "platform/core/interrupts.h"
#include "platform/core/libraries.h"
#include "platform/core/messages.h"
#include "platform/core/numerics.h"
#include "platform/core/object_classes.h"
#include "platform/core/regular_expressions.h"
#include "platform/core/text_and_memory.h"
