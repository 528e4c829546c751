#include "platform/core/replace_file.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <filesystem>
#include <memory>
#include <random>

#include "platform/core/file_rights.h"
#include "platform/core/messages.h"
#include "platform/core/postponed_signals.h"
#include "platform/core/scope_end.h"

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

// The folder takes no new files, or the file is mounted or another user's, so that nothing can be renamed over it.
bool staysInPlace(int error) {
    const int reasons[] = {EACCES, EPERM, EROFS, EBUSY, EXDEV};
    return std::ranges::find(reasons, error) != std::end(reasons);
}

bool copyContent(int from, int to) {
    char part[1 << 16];
    off_t at = 0;
    ssize_t count;
    for (; (count = pread(from, part, sizeof part, at)) > 0; at += count)
        // On FUSE, a signal may interrupt it.
        if ((count = TEMP_FAILURE_RETRY(pwrite(to, part, size_t(count), at))) <= 0) return false;
    return count == 0 && ftruncate(to, at) == 0 && fsync(to) == 0;
}

// Returns an error number. The content changes only where the file system has to write zeros.
int reserve(int file, off_t size, off_t more) {
    if (more <= 0) return 0;
    while (fallocate(file, FALLOC_FL_KEEP_SIZE, size, more) != 0) {
        if (errno == EOPNOTSUPP) return posix_fallocate(file, size, more);
        if (errno != EINTR) return errno;
    }
    return 0;
}

// Touches the old content only when there is room for the new one.
bool overwrite(const fs::path& path, int draft) {
    const qv::PostponedSignals untilWhole;
    const int file = open(path.c_str(), O_WRONLY | O_CLOEXEC);
    if (file < 0) return false;
    const AtScopeEnd closing([file] { close(file); });
    struct stat old, wanted;
    if (fstat(file, &old) != 0 || fstat(draft, &wanted) != 0) return false;
    int error = reserve(file, old.st_size, wanted.st_size - old.st_size);
    if (error == 0 && fsync(file) != 0) error = errno;
    if (error == 0) return copyContent(draft, file);
    ftruncate(file, old.st_size);
    errno = error;
    return false;
}

// A new file that has no name until it is complete, so that even a killed program leaves nothing behind. Where the file
// system or the missing /proc does not allow that, it has a temporary name from the start. Where only an old file can
// be written, it is in memory.
class Draft {
public:
    Draft(const fs::path& folder, bool replacesFile, mode_t rights) : folder_(folder) {
        int opened = access("/proc/self/fd", X_OK) == 0
                         ? open(folder.empty() ? "." : folder.c_str(), O_TMPFILE | O_RDWR | O_CLOEXEC, rights)
                         : -1;
        const auto create = [&](const char* name) {
            return (opened = open(name, O_CREAT | O_EXCL | O_RDWR | O_CLOEXEC, rights)) >= 0;
        };
        if (opened < 0 && !nameNewly(create) && replacesFile && staysInPlace(errno))
            opened = memfd_create("draft", MFD_CLOEXEC);
        if (opened >= 0) file = fdopen(opened, "wb");
    }
    ~Draft() {
        if (!name_.empty()) unlink(name_.c_str());
    }
    Draft(const Draft&) = delete;

    bool renameTo(const fs::path& path) {
        const std::string written = "/proc/self/fd/" + std::to_string(fileno(file));
        // A file cannot be linked over an old one, only renamed.
        const auto linkAndRename = [&](const char* name) {
            const qv::PostponedSignals untilRenamed;  // or the temporary name would stay
            if (linkat(AT_FDCWD, written.c_str(), AT_FDCWD, name, AT_SYMLINK_FOLLOW) != 0) return false;
            if (rename(name, path.c_str()) == 0) return true;
            const int error = errno;
            unlink(name);
            errno = error;
            return false;
        };
        if (name_.empty() ? !nameNewly(linkAndRename) : rename(name_.c_str(), path.c_str()) != 0) return false;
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
    // The old file's owner and rights come later, and some file systems refuse them. Until then others may do with the
    // new one what everybody may with the old one.
    const mode_t everybodys = exists ? old.st_mode >> 3 & old.st_mode & 06 : 06;
    Draft draft(target.parent_path(), exists, 0600 | everybodys << 3 | everybodys);
    if (exists && draft.file) copyOwnerAndRights(path, old, fileno(draft.file));
    return writeAndClose(draft.file, write, [&] {
        const int written = fileno(draft.file);
        return fsync(written) == 0 &&
               (draft.renameTo(target) || (exists && staysInPlace(errno) && overwrite(target, written)));
    });
}
