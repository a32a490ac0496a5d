#pragma once

#include <memory>

#include "services/printer_environment.h"

// What the driver knows of each media type. lumbexug calls this object: the order of the operations
// is their contract.
class MediaTypeDB {
public:
    static std::unique_ptr<MediaTypeDB> create(const PrinterEnvironment& environment,
                                               bool controllerFlag);

    virtual ~MediaTypeDB() = default;
    virtual const WCHAR* getJobCommand(const WCHAR* mediaType) = 0;
    virtual const WCHAR* getPdlCommand(const WCHAR* mediaType) = 0;
    virtual bool getLogIds(const WCHAR* mediaType, DWORD* first, DWORD* second) = 0;
    virtual DWORD setControllerFlag(DWORD value) = 0;
};
