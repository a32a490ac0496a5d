#pragma once

#include <deque>
#include <map>
#include <mutex>
#include <optional>

#include "entry/driver_call.h"
#include "foundation/capabilities/meta_data_if.h"

// The settings of a document between two of its events.
class DocumentContext {
public:
    // Throws when something can't be made.
    explicit DocumentContext(HANDLE printer);

    const DriverCall& call() const { return call_; }
    MetaDataIF& settings() const { return *settings_; }

    // Once a plug-in has failed, none is asked any more.
    bool hooksSucceed = true;

private:
    DriverCall call_;
    std::unique_ptr<MetaDataIF> settings_;
};

struct JobInfo {
    DWORD id = 0;
    ULONGLONG tag = 0;

    // Under which the job's data are kept.
    std::u16string key() const;
};

// What one event of a device context leaves for the next. Values of device contexts are used again,
// so that a new document always begins with nothing.
class DocumentJobs {
public:
    void park(HDC deviceContext, std::unique_ptr<DocumentContext> document);
    // Null when there is none.
    std::unique_ptr<DocumentContext> take(HDC deviceContext);

    void setJob(HDC deviceContext, const JobInfo& job);
    std::optional<JobInfo> job(HDC deviceContext);
    std::optional<JobInfo> forgetJob(HDC deviceContext);

private:
    using ParkedDocument = std::pair<HDC, std::unique_ptr<DocumentContext>>;

    std::mutex mutex_;
    // The oldest first.
    std::deque<ParkedDocument> documents_;
    std::map<HDC, JobInfo> jobs_;
};
