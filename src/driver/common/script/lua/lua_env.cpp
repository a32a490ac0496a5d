#include "script/lua/lua_env.h"

#include <lualib.h>
#include <winuser.h>

#include <algorithm>
#include <luabind/open.hpp>
#include <stdexcept>

#include "foundation/files/locked_files.h"
#include "foundation/files/paths.h"
#include "foundation/json/json_text.h"
#include "foundation/system/scope_guard.h"
#include "foundation/text/strings.h"
#include "foundation/text/text_conversion.h"
#include "script/native/native_module.h"
#include "script/tamo/caps_db_module.h"
#include "script/tamo/module_loader.h"

namespace {

// Called for errors outside of any script, where the engine would end the process.
int throwError(lua_State* state) {
    const char* message = lua_tostring(state, -1);
    throw std::runtime_error(message ? message : "script engine");
}

std::string quoteForLua(const std::string& text) {
    std::string quoted = "\"";
    for (const char character : text) {
        if (character == '"' || character == '\\' || character == '\n')
            quoted += '\\';
        quoted += character;
    }
    return quoted + '"';
}

// gui/layout/main.dil -> gui.layout.main
std::string moduleName(const std::u16string& path) {
    const std::size_t dot = path.rfind(u'.');
    const bool hasExtension = dot != std::u16string::npos && dot + 1 < path.size();
    return wideToUtf8(replaceChar(hasExtension ? path.substr(0, dot) : path, u'/', u'.'));
}

// [string "the chunk's beginning..."]:12: what is wrong -> 12: what is wrong
std::string_view withoutChunkName(std::string_view message) {
    if (!message.starts_with("[string \""))
        return message;
    for (auto end = message.rfind("\"]:"); end != message.npos && end > 0;
         end = message.rfind("\"]:", end - 1)) {
        const std::string_view rest = message.substr(end + 3);
        const auto digits = rest.find_first_not_of("0123456789");
        if (digits != 0 && digits != rest.npos && rest[digits] == ':')
            return rest;
    }
    return message;
}

// Messages quote the script, at times a single byte of a letter, and name files as the system does.
std::u16string messageToWide(std::string_view message) {
    const std::u16string text = utf8ToWide(message);
    return text.empty() ? multiByteToWide(std::string(message), getUiCodePage()) : text;
}

}  // namespace

// One script from start to end. The errors of the outermost one replace the earlier, and whatever
// a script leaves on the stack goes.
class LuaEnv::Run {
public:
    explicit Run(LuaEnv& environment)
        : environment_(environment), top_(lua_gettop(environment.state_)) {
        if (environment_.depth_++ == 0)
            environment_.errors_.clear();
    }
    ~Run() {
        --environment_.depth_;
        lua_settop(environment_.state_, top_);
    }
    Run(const Run&) = delete;
    Run& operator=(const Run&) = delete;

private:
    LuaEnv& environment_;
    int top_;
};

LuaEnv::LuaEnv(std::shared_ptr<LocalStorage> storage) : storage_(std::move(storage)) {}

LuaEnv::~LuaEnv() {
    close();
}

void LuaEnv::setup(LuaEnv& environment, HMODULE module, PrinterHandle* printer,
                   CriticalSection* lock, MetaDataIF* settings, const std::u16string& root) {
    if (module) {
        const auto loader = createModuleLoader(environment, module, printer, lock);
        loader->setRoot(root);
        environment.addModule(loader);
    }
    environment.addModule(createNativeModule());
    if (settings)
        environment.addModule(CapsDBModule::create(settings));
}

bool LuaEnv::open() {
    if (state_)
        return true;
    state_ = luaL_newstate();
    if (!state_)
        return false;
    lua_atpanic(state_, throwError);
    luaL_openlibs(state_);
    luabind::open(state_);
    return true;
}

void LuaEnv::close() {
    if (state_)
        lua_close(std::exchange(state_, nullptr));
    for (const auto& module : modules_)
        module->detach();
    modules_.clear();
    modulesByName_.clear();
}

void LuaEnv::addModule(std::shared_ptr<LuaModule> module) {
    if (!module || !state_)
        return;
    module->attach(state_);
    for (const std::string& name : module->names())
        modulesByName_.emplace(name, module);
    modules_.push_back(std::move(module));
}

bool LuaEnv::openModule(const std::string& name) {
    const auto found = modulesByName_.find(name);
    return state_ && found != modulesByName_.end() && found->second->open(state_, name);
}

bool LuaEnv::execute(const std::string& chunk, bool isFile) {
    if (!state_)
        return false;
    const Run run(*this);
    if (load(chunk, isFile) && lua_pcall(state_, 0, LUA_MULTRET, 0) == 0)
        return true;
    recordError();
    return false;
}

// Leaves the function or the error on the stack.
bool LuaEnv::load(const std::string& chunk, bool isFile) {
    if (!isFile)
        return luaL_loadbuffer(state_, chunk.data(), chunk.size(), chunk.c_str()) == 0;
    Bytes bytes;
    if (!readFileLocked(multiByteToWide(chunk, getUiCodePage()), bytes)) {
        lua_pushfstring(state_, "cannot open %s", chunk.c_str());
        return false;
    }
    return luaL_loadbuffer(state_, reinterpret_cast<const char*>(bytes.data()), bytes.size(),
                           ("@" + chunk).c_str()) == 0;
}

bool LuaEnv::hasScript(const std::u16string& folder, const std::u16string& fileName) const {
    return storage_ ? storage_->exists(folder, fileName, StorageLayer::Package)
                    : fileExistsLocked(appendPathSeparator(folder, u'\\') + fileName);
}

bool LuaEnv::requireModule(const std::u16string& folder, const std::u16string& fileName) {
    if (!state_)
        return false;
    const Run run(*this);
    const ChunkSource source{appendPathSeparator(unifyPathSeparators(folder, u'/'), u'/'),
                             fileName};
    const std::u16string path = source.folder + source.fileName;
    const bool isRunning = std::ranges::any_of(chunkSources_, [&](const ChunkSource& other) {
        return other.folder + other.fileName == path;
    });
    if (isRunning) {
        addError(u"File requires itself : " + path);
        return false;
    }
    chunkSources_.push_back(source);
    const ScopeGuard pop([this] { chunkSources_.pop_back(); });
    return runFile(path, source);
}

bool LuaEnv::runFile(const std::u16string& path, const ChunkSource& source) {
    if (storage_) {
        Bytes bytes;
        if (storage_->readData(bytes, source.folder, source.fileName, StorageLayer::Package)) {
            // On the file's first line, so that errors tell its lines.
            std::string script = "local _MODULE = " + quoteForLua(moduleName(path)) + "    ";
            return runString(script.append(textUpToZero(bytes)));
        }
    } else {
        const std::u16string file = unifyPathSeparators(path, u'\\');
        if (fileExistsLocked(file))
            return execute(wideToMultiByte(file, getUiCodePage()), true);
    }
    addError(u"File is not found : " + path);
    return false;
}

// The error is on top of the stack; only texts are told.
void LuaEnv::recordError() {
    if (lua_type(state_, -1) != LUA_TSTRING)
        return;
    std::u16string text;
    if (!chunkSources_.empty())
        text = chunkSources_.back().folder + chunkSources_.back().fileName + u" :\n";
    const std::string_view message = lua_tostring(state_, -1);
    const std::string_view told = withoutChunkName(message);
    if (told != message)
        text += u"Line ";
    addError(text + messageToWide(told) + u"\n");
}

std::u16string LuaEnv::errorText() {
    std::u16string text;
    for (const std::u16string& error : std::exchange(errors_, {}))
        text += error + u"\n";
    return text;
}

void LuaEnv::showErrors(HWND owner, const std::u16string& heading) {
    MessageBoxW(owner, (heading + errorText()).c_str(), u"Lua Error",
                MB_OK | MB_ICONWARNING | MB_TOPMOST);
}

void LuaEnv::addError(std::u16string text) {
    errors_.push_back(std::move(text));
}

void LuaEnv::dropErrors(std::size_t count) {
    errors_.resize(errors_.size() - std::min(count, errors_.size()));
}

LuaEnv::ChunkSource LuaEnv::chunkSource(std::size_t depth) const {
    return depth < chunkSources_.size() ? chunkSources_[chunkSources_.size() - 1 - depth]
                                        : ChunkSource();
}
