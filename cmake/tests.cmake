# Test programs, each one entry of ctest.

find_package(GTest REQUIRED)
enable_testing()

add_library(test_headers OBJECT ${CMAKE_SOURCE_DIR}/cmake/empty.cpp)
target_link_libraries(test_headers PRIVATE GTest::gtest)
target_precompile_headers(test_headers PRIVATE ${standardHeaders} <gtest/gtest.h>)

function(register_test name)
  # GCC 12 is wrong about sums of strings at -O1.
  target_compile_options(${name} PRIVATE -Wno-array-bounds $<$<CXX_COMPILER_ID:GNU>:-Wno-stringop-overflow>)
  target_precompile_headers(${name} REUSE_FROM test_headers)
  set_target_properties(${name} PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/tests)
  add_test(NAME ${name} COMMAND ${name} WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
  set(files ${CMAKE_CURRENT_BINARY_DIR}/${name}.files)  # its own, so that several runs can go on at once
  file(MAKE_DIRECTORY ${files})
  set_tests_properties(${name} PROPERTIES
    TIMEOUT 900  # seconds: an endless loop fails its test and does not hang the run
    ENVIRONMENT "LSAN_OPTIONS=suppressions=${CMAKE_SOURCE_DIR}/tests/leaks.supp:print_suppressions=0;TEST_TMPDIR=${files}")
endfunction()

# starts_program(NAME): for a test that also starts the program. ZEVRA_PROGRAM is its path, quoted for a shell.
function(starts_program name)
  target_compile_definitions(${name} PRIVATE "ZEVRA_PROGRAM=\"'$<TARGET_FILE:zevra>'\"")
  add_dependencies(${name} zevra)
endfunction()

# folder_test(NAME USES folder... SOURCES source...): one test program that links the objects of the folders
# named. Its tests run as one entry of ctest.
function(folder_test name)
  cmake_parse_arguments(arg "" "" "USES;SOURCES;LIBRARIES" ${ARGN})
  add_executable(${name} ${arg_SOURCES})
  target_link_libraries(${name} PRIVATE ${arg_USES} ${arg_LIBRARIES} GTest::gtest GTest::gtest_main)
  register_test(${name})
endfunction()

# serve_plugins(PROGRAM): for a program with its own copy of the graphics library. It takes the library's name, so that
# the plug-ins, which need that, get this copy: a second one would have a second registry.
function(serve_plugins name)
  set_target_properties(${name} PROPERTIES ENABLE_EXPORTS ON DEFINE_SYMBOL "")  # a symbol would spoil the precompiled headers
  target_link_options(${name} PRIVATE LINKER:-soname,$<TARGET_SONAME_FILE_NAME:zkqv>)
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
# The leak check would crash on the machine's thread storage. Java reads typed letters in the locale of the environment.
function(java_test name)
  library_test(${name} ${ARGN})
  set_property(TEST ${name} APPEND PROPERTY ENVIRONMENT JAVA_TOOL_OPTIONS=-Xcheck:jni ASAN_OPTIONS=intercept_tls_get_addr=0
    LC_ALL=C.UTF-8)
endfunction()

# screen_test(NAME SOURCES source...): a library_test that works widgets on a virtual display (tests/support/on_screen.h).
function(screen_test name)
  library_test(${name} ${ARGN})
  target_link_libraries(${name} PRIVATE Xtst)
endfunction()

# under_metacity(NAME): runs the test program NAME, which starts a window manager, under a second one as well.
function(under_metacity name)
  add_test(NAME ${name}_metacity COMMAND ${name} WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
  get_test_property(${name} ENVIRONMENT environment)
  set_tests_properties(${name}_metacity PROPERTIES TIMEOUT 600 ENVIRONMENT "${environment};TEST_WINDOW_MANAGER=metacity")
endfunction()

# at_depth(NAME BITS): runs the test program NAME also on a screen with so many bits a pixel.
function(at_depth name bits)
  add_test(NAME ${name}_${bits} COMMAND ${name} WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
  get_test_property(${name} ENVIRONMENT environment)
  set_tests_properties(${name}_${bits} PROPERTIES TIMEOUT 600 ENVIRONMENT "${environment};TEST_SCREEN_DEPTH=${bits}")
endfunction()

# with_server_apart(NAME TESTS): runs some tests of the program NAME also with a display that shares no memory with it.
function(with_server_apart name tests)
  add_test(NAME ${name}_apart COMMAND ${name} --gtest_filter=${tests} WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
  get_test_property(${name} ENVIRONMENT environment)
  set_tests_properties(${name}_apart PROPERTIES TIMEOUT 600 ENVIRONMENT "${environment};TEST_SERVER_APART=1")
endfunction()

# frame_screen_test(NAME SOURCES source...): a java_test on a virtual display (tests/support/frame_on_screen.h). A frame
# that was shown leaves blocks behind that no suppression can name, so leaks are left to the tests without a display.
function(frame_screen_test name)
  java_test(${name} ${ARGN})
  target_link_libraries(${name} PRIVATE Xtst)
  set_property(TEST ${name} APPEND PROPERTY ENVIRONMENT ASAN_OPTIONS=detect_leaks=0)
  set_property(TEST ${name} PROPERTY PROCESSORS 4)  # Java, the server and the window manager all have to answer in time
endfunction()
