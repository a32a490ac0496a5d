#include "services/job_codes/encrypt.h"

#include <algorithm>
#include <cstring>
#include <string_view>

#include "foundation/system/dll_file.h"
#include "services/job_codes/job_code_module.h"

namespace {

// What a translation is called in the module's interface and among the exports of older modules,
// which lack some (0).
struct Translation {
    DWORD kind;
    DWORD infoType;
    DWORD exportsKind;
    DWORD exportsInfoType;
};
constexpr Translation toText{1, 0, 4, 0};
constexpr Translation fromText{4, 0, 2, 0};
constexpr Translation fromTextPlain{6, 0, 0, 0};
constexpr Translation encodeWithKeyParts{3, 0x101, 3, 3};
constexpr Translation decodeWithKeyParts{0x103, 0x101, 0x103, 3};
constexpr Translation forUser{2, 0x100, 1, 2};
constexpr Translation forUserAes{8, 0x103, 0, 0};
constexpr Translation forUserAesBytes{8, 0x104, 0, 0};
constexpr Translation withTwoKeys{7, 0x102, 0, 0};

constexpr std::size_t longestUserName = 128;
constexpr std::size_t longestNetworkKey = 32;

using Input = std::basic_string_view<BYTE>;

Input bytesOf(const char* text) {
    return {reinterpret_cast<const BYTE*>(text), std::strlen(text)};
}

Input bytesOf(const StreamBuffer& buffer) {
    return {buffer.data(), buffer.size()};
}

class ModuleEncrypt : public Encrypt {
public:
    explicit ModuleEncrypt(HMODULE module) : module_(module) {}
    ~ModuleEncrypt() override { ModuleEncrypt::release(); }

    BOOL translateToText(const StreamBuffer& input, StreamBuffer& output) override {
        if (input.size() == 0)
            return TRUE;
        if (!translate(toText, nullptr, 0, bytesOf(input), output))
            return FALSE;
        return closeText(output);
    }
    BOOL translateText(const char* text, StreamBuffer& output) override {
        return text && translate(fromText, nullptr, 0, bytesOf(text), output);
    }
    BOOL translateTextPlain(const char* text, StreamBuffer& output) override {
        return text && translate(fromTextPlain, nullptr, 0, bytesOf(text), output);
    }
    BOOL translateWithUserKey(const WCHAR* userName, const char* text, const WCHAR* networkKey,
                              StreamBuffer& output) override {
        return translateForUser<JC_DES04A_PARAMW>(forUser, userName, text, networkKey, output);
    }
    BOOL translateWithUserKeyAes(const WCHAR* userName, const char* text, const WCHAR* networkKey,
                                 StreamBuffer& output) override {
        return translateForUser<JC_AES11A_PARAMW>(forUserAes, userName, text, networkKey, output);
    }
    BOOL translateWithUserKeyBytes(const BYTE* user, DWORD userLength, const char* text,
                                   const BYTE* key, DWORD keyLength,
                                   StreamBuffer& output) override {
        if (!user || userLength == 0 || userLength > longestUserName || !text || !key ||
            keyLength > longestNetworkKey)
            return FALSE;
        const JC_AES11A_PARAM block{user, userLength, key, keyLength};
        return translate(forUserAesBytes, &block, sizeof block, bytesOf(text), output);
    }

    void encodeWithKey(const StreamBuffer& input, const BYTE* keyPart1, const BYTE* keyPart2,
                       StreamBuffer& output) override {
        translateWithKeyParts(encodeWithKeyParts, input, keyPart1, keyPart2, output);
    }
    void decodeWithKey(const StreamBuffer& input, const BYTE* keyPart1, const BYTE* keyPart2,
                       StreamBuffer& output) override {
        translateWithKeyParts(decodeWithKeyParts, input, keyPart1, keyPart2, output);
    }
    void encodeFixed(const StreamBuffer& input, StreamBuffer& output) override {
        translateWithStorageKey(encodeWithKeyParts, input, output);
    }
    void decodeFixed(const StreamBuffer& input, StreamBuffer& output) override {
        translateWithStorageKey(decodeWithKeyParts, input, output);
    }

    void translateWithKeys(const StreamBuffer& input, const StreamBuffer& key,
                           const StreamBuffer& value, StreamBuffer& output) override {
        translateBytesWithKeys(input.data(), input.size(), key, value, output);
    }
    void translateBytesWithKeys(const BYTE* input, DWORD length, const StreamBuffer& key,
                                const StreamBuffer& value, StreamBuffer& output) override {
        output.release();
        if (!input || length == 0 || key.size() == 0 || value.size() == 0)
            return;
        BYTE block[48]{};
        std::memcpy(block, key.data(), std::min<DWORD>(key.size(), 16));
        std::memcpy(block + 16, value.data(), std::min<DWORD>(value.size(), 32));
        translate(withTwoKeys, block, sizeof block, Input(input, length), output);
    }

    BOOL bind() override try {
        if (!isBound_) {
            if (!file_)
                file_ = DllFile::create(findJobCodeModule(module_).c_str(), false);
            isBound_ = file_ && bindFunctions();
            if (!isBound_)
                release();
        }
        return isBound_;
    } catch (const std::exception&) {
        return FALSE;
    }
    void release() override {
        if (interface_)
            if (const auto dispose = file_->function<DisposeJobCodeInterface>("JCDisposeInterface"))
                dispose(interface_);
        interface_ = nullptr;
        isBound_ = false;
    }

private:
    bool bindFunctions() {
        functions_ = {};
        if (const auto getInterface = file_->function<GetJobCodeInterface>("JCGetInterface")) {
            // The newest that the module has.
            for (const DWORD id : {0x184, 0x183, 0x182}) {
                const void* found = nullptr;
                if (getInterface(id, &found) != 0 || !found)
                    continue;
                interface_ = found;
                functions_ = *static_cast<const JobCodeTranslator*>(found);
                break;
            }
        } else {
            functions_ = {
                file_->function<decltype(functions_.create)>("DDT_CreateTranslator"),
                file_->function<decltype(functions_.dispose)>("DDT_DisposeTranslator"),
                file_->function<decltype(functions_.setInfo)>("DDT_SetTranslationInfo"),
                file_->function<decltype(functions_.translate)>("DDT_TranslateData"),
            };
        }
        return functions_.create && functions_.dispose && functions_.setInfo &&
               functions_.translate;
    }

    // Leaves the output alone when the module has nothing to give.
    bool translate(const Translation& translation, const void* block, std::size_t blockSize,
                   Input input, StreamBuffer& output) try {
        if (!bind())
            return false;
        const DWORD kind = interface_ ? translation.kind : translation.exportsKind;
        HANDLE handle = nullptr;
        if (kind == 0 || functions_.create(kind, &handle) != 0)
            return false;
        const std::unique_ptr<void, decltype(functions_.dispose)> translator(handle,
                                                                             functions_.dispose);
        const DWORD infoType = interface_ ? translation.infoType : translation.exportsInfoType;
        const auto inputSize = static_cast<DWORD>(input.size());
        DWORD size = 0;
        if ((block &&
             functions_.setInfo(handle, infoType, block, static_cast<DWORD>(blockSize)) != 0) ||
            functions_.translate(handle, input.data(), inputSize, nullptr, 0, &size) != 0 ||
            size == 0)
            return false;
        output.resize(size);
        DWORD written = size;
        if (functions_.translate(handle, input.data(), inputSize, output.data(), size, &written) !=
                0 ||
            written > size) {
            output.release();
            return false;
        }
        output.resize(written);
        return true;
    } catch (const std::exception&) {
        output.release();
        return false;
    }

    static bool closeText(StreamBuffer& text) try {
        const DWORD length = text.size();
        text.resize(length + 1);
        text.data()[length] = 0;
        return true;
    } catch (const std::exception&) {
        text.release();
        return false;
    }

    template <class Block>
    bool translateForUser(const Translation& translation, const WCHAR* userName, const char* text,
                          const WCHAR* networkKey, StreamBuffer& output) {
        if (!userName || !text || !networkKey ||
            std::u16string_view(userName).size() > longestUserName ||
            std::u16string_view(networkKey).size() > longestNetworkKey)
            return false;
        const Block block{userName, networkKey};
        return translate(translation, &block, sizeof block, bytesOf(text), output);
    }

    void translateWithKeyParts(const Translation& translation, const StreamBuffer& input,
                               const BYTE* keyPart1, const BYTE* keyPart2, StreamBuffer& output) {
        output.release();
        if (input.size() == 0)
            return;
        JobCodeKey block;
        std::memcpy(block.part1, keyPart1, sizeof block.part1);
        std::memcpy(block.part2, keyPart2, sizeof block.part2);
        translate(translation, &block, sizeof block, bytesOf(input), output);
    }
    void translateWithStorageKey(const Translation& translation, const StreamBuffer& input,
                                 StreamBuffer& output) try {
        output.release();
        if (!storageKey_)
            storageKey_ = readStorageKey(module_);
        if (storageKey_)
            translateWithKeyParts(translation, input, storageKey_->part1, storageKey_->part2,
                                  output);
    } catch (const std::exception&) {
    }

    HMODULE module_;
    std::unique_ptr<DllFile> file_;
    const void* interface_ = nullptr;
    JobCodeTranslator functions_{};
    bool isBound_ = false;
    std::optional<JobCodeKey> storageKey_;
};

}  // namespace

std::unique_ptr<Encrypt> Encrypt::create(HMODULE module) {
    return std::unique_ptr<Encrypt>(new (std::nothrow) ModuleEncrypt(module));
}
