#pragma once

// The first three are also the kinds of storage.
enum class ShortcutKind { Factory = 0, Shared = 1, Personal = 2, Default = 3, Untitled = 4 };

struct ShortcutRights {
    bool create = false;
    bool read = false;
    bool modify = false;
    bool remove = false;
    bool operator==(const ShortcutRights&) const = default;
};

// What the present user may do with the shortcuts of each kind.
class ShortcutAuth {
public:
    // Restricted is who may not administer the printer.
    ShortcutAuth(bool restricted, bool usersMayRegister)
        : restricted_(restricted), usersMayRegister_(usersMayRegister) {}

    // Throws std::invalid_argument for what is no kind of storage.
    ShortcutRights get(ShortcutKind kind) const;
    // While the stored shortcuts are put in order, everybody may write their own and the shared.
    void setLoading(bool loading) { loading_ = loading; }

private:
    bool restricted_;
    bool usersMayRegister_;
    bool loading_ = false;
};
