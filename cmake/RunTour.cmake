# Lets the program take pictures of itself, and looks whether they are all there. They stay, to be looked at.
#     cmake -DPROGRAM=<file> -DFOLDER=<folder> -DPICTURES=<count> "-DOPTIONS=<what the tour needs>" -P RunTour.cmake
# In the options @ stands for the folder.
set(SmallestPicture 20000) # bytes: an empty screen takes less
file(REMOVE_RECURSE ${FOLDER})
file(MAKE_DIRECTORY ${FOLDER}/data)
set(ENV{SDL_VIDEODRIVER} offscreen)
set(ENV{XDG_DATA_HOME} ${FOLDER}/data) # a player of its own
string(REPLACE "@" "${FOLDER}" OPTIONS "${OPTIONS}")
separate_arguments(options UNIX_COMMAND "${OPTIONS}")
get_filename_component(home ${PROGRAM} DIRECTORY)
execute_process(COMMAND ${PROGRAM} ${options} WORKING_DIRECTORY ${home} RESULT_VARIABLE result
    OUTPUT_FILE ${FOLDER}/log.txt ERROR_FILE ${FOLDER}/log.txt)
file(READ ${FOLDER}/log.txt log)
if(log MATCHES "there is nothing to show the game on")
    message("skipped: no graphics")
    return()
endif()
if(NOT result EQUAL 0)
    message(FATAL_ERROR "The tour ended with ${result}:\n${log}")
endif()

file(GLOB pictures ${FOLDER}/*.png ${FOLDER}/*.jpg)
list(FILTER pictures EXCLUDE REGEX "/sheet_")
list(LENGTH pictures count)
if(NOT count EQUAL PICTURES)
    message(SEND_ERROR "${count} pictures instead of ${PICTURES} in ${FOLDER}")
endif()
set(last)
foreach(picture ${pictures})
    file(SIZE ${picture} size)
    file(SHA1 ${picture} hash)
    if(size LESS SmallestPicture)
        message(SEND_ERROR "${picture} shows nothing")
    elseif(hash STREQUAL last)
        message(SEND_ERROR "${picture} shows what the one before shows")
    endif()
    set(last ${hash})
endforeach()
