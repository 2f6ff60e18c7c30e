# Joins the tables of assets/Texts and the story's lines into the one that the game reads.
asset_tool(texts)

file(GLOB tables CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/assets/Texts/*.csv)
list_files(${CMAKE_BINARY_DIR}/rendered/Texts.files ${tables})
list(APPEND tables ${STORY}/texts.csv)
add_custom_command(
    OUTPUT ${GENERATED}/texts.csv
    COMMAND texts ${GENERATED}/texts.csv ${tables}
    DEPENDS texts ${tables} ${CMAKE_BINARY_DIR}/rendered/Texts.files
    COMMENT "Joining the texts"
    VERBATIM)
add_custom_target(text_table DEPENDS ${GENERATED}/texts.csv)
add_dependencies(text_table bundle_files)  # which runs the story's tool
add_dependencies(assets text_table)
