# Everything that decides how a source file is compiled. LARK_FLAGS also builds the precompiled header, which is only
# usable with the very flags that it was made with.

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR})
set(CMAKE_LIBRARY_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR})

set(LARK_FLAGS -std=c++20 -fPIC -pthread -fvisibility=hidden -g1)
if(LARK_SANITIZE)
    # The address sanitizer finds what the check of object sizes would, which takes a fifth of the compiler's time.
    list(APPEND LARK_FLAGS -O1 -fno-omit-frame-pointer -D_GLIBCXX_ASSERTIONS
         -fsanitize=address,undefined -fno-sanitize=object-size -fno-sanitize-recover=all)
elseif(LARK_TEST)
    list(APPEND LARK_FLAGS -O0 -D_GLIBCXX_ASSERTIONS)
else()
    list(APPEND LARK_FLAGS -O2 -DNDEBUG)
endif()

set(LARK_WARNINGS -Wall -Wextra -Werror -Wnon-virtual-dtor -Woverloaded-virtual -Wsuggest-override
    -Wimplicit-fallthrough -Wextra-semi -Wno-missing-field-initializers)
# This standard library's own stable_sort calls a deprecated function.
list(APPEND LARK_WARNINGS -Wno-deprecated-declarations)
if(NOT LARK_TEST)
    # What only an assertion reads is unused here. The test build still finds what nobody reads.
    list(APPEND LARK_WARNINGS -Wno-unused-variable -Wno-unused-but-set-variable -Wno-unused-lambda-capture)
endif()

# Paths in debug information are relative, so that all worktrees can share one object.
add_compile_options(${LARK_FLAGS} ${LARK_WARNINGS} -ffile-compilation-dir=.)
# What runs before main lies together, so that a start reads little of the program.
add_link_options(-fuse-ld=mold -Wl,-z,keep-text-section-prefix -pthread)
if(LARK_SANITIZE)
    add_link_options(-fsanitize=address,undefined)
endif()
include_directories(${CMAKE_SOURCE_DIR}/src)

find_program(LARK_CCACHE ccache)
if(LARK_CCACHE)
    set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_SOURCE_DIR}/tools/compile)
    set(CMAKE_CXX_LINKER_LAUNCHER ${CMAKE_SOURCE_DIR}/tools/slot)
endif()

# Linking takes memory rather than processors.
set_property(GLOBAL PROPERTY JOB_POOLS link=2)
set(CMAKE_JOB_POOL_LINK link)

# The precompiled header lies outside the tree under a name made of all that went into it. So every worktree uses the
# same file, and the compiler cache recognises it.
function(lark_precompile header)
    set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${header})
    execute_process(COMMAND ${CMAKE_CXX_COMPILER} ${LARK_FLAGS} -E -dD -x c++-header ${header}
                    WORKING_DIRECTORY ${CMAKE_SOURCE_DIR} OUTPUT_VARIABLE content COMMAND_ERROR_IS_FATAL ANY)
    string(REPLACE "${CMAKE_SOURCE_DIR}" "" content "${content}")
    string(SHA256 key "${CMAKE_CXX_COMPILER_VERSION} ${LARK_FLAGS} ${content}")
    string(SUBSTRING ${key} 0 16 key)

    if(DEFINED ENV{XDG_CACHE_HOME})
        set(folder $ENV{XDG_CACHE_HOME}/lark/${key})
    else()
        set(folder $ENV{HOME}/.cache/lark/${key})
    endif()
    set(result ${folder}/Precompiled.pch)

    file(LOCK ${folder}.lock GUARD FUNCTION)
    if(NOT EXISTS ${result})
        message(STATUS "Precompiling the standard headers")
        configure_file(${header} ${folder}/Precompiled.h COPYONLY)
        execute_process(COMMAND ${CMAKE_CXX_COMPILER} ${LARK_FLAGS} -x c++-header Precompiled.h
                                -Xclang -fno-pch-timestamp -fpch-instantiate-templates -o Precompiled.new
                        WORKING_DIRECTORY ${folder} COMMAND_ERROR_IS_FATAL ANY)
        file(RENAME ${folder}/Precompiled.new ${result})
    endif()
    set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${result})
    set(LARK_PRECOMPILED ${result} PARENT_SCOPE)
endfunction()
lark_precompile(${CMAKE_SOURCE_DIR}/cmake/Precompiled.h)
