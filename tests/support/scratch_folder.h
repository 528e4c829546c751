// A test's temporary folder, which is removed with its contents.
#pragma once

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/resource.h>

#include <filesystem>
#include <fstream>
#include <sstream>

class ScratchFolder {
public:
    ScratchFolder() { EXPECT_TRUE(mkdtemp(path_.data())); }
    ~ScratchFolder() { std::filesystem::remove_all(path_); }
    ScratchFolder(const ScratchFolder&) = delete;

    std::string operator/(const std::string& name) const { return path_ + "/" + name; }
    std::string write(const std::string& name, const std::string& text) const {  // returns the path
        std::ofstream(*this / name, std::ios::binary) << text;
        return *this / name;
    }
    std::string read(const std::string& name) const {
        std::ostringstream text;
        text << std::ifstream(*this / name, std::ios::binary).rdbuf();
        return text.str();
    }
    long fileCount() const { return std::distance(std::filesystem::directory_iterator(path_), {}); }

    // Runs a shell command in the folder and returns what it prints. A command that fails also fails the test.
    std::string run(const std::string& command) const {
        EXPECT_EQ(std::system(("cd '" + path_ + "' && (" + command + ") >.printed 2>&1").c_str()), 0)
            << command << "\n"
            << read(".printed");
        return read(".printed");
    }

private:
    std::string path_ = testing::TempDir() + "zevra-XXXXXX";
};

// While one exists, writing fails as it does on a full disk.
class FileSizeLimit {
public:
    explicit FileSizeLimit(rlim_t bytes) {
        getrlimit(RLIMIT_FSIZE, &old_);
        const rlimit low = {bytes, old_.rlim_max};
        setrlimit(RLIMIT_FSIZE, &low);
    }
    ~FileSizeLimit() {
        setrlimit(RLIMIT_FSIZE, &old_);
        signal(SIGXFSZ, handler_);
    }
    FileSizeLimit(const FileSizeLimit&) = delete;

private:
    rlimit old_;
    sighandler_t handler_ = signal(SIGXFSZ, SIG_IGN);
};
