# Copies of sources in which every method has a hook for patch scripts; `copies` names the list of them.
add_executable(hooks ${CMAKE_SOURCE_DIR}/tools/hooks/hooks.cpp)
target_compile_options(hooks PRIVATE -O2 -fno-sanitize=all)
target_link_options(hooks PRIVATE -fno-sanitize=all)

# The lists of includes name files as ninja does: nothing has to be started to translate them.
cmake_policy(SET CMP0116 OLD)
function(add_hooks copies)
  foreach(source ${ARGN})
    file(RELATIVE_PATH name ${CMAKE_SOURCE_DIR} ${source})
    set(copy ${CMAKE_BINARY_DIR}/hooked/${name})
    add_custom_command(OUTPUT ${copy} COMMAND hooks ${source} hooked/${name} ${CMAKE_SOURCE_DIR}/src DEPENDS ${source} hooks
                       DEPFILE ${copy}.d WORKING_DIRECTORY ${CMAKE_BINARY_DIR} COMMENT "Hooks for ${name}" VERBATIM)
    list(APPEND list ${copy})
  endforeach()
  set(${copies} ${list} PARENT_SCOPE)
endfunction()

# Scripts find what a class inherits: `source` names a file that tells each class's bases.
function(add_bases source)
  set(copy ${CMAKE_BINARY_DIR}/hooked/bases.cpp)
  file(GLOB_RECURSE headers CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/*.h)
  add_custom_command(OUTPUT ${copy} COMMAND hooks ${CMAKE_SOURCE_DIR}/src ${copy} DEPENDS ${headers} ${ARGN} hooks
                     COMMENT "Base classes" VERBATIM)
  set(${source} ${copy} PARENT_SCOPE)
endfunction()
