# Fails when a file includes what its folder must not know. Each rule: a pattern for
# includes, and the only folders (below the root) that may use it.
set(rules
    "game/=game/|tests/game/|tests/support/|bench/|tools/"
    "SDL=engine/app/sdl/"
    "GLES=engine/render/gl/"
    "EGL=engine/render/gl/"
    "ft2build=engine/text/"
    "hb=engine/text/"
    "unicode/=engine/base/|engine/text/"
    "sndfile=engine/audio/"
    "nlohmann=engine/store/|tools/")

file(GLOB_RECURSE files RELATIVE ${ROOT} ${ROOT}/engine/*.h ${ROOT}/engine/*.cpp ${ROOT}/game/*.h ${ROOT}/game/*.cpp)
set(broken 0)
foreach(file ${files})
    file(STRINGS ${ROOT}/${file} includes REGEX "^[ \t]*#[ \t]*include")
    foreach(line ${includes})
        foreach(rule ${rules})
            string(REGEX MATCH "^([^=]+)=(.+)$" parts "${rule}")
            set(pattern ${CMAKE_MATCH_1})
            set(allowed ${CMAKE_MATCH_2})
            if(line MATCHES "[<\"](\\.\\./)*${pattern}" AND NOT file MATCHES "^(${allowed})")
                message(SEND_ERROR "${file}: ${line}\n  only ${allowed} may include ${pattern}")
                set(broken 1)
            endif()
        endforeach()
    endforeach()
endforeach()
