# Everything that the build makes of the authored content: atlases of the SVG pictures, rendered sounds.
add_custom_target(assets)
