# g++ 12 miscompiles coroutines that wait inside conditions, so the game is built with clang alone. The set-up names the
# one that it has installed; whoever builds by hand gets the newest that has its linker beside it.
if(NOT DEFINED CMAKE_CXX_COMPILER AND NOT DEFINED ENV{CXX})
  foreach(version RANGE 19 99)
    find_program(CLANG_${version} clang++-${version} NO_CACHE)
    find_program(LINKER_${version} ld.lld-${version} NO_CACHE)
    if(CLANG_${version} AND LINKER_${version})
      set(CMAKE_CXX_COMPILER ${CLANG_${version}} CACHE FILEPATH "The compiler" FORCE)
    endif()
  endforeach()
endif()
