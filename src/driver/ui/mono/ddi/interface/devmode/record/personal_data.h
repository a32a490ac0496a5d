#pragma once

#include <functional>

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

// The user's job codes. Of the current one there are up to three copies: the user's own, that of
// the spooler's account, which everybody gets who has none, and what an installation gave the
// printer's users. The last lies over the others, except for what the user changed.
class PersonalData : public PrivateInformationUIInterface, public PersonalDataQueryIF {
public:
    using FindValue = std::function<std::optional<std::u16string>(const std::u16string& item)>;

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

    Bytes readCurrentJobCode(CapsDBIF* capsDB);
    bool storeCurrentJobCode(const Bytes& code);
    // Leaves what an installation gave and the user hasn't changed. `findValue` answers the user's
    // value of an item, if there is one; the model tells where the user began.
    void dropChangedSettings(ItemValues& installedSettings, CapsDBIF* capsDB,
                             const FindValue& findValue);

private:
    PersonalData(JobCodeOwner owner, const DriverContext* context)
        : owner_(std::move(owner)), context_(context), own_(owner_), shared_(owner_) {}

    JobCodeOwner owner_;
    const DriverContext* context_;
    RegistryBriselStorage own_;
    FileBriselStorage shared_;
};
