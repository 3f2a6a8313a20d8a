# Makes a library of each layer in the table src/layers.txt.

set(LAYERS_FILE ${CMAKE_SOURCE_DIR}/src/layers.txt)
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${LAYERS_FILE})

# precompile(NAME HEADERS...): adds a library whose precompiled headers other libraries reuse. The bytes of a
# precompiled header differ after each compilation. So the compiler's cache compares a digest of the headers'
# text instead, which is in the file .gch.sum.
function(precompile name)
  add_library(${name} OBJECT ${CMAKE_SOURCE_DIR}/cmake/precompiled.cpp)
  target_precompile_headers(${name} PRIVATE ${ARGN})
  set(folder ${CMAKE_CURRENT_BINARY_DIR}/CMakeFiles/${name}.dir)
  list(TRANSFORM ARGN PREPEND "#include ")
  list(JOIN ARGN "\n" text)
  file(WRITE ${folder}/digest.cpp "${text}\n")
  execute_process(COMMAND ${CMAKE_CXX_COMPILER} -std=c++20 -E -P -dD ${folder}/digest.cpp
                  OUTPUT_VARIABLE text COMMAND_ERROR_IS_FATAL ANY)
  string(SHA256 digest "${text}")
  file(CONFIGURE OUTPUT ${folder}/cmake_pch.hxx.gch.sum CONTENT "${digest}")
endfunction()

# Standard headers that most files use, compiled once.
set(STANDARD_HEADERS <algorithm> <cstdint> <functional> <memory> <optional> <span> <string>
                     <string_view> <unordered_map> <utility> <vector>)
precompile(precompiled ${STANDARD_HEADERS})

# add_layer(NAME [SOURCES...]): adds the library of a layer and links the layers that its row in
# src/layers.txt allows.
function(add_layer name)
  add_library(${name} ${LAYER_KIND} ${ARGN})
  target_compile_options(${name} PRIVATE ${OWN_WARNINGS})
  target_include_directories(${name} PUBLIC ${CMAKE_SOURCE_DIR}/src)
  target_link_libraries(${name} PUBLIC ${LAYER_${name}_MAY_INCLUDE})
  target_precompile_headers(${name} REUSE_FROM precompiled)
endfunction()

# target_link_layers(TARGET LAYERS...): links the layers and all layers below them. Object libraries pass on
# their settings but not their objects, so a program links the objects of every layer itself. This way,
# classes that register themselves are never dropped.
function(target_link_layers target)
  set(wanted ${ARGN})
  foreach(layer IN LISTS ARGN)
    list(APPEND wanted ${LAYER_${layer}_MAY_INCLUDE})
  endforeach()
  list(REMOVE_DUPLICATES wanted)
  foreach(layer IN LISTS wanted)
    if(TARGET ${layer})
      target_link_libraries(${target} PRIVATE ${layer})
    endif()
  endforeach()
endfunction()

# glob_layer(RESULT ROOT FOLDER): sets RESULT to the sources in a layer's folder below ROOT, without those of
# the layers inside that folder.
function(glob_layer result root folder)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${root}/${folder}/*.cpp)
  file(STRINGS ${LAYERS_FILE} inner REGEX "^${folder}/")
  foreach(row IN LISTS inner)
    string(REGEX MATCH "^[^ ]+" inner_folder "${row}")
    list(FILTER sources EXCLUDE REGEX "^${root}/${inner_folder}/")
  endforeach()
  set(${result} ${sources} PARENT_SCOPE)
endfunction()

macro(add_layers)
  file(STRINGS ${LAYERS_FILE} rows REGEX "^[a-z]")
  foreach(row IN LISTS rows)
    string(REGEX MATCHALL "[^ ]+" columns "${row}")
    list(POP_FRONT columns folder layer)
    set(LAYER_${layer}_FOLDER ${folder})
    set(LAYER_${layer}_MAY_INCLUDE "")
    foreach(below IN LISTS columns)
      if(below MATCHES "^(.+)\\+$")
        set(below ${CMAKE_MATCH_1})
        list(APPEND LAYER_${layer}_MAY_INCLUDE ${LAYER_${below}_MAY_INCLUDE})
      endif()
      if(TARGET ${below})
        list(APPEND LAYER_${layer}_MAY_INCLUDE ${below})
      endif()
    endforeach()
    list(REMOVE_DUPLICATES LAYER_${layer}_MAY_INCLUDE)
    set(layer_source_dir ${CMAKE_SOURCE_DIR}/src/${folder})
    if(EXISTS ${layer_source_dir}/CMakeLists.txt)
      add_subdirectory(${layer_source_dir})
    else()
      glob_layer(layer_sources ${CMAKE_SOURCE_DIR}/src ${folder})
      list(FILTER layer_sources EXCLUDE REGEX "/main\\.cpp$")
      if(layer_sources)
        add_layer(${layer} ${layer_sources})
      endif()
    endif()
    list(APPEND LAYERS ${layer})
  endforeach()
endmacro()
