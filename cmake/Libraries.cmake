find_package(PkgConfig REQUIRED)
find_package(fmt REQUIRED)
find_package(glm REQUIRED)
find_package(CURL REQUIRED)
find_package(PNG REQUIRED)
find_package(JPEG REQUIRED)
pkg_check_modules(GRAPHICS REQUIRED IMPORTED_TARGET sdl2 epoxy freetype2 harfbuzz)
# SDL asks for this; set everywhere, so that one precompiled header fits all.
add_compile_definitions(_REENTRANT)
pkg_check_modules(SOUND REQUIRED IMPORTED_TARGET openal)
pkg_check_modules(DESKTOP REQUIRED IMPORTED_TARGET libsystemd)
pkg_check_modules(DIGESTS REQUIRED IMPORTED_TARGET libmd)

# Recast and Detour come without a description for cmake or pkg-config.
add_library(navigation_libraries INTERFACE)
target_include_directories(navigation_libraries INTERFACE /usr/include/recastnavigation)
target_link_libraries(navigation_libraries INTERFACE Recast Detour)
