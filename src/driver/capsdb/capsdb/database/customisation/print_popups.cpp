#include "database/customisation/print_popups.h"

#include <algorithm>
#include <span>

#include "database/customisation/customization_file.h"
#include "input/printer_info_accessor.h"
#include "model/item_table.h"
#include "model/storage_item.h"

namespace {

struct PopupField {
    std::u16string_view name;
    std::u16string_view store = u"no";
    bool unlocked = true;  // its lock is released when the popup asks for it
};

constexpr PopupField authenticationFields[] = {
    {u"loginusername"}, {u"loginpassword"}, {u"userdomainname"}};
constexpr PopupField billingCodeFields[] = {{u"billingcode"}};
constexpr PopupField jobTypeFields[] = {{u"userid"},
                                        {u"password"},
                                        {u"documentserver_password"},
                                        {u"filename"},
                                        {u"documentserver_filename"},
                                        {u"username"},
                                        {u"documentserver_folderpassword"},
                                        {u"pdldataencrypt_password"}};
constexpr PopupField singleSignOnFields[] = {{u"loginusername", u"yes"},
                                             {u"loginpassword", u"yes", false}};
constexpr PopupField userCodeFields[] = {{u"usercode"}};

struct Popup {
    std::u16string_view type;
    std::span<const PopupField> fields;
};

constexpr Popup popupTable[] = {{u"authentications", authenticationFields},
                                {u"billingcode", billingCodeFields},
                                {u"jobtype", jobTypeFields},
                                {u"singlesignon", singleSignOnFields},
                                {u"usercode", userCodeFields}};

std::u16string switchName(std::u16string_view name) {
    return u"popup_" + std::u16string(name);
}

std::u16string displayName(std::u16string_view field) {
    return switchName(field) + u"_display";
}

std::u16string storeName(std::u16string_view field) {
    return switchName(field) + u"_store";
}

// Empty for an unknown popup.
std::span<const PopupField> fieldsOf(std::u16string_view type) {
    const auto* popup = std::ranges::find(popupTable, type, &Popup::type);
    return popup == std::end(popupTable) ? std::span<const PopupField>() : popup->fields;
}

// The user enters these once for several settings.
WideStrings fieldsEnteredWith(const std::u16string& field) {
    WideStrings fields{field};
    if (field == u"password" || field == u"filename")
        fields.push_back(u"documentserver_" + field);
    if (field == u"password")
        fields.push_back(u"pdldataencrypt_password");
    return fields;
}

class PopupItems {
public:
    PopupItems(ItemTable& table, const std::u16string& loginName)
        : table_(table), loginName_(loginName) {}

    void add(std::u16string name, std::u16string_view value) const {
        table_.add(
            std::make_unique<StorageItem>(std::move(name), u"attribute", std::u16string(value)));
    }
    void addFields(std::u16string_view type) const {
        for (const PopupField& field : fieldsOf(type)) {
            add(displayName(field.name), u"default");
            add(storeName(field.name), field.store);
        }
    }

    bool set(std::u16string_view name, std::u16string_view value) const {
        CapsItem* item = table_.find(name);
        return item && item->setCurrentValue(value, SetDeferred);
    }
    void setSwitch(std::u16string_view name, std::u16string_view value) const {
        if (value == u"yes" || value == u"no")
            set(name, value);
    }
    void setField(const std::u16string& field, std::u16string_view display,
                  std::u16string_view store) const {
        for (const std::u16string& name : fieldsEnteredWith(field)) {
            if (display == u"default" || display == u"loginname" || display == u"blank")
                set(displayName(name), display);
            setSwitch(storeName(name), store);
        }
    }

    // A field that can't be shown as asked is shown as it is.
    void fillField(std::u16string_view field) const {
        CapsItem* display = table_.find(displayName(field));
        CapsItem* item = table_.find(field);
        if (!display)
            return;
        if (!item || (display->currentValue() == u"loginname" &&
                      !item->setCurrentValue(loginName_, SetFitting)))
            display->setCurrentValue(u"default", SetDeferred);
    }

    void unlockFields(std::u16string_view type) const {
        for (const PopupField& field : fieldsOf(type)) {
            if (!field.unlocked)
                continue;
            for (const std::u16string& name :
                 {std::u16string(field.name), std::u16string(field.name) + u"_type"}) {
                if (CapsItem* item = table_.find(name))
                    item->detachRule();
            }
        }
    }
    void makeFieldsOptional(std::u16string_view type) const {
        for (const PopupField& field : fieldsOf(type)) {
            if (CapsItem* item = table_.find(field.name))
                item->setRequired(false);
        }
    }

private:
    ItemTable& table_;
    const std::u16string& loginName_;
};

std::u16string typeOf(const XmlNodeRecord& popup) {
    return popup.attributeText(u"type");
}

void applyPopupSection(const PopupItems& items, const CustomizationFile& file,
                       const std::u16string& type, bool onetime) {
    for (const XmlNodeRecord& field : file.select(
             u"popupbeforeprint" + CustomizationFile::attributePredicate(u"type", type) + u"/item"))
        items.setField(field.attributeText(u"name"), field.attributeText(u"defaultstring"),
                       field.attributeText(u"store"));
    for (const PopupField& field : fieldsOf(type)) {
        items.fillField(field.name);
        if (onetime)
            items.setField(std::u16string(field.name), u"default", u"yes");
    }
}

}  // namespace

bool applyPopups(ItemTable& table, const CustomizationFile& file,
                 const PrinterInfoAccessor& printer, bool printTime) {
    const PopupItems items(table, printer.loginName());
    for (const Popup& popup : popupTable)
        items.add(switchName(popup.type), u"off");

    const std::vector<XmlNodeRecord> popups = file.select(u"popupbeforeprint");
    const bool authentications =
        std::ranges::find(popups, u"authentications", typeOf) != popups.end();
    bool unlock = false;
    for (const XmlNodeRecord& popup : popups) {
        const std::u16string type = typeOf(popup);
        // Both ask for the same credentials.
        if (authentications && type == u"singlesignon")
            continue;

        const std::u16string featureLock = popup.attributeText(u"featurelock");
        if (featureLock == u"enable")
            unlock = false;
        else if (featureLock.empty() || featureLock == u"disable")
            unlock = printTime;
        if (items.set(switchName(type), u"on") && unlock)
            items.unlockFields(type);

        const std::u16string onetime = popup.attributeText(u"onetime");
        items.add(switchName(type) + u"_onetime", u"no");
        items.setSwitch(switchName(type) + u"_onetime", onetime);
        items.addFields(type);
        applyPopupSection(items, file, type, onetime == u"yes");
    }

    if (!printTime) {
        for (const XmlNodeRecord& popup : popups)
            items.makeFieldsOptional(typeOf(popup));
    }
    return !popups.empty();
}
