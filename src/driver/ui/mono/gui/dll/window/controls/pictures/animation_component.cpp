#include "window/controls/pictures/animation_component.h"

#include <commctrl.h>
#include <mmsystem.h>

#include "foundation/files/locked_files.h"
#include "foundation/files/paths.h"
#include "foundation/storage/local_storage.h"
#include "foundation/storage/read_only_storage.h"
#include "foundation/storage/resource_uri.h"
#include "foundation/text/strings.h"
#include "window/controls/control_creation.h"

namespace {

void sendMovieCommand(const std::u16string& command) {
    mciSendStringW(command.c_str(), nullptr, 0, nullptr);
}

}  // namespace

std::shared_ptr<AnimationComponent> AnimationComponent::create(
    const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
    const std::shared_ptr<ControlIdPool>& idPool, MetaDataIF* settings,
    const std::shared_ptr<LocalStorage>& storage, const std::u16string& movieName, LONG repeat) {
    auto component =
        createControl<AnimationComponent>(name, placement, parentWindow, nullptr, idPool, settings);
    component->storage_ = storage;
    component->movieName_ = movieName;
    component->repeat_ = repeat;
    return component;
}

AnimationComponent::~AnimationComponent() {
    if (!getWindow())
        return;
    sendMovieCommand(u"stop animation");
    sendMovieCommand(u"close animation");
}

HWND AnimationComponent::createWindow() {
    const std::u16string path = prepareMovieFile();
    if (path.empty())
        return nullptr;
    const HWND window = createChildWindow(WC_STATICW, u"", WS_GROUP);
    if (window)
        sendMovieCommand(u"open \"" + path +
                         u"\" type AVIVideo alias animation style child parent " +
                         toWideNumber(reinterpret_cast<ULONG_PTR>(window)));
    return window;
}

void AnimationComponent::refreshText() {
    realize();
    if (!getWindow())
        return;
    const std::u16string area =
        u" at 0 0 " + toWideNumber(placement().width) + u" " + toWideNumber(placement().height);
    sendMovieCommand(u"put animation destination" + area);
    sendMovieCommand(u"put animation window client" + area);
    sendMovieCommand(repeat_ == 1 ? u"play animation repeat" : u"play animation");
}

std::u16string AnimationComponent::prepareMovieFile() const {
    if (!storage_ || !storage_->getReadOnly())
        return {};
    std::u16string folder = u"gui/movie";
    std::u16string key = movieName_;
    if (isResourceUri(movieName_)) {
        const ResourceLocation location = getResourceLocation(movieName_);
        folder = location.scope;
        key = location.name;
    }
    if (!isSafeRelativePath(key))
        return {};

    const std::u16string path = storage_->getCommonDataFolder() + key;
    const DateTime packageTime = getFileDateTime(storage_->getReadOnly()->archive().get());
    if (fileExistsLocked(path) && getFileTimeLocked(path) == packageTime)
        return path;
    Bytes film;
    const auto read = [&](const std::u16string& name) {
        return storage_->readData(film, folder, name, StorageLayer::UserThenPackage) &&
               !film.empty();
    };
    const bool copied =
        (read(key) || read(key + u".avi")) && writeDerivedFileLocked(path, film, packageTime);
    return copied ? path : std::u16string();
}
