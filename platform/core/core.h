// The whole host core.
#pragma once

#include "platform/core/arrays.h"
#include "platform/core/callbacks.h"
#include "platform/core/exceptions.h"
#include "platform/core/handles.h"
#include "platform/core/interpreter.h"
#include "platform/core/services.h"
#include "platform/core/shutdown.h"
#include "platform/core/string_list.h"
#include "platform/core/utilities.h"
