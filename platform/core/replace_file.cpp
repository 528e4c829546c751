#include "platform/core/replace_file.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <filesystem>
#include <memory>
#include <random>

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

enum class Sync { no, yes };

std::error_code writeAndClose(FILE* opened, const Write& write, Sync sync) {
    if (!opened) return lastError();
    std::unique_ptr<FILE, int (*)(FILE*)> file(opened, fclose);
    errno = 0;
    if (!write(opened) || fflush(opened) != 0 || ferror(opened)) return lastError();
    if (sync == Sync::yes && fsync(fileno(opened)) != 0) return lastError();
    return fclose(file.release()) == 0 ? std::error_code() : lastError();
}

bool isStandardOutput(const struct stat& file) {
    struct stat output;
    return fstat(STDOUT_FILENO, &output) == 0 && output.st_dev == file.st_dev && output.st_ino == file.st_ino;
}

// Without the old group, its rights must not pass to another one.
void copyOwnerAndRights(const struct stat& old, int file) {
    const bool hasGroup = fchown(file, old.st_uid, old.st_gid) == 0 || fchown(file, uid_t(-1), old.st_gid) == 0;
    fchmod(file, old.st_mode & (hasGroup ? ACCESSPERMS : S_IRWXU | S_IRWXO));
}

// A temporary file with a unique name, which is removed unless it is renamed.
class Draft {
public:
    explicit Draft(const fs::path& folder) {
        std::random_device random;
        do {
            path_ = folder / (".zevra-" + std::to_string(random()));
            file = fopen(path_.c_str(), "wbxe");
        } while (!file && errno == EEXIST);
        exists_ = file;
    }
    ~Draft() {
        if (exists_) unlink(path_.c_str());
    }
    Draft(const Draft&) = delete;

    std::error_code renameTo(const fs::path& path) {
        exists_ = rename(path_.c_str(), path.c_str()) != 0;
        return exists_ ? lastError() : std::error_code();
    }

    FILE* file;  // the caller closes it

private:
    fs::path path_;
    bool exists_;
};

}  // namespace

std::error_code utReplaceFile(const char* path, const Write& write) {
    struct stat old;
    const bool exists = stat(path, &old) == 0;
    if (!exists && errno != ENOENT) return lastError();
    if (exists && !S_ISREG(old.st_mode)) return writeAndClose(fopen(path, "wbe"), write, Sync::no);
    if (exists && isStandardOutput(old)) {  // a rename would discard what the file already holds
        fflush(stdout);
        return writeAndClose(fdopen(fcntl(STDOUT_FILENO, F_DUPFD_CLOEXEC, 0), "wb"), write, Sync::no);
    }
    if (exists && access(path, W_OK) != 0) return lastError();  // a rename would ignore the write protection

    const fs::path target = behindLinks(path);
    Draft draft(target.parent_path());
    if (exists && draft.file) copyOwnerAndRights(old, fileno(draft.file));
    if (const std::error_code error = writeAndClose(draft.file, write, Sync::yes)) return error;
    return draft.renameTo(target);
}
