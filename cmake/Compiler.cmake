# Warnings are errors. The floating-point options make calculations give the same results on every device.
add_compile_options(-Wall -Wextra -Wshadow -Wnon-virtual-dtor -Woverloaded-virtual -Wimplicit-fallthrough
    -Werror -Wno-missing-field-initializers -ffp-contract=off -fno-math-errno -fdiagnostics-color=always)
add_link_options(-fuse-ld=lld)

if(CMAKE_BUILD_TYPE STREQUAL "Debug" OR CMAKE_BUILD_TYPE STREQUAL "RelWithDebInfo")
    add_compile_options(-gsplit-dwarf)
    add_link_options(-Wl,--gdb-index)
endif()

if(QUORBEL_SANITIZE)
    add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=undefined -fno-omit-frame-pointer)
    add_link_options(-fsanitize=address,undefined)
endif()

find_program(CCACHE ccache)
if(CCACHE)
    # All source trees on this machine share one compiler cache. With CCACHE_DEPEND it reads headers only after
    # compiling, so it must not keep a result whose headers changed meanwhile: other trees would get a wrong object
    # file. That is why include_file_mtime and include_file_ctime are missing from the sloppiness.
    set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1
        CCACHE_DEPEND=1 CCACHE_INODECACHE=1 CCACHE_SLOPPINESS=pch_defines,time_macros CCACHE_NAMESPACE=quorbel ${CCACHE})
endif()

# Precompiled headers contain their own path, so that objects built with them can only be shared if all source trees use
# the same file. It lies in the user's cache folder, and the first tree that needs it creates it.
function(share_precompiled_headers variable)
    get_directory_property(options DIRECTORY ${CMAKE_SOURCE_DIR} COMPILE_OPTIONS)
    list(FILTER options EXCLUDE REGEX "^-W|-gsplit-dwarf")
    separate_arguments(flags UNIX_COMMAND "${CMAKE_CXX_FLAGS} ${CMAKE_CXX_FLAGS_DEBUG}")
    set(defines -DFMT_SHARED -DGLM_FORCE_LEFT_HANDED -DGLM_FORCE_SILENT_WARNINGS -DGLM_FORCE_XYZW_ONLY)
    file(READ ${CMAKE_SOURCE_DIR}/cmake/Precompiled.h text)
    string(SHA1 name "${text};${options};${flags};${ARGN};pthread;${CMAKE_CXX_COMPILER_VERSION}")
    set(folder $ENV{HOME}/.cache/quorbel/${name})
    set(made ${folder}/Precompiled.pch)
    if(NOT EXISTS ${made})
        file(MAKE_DIRECTORY ${folder})
        file(WRITE ${folder}/Precompiled.h "${text}")
        string(RANDOM part)
        execute_process(COMMAND ${CMAKE_CXX_COMPILER} -std=c++20 -pthread ${defines} ${ARGN} ${flags} ${options}
            -Xclang -fno-pch-timestamp -x c++-header ${folder}/Precompiled.h -o ${made}.${part} COMMAND_ERROR_IS_FATAL ANY)
        file(RENAME ${made}.${part} ${made})
    endif()
    set(${variable} ${made} PARENT_SCOPE)
endfunction()

function(precompile target)
    if(QUORBEL_SHARED_HEADERS)
        get_target_property(libraries ${target} LINK_LIBRARIES)
        if(libraries MATCHES "GTest")
            share_precompiled_headers(headers -DGTEST_HAS_PTHREAD=1)
        else()
            share_precompiled_headers(headers)
        endif()
        target_compile_options(${target} PRIVATE -pthread -Wno-macro-redefined "SHELL:-include-pch ${headers}" "SHELL:-Xclang -fno-pch-timestamp")
        return()
    endif()
    target_precompile_headers(${target} PRIVATE ${CMAKE_SOURCE_DIR}/cmake/Precompiled.h)
    target_compile_options(${target} PRIVATE "SHELL:-Xclang -fno-pch-timestamp")
endfunction()
