#include "foundation/capabilities/secret_features.h"

#include <algorithm>
#include <span>

namespace {

// Names with a capital letter are those of parameters in print tickets.
constexpr std::u16string_view passwords[] = {
    u"driverencryptionkey", u"protectioncode", u"ZanPassword",
    u"ZanFolderPassword",   u"LoginPassword",
};

constexpr std::u16string_view codes[] = {
    u"usercode",
    u"billingcode",
    u"bidi_snmpcommunityname",
    u"ZanUserCode",
};

constexpr std::u16string_view personalTexts[] = {
    u"userid",
    u"filename",
    u"documentserver_filename",
    u"username",
    u"storeoverlaydata_name",
    u"loginusername",
    u"saveoverlaydata_filepath",
    u"hf_text_userdefined",
    u"drvpreventioncopypattern_text",
    u"drvcopyguard_text",
    u"custompapersize_name_register",
    u"cc_preventioncopypattern_text",
    u"cc_copyguard_text",
    u"saveasfile_fullpath",
    u"shortcut_current",
    u"userid_loginame",
    u"userdomainname",
    u"addressbook_searchtext",
    u"addressbook_list",
    u"addressbook_path",
    u"addressbook_manage_path",
    u"faxaddress_text",
    u"ipfaxaddress_text",
    u"emailaddress_text",
    u"saveimage_folderpath",
    u"saveimage_fullpath",
    u"email_specifydestination_text",
    u"email_deviceaddress_text",
    u"coverletter_path",
    u"coverletter_to_company",
    u"coverletter_to_department",
    u"coverletter_to_contact",
    u"coverletter_from_company",
    u"coverletter_from_department",
    u"coverletter_from_contact",
    u"coverletter_from_telephonenumber",
    u"coverletter_from_faxnumber",
    u"coverletter_message_text",
    u"coverletter_list",
    u"destination_list",
    u"retypedestination_text",
    u"pwmk_namestring",
    u"pwmk_text",
    u"phf_text_userdefined",
    u"piw_namestring",
    u"piw_filepath",
    u"pow_namelist",
    u"pow_namestring",
    u"pow_filepath",
    u"pow_namelist_refer_all",
    u"pow_namelist_refer_1st_page",
    u"pow_namelist_refer_2nd_page",
    u"pow_namelist_refer_3rd_page",
    u"pow_filepath_refer_all",
    u"pow_filepath_refer_1st_page",
    u"pow_filepath_refer_2nd_page",
    u"pow_filepath_refer_3rd_page",
    u"pdcc_preventioncopypattern_text",
    u"pdcc_copyguard_text",
    u"pcp_namestring",
    u"pcp_filepath",
    u"pcp_text_filepath",
    u"pcp_photo_filepath",
    u"pcp_graphics_filepath",
    u"snmpv3_authentication_account",
    u"CopyPreventionTextString",
    u"CopyGuardTextString",
    u"CustomText",
    u"JobZanPrintJob",
    u"ZanUserIDType",
    u"ZanUserID",
    u"ZanJobID",
    u"ZanUserName",
    u"ZanVXPLOverlayData",
    u"ZanVXPLOverlayName",
    u"ZanVXPLOverlayNumber",
    u"ZanFolderNumber",
    u"ImageOverlayDirection",
    u"LoginUserName",
    u"UserAuthenticationLoginUserNameType",
    u"ScheduledPrint",
    u"WatermarkItem",
    u"ImageWatermarkItem",
    u"OverlayWatermarkItem",
    u"ProfileName",
};

bool contains(std::span<const std::u16string_view> names, std::u16string_view name) {
    return std::ranges::find(names, name) != names.end();
}

}  // namespace

Secrecy secrecyOf(std::u16string_view feature) {
    // Plug-ins and new devices bring passwords of their own.
    if (feature.ends_with(u"password") || contains(passwords, feature))
        return Secrecy::Password;
    if (contains(codes, feature))
        return Secrecy::Code;
    return contains(personalTexts, feature) ? Secrecy::Personal : Secrecy::None;
}
