# The ring libraries. A ring sees itself and the rings inside it. Sources are found by folder. The rings
# are linked whole: a class that registers itself is found by name although nothing refers to it.
# ring_of_FOLDER tells the library of a folder below src/.

function(qorv_ring name)
  cmake_parse_arguments(ring "" "INSIDE" "FOLDERS" ${ARGN})
  set(sources)
  foreach(folder IN LISTS ring_FOLDERS)
    set(ring_of_${folder} ${name} PARENT_SCOPE)
    file(GLOB_RECURSE found CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/${folder}/*.cpp)
    list(APPEND sources ${found})
  endforeach()
  if(NOT sources)
    file(WRITE ${CMAKE_BINARY_DIR}/${name}.cpp "")
    set(sources ${CMAKE_BINARY_DIR}/${name}.cpp)
  endif()
  add_library(${name} ${sources})
  target_include_directories(${name} PUBLIC ${CMAKE_SOURCE_DIR}/src)
  target_link_options(${name} PRIVATE -Wl,-z,defs)
  set_target_properties(${name} PROPERTIES DEFINE_SYMBOL "")  # a macro for each ring would need headers for each
  if(name IN_LIST QORV_PRECOMPILING)
    target_precompile_headers(${name} PRIVATE ${QORV_STANDARD_HEADERS})
  else()
    target_precompile_headers(${name} REUSE_FROM qorv_foundation)
  endif()
  if(ring_INSIDE)
    target_link_libraries(${name} PUBLIC $<LINK_LIBRARY:WHOLE_ARCHIVE,${ring_INSIDE}>)
  endif()
endfunction()

function(qorv_link_ring target ring)
  target_link_options(${target} PRIVATE -Wl,--no-as-needed)
  target_link_libraries(${target} PRIVATE $<LINK_LIBRARY:WHOLE_ARCHIVE,${ring}>)
endfunction()
