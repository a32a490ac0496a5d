#pragma once

#include <windef.h>

#include <memory>
#include <string>
#include <utility>

#include "script/di/built_object.h"

class Application;
class MetaDataIF;

// What stands behind a screen's controls and isn't a window: it binds a control to a value, or runs
// a command. It observes the screen's Application, and its controls call update.
//
// The public operations never fail: what a class's own part of one throws ends that operation
// alone. They also keep the object alive, as an update may close the screen that holds it.
class Coordinator : public Updatable, public std::enable_shared_from_this<Coordinator> {
public:
    // Every argument but the name may be empty.
    Coordinator(std::u16string name, std::shared_ptr<Application> application, HWND window,
                MetaDataIF* settings)
        : name_(std::move(name)),
          application_(std::move(application)),
          window_(window),
          settings_(settings) {}
    Coordinator(const Coordinator&) = delete;
    Coordinator& operator=(const Coordinator&) = delete;

    // Once, when the screen stands.
    void initialize();
    // The user changed the control, or pressed it.
    void update() final;
    // A value changed somewhere on the sheet.
    void refresh();
    void restoreDefaults();
    // The device became another model.
    void updateAvailability();
    void registerObserver();

    // Screens find their objects by it.
    virtual std::u16string getClassName() const = 0;
    const std::u16string& getName() const { return name_; }

protected:
    virtual void onInitialize() = 0;
    virtual void onUpdate() = 0;
    virtual void onRefresh() = 0;
    virtual void onRestoreDefaults() {}
    virtual void onUpdateAvailability() {}

    // Has every screen of the sheet show its values again.
    void refreshAllScreens();

    Application* application() const { return application_.get(); }
    HWND window() const { return window_; }
    MetaDataIF* settings() const { return settings_; }

private:
    template <class Operation>
    void run(Operation operation);

    std::u16string name_;
    std::shared_ptr<Application> application_;
    HWND window_;
    MetaDataIF* settings_;
};

// Gives a coordinator class its `create`, which takes the constructor's arguments: the object
// observes its screen's Application from the start.
template <class Class>
class CreatedAsObserver {
public:
    template <class... Arguments>
    static std::shared_ptr<Class> create(Arguments&&... arguments) {
        auto coordinator = std::make_shared<Class>(std::forward<Arguments>(arguments)...);
        coordinator->registerObserver();
        return coordinator;
    }
};
