// Shared libraries. A relative name is looked for beside this library, and nowhere else.
#pragma once

void* utLoadLibrary(const char* name, bool* error);            // error is set on failure
void* utFindSymbolInLibrary(void* library, const char* name);  // null when missing
void utUnloadLibrary(void* library);
const char* utGetLibraryError();  // last loader text, "" when none
