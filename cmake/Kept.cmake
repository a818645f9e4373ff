# Makes files with a tool, or takes those that this machine made before from the same sources.
#     cmake -DSOURCES=<files> -DTOOL=<command;arguments> -DCACHE=<folder> -DFOLDER=<folder> -P Kept.cmake
# The tool gets the folder for what it makes as its last argument. One that makes several things from the same sources
# needs a -DNAME for each.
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

if(NOT EXISTS ${kept}) # made under another name first: whoever else builds sees all of it or nothing
    string(RANDOM LENGTH 8 tail)
    set(unfinished ${CACHE}/unfinished-${tail})
    file(MAKE_DIRECTORY ${unfinished})
    execute_process(COMMAND ${TOOL} ${unfinished} RESULT_VARIABLE problem)
    if(NOT problem EQUAL 0)
        file(REMOVE_RECURSE ${unfinished})
        message(FATAL_ERROR "${tool} failed: ${problem}")
    endif()
    file(RENAME ${unfinished} ${kept} RESULT problem)
    file(REMOVE_RECURSE ${unfinished}) # still there when another build was faster
endif()
file(GLOB made ${kept}/*)
foreach(file ${made})
    get_filename_component(name ${file} NAME)
    configure_file(${file} ${FOLDER}/${name} COPYONLY)
    file(TOUCH ${FOLDER}/${name})
endforeach()
