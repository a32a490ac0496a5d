// The DEVMODE and its values.
#pragma once

#include <windef.h>

#include <cstddef>

inline constexpr DWORD CCHDEVICENAME = 32;
inline constexpr DWORD CCHFORMNAME = 32;

// A document's settings. A driver's own data follow it: dmDriverExtra bytes behind the first
// dmSize bytes. The layout is stored and exchanged, so it is the same everywhere.
struct DEVMODEW {
    WCHAR dmDeviceName[CCHDEVICENAME];
    WORD dmSpecVersion;
    WORD dmDriverVersion;
    WORD dmSize;
    WORD dmDriverExtra;
    DWORD dmFields;
    SHORT dmOrientation;
    SHORT dmPaperSize;
    SHORT dmPaperLength;
    SHORT dmPaperWidth;
    SHORT dmScale;
    SHORT dmCopies;
    SHORT dmDefaultSource;
    SHORT dmPrintQuality;
    SHORT dmColor;
    SHORT dmDuplex;
    SHORT dmYResolution;
    SHORT dmTTOption;
    SHORT dmCollate;
    WCHAR dmFormName[CCHFORMNAME];
    WORD dmLogPixels;
    DWORD dmBitsPerPel;
    DWORD dmPelsWidth;
    DWORD dmPelsHeight;
    union {
        DWORD dmDisplayFlags;
        DWORD dmNup;
    };
    DWORD dmDisplayFrequency;
    DWORD dmICMMethod;
    DWORD dmICMIntent;
    DWORD dmMediaType;
    DWORD dmDitherType;
    DWORD dmReserved1;
    DWORD dmReserved2;
    DWORD dmPanningWidth;
    DWORD dmPanningHeight;
};
static_assert(sizeof(DEVMODEW) == 220 && offsetof(DEVMODEW, dmFields) == 72 &&
              offsetof(DEVMODEW, dmFormName) == 102 && offsetof(DEVMODEW, dmNup) == 180);
using DEVMODE = DEVMODEW;
using PDEVMODEW = DEVMODEW*;
using LPDEVMODEW = DEVMODEW*;

inline constexpr WORD DM_SPECVERSION = 0x0401;

// dmFields: which fields hold a value.
inline constexpr DWORD DM_ORIENTATION = 0x1;
inline constexpr DWORD DM_PAPERSIZE = 0x2;
inline constexpr DWORD DM_PAPERLENGTH = 0x4;
inline constexpr DWORD DM_PAPERWIDTH = 0x8;
inline constexpr DWORD DM_SCALE = 0x10;
inline constexpr DWORD DM_POSITION = 0x20;
inline constexpr DWORD DM_NUP = 0x40;
inline constexpr DWORD DM_DISPLAYORIENTATION = 0x80;
inline constexpr DWORD DM_COPIES = 0x100;
inline constexpr DWORD DM_DEFAULTSOURCE = 0x200;
inline constexpr DWORD DM_PRINTQUALITY = 0x400;
inline constexpr DWORD DM_COLOR = 0x800;
inline constexpr DWORD DM_DUPLEX = 0x1000;
inline constexpr DWORD DM_YRESOLUTION = 0x2000;
inline constexpr DWORD DM_TTOPTION = 0x4000;
inline constexpr DWORD DM_COLLATE = 0x8000;
inline constexpr DWORD DM_FORMNAME = 0x10000;
inline constexpr DWORD DM_LOGPIXELS = 0x20000;
inline constexpr DWORD DM_BITSPERPEL = 0x40000;
inline constexpr DWORD DM_PELSWIDTH = 0x80000;
inline constexpr DWORD DM_PELSHEIGHT = 0x100000;
inline constexpr DWORD DM_DISPLAYFLAGS = 0x200000;
inline constexpr DWORD DM_DISPLAYFREQUENCY = 0x400000;
inline constexpr DWORD DM_ICMMETHOD = 0x800000;
inline constexpr DWORD DM_ICMINTENT = 0x1000000;
inline constexpr DWORD DM_MEDIATYPE = 0x2000000;
inline constexpr DWORD DM_DITHERTYPE = 0x4000000;
inline constexpr DWORD DM_PANNINGWIDTH = 0x8000000;
inline constexpr DWORD DM_PANNINGHEIGHT = 0x10000000;

// What a call that exchanges a DEVMODE does with it.
inline constexpr DWORD DM_OUT_DEFAULT = 1;
inline constexpr DWORD DM_OUT_BUFFER = 2;
inline constexpr DWORD DM_IN_PROMPT = 4;
inline constexpr DWORD DM_IN_BUFFER = 8;

inline constexpr SHORT DMORIENT_PORTRAIT = 1;
inline constexpr SHORT DMORIENT_LANDSCAPE = 2;

inline constexpr SHORT DMPAPER_LETTER = 1;
inline constexpr SHORT DMPAPER_LETTERSMALL = 2;
inline constexpr SHORT DMPAPER_TABLOID = 3;
inline constexpr SHORT DMPAPER_LEDGER = 4;
inline constexpr SHORT DMPAPER_LEGAL = 5;
inline constexpr SHORT DMPAPER_STATEMENT = 6;
inline constexpr SHORT DMPAPER_EXECUTIVE = 7;
inline constexpr SHORT DMPAPER_A3 = 8;
inline constexpr SHORT DMPAPER_A4 = 9;
inline constexpr SHORT DMPAPER_A4SMALL = 10;
inline constexpr SHORT DMPAPER_A5 = 11;
inline constexpr SHORT DMPAPER_B4 = 12;
inline constexpr SHORT DMPAPER_B5 = 13;
inline constexpr SHORT DMPAPER_FOLIO = 14;
inline constexpr SHORT DMPAPER_QUARTO = 15;
inline constexpr SHORT DMPAPER_10X14 = 16;
inline constexpr SHORT DMPAPER_11X17 = 17;
inline constexpr SHORT DMPAPER_NOTE = 18;
inline constexpr SHORT DMPAPER_ENV_9 = 19;
inline constexpr SHORT DMPAPER_ENV_10 = 20;
inline constexpr SHORT DMPAPER_ENV_11 = 21;
inline constexpr SHORT DMPAPER_ENV_12 = 22;
inline constexpr SHORT DMPAPER_ENV_14 = 23;
inline constexpr SHORT DMPAPER_CSHEET = 24;
inline constexpr SHORT DMPAPER_DSHEET = 25;
inline constexpr SHORT DMPAPER_ESHEET = 26;
inline constexpr SHORT DMPAPER_ENV_DL = 27;
inline constexpr SHORT DMPAPER_ENV_C5 = 28;
inline constexpr SHORT DMPAPER_ENV_C3 = 29;
inline constexpr SHORT DMPAPER_ENV_C4 = 30;
inline constexpr SHORT DMPAPER_ENV_C6 = 31;
inline constexpr SHORT DMPAPER_ENV_C65 = 32;
inline constexpr SHORT DMPAPER_ENV_B4 = 33;
inline constexpr SHORT DMPAPER_ENV_B5 = 34;
inline constexpr SHORT DMPAPER_ENV_B6 = 35;
inline constexpr SHORT DMPAPER_ENV_ITALY = 36;
inline constexpr SHORT DMPAPER_ENV_MONARCH = 37;
inline constexpr SHORT DMPAPER_ENV_PERSONAL = 38;
inline constexpr SHORT DMPAPER_FANFOLD_US = 39;
inline constexpr SHORT DMPAPER_FANFOLD_STD_GERMAN = 40;
inline constexpr SHORT DMPAPER_FANFOLD_LGL_GERMAN = 41;
inline constexpr SHORT DMPAPER_ISO_B4 = 42;
inline constexpr SHORT DMPAPER_JAPANESE_POSTCARD = 43;
inline constexpr SHORT DMPAPER_9X11 = 44;
inline constexpr SHORT DMPAPER_10X11 = 45;
inline constexpr SHORT DMPAPER_15X11 = 46;
inline constexpr SHORT DMPAPER_ENV_INVITE = 47;
inline constexpr SHORT DMPAPER_LETTER_EXTRA = 50;
inline constexpr SHORT DMPAPER_LEGAL_EXTRA = 51;
inline constexpr SHORT DMPAPER_TABLOID_EXTRA = 52;
inline constexpr SHORT DMPAPER_A4_EXTRA = 53;
inline constexpr SHORT DMPAPER_LETTER_TRANSVERSE = 54;
inline constexpr SHORT DMPAPER_A4_TRANSVERSE = 55;
inline constexpr SHORT DMPAPER_LETTER_EXTRA_TRANSVERSE = 56;
inline constexpr SHORT DMPAPER_A_PLUS = 57;
inline constexpr SHORT DMPAPER_B_PLUS = 58;
inline constexpr SHORT DMPAPER_LETTER_PLUS = 59;
inline constexpr SHORT DMPAPER_A4_PLUS = 60;
inline constexpr SHORT DMPAPER_A5_TRANSVERSE = 61;
inline constexpr SHORT DMPAPER_B5_TRANSVERSE = 62;
inline constexpr SHORT DMPAPER_A3_EXTRA = 63;
inline constexpr SHORT DMPAPER_A5_EXTRA = 64;
inline constexpr SHORT DMPAPER_B5_EXTRA = 65;
inline constexpr SHORT DMPAPER_A2 = 66;
inline constexpr SHORT DMPAPER_A3_TRANSVERSE = 67;
inline constexpr SHORT DMPAPER_A3_EXTRA_TRANSVERSE = 68;
inline constexpr SHORT DMPAPER_DBL_JAPANESE_POSTCARD = 69;
inline constexpr SHORT DMPAPER_A6 = 70;
inline constexpr SHORT DMPAPER_JENV_KAKU2 = 71;
inline constexpr SHORT DMPAPER_JENV_KAKU3 = 72;
inline constexpr SHORT DMPAPER_JENV_CHOU3 = 73;
inline constexpr SHORT DMPAPER_JENV_CHOU4 = 74;
inline constexpr SHORT DMPAPER_LETTER_ROTATED = 75;
inline constexpr SHORT DMPAPER_A3_ROTATED = 76;
inline constexpr SHORT DMPAPER_A4_ROTATED = 77;
inline constexpr SHORT DMPAPER_A5_ROTATED = 78;
inline constexpr SHORT DMPAPER_B4_JIS_ROTATED = 79;
inline constexpr SHORT DMPAPER_B5_JIS_ROTATED = 80;
inline constexpr SHORT DMPAPER_JAPANESE_POSTCARD_ROTATED = 81;
inline constexpr SHORT DMPAPER_DBL_JAPANESE_POSTCARD_ROTATED = 82;
inline constexpr SHORT DMPAPER_A6_ROTATED = 83;
inline constexpr SHORT DMPAPER_JENV_KAKU2_ROTATED = 84;
inline constexpr SHORT DMPAPER_JENV_KAKU3_ROTATED = 85;
inline constexpr SHORT DMPAPER_JENV_CHOU3_ROTATED = 86;
inline constexpr SHORT DMPAPER_JENV_CHOU4_ROTATED = 87;
inline constexpr SHORT DMPAPER_B6_JIS = 88;
inline constexpr SHORT DMPAPER_B6_JIS_ROTATED = 89;
inline constexpr SHORT DMPAPER_12X11 = 90;
inline constexpr SHORT DMPAPER_JENV_YOU4 = 91;
inline constexpr SHORT DMPAPER_JENV_YOU4_ROTATED = 92;
inline constexpr SHORT DMPAPER_P16K = 93;
inline constexpr SHORT DMPAPER_P32K = 94;
inline constexpr SHORT DMPAPER_P32KBIG = 95;
inline constexpr SHORT DMPAPER_PENV_1 = 96;
inline constexpr SHORT DMPAPER_PENV_2 = 97;
inline constexpr SHORT DMPAPER_PENV_3 = 98;
inline constexpr SHORT DMPAPER_PENV_4 = 99;
inline constexpr SHORT DMPAPER_PENV_5 = 100;
inline constexpr SHORT DMPAPER_PENV_6 = 101;
inline constexpr SHORT DMPAPER_PENV_7 = 102;
inline constexpr SHORT DMPAPER_PENV_8 = 103;
inline constexpr SHORT DMPAPER_PENV_9 = 104;
inline constexpr SHORT DMPAPER_PENV_10 = 105;
inline constexpr SHORT DMPAPER_P16K_ROTATED = 106;
inline constexpr SHORT DMPAPER_P32K_ROTATED = 107;
inline constexpr SHORT DMPAPER_P32KBIG_ROTATED = 108;
inline constexpr SHORT DMPAPER_PENV_1_ROTATED = 109;
inline constexpr SHORT DMPAPER_PENV_2_ROTATED = 110;
inline constexpr SHORT DMPAPER_PENV_3_ROTATED = 111;
inline constexpr SHORT DMPAPER_PENV_4_ROTATED = 112;
inline constexpr SHORT DMPAPER_PENV_5_ROTATED = 113;
inline constexpr SHORT DMPAPER_PENV_6_ROTATED = 114;
inline constexpr SHORT DMPAPER_PENV_7_ROTATED = 115;
inline constexpr SHORT DMPAPER_PENV_8_ROTATED = 116;
inline constexpr SHORT DMPAPER_PENV_9_ROTATED = 117;
inline constexpr SHORT DMPAPER_PENV_10_ROTATED = 118;
inline constexpr SHORT DMPAPER_USER = 256;

inline constexpr SHORT DMBIN_UPPER = 1;
inline constexpr SHORT DMBIN_LOWER = 2;
inline constexpr SHORT DMBIN_MIDDLE = 3;
inline constexpr SHORT DMBIN_MANUAL = 4;
inline constexpr SHORT DMBIN_ENVELOPE = 5;
inline constexpr SHORT DMBIN_ENVMANUAL = 6;
inline constexpr SHORT DMBIN_AUTO = 7;
inline constexpr SHORT DMBIN_TRACTOR = 8;
inline constexpr SHORT DMBIN_SMALLFMT = 9;
inline constexpr SHORT DMBIN_LARGEFMT = 10;
inline constexpr SHORT DMBIN_LARGECAPACITY = 11;
inline constexpr SHORT DMBIN_CASSETTE = 14;
inline constexpr SHORT DMBIN_FORMSOURCE = 15;
inline constexpr SHORT DMBIN_USER = 256;
inline constexpr SHORT DMBIN_ONLYONE = DMBIN_UPPER;

inline constexpr SHORT DMRES_DRAFT = -1;
inline constexpr SHORT DMRES_LOW = -2;
inline constexpr SHORT DMRES_MEDIUM = -3;
inline constexpr SHORT DMRES_HIGH = -4;

inline constexpr SHORT DMCOLOR_MONOCHROME = 1;
inline constexpr SHORT DMCOLOR_COLOR = 2;

inline constexpr SHORT DMDUP_SIMPLEX = 1;
inline constexpr SHORT DMDUP_VERTICAL = 2;
inline constexpr SHORT DMDUP_HORIZONTAL = 3;

inline constexpr SHORT DMTT_BITMAP = 1;
inline constexpr SHORT DMTT_DOWNLOAD = 2;
inline constexpr SHORT DMTT_SUBDEV = 3;
inline constexpr SHORT DMTT_DOWNLOAD_OUTLINE = 4;

inline constexpr SHORT DMCOLLATE_FALSE = 0;
inline constexpr SHORT DMCOLLATE_TRUE = 1;

inline constexpr DWORD DMNUP_SYSTEM = 1;
inline constexpr DWORD DMNUP_ONEUP = 2;

inline constexpr DWORD DMICMMETHOD_NONE = 1;
inline constexpr DWORD DMICMMETHOD_SYSTEM = 2;
inline constexpr DWORD DMICMMETHOD_DRIVER = 3;
inline constexpr DWORD DMICMMETHOD_DEVICE = 4;
inline constexpr DWORD DMICMMETHOD_USER = 256;

inline constexpr DWORD DMICM_SATURATE = 1;
inline constexpr DWORD DMICM_CONTRAST = 2;
inline constexpr DWORD DMICM_COLORIMETRIC = 3;
inline constexpr DWORD DMICM_ABS_COLORIMETRIC = 4;
inline constexpr DWORD DMICM_USER = 256;

inline constexpr DWORD DMMEDIA_STANDARD = 1;
inline constexpr DWORD DMMEDIA_TRANSPARENCY = 2;
inline constexpr DWORD DMMEDIA_GLOSSY = 3;
inline constexpr DWORD DMMEDIA_USER = 256;

inline constexpr DWORD DMDITHER_NONE = 1;
inline constexpr DWORD DMDITHER_COARSE = 2;
inline constexpr DWORD DMDITHER_FINE = 3;
inline constexpr DWORD DMDITHER_LINEART = 4;
inline constexpr DWORD DMDITHER_ERRORDIFFUSION = 5;
inline constexpr DWORD DMDITHER_GRAYSCALE = 10;
inline constexpr DWORD DMDITHER_USER = 256;

// What DeviceCapabilities can be asked.
inline constexpr WORD DC_FIELDS = 1;
inline constexpr WORD DC_PAPERS = 2;
inline constexpr WORD DC_PAPERSIZE = 3;
inline constexpr WORD DC_MINEXTENT = 4;
inline constexpr WORD DC_MAXEXTENT = 5;
inline constexpr WORD DC_BINS = 6;
inline constexpr WORD DC_DUPLEX = 7;
inline constexpr WORD DC_SIZE = 8;
inline constexpr WORD DC_EXTRA = 9;
inline constexpr WORD DC_VERSION = 10;
inline constexpr WORD DC_DRIVER = 11;
inline constexpr WORD DC_BINNAMES = 12;
inline constexpr WORD DC_ENUMRESOLUTIONS = 13;
inline constexpr WORD DC_FILEDEPENDENCIES = 14;
inline constexpr WORD DC_TRUETYPE = 15;
inline constexpr WORD DC_PAPERNAMES = 16;
inline constexpr WORD DC_ORIENTATION = 17;
inline constexpr WORD DC_COPIES = 18;
inline constexpr WORD DC_BINADJUST = 19;
inline constexpr WORD DC_EMF_COMPLIANT = 20;
inline constexpr WORD DC_DATATYPE_PRODUCED = 21;
inline constexpr WORD DC_COLLATE = 22;
inline constexpr WORD DC_MANUFACTURER = 23;
inline constexpr WORD DC_MODEL = 24;
inline constexpr WORD DC_PERSONALITY = 25;
inline constexpr WORD DC_PRINTRATE = 26;
inline constexpr WORD DC_PRINTRATEUNIT = 27;
inline constexpr WORD DC_PRINTERMEM = 28;
inline constexpr WORD DC_MEDIAREADY = 29;
inline constexpr WORD DC_STAPLE = 30;
inline constexpr WORD DC_PRINTRATEPPM = 31;
inline constexpr WORD DC_COLORDEVICE = 32;
inline constexpr WORD DC_NUP = 33;
inline constexpr WORD DC_MEDIATYPENAMES = 34;
inline constexpr WORD DC_MEDIATYPES = 35;

inline constexpr DWORD DCTT_BITMAP = 1;
inline constexpr DWORD DCTT_DOWNLOAD = 2;
inline constexpr DWORD DCTT_SUBDEV = 4;
inline constexpr DWORD PRINTRATEUNIT_PPM = 1;
