# The headers of Standard.h, compiled once for all rooms and once for their tests, which aren't optimised, and anew when any
# header below them has changed, such as with an update of the system. The compiler cache can't compare such files between
# build folders, so it looks at the checksum beside each: that of all the text and the flags that it comes from.
string(TOUPPER "${CMAKE_BUILD_TYPE}" build_type)
separate_arguments(flags UNIX_COMMAND "${CMAKE_CXX_FLAGS} ${CMAKE_CXX_FLAGS_${build_type}}")
get_directory_property(options COMPILE_OPTIONS)
get_directory_property(definitions COMPILE_DEFINITIONS)
list(TRANSFORM definitions PREPEND -D)
set(header ${CMAKE_SOURCE_DIR}/cmake/Standard.h)

function(precompile name)
  set(flags ${flags} ${options} ${definitions} -DFMT_SHARED -std=c++20 ${ARGN})
  string(REPLACE "${CMAKE_SOURCE_DIR}" "" portable "${flags}")
  file(GENERATE OUTPUT ${CMAKE_BINARY_DIR}/${name}.pch.flags CONTENT "${portable} ${CMAKE_CXX_COMPILER_VERSION}")
  string(REPLACE ";" " " words "${CMAKE_CXX_COMPILER};${flags}")
  add_custom_command(OUTPUT ${name}.pch ${name}.pch.sum DEPENDS ${CMAKE_BINARY_DIR}/${name}.pch.flags
    DEPFILE ${name}.pch.d VERBATIM
    COMMAND ${CMAKE_CXX_COMPILER} ${flags} -fpch-instantiate-templates -x c++-header ${header} -o ${name}.pch
            -MD -MT ${name}.pch -MF ${name}.pch.d
    COMMAND sh -c "{ cat ${name}.pch.flags; ${words} -w -x c++ -E -P -dD - <${header}; } | sha256sum >${name}.pch.sum")
  add_custom_target(${name}_headers DEPENDS ${name}.pch)
endfunction()

precompile(standard)
precompile(tests -O0)

function(use_precompiled target name)
  target_compile_options(${target} PRIVATE -include-pch ${name}.pch ${ARGN})
  add_dependencies(${target} ${name}_headers)
endfunction()
