#pragma once

#include "entry/document/global_memory_transfer.h"
#include "services/job_codes/brisel_storage.h"

// What plug-ins leave for a print job. They get this object with each event: the order of the
// operations is their contract.
class PersonalDataStorageIF {
public:
    virtual ~PersonalDataStorageIF() = default;
    virtual bool put(const WCHAR* name, const BYTE* data, DWORD size) = 0;
    virtual bool appendFragment(const char* jsonObject) = 0;
    virtual bool addName(const WCHAR* itemName) = 0;
    virtual void clearTemporaryData() = 0;
    virtual bool storeTemporaryData(bool answered) = 0;
};

// Reads it back at the end of the job. Its first two operations have no answer here.
class PersonalDataReaderIF {
public:
    virtual ~PersonalDataReaderIF() = default;
    virtual bool reserved1(void*) { return false; }
    virtual bool reserved2(void*, void*, void*, void*) { return false; }
    virtual bool readUiTemporaryData(const WCHAR* name, StreamBuffer* output) = 0;
};

// Both for one job, in the registry of the user who prints.
class JobPersonalData : public PersonalDataStorageIF, public PersonalDataReaderIF {
public:
    // The arguments must outlive the object.
    JobPersonalData(const PrinterEnvironment& environment, Encrypt* translator,
                    std::u16string jobKey, CapsDBIF* capsDB);

    bool put(const WCHAR* name, const BYTE* data, DWORD size) override {
        return transfer_.put(name, data, size);
    }
    bool appendFragment(const char* jsonObject) override {
        return transfer_.appendFragment(jsonObject);
    }
    bool addName(const WCHAR* itemName) override { return transfer_.addName(itemName); }
    void clearTemporaryData() override;
    // Whether the user answered the job's questions and, when so, what was collected.
    bool storeTemporaryData(bool answered) override;
    bool readUiTemporaryData(const WCHAR* name, StreamBuffer* output) override;

    bool readJobSettings(Bytes& stream);

private:
    std::u16string uiKey() const { return jobKey_ + u"_ui"; }

    JobCodeOwner owner_;
    RegistryBriselStorage storage_;
    std::u16string jobKey_;
    CapsDBIF* capsDB_;
    GlobalMemoryTransfer transfer_;
};
