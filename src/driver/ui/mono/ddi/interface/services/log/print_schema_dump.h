#pragma once

#include <msxml6.h>

#include <string>

// A PrintTicket or PrintCapabilities document, without the user's texts.
std::u16string dumpPrintSchemaDocument(IXMLDOMDocument2* document);
