// Who may read and write a file.
#pragma once

#include <sys/stat.h>

// Gives the opened file the owner, the rights, the access list and the security label of the one at `path`, as far as
// the process may. `status` is that file's.
void copyOwnerAndRights(const char* path, const struct stat& status, int file);
