# Packs the content bundles of assets/Bundles and of the atlases drawn for them.
game_tool(bundles services Main.cpp ContentBuild.cpp)

set(BUNDLES ${CMAKE_SOURCE_DIR}/assets/Bundles)
set(DRAWN_BUNDLES ${CMAKE_BINARY_DIR}/rendered/Bundles)
file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${BUNDLES}/*)
list_files(${CMAKE_BINARY_DIR}/rendered/Bundles.files ${sources})

set(pictures ${sources})
list(FILTER pictures INCLUDE REGEX "\\.svg$")
set(folders "")
foreach(picture ${pictures})
    cmake_path(GET picture PARENT_PATH folder)
    list(APPEND folders ${folder})
endforeach()
list(REMOVE_DUPLICATES folders)
set(drawn "")
foreach(folder ${folders})
    set(files ${pictures})
    list(FILTER files INCLUDE REGEX "^${folder}/[^/]*$")
    cmake_path(RELATIVE_PATH folder BASE_DIRECTORY ${BUNDLES} OUTPUT_VARIABLE atlas)
    cmake_path(GET atlas PARENT_PATH parent)
    add_custom_command(
        OUTPUT ${DRAWN_BUNDLES}/${atlas}@1.json
        COMMAND atlas ${folder} ${DRAWN_BUNDLES}/${parent} ${PICTURES}/Bundles/${parent}
        DEPENDS atlas ${files} ${CMAKE_BINARY_DIR}/rendered/Bundles.files
        COMMENT "Drawing the atlas ${atlas}"
        VERBATIM)
    list(APPEND drawn ${DRAWN_BUNDLES}/${atlas}@1.json)
endforeach()

# An atlas whose folder is gone must not be packed any more.
file(GLOB_RECURSE old ${DRAWN_BUNDLES}/*@1.json)
list(REMOVE_ITEM old ${drawn})
foreach(file ${old})
    string(REGEX REPLACE "1\\.json$" "" atlas ${file})
    file(GLOB rest ${atlas}*)
    file(REMOVE ${rest})
endforeach()

add_custom_command(
    OUTPUT ${CMAKE_BINARY_DIR}/rendered/Bundles.done
    COMMAND bundles ${CONTENT} ${CMAKE_BINARY_DIR}/server ${BUNDLES} ${DRAWN_BUNDLES}
    COMMAND ${CMAKE_COMMAND} -E touch ${CMAKE_BINARY_DIR}/rendered/Bundles.done
    DEPENDS bundles ${sources} ${drawn} ${CMAKE_BINARY_DIR}/rendered/Bundles.files
    COMMENT "Packing the content bundles"
    VERBATIM)
add_custom_target(bundle_files DEPENDS ${CMAKE_BINARY_DIR}/rendered/Bundles.done)
add_dependencies(assets bundle_files)
