// The CData of controls and tools as their peers need it.
#pragma once

#include <cstdint>
#include <vector>

#include "include/graphics_objects.h"
#include "platform/java/bridge.h"

// Returns the argument itself, or a copy in which pixels with a NaN in red have the factory colour of controls. The
// caller releases the result when it differs from the argument.
dqArray_tag* replaceNaNCDataWithFactoryColor(dqArray_tag* cdata);

xzjObject* cdataToJavaIntArray(const dqArray_tag* cdata);  // a new int[]; null for no image, and without Java

namespace qv {
// 0xAARRGGBB, row by row; a NaN in red makes a pixel transparent. Empty if the array is not an image.
std::vector<uint32_t> packCData(const dqArray_tag* cdata);
}  // namespace qv
