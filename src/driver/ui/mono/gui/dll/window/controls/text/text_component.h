#pragma once

#include "window/gui_component.h"

// A block of text that can be read, selected and copied, not changed.
class TextComponent : public GuiComponent {
public:
    // `enter` and `escape` run at these keys; each may be empty. With `autoScroll`
    // the scroll bars that the style asks for come and go with the text.
    static std::shared_ptr<TextComponent> create(
        const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
        const std::shared_ptr<ControlIdPool>& idPool, MetaDataIF* settings,
        const std::shared_ptr<Updatable>& enter, const std::shared_ptr<Updatable>& escape,
        bool autoScroll, const std::u16string& text,
        const std::shared_ptr<Coordinator>& coordinator);
    using GuiComponent::GuiComponent;

    void refreshText() override;
    void setText(const std::u16string& text) override;
    std::u16string getClassName() const override { return u"TextComponent"; }

protected:
    template <class Component>
    static std::shared_ptr<Component> createText(
        const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
        const std::shared_ptr<ControlIdPool>& idPool, MetaDataIF* settings,
        const std::shared_ptr<Updatable>& enter, const std::shared_ptr<Updatable>& escape,
        bool autoScroll, const std::u16string& text,
        const std::shared_ptr<Coordinator>& coordinator);

    HWND createWindow() override;
    HWND createTextWindow(const WCHAR* windowClass, DWORD style);

private:
    void fitScrollBars(const std::u16string& text);
    void renewWindow();

    bool framed_ = false;
    bool autoScroll_ = false;
    bool horizontalBar_ = false;
    bool verticalBar_ = false;
};

// The same, in the font of its screen.
class RichTextComponent : public TextComponent {
public:
    static std::shared_ptr<RichTextComponent> create(
        const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
        const std::shared_ptr<ControlIdPool>& idPool, MetaDataIF* settings,
        const std::shared_ptr<Updatable>& enter, const std::shared_ptr<Updatable>& escape,
        bool autoScroll, const std::u16string& text,
        const std::shared_ptr<Coordinator>& coordinator);
    using TextComponent::TextComponent;

    void setText(const std::u16string& text) override;
    void setTransparent() override;
    void clearTransparent() override;
    std::u16string getClassName() const override { return u"RichTextComponent"; }

protected:
    HWND createWindow() override;

private:
    void applyParentFont();
};
