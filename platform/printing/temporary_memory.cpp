#include "platform/printing/temporary_memory.h"

#include <dlfcn.h>

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <memory>
#include <new>
#include <string>

namespace {

thread_local int wanted = 0;

struct MemoryFile {
    std::string bytes;
    size_t position = 0;
};

ssize_t readBytes(void* opened, char* to, size_t count) {
    auto& file = *static_cast<MemoryFile*>(opened);
    count = file.position < file.bytes.size() ? file.bytes.copy(to, count, file.position) : 0;
    file.position += count;
    return ssize_t(count);
}

ssize_t writeBytes(void* opened, const char* from, size_t count) {
    auto& file = *static_cast<MemoryFile*>(opened);
    try {
        if (file.position > file.bytes.size()) file.bytes.resize(file.position);
        file.bytes.replace(file.position, count, from, count);
    } catch (const std::exception&) {
        errno = ENOMEM;
        return 0;
    }
    file.position += count;
    return ssize_t(count);
}

int seek(void* opened, off64_t* offset, int from) {
    auto& file = *static_cast<MemoryFile*>(opened);
    const off64_t start = from == SEEK_CUR ? off64_t(file.position) : from == SEEK_END ? off64_t(file.bytes.size()) : 0;
    if (start + *offset < 0) return -1;
    *offset += start;
    file.position = size_t(*offset);
    return 0;
}

int close(void* opened) {
    delete static_cast<MemoryFile*>(opened);
    return 0;
}

}  // namespace

TemporaryFilesInMemory::TemporaryFilesInMemory() { ++wanted; }
TemporaryFilesInMemory::~TemporaryFilesInMemory() { --wanted; }

// Takes the place of the C library's function, also for Cairo.
extern "C" FILE* tmpfile() {
    if (wanted == 0) {
        static const auto next = reinterpret_cast<FILE* (*)()>(dlsym(RTLD_NEXT, "tmpfile"));
        return next();
    }
    auto file = std::unique_ptr<MemoryFile>(new (std::nothrow) MemoryFile);
    FILE* stream = file ? fopencookie(file.get(), "w+", {readBytes, writeBytes, seek, close}) : nullptr;
    if (stream) file.release();
    return stream;
}
