// What the print-ticket service asks of a driver.
#pragma once

#include <msxml6.h>
#include <wingdi.h>

inline constexpr GUID IID_IPrintTicketProvider{
    0xBB5116DB, 0x0A23, 0x4C3A, {0xA6, 0xB6, 0x89, 0xE5, 0x55, 0x8D, 0xFB, 0x5D}};

inline constexpr HRESULT E_VERSION_NOT_SUPPORTED = static_cast<HRESULT>(0x80040001);
inline constexpr HRESULT S_PT_NO_CONFLICT = 0x00040001;
inline constexpr HRESULT S_PT_CONFLICT_RESOLVED = 0x00040002;

enum SHIMOPTS { PTSHIM_DEFAULT = 0 };

// Arrays, texts and DEVMODEs that it gives belong to the caller.
struct IPrintTicketProvider : IUnknown {
    virtual HRESULT GetSupportedVersions(HANDLE printer, INT** versions, INT* count) = 0;
    virtual HRESULT BindPrinter(HANDLE printer, INT version, SHIMOPTS* options, DWORD* devmodeFlags,
                                INT* namespaceCount, BSTR** namespaces) = 0;
    virtual HRESULT QueryDeviceNamespace(BSTR* uri) = 0;
    virtual HRESULT ConvertPrintTicketToDevMode(IXMLDOMDocument2* ticket, ULONG inputSize,
                                                DEVMODEW* input, ULONG* outputSize,
                                                DEVMODEW** output) = 0;
    virtual HRESULT ConvertDevModeToPrintTicket(ULONG size, DEVMODEW* devmode,
                                                IXMLDOMDocument2* ticket) = 0;
    // The ticket may be null.
    virtual HRESULT GetPrintCapabilities(IXMLDOMDocument2* ticket,
                                         IXMLDOMDocument2** capabilities) = 0;
    virtual HRESULT ValidatePrintTicket(IXMLDOMDocument2* ticket) = 0;

protected:
    ~IPrintTicketProvider() = default;
};
