#include "database/store/description_files.h"

#include <algorithm>

#include "input/psd_reader.h"

bool hasDescriptionExtension(const std::u16string& name) {
    return name.find(u".psd") != name.npos || name.find(u".PSD") != name.npos;
}

std::u16string withoutExtension(const std::u16string& name) {
    return name.substr(0, name.rfind(u'.'));
}

bool ModelNames::contain(const std::u16string& name) const {
    return name == primaryName ||
           std::find(cloneNames.begin(), cloneNames.end(), name) != cloneNames.end();
}

std::vector<ModelNames> readModelNames(const PsdReader& description) {
    std::vector<ModelNames> models;
    for (const XmlNodeRecord& model : description.select(u"/psd/model")) {
        ModelNames& names = models.emplace_back();
        names.primaryName = model.attributeText(u"id");
        for (const XmlNodeRecord& clone : model.children(u"clonemodel"))
            names.cloneNames.push_back(clone.attributeText(u"id"));
    }
    return models;
}

std::u16string readReleaseVersion(const PsdReader& description) {
    const auto roots = description.select(u"/psd");
    const XmlValue version =
        roots.empty() ? XmlValue() : roots.front().attributeValue(u"release_version");
    return version.isPresent() ? version.text() : u"1.0";
}
