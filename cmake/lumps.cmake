# Most of a source's time goes into its headers, so the sources of one folder are compiled together, as one lump.
# Names in unnamed namespaces must therefore differ within a folder.
option(IN_LUMPS "Compile the sources of a folder together; off shows the includes that a source lacks" ON)
set(WORK_ON "" CACHE STRING "Sources whose paths match this, such as ui/shop, are compiled one by one")

# Adds the sources to the target. Those that somebody works on are compiled alone, unoptimised, and with the headers
# precompiled that the target's property PRECOMPILE_WHEN_WORKED_ON names.
function(add_in_lumps target)
    foreach(source ${ARGN})
        cmake_path(RELATIVE_PATH source BASE_DIRECTORY ${CMAKE_SOURCE_DIR} OUTPUT_VARIABLE path)
        if(WORK_ON AND path MATCHES "${WORK_ON}" AND path MATCHES "[.]cpp$")
            list(APPEND alone ${source})
        else()
            cmake_path(GET path PARENT_PATH folder)
            string(MAKE_C_IDENTIFIER ${folder} lump)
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
