# Precompiled headers that serve all working trees: their names are made of what they depend on.
if(DEFINED ENV{XDG_CACHE_HOME})
  set(pch_folder $ENV{XDG_CACHE_HOME}/ink-client)
else()
  set(pch_folder $ENV{HOME}/.cache/ink-client)
endif()
execute_process(COMMAND ${CMAKE_CXX_COMPILER} --version OUTPUT_VARIABLE compiler_text)

# What is compiled in this folder and below it begins with src/pch.h and `more` lines.
macro(precompile more)
  file(READ ${CMAKE_SOURCE_DIR}/src/pch.h pch_text)
  string(APPEND pch_text "${more}")
  set(pch_flags "${CMAKE_CXX_FLAGS} -std=c++20 -pthread -fpch-instantiate-templates")
  string(SHA1 pch_key "${pch_text}${pch_flags}${compiler_text}")
  string(SUBSTRING ${pch_key} 0 16 pch_key)
  set(pch_file ${pch_folder}/${pch_key}.pch)
  if(NOT EXISTS ${pch_file})
    string(RANDOM pch_new)  # two working trees may build it at the same time
    file(WRITE ${pch_folder}/${pch_key}.h "${pch_text}")
    separate_arguments(pch_options UNIX_COMMAND "${pch_flags}")
    execute_process(
      COMMAND ${CMAKE_CXX_COMPILER} ${pch_options} -Xclang -fno-pch-timestamp
              -x c++-header ${pch_folder}/${pch_key}.h -o ${pch_file}.${pch_new}
      COMMAND_ERROR_IS_FATAL ANY)
    file(RENAME ${pch_file}.${pch_new} ${pch_file})
  endif()
  add_compile_options("SHELL:-Xclang -include-pch -Xclang ${pch_file}")  # the last one counts
endmacro()
