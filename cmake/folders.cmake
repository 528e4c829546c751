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
add_library(test_headers OBJECT ${CMAKE_SOURCE_DIR}/cmake/empty.cpp)
target_link_libraries(test_headers PRIVATE GTest::gtest)
target_precompile_headers(test_headers PRIVATE ${standardHeaders} <gtest/gtest.h>)

# platform_folder(NAME source...): a folder of the platform layer, its functions visible to everybody. Nobody replaces
# them, though, so calls within a source may be direct and inlined.
function(platform_folder name)
  add_library(${name} OBJECT ${ARGN})
  target_precompile_headers(${name} REUSE_FROM standard_headers)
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
  target_link_options(${library} PRIVATE LINKER:-z,defs)
endfunction()

function(register_test name)
  target_compile_options(${name} PRIVATE -Wno-array-bounds $<$<CXX_COMPILER_ID:GNU>:-Wno-stringop-overflow>)  # GCC 12 is wrong about sums of strings at -O1
  target_precompile_headers(${name} REUSE_FROM test_headers)
  set_target_properties(${name} PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/tests)
  add_test(NAME ${name} COMMAND ${name} WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
  set(files ${CMAKE_CURRENT_BINARY_DIR}/${name}.files)  # its own, so that several runs can go on at once
  file(MAKE_DIRECTORY ${files})
  set_tests_properties(${name} PROPERTIES
    ENVIRONMENT "LSAN_OPTIONS=suppressions=${CMAKE_SOURCE_DIR}/tests/leaks.supp;TEST_TMPDIR=${files}")
endfunction()

# folder_test(NAME USES folder... SOURCES source...): one test program that links the objects of the folders
# named. Its tests run as one entry of ctest.
function(folder_test name)
  cmake_parse_arguments(arg "" "" "USES;SOURCES;LIBRARIES" ${ARGN})
  add_executable(${name} ${arg_SOURCES})
  target_link_libraries(${name} PRIVATE ${arg_USES} ${arg_LIBRARIES} GTest::gtest GTest::gtest_main)
  register_test(${name})
endfunction()

# serve_plugins(PROGRAM): for a program with its own copy of the graphics library, which the plug-ins then have to find.
function(serve_plugins name)
  set_target_properties(${name} PROPERTIES ENABLE_EXPORTS ON DEFINE_SYMBOL "")  # a symbol would spoil the precompiled headers
  add_dependencies(${name} opengl_plugins)
endfunction()

# library_test(NAME SOURCES source...): a test that also reaches what the graphics library hides. The host program and
# every folder of the library are linked into it; tests/support/test_host.h starts them.
function(library_test name)
  cmake_parse_arguments(arg "" "" "SOURCES" ${ARGN})
  get_property(folders GLOBAL PROPERTY QV_FOLDERS)
  add_executable(${name} ${arg_SOURCES} $<TARGET_OBJECTS:zevra_host> $<TARGET_OBJECTS:test_host>)
  target_link_libraries(${name} PRIVATE ${folders} zkplatform GTest::gtest GTest::gtest_main)
  serve_plugins(${name})
  register_test(${name})
endfunction()

# java_test(NAME SOURCES source...): a library_test that starts the Java machine, which then checks every use of JNI.
# The leak check would crash on the machine's thread storage.
function(java_test name)
  library_test(${name} ${ARGN})
  set_property(TEST ${name} APPEND PROPERTY ENVIRONMENT JAVA_TOOL_OPTIONS=-Xcheck:jni ASAN_OPTIONS=intercept_tls_get_addr=0)
endfunction()

# screen_test(NAME SOURCES source...): a library_test that works widgets on a virtual display (tests/support/on_screen.h).
function(screen_test name)
  library_test(${name} ${ARGN})
  target_link_libraries(${name} PRIVATE Xtst)
endfunction()
