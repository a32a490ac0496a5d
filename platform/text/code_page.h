// One of the single- and double-byte code pages, as tables both ways.
#pragma once

#include <windef.h>

#include <string>
#include <string_view>
#include <vector>

namespace platform {

class CodePage {
public:
    // Null for a number that names none. Made at first use, kept for the life of the process.
    static const CodePage* find(UINT number);

    // What can't be converted becomes the default character; `isExact` is then false.
    std::u16string decode(std::string_view bytes, bool& isExact) const;
    std::string encode(std::u16string_view text, std::string_view defaultBytes,
                       bool& isExact) const;

private:
    explicit CodePage(UINT number) : number_(number) {}
    bool load();
    bool isLead(BYTE byte) const { return leads_[byte]; }
    void add(WORD code, WCHAR character);

    UINT number_;
    bool leads_[256] = {};
    // By code; a double-byte code holds its lead byte high. 0 where there is none.
    std::vector<WCHAR> characters_;
    std::vector<WORD> codes_;
};

// The numbers behind CP_ACP and CP_THREAD_ACP.
UINT systemCodePage();
UINT threadCodePage();

}  // namespace platform
