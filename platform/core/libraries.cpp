// Shared libraries, loaded while the program runs.
#include "platform/core/libraries.h"

#include <dlfcn.h>

#include <filesystem>

namespace {
// Wraps the dynamic loader, with one error text shared by all calls. A failure overwrites that
// text and a success leaves it, so it tells nothing about whether the last call worked. The
// pointer from utGetLibraryError holds only until the next failure.
std::string& loaderText() {
    static std::string& text = *new std::string;
    return text;
}

void noteError() {
    const char* text = dlerror();
    loaderText() = text ? text : "";
}

std::filesystem::path findOwnFolder() {
    Dl_info self = {};
    // dladdr names the file that the given address was loaded from, here the one with this code.
    dladdr(reinterpret_cast<void*>(&noteError), &self);
    std::error_code ignored;
    return std::filesystem::absolute(self.dli_fname ? self.dli_fname : "/", ignored).parent_path();
}
// Resolved at start-up: the path may be relative to a working folder that changes later.
const std::filesystem::path ownFolder = findOwnFolder();
}  // namespace

std::string utGetLibraryFolder() { return ownFolder; }

void* utLoadLibrary(const char* name, bool* error) {
    // Joining with an absolute name drops ownFolder, so such a name is loaded as it stands.
    void* library = dlopen((ownFolder / name).c_str(), RTLD_NOW | RTLD_LOCAL);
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
