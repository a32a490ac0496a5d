/*
 * Converts a printer's settings to print tickets through the COM provider in the driver's own
 * module, and lays out XML for reading. The constructor loads the module, asks its class factory
 * for a provider and binds that to the open printer; ticketOf and capabilities then work on the
 * bound provider. A failed HRESULT becomes an exception in check, which names the step.
 */
#include "print_tickets.h"

#include "foundation/text/text_conversion.h"
#include "printschema/provider_class.h"

namespace {

void check(HRESULT result, const char* what) {
    if (FAILED(result))
        throw std::runtime_error(std::string("the driver can't ") + what);
}

// The cast from void* checks nothing, so Interface has to be the one whose IID the call asks for.
template <class Interface, class Call>
ComPointer<Interface> create(const char* what, Call call) {
    void* object = nullptr;
    check(call(&object), what);
    return ComPointer<Interface>(static_cast<Interface*>(object));
}

}  // namespace

PrintTickets::PrintTickets(const std::u16string& printerName)
    : printer_(printerName), module_(printer_.driverModule()) {
    CoInitializeEx(nullptr, COINIT_APARTMENTTHREADED);
    constexpr const char* what = "convert print tickets";
    auto* const getClass = module_.get<decltype(DllGetClassObject)>("DllGetClassObject");
    const auto factory = create<IClassFactory>(what, [&](void** object) {
        return getClass(CLSID_MonoPrintTicketProvider, IID_IClassFactory, object);
    });
    provider_ = create<IPrintTicketProvider>(what, [&](void** object) {
        return factory->CreateInstance(nullptr, IID_IPrintTicketProvider, object);
    });

    SHIMOPTS options{};
    DWORD fields = 0;
    INT count = 0;
    BSTR* namespaces = nullptr;
    check(provider_->BindPrinter(printer_.handle(), 1, &options, &fields, &count, &namespaces),
          "take the printer");
    // The strings and their array are the caller's to free: the strings first, since the array
    // holds the pointers to them.
    for (INT index = 0; index < count; ++index)
        SysFreeString(namespaces[index]);
    CoTaskMemFree(namespaces);
}

PrintTickets::~PrintTickets() {
    // The provider has to be released while COM is still initialised and its module still loaded;
    // module_ goes after this body, with the other members.
    provider_.reset();
    CoUninitialize();
}

XmlDocument PrintTickets::ticketOf(DEVMODEW& settings) const {
    auto ticket = create<IXMLDOMDocument2>("make a document", [](void** object) {
        return CoCreateInstance(CLSID_DOMDocument60, nullptr, CLSCTX_ALL, IID_IXMLDOMDocument2,
                                object);
    });
    check(provider_->ConvertDevModeToPrintTicket(settings.dmSize + settings.dmDriverExtra,
                                                 &settings, ticket.get()),
          "make a ticket of the settings");
    return ticket;
}

XmlDocument PrintTickets::capabilities(IXMLDOMDocument2& ticket) const {
    IXMLDOMDocument2* document = nullptr;
    check(provider_->GetPrintCapabilities(&ticket, &document), "tell its capabilities");
    return XmlDocument(document);
}

std::string readXml(IXMLDOMDocument2& document) {
    BSTR text = nullptr;
    check(document.get_xml(&text), "write the document");
    const std::string xml = wideToUtf8(text ? text : u"");
    SysFreeString(text);

    // Each element has a line, with its text when it has nothing else.
    std::string lines;
    std::size_t depth = 0;
    // Steps from tag to tag. Take an element a that holds b with the text x: a starts at depth 0,
    // b goes on a new line after two spaces and x is added to it. The closing tag of b stays there
    // because it follows text, and that of a gets its own line at depth 0.
    for (std::size_t start = 0; (start = xml.find('<', start)) != xml.npos;) {
        const std::size_t end = xml.find('>', start) + 1;
        const std::size_t next = std::min(xml.find('<', end), xml.size());
        const bool isClosing = xml[start + 1] == '/';
        // Declarations and self-closing tags have no closing tag to come, so they must not deepen
        // the indent.
        const bool isWhole = xml[end - 2] == '/' || xml[start + 1] == '?';
        const bool followsText = start > 0 && xml[start - 1] != '>' && xml[start - 1] != '\n';
        if (isClosing)
            --depth;
        if (!lines.empty() && !(isClosing && followsText))
            lines += "\n" + std::string(2 * depth, ' ');
        lines += xml.substr(start, end - start);
        if (xml.find_first_not_of("\r\n", end) < next)
            lines += xml.substr(end, next - end);
        if (!isClosing && !isWhole)
            ++depth;
        start = next;
    }
    return lines;
}
