# Compiles the standard library's headers once and gives them to all files. The result lies beside the compiler cache and
# not in the build folder: its path is among everybody's flags, and only one that all clones share lets a fresh clone be
# served from the cache at once.

set(HEADERS
    algorithm any array atomic bit charconv chrono cmath coroutine cstddef cstdint cstdio cstdlib cstring deque
    exception filesystem functional initializer_list limits map memory mutex numeric optional set span stdexcept string
    string_view thread tuple type_traits typeindex typeinfo unordered_map unordered_set utility variant vector)
list(TRANSFORM HEADERS REPLACE "(.+)" "#include <\\1>\n")
string(CONCAT SOURCE ${HEADERS})

get_directory_property(OPTIONS COMPILE_OPTIONS)
separate_arguments(FLAGS UNIX_COMMAND "${CMAKE_CXX_FLAGS} ${CMAKE_CXX_FLAGS_GAME}")
list(APPEND FLAGS ${OPTIONS} -D_REENTRANT -std=c++20)

# A library that was updated needs a new one.
execute_process(COMMAND ${CMAKE_CXX_COMPILER} -print-file-name=libstdc++.so OUTPUT_VARIABLE LIBRARY
                OUTPUT_STRIP_TRAILING_WHITESPACE)
file(REAL_PATH "${LIBRARY}" LIBRARY)
file(TIMESTAMP "${LIBRARY}" LIBRARY_TIME)
string(MD5 KEY "${CMAKE_CXX_COMPILER_VERSION};${LIBRARY_TIME};${FLAGS};${SOURCE}")

set(FOLDER "$ENV{HOME}/.cache/busgame/${KEY}")
file(MAKE_DIRECTORY "${FOLDER}")
if(NOT EXISTS "${FOLDER}/standard.pch")
  string(RANDOM LENGTH 12 NAME) # two clones may get here together
  file(WRITE "${FOLDER}/standard.h" "${SOURCE}")
  execute_process(COMMAND ${CMAKE_CXX_COMPILER} ${FLAGS} -Xclang -fno-pch-timestamp -x c++-header standard.h -o ${NAME}
                  WORKING_DIRECTORY "${FOLDER}" COMMAND_ERROR_IS_FATAL ANY)
  file(RENAME "${FOLDER}/${NAME}" "${FOLDER}/standard.pch")
endif()
add_compile_options("SHELL:-include-pch ${FOLDER}/standard.pch")
