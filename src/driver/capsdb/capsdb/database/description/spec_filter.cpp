#include "database/description/spec_filter.h"

#include "input/byte_stream.h"
#include "input/psd_reader.h"

const WideStrings* SpecFilter::optionsOf(std::u16string_view itemName) const {
    const auto found = names_.find(itemName);
    return found == names_.end() ? nullptr : &found->second;
}

Bytes SpecFilter::serialize() const {
    ByteStream stream = createByteStreamWriter();
    stream.writeU32(static_cast<DWORD>(names_.size()));
    for (const auto& [itemName, optionNames] : names_) {
        stream.writeWString(itemName);
        stream.writeU32(static_cast<DWORD>(optionNames.size()));
        for (const std::u16string& optionName : optionNames)
            stream.writeWString(optionName);
    }
    return stream.compress();
}

std::unique_ptr<SpecFilter> createSpecFilterFromDescription(const Bytes& sharedDescription) {
    const std::unique_ptr<PsdReader> reader = PsdReader::create(sharedDescription);
    if (!reader)
        return nullptr;
    SpecFilter::OptionNames names;
    for (const XmlNodeRecord& item : reader->select(u"/innerpsd/item[not(@inneritem)][@name]")) {
        for (const XmlNodeRecord& option : item.children(u"pickone")) {
            const XmlValue name = option.attributeValue(u"name");
            if (name.isPresent())
                names[item.attributeText(u"name")].push_back(name.text());
        }
    }
    return std::make_unique<SpecFilter>(std::move(names));
}

std::unique_ptr<SpecFilter> createSpecFilterFromData(const Bytes& blob) {
    ByteStream stream;
    DWORD itemCount = 0;
    if (!stream.loadCompressed(blob) || !stream.readU32(itemCount))
        return nullptr;
    SpecFilter::OptionNames names;
    for (; itemCount > 0; --itemCount) {
        std::u16string itemName;
        DWORD optionCount = 0;
        if (!stream.readWString(itemName) || !stream.readU32(optionCount))
            return nullptr;
        WideStrings optionNames;
        for (; optionCount > 0; --optionCount) {
            if (!stream.readWString(optionNames.emplace_back()))
                return nullptr;
        }
        if (!optionNames.empty())
            names.emplace(std::move(itemName), std::move(optionNames));
    }
    return std::make_unique<SpecFilter>(std::move(names));
}
