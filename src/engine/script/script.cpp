#include "engine/script/script.h"

#include <lua.hpp>

#include "engine/assets/files.h"
#include "engine/base/guard.h"
#include "engine/base/log.h"
#include "engine/scene/component.h"
#include "engine/scene/engine.h"
#include "engine/script/hook.h"
#include "engine/script/machine.h"
#include "engine/script/values.h"

// The linker knows where the section begins and ends, if the program has one.
extern Hook firstHook[] __asm__("__start_hooks") __attribute__((weak));
extern Hook endOfHooks[] __asm__("__stop_hooks") __attribute__((weak));

// What stands in a method's place.
class Patch {
 public:
  Patch(lua_State* L, int function) : function(L, function) {}
  LuaFunction function;
};

namespace {

// One call from the client may run this many instructions, all that it calls included. Then it fails.
constexpr int InstructionLimit = 50'000'000, CountingStep = 10'000;
constexpr size_t MemoryLimit = size_t{512} << 20;

lua_State* state;
unsigned number;
size_t memory;
const class Entry* entry;  // the innermost call from the client
int64_t instructions;      // since the outermost one
std::thread::id mainThread;
Hook* passing;  // its next call goes to the method itself
Scope* texts;   // host of the scripts' own routines
// Results of patches live on for a while: a method may return a reference to one.
std::array<Kept, 64> results;
size_t nextResult;

// Methods

struct Method {
  Hook* hook;
  Passed self;
  Signature signature;
  bool IsStatic() const { return self.Nothing(); }
};

const Method& MethodOf(const Hook& hook) {
  static std::unordered_map<const Hook*, std::unique_ptr<Method>> known;
  std::unique_ptr<Method>& method = known[&hook];
  if (!method) {
    // "... [Types = <BuyUI, void, int>]"
    const std::string_view text = hook.types;
    const size_t start = text.find("Types = <") + 9;
    const std::vector<std::string_view> types = SplitTypes(text.substr(start, text.rfind('>') - start));
    Signature signature{Passed(types[1]), {}};
    for (size_t i = 2; i < types.size(); ++i) signature.parameters.emplace_back(types[i]);
    method.reset(new Method{const_cast<Hook*>(&hook), Passed(std::string(types[0]) + " &"), std::move(signature)});
  }
  return *method;
}

const std::multimap<std::string_view, Hook*>& HooksByName() {
  static const std::multimap<std::string_view, Hook*> hooks = [] {
    std::multimap<std::string_view, Hook*> found;
    for (Hook* hook = firstHook; hook != endOfHooks; ++hook) found.emplace(hook->name, hook);
    return found;
  }();
  return hooks;
}

void Withdraw(Hook& hook) { delete std::exchange(hook.patch, nullptr); }

// A script's text or a replaced routine: it runs on a stack of its own and may wait.
struct ScriptThread {
  // Takes the function and its arguments, which are all there is on the stack.
  explicit ScriptThread(lua_State* from) : L(lua_newthread(from)), anchor(from, -1) {
    lua_pop(from, 1);
    *static_cast<ScriptThread**>(lua_getextraspace(L)) = this;
    lua_xmove(from, L, lua_gettop(from));
  }
  // Null for calls that can't wait.
  static ScriptThread* Of(lua_State* L) {
    return lua_isyieldable(L) ? *static_cast<ScriptThread**>(lua_getextraspace(L)) : nullptr;
  }

  lua_State* L;
  LuaFunction anchor;  // keeps the stack
  // What it waits for
  double seconds = 0;
  std::unique_ptr<Routine> routine;
  Hook* passing = nullptr;
  std::string fault;  // of that routine
  bool failed = false;
};

// Logs the error on top of the stack; the same one in every frame is told at growing distances.
void Report(lua_State* L, std::string_view place) {
  const char* fault = lua_type(L, -1) == LUA_TSTRING ? lua_tostring(L, -1) : "failed without a message";
  Guarded(place, [&] { throw std::runtime_error(fault); });
}

void CountInstructions(lua_State* L, lua_Debug*) {
  instructions += CountingStep;
  if (instructions < InstructionLimit) return;
  // From here on every instruction fails, so that no pcall can hold the script up.
  lua_sethook(L, CountInstructions, LUA_MASKCOUNT, 1);
  luaL_where(L, 0);
  lua_pushliteral(L, "ran for too long");
  lua_concat(L, 2);
  lua_error(L);
}

// Around everything that runs Lua from outside.
class Entry {
 public:
  explicit Entry(lua_State* L) : outer(std::exchange(entry, this)) {
    if (!outer) instructions = 0;
    lua_sethook(L, CountInstructions, LUA_MASKCOUNT, CountingStep);
  }
  ~Entry() { entry = outer; }
  Scope lent;  // what scripts can use during this call

 private:
  const Entry* outer;
};

Routine RunThread(std::shared_ptr<ScriptThread> thread) {
  for (int arguments = lua_gettop(thread->L) - 1; thread->anchor.IsAlive(); arguments = 0) {
    int status, results = 0;
    {
      const Entry entry(thread->L);
      status = lua_resume(thread->L, state, arguments, &results);
    }
    if (status != LUA_YIELD) {
      thread->failed = status != LUA_OK;
      if (thread->failed) Report(thread->L, "script");
      co_return;
    }
    lua_pop(thread->L, results);
    if (const std::unique_ptr<Routine> routine = std::move(thread->routine)) {
      try {
        passing = thread->passing;
        co_await std::move(*routine);
      } catch (const std::exception& fault) {
        thread->fault = fault.what();
      }
    } else {
      co_await Seconds(thread->seconds);
    }
  }
}

// Calls of methods

struct Result {
  lua_State* L;
  const Passed* type;
  std::unique_ptr<Routine> routine;
};

void TakeResult(void* context, void* value) {
  auto& result = *static_cast<Result*>(context);
  if (result.type->name == "Routine") {
    result.routine = std::make_unique<Routine>(std::move(*static_cast<Routine*>(value)));
    return;
  }
  Push(result.L, *result.type, value);
}

int AfterRoutine(lua_State* L, int, lua_KContext) {
  const std::string fault = std::exchange(ScriptThread::Of(L)->fault, {});
  return fault.empty() ? 0 : luaL_error(L, "%s", fault.c_str());
}

// Calls a method with the arguments from `first` on. A routine is waited for where the script can wait; elsewhere it
// starts on its object.
int CallMethod(lua_State* L, const Method& method, int first, bool itself) {
  Kept kept;
  void* self = method.IsStatic() ? nullptr : TakeObject(L, first++, method.self.name);
  const std::vector<Passed>& parameters = method.signature.parameters;
  if (lua_gettop(L) - first + 1 > static_cast<int>(parameters.size()))
    luaL_error(L, "%s takes %d arguments", method.hook->name, static_cast<int>(parameters.size()));
  std::vector<void*> args;
  for (const Passed& parameter : parameters)
    args.push_back(Take(L, first + static_cast<int>(args.size()), parameter, kept));

  const int before = lua_gettop(L);
  Result result{L, &method.signature.result, nullptr};
  Hook* later;  // a routine comes to its hook only when it runs
  {
    struct Clear {
      ~Clear() { passing = nullptr; }
    } const clear;
    if (itself) passing = method.hook;
    method.hook->call(self, args.data(), TakeResult, &result);
    later = passing;
  }
  if (result.routine) {
    if (ScriptThread* thread = ScriptThread::Of(L)) {
      thread->routine = std::move(result.routine);
      thread->passing = later;
      return lua_yieldk(L, 0, 0, AfterRoutine);
    }
    passing = later;
    Tracked* host = self ? TakeTracked(L, first - 1) : texts;
    auto* component = dynamic_cast<Component*>(host);
    component ? component->Run(std::move(*result.routine)) : StartRoutine(*host, std::move(*result.routine));
    passing = nullptr;
    return 0;
  }
  for (size_t i = 0; i < args.size(); ++i)
    if (parameters[i].GivesBack()) Push(L, *parameters[i].type, args[i]);
  return lua_gettop(L) - before;
}

// Words

// Of the methods of a name the one with the fewest parameters that takes all arguments from `first` on.
int CallByName(lua_State* L, const char* name, int first, bool itself) {
  const auto [begin, end] = HooksByName().equal_range(name);
  if (begin == end) luaL_error(L, "there is no method %s", name);
  const Method* best = nullptr;
  for (auto found = begin; found != end; ++found) {
    const Method& method = MethodOf(*found->second);
    const size_t given = static_cast<size_t>(lua_gettop(L) - first + (method.IsStatic() ? 1 : 0));
    const size_t count = method.signature.parameters.size(), least = best ? best->signature.parameters.size() : 0;
    if (!best || (count >= given && (least < given || count < least))) best = &method;
  }
  return CallMethod(L, *best, first, itself);
}

int Original(lua_State* L) {
  return CallByName(L, static_cast<const char*>(lua_touserdata(L, lua_upvalueindex(2))), 1, true);
}
int Call(lua_State* L) { return CallByName(L, luaL_checkstring(L, 1), 2, false); }

// Inside the function on top of the stack, and what it makes, `original` is the method's own body.
void BindOriginal(lua_State* L, const char* method) {
  for (int i = 1; const char* name = lua_getupvalue(L, -1, i); ++i) {
    lua_pop(L, 1);
    if (std::string_view(name) != "_ENV") continue;
    lua_newtable(L);
    lua_pushlightuserdata(L, const_cast<char*>(method));
    PushWord(L, Original, 1);
    lua_setfield(L, -2, "original");
    lua_newtable(L);  // everything else is the common one's
    lua_pushglobaltable(L);
    lua_pushvalue(L, -1);
    lua_setfield(L, -3, "__index");
    lua_setfield(L, -2, "__newindex");
    lua_setmetatable(L, -2);
    // A new text brings a variable of that name that no other function shares.
    luaL_loadstring(L, "");
    lua_insert(L, -2);
    lua_setupvalue(L, -2, 1);
    lua_upvaluejoin(L, -2, i, -1, 1);
    lua_pop(L, 1);
    return;
  }
}

bool CanMake(const Passed& result) {
  return result.Nothing() || result.name == "Routine" || result.pointer || (result.tracked && result.reference) ||
         (result.type && result.type->construct);
}

int Hotfix(lua_State* L) {
  const char* name = luaL_checkstring(L, 1);
  const auto [begin, end] = HooksByName().equal_range(name);
  if (begin == end) luaL_error(L, "there is no method %s", name);
  const bool withdraws = lua_isnoneornil(L, 2);
  if (!withdraws) {
    luaL_checktype(L, 2, LUA_TFUNCTION);
    lua_settop(L, 2);
    BindOriginal(L, begin->second->name);
  }
  for (auto found = begin; found != end; ++found) {
    Hook& hook = *found->second;
    if (!withdraws && !CanMake(MethodOf(hook).signature.result))
      luaL_error(L, "%s can't be replaced: scripts can't make its result", name);
    Withdraw(hook);
    if (!withdraws) hook.patch = new Patch(L, 2);
  }
  return 0;
}

int WaitFor(lua_State* L) {
  ScriptThread* thread = ScriptThread::Of(L);
  if (!thread) luaL_error(L, "only a script's own text and replaced routines can wait");
  thread->seconds = luaL_optnumber(L, 1, 0);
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
int Quit(lua_State* L) {
  Engine::Quit(static_cast<int>(luaL_optinteger(L, 1, 0)));
  return 0;
}

// Exceptions of the client become errors of the script.
template <class Word>
int Translated(lua_State* L, const Word& word) {
  std::string fault;
  try {
    return word(L);
  } catch (const std::exception& caught) {
    fault = caught.what();
  }
  return luaL_error(L, "%s", fault.c_str());
}

int RunWord(lua_State* L) {
  return Translated(L, reinterpret_cast<int (*)(lua_State*)>(lua_touserdata(L, lua_upvalueindex(1))));
}

void* Allocate(void*, void* block, size_t oldSize, size_t newSize) {
  if (!block) oldSize = 0;  // then it tells the kind of object
  if (newSize > oldSize && memory + newSize - oldSize > MemoryLimit) return nullptr;
  void* const moved = newSize ? std::realloc(block, newSize) : (std::free(block), nullptr);
  if (moved || !newSize) memory += newSize - oldSize;
  return moved;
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
  for (const char* word : {"dofile", "loadfile", "load", "collectgarbage", "print"}) {
    lua_pushnil(L);
    lua_setglobal(L, word);
  }
  lua_getglobal(L, "os");
  lua_newtable(L);
  for (const char* word : {"clock", "date", "time"}) {
    lua_getfield(L, -2, word);
    lua_setfield(L, -2, word);
  }
  lua_setglobal(L, "os");
  lua_pop(L, 1);
  const luaL_Reg words[] = {{"hotfix", Hotfix}, {"call", Call}, {"get", Get},  {"set", Set},
                            {"wait", WaitFor},  {"log", Log},   {"quit", Quit}};
  for (const luaL_Reg& word : words) {
    PushWord(L, word.func);
    lua_setglobal(L, word.name);
  }
}

// Null when the text doesn't compile.
std::shared_ptr<ScriptThread> Load(std::string_view text, const std::string& name) {
  std::shared_ptr<ScriptThread> thread;
  Machine::Call("script", [&](lua_State* L) {
    if (luaL_loadbufferx(L, text.data(), text.size(), ("@" + name).c_str(), "t") != LUA_OK) lua_error(L);
    thread = std::make_shared<ScriptThread>(L);
  });
  return thread;
}

Routine RunInTurn(std::vector<std::shared_ptr<ScriptThread>> threads) {
  for (const auto& thread : threads) {
    co_await RunThread(thread);
    if (thread->failed) Engine::Quit(1);
  }
}

const InPhase stop(Phase::Stop, Scripts::Stop);
// What scripts let go of is freed bit by bit, also while none runs.
const InPhase collect(Phase::Draw, [] {
  if (state) lua_gc(state, LUA_GCSTEP, 0);
});

}  // namespace

bool IsTrackedByHooks(std::string_view className) {
  static const std::set<std::string_view> classes = [] {
    std::set<std::string_view> found;
    for (const Hook* hook = firstHook; hook != endOfHooks; ++hook)
      if (hook->tracked) {
        const std::string_view types = hook->types;
        const size_t start = types.find("Types = <") + 9;
        found.insert(types.substr(start, types.find(',', start) - start));
      }
    return found;
  }();
  return classes.contains(className);
}

lua_State* Machine::State() { return state; }
unsigned Machine::Number() { return number; }

bool Machine::IsHere() { return std::this_thread::get_id() == mainThread; }
const Scope& Machine::Lender() { return entry->lent; }

bool Machine::Call(std::string_view place, const std::function<void(lua_State*)>& body) {
  if (!state || !IsHere()) return false;
  const Entry entry(state);
  // Nothing here may need memory: outside a protected call that would end the client.
  lua_pushcfunction(state, [](lua_State* L) {
    const auto& body = *static_cast<const std::function<void(lua_State*)>*>(lua_touserdata(L, 1));
    lua_settop(L, 0);
    return Translated(L, [&](lua_State* L) {
      body(L);
      return 0;
    });
  });
  lua_pushlightuserdata(state, const_cast<void*>(static_cast<const void*>(&body)));
  const bool succeeded = lua_pcall(state, 1, 0, 0) == LUA_OK;
  if (!succeeded) {
    Report(state, place);
    lua_pop(state, 1);
  }
  return succeeded;
}

void PushWord(lua_State* L, int (*word)(lua_State*), int values) {
  lua_pushlightuserdata(L, reinterpret_cast<void*>(word));
  lua_insert(L, -1 - values);
  lua_pushcclosure(L, RunWord, 1 + values);
}

void* Hook::Run(const void* self, void** args) noexcept {
  if (!Machine::IsHere()) return nullptr;
  if (passing == this) {
    passing = nullptr;
    return nullptr;
  }
  const Method& method = MethodOf(*this);
  const std::vector<Passed>& parameters = method.signature.parameters;
  const Passed& result = method.signature.result;
  const bool isRoutine = result.name == "Routine";
  Kept& kept = results[nextResult++ % results.size()];
  kept.clear();
  // What a patch that fails returns.
  if (result.pointer)
    kept.push_back(std::make_shared<void*>(nullptr));
  else if (result.type && !isRoutine)
    kept.push_back(MakeValue(*result.type));
  void* made = kept.empty() ? nullptr : kept.back().get();

  Machine::Call(name, [&](lua_State* L) {
    patch->function.Push(L);
    if (!method.IsStatic()) Push(L, method.self, const_cast<void*>(self));
    for (size_t i = 0; i < parameters.size(); ++i) Push(L, parameters[i], args[i]);
    if (isRoutine) {
      kept.push_back(std::make_shared<Routine>(RunThread(std::make_shared<ScriptThread>(L))));
      made = kept.back().get();
      return;
    }
    lua_call(L, lua_gettop(L) - 1, LUA_MULTRET);
    int index = 1;
    if (!result.Nothing()) made = Take(L, index++, result, kept);
    for (size_t i = 0; i < parameters.size(); ++i)
      if (parameters[i].GivesBack() && !lua_isnoneornil(L, index)) Take(L, index++, *parameters[i].type, args[i]);
  });
  return result.Nothing() ? this : made;
}

void Scripts::Start() {
  if (state) return;
  mainThread = std::this_thread::get_id();
  ++number;
  memory = 0;
  state = lua_newstate(Allocate, nullptr);
  *static_cast<void**>(lua_getextraspace(state)) = nullptr;
  texts = new Scope;
  Machine::Call("scripts", [](lua_State* L) {
    AddHandles(L);
    AddWords(L);
    AddNodeWords(L);
  });
}

void Scripts::Stop() {
  if (!state) return;
  for (Hook* hook = firstHook; hook != endOfHooks; ++hook) Withdraw(*hook);
  // A script may be what ends the scripts.
  if (entry) return OnMainThread(Stop);
  delete std::exchange(texts, nullptr);
  results = {};
  lua_close(std::exchange(state, nullptr));
}

bool Scripts::Run(std::string_view text, const std::string& name) {
  Start();
  const std::shared_ptr<ScriptThread> thread = Load(text, name);
  if (thread) StartRoutine(*texts, RunThread(thread));
  return thread && !thread->failed;
}

bool Scripts::RunFolder(const std::string& folder) {
  Start();
  std::vector<std::shared_ptr<ScriptThread>> threads;
  for (const std::string& name : Files::List(folder)) {
    if (!name.ends_with(".lua")) continue;
    threads.push_back(Load(Files::ReadText(folder + "/" + name).value_or(""), name));
    if (!threads.back()) return false;
  }
  if (threads.empty()) {
    LogError("there are no scripts in {}", folder);
    return false;
  }
  StartRoutine(*texts, RunInTurn(std::move(threads)));
  return true;
}
