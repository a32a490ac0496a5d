#include "services/job_codes/job_code_wrapper.h"

#include <winreg.h>

#include "foundation/storage/registry.h"
#include "foundation/text/text_conversion.h"
#include "services/job_codes/job_code_module.h"
#include "services/job_codes/stored_bytes.h"

bool JobCodeWrapper::bind(const std::u16string& modulePath, const std::u16string& printerName) {
    unbind();
    printerName_ = printerName;
    file_ = DllFile::create(modulePath.c_str(), false);
    const auto getInterface =
        file_ ? file_->function<GetJobCodeInterface>("JCGetInterface") : nullptr;
    const void* found = nullptr;
    if (!getInterface || getInterface(jobCodeValuesId, &found) != 0 || !found) {
        unbind();
        return false;
    }
    values_ = static_cast<const JobCodeValues*>(found);
    if (values_->open(printerName_.c_str(), &context_) == 0)
        return true;
    context_ = nullptr;
    unbind();
    return false;
}

void JobCodeWrapper::unbind() {
    if (context_)
        values_->close(context_);
    context_ = nullptr;
    if (values_)
        if (const auto dispose = file_->function<DisposeJobCodeInterface>("JCDisposeInterface"))
            dispose(values_);
    values_ = nullptr;
    file_.reset();
}

std::u16string JobCodeWrapper::getTextValue(DWORD kind) const {
    constexpr DWORD wideText = 1;
    const CriticalSectionGuard guard(lock_);
    DWORD size = 0;
    if (!context_ || values_->get(context_, kind, wideText, nullptr, 0, &size) != 0 || size == 0)
        return {};
    // With a zero behind it, whatever the module writes.
    std::u16string text(size / sizeof(WCHAR) + 1, u'\0');
    if (values_->get(context_, kind, wideText, text.data(), size, &size) != 0)
        return {};
    text.back() = u'\0';
    text.resize(text.find(u'\0'));
    return text;
}

// One value holds the names of both files, with a quotation mark between them.
std::u16string JobCodeWrapper::getFileName() const {
    const std::u16string names = getTextValue(5);
    return names.substr(0, names.find(u'"'));
}

std::u16string JobCodeWrapper::getDocumentServerFileName() const {
    const std::u16string names = getTextValue(5);
    return names.substr(names.find(u'"') + 1);
}

std::u16string JobCodeWrapper::getUserCode() const {
    const CriticalSectionGuard guard(lock_);
    Bytes bytes;
    readRegistryBinary(HKEY_CURRENT_USER, u"Software\\MORVA\\JOBCODE\\JCUserCode", printerName_,
                       bytes);
    return decodeStoredText(translator_, bytes);
}

std::u16string decodeStoredText(Encrypt& translator, const Bytes& bytes) {
    Bytes text;
    decodeStoredBytes(translator, bytes, text);
    return multiByteToWide({text.begin(), text.end()}, getUiCodePage());
}
