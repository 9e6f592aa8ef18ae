# One library a folder, with its tests, its benchmarks and its fuzz targets beside it.

# What nearly every file reads, read once: a target takes these by corvane_reuse_headers(target name).
function(corvane_shared_headers name)
  file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/${name}.cpp CONTENT "")
  add_library(${name} STATIC ${CMAKE_BINARY_DIR}/${name}.cpp)
  target_precompile_headers(${name} PRIVATE ${ARGN})
  # Without the old one: the compiler's cache would look at it in place of the headers that have changed.
  set(old CMakeFiles/${name}.dir/cmake_pch.hxx.gch)
  set_target_properties(${name} PROPERTIES CXX_COMPILER_LAUNCHER
    "${CMAKE_SOURCE_DIR}/cmake/remove_if_written;${old};${CMAKE_CXX_COMPILER_LAUNCHER}")
endfunction()

# Each file by itself gets none of our own headers this way: it must include them.
function(corvane_reuse_headers target name)
  if(NOT CORVANE_MERGE)
    set(name standard_headers)
  endif()
  target_precompile_headers(${target} REUSE_FROM ${name})
endfunction()

set(standard_headers
  <algorithm> <array> <charconv> <chrono> <cmath> <coroutine> <cstdint> <deque> <filesystem> <functional> <map>
  <memory> <optional> <ranges> <set> <span> <stdexcept> <string> <string_view> <unordered_map> <unordered_set>
  <utility> <variant> <vector>)
set(everyday_headers ${standard_headers}
  <engine/content/content.h> <engine/objects/component.h> <engine/objects/scene_object.h> <engine/time/clock.h>
  <engine/types/type_builder.h> <game/core/data/data_object.h> <game/core/messages/messaging.h>
  <game/core/services/singleton.h> <game/core/text/text.h>)
corvane_shared_headers(standard_headers ${standard_headers})
corvane_shared_headers(everyday_headers ${everyday_headers})
corvane_shared_headers(test_headers ${everyday_headers} <gmock/gmock.h> <gtest/gtest.h>)
target_compile_options(test_headers PRIVATE ${CORVANE_UNHURRIED})
target_link_libraries(test_headers PRIVATE GTest::gtest GTest::gmock)

# What every program links.
add_library(every_program INTERFACE)
if(CORVANE_SANITIZE)
  add_library(memory_checks OBJECT tests/memory_checks.cpp)
  target_sources(every_program INTERFACE $<TARGET_OBJECTS:memory_checks>)
endif()

# corvane_library(name folder uses...): all rooms below the folder but those that are libraries themselves, and
# tests/folder as one test program. It may include what it uses, and what that uses: tools/check_includes.py reads these
# lines. Nothing is made before corvane_make_libraries().
function(corvane_library name folder)
  set(corvane_client_driver_of_${name} ${corvane_client_driver} PARENT_SCOPE)
  set(corvane_libraries ${corvane_libraries} ${name} PARENT_SCOPE)
  set(corvane_folders ${corvane_folders} ${folder} PARENT_SCOPE)
  set(corvane_folder_of_${name} ${folder} PARENT_SCOPE)
  set(corvane_uses_of_${name} ${ARGN} PARENT_SCOPE)
endfunction()

# The files of top/folder whose names match, from the project's root.
function(corvane_files result top folder pattern)
  file(GLOB_RECURSE files CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR} ${top}${folder}/${pattern})
  foreach(other ${corvane_folders})
    if(other MATCHES "^${folder}/")
      list(FILTER files EXCLUDE REGEX "^${top}${other}/")
    endif()
  endforeach()
  set(${result} ${files} PARENT_SCOPE)
endfunction()

# Compiles a library's files as a few units, but for those in corvane_compiled_alone: each unit reads the same headers
# again. Units are written here and not by CMake, whose own name absolute paths: these are found in the compiler's cache
# from any folder.
function(corvane_merge_files list_name)
  if(NOT CORVANE_MERGE)
    return()
  endif()
  set(units)
  set(rooms)
  foreach(source ${${list_name}})
    if(source IN_LIST corvane_compiled_alone)
      list(APPEND units ${source})
      continue()
    endif()
    get_filename_component(room ${source} DIRECTORY)
    list(APPEND rooms ${room})
    list(APPEND files_of_${room} ${source})
  endforeach()
  list(REMOVE_DUPLICATES rooms)
  set(merged)
  foreach(room ${rooms})
    list(APPEND merged ${files_of_${room}})
  endforeach()
  corvane_make_units(units ${merged})
  set(${list_name} ${units} PARENT_SCOPE)
endfunction()

# One unit if the files are small enough, else those of each half: neighbouring rooms stay together, and a file that
# grows parts its own unit alone.
set(corvane_unit_size 90000)  # bytes, some 2,000 lines
function(corvane_make_units units_name)
  set(size 0)
  set(rooms)
  set(includes)
  foreach(source ${ARGN})
    file(SIZE ${CMAKE_SOURCE_DIR}/${source} bytes)
    math(EXPR size "${size} + ${bytes}")
    get_filename_component(room ${source} DIRECTORY)
    list(APPEND rooms ${room})
    string(APPEND includes "#include \"${source}\"\n")
  endforeach()
  list(LENGTH ARGN count)
  if(count EQUAL 0)
    return()
  endif()
  if(size LESS_EQUAL corvane_unit_size OR count EQUAL 1)
    list(GET ARGN 0 first)
    file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/units/${first} CONTENT "${includes}" @ONLY)
    set(${units_name} ${${units_name}} ${CMAKE_BINARY_DIR}/units/${first} PARENT_SCOPE)
    return()
  endif()

  list(REMOVE_DUPLICATES rooms)
  list(LENGTH rooms room_count)
  if(room_count EQUAL 1)
    math(EXPR middle "${count} / 2")
  else()
    math(EXPR middle "${room_count} / 2")
    list(GET rooms ${middle} room)
    list(TRANSFORM ARGN REPLACE "/[^/]*$" "" OUTPUT_VARIABLE folders)
    list(FIND folders ${room} middle)
  endif()
  list(SUBLIST ARGN 0 ${middle} left)
  list(SUBLIST ARGN ${middle} -1 right)
  corvane_make_units(${units_name} ${left})
  corvane_make_units(${units_name} ${right})
  set(${units_name} ${${units_name}} PARENT_SCOPE)
endfunction()

function(corvane_make_libraries)
  add_custom_target(benchmarks)
  add_custom_target(soaks)
  foreach(name ${corvane_libraries})
    set(folder ${corvane_folder_of_${name}})
    corvane_files(sources "" ${folder} *.cpp)
    corvane_make_tests(${name} ${folder})
    if(NOT sources)
      add_library(${name} INTERFACE)
      target_link_libraries(${name} INTERFACE ${corvane_uses_of_${name}})
      continue()
    endif()
    corvane_merge_files(sources)
    add_library(${name} STATIC ${sources})
    target_link_libraries(${name} PUBLIC ${corvane_uses_of_${name}})
    if(folder MATCHES "^game/")
      corvane_reuse_headers(${name} everyday_headers)
    else()
      corvane_reuse_headers(${name} standard_headers)
    endif()
  endforeach()
endfunction()

# Sets `driver` if one of the folder's tests includes something of the whole client. The others are linked without it.
function(corvane_find_client_driver library folder)
  set(driver ${corvane_client_driver_of_${library}})
  if(driver)
    corvane_files(files tests/ ${folder} *.*)
    foreach(file ${files})
      file(STRINGS ${file} includes REGEX "^#include \"(game/client|tests/game/client|tests/game/battleview)/")
      if(includes)
        set(driver ${driver} PARENT_SCOPE)
        return()
      endif()
    endforeach()
    set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${files})  # one may yet do so
  endif()
  set(driver PARENT_SCOPE)
endfunction()

# Tests that drive the whole client play whole matches: they run as several processes, side by side.
function(corvane_add_test library driver)
  if(NOT driver)
    add_test(NAME ${library} COMMAND test_${library})
    return()
  endif()
  set(shares 4)
  set(cost 100)
  if(library STREQUAL "client")
    set(shares 20)  # the journeys take longest: fewer of them meet in one process
    set(cost 150)
  endif()
  foreach(share RANGE 1 ${shares})
    math(EXPR index "${share} - 1")
    add_test(NAME ${library}_${share} COMMAND test_${library})
    set_tests_properties(${library}_${share} PROPERTIES
      ENVIRONMENT "GTEST_TOTAL_SHARDS=${shares};GTEST_SHARD_INDEX=${index}" COST ${cost})
  endforeach()
endfunction()

function(corvane_make_tests library folder)
  corvane_find_client_driver(${library} ${folder})
  corvane_files(tests tests/ ${folder} *_test.cpp)
  if(tests)
    corvane_merge_files(tests)
    add_executable(test_${library} ${tests})
    target_compile_options(test_${library} PRIVATE ${CORVANE_UNHURRIED})
    corvane_reuse_headers(test_${library} test_headers)
    target_link_libraries(test_${library} PRIVATE every_program ${library} ${driver}
      GTest::gtest GTest::gmock GTest::gtest_main)
    corvane_add_test(${library} "${driver}")
  endif()

  # NAME_benchmark.cpp, NAME_fuzz.cpp and NAME_soak.cpp: a program each. Benchmarks are built when asked for.
  corvane_files(sources tests/ ${folder} *.cpp)
  list(FILTER sources INCLUDE REGEX "_(benchmark|fuzz|soak).cpp$")
  foreach(source ${sources})
    get_filename_component(program ${source} NAME_WE)
    add_executable(${program} ${source})
    corvane_reuse_headers(${program} everyday_headers)
    target_link_libraries(${program} PRIVATE every_program ${library} ${driver})
    if(program MATCHES "_benchmark$")
      # Not by its imported target, whose definitions the shared headers were not compiled with.
      target_link_libraries(${program} PRIVATE $<LINK_ONLY:benchmark::benchmark_main>)
      set_target_properties(${program} PROPERTIES EXCLUDE_FROM_ALL ON)
      add_dependencies(benchmarks ${program})
    elseif(program MATCHES "_soak$")
      add_dependencies(soaks ${program})
    endif()
  endforeach()
endfunction()

# corvane_program(name uses...): the sources of apps/name.
function(corvane_program name)
  corvane_files(sources "" apps/${name} *.cpp)
  corvane_merge_files(sources)
  add_executable(${name} ${sources})
  corvane_reuse_headers(${name} everyday_headers)
  target_link_libraries(${name} PRIVATE every_program ${ARGN})
endfunction()
