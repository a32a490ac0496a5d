/*
 * Offers typed reads and writes over the host's table of value functions. Reads pass through read
 * and writes call setValue, both after a check for null, so an adapter without a table answers
 * false or 0. Names given as narrow text are widened first, while the string methods take wide
 * names as they are.
 */
#include "input/data_access_adapter.h"

#include <windows.h>

#include "foundation/text/text_conversion.h"

namespace {

std::u16string wideName(const char* name) {
    return multiByteToWide(name, CP_THREAD_ACP);
}

// Most texts fit; only a longer one costs a second call.
constexpr DWORD usualTextSize = 1024;

}  // namespace

DataAccessAdapter::DataAccessAdapter(const CDB_DataAccess_S* access) {
    if (access)
        access_ = *access;
}

bool DataAccessAdapter::read(const std::u16string& name, void* buffer, DWORD size,
                             DWORD& needed) const {
    needed = 0;
    return access_.getValue &&
           access_.getValue(access_.context, name.c_str(), buffer, size, &needed) == 1;
}

bool DataAccessAdapter::getBlob(const char* name, Bytes& bytes) const {
    const std::u16string wide = wideName(name);
    DWORD size = 0;
    // Asks for the size only. The answer counts just for size 0, where it tells an empty value
    // from one that can't be read.
    const bool answered = read(wide, nullptr, 0, size);
    bytes.assign(size, 0);
    // The size goes in twice, by value and by reference. The copy is taken before read sets needed
    // to 0, so the host still gets the full buffer size.
    return size == 0 ? answered : read(wide, bytes.data(), size, size);
}

DWORD DataAccessAdapter::getBuffer(const char* name, void* buffer, DWORD size) const {
    DWORD needed = 0;
    return read(wideName(name), buffer, size, needed) ? needed : 0;
}

bool DataAccessAdapter::getDword(const char* name, DWORD* value) const {
    DWORD needed = 0;
    return value && read(wideName(name), value, sizeof *value, needed);
}

DWORD DataAccessAdapter::driverType() const {
    DWORD type = 0;
    // The result can be ignored because type stays 0 when the host function is missing.
    getDword("common_scope::DriverType", &type);
    return type;
}

bool DataAccessAdapter::getString(const std::u16string& name, std::u16string* text) const {
    if (!text)
        return false;
    DWORD needed = 0;
    // Values are stored without their terminator: there is always room for one more character.
    std::u16string buffer(usualTextSize / sizeof(WCHAR) + 1, u'\0');
    // The first try offers 1024 bytes, or 512 characters. If it fails, needed sets the second
    // size: 3000 bytes lead to a request for 3002 and a buffer of 1502 characters, whose last one
    // stays zero and ends the text.
    if (!read(name, buffer.data(), usualTextSize, needed)) {
        const DWORD size = needed + sizeof(WCHAR);
        buffer.assign(size / sizeof(WCHAR) + 1, u'\0');
        if (!read(name, buffer.data(), size, needed))
            return false;
    }
    *text = buffer.c_str();
    return true;
}

bool DataAccessAdapter::setBlob(const char* name, const void* data, DWORD size) const {
    return data && access_.setValue &&
           access_.setValue(access_.context, wideName(name).c_str(), data, size) == 1;
}

bool DataAccessAdapter::setDword(const char* name, DWORD value) const {
    return setBlob(name, &value, sizeof value);
}

bool DataAccessAdapter::setString(const std::u16string& name, const std::u16string& text) const {
    // The size is in bytes and leaves out the terminator: "abc" is stored as 6 bytes. An empty
    // text is passed on with size 0.
    return access_.setValue &&
           access_.setValue(access_.context, name.c_str(), text.data(),
                            static_cast<DWORD>(text.size() * sizeof(WCHAR))) == 1;
}
