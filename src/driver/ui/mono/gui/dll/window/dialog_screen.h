#pragma once

#include "window/screen.h"

// A dialog over the sheet. Its changes stay within it until OK; Cancel takes them back.
class Screen::Dialog : public Screen {
public:
    Dialog(const std::u16string& name, const GuiEnvironment& environment, HWND owner,
           bool buildByHand = false);

    void doModal();
    // Shows the window and returns at once.
    HWND createModeless();
    void destroyWindow();
    // Closed by OK.
    bool isAccepted() const { return accepted_; }
    // As they were before OK: whoever opened the dialog may still be cancelled.
    const std::map<std::u16string, std::u16string>& getReplacedValues() const {
        return replacedValues_;
    }

    // In layout units.
    void setSize(LONG width, LONG height);
    // False takes the question mark away.
    void setContextHelp(bool shown);
    void onCloseAction() {}
    // Runs when the dialog is about to be closed without OK.
    void setCloseAction(const std::shared_ptr<Updatable>& action) { closeAction_ = action; }

    // Ask the user for a file.
    void chooseOverlayDataPath();
    void saveDriverInfo();

    std::u16string getClassName() const override { return u"SubDialog"; }
    bool ok() override;
    void cancel() override;
    void close() override;
    void actCreateScreenContext(HWND window) override;
    void destroyContext() override;

protected:
    bool handleScreenMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam,
                             LRESULT& result) override;

private:
    static INT_PTR CALLBACK dialogProcedure(HWND window, UINT message, WPARAM wParam,
                                            LPARAM lParam);
    void centre();
    void rejoinSession();
    bool hasCallFlag(DWORD flag) const;

    HWND owner_;
    bool accepted_ = false;
    bool cancelled_ = false;
    std::map<std::u16string, std::u16string> replacedValues_;
    bool snapshotHeld_ = false;
    LONG width_ = 100;
    LONG height_ = 100;
    std::shared_ptr<Updatable> closeAction_;
};
