# Makes the level files of their drawn sources. The tool writes them through the game's own records, so it needs the rooms
# up to that of level files.
list(FIND ROOMS levelio place)
math(EXPR count "${place} + 1")
list(SUBLIST ROOMS 0 ${count} seen)
add_executable(levels ${CMAKE_SOURCE_DIR}/tools/levels/Main.cpp ${CMAKE_SOURCE_DIR}/tools/levels/LevelSource.cpp)
target_include_directories(levels PRIVATE ${CMAKE_SOURCE_DIR}/tools)
target_link_libraries(levels PRIVATE ${seen})
target_precompile_headers(levels REUSE_FROM engine)
set_target_properties(levels PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/tools)

file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/assets/LevelSources/*)
list_files(${CMAKE_BINARY_DIR}/rendered/Levels.files ${sources})
add_custom_command(
    OUTPUT ${CMAKE_BINARY_DIR}/rendered/Levels.done
    COMMAND levels ${CMAKE_SOURCE_DIR}/assets/LevelSources ${CONTENT}/Levels
    COMMAND ${CMAKE_COMMAND} -E touch ${CMAKE_BINARY_DIR}/rendered/Levels.done
    DEPENDS levels ${sources} ${CMAKE_BINARY_DIR}/rendered/Levels.files
    COMMENT "Making the levels"
    VERBATIM)
add_custom_target(level_files DEPENDS ${CMAKE_BINARY_DIR}/rendered/Levels.done)
add_dependencies(assets level_files)
