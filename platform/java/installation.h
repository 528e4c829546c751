// Where Java is installed, and the options that its machine is started with.
#pragma once

#include <string>
#include <vector>

namespace java {

struct Installation {
    std::string library;      // of the machine; empty if none was found
    bool hasWindows = false;  // a package for servers lacks the window toolkit
};
Installation findInstallation();  // under JAVA_HOME, else beside the `java` of PATH

std::vector<std::string> machineOptions(const std::string& jar, bool headless);

}  // namespace java
