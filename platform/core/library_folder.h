// The folder of the libraries, in the build tree or once installed. It also holds the plug-ins and the data folder.
#pragma once

#include <string>

std::string utGetLibraryFolder();
