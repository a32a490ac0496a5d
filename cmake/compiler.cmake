set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_POSITION_INDEPENDENT_CODE ON)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)

if(NOT CMAKE_BUILD_TYPE)
    set(CMAKE_BUILD_TYPE RelWithDebInfo CACHE STRING "" FORCE)
endif()
set(CMAKE_CXX_FLAGS_RELWITHDEBINFO "-O2 -g1")
# At -O3, GCC 12 warns of copies within texts that can't happen.
set(CMAKE_CXX_FLAGS_RELEASE "-O3 -DNDEBUG -Wno-restrict")
# The tests run the same code under the sanitizers; -Og compiles faster than -O1 and runs as fast.
set(CMAKE_CXX_FLAGS_SANITIZE "-Og -g1 -fno-omit-frame-pointer")

# -fno-gnu-unique: a module that holds a unique symbol is never unloaded by dlclose.
add_compile_options(-Wall -Wextra -Werror -fno-gnu-unique)

set(LUMBEX_SANITIZE "" CACHE STRING "Sanitizers, as for -fsanitize=")
if(LUMBEX_SANITIZE)
    # vptr checks compare type data by address, which differs between modules.
    add_compile_options(-fsanitize=${LUMBEX_SANITIZE} -fno-sanitize=vptr
                        -fno-sanitize-recover=all)
    add_link_options(-fsanitize=${LUMBEX_SANITIZE})
endif()

find_program(CCACHE ccache)
if(CCACHE)
    set(CMAKE_CXX_COMPILER_LAUNCHER
        ${CMAKE_COMMAND} -E env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 ${CCACHE})
endif()
