# Creates one test program for each folder of tests/, linked only with its own ring. CTest starts a process for each
# test. bench/ becomes a single program.

find_package(GTest REQUIRED)
find_package(benchmark REQUIRED)
include(GoogleTest)

# Shared by tests of the model: towns, fights and players.
file(GLOB_RECURSE fixture_sources CONFIGURE_DEPENDS tests/simulation/Test*.cpp)
add_library(fixtures STATIC ${fixture_sources})
target_link_libraries(fixtures PUBLIC battle driver_servers GTest::gtest)
target_precompile_headers(fixtures REUSE_FROM qorv_foundation)

# A file with all headers of the client, compiled with tests/client. Detects duplicate class names and headers with
# missing includes.
set(client_headers)
foreach(folder client ui services store analytics tutorial cinematics console)
  file(GLOB_RECURSE found CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR}/src src/${folder}/*.h)
  list(APPEND client_headers ${found})
endforeach()
list(TRANSFORM client_headers REPLACE "(.+)" "#include \"\\1\"\n")
string(CONCAT client_headers ${client_headers})
file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/ClientHeaders.cpp CONTENT "${client_headers}")

# Shared by tests of the client: the game with a player, a town and screens.
file(GLOB_RECURSE screen_fixture_sources CONFIGURE_DEPENDS tests/client/Test*.cpp tests/ui/Test*.cpp)
list(FILTER screen_fixture_sources EXCLUDE REGEX "Test\\.cpp$")
add_library(screen_fixtures STATIC tests/support/TestScreens.cpp ${screen_fixture_sources})
target_link_libraries(screen_fixtures PUBLIC driver fixtures)
target_precompile_headers(screen_fixtures REUSE_FROM qorv_foundation)

# Precompiles the headers of all tests without depending on a ring, so that each test program waits only for its own
# ring. An executable, because precompiled headers can only be reused by the same kind of target.
file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/TestHeaders.cpp CONTENT "int main() {}\n")
add_executable(test_headers ${CMAKE_BINARY_DIR}/TestHeaders.cpp)
target_compile_options(test_headers PRIVATE -O0)
target_link_libraries(test_headers PRIVATE GTest::gmock GTest::gtest fmt::fmt)
target_precompile_headers(test_headers PRIVATE ${QORV_STANDARD_HEADERS} <fmt/format.h> <gmock/gmock.h> <gtest/gtest.h>)

file(GLOB test_folders CONFIGURE_DEPENDS LIST_DIRECTORIES true RELATIVE ${CMAKE_SOURCE_DIR}/tests tests/*)
foreach(folder IN LISTS test_folders)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS tests/${folder}/*.cpp)
  list(REMOVE_ITEM sources ${fixture_sources} ${screen_fixture_sources})
  if(folder STREQUAL "support" OR NOT sources)
    continue()
  endif()
  qorv_join(test_${folder} sources)
  if(folder STREQUAL "client")
    list(APPEND sources ${CMAKE_BINARY_DIR}/ClientHeaders.cpp)
  endif()
  set(ring qorv_client)
  if(ring_of_${folder})
    set(ring ${ring_of_${folder}})
  endif()
  add_executable(test_${folder} ${sources} tests/support/TestMain.cpp)
  target_compile_options(test_${folder} PRIVATE -O0)  # compiles twice as fast; does not affect the tested code
  target_precompile_headers(test_${folder} REUSE_FROM test_headers)
  qorv_link_ring(test_${folder} ${ring})
  target_link_libraries(test_${folder} PRIVATE GTest::gmock GTest::gtest OpenSSL::SSL listener)
  if(ring MATCHES "model|client")
    target_link_libraries(test_${folder} PRIVATE fixtures)
    target_sources(test_${folder} PRIVATE tests/support/TestManagers.cpp)
  endif()
  if(ring STREQUAL "qorv_client")
    target_link_libraries(test_${folder} PRIVATE screen_fixtures)
  endif()
  set(seconds 300) # several times as long as the longest test, because machines may be busy
  if(folder STREQUAL "server")
    set(seconds 600) # the server is a separate program, and verifies each fight in another process
    add_dependencies(test_server qorv_server)
  endif()
  if(folder STREQUAL "localisation")
    target_link_libraries(test_localisation PRIVATE texts)
  endif()
  gtest_discover_tests(test_${folder} WORKING_DIRECTORY ${CMAKE_SOURCE_DIR} DISCOVERY_MODE PRE_TEST
                       DISCOVERY_TIMEOUT 60
                       PROPERTIES TIMEOUT ${seconds})
endforeach()

# The tests of all situations in tests/server/Situations.cpp, for tools/monkey/pairs. Builds much faster than all of
# test_server.
set(pairs_sources BackKeyTest.cpp DisplayCheck.cpp Disturbances.cpp DisturbancesTest.cpp EventJourney.cpp
                  EveryPlaceTest.cpp FormerAccount.cpp Journey.cpp Situations.cpp)
list(TRANSFORM pairs_sources PREPEND tests/server/)
add_executable(pairs EXCLUDE_FROM_ALL ${pairs_sources} tests/support/TestMain.cpp)
target_compile_options(pairs PRIVATE -O0)
target_link_libraries(pairs PRIVATE screen_fixtures)
qorv_link_ring(pairs qorv_client)
add_dependencies(pairs qorv_server)

file(GLOB_RECURSE bench_sources CONFIGURE_DEPENDS bench/*.cpp)
if(bench_sources)
  qorv_join(bench bench_sources)
  add_executable(bench ${bench_sources})
  set_target_properties(bench PROPERTIES EXCLUDE_FROM_ALL ${QORV_SANITIZE})  # sanitizers distort the times
  qorv_link_ring(bench qorv_client)
  target_link_libraries(bench PRIVATE driver fixtures benchmark::benchmark)
  add_dependencies(bench qorv_server)
endif()
