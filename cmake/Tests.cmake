# One test program for each top folder, one CTest entry for each test file.

find_path(DOCTEST_INCLUDE doctest/doctest.h REQUIRED)

add_library(TestMain OBJECT ${CMAKE_SOURCE_DIR}/tests/Main.cpp)
lark_use_precompiled(TestMain)

# lark_tests(NAME FOLDER folder-below-tests USES libraries...)
function(lark_tests name)
    cmake_parse_arguments(PARSE_ARGV 1 arg "" FOLDER USES)
    set(root ${CMAKE_SOURCE_DIR}/tests)
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${root}/${arg_FOLDER}/*.cpp)
    if(NOT sources)
        return()
    endif()
    add_executable(${name} ${sources})
    target_include_directories(${name} PRIVATE ${root})
    target_link_libraries(${name} PRIVATE TestMain ${arg_USES})
    lark_use_precompiled(${name})

    foreach(source IN LISTS sources)
        cmake_path(RELATIVE_PATH source BASE_DIRECTORY ${root} OUTPUT_VARIABLE file)
        if(file MATCHES "Tests\\.cpp$")
            string(REGEX REPLACE "\\.cpp$" "" test ${file})
            add_test(NAME ${test} COMMAND ${name} --source-file=*tests/${file} WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
            set_tests_properties(${test} PROPERTIES LABELS ${name} TIMEOUT 300
                                 FAIL_REGULAR_EXPRESSION "test cases: +0 ")
        endif()
    endforeach()
endfunction()

# Scripts run whole programs. LARK_BUILD is the folder that holds them.
function(lark_test_scripts)
endfunction()

function(lark_check_headers)
endfunction()
