#pragma once

#include "window/gui_component.h"

class LocalStorage;

// Plays a film. There is one at a time in a process.
class AnimationComponent : public GuiComponent {
public:
    // `repeat` 1 plays it over and over.
    static std::shared_ptr<AnimationComponent> create(
        const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
        const std::shared_ptr<ControlIdPool>& idPool, MetaDataIF* settings,
        const std::shared_ptr<LocalStorage>& storage, const std::u16string& movieName, LONG repeat);
    using GuiComponent::GuiComponent;
    ~AnimationComponent() override;

    void refreshText() override;
    std::u16string getClassName() const override { return u"AnimationComponent"; }

protected:
    HWND createWindow() override;

private:
    // A copy where all users find it; empty when there is no film.
    std::u16string prepareMovieFile() const;

    std::shared_ptr<LocalStorage> storage_;
    std::u16string movieName_;
    LONG repeat_ = 0;
};
