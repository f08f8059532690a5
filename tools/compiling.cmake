# What makes compiling fast: a cache, headers compiled once, neighbours compiled together.

# With memory in large pages the compiler and the linker need a fifth less time.
set(LARGE_PAGES env GLIBC_TUNABLES=glibc.malloc.hugetlb=1:glibc.malloc.top_pad=67108864)
set(CMAKE_CXX_COMPILER_LAUNCHER ${LARGE_PAGES})
set(CMAKE_CXX_LINKER_LAUNCHER ${LARGE_PAGES})

# Objects are the same wherever the clone lies, so clones share one cache.
find_program(CCACHE ccache)
if(CCACHE)
    # Compilers escape blanks in their lists of headers, and the cache then keeps this clone's absolute paths: another
    # clone would watch these headers instead of its own.
    if(CMAKE_SOURCE_DIR MATCHES "[ #$]")
        set(UNSHARED CCACHE_NAMESPACE=${CMAKE_SOURCE_DIR})
    endif()
    # It must tell headers apart that differ only in comments (CCACHE_DEPEND): what was compiled of one doesn't go with
    # the other.
    set(CMAKE_CXX_COMPILER_LAUNCHER ${LARGE_PAGES}
        CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_MAXSIZE=10G CCACHE_PCH_EXTSUM=1 CCACHE_DEPEND=1
        CCACHE_SLOPPINESS=pch_defines,time_macros ${UNSHARED} ${CCACHE})
    # Without the path of the header that the compiled one was made of: the cache would take it as it stands.
    set(CMAKE_CXX_COMPILE_OPTIONS_USE_PCH -Xclang -include-pch -Xclang <PCH_FILE>)
    # The compiled one knows where its clone lies, so each clone makes its own. Newer caches only tell them apart
    # when this path is joined to its option.
    set(CMAKE_CXX_COMPILE_OPTIONS_CREATE_PCH -Xclang -emit-pch -Xclang -include<PCH_HEADER> -x c++-header)
    add_compile_options("SHELL:-Xclang -fno-pch-timestamp" -ffile-prefix-map=${CMAKE_SOURCE_DIR}=.)
endif()

# Engine and duel are busy all the time. What mostly waits for a player is as fast unoptimized, compiles in half the
# time and can be followed in a debugger. A release is optimized throughout.
function(compile_plainly target)
    if(NOT KESTREV_SANITIZE AND NOT KESTREV_RELEASE)
        target_compile_options(${target} PRIVATE -O0)
    endif()
endfunction()

# The first target with such headers and options compiles them, the others use the result.
function(precompile target)
    get_target_property(options ${target} COMPILE_OPTIONS)
    string(MD5 first "${ARGN} ${options}")
    get_property(other GLOBAL PROPERTY ${first})
    if(other)
        target_precompile_headers(${target} REUSE_FROM ${other})
    else()
        target_precompile_headers(${target} PRIVATE ${ARGN})
        set_property(GLOBAL PROPERTY ${first} ${target})

        # The compiler never writes the same file twice. This name for what is in it lets clones share what
        # they compile with it.
        set(inside)
        set(contents)
        set(unread ${CMAKE_SOURCE_DIR}/src/engine/Precompiled.h ${CMAKE_SOURCE_DIR}/tests/engine/Expectations.h)
        while(unread)
            list(POP_FRONT unread header)
            list(APPEND inside ${header})
            file(SHA256 ${header} content)
            list(APPEND contents ${content})
            file(STRINGS ${header} included REGEX "^#include \"")
            list(TRANSFORM included REPLACE "#include \"(.*)\"" "${CMAKE_SOURCE_DIR}/src/\\1")
            list(APPEND unread ${included})
            list(REMOVE_DUPLICATES unread)
            list(REMOVE_ITEM unread ${inside})
        endwhile()
        set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${inside})
        file(GENERATE OUTPUT CMakeFiles/${target}.dir/cmake_pch.hxx.pch.sum CONTENT
            "${contents} ${ARGN} ${CMAKE_CXX_COMPILER_VERSION} ${glm_VERSION} ${nlohmann_json_VERSION} ${GTest_VERSION}")
    endif()
endfunction()

# All files that include one of src's headers, also by way of others.
function(find_includers header result)
    set(found)
    set(news ${header})
    while(news)
        list(TRANSFORM news REPLACE "(.+)" "-e;#include \"\\1\"")
        execute_process(COMMAND grep -rlF ${news} src tests bench
            WORKING_DIRECTORY ${CMAKE_SOURCE_DIR} OUTPUT_VARIABLE news)
        string(REPLACE "\n" ";" news "${news}")
        list(REMOVE_ITEM news ${found} "")
        list(APPEND found ${news})
        list(TRANSFORM news REPLACE "^[^/]+/(.+)" "\\1")
    endwhile()
    set(${result} ${found} PARENT_SCOPE)
endfunction()
find_includers(utils/SingletonSceneBehaviour.h know_managers)
find_includers(utils/AssetLink.h know_links)
find_includers(game/HitRecords.h know_hits)

# Most of what a small file costs are its headers: up to ten neighbours share them, or twenty that are compiled
# plainly; where a folder ends, half as many are enough. Those who know managers, links or hits keep to their like:
# a change there leaves the others alone. Each must build alone, too; the build with KESTREV_SANITIZE sees to that.
function(compile_together target)
    if(KESTREV_SANITIZE)
        return()
    endif()
    get_target_property(sources ${target} SOURCES)
    get_target_property(options ${target} COMPILE_OPTIONS)
    set(most 10)
    if("-O0" IN_LIST options)
        set(most 20)
    endif()
    math(EXPR enough "${most} / 2")
    foreach(source IN LISTS sources)
        file(RELATIVE_PATH file ${CMAKE_SOURCE_DIR} ${source})
        cmake_path(GET file PARENT_PATH folder)
        set(kind they)
        foreach(known know_managers know_links know_hits)
            if(file IN_LIST ${known})
                string(APPEND kind _${known})
            endif()
        endforeach()
        if(NOT count_${kind} OR count_${kind} EQUAL most
            OR (count_${kind} GREATER_EQUAL enough AND NOT folder STREQUAL last_folder_${kind}))
            string(MAKE_C_IDENTIFIER ${file} group_${kind})  # called after its first file
            set(count_${kind} 0)
        endif()
        math(EXPR count_${kind} "${count_${kind}} + 1")
        set(last_folder_${kind} ${folder})
        set_source_files_properties(${source} PROPERTIES HEADER_FILE_ONLY ON)
        list(APPEND groups ${group_${kind}})
        string(APPEND ${group_${kind}} "#include \"${file}\"\n")
    endforeach()
    # Not by CMake's own UNITY_BUILD: it writes into these files where the clone lies, and the cache tells them apart.
    list(REMOVE_DUPLICATES groups)
    foreach(group IN LISTS groups)
        file(CONFIGURE OUTPUT together/${group}.cpp CONTENT "${${group}}")
        target_sources(${target} PRIVATE ${CMAKE_BINARY_DIR}/together/${group}.cpp)
    endforeach()
    target_include_directories(${target} PRIVATE ${CMAKE_SOURCE_DIR})
endfunction()
