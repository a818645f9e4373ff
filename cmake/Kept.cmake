# Runs a tool that makes files, or copies the result of an earlier run on this machine with the same sources.
#     cmake -DSOURCES=<files> -DTOOL=<command;arguments> -DCACHE=<folder> -DFOLDER=<folder> -P Kept.cmake
# The tool gets its output folder as last argument. If it makes several things from the same sources, each of them needs
# its own -DNAME.
set(hashes)
foreach(source ${SOURCES})
    file(SHA256 ${source} hash)
    string(APPEND hashes ${hash})
endforeach()
string(SHA256 key "${hashes}")
string(SUBSTRING ${key} 0 16 key)
list(GET TOOL 0 tool)
get_filename_component(tool ${tool} NAME)
if(NOT NAME)
    set(NAME ${tool})
endif()
set(kept ${CACHE}/${NAME}-${key})

if(NOT EXISTS ${kept}) # made in a temporary folder first, so that other builds never see half of it
    string(RANDOM LENGTH 8 tail)
    set(unfinished ${CACHE}/unfinished-${tail})
    file(MAKE_DIRECTORY ${unfinished})
    execute_process(COMMAND ${TOOL} ${unfinished} RESULT_VARIABLE problem)
    if(NOT problem EQUAL 0)
        file(REMOVE_RECURSE ${unfinished})
        message(FATAL_ERROR "${tool} failed: ${problem}")
    endif()
    file(RENAME ${unfinished} ${kept} RESULT problem)
    file(REMOVE_RECURSE ${unfinished}) # it still exists if another build was faster
endif()
file(GLOB made ${kept}/*)
foreach(file ${made})
    get_filename_component(name ${file} NAME)
    configure_file(${file} ${FOLDER}/${name} COPYONLY)
    file(TOUCH ${FOLDER}/${name})
endforeach()
