#include "platform/core/replace_file.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <filesystem>
#include <memory>
#include <random>

#include "platform/core/file_rights.h"
#include "platform/core/messages.h"

namespace {

namespace fs = std::filesystem;
using Write = std::function<bool(FILE*)>;

std::error_code lastError() { return {errno ? errno : EIO, std::generic_category()}; }

// Unlike a canonical path, this also follows a link to a file that does not exist yet.
fs::path behindLinks(fs::path path) {
    constexpr int mostLinks = 40;
    std::error_code error;
    for (int links = 0; links < mostLinks && fs::is_symlink(path, error); ++links)
        path = path.parent_path() / fs::read_symlink(path, error);
    return path;
}

std::error_code writeAndClose(FILE* opened, const Write& write, const std::function<bool()>& beforeClosing = {}) {
    if (!opened) return lastError();
    std::unique_ptr<FILE, int (*)(FILE*)> file(opened, fclose);
    errno = 0;
    if (!write(opened) || fflush(opened) != 0 || ferror(opened)) return lastError();
    if (beforeClosing && !beforeClosing()) return lastError();
    return fclose(file.release()) == 0 ? std::error_code() : lastError();
}

bool leadsTo(const struct stat& file, int descriptor) {
    struct stat opened;
    return fstat(descriptor, &opened) == 0 && opened.st_dev == file.st_dev && opened.st_ino == file.st_ino;
}

FILE* openAgain(int descriptor) {
    const int copy = fcntl(descriptor, F_DUPFD_CLOEXEC, 0);
    FILE* file = copy < 0 ? nullptr : fdopen(copy, "wb");
    if (!file && copy >= 0) close(copy);
    return file;
}

// A new file that has no name until it is complete, so that even a killed program leaves nothing behind. Where the file
// system or the missing /proc does not allow that, it has a temporary name from the start.
class Draft {
public:
    explicit Draft(const fs::path& folder) : folder_(folder) {
        constexpr mode_t rights = 0666;  // less the process's mask, as for any new file
        const int nameless = access("/proc/self/fd", X_OK) == 0
                                 ? open(folder.empty() ? "." : folder.c_str(), O_TMPFILE | O_WRONLY | O_CLOEXEC, rights)
                                 : -1;
        if (nameless >= 0)
            file = fdopen(nameless, "wb");
        else
            nameNewly([&](const char* path) { return (file = fopen(path, "wbxe")) != nullptr; });
    }
    ~Draft() {
        if (!name_.empty()) unlink(name_.c_str());
    }
    Draft(const Draft&) = delete;

    // Gives the written file its temporary name, since a file cannot be linked over an old one, only renamed.
    bool link() {
        if (!name_.empty()) return true;
        const std::string opened = "/proc/self/fd/" + std::to_string(fileno(file));
        return nameNewly(
            [&](const char* path) { return linkat(AT_FDCWD, opened.c_str(), AT_FDCWD, path, AT_SYMLINK_FOLLOW) == 0; });
    }
    bool renameTo(const fs::path& path) {
        if (rename(name_.c_str(), path.c_str()) != 0) return false;
        name_.clear();
        return true;
    }

    FILE* file = nullptr;  // the caller closes it

private:
    // Tries unused names until `create` succeeds or fails for another reason.
    template <class Create>
    bool nameNewly(Create create) {
        std::random_device random;
        do {
            name_ = folder_ / (".zevra-" + std::to_string(random()));
            if (create(name_.c_str())) return true;
        } while (errno == EEXIST);
        name_.clear();
        return false;
    }

    fs::path folder_, name_;  // an empty name: none yet, or none any more
};

}  // namespace

std::error_code utReplaceFile(const char* path, const Write& write) {
    utFlushOutput();  // what was printed before comes first in a pipe that gets both
    struct stat old;
    const bool exists = stat(path, &old) == 0;
    if (!exists && errno != ENOENT) return lastError();
    if (exists)
        for (const int stream : {STDOUT_FILENO, STDERR_FILENO})  // a rename would discard what the file already holds
            if (leadsTo(old, stream)) return writeAndClose(openAgain(stream), write);
    if (exists && !S_ISREG(old.st_mode)) return writeAndClose(fopen(path, "wbe"), write);
    if (exists && access(path, W_OK) != 0) return lastError();  // a rename would ignore the write protection

    const fs::path target = behindLinks(path);
    Draft draft(target.parent_path());
    if (exists && draft.file) copyOwnerAndRights(path, old, fileno(draft.file));
    const auto finish = [&] { return fsync(fileno(draft.file)) == 0 && draft.link(); };
    if (const std::error_code error = writeAndClose(draft.file, write, finish)) return error;
    return draft.renameTo(target) ? std::error_code() : lastError();
}
