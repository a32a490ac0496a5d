// The contract of the communication module, lumbexcb.dll: it lies beside this module and talks to
// the printer. Texts without a width are in the thread's ANSI code page. Parameters without a name
// are always 0.
#pragma once

#include "database/device/pmdev_functions.h"

inline constexpr DWORD deviceAddressSize = 1024;

// How the module proves to the device who asks. The module may keep the record's address.
struct SnmpV3Settings {
    DWORD authenticationAlgorithm;  // 0 none, 1 MD5, 2 SHA-1
    const char* userName;
    const char* authenticationPassword;
    DWORD privacyAlgorithm;  // 0 none, 1 DES, 2 AES-128
    const char* privacyPassword;
};
inline constexpr DWORD securityByCommunity = 1;
inline constexpr DWORD securityByUser = 2;

// Both are optional, and only used together. A start that answers 0 failed.
MODULE_EXPORT DWORD MSnmpStartup();
MODULE_EXPORT void MSnmpCleanup();

// The device's network address, of at most 1024 bytes with its terminator. Answers 0 on success.
MODULE_EXPORT DWORD PMGetWinPrnAddrW(const WCHAR* printerName, DWORD, DWORD size, char* address,
                                     DWORD);

// The community, or the SnmpV3Settings with securityByUser.
MODULE_EXPORT DWORD PMDevOpenEx(const char* address, LONG port, DWORD, DWORD* handle,
                                DWORD securityMode, const void* security);

// Single objects of the device's management information base. Everything answers 1 on success,
// except the two that open: they answer anything but 0. A conversation about one object begins
// with MIBSetupCommunication and ends with MIBEndCommunication.
MODULE_EXPORT DWORD MIBLoadModule(DWORD* handle);
MODULE_EXPORT DWORD MIBUnloadModule(DWORD handle);
// Optional; they take the place of the two above. With the community or the SnmpV3Settings.
inline constexpr DWORD mibByCommunity = 1;
inline constexpr DWORD mibByUser = 3;
MODULE_EXPORT DWORD MIBEnableSNMP(DWORD* handle, DWORD mode, const void* security);
MODULE_EXPORT DWORD MIBDisableSNMP(DWORD handle);
MODULE_EXPORT DWORD MIBSetupCommunication(DWORD handle, const char* address, const char* community,
                                          const char* objectId, DWORD, DWORD);
MODULE_EXPORT DWORD MIBEndCommunication(DWORD handle);
// `pduType` is that of an SNMP GetRequest.
MODULE_EXPORT DWORD MIBRequestValue(DWORD handle, DWORD pduType, char* text, DWORD size, DWORD);
MODULE_EXPORT DWORD MIBRequestdwValue(DWORD handle, DWORD pduType, DWORD* value, DWORD);
// How many values there are below the object, found with so many packets of so many values.
MODULE_EXPORT DWORD GetValueNum(DWORD handle, DWORD valuesInPacket, DWORD packets);
MODULE_EXPORT DWORD MIBRequestValueEX(DWORD handle, char* const* texts, DWORD size, DWORD count);
MODULE_EXPORT DWORD MIBRequestdwValueEX(DWORD handle, DWORD* values, DWORD count);

// Requests for several objects at once. A session is 0 when it can't be made; a request answers 0
// when it failed.
MODULE_EXPORT DWORD MSnmpCreateSession(const char* address, const char* community, DWORD attempts,
                                       DWORD);
MODULE_EXPORT void MSnmpCloseSession(DWORD session);
MODULE_EXPORT DWORD MSnmpRequestszValue(DWORD session, DWORD pduType, const char* const* objectIds,
                                        DWORD objectIdCount, char* const* texts, DWORD textSize,
                                        DWORD textCount, DWORD* status, DWORD nonRepeaters,
                                        DWORD maxRepetitions);
MODULE_EXPORT DWORD MSnmpRequestdwValue(DWORD session, DWORD pduType, const char* const* objectIds,
                                        DWORD objectIdCount, DWORD* values, DWORD valueCount,
                                        DWORD* status, DWORD nonRepeaters, DWORD maxRepetitions);
MODULE_EXPORT DWORD MSnmpRequestqwValue(DWORD session, DWORD pduType, const char* const* objectIds,
                                        DWORD objectIdCount, ULONGLONG* values, DWORD valueCount,
                                        DWORD* status, DWORD nonRepeaters, DWORD maxRepetitions);

// The bidirectional port: the device answers numbered questions. `open` answers 1 on success; the
// port's state then tells how well it can be used.
struct BidiApiTable {
    FARPROC reserved1[3];
    void (*closePort)(DWORD port);
    // Answers 0 on failure. The context then serves readData.
    DWORD (*request)(DWORD port, DWORD* context, DWORD value, const DWORD* valueAgain);
    FARPROC reserved2;
    // Answers 0 on failure.
    DWORD (*readModelName)(DWORD port, DWORD, WCHAR* name, DWORD capacity);
    FARPROC reserved3;
    // Without a buffer, tells the size. Otherwise answers the number of elements, or -1. Sizes are
    // in bytes, or in 32-bit words for the questions that have numbers for an answer.
    DWORD (*readData)(DWORD context, DWORD question, void* buffer, DWORD capacity, DWORD* size);
    FARPROC reserved4[4];
    DWORD (*lastError)();
    FARPROC reserved5;
};
MODULE_EXPORT DWORD MorvaInitializeBidiApiV2W(BidiApiTable* table);
// `mode` is always 1.
MODULE_EXPORT DWORD MorvaOpenPort2ExW(const WCHAR* printerName, DWORD* port, DWORD* state,
                                      DWORD mode, const WCHAR* community);
// The value with which `request` prepares the device for questions.
inline constexpr DWORD bidiQuestions = 1;
