# Packs the content bundles of assets/Bundles and of the atlases drawn for them.
game_tool(bundles services)

set(BUNDLES ${CMAKE_SOURCE_DIR}/assets/Bundles)
set(DRAWN_BUNDLES ${CMAKE_BINARY_DIR}/rendered/Bundles)
file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${BUNDLES}/*)
list_files(${CMAKE_BINARY_DIR}/rendered/Bundles.files ${sources})

set(pictures ${sources})
list(FILTER pictures INCLUDE REGEX "\\.svg$")
draw_atlases(${BUNDLES} ${DRAWN_BUNDLES} drawn_bundles ${pictures})

# The days' scripts become graphs, which go into the bundles too, and texts. The tool checks them against map and cast.
game_tool(story minigames)
set(STORY ${CMAKE_BINARY_DIR}/rendered/Story)
file(GLOB scripts CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/assets/Story/*.txt)
add_custom_command(
    OUTPUT ${STORY}/texts.csv
    COMMAND make_story ${CMAKE_SOURCE_DIR}/assets ${GENERATED} ${DRAWN_BUNDLES} ${STORY}
    DEPENDS make_story ${scripts} ${sources} ${drawn} ${drawn_bundles} ${CMAKE_SOURCE_DIR}/assets/Sounds/Events.json
    COMMENT "Writing the story's graphs"
    VERBATIM)

add_custom_command(
    OUTPUT ${CMAKE_BINARY_DIR}/rendered/Bundles.done
    COMMAND make_bundles ${GENERATED} ${CMAKE_BINARY_DIR}/server ${BUNDLES} ${DRAWN_BUNDLES} ${STORY}/Bundles
    COMMAND ${CMAKE_COMMAND} -E touch ${CMAKE_BINARY_DIR}/rendered/Bundles.done
    DEPENDS make_bundles ${STORY}/texts.csv ${sources} ${drawn_bundles} ${CMAKE_BINARY_DIR}/rendered/Bundles.files
    COMMENT "Packing the content bundles"
    VERBATIM)
add_custom_target(bundle_files DEPENDS ${CMAKE_BINARY_DIR}/rendered/Bundles.done)
add_dependencies(assets bundle_files)
