#include "shortcut/pictures/painter_plugin.h"

#include <wingdi.h>

#include <deque>

#include "foundation/storage/ini_configuration.h"
#include "foundation/storage/local_storage.h"
#include "foundation/storage/module_entry.h"
#include "foundation/storage/resource_uri.h"
#include "foundation/system/dll_file.h"
#include "window/controls/items/wording_lookup.h"

std::shared_ptr<PainterPlugin> PainterPlugin::create(CriticalSection* lock, HMODULE module,
                                                     PrinterHandle* printer,
                                                     const std::shared_ptr<LocalStorage>& storage,
                                                     const std::u16string& configFileUri,
                                                     const std::u16string& dllName) {
    const std::u16string path =
        dllName.empty()
            ? std::u16string()
            : ModuleEntry(lock, module, printer,
                          getPackageFileName(module, PackageKind::PluginRepository), u"dlz")
                  .extract({}, dllName, {});
    auto library = path.empty() ? nullptr : DllFile::create(path.c_str(), false);
    CreateObject createObject = nullptr;
    if (!library || !library->find(createObject, "VQI_CreateObject"))
        return nullptr;
    const std::shared_ptr<PainterPlugin> plugin(new PainterPlugin);
    library->find(plugin->releaseObject_, "VQI_ReleaseObject");
    library->find(plugin->paintImage_, "VQI_PaintImage");
    plugin->module_ = std::move(library);
    plugin->object_ = createObject();
    if (storage && isResourceUri(configFileUri)) {
        const ResourceLocation location = getResourceLocation(configFileUri);
        const auto readList = [&](const std::u16string& name) {
            return getDocumentStringList(*storage, location.scope, location.name, u".%", {name});
        };
        plugin->itemList_ = readList(u"itemlist");
        plugin->eraseTriggerList_ = readList(u"eracetriggerlist");
    }
    return plugin;
}

PainterPlugin::~PainterPlugin() {
    if (releaseObject_ && object_)
        releaseObject_(object_);
}

bool PainterPlugin::paint(const Values& values, HDC context) {
    if (!object_ || !context || !paintImage_)
        return false;
    SetLayout(context, LAYOUT_BITMAPORIENTATIONPRESERVED);
    std::deque<ValueNode> nodes;
    for (const auto& [name, value] : values) {
        if (name.empty() || value.empty())
            continue;
        nodes.push_back({name.c_str(), value.c_str(), nullptr});
        if (nodes.size() > 1)
            nodes[nodes.size() - 2].next = &nodes.back();
    }
    return !nodes.empty() && paintImage_(object_, &nodes.front(), context) == 1;
}

void addWatermarkWording(PainterPlugin::Values& values, MetaDataIF* settings) {
    const std::u16string name = u"watermark";
    if (const auto option = values.find(name); option != values.end())
        values[name + u"_wording"] = WordingLookup(settings).elementWording(name, option->second);
}
