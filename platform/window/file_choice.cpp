/*
 * Decides what a file dialog lists and which path a typed name stands for. listFolder reads one
 * folder, leaves the choice of files to matchesPatterns and sorts both lists with sortNames.
 * Nothing is remembered between calls. Errors of the file system go into error_code objects, so a
 * failure shows up as a shorter list or as false.
 */
#include "platform/window/file_choice.h"

#include <fnmatch.h>

#include <algorithm>
#include <sstream>

#include "platform/core/name_case.h"

namespace fs = std::filesystem;

namespace {

void sortNames(std::vector<std::string>& names) {
    std::ranges::sort(names, [](const std::string& a, const std::string& b) {
        const int order = compareNames(a, b);
        // Names that compareNames holds equal are ordered by their bytes, so the result does not
        // depend on the order in which the folder was read.
        return order != 0 ? order < 0 : a < b;
    });
}

}  // namespace

bool matchesPatterns(const std::string& name, const std::string& patterns) {
    std::istringstream all(patterns);
    // Blanks before a pattern are skipped, but those after it belong to it: "*.m; *.txt" gives
    // "*.m" and "*.txt". Empty patterns match no name.
    for (std::string pattern; std::getline(all >> std::ws, pattern, ';');)
        if (fnmatch(pattern == "*.*" ? "*" : pattern.c_str(), name.c_str(), FNM_PERIOD) == 0) return true;
    return false;
}

FolderListing listFolder(const fs::path& folder, const std::string& patterns) {
    FolderListing listing;
    std::error_code error;
    // A folder that cannot be opened gives no entries, and an error on the way ends the loop with
    // the entries read so far.
    for (fs::directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error)) {
        const std::string name = entry->path().filename();
        std::error_code unreadable;
        // Links are followed, so a link to a folder counts as a folder. What cannot be examined is
        // treated as a file.
        if (!entry->is_directory(unreadable)) {
            if (matchesPatterns(name, patterns)) listing.files.push_back(name);
        } else if (!name.starts_with('.')) {
            listing.folders.push_back(name);
        }
    }
    sortNames(listing.folders);
    sortNames(listing.files);
    // Added after sorting, so that it stays first.
    if (folder.has_relative_path()) listing.folders.insert(listing.folders.begin(), "..");
    return listing;
}

fs::path resolveName(const fs::path& folder, const std::string& name) {
    // An absolute name replaces the folder. "../b/" typed in "/home/a" becomes "/home/b/", and the
    // next line drops the slash.
    const fs::path path = (folder / name).lexically_normal();
    return path.has_filename() ? path : path.parent_path();
}

bool isFolder(const fs::path& path) {
    std::error_code error;
    return fs::is_directory(path, error);
}

bool isTaken(const fs::path& path) {
    std::error_code error;
    return fs::exists(path, error);
}

std::string withDefaultEnding(const std::string& name, const std::string& patterns) {
    const std::string first = patterns.substr(0, patterns.find(';'));
    // The search starts behind the leading star. "*.m;*.txt" therefore yields ".m", while the
    // second star of "*.*" rules that pattern out.
    const bool hasPlainEnding = first.starts_with("*.") && first.find_first_of("*?[", 1) == std::string::npos;
    return hasPlainEnding && name.find('.') == std::string::npos ? name + first.substr(1) : name;
}
