#pragma once

#include "foundation/storage/local_storage.h"
#include "script/di/di_loader.h"

// Descriptions in JSON, ".dij": {"name", "type", "params": {...}, "modules": [...]}.
class DIJsonLoader final : public DILoader {
public:
    explicit DIJsonLoader(std::shared_ptr<LocalStorage> storage) : storage_(std::move(storage)) {}

    bool loadText(DIDefinitionSet& definitions, const std::u16string& descriptionName,
                  std::string_view text) override;
    bool load(DIDefinitionSet& definitions, const std::u16string& folder,
              const std::u16string& descriptionName) override;
    std::u16string extension() const override { return u"dij"; }

private:
    std::shared_ptr<LocalStorage> storage_;
};
