#pragma once

// Hears of the property sheet's pages: true when the user applies, false on cancel.
class LiteDelegateIF {
public:
    virtual ~LiteDelegateIF() = default;
    virtual void invoke(bool applied) = 0;
};
