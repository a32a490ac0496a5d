# luabind for Lua 5.1, which the distribution has as a source package only.
pkg_check_modules(lua REQUIRED IMPORTED_TARGET lua5.1-c++)
execute_process(COMMAND ${CMAKE_SOURCE_DIR}/tools/luabind.sh
                OUTPUT_VARIABLE luabind_folder OUTPUT_STRIP_TRAILING_WHITESPACE
                COMMAND_ERROR_IS_FATAL ANY)
add_library(luabind STATIC IMPORTED)
set_target_properties(luabind PROPERTIES
    IMPORTED_LOCATION ${luabind_folder}/lib/libluabind.a
    INTERFACE_INCLUDE_DIRECTORIES ${luabind_folder}/include
    INTERFACE_COMPILE_DEFINITIONS "LUABIND_USE_CXX11;BOOST_ALLOW_DEPRECATED_HEADERS;BOOST_BIND_GLOBAL_PLACEHOLDERS"
    INTERFACE_LINK_LIBRARIES PkgConfig::lua)
