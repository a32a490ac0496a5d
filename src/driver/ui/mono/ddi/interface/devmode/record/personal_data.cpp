#include "devmode/record/personal_data.h"

#include <utility>

#include "devmode/databases/database_factory.h"
#include "devmode/record/brisel.h"
#include "foundation/capabilities/feature_values.h"
#include "foundation/system/environment.h"
#include "foundation/text/strings.h"
#include "services/system_queries.h"

namespace {

bool isLocalSystem() {
    return toLowerString(getEffectiveUserName()) == getLocalSystemAccountName();
}

Bytes bytesOf(const StreamBuffer& buffer) {
    return {buffer.data(), buffer.data() + buffer.size()};
}

// Plug-ins and the user interface call these: a failure is an answer.
template <class Work>
bool attempt(Work work) try {
    return work();
} catch (const std::exception&) {
    return false;
}

}  // namespace

std::unique_ptr<PersonalData> PersonalData::create(const PrinterEnvironment& environment,
                                                   Encrypt* translator,
                                                   const DriverContext* context) {
    JobCodeOwner owner = makeJobCodeOwner(environment, translator);
    if (!context || !owner.complete())
        return nullptr;
    return std::unique_ptr<PersonalData>(new PersonalData(std::move(owner), context));
}

bool PersonalData::getDefaultJobCode(Bytes& code) {
    return attempt([&] {
        if (!shared_.getDefaultJobCode(code))
            return own_.getDefaultJobCode(code);
        if (isLocalSystem() && own_.setDefaultJobCode(code))
            shared_.deleteDataFile(u"factory_jobcode");
        return true;
    });
}

bool PersonalData::getCurrentJobCode(Bytes& code) {
    return attempt([&] {
        // A code that was stored before an administrator's lock is led through the model.
        const auto databases = DatabaseFactory::create(owner_.environment, context_, nullptr);
        CapsDBIF* const capsDB = databases->getCapsDB();
        const auto writer = Serialize::create(owner_.environment, capsDB);
        if (!writer)
            return false;
        // What is installed may decide about the codes.
        Deserialize reader(capsDB);
        reader.applyStream(
            Brisel(owner_.environment, owner_.translator, nullptr, context_).loadDeviceSettings());
        reader.applyStream(readCurrentJobCode(capsDB));
        code = writer->buildJobcodeStream();
        return !code.empty();
    });
}

Bytes PersonalData::readCurrentJobCode(CapsDBIF* capsDB) {
    // The spooler's account stores for everybody; its own copy is one of a former release.
    BriselStorageIF* first = &own_;
    BriselStorageIF* second = &shared_;
    if (isLocalSystem())
        std::swap(first, second);
    Bytes code;
    const bool isOwn = first->getCurrentJobCode(code);
    if (!isOwn && !second->getCurrentJobCode(code))
        code.clear();
    ItemValues values = readInstalledSettings(owner_.environment, *owner_.translator);
    if (values.empty())
        return code;
    ItemValues stored = readStream(code);
    dropChangedSettings(values, capsDB, [&](const std::u16string& item) {
        const auto value = stored.find(item);
        return isOwn && value != stored.end() ? std::optional(value->second) : std::nullopt;
    });
    if (values.empty())
        return code;
    values.merge(stored);
    return makeStream(values);
}

void PersonalData::dropChangedSettings(ItemValues& installedSettings, CapsDBIF* capsDB,
                                       const FindValue& findValue) {
    Bytes stored;
    own_.getInstalledSettings(stored);
    const ItemValues known = readStream(stored);
    std::erase_if(installedSettings, [&](const auto& installed) {
        const std::u16string& item = installed.first;
        const auto value = findValue(item);
        if (const auto before = known.find(item); before != known.end()) {
            const std::u16string present = value.value_or(u"");
            // An empty one hides only the value that was there: the user or the model refused it.
            return present != before->second &&
                   (!present.empty() || installed.second == before->second);
        }
        const CapsItem model = getCapsItem(capsDB, item.c_str());
        return value && *value != textOrEmpty(model ? model->resetValue : nullptr);
    });
}

bool PersonalData::setDefaultJobCode(const StreamBuffer& code) {
    return attempt([&] {
        BriselStorageIF& storage = isLocalSystem() ? static_cast<BriselStorageIF&>(shared_) : own_;
        return storage.setDefaultJobCode(bytesOf(code));
    });
}

bool PersonalData::setCurrentJobCode(const StreamBuffer& code, const std::u16string& name) {
    return attempt([&] {
        return name.empty() ? storeCurrentJobCode(bytesOf(code))
                            : own_.setTemporaryData(name, bytesOf(code));
    });
}

bool PersonalData::storeCurrentJobCode(const Bytes& code) {
    const bool isShared = isLocalSystem() || !context_->has(spoolerQueryCall);
    BriselStorageIF& storage = isShared ? static_cast<BriselStorageIF&>(shared_) : own_;
    if (!storage.setCurrentJobCode(code))
        return false;
    ItemValues known = readInstalledSettings(owner_.environment, *owner_.translator);
    if (known.empty())
        return true;
    if (!context_->has(userDefaultCall)) {
        // What else a document's settings hold goes with the document.
        const ItemValues values = readStream(code);
        std::erase_if(known, [&](const auto& value) { return !values.contains(value.first); });
        Bytes before;
        if (own_.getInstalledSettings(before))
            known.merge(readStream(before));
    }
    return own_.setInstalledSettings(makeStream(known));
}

void PersonalData::deleteCurrentJobCode() {
    attempt([&] {
        own_.deleteCurrentJobCode();
        return true;
    });
}

void PersonalData::deleteSharedCurrentJobCode() {
    attempt([&] { return shared_.deleteDataFile(u"current_jobcode"); });
}

bool PersonalData::takePopupResult(const std::u16string& name) {
    return name.empty() || attempt([&] {
               const bool result = own_.getPopupResult(name);
               own_.deletePopupResult(name);
               return result;
           });
}

bool PersonalData::takeTemporaryValue(Bytes& value, const std::u16string& name) {
    return !name.empty() && attempt([&] {
        if (!own_.getTemporaryData(name, value))
            return false;
        own_.deleteTemporaryData(name);
        return true;
    });
}
