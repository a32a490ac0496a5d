#pragma once

#include <optional>
#include <utility>

#include "foundation/system/basic_types.h"
#include "foundation/system/dll_file.h"
#include "services/driver_context.h"
#include "services/printer_environment.h"

class MetaDataIF;

// A plug-in of the driver package as the list of plug-ins describes it.
struct HookDescription {
    std::u16string name;
    std::u16string path;
    WideStrings kinds;
    bool required = false;
};

// What a plug-in offers, by numbers. The list stays the plug-in's.
struct HookFunction {
    DWORD id;
    void (*function)();
};
struct EventHookFunctionList {
    DWORD count;
    const HookFunction* functions;
};

// The exports that every plug-in needs.
using GetEventHookFuncListFunction = DWORD(WINAPI*)(DWORD version, EventHookFunctionList* list);
using ActivateHookFunction = void*(WINAPI*)(HMODULE module, CriticalSection* lock,
                                            const DriverContext* context, PrinterHandle* printer,
                                            const WCHAR* name, const WCHAR* printerLanguage,
                                            DWORD* reserved);
using InActivateHookFunction = void(WINAPI*)(void* context);

// One plug-in, loaded when it is first needed. A function that it lacks, or a plug-in that can't be
// loaded, is passed over.
class HookModule {
public:
    // The environment and the context must outlive the object.
    HookModule(HookDescription description, std::u16string printerLanguage,
               const PrinterEnvironment& environment, const DriverContext* context)
        : description_(std::move(description)),
          printerLanguage_(std::move(printerLanguage)),
          environment_(environment),
          context_(context) {}
    ~HookModule();
    HookModule(const HookModule&) = delete;
    HookModule& operator=(const HookModule&) = delete;

    const std::u16string& name() const { return description_.name; }
    bool serves(std::u16string_view kind) const;

    // None when there is no such function.
    template <class Result, class... Arguments>
    std::optional<Result> ask(DWORD id, Arguments... arguments) {
        const auto function = find<Result, Arguments...>(id);
        return function ? std::optional(function(pluginContext_, arguments...)) : std::nullopt;
    }
    template <class... Arguments>
    void call(DWORD id, Arguments... arguments) {
        if (const auto function = find<void, Arguments...>(id))
            function(pluginContext_, arguments...);
    }

    // Functions that report a failure through a status, which their last argument leads to. What a
    // required plug-in leaves alone is a failure.
    static constexpr DWORD failed = 2;
    template <class... Arguments>
    bool succeeds(DWORD id, bool withoutFunction, Arguments... arguments) try {
        DWORD status = presetStatus();
        const auto function = find<void, Arguments..., DWORD*>(id);
        if (!function)
            return withoutFunction;
        function(pluginContext_, arguments..., &status);
        return status != failed;
    } catch (...) {
        return false;
    }
    // Function 302, with the message boxes of lumbexug.
    void showPage(const WCHAR* page, HWND owner, MetaDataIF* settings, bool rightToLeft);
    bool isRequired() const { return description_.required; }

private:
    DWORD presetStatus() const { return description_.required ? failed : 4; }
    template <class Result, class... Arguments>
    auto find(DWORD id) {
        return reinterpret_cast<Result(WINAPI*)(void*, Arguments...)>(getFunction(id));
    }
    void (*getFunction(DWORD id))();
    bool activate();

    HookDescription description_;
    std::u16string printerLanguage_;
    PrinterEnvironment environment_;
    const DriverContext* context_;
    std::unique_ptr<DllFile> library_;
    std::optional<EventHookFunctionList> functions_;
    void* pluginContext_ = nullptr;
};
