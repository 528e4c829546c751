// Temporary files in memory. Cairo collects the pages of a PostScript file in a tmpfile(). Where a write to that fails,
// as in a full /tmp, it leaves out the page or crashes.
#pragma once

// While one exists, tmpfile() gives the thread a file in memory. Otherwise it does what it does without this library.
class TemporaryFilesInMemory {
public:
    TemporaryFilesInMemory();
    ~TemporaryFilesInMemory();
    TemporaryFilesInMemory(const TemporaryFilesInMemory&) = delete;

private:
    int next_;  // the number of the file that is opened next
};
