// Umbrella header of the host core.
#pragma once

#include "platform/core/arrays/arrays.h"
#include "platform/core/callbacks.h"
#include "platform/core/exceptions.h"
#include "platform/core/handles.h"
#include "platform/core/script/interpreter.h"
#include "platform/core/services.h"
#include "platform/core/shutdown.h"
#include "platform/core/string_list.h"
#include "platform/core/utilities.h"
