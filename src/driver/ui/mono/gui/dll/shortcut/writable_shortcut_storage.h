#pragma once

#include "shortcut/shortcut_storage.h"

// Keeps what it read and wrote, so that a document can be compared with what others made of it
// meanwhile: several sheets may be open, and none takes away what another one stored.
class WritableShortcutStorage : public ShortcutStorage {
public:
    using ShortcutStorage::ShortcutStorage;

    const Json::Value& document(const std::u16string& name) override;
    bool save(const std::u16string& name, const Json::Value& document) override;
    bool remove(const std::u16string& name) override;

protected:
    virtual bool readBytes(const std::u16string& name, Bytes& bytes) = 0;
    virtual bool writeBytes(const std::u16string& name, const Bytes& bytes) = 0;
    virtual bool removeBytes(const std::u16string& name) = 0;
    // Names the storage among all of the machine.
    virtual std::u16string location() const = 0;

private:
    void readIndexCopy(const std::u16string& name, Json::Value& document);
    bool keepDamaged(const std::u16string& name, const Bytes& bytes);

    std::map<std::u16string, Json::Value> cache_;
};

// What becomes of a stored document when somebody changed it from `base` to `changed` while it
// became `stored`. Of lists, both sides' additions and removals count.
Json::Value mergeShortcutDocument(const Json::Value& base, const Json::Value& changed,
                                  const Json::Value& stored);
