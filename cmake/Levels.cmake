# Makes the level files of their drawn sources.
game_tool(levels levelio)

file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/assets/LevelSources/*)
list_files(${CMAKE_BINARY_DIR}/rendered/Levels.files ${sources})
add_custom_command(
    OUTPUT ${CMAKE_BINARY_DIR}/rendered/Levels.done
    COMMAND make_levels ${CMAKE_SOURCE_DIR}/assets/LevelSources ${GENERATED}/Levels
    COMMAND ${CMAKE_COMMAND} -E touch ${CMAKE_BINARY_DIR}/rendered/Levels.done
    DEPENDS make_levels ${sources} ${CMAKE_BINARY_DIR}/rendered/Levels.files
    COMMENT "Making the levels"
    VERBATIM)
add_custom_target(level_files DEPENDS ${CMAKE_BINARY_DIR}/rendered/Levels.done)
add_dependencies(assets level_files)
