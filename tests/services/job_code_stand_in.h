#pragma once

#include <platform/control.h>

#include <algorithm>

#include "services/job_codes/job_code_module.h"

// Plays the job-code module. It turns every bit of a text, and keeps what it was asked. The newest
// interface has the highest id; without one, the functions are exports.
class JobCodeStandIn {
public:
    JobCodeStandIn(const std::u16string& path, DWORD interfaceId) : path_(path) {
        self = this;
        interfaceId_ = interfaceId;
        platform::ModuleExports exports;
        // Takes functions of different signatures and stores them under the one pointer type that
        // a module's exports have.
        const auto add = [&](const char* name, auto* function) {
            exports[name] = reinterpret_cast<FARPROC>(function);
        };
        if (interfaceId != 0) {
            add("JCGetInterface", &getInterface);
            add("JCDisposeInterface", &disposeInterface);
        } else {
            add("DDT_CreateTranslator", &create);
            add("DDT_DisposeTranslator", &dispose);
            add("DDT_SetTranslationInfo", &setInfo);
            add("DDT_TranslateData", &translate);
        }
        platform::setModuleExports(path_, exports);
    }
    ~JobCodeStandIn() {
        platform::setModuleExports(path_, {});
        self = nullptr;
    }
    JobCodeStandIn(const JobCodeStandIn&) = delete;
    JobCodeStandIn& operator=(const JobCodeStandIn&) = delete;

    // Turning twice gives the text back: 0x0F becomes 0xF0 and then 0x0F.
    static BYTE turned(BYTE byte) { return static_cast<BYTE>(~byte); }

    // What the functions answer, by their order in the interface; "translate" comes twice.
    enum Step { Create, SetInfo, FirstTranslate, SecondTranslate };
    // Holds a Step; -1 equals none of them, so nothing fails.
    int failingStep = -1;
    // Makes translate report a size of 0 while it still succeeds.
    bool hasNothingToSay = false;
    // Has an effect only with an interface, since getInterface alone reads it.
    bool lacksTranslate = false;

    std::vector<DWORD> requestedIds;
    // This and the next count what is handed out minus what is given back; 0 means that all was
    // released.
    int interfaces = 0;
    int translators = 0;
    std::vector<DWORD> kinds;
    DWORD infoType = 0;
    Bytes info;

private:
    static INT WINAPI getInterface(DWORD id, const void** functions) {
        // Static, because the caller keeps using the table after this function has returned.
        static constexpr JobCodeTranslator translator{&create, &dispose, &setInfo, &translate};
        static constexpr JobCodeTranslator withGap{&create, &dispose, &setInfo, nullptr};
        self->requestedIds.push_back(id);
        // With 2 as the highest id, a request for 3 is refused and one for 2 is served; both are
        // in requestedIds.
        if (id > self->interfaceId_)
            return 1;
        ++self->interfaces;
        *functions = self->lacksTranslate ? &withGap : &translator;
        return 0;
    }
    static INT WINAPI disposeInterface(const void*) {
        // A translator may end after the test.
        if (self)
            --self->interfaces;
        return 0;
    }
    static INT WINAPI create(DWORD kind, HANDLE* translator) {
        self->kinds.push_back(kind);
        if (self->failingStep == Create)
            return 1;
        ++self->translators;
        *translator = self;
        return 0;
    }
    static INT WINAPI dispose(HANDLE) {
        --self->translators;
        return 0;
    }
    static INT WINAPI setInfo(HANDLE, DWORD type, const void* block, DWORD size) {
        self->infoType = type;
        const auto* const bytes = static_cast<const BYTE*>(block);
        // Copied, as the caller's block need not outlive the call.
        self->info.assign(bytes, bytes + size);
        return self->failingStep == SetInfo;
    }
    // Answers in two rounds: without an output it only tells the size, with one it fills it. Three
    // bytes of input ask for three bytes of output, and a smaller output is refused.
    static INT WINAPI translate(HANDLE, const BYTE* input, DWORD inputSize, BYTE* output,
                                DWORD outputSize, DWORD* resultSize) {
        *resultSize = self->hasNothingToSay ? 0 : inputSize;
        if (!output)
            return self->failingStep == FirstTranslate;
        if (self->failingStep == SecondTranslate || outputSize < inputSize)
            return 1;
        std::transform(input, input + inputSize, output, turned);
        return 0;
    }

    static inline JobCodeStandIn* self = nullptr;

    std::u16string path_;
    DWORD interfaceId_ = 0;
};
