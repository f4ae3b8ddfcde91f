include(CMakePackageConfigHelpers)

set(package_dir ${CMAKE_INSTALL_LIBDIR}/cmake/zentor)
set(data_dir ${CMAKE_INSTALL_DATADIR}/zentor)

file(RELATIVE_PATH data_from_library ${CMAKE_INSTALL_FULL_LIBDIR} ${CMAKE_INSTALL_FULL_DATADIR}/zentor/data)
set_source_files_properties(src/zen/display/search_path.cpp PROPERTIES
  COMPILE_DEFINITIONS ZENTOR_DATA_FROM_LIBRARY="${data_from_library}")

install(TARGETS zentor EXPORT zentorTargets)
install(DIRECTORY include/zen DESTINATION ${CMAKE_INSTALL_INCLUDEDIR})
install(DIRECTORY data DESTINATION ${data_dir})
install(EXPORT zentorTargets NAMESPACE zentor:: DESTINATION ${package_dir})

configure_package_config_file(cmake/zentorConfig.cmake.in zentorConfig.cmake
  INSTALL_DESTINATION ${package_dir} PATH_VARS data_dir)
write_basic_package_version_file(zentorConfigVersion.cmake COMPATIBILITY SameMajorVersion)
install(FILES ${CMAKE_CURRENT_BINARY_DIR}/zentorConfig.cmake ${CMAKE_CURRENT_BINARY_DIR}/zentorConfigVersion.cmake
  DESTINATION ${package_dir})

# From the folder of zentor.pc, so that an installed tree may be moved.
file(RELATIVE_PATH prefix_from_pc ${CMAKE_INSTALL_FULL_LIBDIR}/pkgconfig ${CMAKE_INSTALL_PREFIX})
if(ZENTOR_SANITIZE)
  set(pc_definitions " -DZENTOR_SANITIZE")
endif()
configure_file(cmake/zentor.pc.in zentor.pc @ONLY)
install(FILES ${CMAKE_CURRENT_BINARY_DIR}/zentor.pc DESTINATION ${CMAKE_INSTALL_LIBDIR}/pkgconfig)
