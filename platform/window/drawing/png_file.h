// PNG files from 0x00RRGGBB pixels.
#pragma once

#include <cstdint>

// Returns false if the file could not be written completely; an old file then stays as it was. Compression is set for
// speed.
bool wm_WritePng(const char* path, const uint32_t* pixels, int width, int height);
