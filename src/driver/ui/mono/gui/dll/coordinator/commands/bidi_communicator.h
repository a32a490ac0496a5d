#pragma once

#include <map>

#include "window/coordinator.h"
#include "window/dialog_screen.h"

class Action;
class UserSettingRepository;

// Asks the device what is installed, with the credentials that stand on the screen, and shows a
// dialog meanwhile.
class BidiCommunicator : public Coordinator, public CreatedAsObserver<BidiCommunicator> {
public:
    // The last comes in place of the second when the device didn't answer.
    enum Event : int { BeforeQuery = 0, AfterQuery = 1, NoAnswer = 2 };

    // The dialog may be empty.
    BidiCommunicator(std::u16string name, std::shared_ptr<Application> application, HWND window,
                     std::shared_ptr<Screen::Dialog> dialog)
        : Coordinator(std::move(name), std::move(application), window, nullptr),
          dialog_(std::move(dialog)) {}

    // Runs after what the event has already.
    void addHandler(int event, const std::shared_ptr<Action>& action);
    void invoke(int event);
    // With one, the dialog stays until the sheet was applied.
    void setSettingsRepository(const std::shared_ptr<UserSettingRepository>& repository) {
        settingsRepository_ = repository;
    }
    std::u16string getClassName() const override { return u"BidiCommunicator"; }

protected:
    void onInitialize() override {}
    void onUpdate() override;
    void onRefresh() override {}

private:
    // False when the device didn't answer.
    bool queryDevice();

    std::shared_ptr<Screen::Dialog> dialog_;
    std::map<int, std::shared_ptr<Action>> handlers_;
    std::weak_ptr<UserSettingRepository> settingsRepository_;
};
