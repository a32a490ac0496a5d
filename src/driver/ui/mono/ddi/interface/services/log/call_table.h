// Which calls are logged, and what a record shows of each.
#pragma once

#include "services/log/trace_logger.h"

enum class LogForm : BYTE {
    None,
    Decimal,
    Signed,
    Hex,
    Pointer,
    // Texts of which only the length shows.
    QuotedMask,
    NarrowMask,
    NarrowText,
    // What a pointer leads to. The caller's outputs are followed on the way out only.
    SignedOutput,
    HexOutput,
    Devmode,
    PublicDevmode,
    DevmodeOutput,
    DevmodePointerOutput,
    PrivateDevmodeArea,
    Document,
    DocumentOutput,
    NamespacesOutput,
    // The user, and the printer of a handle.
    System,
    DeviceSheet,
    DocumentSheet,
};

struct LogField {
    const WCHAR* label = nullptr;
    LogForm form = LogForm::None;
    // Which argument of the call.
    BYTE argument = 0;
};

struct LoggedCall {
    const WCHAR* category;
    const WCHAR* name;
    LogForm result;
    LogField fields[10];
};

// Null for a call that isn't in its table.
const LoggedCall* findApiCall(ApiKind kind);
const LoggedCall* findProviderCall(INT row);
