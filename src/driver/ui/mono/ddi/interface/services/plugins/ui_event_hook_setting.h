#pragma once

#include <windef.h>

// What an event handler gives to a plug-in and takes back from it: pointers or numbers, as the
// event has it. Plug-ins are built apart, so the order of the operations is their contract.
class UiEventHookSettingIF {
public:
    UiEventHookSettingIF(ULONG_PTR argument1, ULONG_PTR argument2, ULONG_PTR argument3,
                         ULONG_PTR argument4, ULONG_PTR argument5)
        : arguments_{argument1, argument2, argument3, argument4, argument5} {}

    virtual ~UiEventHookSettingIF() = default;
    virtual ULONG_PTR getArgument1() { return arguments_[0]; }
    virtual ULONG_PTR getArgument2() { return arguments_[1]; }
    virtual ULONG_PTR getArgument3() { return arguments_[2]; }
    virtual ULONG_PTR getArgument4() { return arguments_[3]; }
    virtual ULONG_PTR getArgument5() { return arguments_[4]; }
    // Each answers the value that it was given.
    virtual ULONG_PTR setResult1(ULONG_PTR value) { return results_[0] = value; }
    virtual ULONG_PTR getResult1() { return results_[0]; }
    virtual ULONG_PTR setResult2(ULONG_PTR value) { return results_[1] = value; }
    virtual ULONG_PTR getResult2() { return results_[1]; }
    virtual ULONG_PTR setResult3(ULONG_PTR value) { return results_[2] = value; }
    virtual ULONG_PTR getResult3() { return results_[2]; }

private:
    ULONG_PTR arguments_[5];
    ULONG_PTR results_[3] = {};
};
