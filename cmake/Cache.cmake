# What was compiled once, in any clone on this machine, is not compiled again.
find_program(CCACHE ccache)
if(CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_COMMAND} -E env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1
      CCACHE_SLOPPINESS=pch_defines,time_macros CCACHE_PCH_EXTSUM=1 CCACHE_DEPEND=1
      CCACHE_IGNOREOPTIONS=-Wno-error=* ${CCACHE})
endif()
# Without the header's full path, which CMake would add for editors' sake.
set(CMAKE_CXX_COMPILE_OPTIONS_USE_PCH -Xclang -include-pch -Xclang <PCH_FILE>)
# Programs know their sources as src/..., seen from the project's folder, wherever that is.
add_compile_options(-ffile-prefix-map=../../= -ffile-prefix-map=${CMAKE_SOURCE_DIR}/= -ffile-compilation-dir=.)

# precompile(NAME HEADER LIBRARY...) precompiles a header; targets take it over with use_precompiled(TARGET NAME).
# The result holds the paths of its clone, so it is never cached, and ccache is given a "sum" to compare in its place.
# That needs to say nothing: ccache also compares each file that the header includes.
function(precompile name header)
  file(CONFIGURE OUTPUT ${name}.cpp CONTENT "")
  add_library(${name} OBJECT ${CMAKE_CURRENT_BINARY_DIR}/${name}.cpp)
  set_target_properties(${name} PROPERTIES CXX_COMPILER_LAUNCHER "")
  target_include_directories(${name} PRIVATE . ${PROJECT_SOURCE_DIR}/src)
  target_link_libraries(${name} PRIVATE ${ARGN})
  target_precompile_headers(${name} PRIVATE <${header}>)
  file(CONFIGURE OUTPUT CMakeFiles/${name}.dir/cmake_pch.hxx.pch.sum CONTENT ${name})
  set_source_files_properties(${CMAKE_CURRENT_BINARY_DIR}/CMakeFiles/${name}.dir/cmake_pch.hxx.cxx
                              PROPERTIES OBJECT_DEPENDS ${CMAKE_BINARY_DIR}/system-headers)
endfunction()

function(use_precompiled target name)
  target_precompile_headers(${target} REUSE_FROM ${name})
endfunction()

# After an update of the system's headers the compiler refuses what was precompiled from the old ones. They keep the
# dates of their packages, so they look older than that; only their folders tell that they are new.
file(GLOB folders /usr/include /usr/include/linux /usr/include/asm-generic /usr/include/c++ /usr/include/c++/*
     /usr/include/gtest /usr/lib/llvm-*/lib/clang/*/include)
string(TIMESTAMP now %s UTC)
foreach(folder ${folders})
  file(TIMESTAMP ${folder} time %s UTC)
  # One that came while the clock was ahead would have each build prepared anew without end, until that time has come.
  if(NOT time GREATER now)
    set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${folder})
  endif()
  string(APPEND times "${folder} ${time}\n")
endforeach()
file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/system-headers CONTENT "${times}" @ONLY)
