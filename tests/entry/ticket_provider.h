// The print-ticket provider of a loaded driver, as the print-ticket service works with it. The
// caller's thread has entered COM.
#pragma once

#include <gtest/gtest.h>
#include <libloaderapi.h>
#include <prdrvcom.h>

#include "foundation/system/com_pointer.h"
#include "foundation/text/text_conversion.h"
#include "printschema/provider_class.h"
#include "services/record/drv_devmode.h"

using XmlDocument = ComPointer<IXMLDOMDocument2>;

// Asks the library's own DllGetClassObject for the factory, so the class need not be registered on
// the machine. The driver has to stay loaded while the factory or anything made by it is in use.
inline ComPointer<IClassFactory> getProviderClass(HMODULE driver) {
    const auto getClass =
        reinterpret_cast<decltype(&DllGetClassObject)>(GetProcAddress(driver, "DllGetClassObject"));
    return receive<IClassFactory>([&](IClassFactory** factory) {
        return getClass(CLSID_MonoPrintTicketProvider, IID_IClassFactory,
                        reinterpret_cast<void**>(factory));
    });
}

inline ComPointer<IPrintTicketProvider> createTicketProvider(HMODULE driver) {
    return receive<IPrintTicketProvider>([&](IPrintTicketProvider** provider) {
        // The factory is a temporary that is released after this call; the provider lives on by
        // its own reference.
        return getProviderClass(driver)->CreateInstance(nullptr, IID_IPrintTicketProvider,
                                                        reinterpret_cast<void**>(provider));
    });
}

// Returns the result unchecked, so that a test can also expect a refusal, for instance of a
// version.
inline HRESULT bindPrinter(IPrintTicketProvider& provider, HANDLE printer, INT version = 1) {
    SHIMOPTS options{};
    DWORD flags = 0;
    INT count = 0;
    BSTR* namespaces = nullptr;
    const HRESULT result =
        provider.BindPrinter(printer, version, &options, &flags, &count, &namespaces);
    // Only on S_OK are the answers looked at and released. The flags started as 0, so the value
    // expected here must have been written by the provider.
    if (result == S_OK) {
        EXPECT_EQ(flags, 0xFFFFFFFF);
        EXPECT_EQ(count, 1);
        EXPECT_EQ(std::u16string_view(namespaces[0]).size(), 47u);
        // The caller owns both the string and the array. The string goes first, as it is reached
        // through the array.
        SysFreeString(namespaces[0]);
        CoTaskMemFree(namespaces);
    }
    return result;
}

inline XmlDocument makeDocument(const std::string& xml = {}) {
    auto created = receive<IXMLDOMDocument2>([](IXMLDOMDocument2** document) {
        return CoCreateInstance(CLSID_DOMDocument60, nullptr, CLSCTX_ALL, IID_IXMLDOMDocument2,
                                reinterpret_cast<LPVOID*>(document));
    });
    if (!xml.empty()) {
        const BSTR text = SysAllocString(utf8ToWide(xml).c_str());
        // Malformed XML gives S_FALSE, which is no failure code, so the check is for S_OK itself.
        EXPECT_EQ(created->loadXML(text, nullptr), S_OK);
        SysFreeString(text);
    }
    return created;
}

inline std::string textOf(IXMLDOMDocument2& document) {
    BSTR text = nullptr;
    document.get_xml(&text);
    // The text is still null if get_xml failed, which becomes an empty string. SysFreeString
    // accepts null as well.
    const std::string narrow = text ? wideToUtf8(text) : "";
    SysFreeString(text);
    return narrow;
}

// Takes the DEVMODE by value, so the provider works on a copy and the caller's stays as it is. The
// provider must already be bound to a printer.
inline XmlDocument makeTicket(IPrintTicketProvider& provider, DrvDevmode_S devmode) {
    auto ticket = makeDocument();
    EXPECT_EQ(provider.ConvertDevModeToPrintTicket(sizeof devmode, &devmode.dmPublic, ticket.get()),
              S_OK);
    return ticket;
}
