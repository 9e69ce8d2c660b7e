# Precompiled headers that serve all working trees: their names are made of what they depend on.
if(DEFINED ENV{XDG_CACHE_HOME})
  set(folder $ENV{XDG_CACHE_HOME}/ink-client)
else()
  set(folder $ENV{HOME}/.cache/ink-client)
endif()
set(flags "${CMAKE_CXX_FLAGS} -std=c++20 -pthread -fpch-instantiate-templates")
separate_arguments(options UNIX_COMMAND "${flags}")
set(TESTS_OPTIONS -O0)
execute_process(COMMAND ${CMAKE_CXX_COMPILER} --version OUTPUT_VARIABLE compiler)
file(READ ${CMAKE_SOURCE_DIR}/src/pch.h GAME_TEXT)
set(SERVERS_TEXT "${GAME_TEXT}
#define ASIO_STANDALONE
#define ASIO_NO_DEPRECATED
#include <asio.hpp>
#define GTEST_HAS_PTHREAD 1
#include <gmock/gmock.h>
#include <gtest/gtest.h>
")
set(TESTS_TEXT "${SERVERS_TEXT}")
foreach(name GAME SERVERS TESTS)
  string(SHA1 key "${${name}_TEXT}${flags}${${name}_OPTIONS}${compiler}")
  string(SUBSTRING ${key} 0 16 key)
  set(${name}_PCH ${folder}/${key}.pch)
  if(NOT EXISTS ${${name}_PCH})
    string(RANDOM new)  # two working trees may build it at the same time
    file(WRITE ${folder}/${key}.h "${${name}_TEXT}")
    list(APPEND commands COMMAND ${CMAKE_CXX_COMPILER} ${options} ${${name}_OPTIONS} -Xclang -fno-pch-timestamp
                                 -x c++-header ${folder}/${key}.h -o ${folder}/${key}.${new})
    list(APPEND made ${folder}/${key})
    list(APPEND news ${new})
  endif()
endforeach()
if(commands)
  execute_process(${commands} COMMAND_ERROR_IS_FATAL ANY)  # side by side
  foreach(file new IN ZIP_LISTS made news)
    file(RENAME ${file}.${new} ${file}.pch)
  endforeach()
endif()

# What is compiled in this folder begins with it, in the place of what the folder above begins with.
macro(begin_with pch)
  get_directory_property(options COMPILE_OPTIONS)
  list(FILTER options EXCLUDE REGEX -include-pch)
  set_directory_properties(PROPERTIES COMPILE_OPTIONS "${options};SHELL:-Xclang -include-pch -Xclang ${pch}")
endmacro()
