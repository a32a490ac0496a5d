/*
 * Builds items from values in code and from the printer instead of from a description. Each
 * function fills an ItemData, adds either option elements or a single string definition, and
 * returns the new item to a caller that owns it. Nothing is put into the table here. Choices go
 * through createChoiceItem, except the model selections, whose options also carry a data value.
 */
#include "model/special_items.h"

#include <algorithm>

#include "foundation/text/strings.h"
#include "input/printer_info_accessor.h"
#include "model/pick_one_item.h"
#include "model/string_item.h"

namespace {

// One definition without selectors, so nothing can switch it off. The length counts bytes of the
// user interface's code page, as in the string checks.
std::vector<StringDefinition> upTo(DWORD length, const std::u16string& chartype) {
    std::vector<StringDefinition> definitions;
    definitions.emplace_back(StringLimits{.max = length, .chartype = chartype}, ItemSelectors());
    return definitions;
}

}  // namespace

// The options keep the order of the list. The value becomes the default text and isn't compared
// with the options here, so the caller must pass one of them.
std::unique_ptr<CapsItem> createChoiceItem(const std::u16string& name, const WideStrings& options,
                                           const std::u16string& value, bool hidden,
                                           LONG priority) {
    PickOneItem::Options elements;
    for (const std::u16string& option : options)
        elements.push_back(std::make_unique<OptionElement>(OptionData{.name = option}));
    return std::make_unique<PickOneItem>(ItemData{.name = name,
                                                  .category = u"feature",
                                                  .defaultText = value,
                                                  .declaredHidden = hidden,
                                                  .priority = priority},
                                         std::move(elements));
}

std::unique_ptr<CapsItem> createCurrentModelItem(const std::u16string& modelName) {
    return std::make_unique<StringItem>(ItemData{.name = u"currentmodel",
                                                 .category = u"feature",
                                                 .defaultText = modelName,
                                                 .priority = 0},
                                        upTo(260, u"nocheck"));
}

std::unique_ptr<CapsItem> createUserDomainNameItem(const ItemTable& table,
                                                   const PrinterInfoAccessor& printer) {
    ItemData data{.name = u"userdomainname", .category = u"feature", .priority = 620};
    // The selector carries @domainname and depends on userdomainname_type being auto; with
    // userdefined its condition doesn't hold.
    data.conditions.emplace_back(
        table, &printer, XmlValue(u"@domainname"), XmlValue(),
        std::vector{ItemReference(table, u"userdomainname_type", u"==", u"auto", false)});
    return std::make_unique<StringItem>(std::move(data), upTo(211, u"alphanumeric;0x2d,0x2e"));
}

std::unique_ptr<CapsItem> createDisplayLanguageItem(const PrinterInfoAccessor& printer,
                                                    const std::u16string& modelName) {
    // The component text is a comma-separated list: "JA,en,,DE" ends up as system, de, en, ja.
    // Repeated languages aren't removed.
    WideStrings languages = splitString(toLowerString(printer.componentText(modelName)), u",");
    // A doubled comma or an empty list would otherwise leave an option without a name.
    std::erase(languages, u"");
    std::ranges::sort(languages);
    // Inserted after the sort, which would otherwise move system behind languages such as de and
    // en.
    languages.insert(languages.begin(), u"system");
    return createChoiceItem(u"displaylanguage", languages, u"system", false, 100);
}

std::unique_ptr<CapsItem> createOsArchitectureItem() {
    // Tells the pointer size of this build, not of the machine: a 32-bit build gives x86 on 64-bit
    // Windows too.
    const std::u16string architecture = sizeof(void*) == 8 ? u"x64" : u"x86";
    return createChoiceItem(u"os_architecture", {architecture}, architecture, false, -1);
}

std::unique_ptr<CapsItem> createModelSelectionItem(
    const std::u16string& name, const std::map<std::u16string, std::u16string>& models,
    const std::u16string& value, bool withAuto) {
    // The number travels with its option as a data value, so the place of an option in the list
    // doesn't change what it stands for.
    const auto makeOption = [](const std::u16string& model, const std::u16string& number) {
        return std::make_unique<OptionElement>(
            OptionData{.name = model, .dataValues = {{0, number}}});
    };
    PickOneItem::Options options;
    // The number 0 belongs to auto, so callers that ask for auto should number their models from
    // 1.
    if (withAuto)
        options.push_back(makeOption(u"auto", u"0"));
    for (const auto& [model, number] : models) {
        // The map delivers the names sorted. With auto, Generic Model is moved to the second
        // place: A, Generic Model, Z become auto, Generic Model, A, Z. The position begin() + 1
        // exists because auto has been added before. Without auto the sorted order stays.
        const bool comesFirst = withAuto && model == u"Generic Model";
        options.insert(comesFirst ? options.begin() + 1 : options.end(), makeOption(model, number));
    }
    return std::make_unique<PickOneNoResetItem>(ItemData{.name = name,
                                                         .category = u"feature",
                                                         .defaultText = value,
                                                         .priority = 0,
                                                         .dataInfos = {{0, -1, u"str", -1}}},
                                                std::move(options));
}
