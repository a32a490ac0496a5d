/*
 * Supplies a picture file for each shortcut, drawing it on first need and reusing it afterwards.
 * load first has removeOutdated delete pictures that no longer hold, then looks for the file, and
 * otherwise renders the shortcut's settings, adds the mark of its kind and stores the result. What
 * the pictures depend on is kept in a notes document and compared with the present state once per
 * object. Both sides rely on fileNameOf for the same file name.
 */
#include "shortcut/shortcut_icon_image.h"

#include <windows.h>

#include <algorithm>
#include <array>

#include "foundation/json/json_path.h"
#include "foundation/storage/local_storage.h"
#include "foundation/storage/module_entry.h"
#include "shortcut/pictures/settings_image_renderer.h"
#include "shortcut/shortcut_model.h"
#include "window/application.h"
#include "window/bitmap_files.h"
#include "window/gdi_objects.h"
#include "window/module_instance.h"
#include "window/wordings.h"

namespace {

const std::u16string pictureFolder = u"gui/img";
// What the pictures were drawn for.
const std::u16string notesFolder = u"gui/shortcut";
const std::u16string notesName = u"img_properties";

// Indexed by the numeric value of the shortcut's type, so the sequence has to match ShortcutKind.
// The words are also stored in the notes: changing one makes the pictures of that kind count as
// outdated.
constexpr std::array kindNames = {u"factory", u"shared", u"personal", u"default", u"untitled"};

int scaleToScreen(int size, HWND window) {
    constexpr int referenceDpi = 96;
    const WindowContext screen(window);
    // A size of 48 at 144 dots per inch becomes 72. If the two directions differ, the smaller
    // result is used for the square picture.
    return std::min(MulDiv(size, GetDeviceCaps(screen, LOGPIXELSX), referenceDpi),
                    MulDiv(size, GetDeviceCaps(screen, LOGPIXELSY), referenceDpi));
}

// Writes the value at the path unless it is there. True when it wasn't.
bool note(Json::Value& notes, std::u16string_view path, const std::u16string& value,
          const JsonPathArgs& args = {}) {
    // Comparing and storing go together, so a difference is reported once and the next comparison
    // finds the new value.
    if (getJsonString(notes, path, args) == value)
        return false;
    setJsonString(notes, path, value, args);
    return true;
}

}  // namespace

std::shared_ptr<ShortcutIconImage> ShortcutIconImage::create(
    const std::u16string& name, CriticalSection* lock, PrinterHandle* printer,
    const std::shared_ptr<Application>& application, HWND window,
    const std::shared_ptr<ShortcutModel>& model, const std::shared_ptr<LocalStorage>& storage,
    const std::u16string& configFileUri, const std::u16string& dllName, int size) {
    return std::make_shared<ShortcutIconImage>(name, lock, printer, application, window, model,
                                               storage, configFileUri, dllName, size);
}

ShortcutIconImage::ShortcutIconImage(std::u16string name, CriticalSection* lock,
                                     PrinterHandle* printer,
                                     std::shared_ptr<Application> application, HWND window,
                                     std::shared_ptr<ShortcutModel> model,
                                     std::shared_ptr<LocalStorage> storage,
                                     std::u16string configFileUri, std::u16string dllName, int size)
    : name_(std::move(name)),
      lock_(lock),
      printer_(printer),
      application_(std::move(application)),
      window_(window),
      model_(std::move(model)),
      storage_(std::move(storage)),
      configFileUri_(std::move(configFileUri)),
      dllName_(std::move(dllName)),
      iconSize_(scaleToScreen(size, window)) {}

ShortcutIconImage::~ShortcutIconImage() = default;

std::u16string ShortcutIconImage::fileNameOf(const std::u16string& id) const {
    return name_ + u"_" + id + u".bmp";
}

// Whatever fails costs the picture alone, not the list that shows it.
bool ShortcutIconImage::load(const std::u16string& id) try {
    ShortcutSelection* const shortcuts = model_ ? model_->getShortcutSelection().get() : nullptr;
    if (!shortcuts)
        return false;
    // Has to come before the search for the file, or an outdated picture would be taken as good.
    // The flag is set only after removeOutdated has returned; if that throws, the next call tries
    // again.
    if (!validated_) {
        removeOutdated(*shortcuts);
        validated_ = true;
    }
    // The unsaved settings change all the time, so no picture is kept for them.
    if (id == untitledShortcutId)
        return false;
    const std::u16string fileName = fileNameOf(id);
    if (storage_->exists(pictureFolder, fileName, StorageLayer::UserThenPackage))
        return true;
    const std::shared_ptr<Shortcut> shortcut = shortcuts->find(id);
    // Made only when a picture is really missing and then kept for the following ones; a list
    // whose pictures all exist needs no renderer.
    if (shortcut && !renderer_)
        renderer_ = SettingsImageRenderer::create(window_, lock_, getModuleInstance(), printer_,
                                                  application_, storage_, {iconSize_, iconSize_},
                                                  configFileUri_, dllName_);
    Bytes picture;
    if (!shortcut || !renderer_ || !renderer_->render(shortcut->settings(), picture))
        return false;
    // The mark becomes part of the stored file, which is why removeOutdated also watches the kind
    // of each shortcut.
    const std::u16string marker = model_->typeWordingKey(shortcut.get());
    if (!marker.empty())
        addMarker(picture, marker + u"_s.bmp");
    // Written only once it is complete, so the search above can't find a picture without the mark
    // it was meant to get.
    storage_->writeData(picture, pictureFolder, fileName);
    return true;
} catch (const std::exception&) {
    return false;
}

// Whose shortcut it is stands in the upper right corner.
void ShortcutIconImage::addMarker(Bytes& picture, const std::u16string& markerName) const {
    Bytes markerFile;
    // Without a mark file, or if a bitmap can't be made, the picture stays as it was rendered and
    // is still used.
    if (!storage_->readData(markerFile, pictureFolder, markerName, StorageLayer::UserThenPackage))
        return;
    const WindowContext like(window_);
    const UniqueBitmap bitmap(createBitmapFromBmpFile(picture, like, 0, 0));
    const UniqueBitmap marker(createBitmapFromBmpFile(markerFile, like, 0, 0));
    const std::optional<BITMAPINFOHEADER> size = getBitmapInfoHeader(markerFile);
    if (!bitmap || !marker || !size)
        return;
    {
        // Both contexts end with the block. GDI wants a bitmap not to be selected into a context
        // while its bits are read, which happens right after.
        const BitmapContext target(like, bitmap.get());
        const BitmapContext source(like, marker.get());
        // A mark 16 wide on a picture of 72 starts at 56. The colour of the mark's upper left
        // pixel counts as transparent, so that pixel must belong to the background.
        TransparentBlt(target, iconSize_ - size->biWidth, 0, size->biWidth, size->biHeight, source,
                       0, 0, size->biWidth, size->biHeight, GetPixel(source, 0, 0));
    }
    Bytes marked = buildBmpFile(readBitmapRows(bitmap.get(), like), iconSize_, iconSize_, 24);
    if (!marked.empty())
        picture = std::move(marked);
}

void ShortcutIconImage::removeOutdated(const ShortcutSelection& shortcuts) {
    Json::Value* const notes = storage_->getDocument(notesFolder, notesName);
    if (!notes->isObject())
        *notes = Json::Value(Json::objectValue);
    const std::u16string colours = application_->getValue(u"printer_colorspec").text();
    // In the comparisons that follow, note stands before the || so that it runs even if a
    // difference is already known. Otherwise its value would stay old in the notes, and all
    // pictures would be deleted again next time.
    bool isOther = note(*notes, u".model_name", application_->getModelName());
    // Without the printer's colours nothing tells whether the pictures still hold.
    isOther = note(*notes, u".printer_colorspec", colours) || colours.empty() || isOther;
    // Watermarks are in the user's language.
    isOther = note(*notes, u".language", getLanguage(application_->settings())) || isOther;
    // Another version of the driver may draw otherwise.
    isOther =
        note(*notes, u".painter", findModuleInPackage(getModuleInstance(), u"dlz")) || isOther;
    if (getJsonInt(*notes, u".icon_size") != iconSize_) {
        setJsonInt(*notes, u".icon_size", iconSize_);
        isOther = true;
    }
    // The values of the default shortcut are noted one by one; a change in any of them makes all
    // pictures outdated.
    for (const auto& [feature, value] : shortcuts.find(defaultShortcutId)->settings())
        isOther = note(*notes, u".defaults.%", value, {feature}) || isOther;

    const auto removePicture = [this](const std::u16string& id) {
        storage_->removeData(pictureFolder, fileNameOf(id));
    };
    // isOther condemns all pictures, a changed kind only the one concerned. isChanged gathers both
    // to decide about saving.
    bool isChanged = isOther;
    const WideStrings ids = shortcuts.ids();
    for (const std::u16string& id : ids) {
        const std::u16string kind = kindNames[static_cast<std::size_t>(shortcuts.find(id)->type())];
        // A shortcut seen for the first time counts as a changed kind, so a file left over under
        // its name is deleted too.
        const bool isOtherKind = note(*notes, u".types.%", kind, {id});
        if (isOther || isOtherKind)
            removePicture(id);
        isChanged = isChanged || isOtherKind;
    }
    // What the notes still list but the selection no longer has was deleted meanwhile; its picture
    // goes with the note.
    for (const std::u16string& id : getJsonMemberNames(*notes, u".types")) {
        if (std::ranges::find(ids, id) != ids.end())
            continue;
        removeJsonMember(*notes, u".types", id);
        removePicture(id);
        isChanged = true;
    }
    if (isChanged)
        storage_->saveDocument(notesFolder, notesName, false);
}
