#include "printschema/print_ticket_provider.h"

#include <algorithm>
#include <cstring>
#include <exception>
#include <new>

#include "entry/module_state.h"
#include "services/log/trace_logger.h"

namespace {

// The maker's own features, options and values are names of this namespace.
constexpr WCHAR keywordNamespace[] = u"http://schemas.morva.com/2007/printing/keywords";
constexpr INT supportedVersion = 1;

// The provider's rows of the log's table.
enum TicketApi : INT {
    toDevmodeApi = 0,
    fromDevmodeApi = 1,
    capabilitiesApi = 2,
    validationApi = 3,
    bindingApi = 4
};

// Runs the work between its two records. No exception reaches the host.
template <class Work, class... Arguments>
HRESULT withRecords(TicketApi api, Work work, const Arguments&... arguments) {
    exportLogger().logPrintTicketApi(api, LogPhase::In, arguments...);
    HRESULT result = E_FAIL;
    try {
        result = work();
    } catch (...) {
    }
    exportLogger().logPrintTicketApi(api, LogPhase::OutWithArguments, arguments...);
    return result;
}

struct TaskFree {
    void operator()(void* block) const { CoTaskMemFree(block); }
};
template <class Content>
using TaskMemory = std::unique_ptr<Content, TaskFree>;

template <class Content>
TaskMemory<Content> allocateForCaller() {
    return TaskMemory<Content>(static_cast<Content*>(CoTaskMemAlloc(sizeof(Content))));
}

// A caller's DEVMODE, once its sizes have proved to lie within the bytes that are there. A public
// part of an older version is completed with zeros.
class CheckedDevmode {
public:
    CheckedDevmode(const DEVMODEW* devmode, ULONG size) {
        constexpr std::size_t sizesEnd = offsetof(DEVMODEW, dmFields);
        if (size < sizesEnd || size < std::size_t(devmode->dmSize) + devmode->dmDriverExtra)
            return;
        devmode_ = devmode;
        if (devmode->dmSize < sizeof(DEVMODEW)) {
            std::memcpy(&completed_, devmode, std::max<std::size_t>(devmode->dmSize, sizesEnd));
            completed_.dmSize = sizeof completed_;
            completed_.dmDriverExtra = 0;
            devmode_ = &completed_;
        }
    }
    CheckedDevmode(const CheckedDevmode&) = delete;
    CheckedDevmode& operator=(const CheckedDevmode&) = delete;

    // Null when the sizes are wrong.
    const DEVMODEW* get() const { return devmode_; }

private:
    const DEVMODEW* devmode_ = nullptr;
    DEVMODEW completed_{};
};

}  // namespace

HRESULT IMonoPrintTicketProvider::QueryInterface(const GUID& interfaceId, void** object) {
    return object ? query(IID_IPrintTicketProvider, interfaceId, object) : E_FAIL;
}

HRESULT IMonoPrintTicketProvider::GetSupportedVersions(HANDLE, INT** versions, INT* count) {
    if (!versions || !count)
        return E_POINTER;
    *versions = allocateForCaller<INT>().release();
    if (!*versions)
        return E_OUTOFMEMORY;
    **versions = supportedVersion;
    *count = 1;
    return S_OK;
}

HRESULT IMonoPrintTicketProvider::BindPrinter(HANDLE printer, INT version, SHIMOPTS* options,
                                              DWORD* devmodeFlags, INT* namespaceCount,
                                              BSTR** namespaces) {
    exportLogger().initialize(moduleState().module());
    const auto bind = [&]() -> HRESULT {
        if (!printer || !options || !devmodeFlags || !namespaceCount || !namespaces)
            return E_INVALIDARG;
        try {
            runner_.bindPrinter(printer);
        } catch (const std::exception&) {
            *namespaces = nullptr;
            return E_OUTOFMEMORY;
        }
        if (version != supportedVersion)
            return E_VERSION_NOT_SUPPORTED;
        *options = PTSHIM_DEFAULT;
        *devmodeFlags = 0xFFFFFFFF;
        *namespaceCount = 1;
        auto list = allocateForCaller<BSTR>();
        *namespaces = nullptr;
        if (!list || FAILED(QueryDeviceNamespace(list.get())))
            return E_OUTOFMEMORY;
        *namespaces = list.release();
        return S_OK;
    };
    return withRecords(bindingApi, bind, printer, version, options, devmodeFlags, namespaceCount,
                       namespaces);
}

HRESULT IMonoPrintTicketProvider::QueryDeviceNamespace(BSTR* uri) {
    if (!uri)
        return E_FAIL;
    *uri = SysAllocString(keywordNamespace);
    return *uri ? S_OK : E_OUTOFMEMORY;
}

HRESULT IMonoPrintTicketProvider::ConvertPrintTicketToDevMode(IXMLDOMDocument2* ticket,
                                                              ULONG inputSize, DEVMODEW* input,
                                                              ULONG* outputSize,
                                                              DEVMODEW** output) {
    const auto convert = [&]() -> HRESULT {
        if (!ticket || !inputSize || !input || !outputSize || !output)
            return E_FAIL;
        const CheckedDevmode devmode(input, inputSize);
        if (!devmode.get())
            return E_FAIL;
        auto buffer = allocateForCaller<DrvDevmode_S>();
        if (!buffer) {
            *outputSize = 0;
            *output = nullptr;
            return E_FAIL;
        }
        *buffer = {};
        // The caller's also after a failure.
        *outputSize = drvDevmodeSize;
        *output = &buffer->dmPublic;
        TicketDocuments documents(TicketCall::Conversion, ticket);
        std::string result;
        return runner_.run("printticket_to_devmode", documents, result, devmode.get(),
                           buffer.release(), &exportLogger())
                   ? S_OK
                   : E_FAIL;
    };
    return withRecords(toDevmodeApi, convert, ticket, inputSize, input, outputSize, output);
}

HRESULT IMonoPrintTicketProvider::ConvertDevModeToPrintTicket(ULONG size, DEVMODEW* devmode,
                                                              IXMLDOMDocument2* ticket) {
    const auto convert = [&]() -> HRESULT {
        if (!size || !devmode || !ticket)
            return E_FAIL;
        const CheckedDevmode input(devmode, size);
        TicketDocuments documents(TicketCall::Conversion, ticket);
        std::string result;
        return input.get() && runner_.run("devmode_to_printticket", documents, result, input.get(),
                                          nullptr, &exportLogger())
                   ? S_OK
                   : E_FAIL;
    };
    return withRecords(fromDevmodeApi, convert, size, devmode, ticket);
}

HRESULT IMonoPrintTicketProvider::GetPrintCapabilities(IXMLDOMDocument2* ticket,
                                                       IXMLDOMDocument2** capabilities) {
    const auto describe = [&]() -> HRESULT {
        TicketDocuments documents(TicketCall::Capabilities, ticket);
        std::string result;
        if (!capabilities ||
            !runner_.run("get_print_capabilities", documents, result, nullptr, nullptr, nullptr))
            return E_FAIL;
        TicketHandler* const document = documents.printCapabilities();
        *capabilities = document ? document->document().release() : nullptr;
        return S_OK;
    };
    return withRecords(capabilitiesApi, describe, ticket, capabilities);
}

HRESULT IMonoPrintTicketProvider::ValidatePrintTicket(IXMLDOMDocument2* ticket) {
    const auto validate = [&]() -> HRESULT {
        TicketDocuments documents(TicketCall::Validation, ticket);
        std::string result;
        if (!ticket ||
            !runner_.run("validate_printticket", documents, result, nullptr, nullptr, nullptr))
            return E_FAIL;
        return result == "no_conflict" ? S_PT_NO_CONFLICT : S_PT_CONFLICT_RESOLVED;
    };
    return withRecords(validationApi, validate, ticket);
}

HRESULT PrintTicketProviderFactory::QueryInterface(const GUID& interfaceId, void** object) {
    return object ? query(IID_IClassFactory, interfaceId, object) : E_POINTER;
}

HRESULT PrintTicketProviderFactory::CreateInstance(IUnknown* outer, const GUID& interfaceId,
                                                   void** object) {
    if (!object)
        return E_POINTER;
    *object = nullptr;
    if (outer)
        return CLASS_E_NOAGGREGATION;
    auto* const provider = new (std::nothrow) IMonoPrintTicketProvider;
    if (!provider)
        return E_OUTOFMEMORY;
    const HRESULT result = provider->QueryInterface(interfaceId, object);
    provider->Release();
    return result;
}

HRESULT PrintTicketProviderFactory::LockServer(BOOL locks) {
    ModuleUses::locks += locks ? 1 : -1;
    return S_OK;
}
