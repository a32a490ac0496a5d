#pragma once

#include <winddiui.h>

enum class DocumentEventResult { Handled, Unsupported, Failed };

// What happens to an application's device context and its documents. Each event has its operation,
// whose answer here is that of a driver that wants nothing of it.
class DocumentEventIF {
public:
    virtual ~DocumentEventIF() = default;
    // Leads one of DOCUMENTEVENT_* to its operation; others count as handled.
    DocumentEventResult dispatch(HANDLE printer, HDC deviceContext, INT event, ULONG inputSize,
                                 const void* input, ULONG outputSize, void* output);

protected:
    virtual void queryFilter(const void* /*input*/, DOCEVENT_FILTER* /*filter*/) {}
    virtual void escape(const void* /*input*/, ULONG /*outputSize*/, void* /*output*/) {}
    virtual DocumentEventResult createDCPre(const DOCEVENT_CREATEDCPRE* /*input*/) {
        return DocumentEventResult::Unsupported;
    }
    virtual void createDCPost(const void* /*input*/) {}
    virtual DocumentEventResult resetDCPre(const void* /*input*/) {
        return DocumentEventResult::Handled;
    }
    virtual void resetDCPost(const void* /*input*/) {}
    virtual void deleteDC() {}
    virtual DocumentEventResult startDoc(const void* /*input*/) {
        return DocumentEventResult::Handled;
    }
    virtual DocumentEventResult startDocPost(DWORD /*jobId*/) {
        return DocumentEventResult::Handled;
    }
    virtual void endDoc() {}
    virtual void endDocPost() {}
    virtual void abortDoc() {}
    virtual DocumentEventResult startPage() { return DocumentEventResult::Handled; }
    virtual void endPage() {}

    HANDLE printer_ = nullptr;
    HDC deviceContext_ = nullptr;
};
