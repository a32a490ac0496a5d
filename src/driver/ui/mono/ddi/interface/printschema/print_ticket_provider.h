#pragma once

#include <prdrvcom.h>

#include "printschema/module_object.h"
#include "printschema/print_ticket_script_runner.h"

// Converts between print tickets, print capabilities and this driver's DEVMODE. Serves one thread
// at a time.
class IMonoPrintTicketProvider : public ModuleObject<IPrintTicketProvider> {
public:
    HRESULT QueryInterface(const GUID& interfaceId, void** object) override;
    HRESULT GetSupportedVersions(HANDLE printer, INT** versions, INT* count) override;
    HRESULT BindPrinter(HANDLE printer, INT version, SHIMOPTS* options, DWORD* devmodeFlags,
                        INT* namespaceCount, BSTR** namespaces) override;
    HRESULT QueryDeviceNamespace(BSTR* uri) override;
    HRESULT ConvertPrintTicketToDevMode(IXMLDOMDocument2* ticket, ULONG inputSize, DEVMODEW* input,
                                        ULONG* outputSize, DEVMODEW** output) override;
    HRESULT ConvertDevModeToPrintTicket(ULONG size, DEVMODEW* devmode,
                                        IXMLDOMDocument2* ticket) override;
    HRESULT GetPrintCapabilities(IXMLDOMDocument2* ticket,
                                 IXMLDOMDocument2** capabilities) override;
    HRESULT ValidatePrintTicket(IXMLDOMDocument2* ticket) override;

private:
    PrintTicketScriptRunner runner_;
};

class PrintTicketProviderFactory : public ModuleObject<IClassFactory> {
public:
    HRESULT QueryInterface(const GUID& interfaceId, void** object) override;
    HRESULT CreateInstance(IUnknown* outer, const GUID& interfaceId, void** object) override;
    HRESULT LockServer(BOOL locks) override;
};
