// Where the libraries lie, in the build folder or once installed. Plug-ins and the data folder lie there too.
#pragma once

#include <string>

std::string utGetLibraryFolder();
