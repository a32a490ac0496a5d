#include "shortcut/shortcut_rights.h"

#include <stdexcept>

ShortcutRights ShortcutAuth::get(ShortcutKind kind) const {
    constexpr ShortcutRights all{true, true, true, true};
    constexpr ShortcutRights readOnly{false, true, false, false};
    const bool isLimited = restricted_ && !loading_;
    switch (kind) {
        case ShortcutKind::Factory:
            return readOnly;
        case ShortcutKind::Shared:
            return isLimited ? readOnly : all;
        case ShortcutKind::Personal:
            return {!isLimited || usersMayRegister_, true, true, true};
        default:
            throw std::invalid_argument(
                "Shortcut::Auth::get() require eFACTORY or eSHARED or ePERSONAL");
    }
}
