// The build gives both values; see object_model/CMakeLists.txt.
#include "include/library.h"

const char* const libzkqv_version = QV_VERSION;
const char* const libzkqv_build_date = QV_BUILD_DATE;
