/*
 * Runs Lua texts as routines that can wait, and decides which words they have. Start sets up the
 * machine and its globals once; a text is then compiled into a ScriptThread and handed to
 * StartRoutine, either alone or as one of a folder's, which run in turn. A module source set from
 * outside stands behind `require`, whose record of loaded modules lives in a Lua closure. Stop
 * withdraws the patches before it ends the machine.
 */
#include "engine/script/script.h"

#include <lua.hpp>

#include "engine/assets/files.h"
#include "engine/base/log.h"
#include "engine/scene/engine.h"
#include "engine/script/machine.h"
#include "engine/script/patterns.h"

namespace {

int WaitSeconds(lua_State* L) {
  ScriptThread* thread = ScriptThread::Of(L);
  if (!thread) luaL_error(L, "only a script's own text and replaced routines can wait");
  // The seconds are left on the thread, as the yield itself passes no values.
  thread->wait = Seconds(luaL_optnumber(L, 1, 0));
  return lua_yield(L, 0);
}

int Log(lua_State* L) {
  std::string line;
  for (int i = 1, count = lua_gettop(L); i <= count; ++i) {
    line.append(i > 1 ? " " : "").append(luaL_tolstring(L, i, nullptr));
    lua_pop(L, 1);
  }
  WriteLog(LogLevel::Info, line);
  return 0;
}

int Get(lua_State* L) {
  PushField(L, 1, luaL_checkstring(L, 2));
  return 1;
}
int Set(lua_State* L) {
  luaL_checkany(L, 3);
  SetField(L, 1, luaL_checkstring(L, 2), 3);
  return 0;
}
int Frames(lua_State* L) {
  lua_pushstring(L, Engine::TakeFrameTimes().c_str());
  return 1;
}
int Hurry(lua_State* L) {
  Engine::SetPace(luaL_checknumber(L, 1));
  return 0;
}
int Quit(lua_State* L) {
  Engine::Quit(static_cast<int>(luaL_optinteger(L, 1, 0)));
  return 0;
}

// What a text can reach: no files, no programs, no compiled chunks.
void AddWords(lua_State* L) {
  const luaL_Reg libraries[] = {{"_G", luaopen_base},
                                {LUA_TABLIBNAME, luaopen_table},
                                {LUA_STRLIBNAME, luaopen_string},
                                {LUA_MATHLIBNAME, luaopen_math},
                                {LUA_UTF8LIBNAME, luaopen_utf8},
                                {LUA_OSLIBNAME, luaopen_os}};
  for (const luaL_Reg& library : libraries) {
    luaL_requiref(L, library.name, library.func, 1);
    lua_pop(L, 1);
  }
  AddPatternWords(L);
  for (const char* word : {"dofile", "loadfile", "load", "collectgarbage", "print"}) {
    lua_pushnil(L);
    lua_setglobal(L, word);
  }
  // Scripts get a new `os` with three functions. While they're copied the old table lies beneath
  // the new one: the read at -2 finds the old, and with the value pushed, the write at -2 hits the
  // new.
  lua_getglobal(L, "os");
  lua_newtable(L);
  for (const char* word : {"clock", "date", "time"}) {
    lua_getfield(L, -2, word);
    lua_setfield(L, -2, word);
  }
  lua_setglobal(L, "os");
  lua_pop(L, 1);
  const luaL_Reg words[] = {{"get", Get},       {"set", Set},     {"wait", WaitSeconds}, {"log", Log},
                            {"frames", Frames}, {"hurry", Hurry}, {"quit", Quit}};
  for (const luaL_Reg& word : words) {
    PushWord(L, word.func);
    lua_setglobal(L, word.name);
  }
}

void Compile(lua_State* L, std::string_view text, const std::string& name) {
  // The "@" makes Lua name the text like a file in its messages; "t" refuses binary chunks. On
  // failure the message is on top of the stack, where lua_error takes it.
  if (luaL_loadbufferx(L, text.data(), text.size(), ("@" + name).c_str(), "t") != LUA_OK) lua_error(L);
}

// Null when the text doesn't compile.
std::shared_ptr<ScriptThread> Load(std::string_view text, const std::string& name) {
  std::shared_ptr<ScriptThread> thread;
  Machine::Call("script", [&](lua_State* L) {
    Compile(L, text, name);
    thread = std::make_shared<ScriptThread>(L);
  });
  return thread;
}

// False when it fails before its first wait.
bool Begin(const std::shared_ptr<ScriptThread>& thread) {
  // StartRoutine runs the script up to its first wait, so `failed` already tells how that part
  // went; what fails later doesn't show in this result.
  if (thread) StartRoutine(Machine::Host(), RunThread(thread));
  return thread && !thread->failed;
}

Scripts::ModuleText modules;

int LoadModule(lua_State* L) {
  const std::string name = luaL_checkstring(L, 1);
  const std::optional<std::string> text = modules(name);
  if (!text) luaL_error(L, "there is no module %s", name.c_str());
  // The module is compiled but not run; the Lua side calls it after it has noted it as loaded.
  Compile(L, *text, name);
  return 1;
}

// Modules may need each other: one that is still under way counts as loaded.
constexpr std::string_view Requiring = R"lua(
local load = ...
local loaded = {}
function require(name)
  if loaded[name] == nil then
    local module = load(name)
    loaded[name] = true
    local result = module(name)
    if result ~= nil then loaded[name] = result end
  end
  return loaded[name]
end
)lua";

Routine RunInTurn(std::vector<std::shared_ptr<ScriptThread>> threads) {
  for (const auto& thread : threads) {
    co_await RunThread(thread);
    if (thread->failed) Engine::Quit(1);
  }
}

const InPhase stop(Phase::Stop, Scripts::Stop);
// What scripts let go of is freed bit by bit, also while none runs.
const InPhase collect(Phase::Draw, [] {
  if (lua_State* L = Machine::State()) lua_gc(L, LUA_GCSTEP, 0);
});

}  // namespace

void Scripts::Start() {
  if (Machine::State()) return;
  Machine::Start();
  Machine::Call("scripts", [](lua_State* L) {
    AddHandles(L);
    AddWords(L);
    AddMethodWords(L);
    AddNodeWords(L);
  });
}

void Scripts::Stop() {
  if (!Machine::State()) return;
  // Called while the machine is busy, this withdraws the patches at once, but leaves the end of
  // the machine to another call through OnMainThread.
  WithdrawPatches();
  // A script may be what ends the scripts.
  Machine::IsBusy() ? OnMainThread(Stop) : Machine::Stop();
}

bool Scripts::Run(std::string_view text, const std::string& name) {
  Start();
  return Begin(Load(text, name));
}

void Scripts::SetModules(ModuleText text) {
  modules = std::move(text);
  Machine::Call("modules", [](lua_State* L) {
    lua_pushnil(L);
    lua_setglobal(L, "require");
    if (!modules) return;
    Compile(L, Requiring, "require");
    PushWord(L, LoadModule);
    // The chunk gets LoadModule as its `...` and keeps it in a local, so it never becomes a global
    // word. Each run makes a new `loaded` table.
    lua_call(L, 1, 0);
  });
}

bool Scripts::Require(const std::string& name) {
  std::shared_ptr<ScriptThread> thread;
  Machine::Call("require", [&](lua_State* L) {
    lua_getglobal(L, "require");
    lua_pushlstring(L, name.data(), name.size());
    // The function and its argument are left on the stack for the thread, so the module runs as a
    // routine and can wait.
    thread = std::make_shared<ScriptThread>(L);
  });
  return Begin(thread);
}

bool Scripts::RunFolder(const std::string& folder) {
  Start();
  std::vector<std::shared_ptr<ScriptThread>> threads;
  for (const std::string& name : Files::List(folder)) {
    if (!name.ends_with(".lua")) continue;
    threads.push_back(Load(Files::ReadText(folder + "/" + name).value_or(""), name));
    // Nothing has begun yet: the routine starts after all the files are compiled, so one error
    // holds back the whole folder.
    if (!threads.back()) return false;
  }
  if (threads.empty()) {
    LogError("there are no scripts in {}", folder);
    return false;
  }
  StartRoutine(Machine::Host(), RunInTurn(std::move(threads)));
  return true;
}
