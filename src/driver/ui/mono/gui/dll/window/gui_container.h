#pragma once

#include <map>

#include "window/gui_component.h"

// Groups components: what a screen does to a container happens to all that is in it.
//
// A framed container shows its frame only while one of the nested groups that report to it is
// shown.
class GuiContainer : public GuiComponent {
public:
    enum class Kind { Group, Caption, GroupBox };

    // A group without a window.
    static std::shared_ptr<GuiContainer> create(const std::u16string& name, HWND parentWindow);
    // Empty without the settings interface.
    static std::shared_ptr<GuiContainer> createFramed(
        const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
        const std::shared_ptr<ControlIdPool>& idPool, MetaDataIF* settings, Kind kind,
        const std::u16string& caption, const std::u16string& wordingKey);

    GuiContainer(const std::u16string& name, const ComponentPlacement& placement, WORD controlId,
                 HWND parentWindow, const std::shared_ptr<ControlIdPool>& idPool,
                 MetaDataIF* settings, Kind kind, const std::u16string& caption,
                 const std::u16string& wordingKey);

    bool handleParentMessage(HWND parent, UINT message, WPARAM wParam, LPARAM lParam,
                             LRESULT& result) override;
    void paint(HDC context) override;
    void refreshText() override;
    void moveBy(LONG dx, LONG dy) override;
    void realize() override;
    void deactivate() override;
    void hide() override;
    void enable() override;
    void disable(bool flag = false) override;
    void restoreDefaults() override;
    bool setFocus() override;
    void focusNext(const std::shared_ptr<GuiComponent>& after) override;
    void commitValue() override;
    void setTransparent() override;
    void clearTransparent() override;
    RECT getBounds() override;
    std::u16string getClassName() const override { return u"GuiContainer"; }
    std::shared_ptr<GuiComponent> findComponent(const std::u16string& className,
                                                const std::u16string& name) override;
    std::shared_ptr<Coordinator> findCoordinator(const std::u16string& className,
                                                 const std::u16string& name) override;
    std::u16string getNameOfWindow(HWND window) override;
    // Of each child: the container's own window is never asked.
    void addMessageHandler(MessagePredicate predicate,
                           const std::shared_ptr<Updatable>& handler) override;

    // The frames of this and all nested containers.
    void invalidateFrames();
    virtual void addChild(const std::shared_ptr<GuiComponent>& component);
    // A nested group came into sight or went.
    void childStateChanged(const std::shared_ptr<GuiComponent>& child, bool shown);

protected:
    HWND createWindow() override;
    const std::vector<std::shared_ptr<GuiComponent>>& children() const { return children_; }

private:
    void reportState(bool shown, bool fromChild = false,
                     const std::shared_ptr<GuiComponent>& child = {});
    template <class Operation>
    void forEachChild(Operation operation);
    // The first answer that says something.
    template <class Question>
    auto askChildren(Question question);

    std::vector<std::shared_ptr<GuiComponent>> children_;
    std::map<std::shared_ptr<GuiComponent>, bool, std::owner_less<>> childStates_;
    Kind kind_;
    bool leaf_ = true;
};
