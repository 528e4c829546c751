# What `cmake --install` puts under the prefix. Every path in it is relative, so the prefix may be moved.
#
#   bin/zevra
#   lib/zevra/       the libraries, the plug-ins, data/, docs/ and the examples/ that the pages link to
#   include/zevra/   include/ and platform/: the folder to give the compiler
#   lib/cmake/zevra/, lib/pkgconfig/

# Where the RUNPATH has to change while it installs, CMake ends the one in the build folder with a colon. That stands for
# the current folder, and anybody's libraries would be loaded from there. So the program is linked once for each place.
add_executable(zevra_installed host/main.cpp)
target_link_libraries(zevra_installed PRIVATE zevra_host)
set_target_properties(zevra_installed PROPERTIES OUTPUT_NAME zevra RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/installed
  BUILD_WITH_INSTALL_RPATH ON INSTALL_RPATH $ORIGIN/../lib/zevra)
set_target_properties(zkqv oglrast oglrast_mesa PROPERTIES BUILD_WITH_INSTALL_RPATH ON INSTALL_RPATH $ORIGIN)
install(TARGETS zevra_installed DESTINATION bin)
install(TARGETS zkplatform zkqv oglrast oglrast_mesa DESTINATION lib/zevra)
install(DIRECTORY host/data docs examples DESTINATION lib/zevra)
install(FILES ${CMAKE_BINARY_DIR}/data/zevra.jar DESTINATION lib/zevra/data)
install(DIRECTORY include platform DESTINATION include/zevra FILES_MATCHING PATTERN *.h PATTERN internal EXCLUDE PATTERN src EXCLUDE)

include(CMakePackageConfigHelpers)
write_basic_package_version_file(zevra-config-version.cmake COMPATIBILITY SameMajorVersion)
configure_file(cmake/zevra.pc.in zevra.pc @ONLY)
install(FILES cmake/zevra-config.cmake ${CMAKE_BINARY_DIR}/zevra-config-version.cmake DESTINATION lib/cmake/zevra)
install(FILES ${CMAKE_BINARY_DIR}/zevra.pc DESTINATION lib/pkgconfig)
