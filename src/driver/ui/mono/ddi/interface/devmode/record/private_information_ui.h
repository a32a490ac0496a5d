#pragma once

#include "foundation/system/basic_types.h"
#include "foundation/system/growable_buffer.h"

// The user's job codes: the default one, and the one that the next jobs take.
class PrivateInformationUIInterface {
public:
    virtual ~PrivateInformationUIInterface() = default;
    virtual bool getDefaultJobCode(Bytes& code) = 0;
    virtual bool getCurrentJobCode(Bytes& code) = 0;
    virtual bool setDefaultJobCode(const StreamBuffer& code) = 0;
    // With a name, the code is kept as a value of that name.
    virtual bool setCurrentJobCode(const StreamBuffer& code, const std::u16string& name) = 0;
    virtual void deleteCurrentJobCode() = 0;
    virtual void deleteSharedCurrentJobCode() = 0;
};
