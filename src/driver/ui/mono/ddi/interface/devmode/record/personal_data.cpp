#include "devmode/record/personal_data.h"

#include "devmode/record/brisel.h"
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
        code = leadThroughModel(readCurrentJobCode());
        return !code.empty();
    });
}

Bytes PersonalData::leadThroughModel(const ItemValues& values) {
    if (!databases_)
        databases_ = DatabaseFactory::create(owner_.environment, context_, nullptr);
    CapsDBIF* const capsDB = databases_->getCapsDB();
    if (!streams_)
        streams_ = Serialize::create(owner_.environment, capsDB);
    if (!streams_)
        return {};
    capsDB->RestoreOpenedValues();
    // What is installed may decide about the codes.
    Deserialize reader(capsDB);
    reader.applyStream(
        Brisel(owner_.environment, owner_.translator, nullptr, context_).loadDeviceSettings());
    reader.applyStream(makeStream(values));
    return streams_->buildJobcodeStream();
}

ItemValues PersonalData::readCurrentJobCode() {
    // The spooler's account stores for everybody; its own copy is one of a former release.
    const bool isForEverybody = isLocalSystem();
    ItemValues values = readDecided(isForEverybody ? static_cast<BriselStorageIF&>(shared_) : own_);
    if (values.empty() && isForEverybody)
        values = readDecided(own_);
    values.merge(readInherited(isForEverybody));
    // Former releases kept names here, too.
    for (const WCHAR* const name : documentNames)
        values.erase(name);
    return values;
}

ItemValues PersonalData::readDecided(BriselStorageIF& storage) {
    Bytes code;
    if (!storage.getCurrentJobCode(code))
        return {};
    ItemValues values = readStream(code);
    if (values.erase(decidedKey) != 0)
        return values;
    const ItemValues inherited = readFormerInstalledSettings();
    const ItemValues shown = readStream(leadThroughModel(inherited));
    std::erase_if(values, [&](const auto& value) {
        return holdsValue(inherited, value) || holdsValue(shown, value);
    });
    // Others than the spooler's account found what was installed above its code.
    if (&storage == &shared_ && !isLocalSystem()) {
        for (const auto& [item, value] :
             readInstalledSettings(owner_.environment, *owner_.translator))
            values.erase(item);
    }
    return values;
}

ItemValues PersonalData::readFormerInstalledSettings() {
    Bytes settings;
    own_.getFormerInstalledSettings(settings);
    return readStream(settings);
}

ItemValues PersonalData::readInherited(bool isForEverybody) {
    ItemValues values = isForEverybody ? ItemValues() : readDecided(shared_);
    values.merge(readInstalledSettings(owner_.environment, *owner_.translator));
    return values;
}

Bytes PersonalData::storedJobCode() {
    Bytes stored = makeStream(readInstalledSettings(owner_.environment, *owner_.translator));
    for (BriselStorageIF* const storage :
         {static_cast<BriselStorageIF*>(&own_), static_cast<BriselStorageIF*>(&shared_)}) {
        Bytes code;
        if (storage->getCurrentJobCode(code))
            stored.insert(stored.end(), code.begin(), code.end());
    }
    return stored;
}

bool PersonalData::setDefaultJobCode(const StreamBuffer& code) {
    return attempt([&] {
        BriselStorageIF& storage = isLocalSystem() ? static_cast<BriselStorageIF&>(shared_) : own_;
        return storage.setDefaultJobCode(bytesOf(code));
    });
}

bool PersonalData::setCurrentJobCode(const StreamBuffer& code, const std::u16string& name) {
    return attempt([&] {
        if (!name.empty())
            return own_.setTemporaryData(name, bytesOf(code));
        Bytes before;
        getCurrentJobCode(before);
        return changeCurrentJobCode(readStream(before), readStream(bytesOf(code)));
    });
}

bool PersonalData::changeCurrentJobCode(const ItemValues& before, const ItemValues& after) {
    const bool isShared = isLocalSystem() || !context_->has(spoolerQueryCall);
    BriselStorageIF& storage = isShared ? static_cast<BriselStorageIF&>(shared_) : own_;
    ItemValues code = applyChanges(readDecided(storage), before, after);
    // The model may refuse an inherited value or make another one of it. That one is inherited,
    // too.
    const ItemValues inherited = readInherited(isShared);
    const ItemValues shown = readStream(leadThroughModel(inherited));
    std::erase_if(code, [&](const auto& value) {
        // What a dialog stored for a job that is over.
        const bool isOutdated = streams_ && streams_->isElsewhere(value.first, u"jobcode") &&
                                !after.contains(value.first);
        return isOutdated || (!holdsValue(before, value) &&
                              (holdsValue(inherited, value) || holdsValue(shown, value)));
    });
    code.emplace(decidedKey, u"1");
    return storage.setCurrentJobCode(makeStream(code));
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
