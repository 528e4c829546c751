// Writes a file so that a failure at any moment leaves the old one as it was.
#pragma once

#include <cstdio>
#include <functional>
#include <system_error>

// `write` fills a new file beside the old one and returns whether it succeeded; that file is then synced and renamed.
// An old one that cannot be renamed over is written in place, once there is room for the whole new content; then only
// SIGKILL or a power failure can spoil it. Links are followed, and the old rights stay. A device, a pipe or the
// program's own output cannot be replaced and is written directly, after what was printed. An exception from `write`
// propagates, and no new file is left behind.
std::error_code utReplaceFile(const char* path, const std::function<bool(FILE*)>& write);
