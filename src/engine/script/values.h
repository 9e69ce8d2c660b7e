// Values between C++ and Lua. Types are known by their names, as the compiler writes them, so that no method costs
// code of its own.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/fields.h"

struct lua_State;

// A parameter or a result as C++ declares it.
struct Passed {
  explicit Passed(std::string_view declared);
  bool Nothing() const { return name == "void" && !pointer; }
  // A reference through which a method gives something back that scripts hold as a value.
  bool GivesBack() const;

  std::string name;            // without const, & and *
  const Type* type = nullptr;  // null: scripts can only hold it and pass it on
  bool constant = false, reference = false, pointer = false;
  bool tracked = false;  // a Ref can hold it
};

struct Signature {
  Passed result;
  std::vector<Passed> parameters;
};
// Pieces between top-level commas: "int, std::map<int, int>" has two.
std::vector<std::string_view> SplitTypes(std::string_view list);

// What a call keeps alive until it is over.
using Kept = std::vector<std::shared_ptr<void>>;
std::shared_ptr<void> MakeValue(const Type& type);

// Puts a value on the Lua stack. What no Ref can hold is lent for the present call; then its copy takes its place,
// unless the method may have changed it.
void Push(lua_State* L, const Passed& what, void* value);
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

// Defined with the hooks: whether one of them belongs to a class of that name that a Ref can hold.
bool IsTrackedByHooks(std::string_view className);
