# One library a folder, with its tests, its benchmarks and its fuzz targets beside it.

# What the standard library costs to read, paid once.
file(WRITE ${CMAKE_BINARY_DIR}/standard_library.cpp "")
add_library(standard_library STATIC ${CMAKE_BINARY_DIR}/standard_library.cpp)
target_precompile_headers(standard_library PRIVATE
  <algorithm> <array> <cmath> <coroutine> <cstdint> <functional> <map> <memory> <optional>
  <span> <stdexcept> <string> <string_view> <unordered_map> <utility> <variant> <vector>)

# corvane_library(name folder uses...): the folder's sources, and those of tests/folder as one test program.
# A folder without sources is left out. engine/ is one library with rooms, the others are flat.
function(corvane_library name folder)
  set(glob GLOB)
  if(folder STREQUAL "engine")
    set(glob GLOB_RECURSE)
  endif()
  file(${glob} sources CONFIGURE_DEPENDS ${folder}/*.cpp)
  if(sources)
    add_library(${name} STATIC ${sources})
    target_precompile_headers(${name} REUSE_FROM standard_library)
  else()
    add_library(${name} INTERFACE)
  endif()
  foreach(used ${ARGN})
    if(sources)
      target_link_libraries(${name} PUBLIC ${used})
    else()
      target_link_libraries(${name} INTERFACE ${used})
    endif()
  endforeach()

  file(${glob} tests CONFIGURE_DEPENDS tests/${folder}/*_test.cpp)
  if(tests)
    add_executable(test_${name} ${tests})
    target_precompile_headers(test_${name} REUSE_FROM standard_library)
    target_link_libraries(test_${name} PRIVATE ${name} GTest::gtest GTest::gmock GTest::gtest_main)
    add_test(NAME ${name} COMMAND test_${name})
  endif()
  corvane_side_programs(${name} ${folder} benchmark benchmark::benchmark_main)
  corvane_side_programs(${name} ${folder} fuzz "")
  corvane_side_programs(${name} ${folder} soak "")
endfunction()

# tests/folder/NAME_benchmark.cpp, NAME_fuzz.cpp and NAME_soak.cpp: a program each, run by hand.
function(corvane_side_programs library folder kind runner)
  file(GLOB sources CONFIGURE_DEPENDS tests/${folder}/*_${kind}.cpp)
  foreach(source ${sources})
    get_filename_component(program ${source} NAME_WE)
    add_executable(${program} ${source})
    target_link_libraries(${program} PRIVATE ${library} ${runner})
  endforeach()
endfunction()

# apps/NAME/*.cpp: a program each.
function(corvane_programs)
  file(GLOB folders CONFIGURE_DEPENDS LIST_DIRECTORIES true apps/*)
  foreach(folder ${folders})
    get_filename_component(program ${folder} NAME)
    file(GLOB sources CONFIGURE_DEPENDS ${folder}/*.cpp)
    if(sources)
      add_executable(${program} ${sources})
      target_link_libraries(${program} PRIVATE ai)
    endif()
  endforeach()
endfunction()
