// Shared libraries, loaded while the program runs.
#include <dlfcn.h>

#include <string>

#include "platform/core/utilities.h"

namespace {
std::string& loaderText() {
    static std::string& text = *new std::string;
    return text;
}

void noteError() {
    const char* text = dlerror();
    loaderText() = text ? text : "";
}
}  // namespace

void* utLoadLibrary(const char* name, bool* error) {
    void* library = dlopen(name, RTLD_NOW | RTLD_LOCAL);
    if (!library) noteError();
    if (error) *error = !library;
    return library;
}

void* utFindSymbolInLibrary(void* library, const char* name) {
    if (!library || !name) return nullptr;
    void* symbol = dlsym(library, name);
    if (!symbol) noteError();
    return symbol;
}

void utUnloadLibrary(void* library) {
    if (library && dlclose(library) != 0) noteError();
}

const char* utGetLibraryError() { return loaderText().c_str(); }
