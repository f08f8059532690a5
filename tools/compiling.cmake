# Makes compiling fast: with ccache, precompiled headers and unity builds.

# With huge pages, the compiler and the linker take a fifth less time.
set(LARGE_PAGES env GLIBC_TUNABLES=glibc.malloc.hugetlb=1:glibc.malloc.top_pad=67108864)
set(CMAKE_CXX_COMPILER_LAUNCHER ${LARGE_PAGES})
set(CMAKE_CXX_LINKER_LAUNCHER ${LARGE_PAGES})

# Object files don't depend on the clone's path, so all clones share one cache.
find_program(CCACHE ccache)
if(CCACHE)
    # The compiler escapes blanks in its dependency files, so ccache wouldn't make this clone's paths relative. Another
    # clone that took the results would then watch these headers instead of its own.
    if(CMAKE_SOURCE_DIR MATCHES " ")
        set(OWN_CACHE CCACHE_NAMESPACE=${CMAKE_SOURCE_DIR})
    endif()
    # Without CCACHE_DEPEND, ccache would take headers that differ only in comments for the same. But an object file only
    # fits the precompiled header with which it was compiled.
    set(CMAKE_CXX_COMPILER_LAUNCHER ${LARGE_PAGES}
        CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_MAXSIZE=10G CCACHE_PCH_EXTSUM=1 CCACHE_DEPEND=1
        CCACHE_SLOPPINESS=pch_defines,time_macros ${OWN_CACHE} ${CCACHE})
    # CMake's default also has the absolute path of the original header. It differs between clones, so leave it out.
    set(CMAKE_CXX_COMPILE_OPTIONS_USE_PCH -Xclang -include-pch -Xclang <PCH_FILE>)
    # A precompiled header contains its clone's path, so each clone needs its own. Newer versions of ccache only keep
    # them apart if there is no space between -include and the path.
    set(CMAKE_CXX_COMPILE_OPTIONS_CREATE_PCH -Xclang -emit-pch -Xclang -include<PCH_HEADER> -x c++-header)
    add_compile_options("SHELL:-Xclang -fno-pch-timestamp" -ffile-prefix-map=${CMAKE_SOURCE_DIR}=.)
endif()

# Compiles a target without optimisation, which takes half the time and is easier to debug. This is for code that mostly
# waits for the player; the engine and the duel are always optimised. In a release, everything is.
function(compile_unoptimised target)
    if(NOT KESTREV_SANITIZE AND NOT KESTREV_RELEASE)
        target_compile_options(${target} PRIVATE -O0)
    endif()
endfunction()

# Precompiles headers for a target. Targets with the same headers and compiler options share the result.
function(precompile target)
    get_target_property(options ${target} COMPILE_OPTIONS)
    string(MD5 key "${ARGN} ${options}")
    get_property(other GLOBAL PROPERTY ${key})
    if(other)
        target_precompile_headers(${target} REUSE_FROM ${other})
    else()
        target_precompile_headers(${target} PRIVATE ${ARGN})
        set_property(GLOBAL PROPERTY ${key} ${target})

        # A precompiled header is never the same file twice. With this checksum of its sources, ccache knows when
        # it is equivalent, so that clones can share the object files compiled with it.
        set(headers)
        set(checksums)
        set(unread ${CMAKE_SOURCE_DIR}/src/engine/Precompiled.h ${CMAKE_SOURCE_DIR}/tests/engine/Expectations.h)
        while(unread)
            list(POP_FRONT unread header)
            list(APPEND headers ${header})
            file(SHA256 ${header} checksum)
            list(APPEND checksums ${checksum})
            file(STRINGS ${header} included REGEX "^#include \"")
            list(TRANSFORM included REPLACE "#include \"(.*)\"" "${CMAKE_SOURCE_DIR}/src/\\1")
            list(APPEND unread ${included})
            list(REMOVE_DUPLICATES unread)
            list(REMOVE_ITEM unread ${headers})
        endwhile()
        set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${headers})
        file(GENERATE OUTPUT CMakeFiles/${target}.dir/cmake_pch.hxx.pch.sum CONTENT
            "${checksums} ${ARGN} ${CMAKE_CXX_COMPILER_VERSION} ${glm_VERSION} ${nlohmann_json_VERSION} ${GTest_VERSION}")
    endif()
endfunction()

# Sets `result` to all files that include a header from src/, directly or indirectly.
function(find_includers header result)
    set(found)
    set(new ${header})
    while(new)
        list(TRANSFORM new REPLACE "(.+)" "-e;#include \"\\1\"")
        execute_process(COMMAND grep -rlF ${new} src tests bench
            WORKING_DIRECTORY ${CMAKE_SOURCE_DIR} OUTPUT_VARIABLE new)
        string(REPLACE "\n" ";" new "${new}")
        list(REMOVE_ITEM new ${found} "")
        list(APPEND found ${new})
        list(TRANSFORM new REPLACE "^[^/]+/(.+)" "\\1")
    endwhile()
    set(${result} ${found} PARENT_SCOPE)
endfunction()
find_includers(utils/SingletonSceneBehaviour.h manager_includers)
find_includers(utils/AssetLink.h link_includers)
find_includers(game/HitRecords.h hit_includers)

# Unity build: compiles up to 10 neighbouring files as one, or 20 in targets without optimisation, because headers take
# most of a small file's compile time. A group may end with half as many files where a folder ends.
# Files that include SingletonSceneBehaviour.h, AssetLink.h or HitRecords.h get groups of their own, so that a change to
# one of these headers recompiles fewer files. The sanitizer build compiles each file by itself, to find missing includes.
function(use_unity_build target)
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
        set(kind other)
        foreach(known manager_includers link_includers hit_includers)
            if(file IN_LIST ${known})
                string(APPEND kind _${known})
            endif()
        endforeach()
        if(NOT count_${kind} OR count_${kind} EQUAL most
            OR (count_${kind} GREATER_EQUAL enough AND NOT folder STREQUAL last_folder_${kind}))
            string(MAKE_C_IDENTIFIER ${file} group_${kind})  # named after its first file
            set(count_${kind} 0)
        endif()
        math(EXPR count_${kind} "${count_${kind}} + 1")
        set(last_folder_${kind} ${folder})
        set_source_files_properties(${source} PROPERTIES HEADER_FILE_ONLY ON)
        list(APPEND groups ${group_${kind}})
        string(APPEND ${group_${kind}} "#include \"${file}\"\n")
    endforeach()
    # CMake's own UNITY_BUILD would write the clone's path into these files, and clones could no longer share the cache.
    list(REMOVE_DUPLICATES groups)
    foreach(group IN LISTS groups)
        file(CONFIGURE OUTPUT together/${group}.cpp CONTENT "${${group}}")
        target_sources(${target} PRIVATE ${CMAKE_BINARY_DIR}/together/${group}.cpp)
    endforeach()
    target_include_directories(${target} PRIVATE ${CMAKE_SOURCE_DIR})
endfunction()
