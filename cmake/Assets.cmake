# Everything that the build makes of the authored content: atlases of the SVG pictures, fonts, rendered sounds.
# The program finds it in the folder "generated" of the build.
add_custom_target(assets)
set(GENERATED ${CMAKE_BINARY_DIR}/generated)
# Rendered pictures are kept for all builds of these sources.
set(PICTURES ${CMAKE_SOURCE_DIR}/build/pictures)

# asset_tool(NAME LIBRARIES...): a program of the build, from tools/NAME. It is always built to be fast.
# All but its Main.cpp is the library NAME_tool, which tests can use.
function(asset_tool name)
    file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tools/${name}/*.cpp)
    list(REMOVE_ITEM sources ${CMAKE_SOURCE_DIR}/tools/${name}/Main.cpp)
    add_library(${name}_tool STATIC ${sources})
    set_target_properties(${name}_tool PROPERTIES UNITY_BUILD ${VARDENNE_LARGE_UNITS})
    target_include_directories(${name}_tool INTERFACE ${CMAKE_SOURCE_DIR}/tools)
    target_link_libraries(${name}_tool PUBLIC ${ARGN})
    set(ASSET_TOOLS ${ASSET_TOOLS} ${name}_tool PARENT_SCOPE)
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

asset_tool(atlas PkgConfig::RSVG PkgConfig::ZIP)
# It fills canvases of megabytes, a fifth faster with these.
set(LARGE_MEMORY_PAGES GLIBC_TUNABLES=glibc.malloc.hugetlb=1)

# draw_atlases(FROM TO OUT PICTURES...): each folder of these pictures below FROM becomes an atlas at the same path below
# TO. OUT lists them.
function(draw_atlases from to out)
    set(folders ${ARGN})
    list(TRANSFORM folders REPLACE "/[^/]*$" "")
    list(REMOVE_DUPLICATES folders)
    set(drawn "")
    foreach(folder ${folders})
        set(files ${ARGN})
        list(FILTER files INCLUDE REGEX "^${folder}/[^/]*$")
        cmake_path(RELATIVE_PATH folder BASE_DIRECTORY ${from} OUTPUT_VARIABLE atlas)
        cmake_path(GET atlas PARENT_PATH parent)
        list_files(${CMAKE_BINARY_DIR}/rendered/lists/${atlas}.files ${files})
        add_custom_command(
            OUTPUT ${to}/${atlas}@1.json
            COMMAND ${CMAKE_COMMAND} -E env ${LARGE_MEMORY_PAGES}
                $<TARGET_FILE:atlas> ${CMAKE_SOURCE_DIR}/assets ${folder} ${to}/${parent} ${PICTURES}/${atlas}
            DEPENDS atlas ${files} ${CMAKE_BINARY_DIR}/rendered/lists/${atlas}.files
            DEPFILE ${PICTURES}/${atlas}/borrowed.d
            COMMENT "Drawing the atlas ${atlas}"
            VERBATIM)
        list(APPEND drawn ${to}/${atlas}@1.json)
    endforeach()
    set(${out} ${drawn} PARENT_SCOPE)

    # An atlas whose folder is gone must not be found any more.
    file(GLOB_RECURSE old ${to}/*@1.json)
    list(REMOVE_ITEM old ${drawn})
    foreach(file ${old})
        string(REGEX REPLACE "1\\.json$" "" atlas ${file})
        file(GLOB rest ${atlas}*)
        file(REMOVE ${rest})
    endforeach()
endfunction()

file(GLOB_RECURSE pictures CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/assets/Art/*.svg ${CMAKE_SOURCE_DIR}/assets/StartPictures/*.svg
    ${CMAKE_SOURCE_DIR}/assets/CharacterExpressions/*.svg ${CMAKE_SOURCE_DIR}/assets/Gemvale/Gizmos/*.svg)
draw_atlases(${CMAKE_SOURCE_DIR}/assets ${GENERATED} drawn ${pictures})
add_custom_target(atlases DEPENDS ${drawn})
add_dependencies(assets atlases)

foreach(weight Bold Medium)
    set(font Quicksand-${weight}.ttf)
    add_custom_command(
        OUTPUT ${GENERATED}/Fonts/${font}
        COMMAND ${CMAKE_COMMAND} -E copy /usr/share/fonts/truetype/quicksand/${font} ${GENERATED}/Fonts/${font}
        VERBATIM)
    list(APPEND fonts ${GENERATED}/Fonts/${font})
endforeach()
add_custom_target(fonts DEPENDS ${fonts})
add_dependencies(assets fonts)

asset_tool(sound PkgConfig::VORBIS)
file(GLOB sounds CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/assets/Sounds/*.json)
list_files(${CMAKE_BINARY_DIR}/rendered/Sounds.files ${sounds})
add_custom_command(
    OUTPUT ${CMAKE_BINARY_DIR}/rendered/Sounds.done
    COMMAND sound ${CMAKE_SOURCE_DIR}/assets/Sounds ${GENERATED}/Sounds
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
