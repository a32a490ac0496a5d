/*
 * Reads, writes and deletes typed values that the spooler keeps for a printer under one key. The
 * public calls join scope and name into one value name and pass it to a few private calls, which
 * share a `WinSpool` object made at the first access. `getBinary` and `getString` go through
 * `readInForce`, which may answer with a pending upgrade's value. Exceptions caught by the
 * function try blocks come back as false, like other failures.
 */
#include "foundation/storage/printer_data_store.h"

#include <winerror.h>
#include <winreg.h>
#include <winspool.h>

#include "foundation/storage/stored_values.h"

namespace {

// With this key the spooler calls without a key name are used, with another one the `Ex` calls,
// which also get `key_`. `read`, `readWhole` and `write` must choose alike, or written values
// would not be found again.
constexpr std::u16string_view driverDataKey = u"PrinterDriverData";

}  // namespace

std::u16string makeScopedValueName(const std::u16string& scope, const std::u16string& name) {
    // Scope `common_scope` and name `PDL` give `common_scope::PDL`. Values already stored are
    // found by this text, so another format would lose them.
    return scope.empty() ? name : scope + u"::" + name;
}

// Both pointers are only borrowed and must outlive the store. Nothing is opened yet;
// `prepareSpooler` does that at the first access.
PrinterDataStore::PrinterDataStore(PrinterHandle* printer, CriticalSection* lock,
                                   std::u16string key)
    : printer_(printer), lock_(lock), key_(std::move(key)) {}

// A null printer, or a `create` that throws or gives nothing, leaves `spooler_` empty and answers
// false; the next access tries again.
bool PrinterDataStore::prepareSpooler() try {
    if (!spooler_ && printer_)
        spooler_ = WinSpool::create(printer_, lock_);
    return spooler_ != nullptr;
} catch (const std::exception&) {
    return false;
}

bool PrinterDataStore::read(const std::u16string& valueName, DWORD type, BYTE* data, DWORD size,
                            DWORD* needed) {
    if (!prepareSpooler())
        return false;
    return key_ == driverDataKey
               ? spooler_->getData(valueName.c_str(), &type, data, size, needed)
               : spooler_->getDataEx(key_.c_str(), valueName.c_str(), &type, data, size, needed);
}

bool PrinterDataStore::readWhole(const std::u16string& name, const std::u16string& scope,
                                 DWORD type, Bytes& bytes) try {
    if (!prepareSpooler())
        return false;
    const std::u16string valueName = makeScopedValueName(scope, name);
    return key_ == driverDataKey
               ? spooler_->getDataToVector(valueName.c_str(), &type, bytes)
               : spooler_->getDataExToVector(key_.c_str(), valueName.c_str(), &type, bytes);
} catch (const std::exception&) {
    return false;
}

bool PrinterDataStore::write(const std::u16string& name, const std::u16string& scope, DWORD type,
                             const BYTE* data, DWORD size) try {
    if (!prepareSpooler())
        return false;
    const std::u16string valueName = makeScopedValueName(scope, name);
    return key_ == driverDataKey
               ? spooler_->setData(valueName.c_str(), type, data, size)
               : spooler_->setDataEx(key_.c_str(), valueName.c_str(), type, data, size);
} catch (const std::exception&) {
    return false;
}

// Uses `getDword`, which does not pass through `readInForce`; otherwise the two would call each
// other without end. A missing flag counts as no upgrade, as does a number other than 1.
bool PrinterDataStore::isUpgradePending() {
    DWORD pending = 0;
    return getDword(u"Upgrade_Bidi_Worked", pending, u"common_scope") && pending == 1;
}

// Redirects two names while an upgrade is pending: `Device_Settings` to `Upgrade_Bidi_Settings`
// and `PrinterModelName` to `Upgrade_Bidi_ModelName`, read in the caller's scope. Other names, an
// incomplete upgrade or a failed read end at the ordinary value.
bool PrinterDataStore::readInForce(const std::u16string& name, const std::u16string& scope,
                                   DWORD type, Bytes& bytes) {
    const bool isSettings = name == u"Device_Settings";
    if ((isSettings || name == u"PrinterModelName") && isUpgradePending()) {
        const std::u16string settings = u"Upgrade_Bidi_Settings";
        const std::u16string model = u"Upgrade_Bidi_ModelName";
        // An upgrade that was cut short may have left less: the settings belong to the model.
        const bool isWhole = hasValue(settings, u"ui_scope") && hasValue(model, u"common_scope");
        // When somebody takes it over meanwhile, its values are in their own places first.
        if (isWhole && readWhole(isSettings ? settings : model, scope, type, bytes) &&
            isUpgradePending())
            return true;
    }
    return readWhole(name, scope, type, bytes);
}

bool PrinterDataStore::setDword(const std::u16string& name, DWORD value,
                                const std::u16string& scope) {
    return write(name, scope, REG_DWORD, reinterpret_cast<const BYTE*>(&value), sizeof(value));
}

bool PrinterDataStore::setBinary(const std::u16string& name, const BYTE* data, DWORD size,
                                 const std::u16string& scope) {
    return write(name, scope, REG_BINARY, data, size);
}

bool PrinterDataStore::setBytes(const std::u16string& name, const Bytes& bytes,
                                const std::u16string& scope) {
    return setBinary(name, bytes.data(), static_cast<DWORD>(bytes.size()), scope);
}

bool PrinterDataStore::setStringValue(const std::u16string& name, const std::u16string& value,
                                      const std::u16string& scope) {
    // The size is in bytes and counts the terminating zero: `AB` gives (2 + 1) * 2 = 6.
    return write(name, scope, REG_SZ, reinterpret_cast<const BYTE*>(value.c_str()),
                 static_cast<DWORD>((value.size() + 1) * sizeof(WCHAR)));
}

bool PrinterDataStore::getDword(const std::u16string& name, DWORD& value,
                                const std::u16string& scope) try {
    // Read into a local first, so that `value` keeps the caller's default when the read fails.
    DWORD stored = 0;
    DWORD needed = 0;
    if (!read(makeScopedValueName(scope, name), REG_DWORD, reinterpret_cast<BYTE*>(&stored),
              sizeof(stored), &needed))
        return false;
    value = stored;
    return true;
} catch (const std::exception&) {
    return false;
}

bool PrinterDataStore::getBinary(const std::u16string& name, Bytes& bytes,
                                 const std::u16string& scope) {
    return readInForce(name, scope, REG_BINARY, bytes);
}

bool PrinterDataStore::getString(const std::u16string& name, std::u16string& text,
                                 const std::u16string& scope) {
    Bytes bytes;
    if (!readInForce(name, scope, REG_SZ, bytes))
        return false;
    text = textFromBytes(bytes);
    return true;
}

std::u16string PrinterDataStore::getPageLanguage() {
    std::u16string language;
    getString(u"PDL", language, u"common_scope");
    return language;
}

bool PrinterDataStore::getStringList(const std::u16string& name, WideStrings& list,
                                     const std::u16string& scope) {
    Bytes bytes;
    if (!readWhole(name, scope, REG_MULTI_SZ, bytes))
        return false;
    list.clear();
    const auto units = reinterpret_cast<const WCHAR*>(bytes.data());
    const std::size_t count = bytes.size() / sizeof(WCHAR);
    // Counts WCHARs, not bytes. For `A`, zero, `BC`, zero, zero, `count` is 6: the first text
    // moves `position` to 2, the second to 5, where the closing zero ends the loop. Comparing with
    // `count` first stops a list that lacks this zero at its end.
    std::size_t position = 0;
    // The list ends with an empty text, but may be one empty text itself.
    do {
        list.push_back(boundedText(units + position, count - position));
        position += list.back().size() + 1;
    } while (position < count && units[position] != u'\0');
    return true;
}

bool PrinterDataStore::readBinary(const std::u16string& name, BYTE* buffer, DWORD size,
                                  DWORD* needed, const std::u16string& scope) try {
    return read(makeScopedValueName(scope, name), REG_BINARY, buffer, size, needed);
} catch (const std::exception&) {
    return false;
}

bool PrinterDataStore::hasValue(const std::u16string& name, const std::u16string& scope) try {
    DWORD needed = 0;
    // Asks for the size alone, without a buffer. The result is ignored, since a read into zero
    // bytes may fail although the value exists; `needed` decides. A value stored with no bytes
    // therefore counts as missing.
    read(makeScopedValueName(scope, name), REG_NONE, nullptr, 0, &needed);
    return needed != 0;
} catch (const std::exception&) {
    return false;
}

// The name is checked before the scope is put in front, because `common_scope::` alone would no
// longer look empty.
bool PrinterDataStore::deleteValue(const std::u16string& name, const std::u16string& scope) {
    return !name.empty() && printer_ &&
           DeletePrinterDataExW(printer_->getHandle(), key_.c_str(),
                                makeScopedValueName(scope, name).c_str()) == ERROR_SUCCESS;
}

std::u16string getPrinterDirectoryName(PrinterHandle* printer, CriticalSection* lock) {
    std::u16string name;
    PrinterDataStore(printer, lock).getString(u"PrinterDirectoryName", name, u"common_scope");
    return name;
}
