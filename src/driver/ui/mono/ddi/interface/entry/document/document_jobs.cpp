/*
 * Holds what must last between two events of a device context: a document's settings, and the
 * number and tag of its job. park and take move a DocumentContext in and out, so it has one owner
 * at a time, while setJob, job and forgetJob work with copies of JobInfo. One mutex guards both
 * collections.
 */
#include "entry/document/document_jobs.h"

#include <algorithm>

#include "entry/component_factory.h"
#include "foundation/text/strings.h"
#include "services/system_queries.h"

namespace {

// A document waits only while the system begins its job. When nothing comes of that, the driver may
// never hear of its device context again.
constexpr std::size_t mostParked = 16;

DWORD documentCallFlags() {
    constexpr DWORD flags = documentEventCall | spoolerQueryCall | anyCall;
    // The name is lowered first because Windows file names ignore case, so SPLWOW64.EXE matches
    // too.
    const bool isHostProcess = toLowerString(getProcessExecutableName()) == u"splwow64.exe";
    return isHostProcess ? flags | topmostDialogCall : flags;
}

}  // namespace

// settings_ is made from call_, so call_ must stay declared before it. A null printer becomes a
// null handle, on which DriverCall throws.
DocumentContext::DocumentContext(HANDLE printer)
    : call_(usePrinterHandle(printer), documentCallFlags()),
      settings_(ComponentFactory(call_).createMetaData()) {}

std::u16string JobInfo::key() const {
    // Id 12 with tag 345 gives "12_345"; with tag 0 it gives just "12".
    const std::string text = std::to_string(id) + (tag ? "_" + std::to_string(tag) : "");
    return {text.begin(), text.end()};
}

void DocumentJobs::park(HDC deviceContext, std::unique_ptr<DocumentContext> document) {
    // These go without the lock: they close the database.
    const std::unique_ptr<DocumentContext> former = take(deviceContext);
    // Declared before the guard and so destroyed after the mutex is free. With 16 documents
    // parked, a 17th moves the oldest one here. The take above must also stay outside the guard,
    // since it locks the same mutex, which isn't recursive.
    std::unique_ptr<DocumentContext> forgotten;
    const std::lock_guard lock(mutex_);
    documents_.emplace_back(deviceContext, std::move(document));
    if (documents_.size() > mostParked) {
        forgotten = std::move(documents_.front().second);
        documents_.pop_front();
    }
}

std::unique_ptr<DocumentContext> DocumentJobs::take(HDC deviceContext) {
    const std::lock_guard lock(mutex_);
    const auto found = std::ranges::find(documents_, deviceContext, &ParkedDocument::first);
    if (found == documents_.end())
        return nullptr;
    std::unique_ptr<DocumentContext> document = std::move(found->second);
    documents_.erase(found);
    return document;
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
    // For an unknown device context extract gives an empty node, which becomes nullopt.
    const auto found = jobs_.extract(deviceContext);
    return found ? std::optional(found.mapped()) : std::nullopt;
}
