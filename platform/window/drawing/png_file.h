// PNG files from 0x00RRGGBB pixels.
#pragma once

#include <cstdint>

// False when the file could not be written completely; then none is left behind. Compression is set for
// speed.
bool wm_WritePng(const char* path, const uint32_t* pixels, int width, int height);
