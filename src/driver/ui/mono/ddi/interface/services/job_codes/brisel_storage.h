#pragma once

#include "foundation/printer/printer_folders.h"
#include "services/job_codes/encrypt.h"
#include "services/printer_environment.h"

// Where job codes lie, encoded. A value that can't be encoded isn't written: what was there stays.
class BriselStorageIF {
public:
    virtual ~BriselStorageIF() = default;
    virtual bool getDefaultJobCode(Bytes& code) = 0;
    virtual bool getCurrentJobCode(Bytes& code) = 0;
    virtual bool setDefaultJobCode(const Bytes& code) = 0;
    virtual bool setCurrentJobCode(const Bytes& code) = 0;
};

// What is needed to find a printer's codes.
struct JobCodeOwner {
    PrinterEnvironment environment;
    Encrypt* translator = nullptr;
    std::u16string driverName;
    std::u16string printerDirectoryName;
    std::u16string printerName;  // in the directory service

    bool complete() const {
        return environment.complete() && translator && !driverName.empty() &&
               !printerDirectoryName.empty() && !printerName.empty();
    }
};
JobCodeOwner makeJobCodeOwner(const PrinterEnvironment& environment, Encrypt* translator);

// In the registry of the user for whom the thread works. Printers that share a data folder share
// the current code. Besides codes, it keeps what a print job leaves for its next step, by name.
class RegistryBriselStorage : public BriselStorageIF {
public:
    explicit RegistryBriselStorage(const JobCodeOwner& owner);

    bool getDefaultJobCode(Bytes& code) override;
    bool getCurrentJobCode(Bytes& code) override;
    bool setDefaultJobCode(const Bytes& code) override;
    bool setCurrentJobCode(const Bytes& code) override;
    void deleteCurrentJobCode();
    // What a former release had installed when the user stored a code with it.
    bool getFormerInstalledSettings(Bytes& settings);

    bool getTemporaryData(const std::u16string& name, Bytes& data);
    bool setTemporaryData(const std::u16string& name, const Bytes& data);
    void deleteTemporaryData(const std::u16string& name);
    // True unless the user refused.
    bool getPopupResult(const std::u16string& name);
    void setPopupResult(const std::u16string& name, bool result);
    void deletePopupResult(const std::u16string& name);

private:
    std::u16string valueName(std::u16string_view what) const;
    bool read(const std::u16string& key, const std::u16string& name, Bytes& data);
    bool write(const std::u16string& key, const std::u16string& name, const Bytes& data);
    UserPrinterFolders folders(HKEY user) const;

    JobCodeOwner owner_;
    std::u16string key_;
    std::u16string directoryKey_;
};

// In files that all users and printers of the driver share: the spooler's own codes.
class FileBriselStorage : public BriselStorageIF {
public:
    explicit FileBriselStorage(const JobCodeOwner& owner);

    bool getDefaultJobCode(Bytes& code) override { return read(u"default_jobcode", code); }
    bool getCurrentJobCode(Bytes& code) override { return read(u"current_jobcode", code); }
    bool setDefaultJobCode(const Bytes& code) override { return write(u"default_jobcode", code); }
    bool setCurrentJobCode(const Bytes& code) override { return write(u"current_jobcode", code); }
    bool deleteDataFile(const std::u16string& name);

private:
    bool read(const std::u16string& name, Bytes& data);
    bool write(const std::u16string& name, const Bytes& data);

    Encrypt& translator_;
    std::u16string folder_;
};
