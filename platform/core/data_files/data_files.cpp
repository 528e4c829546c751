/*
 * Reads and writes whole data files, and turns a failure to read or parse into a reason in the
 * result. A file is loaded into one string before the parser sees it, so nothing stays open while
 * values are built. The older handle interface does the same at opening: the handle keeps the
 * values and a position in them, and each further call gives out the next one.
 */
#include "platform/core/data_files/data_files.h"

#include <sys/stat.h>

#include <cstring>
#include <memory>

#include "platform/core/data_files/literals.h"
#include "platform/core/replace_file.h"
#include "platform/core/services.h"

struct vltFile {
    std::vector<script::Value> values;
    size_t next = 0;
};

namespace {

// Returns why it failed, or null. A device or a pipe might never end, so only plain files are read.
const char* readWholeFile(const char* path, std::string& text) {
    struct stat status;
    if (stat(path, &status) != 0) return std::strerror(errno);
    if (!S_ISREG(status.st_mode)) return "Not a plain file";
    const std::unique_ptr<FILE, int (*)(FILE*)> file(fopen(path, "rbe"), fclose);
    if (!file) return std::strerror(errno);
    text.resize(size_t(status.st_size));
    // The size from stat() can be out of date if the file shrinks before it is read, so the text
    // is cut to the bytes that arrived.
    text.resize(fread(text.data(), 1, text.size(), file.get()));
    return ferror(file.get()) ? std::strerror(errno) : nullptr;
}

}  // namespace

vltContents vltRead(const char* path) {
    std::string text;
    if (const char* reason = readWholeFile(path, text)) return {vltContents::Failure::cannotRead, reason, {}};
    try {
        vltContents contents;
        // The whole text is parsed before the first value is given out, so an error near the end
        // leaves `contents` empty.
        for (script::Value& value : data_files::readAssignments(text)) contents.values.push_back(value.give());
        return contents;
    } catch (const data_files::LiteralError& error) {
        return {vltContents::Failure::badFile, error.what(), {}};
    }
}

vltWritten vltWrite(const char* path, const char* name, const dqArray_tag* value) {
    vltWritten result;
    try {
        const std::error_code error = utReplaceFile(path, [&](FILE* file) {
            data_files::writeAssignment(file, name, value, result);
            return true;
        });
        if (error) result.failure = error.message();
    } catch (const data_files::LiteralError& error) {
        result.failure = error.what();
    }
    return result;
}

vltFile* vltOpen(const char* path, const char* mode) {
    if (!path || !mode || std::string_view(mode) != "r") return nullptr;
    const vltContents contents = vltRead(path);
    // A damaged file still gives a handle, one without values, whose first vltGetNextVariable()
    // returns null.
    if (contents.failure == vltContents::Failure::cannotRead) return nullptr;
    return new vltFile{std::vector<script::Value>(contents.values.begin(), contents.values.end())};
}

dqArray_tag* vltGetNextVariable(vltFile* file) {
    return file && file->next < file->values.size() ? file->values[file->next++].give() : nullptr;
}

void vltClose(vltFile* file) { delete file; }
