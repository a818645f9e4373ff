# Warnings are errors; floating point gives the same results on every device.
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
    set(cache CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1)
    if(CMAKE_DISABLE_PRECOMPILE_HEADERS)
        # Without those headers, which name the place where they lie, the cache serves all trees of this machine alike.
        # It keeps nothing whose headers changed while it was compiled: others would get what fits no tree.
        list(APPEND cache CCACHE_DEPEND=1 CCACHE_SLOPPINESS=time_macros CCACHE_NAMESPACE=trees)
    else() # precompiled headers carry no time of their own, so it may trust them
        list(APPEND cache CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime)
    endif()
    set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_COMMAND} -E env ${cache} ${CCACHE})
endif()

function(precompile target)
    target_precompile_headers(${target} PRIVATE ${CMAKE_SOURCE_DIR}/cmake/Precompiled.h)
    target_compile_options(${target} PRIVATE "SHELL:-Xclang -fno-pch-timestamp")
endfunction()
