/*
 * Turns the spooler's document events into calls of virtual operations, one for each event it
 * knows. The printer and the device context are stored first, because the operations don't get
 * them as arguments and read them from the object. Operations that return a result decide the
 * answer themselves; after the others, and for unknown events, the answer is Handled.
 */
#include "entry/document/document_event_if.h"

DocumentEventResult DocumentEventIF::dispatch(HANDLE printer, HDC deviceContext, INT event,
                                              ULONG inputSize, const void* input, ULONG outputSize,
                                              void* output) {
    printer_ = printer;
    deviceContext_ = deviceContext;
    switch (event) {
        case DOCUMENTEVENT_CREATEDCPRE:
            return createDCPre(static_cast<const DOCEVENT_CREATEDCPRE*>(input));
        case DOCUMENTEVENT_CREATEDCPOST:
            createDCPost(input);
            break;
        case DOCUMENTEVENT_RESETDCPRE:
            return resetDCPre(input);
        case DOCUMENTEVENT_RESETDCPOST:
            resetDCPost(input);
            break;
        case DOCUMENTEVENT_STARTDOCPRE:
            return startDoc(input);
        case DOCUMENTEVENT_STARTPAGE:
            return startPage();
        case DOCUMENTEVENT_ENDPAGE:
            endPage();
            break;
        case DOCUMENTEVENT_ENDDOCPRE:
            endDoc();
            break;
        case DOCUMENTEVENT_ABORTDOC:
            abortDoc();
            break;
        case DOCUMENTEVENT_DELETEDC:
            deleteDC();
            break;
        case DOCUMENTEVENT_ESCAPE:
            escape(input, outputSize, output);
            break;
        case DOCUMENTEVENT_ENDDOCPOST:
            endDocPost();
            break;
        case DOCUMENTEVENT_STARTDOCPOST:
            // The job's number is read only from an input of at least four bytes. A null or
            // shorter input gives 0, and the operation is still called.
            return startDocPost(
                input && inputSize >= sizeof(DWORD) ? *static_cast<const DWORD*>(input) : 0);
        case DOCUMENTEVENT_QUERYFILTER:
            queryFilter(input, static_cast<DOCEVENT_FILTER*>(output));
            break;
        default:
            break;
    }
    return DocumentEventResult::Handled;
}
