// Values between C++ and Lua.
#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/script/types.h"

struct lua_State;

// What a call keeps alive until it is over.
using Kept = std::vector<std::shared_ptr<void>>;

// Puts a value on the Lua stack. What no Ref can hold is lent for the present call; then its copy takes its place,
// unless the method may have changed it. What comes with an owner is the script's.
void Push(lua_State* L, const Passed& what, void* value, const std::shared_ptr<void>& owner = nullptr);
void Push(lua_State* L, const Type& type, const void* value);
void PushObject(lua_State* L, Tracked* object);  // nil for null
// The address of an argument for C++. A missing one is made from nothing. Fails with a Lua error.
void* Take(lua_State* L, int index, const Passed& what, Kept& kept);
void Take(lua_State* L, int index, const Type& type, void* value);

// The object behind a handle, as what its class declares; a node stands for its components, too.
void* TakeObject(lua_State* L, int index, std::string_view className);
Tracked* TakeTracked(lua_State* L, int index);

// Scripts read and write what FIELDS names.
void PushField(lua_State* L, int object, std::string_view field);
void SetField(lua_State* L, int object, std::string_view field, int value);

// Kept by C++ beyond the call that brought it.
class LuaFunction {
 public:
  LuaFunction(lua_State* L, int index);
  ~LuaFunction();
  LuaFunction(const LuaFunction&) = delete;
  bool IsAlive() const;  // false once its environment has ended
  void Push(lua_State* L) const;

 private:
  int reference;
  unsigned machine;
};

void AddHandles(lua_State* L);
// What scripts can call on a handle: the table on top of the stack, which stays there.
void SetHandleMethods(lua_State* L);
