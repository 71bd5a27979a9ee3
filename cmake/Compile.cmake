# Compiler settings for all files: identical results on every machine, and a compiler cache that is shared between
# worktrees.

# Precompiled for every file. Contains no headers of the project, because a change to one of them would recompile
# everything.
set(QORV_STANDARD_HEADERS
    <algorithm> <array> <atomic> <cmath> <cstdint> <functional> <map> <memory> <mutex> <optional> <span> <stdexcept>
    <string> <string_view> <unordered_map> <utility> <vector>)
# These targets create their own precompiled headers, and all others reuse them. The engine needs its own because its
# libraries define macros.
set(QORV_PRECOMPILING qorv_foundation qorv_engine test_headers)

if(NOT CMAKE_CXX_COMPILER_LAUNCHER)
  find_program(CCACHE ccache)
  if(CCACHE)
    # Precompiling the same headers gives a different file each time. Therefore the cache ignores that file and compares
    # the headers themselves, which -fpch-deps lists.
    list(TRANSFORM QORV_PRECOMPILING REPLACE "(.+)" "CMakeFiles/\\1.dir/cmake_pch.hxx.gch" OUTPUT_VARIABLE ignored)
    list(JOIN ignored ":" ignored)
    set(CMAKE_CXX_COMPILER_LAUNCHER
        /usr/bin/env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_DEPEND=1
        CCACHE_SLOPPINESS=time_macros,pch_defines CCACHE_IGNOREHEADERS=${ignored} ${CMAKE_SOURCE_DIR}/cmake/cached)
    string(APPEND CMAKE_DEPFILE_FLAGS_CXX " -fpch-deps")
  endif()
endif()

# Line numbers are enough for stacks. With all variables, the test programs would be several times as large.
set(QORV_DEBUG_INFO -g1 CACHE STRING "Debug information: -g1 for line numbers, -g for variables, too")
add_compile_options(-Wall -Wextra -ffp-contract=off ${QORV_DEBUG_INFO} -ffile-prefix-map=${CMAKE_SOURCE_DIR}=.)

find_program(LLD ld.lld)
if(LLD)
  add_link_options(-fuse-ld=lld)
endif()

if(QORV_SANITIZE)
  # Invalid pointers are already detected by the address sanitizer when they are used. Checking each use a second time
  # would double the compile time. Checks by function call keep the programs small.
  add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=undefined -fno-omit-frame-pointer
                      -fno-sanitize=null,alignment,vptr,object-size,pointer-overflow
                      "SHELL:--param asan-instrumentation-with-call-threshold=0")
  # The inserted checks cause false warnings. .ci/run detects real ones, because it also builds without sanitizers.
  add_compile_options(-Wno-maybe-uninitialized -Wno-array-bounds -Wno-stringop-overflow -Wno-stringop-overread
                      -Wno-restrict)
  add_link_options(-fsanitize=address,undefined)
endif()
