// The Lua environment that all scripts share.
#pragma once

#include <functional>
#include <string_view>

class Scope;
struct lua_State;

class Machine {
 public:
  static lua_State* State();  // null before the first script and after the last
  static unsigned Number();   // counts up with each environment
  static bool IsHere();       // on the thread that scripts run on
  // Runs `body` on the environment's stack. What fails in it is logged with the place and ends only it; then this is
  // false.
  static bool Call(std::string_view place, const std::function<void(lua_State*)>& body);
  // Ends with the innermost call or, in a text that waits, with the next wait.
  static const Scope& Lender();
};

// Puts a word for scripts on the stack. Exceptions of the client become errors of the script. The word finds the
// `values` that it takes from the stack as its upvalues from 2 on.
void PushWord(lua_State* L, int (*word)(lua_State*), int values = 0);

// find, shot, waitfor, and what nodes can do.
void AddNodeWords(lua_State* L);
