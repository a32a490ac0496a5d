#pragma once

#include <string>

// How a coordinator fills a control with the values of a setting, selects one and reads what the
// user chose, whatever kind of control it is.
class ValueAccessor {
public:
    virtual ~ValueAccessor() = default;
    virtual void clear() = 0;
    // An unavailable value may not be chosen at present; lists leave it out.
    virtual void addItem(const std::u16string& value, const std::u16string& text,
                         bool unavailable) = 0;
    // The control finds the text.
    virtual void addValue(const std::u16string& value, bool unavailable) = 0;
    virtual void select(const std::u16string& value) = 0;
    virtual std::u16string getValue() = 0;
    // As the user does it: the coordinator is told.
    virtual void selectNext() = 0;
};
