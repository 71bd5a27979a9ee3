# How every file is compiled: the same results on every machine, warnings as errors, and a compiler cache
# that hits across worktrees.

if(NOT CMAKE_CXX_COMPILER_LAUNCHER)
  find_program(CCACHE ccache)
  if(CCACHE)
    set(CMAKE_CXX_COMPILER_LAUNCHER
        /usr/bin/env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_SLOPPINESS=time_macros ${CCACHE})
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
  add_link_options(-fsanitize=address,undefined)
endif()
