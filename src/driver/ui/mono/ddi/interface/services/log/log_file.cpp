#include "services/log/log_file.h"

#include <windows.h>

#include "foundation/files/locked_files.h"
#include "foundation/system/unique_handle.h"
#include "foundation/text/strings.h"
#include "foundation/text/text_conversion.h"

namespace {

constexpr LONGLONG longestLog = 0x100000;

// Everyone who writes to the file waits for it, also under other accounts.
class LogMutex {
public:
    explicit LogMutex(const std::u16string& path) {
        const AccessList everyone{{Account::Everyone, true, GENERIC_ALL, u""}};
        SharedAttributes attributes(&everyone);
        mutex_.reset(CreateMutexW(attributes.get(), FALSE, replaceChar(path, u'\\', u'/').c_str()));
        WaitForSingleObject(mutex_.get(), INFINITE);
    }
    ~LogMutex() { ReleaseMutex(mutex_.get()); }
    LogMutex(const LogMutex&) = delete;
    LogMutex& operator=(const LogMutex&) = delete;

private:
    UniqueHandle mutex_;
};

UniqueHandle openLog(const std::u16string& path, DWORD disposition) {
    UniqueHandle file = ownHandle(CreateFileW(path.c_str(), GENERIC_WRITE, 0, nullptr, disposition,
                                              FILE_ATTRIBUTE_NORMAL, nullptr));
    if (file)
        SetFilePointer(file.get(), 0, nullptr, FILE_END);
    return file;
}

// Half a character, as a cut name may end with, would make the whole text invalid.
std::string toUtf8(std::u16string_view text) {
    std::u16string whole(text);
    for (std::size_t i = 0; i < whole.size(); ++i) {
        const bool isPair = (whole[i] & 0xFC00) == 0xD800 && i + 1 < whole.size() &&
                            (whole[i + 1] & 0xFC00) == 0xDC00;
        if (isPair)
            ++i;
        else if ((whole[i] & 0xF800) == 0xD800)
            whole[i] = u'\uFFFD';
    }
    return wideToUtf8(whole);
}

void write(const UniqueHandle& file, std::u16string_view text) {
    const std::string bytes = toUtf8(text);
    DWORD written = 0;
    if (file)
        WriteFile(file.get(), bytes.data(), static_cast<DWORD>(bytes.size()), &written, nullptr);
}

}  // namespace

void appendToLog(const std::u16string& path, std::u16string_view text) {
    const LogMutex mutex(path);
    write(openLog(path, OPEN_ALWAYS), text);
}

void appendToLimitedLog(const std::u16string& path, const std::u16string& backupPath,
                        std::u16string_view text) {
    // Held to the end, so that only one of those who find the file too long makes the backup.
    const LogMutex mutex(path);
    UniqueHandle file = openLog(path, OPEN_ALWAYS);
    LARGE_INTEGER size;
    if (file && GetFileSizeEx(file.get(), &size) && size.QuadPart > longestLog) {
        file.reset();
        const bool isKept = copyFileLocked(path, backupPath, true);
        file = openLog(path, isKept ? TRUNCATE_EXISTING : OPEN_ALWAYS);
    }
    write(file, text);
}
