#include "devmode/capabilities/caps_db_host.h"

#include <winreg.h>
#include <winspool.h>

#include "foundation/storage/printer_data_store.h"
#include "foundation/text/strings.h"
#include "services/spooler_queries.h"

namespace {

constexpr std::u16string_view ownScope = u"capsdb_scope";
// Names with this prefix mean values that the whole driver shares.
constexpr std::u16string_view sharedPrefix = u"common_scope::";

std::u16string printerDataName(std::u16string_view name) {
    if (name.find(sharedPrefix) == name.npos)
        return makeScopedValueName(std::u16string(ownScope), std::u16string(name));
    return std::u16string(sharedPrefix).append(name.substr(name.rfind(u':') + 1));
}

// Freed by the database through the table.
WCHAR* copyText(const WCHAR* text) {
    const std::u16string_view source = text ? text : u"";
    if (source.empty())
        return nullptr;
    auto* const copy = new WCHAR[source.size() + 1]();
    source.copy(copy, source.size());
    return copy;
}

}  // namespace

// The functions of the tables. Nothing may be thrown through the database.
struct CapsDBHost::Callbacks {
    template <class Answer, class Result = std::invoke_result_t<Answer, CapsDBHost&>>
    static Result ask(void* context, Answer answer) try {
        return context ? answer(*static_cast<CapsDBHost*>(context)) : Result();
    } catch (...) {
        return Result();
    }

    static DWORD setCapsDBValue(void* context, const WCHAR* name, const void* data, DWORD size) {
        return ask(context, [&](CapsDBHost& host) -> DWORD {
            const std::u16string scope(ownScope);
            PrinterDataStore store(host.environment_.printer, nullptr);
            if (!name)
                return FALSE;
            // The spooler keeps no empty values.
            return size == 0 ? !store.hasValue(name, scope) || store.deleteValue(name, scope)
                             : store.setBinary(name, static_cast<const BYTE*>(data), size, scope);
        });
    }

    static DWORD getCapsDBValue(void* context, const WCHAR* name, void* buffer, DWORD size,
                                DWORD* needed) {
        return ask(context, [&](CapsDBHost& host) -> DWORD {
            DWORD type = REG_BINARY;
            return name && needed &&
                   WinSpool::create(host.environment_.printer, host.environment_.lock)
                       ->getData(printerDataName(name).c_str(), &type, static_cast<BYTE*>(buffer),
                                 size, needed);
        });
    }

    static WCHAR* getDriverNameCopy(void* context) {
        return ask(context, [](CapsDBHost& host) {
            return copyText(host.environment_.printer->getDriverName());
        });
    }

    static WCHAR* getPrinterNameCopy(void* context) {
        return ask(context, [](CapsDBHost& host) {
            return copyText(host.environment_.printer->getPrinterName());
        });
    }

    static WCHAR* getPortCommunityCopy(void* context) {
        return ask(context, [](CapsDBHost& host) {
            return copyText(
                getPortSnmpCommunity(host.environment_.printer, host.environment_.lock).c_str());
        });
    }

    static void* getPaperDBForModel(void* context, const WCHAR* modelName,
                                    const CDB_ValueQuery_S* query) {
        return ask(context,
                   [&](CapsDBHost& host) -> void* { return host.papersOf(modelName, query); });
    }

    static BOOL isEmfSpoolAllowed(void* context) {
        return ask(context, [](CapsDBHost& host) -> BOOL {
            return host.portLacks(PRINTER_ATTRIBUTE_RAW_ONLY);
        });
    }

    static BOOL isQueued(void* context) {
        return ask(context, [](CapsDBHost& host) -> BOOL {
            return host.portLacks(PRINTER_ATTRIBUTE_DIRECT);
        });
    }

    static WCHAR* getPortNameCopy(void* context) {
        return ask(context, [](CapsDBHost& host) {
            const Port* const port = host.port();
            return port ? copyText(port->name.c_str()) : nullptr;
        });
    }

    static void freeText(WCHAR* text) { delete[] text; }

    static DWORD getAccessMode(void* context) {
        return ask(context, [](CapsDBHost& host) -> DWORD {
            if (host.context_->has(userDefaultCall))
                return 0;
            return host.context_->has(migrationCall) ? 2 : 1;
        });
    }

    static const WCHAR* getWordingForModel(void* context, const WCHAR* feature, const WCHAR* option,
                                           const WCHAR* modelName) {
        const WCHAR* const text = ask(context, [&](CapsDBHost& host) {
            LangDBIF* const wordings = host.wordingsOf(modelName);
            return wordings ? wordings->getElementWording(feature, option, 0) : nullptr;
        });
        return text ? text : u"";
    }

    static void updateExtWordingForModel(void* context, const WCHAR* modelName) {
        ask(context, [&](CapsDBHost& host) {
            LangDBIF* const wordings = host.wordingsOf(modelName);
            return wordings && wordings->updateExtensionModelWording(modelName);
        });
    }

    static void getComponentDatabases(void* context, const WCHAR* modelName,
                                      const CDB_ValueQuery_S* query,
                                      CDB_ExtensionConnection_S* result) {
        ask(context, [&](CapsDBHost& host) {
            if (!modelName || !result || !host.context_->has(pluginCall))
                return false;
            result->wordingDatabase = host.wordingsOf(modelName);
            result->paperDatabase = host.papersOf(modelName, query);
            return true;
        });
    }

    static const WCHAR* getLanguageListForModel(void* context, const WCHAR* modelName) {
        const WCHAR* const list = ask(context, [&](CapsDBHost& host) {
            LangDBIF* const wordings = host.wordingsOf(modelName);
            return wordings ? wordings->getLanguageList() : nullptr;
        });
        return list ? list : u"";
    }
};

CDB_DataAccess_S CapsDBHost::dataAccess() {
    // Without a setter the database keeps its values to itself.
    return {this, environment_.printer->isFullAccess() ? Callbacks::setCapsDBValue : nullptr,
            Callbacks::getCapsDBValue};
}

CDB_PrinterInfoAccess_S CapsDBHost::printerInfoAccess() {
    return {.context = this,
            .printerText1 = Callbacks::getDriverNameCopy,
            .printerText2 = Callbacks::getPrinterNameCopy,
            .printerText3 = Callbacks::getPortCommunityCopy,
            .reserved = nullptr,
            .registerValueQuery = Callbacks::getPaperDBForModel,
            .isEmfSpoolAllowed = Callbacks::isEmfSpoolAllowed,
            .isQueued = Callbacks::isQueued,
            .getPortName = Callbacks::getPortNameCopy,
            .freeText = Callbacks::freeText,
            .getAccessMode = Callbacks::getAccessMode,
            .askComponent = Callbacks::getWordingForModel,
            .callComponent = Callbacks::updateExtWordingForModel,
            .connectExtension = Callbacks::getComponentDatabases,
            .componentText = Callbacks::getLanguageListForModel};
}

DummyCapsDB* CapsDBHost::capabilitiesOf(const WCHAR* modelName) {
    if (!capabilities_)
        capabilities_ = DummyCapsDB::create(modelName);
    return capabilities_.get();
}

LangDBIF* CapsDBHost::wordingsOf(const WCHAR* modelName) {
    if (!langDB_ && modelName)
        langDB_ = LangDB::create(environment_, capabilitiesOf(modelName));
    return langDB_.get();
}

PaperDB* CapsDBHost::papersOf(const WCHAR* modelName, const CDB_ValueQuery_S* query) {
    if (!paperDB_ && modelName) {
        DummyCapsDB* const capabilities = capabilitiesOf(modelName);
        if (capabilities && query)
            capabilities->setValueQuery(query);
        paperDB_ = createPaperDB(environment_, capabilities);
    }
    return paperDB_.get();
}

// Asked of the spooler once it has answered; null before that and when the call may not ask.
const CapsDBHost::Port* CapsDBHost::port() {
    if (port_ || !context_->has(spoolerQueryCall))
        return port_ ? &*port_ : nullptr;
    const auto spooler = WinSpool::create(environment_.printer, environment_.lock);
    Bytes bytes;
    if (spooler->getPrinter(5, bytes)) {
        const auto* const info = reinterpret_cast<const PRINTER_INFO_5W*>(bytes.data());
        port_ = {textOrEmpty(info->pPortName), info->Attributes};
    } else if (spooler->getPrinter(2, bytes)) {
        const auto* const info = reinterpret_cast<const PRINTER_INFO_2W*>(bytes.data());
        port_ = {textOrEmpty(info->pPortName), info->Attributes};
    }
    return port_ ? &*port_ : nullptr;
}

bool CapsDBHost::portLacks(DWORD attribute) {
    const Port* const known = port();
    return known && !known->name.empty() && !(known->attributes & attribute);
}
