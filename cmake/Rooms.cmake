# Most of a compiler's time goes into headers that all files of a room read alike, so each room (a folder without its
# subfolders) is compiled as one file. CMake's own way to do that writes full paths, which other clones couldn't take
# from the cache.

# rooms(RESULT FILE...) answers a file for each room of the given sources.
function(rooms result)
  set(names)
  foreach(source ${ARGN})
    cmake_path(RELATIVE_PATH source BASE_DIRECTORY ${PROJECT_SOURCE_DIR})
    cmake_path(GET source PARENT_PATH room)
    string(MAKE_C_IDENTIFIER ${room} name)
    list(APPEND names ${name})
    string(APPEND text_${name} "#include \"${source}\"\n")
  endforeach()
  list(REMOVE_DUPLICATES names)
  foreach(name ${names})
    file(CONFIGURE OUTPUT rooms/${name}.cpp CONTENT "${text_${name}}" @ONLY)
  endforeach()
  list(TRANSFORM names REPLACE ".+" "${CMAKE_CURRENT_BINARY_DIR}/rooms/\\0.cpp")
  set_source_files_properties(${names} PROPERTIES INCLUDE_DIRECTORIES ${PROJECT_SOURCE_DIR})
  set(${result} ${names} PARENT_SCOPE)
endfunction()
