#include "entry/document/document_jobs.h"

#include "entry/component_factory.h"
#include "foundation/text/strings.h"
#include "services/system_queries.h"

namespace {

DWORD documentCallFlags() {
    constexpr DWORD flags = documentEventCall | spoolerQueryCall | anyCall;
    const bool isHostProcess = toLowerString(getProcessExecutableName()) == u"splwow64.exe";
    return isHostProcess ? flags | topmostDialogCall : flags;
}

}  // namespace

DocumentContext::DocumentContext(HANDLE printer)
    : call_(usePrinterHandle(printer), documentCallFlags()),
      settings_(ComponentFactory(call_).createMetaData()) {}

std::u16string JobInfo::key() const {
    const std::string text = std::to_string(id) + (tag ? "_" + std::to_string(tag) : "");
    return {text.begin(), text.end()};
}

void DocumentJobs::park(HDC deviceContext, std::unique_ptr<DocumentContext> document) {
    // The former one goes without the lock: it closes the database.
    const std::unique_ptr<DocumentContext> former = take(deviceContext);
    const std::lock_guard lock(mutex_);
    documents_[deviceContext] = std::move(document);
}

std::unique_ptr<DocumentContext> DocumentJobs::take(HDC deviceContext) {
    const std::lock_guard lock(mutex_);
    const auto found = documents_.extract(deviceContext);
    return found ? std::move(found.mapped()) : nullptr;
}

void DocumentJobs::setJob(HDC deviceContext, const JobInfo& job) {
    const std::lock_guard lock(mutex_);
    jobs_[deviceContext] = job;
}

std::optional<JobInfo> DocumentJobs::job(HDC deviceContext) {
    const std::lock_guard lock(mutex_);
    const auto found = jobs_.find(deviceContext);
    return found == jobs_.end() ? std::nullopt : std::optional(found->second);
}

std::optional<JobInfo> DocumentJobs::forgetJob(HDC deviceContext) {
    const std::lock_guard lock(mutex_);
    const auto found = jobs_.extract(deviceContext);
    return found ? std::optional(found.mapped()) : std::nullopt;
}
