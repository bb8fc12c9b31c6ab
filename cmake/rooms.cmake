function(find_sources result)
    foreach(folder ${ARGN})
        list(APPEND patterns ${CMAKE_SOURCE_DIR}/${folder}/*.cpp)
    endforeach()
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${patterns})
    set(${result} ${sources} PARENT_SCOPE)
endfunction()

# For libraries whose parts register themselves, and are called by nobody.
function(link_whole library)
    target_link_options(${library} INTERFACE "LINKER:--whole-archive,$<TARGET_FILE:${library}>,--no-whole-archive")
endfunction()

# A room is the folder src/NAME, built as the library NAME. It may call the libraries that follow its name.
# Its tests are tests/NAME, one program, with the previews among them; its benchmark is bench/NAME, the program
# bench_NAME. After the libraries:
#   COMPONENTS  scene files name classes that no code calls, so programs take in the whole library
#   SCREENS     a room with components that stands on `app`; also LEISURELY
#   LEISURELY   its code runs when the player taps, not many times a frame, so compiling it fast counts for more
#   FOLDERS ... where it lies, if elsewhere
function(add_room name)
    cmake_parse_arguments(room "COMPONENTS;SCREENS;LEISURELY" "" FOLDERS ${ARGN})
    if(NOT room_FOLDERS)
        set(room_FOLDERS src/${name})
    endif()
    find_sources(sources ${room_FOLDERS})
    add_library(${name} STATIC)
    add_in_lumps(${name} ${sources})
    target_include_directories(${name} PUBLIC ${CMAKE_SOURCE_DIR}/src)
    target_link_libraries(${name} PUBLIC ${room_UNPARSED_ARGUMENTS})
    if(room_COMPONENTS OR room_SCREENS)
        link_whole(${name})
        set(fixtures stage)
    endif()
    if(room_LEISURELY OR room_SCREENS)
        target_compile_options(${name} PRIVATE $<IF:$<CONFIG:Debug>,-O0,-O1>)
    endif()
    if(room_SCREENS)
        set_property(TARGET ${name} PROPERTY PRECOMPILE_WHEN_WORKED_ON ${CMAKE_SOURCE_DIR}/cmake/precompiled/screens.h)
        add_previews_of(${name})
    endif()
    if(WITH_TESTS)
        add_tests(${name} ${name} ${fixtures} $<TARGET_NAME_IF_EXISTS:${name}_previews>)
        add_benchmarks_of(${name} ${fixtures})
    endif()
endfunction()

# Code that only drives the game is compiled for the speed of the compiler.
function(add_test_sources target room)
    add_in_lumps(${target} ${ARGN})
    target_compile_options(${target} PRIVATE -O0)
    target_include_directories(${target} PRIVATE ${CMAKE_SOURCE_DIR}/tests)
    if(TARGET ${room})
        get_property(headers TARGET ${room} PROPERTY PRECOMPILE_WHEN_WORKED_ON)
        set_property(TARGET ${target} PROPERTY PRECOMPILE_WHEN_WORKED_ON ${headers})
    endif()
endfunction()

# The files *_previews.cpp among a room's tests. Whoever links `previews` has those of all rooms, and the rooms.
add_library(previews INTERFACE)
function(add_previews_of room)
    target_link_libraries(previews INTERFACE ${room} stage)
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/${room}/*_previews.cpp)
    if(NOT sources)
        return()
    endif()
    add_library(${room}_previews STATIC)
    add_test_sources(${room}_previews ${room} ${sources})
    target_link_libraries(${room}_previews PUBLIC ${room} stage)
    link_whole(${room}_previews)
    target_link_libraries(previews INTERFACE ${room}_previews)
endfunction()

# The program NAME_tests, made of tests/NAME, on top of the libraries that follow.
function(add_tests name)
    find_sources(tests tests/${name})
    list(FILTER tests EXCLUDE REGEX "_previews[.]cpp$")
    if(NOT tests)
        return()
    endif()
    add_executable(${name}_tests)
    add_test_sources(${name}_tests ${name} ${tests})
    set_property(TARGET ${name}_tests APPEND PROPERTY PRECOMPILE_WHEN_WORKED_ON <gmock/gmock.h>)
    target_link_libraries(${name}_tests PRIVATE ${ARGN} test_runner)
    gtest_discover_tests(${name}_tests NO_PRETTY_VALUES DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT 60
                         WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
endfunction()

# Benchmarks are built when they are asked for: one by its name, or all as the target `benchmarks`.
add_custom_target(benchmarks)
function(add_benchmarks_of room)
    find_sources(benchmarks bench/${room})
    if(NOT benchmarks)
        return()
    endif()
    add_executable(bench_${room} ${benchmarks})
    target_include_directories(bench_${room} PRIVATE ${CMAKE_SOURCE_DIR}/bench ${CMAKE_SOURCE_DIR}/tests)
    target_link_libraries(bench_${room} PRIVATE ${room} ${ARGN} benchmark::benchmark_main)
    set_target_properties(bench_${room} PROPERTIES EXCLUDE_FROM_ALL ON)
    add_dependencies(benchmarks bench_${room})
endfunction()

# A program made of all sources in FOLDER, on top of the rooms that follow.
function(add_program name folder)
    find_sources(sources ${folder})
    add_executable(${name} ${sources})
    target_link_libraries(${name} PRIVATE ${ARGN})
endfunction()

# The messages that the schemas in src/NAME describe. Include them as "NAME/SCHEMA.pb.h".
function(add_schemas name)
    file(GLOB schemas CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/${name}/*.proto)
    add_library(${name} STATIC ${schemas})
    protobuf_generate(TARGET ${name} PROTOC_OUT_DIR ${CMAKE_BINARY_DIR}/schemas)  # into src/NAME below it
    target_compile_options(${name} PRIVATE -O1)
    target_include_directories(${name} SYSTEM PRIVATE ${CMAKE_BINARY_DIR}/schemas PUBLIC ${CMAKE_BINARY_DIR}/schemas/src)
    target_link_libraries(${name} PUBLIC protobuf::libprotobuf)
endfunction()
