# Two shared libraries are linked from the folders below them: zkplatform from platform/, zkqv from the
# library's own. A folder is a set of objects, so that tests can link just the folders they need.

set_property(GLOBAL PROPERTY PLATFORM_FOLDERS "")
set_property(GLOBAL PROPERTY QV_FOLDERS "")

# Half of a source's compile time goes to the standard headers, so they are precompiled: once for all folders, and once
# with GoogleTest for all tests. None of our own is among them, so no change of ours rebuilds everything.
set(standardHeaders <algorithm> <array> <cmath> <cstdint> <cstdio> <cstdlib> <cstring> <functional> <limits> <map> <memory>
  <optional> <span> <string> <string_view> <unordered_map> <utility> <vector>)
add_library(standard_headers OBJECT ${CMAKE_SOURCE_DIR}/cmake/empty.cpp)
target_precompile_headers(standard_headers PRIVATE ${standardHeaders})

# platform_folder(NAME source...): a folder of the platform layer, its functions visible to everybody. Nobody replaces
# them, though, so calls within a source may be direct and inlined.
# GCC takes that option from the precompiled headers and ignores the source's own, so these folders have a set of theirs.
add_library(platform_headers OBJECT ${CMAKE_SOURCE_DIR}/cmake/empty.cpp)
target_precompile_headers(platform_headers PRIVATE ${standardHeaders})
target_compile_options(platform_headers PRIVATE -fno-semantic-interposition)
function(platform_folder name)
  add_library(${name} OBJECT ${ARGN})
  target_precompile_headers(${name} REUSE_FROM platform_headers)
  target_compile_options(${name} PRIVATE -fno-semantic-interposition)
  set_property(GLOBAL APPEND PROPERTY PLATFORM_FOLDERS ${name})
endfunction()

# qv_folder(NAME source...): a folder of the graphics library; only what is marked QV_EXPORT is visible.
function(qv_folder name)
  add_library(${name} OBJECT ${ARGN})
  target_precompile_headers(${name} REUSE_FROM standard_headers)
  set_target_properties(${name} PROPERTIES CXX_VISIBILITY_PRESET hidden VISIBILITY_INLINES_HIDDEN ON)
  set_property(GLOBAL APPEND PROPERTY QV_FOLDERS ${name})
endfunction()

# link_layer(LIBRARY LIST other...): the shared library of all folders in the list.
function(link_layer library list)
  get_property(folders GLOBAL PROPERTY ${list})
  add_library(${library} SHARED ${CMAKE_SOURCE_DIR}/cmake/empty.cpp)
  target_link_libraries(${library} PRIVATE ${folders} PUBLIC ${ARGN})
  # Calls between its own sources go straight to their functions, without a lookup when the program starts.
  target_link_options(${library} PRIVATE LINKER:-z,defs LINKER:-Bsymbolic-functions)
endfunction()
