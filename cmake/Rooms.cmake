# room(NAME [FOLDERS a b ...]): one object library of src/NAME (or of several folders that are one room).
# Its headers are included as "folder/Class.h". Each room gets an include folder of its own with a link to its
# sources, so that including the header of a higher room doesn't compile.
set(ROOMS "")
set(ROOM_INCLUDES "")

function(room name)
    cmake_parse_arguments(ROOM "" "" "FOLDERS" ${ARGN})
    if(NOT ROOM_FOLDERS)
        set(ROOM_FOLDERS ${name})
    endif()
    set(view ${CMAKE_BINARY_DIR}/rooms/${name})
    file(MAKE_DIRECTORY ${view})
    set(sources "")
    foreach(folder ${ROOM_FOLDERS})
        file(CREATE_LINK ${CMAKE_SOURCE_DIR}/src/${folder} ${view}/${folder} SYMBOLIC)
        file(GLOB_RECURSE found CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/${folder}/*.cpp)
        list(FILTER found EXCLUDE REGEX "/main\\.cpp$")  # tests and measurements have their own
        list(APPEND sources ${found})
    endforeach()
    list(APPEND ROOM_INCLUDES ${view})
    set(ROOM_INCLUDES ${ROOM_INCLUDES} PARENT_SCOPE)
    if(NOT sources)
        return()
    endif()

    add_library(${name} OBJECT ${sources})
    target_include_directories(${name} PUBLIC ${ROOM_INCLUDES})
    target_link_libraries(${name} PUBLIC PkgConfig::SDL PkgConfig::WEB PkgConfig::ZIP PkgConfig::IMGUI stb Recast Detour)
    if(name STREQUAL "engine")
        target_precompile_headers(engine PRIVATE ${CMAKE_SOURCE_DIR}/src/engine/Precompiled.h)
    else()
        target_precompile_headers(${name} REUSE_FROM engine)
    endif()
    set(ROOMS ${ROOMS} ${name} PARENT_SCOPE)
endfunction()

# rooms_up_to(NAME OUT): the libraries of a room and of all below it.
function(rooms_up_to name out)
    list(FIND ROOMS ${name} place)
    math(EXPR count "${place} + 1")
    list(SUBLIST ROOMS 0 ${count} seen)
    set(${out} ${seen} PARENT_SCOPE)
endfunction()

# game_tool(NAME ROOM): a program of the build, from tools/NAME, that writes files through the game's own records and
# so needs the rooms up to ROOM. All but its Main.cpp is the library NAME_tool, which tests can use.
function(game_tool name room)
    file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tools/${name}/*.cpp)
    list(FILTER sources EXCLUDE REGEX "/Main\\.cpp$")
    add_library(${name}_tool STATIC ${sources})
    target_include_directories(${name}_tool PUBLIC ${CMAKE_SOURCE_DIR}/tools $<TARGET_PROPERTY:${room},INTERFACE_INCLUDE_DIRECTORIES>)
    target_compile_options(${name}_tool PRIVATE $<TARGET_PROPERTY:engine,COMPILE_OPTIONS>)
    target_precompile_headers(${name}_tool REUSE_FROM engine)
    set(TOOLS_OF_${room} ${TOOLS_OF_${room}} ${name}_tool PARENT_SCOPE)

    rooms_up_to(${room} seen)
    add_executable(make_${name} ${CMAKE_SOURCE_DIR}/tools/${name}/Main.cpp)
    target_link_libraries(make_${name} PRIVATE ${name}_tool ${seen})
    target_precompile_headers(make_${name} REUSE_FROM engine)
    set_target_properties(make_${name} PROPERTIES OUTPUT_NAME ${name} RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/tools)
endfunction()
