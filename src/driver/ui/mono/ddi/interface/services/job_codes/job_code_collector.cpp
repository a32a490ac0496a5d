#include "services/job_codes/job_code_collector.h"

#include "foundation/storage/compressed_blob.h"
#include "foundation/storage/printer_data_store.h"
#include "foundation/text/strings.h"
#include "foundation/text/text_conversion.h"
#include "services/job_codes/job_code_module.h"
#include "services/job_codes/job_code_wrapper.h"

bool collectJobCode(const PrinterEnvironment& environment, Encrypt& translator, Bytes& stream) try {
    if (!PrinterDataStore(environment.printer, environment.lock)
             .hasValue(u"GR_SECONDARY_DLL_NAME", u""))
        return false;
    JobCodeWrapper codes(translator, environment.lock);
    codes.bind(findJobCodeModule(environment.module), environment.printer->getDsPrinterName());
    const std::string text = wideToUtf8(makeQuotedPairList({
        {u"loginpassword", codes.getLoginPassword()},
        {u"loginusername", codes.getLoginUserName()},
        {u"usercode", codes.getUserCode()},
        {u"billingcode", codes.getBillingCode()},
        {u"password", codes.getPassword()},
        {u"documentserver_password", codes.getDocumentServerPassword()},
        {u"documentserver_filename", codes.getDocumentServerFileName()},
        {u"userid", codes.getUserId()},
        {u"username", codes.getUserName()},
        {u"documentserver_folderpassword", u""},
        {u"filename", codes.getFileName()},
    }));
    return compressBuffer({text.begin(), text.end()}, stream);
} catch (const std::exception&) {
    return false;
}
