# Everything that the build makes of the authored content: atlases of the SVG pictures, fonts, rendered sounds.
# The program finds it in the folder "content" of the build.
add_custom_target(assets)
set(CONTENT ${CMAKE_BINARY_DIR}/content)
# Rendered pictures are kept for all builds of these sources.
set(PICTURES ${CMAKE_SOURCE_DIR}/build/pictures)

# asset_tool(NAME LIBRARIES...): a program of the build, from tools/NAME. It is always built to be fast.
# All but its Main.cpp is the library NAME_tool, which tests can use.
function(asset_tool name)
    file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tools/${name}/*.cpp)
    list(REMOVE_ITEM sources ${CMAKE_SOURCE_DIR}/tools/${name}/Main.cpp)
    add_library(${name}_tool STATIC ${sources})
    target_include_directories(${name}_tool INTERFACE ${CMAKE_SOURCE_DIR}/tools)
    target_link_libraries(${name}_tool PUBLIC ${ARGN})
    add_executable(${name} ${CMAKE_SOURCE_DIR}/tools/${name}/Main.cpp)
    target_link_libraries(${name} PRIVATE ${name}_tool)
    set_target_properties(${name}_tool ${name} PROPERTIES COMPILE_OPTIONS "-O2;-Wall;-Wextra;-Werror;-Wno-missing-field-initializers")
    set_target_properties(${name} PROPERTIES LINK_OPTIONS "-fuse-ld=lld" RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/tools)
endfunction()

# A removed file changes no time stamp, so each folder's list of files is kept in a file of its own.
function(list_files output)
    list(JOIN ARGN "\n" names)
    file(CONFIGURE OUTPUT ${output} CONTENT "${names}\n" @ONLY)
endfunction()

asset_tool(atlas PkgConfig::RSVG)
file(GLOB pictures CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/assets/Art/*/*.svg
    ${CMAKE_SOURCE_DIR}/assets/CharacterExpressions/*/*.svg)
set(atlases "")
foreach(picture ${pictures})
    cmake_path(GET picture PARENT_PATH folder)
    list(APPEND atlases ${folder})
endforeach()
list(REMOVE_DUPLICATES atlases)
foreach(folder ${atlases})
    cmake_path(GET folder FILENAME atlas)
    cmake_path(GET folder PARENT_PATH parent)
    cmake_path(GET parent FILENAME kind)
    set(files ${pictures})
    list(FILTER files INCLUDE REGEX "/${atlas}/[^/]*$")
    list_files(${CMAKE_BINARY_DIR}/rendered/${atlas}.files ${files})
    add_custom_command(
        OUTPUT ${CONTENT}/${kind}/${atlas}@1.json ${CONTENT}/${kind}/${atlas}@2.json
        COMMAND atlas ${folder} ${CONTENT}/${kind} ${PICTURES}
        DEPENDS atlas ${files} ${CMAKE_BINARY_DIR}/rendered/${atlas}.files
        COMMENT "Drawing the atlas ${atlas}"
        VERBATIM)
    add_custom_target(atlas_${atlas} DEPENDS ${CONTENT}/${kind}/${atlas}@1.json)
    add_dependencies(assets atlas_${atlas})
endforeach()

# An atlas whose folder is gone must not be found any more.
file(GLOB drawn ${CONTENT}/Art/*@*)
foreach(file ${drawn})
    string(REGEX REPLACE ".*/(.*)@.*" "\\1" atlas ${file})
    if(NOT TARGET atlas_${atlas})
        file(REMOVE ${file})
    endif()
endforeach()

foreach(weight Bold Medium)
    set(font Quicksand-${weight}.ttf)
    add_custom_command(
        OUTPUT ${CONTENT}/Fonts/${font}
        COMMAND ${CMAKE_COMMAND} -E copy /usr/share/fonts/truetype/quicksand/${font} ${CONTENT}/Fonts/${font}
        VERBATIM)
    list(APPEND fonts ${CONTENT}/Fonts/${font})
endforeach()
add_custom_target(fonts DEPENDS ${fonts})
add_dependencies(assets fonts)

asset_tool(sound PkgConfig::VORBIS)
file(GLOB sounds CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/assets/Sounds/*.json)
list_files(${CMAKE_BINARY_DIR}/rendered/Sounds.files ${sounds})
add_custom_command(
    OUTPUT ${CMAKE_BINARY_DIR}/rendered/Sounds.done
    COMMAND sound ${CMAKE_SOURCE_DIR}/assets/Sounds ${CONTENT}/Sounds
    COMMAND ${CMAKE_COMMAND} -E touch ${CMAKE_BINARY_DIR}/rendered/Sounds.done
    DEPENDS sound ${sounds} ${CMAKE_BINARY_DIR}/rendered/Sounds.files
    COMMENT "Rendering sounds"
    VERBATIM)
add_custom_target(sounds DEPENDS ${CMAKE_BINARY_DIR}/rendered/Sounds.done)
add_dependencies(assets sounds)

# The program looks for what people have written beside itself too.
if(IS_DIRECTORY ${CMAKE_BINARY_DIR}/assets AND NOT IS_SYMLINK ${CMAKE_BINARY_DIR}/assets)
    file(REMOVE_RECURSE ${CMAKE_BINARY_DIR}/assets)  # older builds kept rendered pictures there
endif()
file(CREATE_LINK ${CMAKE_SOURCE_DIR}/assets ${CMAKE_BINARY_DIR}/assets SYMBOLIC)
