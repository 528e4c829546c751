// Property values that a record owns. Fields of these types work in property rows as they are.
#pragma once

#include <memory>

#include "object_model/properties/rows.h"
#include "object_model/values/conversion.h"

using ColorPtr = std::unique_ptr<Color_tag, qv::Releaser<destroy_ColorPtr>>;
using CallbackPtr = std::unique_ptr<QCallback, qv::Releaser<DestroyQCallback>>;  // null: no callback
using TextPtr = std::unique_ptr<char, qv::Releaser<utFree>>;
using ArrayPtr = std::unique_ptr<dqArray_tag, qv::Releaser<dqReleaseArray>>;  // persistent
using NumbersPtr = std::unique_ptr<NReals, qv::Releaser<free_NReals>>;
