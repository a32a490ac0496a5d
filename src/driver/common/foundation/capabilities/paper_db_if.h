#pragma once

#include "foundation/capabilities/paper_sizes.h"

// As a vertical resolution, it stands for the horizontal one.
inline constexpr WORD sameResolution = 0xFFFF;

// What the driver knows of each paper. lumbexug calls this object: the order of the operations is
// their contract. A null or empty table name stands for the device's usual papers; resolutions
// count for pixels only.
class PaperDB {
public:
    virtual ~PaperDB() = default;
    virtual bool getPaperSize(PaperExtent& size, const WCHAR* table, const WCHAR* paper,
                              PaperUnit unit, WORD xResolution, WORD yResolution) = 0;
    virtual bool getPrintableArea(PaperExtent& area, const WCHAR* table, const WCHAR* paper,
                                  PaperUnit unit, WORD xResolution, WORD yResolution) = 0;
    // Horizontal, then vertical.
    virtual bool getMargins(PaperExtent& margins, const WCHAR* table, const WCHAR* paper,
                            PaperUnit unit, WORD xResolution, WORD yResolution) = 0;
    virtual const WCHAR* getFeature() = 0;
    // The item whose value names the table of papers; null when the data can't be loaded.
    virtual const WCHAR* getSelector() = 0;
    virtual const WCHAR* getJobCommand(const WCHAR* paper) = 0;
    virtual bool getPdlCommand(const WCHAR* paper, DWORD* command) = 0;
    virtual bool getPdlCommandChecked(const WCHAR* paper, DWORD* command) = 0;
    virtual bool getLogId(const WCHAR* paper, DWORD* logId) = 0;
    virtual const WCHAR* getLogString(const WCHAR* paper) = 0;
};
