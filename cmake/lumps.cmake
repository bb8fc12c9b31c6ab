# Most of a source's time goes into its headers, so neighbouring sources are compiled together, as one lump. Names in
# unnamed namespaces must therefore differ within a room, or within its tests.
option(IN_LUMPS "Compile neighbouring sources together; off shows the includes that a source lacks" ON)
set(WORK_ON "" CACHE STRING "Sources whose paths match this, such as ui/shop, are compiled one by one")

# The lump of each source, as a list that goes in parallel. A lump of 6 sources ends with its folder, and one of 12 at
# once: more would save little time, and take more memory than small machines have. Only the list of the sources counts,
# not what is in them, so that all builds of the same files have the same lumps.
function(find_lumps result)
    set(lumps)
    set(count 0)
    set(last_folder)
    foreach(source ${ARGN})
        cmake_path(GET source PARENT_PATH folder)
        if(count GREATER_EQUAL 12 OR (count GREATER_EQUAL 6 AND NOT folder STREQUAL last_folder) OR NOT lumps)
            cmake_path(RELATIVE_PATH source BASE_DIRECTORY ${CMAKE_SOURCE_DIR} OUTPUT_VARIABLE lump)
            string(MAKE_C_IDENTIFIER ${lump} lump)
            set(count 0)
        endif()
        math(EXPR count "${count} + 1")
        set(last_folder ${folder})
        list(APPEND lumps ${lump})
    endforeach()
    set(${result} ${lumps} PARENT_SCOPE)
endfunction()

# Adds the sources to the target. Those that somebody works on are compiled alone, unoptimised, and with the headers
# precompiled that the target's property PRECOMPILE_WHEN_WORKED_ON names.
function(add_in_lumps target)
    find_lumps(lumps ${ARGN})
    foreach(source lump IN ZIP_LISTS ARGN lumps)
        cmake_path(RELATIVE_PATH source BASE_DIRECTORY ${CMAKE_SOURCE_DIR} OUTPUT_VARIABLE path)
        if(WORK_ON AND path MATCHES "${WORK_ON}" AND path MATCHES "[.]cpp$")
            list(APPEND alone ${source})
        else()
            set_source_files_properties(${source} PROPERTIES UNITY_GROUP ${lump})
            target_sources(${target} PRIVATE ${source})
        endif()
    endforeach()
    set_target_properties(${target} PROPERTIES UNITY_BUILD ${IN_LUMPS} UNITY_BUILD_MODE GROUP LINKER_LANGUAGE CXX)
    if(NOT alone)
        return()
    endif()

    add_library(${target}_alone OBJECT ${alone})
    foreach(property INCLUDE_DIRECTORIES COMPILE_DEFINITIONS COMPILE_OPTIONS)
        set_property(TARGET ${target}_alone PROPERTY ${property} $<TARGET_PROPERTY:${target},${property}>)
    endforeach()
    target_compile_options(${target}_alone PRIVATE -O0)
    target_precompile_headers(${target}_alone PRIVATE ${CMAKE_SOURCE_DIR}/cmake/precompiled/standard.h
                              $<TARGET_PROPERTY:${target},PRECOMPILE_WHEN_WORKED_ON>)
    set_target_properties(${target}_alone PROPERTIES CXX_COMPILER_LAUNCHER "")
    add_dependencies(${target}_alone protocol)
    target_sources(${target} PRIVATE $<TARGET_OBJECTS:${target}_alone>)
endfunction()
