// The Lua environment that all scripts share.
#pragma once

#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>

#include "engine/scene/routine.h"
#include "engine/script/values.h"

class Scope;
struct Hook;
struct lua_State;

class Machine {
 public:
  static void Start();
  static void Stop();
  static lua_State* State();  // null before the first script and after the last
  static unsigned Number();   // counts up with each environment
  static bool IsHere();       // on the thread that scripts run on
  static bool IsBusy();       // inside a call
  // Runs `body` on the environment's stack. What fails in it is logged with the place and ends only it; then this is
  // false.
  static bool Call(std::string_view place, const std::function<void(lua_State*)>& body);
  // So many steps of a script's own were done outside of the language; fails it when that was too much.
  static void Count(lua_State* L, int64_t steps);
  static const Scope& Host();  // ends with the environment
  // Ends with the innermost call or, in a text that waits, with the next wait.
  static const std::shared_ptr<Scope>& Lender();
};

// A script's text or a replaced routine: it runs on a stack of its own and may wait.
struct ScriptThread {
  // Takes the function and its arguments, which are all there is on the stack.
  explicit ScriptThread(lua_State* from);
  // Null for calls that can't wait.
  static ScriptThread* Of(lua_State* L);

  lua_State* L;
  LuaFunction anchor;             // keeps the stack
  std::shared_ptr<Scope> lender;  // of its arguments
  // What it waits for: a routine that becomes a part of its own, or anything else.
  std::unique_ptr<Routine> routine;
  Wait wait;
  Hook* passing = nullptr;  // is to let this routine through to the method itself
  std::string fault;        // of the routine
  bool failed = false;
};
Routine RunThread(std::shared_ptr<ScriptThread> thread);

// Puts a word for scripts on the stack. Exceptions of the client become errors of the script. The word finds the
// `values` that it takes from the stack as its upvalues from 2 on.
void PushWord(lua_State* L, int (*word)(lua_State*), int values = 0);

// hotfix, original, call.
void AddMethodWords(lua_State* L);
void WithdrawPatches();
// The next call of this method goes to the method itself; null for none.
void LetThrough(Hook* hook);
std::span<Hook> AllHooks();
std::vector<std::string> TypesOf(const Hook& hook);  // of the class, the result and each parameter
// find, shot, waitfor, and what nodes can do.
void AddNodeWords(lua_State* L);
