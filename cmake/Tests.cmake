# One test program for each library, one CTest entry for each test file.

add_test(NAME format COMMAND ${CMAKE_SOURCE_DIR}/tools/format --check)

# Does nothing itself, but to build it brings the list of tests up to date.
add_custom_target(configure)

add_library(Sanitizers OBJECT tests/Sanitizers.cpp)
add_library(TestMain OBJECT tests/Main.cpp)
target_include_directories(TestMain PRIVATE tests)
lark_use_precompiled(TestMain)

# lark_tests(NAME FOLDER folders-below-tests... USES libraries...)
function(lark_tests name)
    cmake_parse_arguments(PARSE_ARGV 1 arg "" "" "FOLDER;USES")
    set(root ${CMAKE_SOURCE_DIR}/tests)
    lark_sources(sources tests ${arg_FOLDER})
    add_executable(${name} ${sources})
    target_include_directories(${name} PRIVATE ${root})
    target_link_libraries(${name} PRIVATE TestMain Sanitizers ${arg_USES})
    lark_use_precompiled(${name})

    foreach(source IN LISTS sources)
        cmake_path(RELATIVE_PATH source BASE_DIRECTORY ${root} OUTPUT_VARIABLE file)
        cmake_path(REMOVE_EXTENSION file OUTPUT_VARIABLE test)
        if(test MATCHES "Tests$")
            add_test(NAME ${test} COMMAND ${name} --source-file=*tests/${file} WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
            set_tests_properties(${test} PROPERTIES LABELS ${name} TIMEOUT 900
                                 FAIL_REGULAR_EXPRESSION "test cases: +0 ")
            if(test MATCHES "/Whole/") # They take longest, so they start first.
                set_tests_properties(${test} PROPERTIES COST 1000)
            endif()
        endif()
    endforeach()

    # Helpers have other names. Test cases that strayed there run too.
    set(others ${sources})
    list(FILTER others EXCLUDE REGEX "Tests\\.cpp$")
    if(others)
        add_test(NAME ${name}/others COMMAND ${name} --source-file-exclude=*Tests.cpp
                 WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
        set_tests_properties(${name}/others PROPERTIES LABELS ${name} TIMEOUT 900)
    endif()
endfunction()

# lark_test_scripts(FOLDER folder-below-tests)
# Scripts that run whole programs: *Tests.sh, for which LARK_BUILD names the folder where these are, and *.lark, which
# are steps for Lark itself. Those in a folder called Online have a server of their own. None touches the data of whoever
# runs them.
function(lark_test_scripts)
    cmake_parse_arguments(PARSE_ARGV 0 arg "" FOLDER "")
    set(root ${CMAKE_SOURCE_DIR}/tests)
    file(GLOB_RECURSE scripts CONFIGURE_DEPENDS ${root}/${arg_FOLDER}/*Tests.sh)
    foreach(script IN LISTS scripts)
        cmake_path(RELATIVE_PATH script BASE_DIRECTORY ${root} OUTPUT_VARIABLE file)
        cmake_path(REMOVE_EXTENSION file OUTPUT_VARIABLE test)
        add_test(NAME ${test} COMMAND bash ${script} WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
        set_tests_properties(${test} PROPERTIES LABELS programs TIMEOUT 900
                             ENVIRONMENT "LARK_BUILD=${CMAKE_BINARY_DIR};LARK_DATA=${CMAKE_BINARY_DIR}/data/${test}")
    endforeach()
    file(GLOB_RECURSE scripts CONFIGURE_DEPENDS ${root}/${arg_FOLDER}/*.lark)
    foreach(script IN LISTS scripts)
        cmake_path(RELATIVE_PATH script BASE_DIRECTORY ${root} OUTPUT_VARIABLE file)
        cmake_path(REMOVE_EXTENSION file OUTPUT_VARIABLE test)
        set(server)
        if(test MATCHES "/Online/")
            set(server ${root}/App/with-server)
        endif()
        add_test(NAME ${test} COMMAND ${server} $<TARGET_FILE:lark> --script ${script} WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
        set_tests_properties(${test} PROPERTIES LABELS programs TIMEOUT 900
                             ENVIRONMENT LARK_DATA=${CMAKE_BINARY_DIR}/data/${test})
    endforeach()
endfunction()

# Compiles every header alone and without the precompiled header, which would hide a missing include.
# A header is checked when it changes itself, not when one that it includes does, so that this costs little.
function(lark_check_headers)
    file(GLOB_RECURSE headers CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/*.h)
    set(checks)
    foreach(header IN LISTS headers)
        cmake_path(RELATIVE_PATH header BASE_DIRECTORY ${CMAKE_SOURCE_DIR}/src OUTPUT_VARIABLE file)
        set(check ${CMAKE_BINARY_DIR}/headers/${file})
        file(CONFIGURE OUTPUT ${check}.cpp CONTENT "#include \"${file}\"\n")
        add_custom_command(OUTPUT ${check}.o DEPENDS ${header} COMMENT "Checking ${file}" VERBATIM
            COMMAND ${CMAKE_CXX_COMPILER_LAUNCHER} ${CMAKE_CXX_COMPILER} -std=c++20 ${LARK_WARNINGS}
                    -I${CMAKE_SOURCE_DIR}/src -MD -MF ${check}.d -c ${check}.cpp -o ${check}.o)
        list(APPEND checks ${check}.o)
    endforeach()
    add_custom_target(headers ALL DEPENDS ${checks})
endfunction()
