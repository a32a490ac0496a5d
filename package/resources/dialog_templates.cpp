// The empty dialogs on which the driver lays its pages.
#include <platform/resources.h>

#include <array>

namespace {

constexpr WORD dialogType = 5;
constexpr LANGID english = 0x0409;

#pragma pack(push, 2)
struct DialogTemplate {
    WORD version = 1;
    WORD signature = 0xFFFF;
    DWORD helpId = 0;
    DWORD extendedStyle = 0x00010000;  // WS_EX_CONTROLPARENT
    DWORD style = 0x40000448;          // WS_CHILD, DS_CONTROL, DS_SHELLFONT
    WORD controlCount = 0;
    SHORT x = 0;
    SHORT y = 0;
    SHORT width = 252;
    SHORT height = 218;
    WORD menu = 0;
    WORD windowClass = 0;
    WORD title = 0;
    WORD pointSize = 8;
    WORD weight = 400;
    BYTE isItalic = 0;
    BYTE charset = 1;
    std::array<WCHAR, 7> typeface = {u'T', u'a', u'h', u'o', u'm', u'a'};
};
#pragma pack(pop)

// Each sheet changes the size of its own.
constexpr DialogTemplate deviceProperties;
constexpr DialogTemplate documentProperties;

}  // namespace

constexpr ModuleResource moduleResources[] = {
    {dialogType, u"DEVICEPROPERTIES", english, &deviceProperties, sizeof deviceProperties},
    {dialogType, u"DOCUMENTPROPERTIES", english, &documentProperties, sizeof documentProperties},
    {},
};
