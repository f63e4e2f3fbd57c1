# The headers of Standard.h, compiled once for all rooms. The compiler cache can't compare such files between build
# folders, so it looks at the checksum beside this one: that of the text and the flags that it comes from.
string(TOUPPER "${CMAKE_BUILD_TYPE}" build_type)
separate_arguments(flags UNIX_COMMAND "${CMAKE_CXX_FLAGS} ${CMAKE_CXX_FLAGS_${build_type}}")
get_directory_property(options COMPILE_OPTIONS)
get_directory_property(definitions COMPILE_DEFINITIONS)
list(TRANSFORM definitions PREPEND -D)
set(flags ${flags} ${options} ${definitions} -DFMT_SHARED -std=c++20)

set(header ${CMAKE_SOURCE_DIR}/cmake/Standard.h)
file(SHA256 ${header} text)
string(REPLACE "${CMAKE_SOURCE_DIR}" "" portable "${flags}")
string(SHA256 checksum "${text} ${portable} ${CMAKE_CXX_COMPILER_VERSION}")
file(GENERATE OUTPUT ${CMAKE_BINARY_DIR}/standard.pch.sum CONTENT "${checksum}")
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${header})

add_custom_command(OUTPUT standard.pch DEPENDS ${header} ${CMAKE_BINARY_DIR}/standard.pch.sum VERBATIM
  COMMAND ${CMAKE_CXX_COMPILER} ${flags} -fpch-instantiate-templates -x c++-header ${header} -o standard.pch)
add_custom_target(standard_headers DEPENDS standard.pch)

function(use_standard_headers target)
  target_compile_options(${target} PRIVATE -include-pch standard.pch)
  add_dependencies(${target} standard_headers)
endfunction()
