#pragma once

#include "foundation/system/critical_section.h"
#include "foundation/system/dll_file.h"
#include "services/job_codes/encrypt.h"

struct JobCodeValues;

// Reads what the job-code module knows of a printer's user. Without the module all values are
// empty.
class JobCodeWrapper {
public:
    // `lock` keeps the module's calls of several threads apart. Both must outlive the object.
    JobCodeWrapper(Encrypt& translator, CriticalSection* lock)
        : translator_(translator), lock_(lock) {}
    ~JobCodeWrapper() { unbind(); }
    JobCodeWrapper(const JobCodeWrapper&) = delete;
    JobCodeWrapper& operator=(const JobCodeWrapper&) = delete;

    bool bind(const std::u16string& modulePath, const std::u16string& printerName);
    void unbind();

    std::u16string getUserName() const { return getTextValue(2); }
    std::u16string getPassword() const { return getTextValue(3); }
    std::u16string getUserId() const { return getTextValue(4); }
    std::u16string getFileName() const;
    std::u16string getDocumentServerFileName() const;
    std::u16string getDocumentServerPassword() const { return getTextValue(8); }
    std::u16string getLoginUserName() const { return getTextValue(9); }
    std::u16string getLoginPassword() const { return getTextValue(10); }
    std::u16string getBillingCode() const { return getTextValue(16); }
    // From the user's registry, where a former release kept it.
    std::u16string getUserCode() const;

private:
    std::u16string getTextValue(DWORD kind) const;

    Encrypt& translator_;
    CriticalSection* lock_;
    std::u16string printerName_;
    std::unique_ptr<DllFile> file_;
    const JobCodeValues* values_ = nullptr;
    HANDLE context_ = nullptr;
};

// A text that was stored with the fixed key; empty when it can't be read.
std::u16string decodeStoredText(Encrypt& translator, const Bytes& bytes);
