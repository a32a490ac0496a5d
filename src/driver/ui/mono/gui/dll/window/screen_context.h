#pragma once

#include <windef.h>

#include "script/di/built_object.h"
#include "window/gui_environment.h"

class Application;
class ControlIdPool;
class PageApplyChecker;

// What the builders of a screen's components take from the screen; descriptions know it as
// "context". As an environment it serves the screens that they open.
class ScreenContext : public BuiltObject, public GuiEnvironment {
public:
    ScreenContext(const GuiEnvironment& environment, HWND window,
                  const std::shared_ptr<Application>& application,
                  const std::shared_ptr<PageApplyChecker>& checker,
                  const std::shared_ptr<ControlIdPool>& idPool)
        : GuiEnvironment(environment),
          window_(window),
          application_(application),
          checker_(checker),
          idPool_(idPool) {}

    HWND getWindow() const { return window_; }
    std::shared_ptr<Application> getApplication() const { return application_.lock(); }
    std::shared_ptr<PageApplyChecker> getPageApplyChecker() const { return checker_.lock(); }
    std::shared_ptr<ControlIdPool> getControlIdPool() const { return idPool_.lock(); }

private:
    HWND window_;
    std::weak_ptr<Application> application_;
    std::weak_ptr<PageApplyChecker> checker_;
    std::weak_ptr<ControlIdPool> idPool_;
};
