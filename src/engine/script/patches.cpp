// How patches take the place of methods, and how scripts call them.
#include <lua.hpp>

#include "engine/base/text.h"
#include "engine/scene/component.h"
#include "engine/script/hook.h"
#include "engine/script/machine.h"

// What stands in a method's place: for all objects, or for those of classes that inherit it.
class Patch {
 public:
  const LuaFunction* For(const Hook& hook, const void* self) const {
    const LuaFunction* found = nullptr;
    if (hook.tracked && !heirs.empty())
      VisitClasses(*AsTracked(const_cast<void*>(self)), [&](const std::string& name, void*) {
        const auto heir = heirs.find(name);
        if (heir != heirs.end()) found = heir->second.get();
        return found != nullptr;
      });
    return found ? found : all.get();
  }

  std::unique_ptr<LuaFunction> all;
  std::map<std::string, std::unique_ptr<LuaFunction>> heirs;  // by class
};

// The linker knows where the section begins and ends, if the program has one.
extern Hook firstHook[] __asm__("__start_hooks") __attribute__((weak));
extern Hook endOfHooks[] __asm__("__stop_hooks") __attribute__((weak));
// Pairs of a class and one of its bases, as the build found them; null ends them. In a method's place: it hides a
// base's.
extern const char* const classBases[] __attribute__((weak));
std::span<Hook> AllHooks() { return {firstHook, endOfHooks}; }

std::vector<std::string> TypesOf(const Hook& hook) {
  // "... [Types = <BuyUI, void, int>]"
  const std::string text = WithoutHidden(hook.types);
  const size_t start = text.find("Types = <") + 9;
  const std::vector<std::string_view> types = SplitTypes(std::string_view(text).substr(start, text.rfind('>') - start));
  return {types.begin(), types.end()};
}

namespace {

Hook* passing;  // its next call goes to the method itself
// Results of patches live on for a while: a method may return a reference to one.
std::array<Kept, 64> results;
size_t nextResult;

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
    const std::vector<std::string> types = TypesOf(hook);
    Signature signature{Passed(types[1]), {}};
    for (size_t i = 2; i < types.size(); ++i) signature.parameters.emplace_back(types[i]);
    method.reset(new Method{const_cast<Hook*>(&hook), Passed(types[0] + " &"), std::move(signature)});
  }
  return *method;
}

const std::multimap<std::string_view, Hook*>& HooksByName() {
  static const std::multimap<std::string_view, Hook*> hooks = [] {
    std::multimap<std::string_view, Hook*> found;
    for (Hook& hook : AllHooks()) found.emplace(hook.name, &hook);
    return found;
  }();
  return hooks;
}

const std::multimap<std::string_view, std::string_view>& Bases() {
  static const std::multimap<std::string_view, std::string_view> bases = [] {
    std::multimap<std::string_view, std::string_view> found;
    for (const char* const* pair = classBases; pair && *pair; pair += 2) found.emplace(pair[0], pair[1]);
    return found;
  }();
  return bases;
}

struct Found {
  std::vector<Hook*> hooks;  // all of the name
  std::string heir;          // the class that a script named, when these are a base's
};

// A class has its own methods, or else those of its bases.
Found FindMethods(std::string_view name) {
  Found found;
  const auto [begin, end] = HooksByName().equal_range(name);
  for (auto hook = begin; hook != end; ++hook) found.hooks.push_back(hook->second);
  const size_t dot = name.rfind('.');
  if (!found.hooks.empty() || dot == std::string_view::npos || Bases().contains(name)) return found;
  const auto [first, last] = Bases().equal_range(name.substr(0, dot));
  for (auto base = first; base != last && found.hooks.empty(); ++base)
    found = FindMethods(std::string(base->second).append(name.substr(dot)));
  found.heir = Replace(std::string(name.substr(0, dot)), ".", "::");
  return found;
}

Found NeedMethods(lua_State* L, const char* name) {
  Found found = FindMethods(name);
  if (found.hooks.empty()) luaL_error(L, "there is no method %s", name);
  return found;
}

void Withdraw(Hook& hook) { delete std::exchange(hook.patch, nullptr); }

struct Result {
  lua_State* L;
  const Passed* type;
  std::unique_ptr<Routine> routine;
};

void TakeResult(void* context, void* value, void (*free)(void*)) {
  auto& result = *static_cast<Result*>(context);
  const std::shared_ptr<void> owner = free ? std::shared_ptr<void>(value, free) : nullptr;
  if (result.type->name == "Routine") {
    result.routine = std::make_unique<Routine>(std::move(*static_cast<Routine*>(value)));
    return;
  }
  Push(result.L, *result.type, value, owner);
}

int AfterRoutine(lua_State* L, int, lua_KContext) {
  const std::string fault = std::exchange(ScriptThread::Of(L)->fault, {});
  return fault.empty() ? 0 : luaL_error(L, "%s", fault.c_str());
}

// Runs what a method made. The original of a replaced routine becomes a part of it. Any other starts on its object, and
// is waited for where the script can wait.
int RunRoutine(lua_State* L, Routine routine, Tracked* host, bool isOriginal, Hook* later) {
  ScriptThread* thread = ScriptThread::Of(L);
  if (thread && isOriginal) {
    thread->routine = std::make_unique<Routine>(std::move(routine));
    thread->passing = later;
    return lua_yieldk(L, 0, 0, AfterRoutine);
  }
  LetThrough(later);
  auto* component = dynamic_cast<Component*>(host);
  const Running running = component ? component->Run(std::move(routine)) : StartRoutine(*host, std::move(routine));
  LetThrough(nullptr);
  if (!thread || running.Done()) return 0;
  thread->wait = Until([running] { return running.Done(); });
  return lua_yield(L, 0);
}

// Calls a method with the arguments from `first` on.
int CallMethod(lua_State* L, const Method& method, int first, bool isOriginal) {
  Kept kept;
  const int object = first;
  void* self = method.IsStatic() ? nullptr : TakeObject(L, first++, method.self.name);
  const std::vector<Passed>& parameters = method.signature.parameters;
  lua_settop(L, std::min(lua_gettop(L), first - 1 + static_cast<int>(parameters.size())));  // the rest serves nobody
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
    if (isOriginal) passing = method.hook;
    method.hook->call(self, args.data(), TakeResult, &result);
    later = passing;
  }
  if (result.routine) {
    Tracked* host = self ? TakeTracked(L, object) : const_cast<Scope*>(&Machine::Host());
    return RunRoutine(L, std::move(*result.routine), host, isOriginal, later);
  }
  for (size_t i = 0; i < args.size(); ++i)
    if (parameters[i].GivesBack()) Push(L, *parameters[i].type, args[i]);
  return lua_gettop(L) - before;
}

// Of the methods of a name the one with the fewest parameters that takes all arguments from `first` on, or else the
// one that takes the most.
int CallByName(lua_State* L, const char* name, int first, bool isOriginal) {
  const Method* best = nullptr;
  for (const Hook* hook : NeedMethods(L, name).hooks) {
    const Method& method = MethodOf(*hook);
    const size_t given = static_cast<size_t>(lua_gettop(L) - first + (method.IsStatic() ? 1 : 0));
    const size_t count = method.signature.parameters.size(), least = best ? best->signature.parameters.size() : 0;
    if (!best || (least < given ? count > least : count >= given && count < least)) best = &method;
  }
  return CallMethod(L, *best, first, isOriginal);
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

int Hotfix(lua_State* L) {
  const Found found = NeedMethods(L, luaL_checkstring(L, 1));
  const bool withdraws = lua_isnoneornil(L, 2);
  if (!withdraws) {
    luaL_checktype(L, 2, LUA_TFUNCTION);
    lua_settop(L, 2);
    BindOriginal(L, found.hooks[0]->name);
  }
  for (Hook* hook : found.hooks) {
    if (!hook->patch) hook->patch = new Patch;
    Patch& patch = *hook->patch;
    // Of an object without a place in the scene, nothing tells the class.
    std::unique_ptr<LuaFunction>& place = hook->tracked && !found.heir.empty() ? patch.heirs[found.heir] : patch.all;
    place = withdraws ? nullptr : std::make_unique<LuaFunction>(L, 2);
    if (withdraws) patch.heirs.erase(found.heir);
    if (!patch.all && patch.heirs.empty()) Withdraw(*hook);
  }
  return 0;
}

}  // namespace

void LetThrough(Hook* hook) { passing = hook; }

void* Hook::Run(const void* self, void** args) noexcept {
  if (!Machine::IsHere()) return nullptr;
  if (passing == this) {
    passing = nullptr;
    return nullptr;
  }
  const LuaFunction* const function = patch->For(*this, self);
  if (!function) return nullptr;
  const Method& method = MethodOf(*this);
  const std::vector<Passed>& parameters = method.signature.parameters;
  const Passed& result = method.signature.result;
  const bool isRoutine = result.name == "Routine";
  Kept kept;
  // What a patch that fails returns. Where scripts can't make that, the method itself runs.
  if (result.pointer)
    kept.push_back(std::make_shared<void*>(nullptr));
  else if (result.type && !isRoutine)
    kept.push_back(MakeValue(*result.type));
  void* made = kept.empty() ? nullptr : kept.back().get();

  Machine::Call(name, [&](lua_State* L) {
    function->Push(L);
    if (!method.IsStatic()) Push(L, method.self, const_cast<void*>(self));
    for (size_t i = 0; i < parameters.size(); ++i) Push(L, parameters[i], args[i]);
    if (isRoutine) {
      const auto thread = std::make_shared<ScriptThread>(L);
      if (isCoroutine) thread->lender = Machine::Lender();
      kept.push_back(std::make_shared<Routine>(RunThread(thread)));
      made = kept.back().get();
      return;
    }
    lua_call(L, lua_gettop(L) - 1, LUA_MULTRET);
    int index = 1;
    if (!result.Nothing()) made = Take(L, index++, result, kept);
    for (size_t i = 0; i < parameters.size(); ++i)
      if (parameters[i].GivesBack() && !lua_isnoneornil(L, index)) Take(L, index++, *parameters[i].type, args[i]);
  });
  results[nextResult++ % results.size()] = std::move(kept);
  return result.Nothing() ? this : made;
}

void AddMethodWords(lua_State* L) {
  PushWord(L, Hotfix);
  lua_setglobal(L, "hotfix");
  PushWord(L, Call);
  lua_setglobal(L, "call");
}

void WithdrawPatches() {
  for (Hook& hook : AllHooks()) Withdraw(hook);
  if (!Machine::IsBusy()) results = {};
}
