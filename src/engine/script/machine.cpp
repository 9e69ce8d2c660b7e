#include "engine/script/machine.h"

#include <lua.hpp>

#include "engine/base/event.h"
#include "engine/base/guard.h"
#include "engine/script/hook.h"

namespace {

// One call from the client may run this many instructions, all that it calls included. Then it fails.
constexpr int InstructionLimit = 50'000'000, CountingStep = 10'000;
constexpr size_t MemoryLimit = size_t{512} << 20;

lua_State* state;
unsigned number;
size_t memory;
std::thread::id home;
const class Entry* entry;  // the innermost call from the client
int64_t instructions;      // since the outermost one
std::unique_ptr<Scope> host;

// Logs the error on top of the stack; the same one in every frame is told at growing distances.
void Report(lua_State* L, std::string_view place) {
  const char* fault = lua_type(L, -1) == LUA_TSTRING ? lua_tostring(L, -1) : "failed without a message";
  Guarded(place, [&] { throw std::runtime_error(fault); });
}

void CountInstructions(lua_State* L, lua_Debug* after) {
  if (after) instructions += CountingStep;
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
  const std::shared_ptr<Scope> lender = std::make_shared<Scope>();

 private:
  const Entry* outer;
};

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

}  // namespace

ScriptThread::ScriptThread(lua_State* from) : L(lua_newthread(from)), anchor(from, -1) {
  lua_pop(from, 1);
  *static_cast<ScriptThread**>(lua_getextraspace(L)) = this;
  lua_xmove(from, L, lua_gettop(from));
}

ScriptThread* ScriptThread::Of(lua_State* L) {
  return lua_isyieldable(L) ? *static_cast<ScriptThread**>(lua_getextraspace(L)) : nullptr;
}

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
        LetThrough(thread->passing);
        co_await std::move(*routine);
      } catch (const std::exception& fault) {
        thread->fault = fault.what();
      }
    } else {
      co_await std::move(thread->wait);
    }
  }
}

lua_State* Machine::State() { return state; }
unsigned Machine::Number() { return number; }
bool Machine::IsHere() { return std::this_thread::get_id() == home; }
bool Machine::IsBusy() { return entry != nullptr; }
void Machine::Count(lua_State* L, int64_t steps) {
  instructions += steps;
  CountInstructions(L, nullptr);
}
const Scope& Machine::Host() { return *host; }
const std::shared_ptr<Scope>& Machine::Lender() { return entry->lender; }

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

void Machine::Start() {
  home = std::this_thread::get_id();
  ++number;
  memory = 0;
  state = lua_newstate(Allocate, nullptr);
  *static_cast<void**>(lua_getextraspace(state)) = nullptr;
  host = std::make_unique<Scope>();
}

void Machine::Stop() {
  host = nullptr;
  lua_close(std::exchange(state, nullptr));
}
