/*
 * Replaces tmpfile() and tmpfile64() for the whole process, but gives out files in memory only
 * while a TemporaryFilesInMemory exists on the calling thread. Such a stream keeps its bytes in a
 * MemoryFile, reached through the callbacks of fopencookie(). If Cairo opened a descriptor without
 * calling tmpfile(), the destructor puts a memory file in its place.
 */
#include "platform/printing/temporary_memory.h"

#include <dlfcn.h>
#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <memory>
#include <new>
#include <string>

namespace {

// A count and not a flag, so that scopes can nest; other threads keep getting real files.
thread_local int wanted = 0;

struct MemoryFile {
    std::string bytes;
    size_t position = 0;
};

ssize_t readBytes(void* opened, char* to, size_t count) {
    auto& file = *static_cast<MemoryFile*>(opened);
    // A position past the end reads as end of file; copy() would throw there.
    count = file.position < file.bytes.size() ? file.bytes.copy(to, count, file.position) : 0;
    file.position += count;
    return ssize_t(count);
}

ssize_t writeBytes(void* opened, const char* from, size_t count) {
    auto& file = *static_cast<MemoryFile*>(opened);
    try {
        // Fills a gap left by seeking past the end with zeros, as a file would. The replacement
        // then overwrites and extends: 4 bytes at position 3 of 5 make 7.
        if (file.position > file.bytes.size()) file.bytes.resize(file.position);
        file.bytes.replace(file.position, count, from, count);
    } catch (const std::exception&) {
        errno = ENOMEM;
        // For fopencookie(), 0 and not -1 reports a failed write.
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

int closeFile(void* opened) {
    delete static_cast<MemoryFile*>(opened);
    return 0;
}

FILE* openTemporaryFile(const char* function) {
    // Looks up the next definition after this library's own; calling the function by name would
    // come back here.
    if (wanted == 0) return reinterpret_cast<FILE* (*)()>(dlsym(RTLD_NEXT, function))();
    auto file = std::unique_ptr<MemoryFile>(new (std::nothrow) MemoryFile);
    FILE* stream = file ? fopencookie(file.get(), "w+", {readBytes, writeBytes, seek, closeFile}) : nullptr;
    // From here on the stream owns the file, and closeFile() deletes it.
    if (stream) file.release();
    return stream;
}

}  // namespace

// A new descriptor gets the lowest free number, so opening and closing one tells which number
// comes next.
TemporaryFilesInMemory::TemporaryFilesInMemory() : next_(open("/dev/null", O_RDONLY | O_CLOEXEC)) {
    close(next_);
    ++wanted;
}

// Since version 1.18, Cairo opens a nameless file itself. That is still empty, so one in memory can take its number.
TemporaryFilesInMemory::~TemporaryFilesInMemory() {
    --wanted;
    struct stat file;
    // Leaves the descriptor alone unless it is a regular, nameless and empty file, as a fresh
    // temporary file is. If the number is unused, fstat() fails and nothing happens.
    if (fstat(next_, &file) != 0 || !S_ISREG(file.st_mode) || file.st_nlink != 0 || file.st_size != 0) return;
    const int memory = memfd_create("page", MFD_CLOEXEC);
    if (memory < 0) return;
    // Swaps the file beneath the same number, so its holder notices nothing.
    dup3(memory, next_, O_CLOEXEC);
    close(memory);
}

// These take the place of the C library's functions. Which of the two Cairo calls depends on how it was built.
extern "C" FILE* openFile() __asm__("tmpfile");
extern "C" FILE* openLargeFile() __asm__("tmpfile64");
FILE* openFile() { return openTemporaryFile("tmpfile"); }
FILE* openLargeFile() { return openTemporaryFile("tmpfile64"); }
