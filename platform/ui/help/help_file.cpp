/*
 * Opens a compiled help file through chm_lib and copies single entries out of it into memory. The
 * object owns the library's handle and closes it at its end.
 */
#include "ui/help/help_file.h"

#include <chm_lib.h>

namespace platform {

void HelpFile::Closer::operator()(chmFile* file) const {
    chm_close(file);
}

std::unique_ptr<HelpFile> HelpFile::open(const std::string& hostPath) {
    chmFile* file = chm_open(hostPath.c_str());
    // The constructor is private, so std::make_unique can't call it.
    return file ? std::unique_ptr<HelpFile>(new HelpFile(file)) : nullptr;
}

QByteArray HelpFile::read(const std::string& name) const {
    // 64 MiB. The length comes from the file, so it is checked before memory is set aside for it.
    constexpr LONGUINT64 largest = 0x4000000;
    const std::string path = name.starts_with('/') ? name : "/" + name;
    chmUnitInfo unit;
    if (path.size() > CHM_MAX_PATHLEN ||
        chm_resolve_object(file_.get(), path.c_str(), &unit) != CHM_RESOLVE_SUCCESS ||
        unit.length > largest)
        return {};
    QByteArray contents(static_cast<qsizetype>(unit.length), Qt::Uninitialized);
    const auto size =
        chm_retrieve_object(file_.get(), &unit, reinterpret_cast<unsigned char*>(contents.data()),
                            0, static_cast<LONGINT64>(unit.length));
    // Cuts off the bytes that weren't filled; a failed read leaves nothing.
    contents.truncate(static_cast<qsizetype>(std::max<LONGINT64>(size, 0)));
    return contents;
}

}  // namespace platform
