# What was compiled once, in any clone on this machine, is not compiled again.
find_program(CCACHE ccache)
if(CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_COMMAND} -E env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1
      CCACHE_SLOPPINESS=pch_defines,time_macros CCACHE_PCH_EXTSUM=1 ${CCACHE})
endif()
# Without the header's full path, which CMake would add for editors' sake.
set(CMAKE_CXX_COMPILE_OPTIONS_USE_PCH -Xclang -include-pch -Xclang <PCH_FILE>)
# Programs know their sources as src/..., seen from the project's folder, wherever that is.
add_compile_options(-ffile-prefix-map=../../= -ffile-compilation-dir=.)

# Precompiles headers for a target; others take them over with target_precompile_headers(... REUSE_FROM ...).
# A precompiled header holds the paths of its clone, so ccache compares the sum of its text, written here, instead.
# That sum is made when the build is configured: only headers from outside the project may be in it.
function(precompile target)
  set(list ${CMAKE_SOURCE_DIR}/src/engine/core/Precompiled.h)
  target_precompile_headers(${target} PRIVATE ${list} ${ARGN})

  file(STRINGS ${list} own REGEX "#include \"")
  if(own)
    message(FATAL_ERROR "Precompiled.h may only include headers from outside the project, not: ${own}")
  endif()
  set_property(DIRECTORY ${CMAKE_SOURCE_DIR} APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${list})

  set(directory ${CMAKE_CURRENT_BINARY_DIR}/CMakeFiles/${target}.dir)
  list(TRANSFORM ARGN PREPEND "#include " OUTPUT_VARIABLE others)
  list(JOIN others "\n" others)
  file(WRITE ${directory}/headers.cpp "#include \"${list}\"\n${others}\n")
  execute_process(COMMAND ${CMAKE_CXX_COMPILER} -std=c++20 -E -P -dD ${directory}/headers.cpp
                  OUTPUT_VARIABLE text COMMAND_ERROR_IS_FATAL ANY)
  string(SHA256 sum "${text}")
  file(WRITE ${directory}/cmake_pch.hxx.pch.sum ${sum})
endfunction()
