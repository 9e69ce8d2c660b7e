# One precompiled header for all working trees: its name is made of what it depends on.
file(READ ${CMAKE_SOURCE_DIR}/src/pch.h pch_text)
execute_process(COMMAND ${CMAKE_CXX_COMPILER} --version OUTPUT_VARIABLE compiler_text)
string(SHA1 pch_key "${pch_text}${CMAKE_CXX_FLAGS}${compiler_text}")
string(SUBSTRING ${pch_key} 0 16 pch_key)
if(DEFINED ENV{XDG_CACHE_HOME})
  set(pch_folder $ENV{XDG_CACHE_HOME}/ink-client)
else()
  set(pch_folder $ENV{HOME}/.cache/ink-client)
endif()
set(PCH_FILE ${pch_folder}/${pch_key}.pch)
set(PCH_FLAGS -std=c++20 -pthread)
if(NOT EXISTS ${PCH_FILE})
  file(MAKE_DIRECTORY ${pch_folder})
  string(RANDOM pch_new)  # two working trees may build it at the same time
  # The header is copied beside its result, so that no working tree owns it.
  configure_file(${CMAKE_SOURCE_DIR}/src/pch.h ${pch_folder}/${pch_key}.h COPYONLY)
  separate_arguments(pch_options UNIX_COMMAND "${CMAKE_CXX_FLAGS}")
  execute_process(
    COMMAND ${CMAKE_CXX_COMPILER} ${pch_options} ${PCH_FLAGS} -Xclang -fno-pch-timestamp
            -x c++-header ${pch_folder}/${pch_key}.h -o ${PCH_FILE}.${pch_new}
    COMMAND_ERROR_IS_FATAL ANY)
  file(RENAME ${PCH_FILE}.${pch_new} ${PCH_FILE})
endif()
