# find_package(zevra) defines zevra::graphics, which brings zevra::platform with it.
if(TARGET zevra::graphics)
  return()
endif()
get_filename_component(zevra_PREFIX ${CMAKE_CURRENT_LIST_DIR}/../../.. ABSOLUTE)

add_library(zevra::platform SHARED IMPORTED)
set_target_properties(zevra::platform PROPERTIES
  IMPORTED_LOCATION ${zevra_PREFIX}/lib/zevra/libzkplatform.so
  INTERFACE_INCLUDE_DIRECTORIES ${zevra_PREFIX}/include/zevra
  INTERFACE_COMPILE_FEATURES cxx_std_20)

add_library(zevra::graphics SHARED IMPORTED)
set_target_properties(zevra::graphics PROPERTIES
  IMPORTED_LOCATION ${zevra_PREFIX}/lib/zevra/libzkqv.so
  INTERFACE_LINK_LIBRARIES zevra::platform)
