// Shared libraries. A relative name is looked for in this library's own folder, and nowhere else.
#pragma once

#include <string>

// This library's folder, in the build tree or once installed. It also holds the plug-ins and the data folder.
std::string utGetLibraryFolder();

void* utLoadLibrary(const char* name, bool* error);            // error is set on failure
void* utFindSymbolInLibrary(void* library, const char* name);  // null when missing
void utUnloadLibrary(void* library);
const char* utGetLibraryError();  // last loader text, "" when none
