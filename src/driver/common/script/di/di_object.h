#pragma once

#include "script/di/di_definition_set.h"

// A loaded description, as callers keep it.
class DIObject {
public:
    explicit DIObject(std::shared_ptr<DIDefinitionSet> definitions)
        : definitions_(std::move(definitions)) {}

    // The runtime object of that name; empty also when it is of another class.
    template <class T = BuiltObject>
    std::shared_ptr<T> property(std::u16string_view name) const {
        return std::dynamic_pointer_cast<T>(definitions_->getObject(name));
    }
    DIChildList children(std::u16string_view typePattern) const {
        return definitions_->children(typePattern);
    }
    void resolve() { definitions_->resolve(); }
    void injectObject(const DIGlobalObjectEntry& entry) { definitions_->addGlobalObject(entry); }
    // A screen has given it objects and hasn't released them yet.
    bool isInUse() const { return definitions_->hasGlobalObjects(); }
    void release() {
        // The objects that go may hold this handle.
        const std::shared_ptr<DIDefinitionSet> kept = definitions_;
        kept->release();
    }

private:
    std::shared_ptr<DIDefinitionSet> definitions_;
};
