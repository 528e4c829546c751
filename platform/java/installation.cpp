#include "platform/java/installation.h"

#include <sys/resource.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <sstream>

namespace java {
namespace {

// Empty entries are left out: they would mean the current folder.
std::vector<std::string> entriesOf(const char* variable) {
    const char* value = std::getenv(variable);
    std::istringstream list(value ? value : "");
    std::vector<std::string> entries;
    for (std::string entry; std::getline(list, entry, ':');)
        if (!entry.empty()) entries.push_back(entry);
    return entries;
}

Installation installationAt(const std::filesystem::path& home) {
    const std::string library = home / "lib/server/libjvm.so";
    if (access(library.c_str(), R_OK) != 0) return {};
    return {library, access((home / "lib/libawt_xawt.so").c_str(), R_OK) == 0};
}

// The machine cuts the stack of the interpreter thread down to this size, which is 1 MB unless it is told.
rlim_t stackSize() {
    constexpr rlim_t megabyte = 1 << 20;
    rlimit limit;
    if (getrlimit(RLIMIT_STACK, &limit) != 0 || limit.rlim_cur == RLIM_INFINITY) return 8 * megabyte;
    return std::clamp(limit.rlim_cur, megabyte, 256 * megabyte);
}

}  // namespace

Installation findInstallation() {
    if (const char* home = std::getenv("JAVA_HOME"); home && *home)
        if (Installation found = installationAt(home); !found.library.empty()) return found;
    for (const std::string& folder : entriesOf("PATH")) {
        std::error_code missing;
        const auto program = std::filesystem::canonical(folder + "/java", missing);
        if (!missing) return installationAt(program.parent_path().parent_path());
    }
    return {};
}

std::vector<std::string> machineOptions(const std::string& jar, bool headless) {
    std::string classPath = jar;
    for (const std::string& entry : entriesOf("CLASSPATH")) classPath += ":" + entry;
    return {
        "-Djava.class.path=" + classPath,
        "-Xss" + std::to_string(stackSize() / 1024) + "k",
        "-Dzevra.machine=true",
        "-Xrs",                         // SIGINT and its kin stay ours
        "-XX:-UsePerfData",             // leaves no files about
        "-XX:+DisableAttachMechanism",  // nor a socket, which -Xrs opens at once
        "--enable-native-access=ALL-UNNAMED",
        std::string("-Djava.awt.headless=") + (headless ? "true" : "false"),
        "-Dsun.java2d.uiScale=1",  // Java's pixels are ours
        "-Dawt.useSystemAAFontSettings=on",
        // Pictures are composed in memory, which is a third faster.
        "-Dsun.java2d.xrender=false",
        "-Dsun.java2d.pmoffscreen=false",
        "-Dswing.volatileImageBufferEnabled=false",
    };
}

}  // namespace java
