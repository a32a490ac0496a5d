#pragma once

#include "devmode/databases/database_factory.h"
#include "devmode/record/installed_settings.h"
#include "devmode/record/private_information_ui.h"
#include "services/driver_context.h"
#include "services/job_codes/brisel_storage.h"

// What a print job asks of the dialogs that ran before it. Answers are taken once.
class PersonalDataQueryIF {
public:
    virtual ~PersonalDataQueryIF() = default;
    // As the administrator's locks leave it.
    virtual bool getCurrentJobCode(Bytes& code) = 0;
    // True unless the user refused.
    virtual bool takePopupResult(const std::u16string& name) = 0;
    virtual bool takeTemporaryValue(Bytes& value, const std::u16string& name) = 0;
};

// The user's job codes. The current one holds what the user decided. Below it lie, one under the
// other, the code that the spooler's account stored for everybody, what an installation gave the
// printer's users, and the model's values.
class PersonalData : public PrivateInformationUIInterface, public PersonalDataQueryIF {
public:
    // Null when something is missing. The arguments must outlive the object.
    static std::unique_ptr<PersonalData> create(const PrinterEnvironment& environment,
                                                Encrypt* translator, const DriverContext* context);

    bool getDefaultJobCode(Bytes& code) override;
    bool getCurrentJobCode(Bytes& code) override;
    bool setDefaultJobCode(const StreamBuffer& code) override;
    bool setCurrentJobCode(const StreamBuffer& code, const std::u16string& name) override;
    void deleteCurrentJobCode() override;
    void deleteSharedCurrentJobCode() override;
    bool takePopupResult(const std::u16string& name) override;
    bool takeTemporaryValue(Bytes& value, const std::u16string& name) override;

    // With all that lies below it but the model's values.
    ItemValues readCurrentJobCode();
    // Stores what changed; without `before`, all that isn't inherited.
    bool changeCurrentJobCode(const ItemValues& before, const ItemValues& after);
    // What a former release had installed for the user.
    ItemValues readFormerInstalledSettings();
    // All that the current code is read from, to tell whether it changed.
    Bytes storedJobCode();

private:
    PersonalData(JobCodeOwner owner, const DriverContext* context)
        : owner_(std::move(owner)), context_(context), own_(owner_), shared_(owner_) {}

    ItemValues readDecided(BriselStorageIF& storage);
    ItemValues readInherited(bool isForEverybody);
    // The code that the model makes of the values; empty without a model.
    Bytes leadThroughModel(const ItemValues& values);

    JobCodeOwner owner_;
    const DriverContext* context_;
    RegistryBriselStorage own_;
    FileBriselStorage shared_;
    // Made when a code is first led through the model.
    std::unique_ptr<DatabaseFactory> databases_;
    std::unique_ptr<Serialize> streams_;
};
