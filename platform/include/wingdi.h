// Drawing, and the DEVMODE with its values.
#pragma once

#include <windef.h>

#include <cstddef>

// Declares how a print job's settings are laid out in memory and the drawing calls that put pages
// together. A DEVMODEW pairs its values with bits in dmFields, and the DC_ numbers ask a driver
// what it supports. Drawing goes through a device context: the caller creates pens, brushes, fonts
// or bitmaps, selects them, draws, selects the former objects back and then deletes its own.
// Bitmaps travel as header structures with separate rows, and their colour order differs from that
// of COLORREF.
inline constexpr DWORD CCHDEVICENAME = 32;
inline constexpr DWORD CCHFORMNAME = 32;

// A document's settings. A driver's own data follow it: dmDriverExtra bytes behind the first
// dmSize bytes. The layout is stored and exchanged, so it is the same everywhere.
struct DEVMODEW {
    WCHAR dmDeviceName[CCHDEVICENAME];
    WORD dmSpecVersion;
    WORD dmDriverVersion;
    // Private data are found by adding this to the structure's address, not sizeof(DEVMODEW),
    // because a DEVMODE from another source may have a shorter or longer public part.
    WORD dmSize;
    WORD dmDriverExtra;
    // A field whose bit is clear here may hold anything, so test the bit before reading and set it
    // after writing.
    DWORD dmFields;
    SHORT dmOrientation;
    SHORT dmPaperSize;
    // Length and width are in tenths of a millimetre: A4 is 2970 by 2100. A SHORT therefore ends
    // at 3276.7 mm.
    SHORT dmPaperLength;
    SHORT dmPaperWidth;
    SHORT dmScale;
    SHORT dmCopies;
    SHORT dmDefaultSource;
    // A negative value is one of the DMRES_ grades, a positive one a resolution in dots per inch.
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
    // Both names share the four bytes at offset 180. A printer's DEVMODE uses dmNup, so writing
    // dmDisplayFlags there would overwrite the pages per sheet.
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
// Stops the build if a changed field or packing moves the stored layout. The name and four WORDs
// take 64 + 8 bytes, which puts dmFields at 72; its 4 bytes and thirteen SHORTs then lead to
// dmFormName at 72 + 4 + 26 = 102.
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
inline constexpr DWORD DM_NUP = 0x40;
inline constexpr DWORD DM_COPIES = 0x100;
inline constexpr DWORD DM_DEFAULTSOURCE = 0x200;
inline constexpr DWORD DM_PRINTQUALITY = 0x400;
inline constexpr DWORD DM_COLOR = 0x800;
inline constexpr DWORD DM_DUPLEX = 0x1000;
inline constexpr DWORD DM_YRESOLUTION = 0x2000;
inline constexpr DWORD DM_TTOPTION = 0x4000;
inline constexpr DWORD DM_COLLATE = 0x8000;
inline constexpr DWORD DM_ICMMETHOD = 0x800000;
inline constexpr DWORD DM_ICMINTENT = 0x1000000;
inline constexpr DWORD DM_MEDIATYPE = 0x2000000;
inline constexpr DWORD DM_DITHERTYPE = 0x4000000;

// What a call that exchanges a DEVMODE does with it.
inline constexpr DWORD DM_OUT_DEFAULT = 1;
inline constexpr DWORD DM_OUT_BUFFER = 2;
inline constexpr DWORD DM_IN_PROMPT = 4;
// These are bits that combine: merging a caller's settings and returning the result takes
// DM_IN_BUFFER | DM_OUT_BUFFER, which is 10.
inline constexpr DWORD DM_IN_BUFFER = 8;

inline constexpr SHORT DMORIENT_PORTRAIT = 1;
inline constexpr SHORT DMORIENT_LANDSCAPE = 2;

inline constexpr SHORT DMPAPER_A3 = 8;
inline constexpr SHORT DMPAPER_A4 = 9;
inline constexpr SHORT DMPAPER_A5 = 11;
// Paper numbers from here upwards are left to drivers for their own sizes.
inline constexpr SHORT DMPAPER_USER = 256;

inline constexpr SHORT DMBIN_MIDDLE = 3;
inline constexpr SHORT DMBIN_MANUAL = 4;
inline constexpr SHORT DMBIN_AUTO = 7;

// The grades are negative so that they can share dmPrintQuality with real resolutions.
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

inline constexpr DWORD DMICMMETHOD_NONE = 1;
inline constexpr DWORD DMICMMETHOD_SYSTEM = 2;
inline constexpr DWORD DMICMMETHOD_DRIVER = 3;
inline constexpr DWORD DMICMMETHOD_DEVICE = 4;

inline constexpr DWORD DMICM_SATURATE = 1;
inline constexpr DWORD DMICM_CONTRAST = 2;
inline constexpr DWORD DMICM_COLORIMETRIC = 3;
inline constexpr DWORD DMICM_ABS_COLORIMETRIC = 4;

// What DeviceCapabilities can be asked.
inline constexpr WORD DC_FIELDS = 1;
// These are request numbers, not bits, so one call asks for one of them and they can't be
// combined.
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

// Bits, unlike the DMTT_ values, which number the choices: DMTT_SUBDEV is 3 but DCTT_SUBDEV is 4.
// Translate between the two sets by name, not by value.
inline constexpr DWORD DCTT_BITMAP = 1;
inline constexpr DWORD DCTT_DOWNLOAD = 2;
inline constexpr DWORD DCTT_SUBDEV = 4;
inline constexpr DWORD PRINTRATEUNIT_PPM = 1;

// Red goes into the lowest byte: RGB(0x12, 0x34, 0x56) is 0x00563412. The top byte stays zero, so
// no result can equal CLR_INVALID.
constexpr COLORREF RGB(BYTE red, BYTE green, BYTE blue) {
    return static_cast<COLORREF>(red | green << 8 | blue << 16);
}
constexpr BYTE GetRValue(COLORREF colour) {
    return static_cast<BYTE>(colour);
}
constexpr BYTE GetGValue(COLORREF colour) {
    return static_cast<BYTE>(colour >> 8);
}
constexpr BYTE GetBValue(COLORREF colour) {
    return static_cast<BYTE>(colour >> 16);
}
// Compare the whole value before taking it apart, since the three getters would each read 255 from
// it and make it look white.
inline constexpr COLORREF CLR_INVALID = 0xFFFFFFFF;

// Device contexts. A context made in memory holds a monochrome bitmap of one pixel at first.
PLATFORM_API HDC CreateCompatibleDC(HDC context);
PLATFORM_API BOOL DeleteDC(HDC context);

// The colour depth of a context is this value times that of PLANES.
inline constexpr int BITSPIXEL = 12;
inline constexpr int PLANES = 14;
inline constexpr int LOGPIXELSX = 88;
inline constexpr int LOGPIXELSY = 90;
PLATFORM_API int GetDeviceCaps(HDC context, int index);

inline constexpr DWORD LAYOUT_RTL = 1;
inline constexpr DWORD LAYOUT_BITMAPORIENTATIONPRESERVED = 8;
inline constexpr DWORD GDI_ERROR = 0xFFFFFFFF;
// Answers the layout before, GDI_ERROR without a context.
PLATFORM_API DWORD SetLayout(HDC context, DWORD layout);

// Objects that are selected into contexts. A bitmap is in one context at most, and no selected
// object can be deleted.
inline constexpr UINT OBJ_PEN = 1;
inline constexpr UINT OBJ_BRUSH = 2;
inline constexpr UINT OBJ_FONT = 6;
inline constexpr UINT OBJ_BITMAP = 7;
// Answers the object that was selected before. Keep it and select it back before deleting the new
// one, which can't be deleted while it is selected.
PLATFORM_API HGDIOBJ SelectObject(HDC context, HGDIOBJ object);
PLATFORM_API HGDIOBJ GetCurrentObject(HDC context, UINT kind);
PLATFORM_API BOOL DeleteObject(HGDIOBJ object);
// Fills a BITMAP, DIBSECTION or LOGFONTW; answers the bytes written, without a buffer those needed.
PLATFORM_API int GetObjectW(HANDLE object, int size, LPVOID buffer);

inline constexpr int PS_SOLID = 0;
inline constexpr int PS_DASH = 1;
inline constexpr int PS_DASHDOTDOT = 4;
inline constexpr int PS_NULL = 5;
PLATFORM_API HPEN CreatePen(int style, int width, COLORREF colour);
PLATFORM_API HBRUSH CreateSolidBrush(COLORREF colour);
// The brush keeps a copy of the bitmap.
PLATFORM_API HBRUSH CreatePatternBrush(HBITMAP bitmap);
PLATFORM_API BOOL SetBrushOrgEx(HDC context, int x, int y, POINT* previous);

inline constexpr int LF_FACESIZE = 32;
struct LOGFONTW {
    // Negative asks for a character height, positive for a cell height that includes internal
    // leading. For 12 points at 600 dots per inch, 12 * 600 / 72 gives -100.
    LONG lfHeight;
    LONG lfWidth;
    LONG lfEscapement;
    LONG lfOrientation;
    LONG lfWeight;
    BYTE lfItalic;
    BYTE lfUnderline;
    BYTE lfStrikeOut;
    BYTE lfCharSet;
    BYTE lfOutPrecision;
    BYTE lfClipPrecision;
    BYTE lfQuality;
    BYTE lfPitchAndFamily;
    // The closing zero takes one of the 32 places, which leaves 31 for the name.
    WCHAR lfFaceName[LF_FACESIZE];
};
inline constexpr LONG FW_NORMAL = 400;
inline constexpr BYTE DEFAULT_CHARSET = 1;
PLATFORM_API HFONT CreateFontIndirectW(const LOGFONTW* description);

// Bitmaps.
struct BITMAP {
    LONG bmType;
    LONG bmWidth;
    LONG bmHeight;
    // Step from row to row by this and not by the width, because rows are padded. In a DIB
    // section, 10 pixels of 24 bits take 30 bytes and the row 32.
    LONG bmWidthBytes;
    WORD bmPlanes;
    WORD bmBitsPixel;
    LPVOID bmBits;
};

#pragma pack(push, 2)
// The packing of 2 puts bfSize at offset 2, as in bitmap files. With natural alignment it would
// move to 4 and the structure would grow to 16 bytes.
struct BITMAPFILEHEADER {
    WORD bfType;
    DWORD bfSize;
    WORD bfReserved1;
    WORD bfReserved2;
    DWORD bfOffBits;
};
#pragma pack(pop)
static_assert(sizeof(BITMAPFILEHEADER) == 14);

struct BITMAPINFOHEADER {
    DWORD biSize;
    LONG biWidth;
    // Can be negative, which means that the top row comes first. Take the absolute value before
    // computing a size from it.
    LONG biHeight;
    WORD biPlanes;
    WORD biBitCount;
    DWORD biCompression;
    DWORD biSizeImage;
    LONG biXPelsPerMeter;
    LONG biYPelsPerMeter;
    // Zero stands for the full table of the bit depth, so an 8-bit bitmap then has 256 entries.
    DWORD biClrUsed;
    DWORD biClrImportant;
};
static_assert(sizeof(BITMAPINFOHEADER) == 40);

// Blue comes first, the reverse of COLORREF. Copying one into the other as a whole DWORD would
// swap red and blue.
struct RGBQUAD {
    BYTE rgbBlue;
    BYTE rgbGreen;
    BYTE rgbRed;
    BYTE rgbReserved;
};
// The colour table goes on behind the first entry.
struct BITMAPINFO {
    BITMAPINFOHEADER bmiHeader;
    // Only one entry is counted in sizeof, so room for a longer table has to be allocated: 256
    // colours need 40 + 256 * 4 = 1064 bytes.
    RGBQUAD bmiColors[1];
};
struct DIBSECTION {
    BITMAP dsBm;
    BITMAPINFOHEADER dsBmih;
    DWORD dsBitfields[3];
    HANDLE dshSection;
    DWORD dsOffset;
};

inline constexpr DWORD BI_RGB = 0;
inline constexpr DWORD BI_BITFIELDS = 3;
inline constexpr UINT DIB_RGB_COLORS = 0;
inline constexpr DWORD CBM_INIT = 4;
PLATFORM_API HBITMAP CreateCompatibleBitmap(HDC context, int width, int height);
// The rows are read only when flags holds CBM_INIT; otherwise the bitmap's contents are undefined.
PLATFORM_API HBITMAP CreateDIBitmap(HDC context, const BITMAPINFOHEADER* header, DWORD flags,
                                    LPCVOID rows, const BITMAPINFO* rowsInfo, UINT colours);
// The rows behind *bits* belong to the bitmap; a positive height means that the lowest comes first.
PLATFORM_API HBITMAP CreateDIBSection(HDC context, const BITMAPINFO* info, UINT colours,
                                      LPVOID* bits, HANDLE section, DWORD offset);

inline constexpr DWORD SRCCOPY = 0x00CC0020;
inline constexpr int BLACKONWHITE = 1;
inline constexpr int HALFTONE = 4;
PLATFORM_API int SetStretchBltMode(HDC context, int mode);
PLATFORM_API BOOL BitBlt(HDC target, int x, int y, int width, int height, HDC source, int sourceX,
                         int sourceY, DWORD operation);
PLATFORM_API BOOL StretchBlt(HDC target, int x, int y, int width, int height, HDC source,
                             int sourceX, int sourceY, int sourceWidth, int sourceHeight,
                             DWORD operation);
// *corners*: where the source's upper left, upper right and lower left corners go.
PLATFORM_API BOOL PlgBlt(HDC target, const POINT* corners, HDC source, int sourceX, int sourceY,
                         int sourceWidth, int sourceHeight, HBITMAP mask, int maskX, int maskY);
PLATFORM_API BOOL TransparentBlt(HDC target, int x, int y, int width, int height, HDC source,
                                 int sourceX, int sourceY, int sourceWidth, int sourceHeight,
                                 UINT transparent);
PLATFORM_API COLORREF GetPixel(HDC context, int x, int y);

// Lines and shapes.
PLATFORM_API BOOL MoveToEx(HDC context, int x, int y, POINT* previous);
// Draws from the current position, which MoveToEx sets, and moves it to the end point. The end
// point itself isn't drawn.
PLATFORM_API BOOL LineTo(HDC context, int x, int y);
PLATFORM_API BOOL PolylineTo(HDC context, const POINT* points, DWORD count);
// The pen draws the outline and the brush fills the inside; the right and bottom edges are
// excluded.
PLATFORM_API BOOL Rectangle(HDC context, int left, int top, int right, int bottom);
PLATFORM_API BOOL Ellipse(HDC context, int left, int top, int right, int bottom);

// Channels have 16 bits, so an 8-bit value has to be shifted left by 8: 0xFF becomes 0xFF00.
struct TRIVERTEX {
    LONG x;
    LONG y;
    USHORT Red;
    USHORT Green;
    USHORT Blue;
    USHORT Alpha;
};
// Holds indexes into the vertex array that GradientFill gets, not coordinates.
struct GRADIENT_RECT {
    ULONG UpperLeft;
    ULONG LowerRight;
};
inline constexpr ULONG GRADIENT_FILL_RECT_V = 1;
PLATFORM_API BOOL GradientFill(HDC context, TRIVERTEX* vertices, ULONG vertexCount, LPVOID mesh,
                               ULONG meshCount, ULONG mode);

// Text.
inline constexpr int TRANSPARENT = 1;
inline constexpr int OPAQUE = 2;
PLATFORM_API int SetBkMode(HDC context, int mode);
PLATFORM_API COLORREF SetBkColor(HDC context, COLORREF colour);
PLATFORM_API COLORREF SetTextColor(HDC context, COLORREF colour);
// The length counts characters, so the text needs no closing zero.
PLATFORM_API BOOL TextOutW(HDC context, int x, int y, LPCWSTR text, int length);
PLATFORM_API BOOL GetTextExtentPoint32W(HDC context, LPCWSTR text, int length, SIZE* extent);

// Asks the driver of the printer behind a device context. 0 for a request that it doesn't know.
PLATFORM_API int ExtEscape(HDC context, int request, int inputSize, LPCSTR input, int outputSize,
                           LPSTR output);
