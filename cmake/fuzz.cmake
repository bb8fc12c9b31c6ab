# The program `fuzz`, made of tests/fuzz, and a test for each of its targets. It needs clang, and optimised code to get
# anywhere. The rooms that follow count the branches that they take, in all programs of this build.
function(add_fuzzer)
    if(NOT CMAKE_CXX_COMPILER_ID STREQUAL "Clang" OR NOT CMAKE_BUILD_TYPE STREQUAL "Debug"
       OR NOT CMAKE_CXX_FLAGS_DEBUG MATCHES "-O[1-3].*-fsanitize=address")
        return()
    endif()
    foreach(room ${ARGN})
        target_compile_options(${room} PRIVATE -fsanitize-coverage=inline-8bit-counters,pc-table)
    endforeach()
    add_program(fuzz tests/fuzz app ${ARGN})  # `app` counts no branches: clang 14 fails at that in routines
    target_include_directories(fuzz PRIVATE ${CMAKE_SOURCE_DIR}/tests)
    target_link_options(fuzz PRIVATE -fsanitize=fuzzer)
endfunction()

# So many inputs from a fixed seed. What fails is left in the build's folder; `fuzz --target=NAME FILE` runs it again.
function(add_fuzz_test target runs)
    if(NOT TARGET fuzz)
        return()
    endif()
    # The sanitizers' own branches depend on addresses, so a run repeats only where those can be kept the same.
    execute_process(COMMAND setarch -R true RESULT_VARIABLE refused ERROR_QUIET)
    if(refused EQUAL 0)
        set(launcher setarch -R)
    endif()
    add_test(NAME Fuzz.${target} WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}
             COMMAND ${launcher} $<TARGET_FILE:fuzz> --target=${target} -seed=1 -runs=${runs} -max_total_time=60
                     -timeout=120 -reload=0 -use_cmp=0 -print_funcs=0 -artifact_prefix=${CMAKE_BINARY_DIR}/${target}-)
endfunction()
