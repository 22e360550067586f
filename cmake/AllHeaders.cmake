# One file that includes every header: two things of one name must not keep any two of them apart.
file(GLOB_RECURSE headers CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR}/src ${CMAKE_SOURCE_DIR}/src/*.h)
list(TRANSFORM headers REPLACE "(.+)" "#include \"\\1\"\n")
list(JOIN headers "" includes)
file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/AllHeaders.cpp CONTENT "${includes}")

add_library(all-headers OBJECT EXCLUDE_FROM_ALL ${CMAKE_BINARY_DIR}/AllHeaders.cpp)
resolve_modules(modules libraries app)
target_include_directories(all-headers PRIVATE ${CMAKE_SOURCE_DIR}/src)
target_link_libraries(all-headers PRIVATE ${libraries})
