#include "coordinator/commands/application_launcher.h"

#include <shlobj.h>
#include <windows.h>

#include <array>

#include "coordinator/commands/companion_program.h"
#include "foundation/json/json_path.h"
#include "foundation/printer/printer_handle.h"
#include "foundation/storage/ini_configuration.h"
#include "foundation/text/base64.h"
#include "foundation/text/strings.h"
#include "foundation/text/text_conversion.h"
#include "window/module_instance.h"
#include "window/wordings.h"

namespace {

// The fax software's programs, below its folder, by the buttons that start them.
constexpr std::pair<const WCHAR*, const WCHAR*> faxPrograms[] = {
    {u"btn_ostrale", u"\\Ostrale\\kelbro10.exe"},
    {u"btn_varnock", u"\\Varnock\\Varnock.exe"},
    {u"btn_dremsel", u"\\Dremsel\\dremsel.exe"},
};

std::u16string toHexadecimal(std::uintptr_t value) {
    std::u16string digits;
    do {
        digits.insert(digits.begin(), u"0123456789abcdef"[value % 16]);
        value /= 16;
    } while (value);
    return digits;
}

}  // namespace

ApplicationLauncher::ApplicationLauncher(std::u16string name,
                                         std::shared_ptr<Application> application, HWND window,
                                         MetaDataIF* settings, PrinterHandle* printer,
                                         bool processMonitoring)
    : Coordinator(std::move(name), std::move(application), window, settings),
      printerName_(printer ? textOrEmpty(printer->getPrinterName()) : std::u16string()),
      processMonitoring_(processMonitoring) {}

void ApplicationLauncher::onUpdate() {
    if (getName() == u"btn_sendresult_display") {
        start(makeSiblingModulePath(getModuleInstance(), 6, u"th", u"exe"),
              makeSendResultArgument());
        return;
    }
    for (const auto& [button, program] : faxPrograms) {
        if (getName() != button)
            continue;
        const std::u16string folder = getFaxFolder();
        const bool takesWindow = processMonitoring_ && getName() == u"btn_varnock";
        if (!folder.empty())
            start(folder + program,
                  takesWindow
                      ? u" /hwnd \"" + toHexadecimal(reinterpret_cast<std::uintptr_t>(window())) +
                            u"\""
                      : std::u16string());
    }
}

std::u16string ApplicationLauncher::getFaxFolder() const {
    const std::u16string language = getLanguage(settings());
    std::array<WCHAR, MAX_PATH> programs{};
    if (language.empty() ||
        !SHGetSpecialFolderPathW(nullptr, programs.data(), CSIDL_PROGRAM_FILES, TRUE))
        return {};
    return programs.data() +
           std::u16string(language == u"japanese" ? u"\\MORVA\\KDFAX" : u"\\MORVA\\KDNFAX");
}

std::u16string ApplicationLauncher::makeSendResultArgument() const {
    const std::u16string request = u"{\"command\":\"showui\",\"printername\":\"" +
                                   escapeJsonText(printerName_) + u"\",\"version\":\"1.0\"}";
    return u" -b \"" + utf8ToWide(base64EncodeString(wideToUtf8(request))) + u"\"";
}

void ApplicationLauncher::start(const std::u16string& program, const std::u16string& arguments) {
    const CompanionProgram process(program, arguments);
    if (!process.isStarted() || !processMonitoring_)
        return;
    const HWND parent = GetParent(window());
    const HWND owner = parent ? parent : window();
    EnableWindow(owner, FALSE);
    while (!process.waitForEnd(10)) {
        MSG message;
        while (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE | PM_NOYIELD)) {
            TranslateMessage(&message);
            DispatchMessageW(&message);
        }
    }
    EnableWindow(owner, TRUE);
    SetWindowPos(owner, HWND_TOP, 0, 0, 0, 0, SWP_NOSIZE | SWP_NOMOVE);
}
