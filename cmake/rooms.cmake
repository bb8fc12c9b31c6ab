# A room is the folder src/NAME, built as the library NAME. It may call the libraries that follow its name.
# Its tests are tests/NAME, one program; its benchmark is bench/NAME, the program bench_NAME.
# A room that lies elsewhere names its folders last, after FOLDERS.
function(add_room name)
    cmake_parse_arguments(room "" "" FOLDERS ${ARGN})
    if(NOT room_FOLDERS)
        set(room_FOLDERS src/${name})
    endif()
    foreach(folder ${room_FOLDERS})
        list(APPEND patterns ${CMAKE_SOURCE_DIR}/${folder}/*.cpp ${CMAKE_SOURCE_DIR}/${folder}/*.h)
    endforeach()
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${patterns})
    add_library(${name} STATIC ${sources})
    target_include_directories(${name} PUBLIC ${CMAKE_SOURCE_DIR}/src)
    target_link_libraries(${name} PUBLIC ${room_UNPARSED_ARGUMENTS})

    file(GLOB_RECURSE tests CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/${name}/*.cpp)
    if(tests)
        add_executable(${name}_tests ${tests})
        target_include_directories(${name}_tests PRIVATE ${CMAKE_SOURCE_DIR}/tests)
        target_link_libraries(${name}_tests PRIVATE ${name} GTest::gmock GTest::gtest_main)
        gtest_discover_tests(${name}_tests NO_PRETTY_VALUES DISCOVERY_TIMEOUT 60 WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
    endif()

    file(GLOB_RECURSE benchmarks CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/bench/${name}/*.cpp)
    if(benchmarks)
        add_executable(bench_${name} ${benchmarks})
        target_include_directories(bench_${name} PRIVATE ${CMAKE_SOURCE_DIR}/bench ${CMAKE_SOURCE_DIR}/tests)
        target_link_libraries(bench_${name} PRIVATE ${name} benchmark::benchmark_main)
    endif()
endfunction()

# A room with components. Scene files name classes that no code calls, so programs take in the whole library.
function(add_component_room name)
    add_room(${name} ${ARGN})
    target_link_options(${name} INTERFACE "LINKER:--whole-archive,$<TARGET_FILE:${name}>,--no-whole-archive")
endfunction()

# A program made of all sources in FOLDER, on top of the rooms that follow.
function(add_program name folder)
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${folder}/*.cpp ${CMAKE_SOURCE_DIR}/${folder}/*.h)
    add_executable(${name} ${sources})
    target_link_libraries(${name} PRIVATE ${ARGN})
endfunction()

# The messages that the schemas in src/NAME describe. Include them as "NAME/SCHEMA.pb.h".
function(add_schemas name)
    file(GLOB schemas CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/${name}/*.proto)
    add_library(${name} STATIC ${schemas})
    protobuf_generate(TARGET ${name} PROTOC_OUT_DIR ${CMAKE_BINARY_DIR}/schemas)  # into src/NAME below it
    target_include_directories(${name} SYSTEM PRIVATE ${CMAKE_BINARY_DIR}/schemas PUBLIC ${CMAKE_BINARY_DIR}/schemas/src)
    target_link_libraries(${name} PUBLIC protobuf::libprotobuf)
endfunction()
