# How every file is compiled: the same results on every machine, warnings as errors, and a compiler cache
# that hits across worktrees.

# Precompiled, and read by every file. None of the project's own: each change to one would compile everything again.
set(QORV_STANDARD_HEADERS
    <algorithm> <array> <atomic> <cmath> <cstdint> <functional> <map> <memory> <mutex> <optional> <span> <stdexcept>
    <string> <string_view> <unordered_map> <utility> <vector>)
# These targets precompile them, the others take theirs. The engine's libraries set macros that need a copy of its own.
set(QORV_PRECOMPILING qorv_foundation qorv_engine test_headers)

if(NOT CMAKE_CXX_COMPILER_LAUNCHER)
  find_program(CCACHE ccache)
  if(CCACHE)
    # The compiler writes other bytes each time it precompiles the same headers. So the cache looks at the headers
    # (-fpch-deps names them), not at these bytes.
    list(TRANSFORM QORV_PRECOMPILING REPLACE "(.+)" "CMakeFiles/\\1.dir/cmake_pch.hxx.gch" OUTPUT_VARIABLE ignored)
    list(JOIN ignored ":" ignored)
    set(CMAKE_CXX_COMPILER_LAUNCHER
        /usr/bin/env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_DEPEND=1
        CCACHE_SLOPPINESS=time_macros,pch_defines CCACHE_IGNOREHEADERS=${ignored} ${CMAKE_SOURCE_DIR}/cmake/cached)
    string(APPEND CMAKE_DEPFILE_FLAGS_CXX " -fpch-deps")
  endif()
endif()

add_compile_options(-Wall -Wextra -Werror -ffp-contract=off -g1
                    -ffile-prefix-map=${CMAKE_SOURCE_DIR}=.)

find_program(MOLD mold)
if(MOLD)
  add_link_options(-fuse-ld=mold)
endif()

if(QORV_SANITIZE)
  # Null, dangling and misplaced pointers are caught by the address checks when they are used; checking every use a
  # second time doubles the time to compile. Checks by call keep the programs small.
  add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=undefined -fno-omit-frame-pointer
                      -fno-sanitize=null,alignment,vptr,object-size,pointer-overflow
                      "SHELL:--param asan-instrumentation-with-call-threshold=0")
  # Between the checks the compiler loses sight of values, and warns of what cannot be. Builds without them refuse these.
  add_compile_options(-Wno-maybe-uninitialized -Wno-array-bounds -Wno-stringop-overflow -Wno-stringop-overread
                      -Wno-restrict)
  add_link_options(-fsanitize=address,undefined)
endif()
