#pragma once

#include "entry/document/document_event_if.h"
#include "entry/document/document_jobs.h"

// Lets plug-ins ask the user for what a document needs (a code, a login, a job type) and applies
// what is decided for the job alone.
class DocumentEvent : public DocumentEventIF {
public:
    explicit DocumentEvent(DocumentJobs& jobs) : jobs_(jobs) {}

private:
    void queryFilter(const void* input, DOCEVENT_FILTER* filter) override;
    DocumentEventResult createDCPre(const DOCEVENT_CREATEDCPRE* input) override;
    DocumentEventResult startDoc(const void* input) override;
    DocumentEventResult startDocPost(DWORD jobId) override;
    void endDoc() override;
    void endDocPost() override;
    void abortDoc() override { dropJob(); }
    void deleteDC() override { dropJob(); }

    bool isPopupEnabled();
    std::unique_ptr<DocumentContext> beginDocument();
    void applyStoredSettings(DocumentContext& document);
    void applyForcedSettings(DocumentContext& document);
    Bytes getForcedSetting(DocumentContext& document);
    JobInfo findJob(DWORD jobId);
    void callHooks(DocumentContext& document, const JobInfo& job, const WCHAR* event);
    void end(DocumentContext& document, const WCHAR* event);
    void dropJob();

    DocumentJobs& jobs_;
};
