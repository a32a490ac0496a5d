#include "services/log/masked_names.h"

#include <algorithm>
#include <iterator>

namespace {

constexpr std::u16string_view textValuedFeatureNames[] = {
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
};

constexpr std::string_view textValuedPrintSchemaParameters[] = {
    "CopyPreventionTextString",
    "CopyGuardTextString",
    "CustomText",
    "JobZanPrintJob",
    "ZanUserIDType",
    "ZanUserID",
    "ZanPassword",
    "ZanJobID",
    "ZanUserName",
    "ZanVXPLOverlayData",
    "ZanVXPLOverlayName",
    "ZanVXPLOverlayNumber",
    "ZanFolderNumber",
    "ZanFolderPassword",
    "ImageOverlayDirection",
    "LoginUserName",
    "LoginPassword",
    "UserAuthenticationLoginUserNameType",
    "ZanUserCode",
    "ScheduledPrint",
    "WatermarkItem",
    "ImageWatermarkItem",
    "OverlayWatermarkItem",
    "ProfileName",
};

template <class Names, class Name>
bool contains(const Names& names, Name name) {
    return std::find(std::begin(names), std::end(names), name) != std::end(names);
}

}  // namespace

bool isTextValuedFeature(std::u16string_view name) {
    return contains(textValuedFeatureNames, name);
}

bool isTextValuedPrintSchemaParameter(std::string_view name) {
    // The document chooses the prefix.
    return contains(textValuedPrintSchemaParameters, name.substr(name.rfind(':') + 1));
}
