# Reading the standard library is much of the work for a small file, so it is read once for all build folders
# and work trees of a machine. No header of ours belongs here: a change of it would compile everything anew.
set(STANDARD_HEADERS
    algorithm array charconv chrono cmath coroutine cstdint deque filesystem functional map memory numeric
    optional random ranges set span string string_view unordered_map utility variant vector)

# The target's files begin with the standard headers and those given, compiled with that optimization.
function(read_headers_once TARGET OPTIMIZATION)
    set(TEXT "#pragma GCC system_header\n")
    foreach(HEADER ${STANDARD_HEADERS} ${ARGN})
        string(APPEND TEXT "#include <${HEADER}>\n")
    endforeach()
    get_directory_property(OPTIONS COMPILE_OPTIONS)
    set(COMMAND ${CMAKE_CXX_COMPILER} -std=c++20 ${OPTIONS} ${OPTIMIZATION} ${PLATFORM_CFLAGS_OTHER} -w)
    if(CMAKE_CXX_COMPILER_ID STREQUAL Clang)
        list(APPEND COMMAND -fpch-instantiate-templates -Xclang -fno-pch-timestamp)
        execute_process(COMMAND dpkg-query -W libc6-dev OUTPUT_VARIABLE LIBRARY) # it refuses what was read from another
    endif()

    set(CACHES $ENV{XDG_CACHE_HOME})
    if(NOT CACHES)
        set(CACHES $ENV{HOME}/.cache)
    endif()
    file(MAKE_DIRECTORY ${CACHES}/cairnhold-headers)
    file(REAL_PATH ${CACHES}/cairnhold-headers FOLDER)
    execute_process(COMMAND ${CMAKE_CXX_COMPILER} --version OUTPUT_VARIABLE RELEASE) # a package's revision counts too
    string(SHA1 KEY "${RELEASE} ${LIBRARY} ${GTest_VERSION} ${COMMAND} ${TEXT}")
    set(HEADER ${FOLDER}/${KEY}.hpp)
    set(COMPILED ${HEADER}.gch)
    if(CMAKE_CXX_COMPILER_ID STREQUAL Clang)
        set(COMPILED ${HEADER}.pch)
    endif()

    file(LOCK ${HEADER}.lock GUARD FUNCTION)
    if(NOT EXISTS ${COMPILED})
        file(WRITE ${HEADER} "${TEXT}")
        execute_process(COMMAND ${COMMAND} -x c++-header ${HEADER} -o ${COMPILED}.new COMMAND_ERROR_IS_FATAL ANY)
        file(RENAME ${COMPILED}.new ${COMPILED})
    endif()
    set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${COMPILED}) # a cache may be emptied
    target_compile_options(${TARGET} PRIVATE ${OPTIMIZATION} "SHELL:-include \"${HEADER}\"")
endfunction()
