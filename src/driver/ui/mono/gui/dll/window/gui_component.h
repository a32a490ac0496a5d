#pragma once

#include <windef.h>

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "script/di/built_object.h"
#include "window/control_id_pool.h"
#include "window/gdi_objects.h"

class Action;
class Coordinator;
class GuiContainer;
class MetaDataIF;

// Where a control lies in its screen and how it is made. Descriptions and constructors give layout
// units, a component keeps pixels.
struct ComponentPlacement {
    LONG x = 0;
    LONG y = 0;
    LONG width = 0;
    LONG height = 0;
    DWORD style = 0;
    std::optional<COLORREF> background{};

    ComponentPlacement toPixels() const;
    RECT toRect() const { return {x, y, x + width, y + height}; }
};

enum class DisplayState { Enabled, Disabled, Hidden };

// What a control says of the text that was typed into it.
enum class EntryVerdict { Acceptable, Invalid, Different };

using MessagePredicate = bool (*)(UINT message, WPARAM wParam, LPARAM lParam);

// Every control of a screen: at most one child window of the screen's window, made when the
// component is realized and gone with it. States set before that count from then on.
//
// Components are always held by shared pointers. A handler or a coordinator may end the screen that
// holds the component: whoever calls one keeps the component alive meanwhile.
class GuiComponent : public BuiltObject, public std::enable_shared_from_this<GuiComponent> {
public:
    GuiComponent(std::u16string name, const ComponentPlacement& placement, WORD controlId,
                 HWND parentWindow, std::weak_ptr<Coordinator> coordinator,
                 std::shared_ptr<ControlIdPool> idPool, MetaDataIF* settings,
                 bool rightToLeft = false, std::u16string wordingKey = {});
    ~GuiComponent() override;
    GuiComponent(const GuiComponent&) = delete;
    GuiComponent& operator=(const GuiComponent&) = delete;

    // Offered every message that the screen doesn't handle itself. True when handled.
    virtual bool handleParentMessage(HWND parent, UINT message, WPARAM wParam, LPARAM lParam,
                                     LRESULT& result);
    // The screen is being painted.
    virtual void paint(HDC) {}
    virtual void onCommand(WORD /*notification*/) {}
    // In the parent's client coordinates.
    virtual bool hitTest(LONG x, LONG y);

    // Makes the window if there is none yet, and gives it its text: the one set, else the wording.
    virtual void refreshText();
    virtual void invalidate(bool erase);
    // In pixels.
    virtual void moveBy(LONG dx, LONG dy);
    virtual void realize();
    // Takes the window off the screen until the next realize; the display state stays.
    virtual void deactivate();
    virtual void hide();
    virtual void enable();
    // Some controls stay usable, or show themselves, for one of the flag's values.
    virtual void disable(bool flag = false);
    bool isActive() const { return active_; }
    bool isEnabled() const { return state_ == DisplayState::Enabled && window_; }
    bool isDisabled() const { return state_ == DisplayState::Disabled && window_; }
    bool isHidden() const { return state_ == DisplayState::Hidden || !window_; }
    virtual void restoreDefaults() {}

    virtual void setText(const std::u16string& text);
    // False when the component can't take the focus.
    virtual bool setFocus();
    // The focus goes to what follows `after`; without one, to what follows this component.
    virtual void focusNext(const std::shared_ptr<GuiComponent>& after);
    // In layout units.
    virtual void setSize(LONG width, LONG height);
    // Takes over what was typed: the page is about to be left.
    virtual void commitValue() {}
    // While transparent, the component has no background colour of its own.
    virtual void setTransparent() { transparent_ = true; }
    virtual void clearTransparent() { transparent_ = false; }
    // In pixels; empty while nothing is shown.
    virtual RECT getBounds();
    virtual void setStyle(DWORD bits, bool replace);
    // Of the window alone: before there is one, nothing happens.
    virtual void clearStyle(DWORD bits);

    // What the page's check asks before the page is left: the typed text, and a table's rows.
    virtual EntryVerdict validate() { return EntryVerdict::Acceptable; }
    virtual bool validateRows() { return true; }

    const std::u16string& getName() const { return name_; }
    WORD getControlId() const { return controlId_; }
    HWND getWindow() const { return window_; }
    // The component's kind, by which others find it.
    virtual std::u16string getClassName() const = 0;
    // An empty class name or name stands for any.
    virtual std::shared_ptr<GuiComponent> findComponent(const std::u16string& className,
                                                        const std::u16string& name);
    virtual std::shared_ptr<Coordinator> findCoordinator(const std::u16string& className,
                                                         const std::u16string& name);
    // Empty when the window is another's.
    virtual std::u16string getNameOfWindow(HWND window);

    // Has the handler update after each message that the predicate picks. An action is kept, a
    // coordinator isn't: it usually holds the component.
    virtual void addMessageHandler(MessagePredicate predicate,
                                   const std::shared_ptr<Updatable>& handler);
    // The control itself doesn't see this message any more; it is answered so.
    virtual void interceptMessage(UINT message, LRESULT answer = 0);

    void setParentContainer(const std::shared_ptr<GuiContainer>& container);
    std::shared_ptr<GuiContainer> getParentContainer() const;

protected:
    // A child of the parent window with the control's identifier; null when there is to be none.
    virtual HWND createWindow() = 0;

    // A child with the component's place, style and identifier; the styles given here come on top.
    HWND createChildWindow(const WCHAR* windowClass, const WCHAR* text, DWORD style,
                           DWORD extendedStyle = 0);
    // Tells the coordinator that the user changed the control.
    void updateCoordinator();

    void subclass();
    void unsubclass();

    HWND parentWindow() const { return parentWindow_; }
    // Takes the place of the present window, which stays the caller's.
    void replaceWindow(HWND window) { window_ = window; }
    const ComponentPlacement& placement() const { return placement_; }
    void setPlacement(const ComponentPlacement& pixels) { placement_ = pixels; }
    DisplayState displayState() const { return state_; }
    // Shows the window as the display state says.
    void applyDisplayState();
    const std::u16string& text() const { return text_; }
    // Without telling the window.
    void keepText(std::u16string text) { text_ = std::move(text); }
    std::shared_ptr<Coordinator> coordinator() const { return coordinator_.lock(); }
    const std::shared_ptr<ControlIdPool>& idPool() const { return idPool_; }
    MetaDataIF* settings() const { return settings_; }
    bool isRightToLeft() const { return rightToLeft_; }
    // Captions keep the marks of access keys in their wordings.
    void setWordingVariant(bool variant) { wordingVariant_ = variant; }

private:
    struct HandlerEntry {
        MessagePredicate predicate;
        std::weak_ptr<Updatable> handler;
        std::shared_ptr<Action> keptAction;
    };

    static LRESULT CALLBACK windowProcedure(HWND window, UINT message, WPARAM wParam,
                                            LPARAM lParam);
    void runHandlers(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
    void changeState(DisplayState state);

    std::weak_ptr<GuiContainer> parentContainer_;
    std::weak_ptr<Coordinator> coordinator_;
    HWND parentWindow_;
    HWND window_ = nullptr;
    ComponentPlacement placement_;
    WORD controlId_;
    std::u16string name_;
    std::u16string text_;
    bool active_ = false;
    DisplayState state_ = DisplayState::Enabled;
    std::shared_ptr<ControlIdPool> idPool_;
    MetaDataIF* settings_;
    bool wordingVariant_ = false;
    bool rightToLeft_;
    std::u16string wordingKey_;
    UniqueGdiObject<HBRUSH> backgroundBrush_;
    bool transparent_ = false;
    LONG_PTR previousProcedure_ = 0;
    std::vector<HandlerEntry> handlers_;
    std::map<UINT, LRESULT> intercepted_;
};
