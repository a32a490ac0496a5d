#pragma once

#include <memory>

class UpDownBoxComponent;

// The whole number of a control, whatever kind of control it is.
class NumberAccessor {
public:
    virtual ~NumberAccessor() = default;

    // `decimals` of the digits are shown behind the point.
    virtual void setRange(int minimum, int maximum, int decimals) = 0;
    virtual int getValue() const = 0;
    virtual void setValue(int value) = 0;
};

// Of a spin control. Without one the number is 0.
class UpDownBoxValueAccessor : public NumberAccessor {
public:
    explicit UpDownBoxValueAccessor(std::shared_ptr<UpDownBoxComponent> component)
        : component_(std::move(component)) {}

    void setRange(int minimum, int maximum, int decimals) override;
    int getValue() const override;
    void setValue(int value) override;

private:
    std::shared_ptr<UpDownBoxComponent> component_;
};
