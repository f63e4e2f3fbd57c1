# room(<name> [USES <rooms or targets>...] [PRIVATE <libraries>...])
#
# Makes a static library of all sources in the current folder (sub-folders that are rooms of their own excluded) and,
# where tests are built, one test program <name>_tests of its *_test.cpp files. What a room USES is all that it can
# include: each top folder of src/ is reachable only through its own include path, which comes with the link.
# main.cpp is left to a program of the folder. Benchmarks (*_bench.cpp) are built only when their target <name>_bench is
# asked for.
function(room name)
  cmake_parse_arguments(ARG "" "" "USES;PRIVATE" ${ARGN})
  file(GLOB sources CONFIGURE_DEPENDS *.cpp *.h)
  set(tests ${sources})
  set(benches ${sources})
  list(FILTER sources EXCLUDE REGEX "(_test|_bench|/main)\\.cpp$")
  list(FILTER tests INCLUDE REGEX "_test\\.cpp$")
  list(FILTER benches INCLUDE REGEX "_bench\\.cpp$")

  file(RELATIVE_PATH folder ${CMAKE_SOURCE_DIR}/src ${CMAKE_CURRENT_SOURCE_DIR})
  string(REGEX REPLACE "/.*" "" top ${folder})
  set(include ${CMAKE_BINARY_DIR}/include/${top})
  if(NOT EXISTS ${include}/${top})
    file(MAKE_DIRECTORY ${include})
    file(CREATE_LINK ${CMAKE_SOURCE_DIR}/src/${top} ${include}/${top} SYMBOLIC)
  endif()

  add_library(${name} STATIC ${sources})
  set_target_properties(${name} PROPERTIES LINKER_LANGUAGE CXX)
  target_include_directories(${name} PUBLIC ${include})
  target_link_libraries(${name} PUBLIC ${ARG_USES} PRIVATE ${ARG_PRIVATE})
  use_standard_headers(${name})

  if(TESTS AND tests)
    add_executable(${name}_tests ${tests})
    target_link_libraries(${name}_tests PRIVATE ${name} GTest::gtest GTest::gtest_main)
    use_standard_headers(${name}_tests)
    add_test(NAME ${name} COMMAND ${name}_tests WORKING_DIRECTORY ${CMAKE_BINARY_DIR})
  endif()
  if(benches)
    find_package(benchmark QUIET)
    if(benchmark_FOUND)
      add_executable(${name}_bench EXCLUDE_FROM_ALL ${benches})
      target_link_libraries(${name}_bench PRIVATE ${name} benchmark::benchmark_main)
    endif()
  endif()
endfunction()
