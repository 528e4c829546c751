// The rules of the file dialog, apart from its widgets (x11/file_dialog.cpp). Nothing here raises an error.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

// Patterns are joined by ";". "*.*" also matches names without an ending. Hidden files need a pattern that starts with
// a point.
bool matchesPatterns(const std::string& name, const std::string& patterns);

struct FolderListing {
    std::vector<std::string> folders, files;  // sorted; ".." comes first, except in the root
};
FolderListing listFolder(const std::filesystem::path& folder, const std::string& patterns);

// The absolute path of a name that is typed while the folder is shown, without "." and "..", and without a final slash.
std::filesystem::path resolveName(const std::filesystem::path& folder, const std::string& name);
bool isFolder(const std::filesystem::path&);
bool isTaken(const std::filesystem::path&);  // a file or folder of that name exists

// A name without an ending gets that of the first pattern, if this has the form "*.ending".
std::string withDefaultEnding(const std::string& name, const std::string& patterns);
