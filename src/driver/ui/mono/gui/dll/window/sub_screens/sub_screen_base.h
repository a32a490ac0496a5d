#pragma once

#include "window/gui_component.h"
#include "window/screen.h"
#include "window/sub_screens/sub_screen_title_bar.h"

class CommandInvoker;
class PushButtonComponent;
class ScrollBoxComponent;
class StaticComponent;

enum SubScreenFlag : DWORD {
    subScreenFrameEdge = 0x1,
    subScreenTitleBar = 0x2,
    subScreenRestoreDefaults = 0x4,
};

// A screen within an area of a page or a dialog. It shows one description at a time and is built
// anew, in the same windows, for another one. What is higher than the area scrolls.
class SubScreenBase : public Screen {
public:
    class ScrollCoordinator;

    // The area is in layout units; `flags` are SubScreenFlags.
    SubScreenBase(const GuiEnvironment& environment, const ComponentPlacement& area,
                  const std::shared_ptr<Screen>& parent,
                  const std::shared_ptr<ControlIdPool>& idPool, DWORD flags,
                  bool buildByHand = false);
    ~SubScreenBase() override;

    // Makes the windows; the page's components are being realized.
    void realize();
    void showSubScreen(const std::u16string& name);
    void show();
    void hide();
    // 0 or less, in pixels.
    void scrollTo(LONG offset);
    void scrollFocusIntoView();
    void paintTitleBar(HDC context);
    // Whose background the area continues.
    void setThemeSource(const std::shared_ptr<GuiComponent>& component);
    // The list that chooses the description.
    void setMenuComponent(const std::shared_ptr<GuiComponent>& component);
    HWND getPageWindow() const { return pageWindow_; }

    bool openDialog(const std::u16string& name) override;
    std::u16string getComponentNameOfWindow(HWND window) override;
    std::u16string getClassName() const override { return u"SubScreen"; }
    void lockUpdate(bool lock) override;
    bool ok() override;
    void cancel() override;
    void close() override;
    std::map<std::u16string, std::u16string> getPriorValues() const override;
    bool isWithin(const std::u16string& name) const override;
    void actCreateScreenContext(HWND window) override;

protected:
    bool handleScreenMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam,
                             LRESULT& result) override;
    void rebuild();
    // In layout units.
    const ComponentPlacement& designArea() const { return designArea_; }

private:
    struct Container {
        HWND window = nullptr;
        LONG_PTR previousProcedure = 0;
    };
    static LRESULT CALLBACK windowProcedure(HWND window, UINT message, WPARAM wParam,
                                            LPARAM lParam);
    LRESULT handleWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
    Container createContainerWindow(HWND parent, const RECT& area);
    void destroyContainerWindow(Container& container);
    void createScrollBar();
    void createRestoreButton();
    void startComponents();
    void layout();
    void orderWindows();
    void eraseBackground(HDC context);
    void updateThemedBrush();

    ComponentPlacement area_;
    ComponentPlacement designArea_;
    LONG contentHeight_ = 0;
    std::weak_ptr<Screen> parent_;
    HWND pageWindow_ = nullptr;
    Container container_;
    Container content_;
    std::shared_ptr<StaticComponent> frame_;
    std::shared_ptr<PushButtonComponent> restoreButton_;
    std::shared_ptr<CommandInvoker> restoreCommand_;
    std::shared_ptr<ScrollBoxComponent> scrollBar_;
    std::shared_ptr<ScrollCoordinator> scrollCoordinator_;
    std::shared_ptr<GuiComponent> themeSource_;
    std::shared_ptr<GuiComponent> menuComponent_;
    // None where the system's plain colour serves.
    UniqueGdiObject<HBRUSH> themedBrush_;
    LONG scrollOffset_ = 0;
    HWND lastFocus_ = nullptr;
    DWORD flags_;
    SubScreenTitleBar titleBar_;
    // Of the descriptions shown before.
    std::map<std::u16string, std::u16string> priorValues_;
};
