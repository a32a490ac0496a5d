#include "entry/document/document_event.h"

#include <wingdi.h>

#include <string_view>

#include "entry/component_factory.h"
#include "entry/document/personal_data_storage.h"
#include "foundation/capabilities/feature_values.h"
#include "foundation/json/json_text.h"
#include "foundation/storage/compressed_blob.h"
#include "foundation/storage/printer_data_store.h"
#include "foundation/text/text_conversion.h"
#include "services/plugins/hook_settings.h"

namespace {

// What the rendering half answers through the device context.
constexpr int forcedSettingEscape = 0x20002;
constexpr int jobIdEscape = 0x20003;
constexpr int jobTagEscape = 0x20009;
constexpr std::size_t forcedSettingSize = 8192;

template <class Value>
bool queryEscape(HDC deviceContext, int escape, Value* output, std::size_t size = sizeof(Value)) {
    return deviceContext && ExtEscape(deviceContext, escape, 0, nullptr, static_cast<int>(size),
                                      reinterpret_cast<LPSTR>(output)) > 0;
}

bool isEmfSpoolOn(MetaDataIF& settings) {
    return getItemCurrentValueString(settings.getCapsDB(), u"emfspool") == u"on";
}

}  // namespace

void DocumentEvent::queryFilter(const void*, DOCEVENT_FILTER* filter) {
    constexpr DWORD events[] = {DOCUMENTEVENT_CREATEDCPRE, DOCUMENTEVENT_STARTDOCPRE,
                                DOCUMENTEVENT_STARTDOCPOST, DOCUMENTEVENT_ENDDOCPOST};
    if (!filter)
        return;
    if (filter->cElementsAllocated < std::size(events)) {
        filter->cElementsNeeded = std::size(events);
        return;
    }
    filter->cElementsReturned = std::size(events);
    std::ranges::copy(events, filter->aDocEventCall);
}

DocumentEventResult DocumentEvent::createDCPre(const DOCEVENT_CREATEDCPRE*) {
    return isPopupEnabled() ? DocumentEventResult::Handled : DocumentEventResult::Unsupported;
}

bool DocumentEvent::isPopupEnabled() {
    const auto printer = usePrinterHandle(printer_);
    if (!printer)
        return true;
    PrinterDataStore data(printer.get(), nullptr);
    DWORD popups = 0;
    data.getDword(u"EnablePopup", popups, u"gr_scope");
    if (popups == 0)
        data.getDword(u"EnableUiPopup", popups, u"common_scope");
    return popups != 0;
}

std::unique_ptr<DocumentContext> DocumentEvent::beginDocument() {
    dropJob();
    auto document = std::make_unique<DocumentContext>(printer_);
    applyStoredSettings(*document);
    applyForcedSettings(*document);
    return document;
}

DocumentEventResult DocumentEvent::startDoc(const void*) {
    std::unique_ptr<DocumentContext> document = beginDocument();
    callHooks(*document, {}, u"startdocpre");
    jobs_.park(deviceContext_, std::move(document));
    return DocumentEventResult::Handled;
}

DocumentEventResult DocumentEvent::startDocPost(DWORD jobId) {
    std::unique_ptr<DocumentContext> document = jobs_.take(deviceContext_);
    if (!document)
        document = beginDocument();
    const bool isSpooled = isEmfSpoolOn(document->settings());
    const JobInfo job = isSpooled ? JobInfo{jobId} : findJob(jobId);
    callHooks(*document, job, u"startdocpost");
    if (!isSpooled)
        jobs_.setJob(deviceContext_, job);
    return DocumentEventResult::Handled;
}

void DocumentEvent::endDoc() {
    DocumentContext document(printer_);
    applyStoredSettings(document);
    end(document, u"enddocpre");
}

void DocumentEvent::endDocPost() {
    DocumentContext document(printer_);
    end(document, u"enddocpost");
    dropJob();
}

void DocumentEvent::end(DocumentContext& document, const WCHAR* event) {
    applyForcedSettings(document);
    callHooks(document, findJob(0), event);
}

// A document that was aborted leaves a job whose end never came.
void DocumentEvent::dropJob() {
    jobs_.take(deviceContext_);
    const std::optional<JobInfo> job = jobs_.forgetJob(deviceContext_);
    if (!job)
        return;
    const DriverCall call(usePrinterHandle(printer_), anyCall);
    JobPersonalData(call.environment(), &call.translator(), job->key(), nullptr)
        .clearTemporaryData();
}

void DocumentEvent::applyStoredSettings(DocumentContext& document) {
    const auto validation =
        ComponentFactory(document.call()).createValidation(&document.settings(), nullptr);
    validation->useRegistoryStream();
    validation->deserialize(nullptr, nullptr);
}

void DocumentEvent::applyForcedSettings(DocumentContext& document) {
    CapsDBIF* const capsDB = document.settings().getCapsDB();
    Bytes text;
    if (!capsDB || !uncompressBuffer(getForcedSetting(document), text))
        return;
    capsDB->SetMultiItemCurrentValue(utf8ToWide(textUpToZero(text)).c_str());
}

// Of a document that isn't spooled, what its plug-ins have collected; else the renderer knows.
Bytes DocumentEvent::getForcedSetting(DocumentContext& document) {
    Bytes stream;
    if (const std::optional<JobInfo> job = jobs_.job(deviceContext_)) {
        const DriverCall& call = document.call();
        if (JobPersonalData(call.environment(), &call.translator(), job->key(), nullptr)
                .readJobSettings(stream) &&
            !stream.empty())
            return stream;
    }
    stream.assign(forcedSettingSize, 0);
    queryEscape(deviceContext_, forcedSettingEscape, stream.data(), stream.size());
    return stream;
}

JobInfo DocumentEvent::findJob(DWORD jobId) {
    if (const std::optional<JobInfo> job = jobs_.job(deviceContext_))
        return *job;
    JobInfo job{jobId};
    queryEscape(deviceContext_, jobIdEscape, &job.id);
    queryEscape(deviceContext_, jobTagEscape, &job.tag);
    return job;
}

void DocumentEvent::callHooks(DocumentContext& document, const JobInfo& job, const WCHAR* event) {
    UiEventHookIF* const hooks = document.settings().getUiEventHookSetting();
    if (!hooks)
        return;
    const DriverCall& call = document.call();
    JobPersonalData data(call.environment(), &call.translator(), job.key(),
                         document.settings().getCapsDB());
    const std::u16string_view name = event;
    // The spooler numbers its jobs anew after a time: one that was never ended may have left data.
    if (name == u"startdocpost")
        data.clearTemporaryData();
    PersonalDataReaderIF* const reader = name.starts_with(u"enddoc") ? &data : nullptr;
    const auto argument = [](const auto* object) { return reinterpret_cast<ULONG_PTR>(object); };
    UiEventHookSettingIF setting(argument(&document.settings()), argument(&call.translator()),
                                 argument(static_cast<PersonalDataStorageIF*>(&data)),
                                 argument(reader), 0);
    if (document.hooksSucceed)
        document.hooksSucceed = hooks->callEvent(event, &setting);
    if (name == u"startdocpost")
        data.storeTemporaryData(document.hooksSucceed);
}
