#include "foundation/files/locked_files.h"
#include "foundation/text/text_conversion.h"
#include "script/lua/luabind_table.h"
#include "script/utility/utility_tables.h"

namespace {

// Scripts ask with "exists_dir" whether the folder is there.
bool makeFolder(const std::string& path) {
    createDirectoryLocked(utf8ToWide(path));
    return true;
}

template <bool (*Operation)(const std::u16string&)>
bool withPath(const std::string& path) {
    return Operation(utf8ToWide(path));
}

template <bool (*Copy)(const std::u16string&, const std::u16string&, bool)>
bool copyPaths(const std::string& source, const std::string& target, bool overwrite) {
    return Copy(utf8ToWide(source), utf8ToWide(target), overwrite);
}

template <bool (*Copy)(const std::u16string&, const std::u16string&, bool)>
bool copyNewPaths(const std::string& source, const std::string& target) {
    return copyPaths<Copy>(source, target, false);
}

}  // namespace

void registerFileModule(lua_State* state) {
    using luabind::def;
    addToLuaTable(
        state, "File", def("make_dir", &makeFolder),
        def("remove_dir", &withPath<removeDirectoryTreeLocked>),
        def("copy_dir", &copyNewPaths<copyDirectoryTree>),
        def("copy_dir", &copyPaths<copyDirectoryTree>),
        def("exists_dir", &withPath<directoryExistsLocked>),
        def("remove", &withPath<deleteFileLocked>), def("copy", &copyNewPaths<copyFileLocked>),
        def("copy", &copyPaths<copyFileLocked>), def("exists", &withPath<fileExistsLocked>));
}
