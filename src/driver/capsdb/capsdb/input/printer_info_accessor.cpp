/*
 * Wraps the host's table of printer functions so that a null function leads to a fixed answer or
 * to no action. Ownership differs by group: the printer texts are copied and handed back through
 * freeText, while component texts are returned as the host's own pointers. The last two methods
 * give the host a value query on a database and need that database to be present.
 */
#include "input/printer_info_accessor.h"

#include <utility>

#include "input/value_query.h"

PrinterInfoAccessor::PrinterInfoAccessor(const CDB_PrinterInfoAccess_S* access,
                                         std::u16string loginName)
    : loginName_(std::move(loginName)) {
    if (access)
        access_ = *access;
}

std::u16string PrinterInfoAccessor::text(WCHAR* (*function)(void*)) const {
    // Takes one of the table's fields, which may be null; a missing function and a null answer
    // both give an empty text.
    WCHAR* answer = function ? function(access_.context) : nullptr;
    if (!answer)
        return {};
    // The copy has to be made before freeText, after which the answer must not be read.
    std::u16string copy = answer;
    if (access_.freeText)
        access_.freeText(answer);
    return copy;
}

std::u16string PrinterInfoAccessor::printerText1() const {
    return text(access_.printerText1);
}

std::u16string PrinterInfoAccessor::printerText2() const {
    return text(access_.printerText2);
}

std::u16string PrinterInfoAccessor::printerText3() const {
    return text(access_.printerText3);
}

std::u16string PrinterInfoAccessor::spoolDataFormat() const {
    // "raw" covers both a refusal and a host that doesn't offer the function.
    return access_.isEmfSpoolAllowed && access_.isEmfSpoolAllowed(access_.context) ? u"emf"
                                                                                   : u"raw";
}

bool PrinterInfoAccessor::isQueued() const {
    // Without the function the printer counts as queued. With it, only an answer of exactly 1
    // does, so another nonzero number gives false.
    return !access_.isQueued || access_.isQueued(access_.context) == 1;
}

DWORD PrinterInfoAccessor::accessMode() const {
    // Mode 1 is the fallback; an answer from the host is passed on unchanged.
    return access_.getAccessMode ? access_.getAccessMode(access_.context) : 1;
}

const WCHAR* PrinterInfoAccessor::askComponent(const WCHAR* first, const WCHAR* second,
                                               const std::u16string& component) const {
    const WCHAR* answer = access_.askComponent ? access_.askComponent(access_.context, first,
                                                                      second, component.c_str())
                                               : nullptr;
    // Null becomes an empty literal, so callers can read the result without a check. The literal
    // lasts for the whole run, a host text only as long as the host keeps it.
    return answer ? answer : u"";
}

const WCHAR* PrinterInfoAccessor::componentText(const std::u16string& component) const {
    const WCHAR* answer =
        access_.componentText ? access_.componentText(access_.context, component.c_str()) : nullptr;
    return answer ? answer : u"";
}

void PrinterInfoAccessor::callComponent(const std::u16string& key) const {
    if (access_.callComponent)
        access_.callComponent(access_.context, key.c_str());
}

void* PrinterInfoAccessor::registerValueQuery(const std::u16string& component,
                                              CapsDatabase* database) const {
    if (!access_.registerValueQuery || !database)
        return nullptr;
    // The query table is a local variable. Its address is valid only during the call, so the host
    // has to copy whatever it keeps.
    const CDB_ValueQuery_S query = makeValueQuery(database);
    return access_.registerValueQuery(access_.context, component.c_str(), &query);
}

void PrinterInfoAccessor::connectExtension(const std::u16string& name, CapsDatabase* database,
                                           CDB_ExtensionConnection_S* result) const {
    // On this way out the result is left untouched, so a caller that reads it must have
    // initialised it.
    if (!access_.connectExtension || !result || !database)
        return;
    const CDB_ValueQuery_S query = makeValueQuery(database);
    access_.connectExtension(access_.context, name.c_str(), &query, result);
}
