# Sources of one folder tree; a new file is picked up by the next build.
function(lumbex_sources variable)
    set(patterns "")
    foreach(folder ${ARGN})
        list(APPEND patterns ${folder}/*.cpp)
    endforeach()
    file(GLOB_RECURSE found CONFIGURE_DEPENDS ${patterns})
    set(${variable} ${found} PARENT_SCOPE)
endfunction()

# One deliverable. Its objects are a target of their own, NAME_objects, so that tests reach
# its classes without loading the module. SHARED names further object targets that it is made of.
function(lumbex_module name)
    cmake_parse_arguments(arg "" "DESCRIPTION" "SOURCES;INCLUDE;LIBRARIES;SHARED" ${ARGN})
    add_library(${name}_objects OBJECT ${arg_SOURCES})
    target_include_directories(${name}_objects PUBLIC ${arg_INCLUDE})
    target_link_libraries(${name}_objects PUBLIC foundation ${arg_SHARED} ${arg_LIBRARIES})
    set_target_properties(${name}_objects PROPERTIES CXX_VISIBILITY_PRESET hidden
                                                     VISIBILITY_INLINES_HIDDEN ON)

    lumbex_module_file(${name} "${arg_DESCRIPTION}" ${name}_objects foundation ${arg_SHARED})
endfunction()

# A library that the platform loads as a module, with its version resource.
function(lumbex_module_file name description)
    add_library(${name} SHARED)
    target_link_libraries(${name} PRIVATE ${ARGN} platform_module)
    target_compile_definitions(${name} PRIVATE
        "MODULE_NAME=u\"${name}\"" "MODULE_DESCRIPTION=u\"${description}\""
        "MODULE_VERSION=u\"${PROJECT_VERSION}\"" "MODULE_PRODUCT=u\"Lumbex Printer Driver\""
        "MODULE_COMPANY=u\"Morva\"")
    target_link_options(${name} PRIVATE -Wl,-Bsymbolic -Wl,--exclude-libs,ALL)
    set_target_properties(${name} PROPERTIES PREFIX "" SUFFIX ".dll" LINKER_LANGUAGE CXX
                                             CXX_VISIBILITY_PRESET hidden)
endfunction()

# One test program for a folder, its cases known to CTest one by one.
function(lumbex_tests name)
    cmake_parse_arguments(arg "" "" "LIBRARIES" ${ARGN})
    file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/${name}/*.cpp)
    add_executable(${name}_tests ${sources})
    target_link_libraries(${name}_tests PRIVATE ${arg_LIBRARIES} test_support GTest::gmock_main)
    gtest_discover_tests(${name}_tests TEST_PREFIX ${name}. DISCOVERY_MODE PRE_TEST
                         PROPERTIES TIMEOUT 300 ENVIRONMENT PLATFORM_LEAK_CHECK=1)
endfunction()
