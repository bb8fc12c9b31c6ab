# Most of a source's time goes into its headers, so the sources of one folder are compiled together, as one lump; with
# them those of the folders around it, up to 20. Names in unnamed namespaces must therefore differ within a lump.
option(IN_LUMPS "Compile neighbouring sources together; off shows the includes that a source lacks" ON)
set(most_in_lump 20)
set(WORK_ON "" CACHE STRING "Sources whose paths match this, such as ui/shop, are compiled one by one")

# The outermost folder around a source, as a path in the project, below which no more of the sources lie than fit.
# Tests stay with their own folder: many call their fixtures alike.
function(find_lump result path sources)
    cmake_path(GET path PARENT_PATH folder)
    cmake_path(GET folder PARENT_PATH outer)
    while(outer MATCHES "/" AND NOT outer MATCHES "^tests/")
        set(within ${sources})
        list(FILTER within INCLUDE REGEX "^${CMAKE_SOURCE_DIR}/${outer}/")
        list(LENGTH within count)
        if(count GREATER most_in_lump)
            break()
        endif()
        set(folder ${outer})
        cmake_path(GET folder PARENT_PATH outer)
    endwhile()
    set(${result} ${folder} PARENT_SCOPE)
endfunction()

# Adds the sources to the target. Those that somebody works on are compiled alone, unoptimised, and with the headers
# precompiled that the target's property PRECOMPILE_WHEN_WORKED_ON names.
function(add_in_lumps target)
    foreach(source ${ARGN})
        cmake_path(RELATIVE_PATH source BASE_DIRECTORY ${CMAKE_SOURCE_DIR} OUTPUT_VARIABLE path)
        if(WORK_ON AND path MATCHES "${WORK_ON}" AND path MATCHES "[.]cpp$")
            list(APPEND alone ${source})
        else()
            find_lump(folder ${path} "${ARGN}")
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
