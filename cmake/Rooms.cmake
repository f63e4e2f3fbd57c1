# rooms(<folder>...)
#
# The rooms of a folder in their order: each uses rooms above it and none below. Planned ones may stand here before they
# are begun.
function(rooms)
  file(GLOB present CONFIGURE_DEPENDS RELATIVE ${CMAKE_CURRENT_SOURCE_DIR} */CMakeLists.txt)
  foreach(folder IN LISTS ARGN)
    if(${folder}/CMakeLists.txt IN_LIST present)
      list(REMOVE_ITEM present ${folder}/CMakeLists.txt)
      add_subdirectory(${folder})
    endif()
  endforeach()
  if(present)
    message(FATAL_ERROR "${CMAKE_CURRENT_LIST_FILE} doesn't tell the place of ${present}.")
  endif()
endfunction()

# room(<name> [USES <rooms or targets>...] [PRIVATE <libraries>...] [TESTS <libraries that only the tests use>...]
#      [TEST_PARTS <number>])
#
# Makes a static library of all sources in the current folder (sub-folders that are rooms of their own excluded) and,
# where tests are built, one test program <name>_tests of its *_test.cpp files. What a room USES is all that it may
# include; tools/layers tells of more.
# TEST_PARTS lets that many processes share the tests of a room whose program would run longer than all others.
# main.cpp is left to a program of the folder. Benchmarks (*_bench.cpp) are built only when their target <name>_bench is
# asked for.
function(room name)
  cmake_parse_arguments(ARG "" "TEST_PARTS" "USES;PRIVATE;TESTS" ${ARGN})
  file(GLOB sources CONFIGURE_DEPENDS *.cpp *.h)
  set(tests ${sources})
  set(benches ${sources})
  list(FILTER sources EXCLUDE REGEX "(_test|_bench|/main)\\.cpp$")
  list(FILTER tests INCLUDE REGEX "_test\\.cpp$")
  list(FILTER benches INCLUDE REGEX "_bench\\.cpp$")

  file(RELATIVE_PATH folder ${CMAKE_SOURCE_DIR}/src ${CMAKE_CURRENT_SOURCE_DIR})
  add_library(${name} STATIC ${sources})
  set_property(TARGET ${name} PROPERTY ROOM ${folder})
  set_target_properties(${name} PROPERTIES LINKER_LANGUAGE CXX)
  target_link_libraries(${name} PUBLIC ${ARG_USES} PRIVATE ${ARG_PRIVATE})
  use_precompiled(${name} standard)
  if(NOT folder MATCHES "^engine/")
    set_property(GLOBAL APPEND PROPERTY GAME_ROOMS ${folder})
  endif()

  if(TESTS AND tests)
    add_executable(${name}_tests ${tests})
    target_link_libraries(${name}_tests PRIVATE ${name} ${ARG_TESTS} GTest::gtest GTest::gtest_main)
    use_precompiled(${name}_tests tests -O0)
    knows_types(${name}_tests)
    if(ARG_TEST_PARTS)
      foreach(part RANGE 1 ${ARG_TEST_PARTS})
        math(EXPR index "${part} - 1")
        add_test(NAME ${name}_${part} COMMAND ${name}_tests WORKING_DIRECTORY ${CMAKE_BINARY_DIR})
        set_tests_properties(${name}_${part} PROPERTIES
          COST 100  # until a first run has measured it: the longest begin first
          ENVIRONMENT "GTEST_TOTAL_SHARDS=${ARG_TEST_PARTS};GTEST_SHARD_INDEX=${index}")
      endforeach()
    else()
      add_test(NAME ${name} COMMAND ${name}_tests WORKING_DIRECTORY ${CMAKE_BINARY_DIR})
    endif()
  endif()
  if(benches)
    find_package(benchmark QUIET)
    if(benchmark_FOUND)
      add_executable(${name}_bench EXCLUDE_FROM_ALL ${benches})
      # Some of the tests' libraries exist only where tests are built.
      list(TRANSFORM ARG_TESTS REPLACE "(.+)" "$<TARGET_NAME_IF_EXISTS:\\1>")
      target_link_libraries(${name}_bench PRIVATE ${name} ${ARG_TESTS} benchmark::benchmark_main)
      knows_types(${name}_bench)
    endif()
  endif()
endfunction()

# knows_types(<program>)
#
# For programs that use TestApp, which calls RegisterTypesOfRooms: makes that function, which lists the types of all rooms
# that the program links, in their order. A room has types when it has a Types.cpp; ui/views has RegisterUiViewsTypes there.
function(knows_types program)
  # Which rooms these are is known when all have been read.
  cmake_language(EVAL CODE "cmake_language(DEFER DIRECTORY [[${CMAKE_SOURCE_DIR}]] CALL register_types_of_rooms ${program})")
endfunction()

function(register_types_of_rooms program)
  linked_rooms(${program} folders)
  write_registration(${CMAKE_BINARY_DIR}/types/${program}.cpp engine::RegisterTypesOfRooms ${folders})
  target_sources(${program} PRIVATE ${CMAKE_BINARY_DIR}/types/${program}.cpp)
endfunction()

# tool(<program> <source> <room>)
#
# A program for developers, whose source is in tools/. It is built when a script there needs it, and by ./check, or it
# would break and nobody would notice.
function(tool program source room)
  add_executable(${program} ${CMAKE_SOURCE_DIR}/tools/${source})
  target_link_libraries(${program} PRIVATE ${room})
  knows_types(${program})
  if(NOT TESTS)
    set_target_properties(${program} PROPERTIES EXCLUDE_FROM_ALL TRUE)
  endif()
endfunction()

# The folders of the rooms that a target is made of: each after those that it uses.
function(linked_rooms target result)
  get_property(known GLOBAL PROPERTY LINKED_ROOMS_${target} SET)
  if(NOT known)
    set(folders "")
    get_target_property(libraries ${target} LINK_LIBRARIES)
    list(TRANSFORM libraries REPLACE "^\\$<TARGET_NAME_IF_EXISTS:(.*)>$" "\\1")
    foreach(library IN LISTS libraries)
      if(TARGET ${library})
        linked_rooms(${library} below)
        list(APPEND folders ${below})
      endif()
    endforeach()
    get_target_property(own ${target} ROOM)
    if(own)
      list(APPEND folders ${own})
    endif()
    list(REMOVE_DUPLICATES folders)
    set_property(GLOBAL PROPERTY LINKED_ROOMS_${target} "${folders}")
  endif()
  get_property(folders GLOBAL PROPERTY LINKED_ROOMS_${target})
  set(${result} ${folders} PARENT_SCOPE)
endfunction()

# Writes a source file with a function that registers the types of rooms.
function(write_registration file function)
  set(declarations "")
  set(calls "")
  foreach(folder IN LISTS ARGN)
    if(EXISTS ${CMAKE_SOURCE_DIR}/src/${folder}/Types.cpp)
      set(name "")
      set(namespace vantor)
      string(REGEX MATCHALL "[^/_]+" words ${folder})
      foreach(word IN LISTS words)
        if(word STREQUAL "engine")
          set(namespace engine)
          continue()
        endif()
        string(SUBSTRING ${word} 0 1 first)
        string(SUBSTRING ${word} 1 -1 rest)
        string(TOUPPER ${first} first)
        string(APPEND name ${first}${rest})
      endforeach()
      string(APPEND declarations "namespace ${namespace} { void Register${name}Types(); }\n")
      string(APPEND calls "  ${namespace}::Register${name}Types();\n")
    endif()
  endforeach()
  string(REGEX REPLACE "::.*" "" namespace ${function})
  string(REGEX REPLACE ".*::" "" name ${function})
  string(APPEND declarations "namespace ${namespace} { void ${name}(); }\n")
  file(CONFIGURE OUTPUT ${file} CONTENT "${declarations}\nvoid ${function}() {\n${calls}}\n")
endfunction()

# program_of_rooms(<target>)
#
# Links all rooms above the engine that exist by now, and makes the function RegisterTypes of app/Types.h, which lists the
# types of all of them.
function(program_of_rooms target)
  get_property(folders GLOBAL PROPERTY GAME_ROOMS)
  list(REMOVE_ITEM folders ${target})
  string(REPLACE "/" "_" rooms "${folders}")
  target_link_libraries(${target} PUBLIC ${rooms})
  write_registration(${CMAKE_CURRENT_BINARY_DIR}/RegisterTypes.cpp vantor::RegisterTypes ${folders})
  target_sources(${target} PRIVATE ${CMAKE_CURRENT_BINARY_DIR}/RegisterTypes.cpp)
endfunction()
