#pragma once

#include <oleauto.h>
#include <winerror.h>

// A document of the XML service. Its texts belong to the caller.
struct IXMLDOMDocument2 {
    virtual HRESULT WINAPI get_xml(BSTR* text) = 0;

protected:
    ~IXMLDOMDocument2() = default;
};
