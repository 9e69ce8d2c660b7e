/*
 * Carries values between C++ memory and the Lua stack, choosing the conversion by the Kind of a
 * type and, for Kind::Other, by its name. Push turns plain values into Lua values and lists into
 * tables, while objects, assets and structs cross as Handle userdata. Take goes the other way and
 * writes into memory that already holds a constructed value. The overloads with a Passed deal with
 * pointers, references and lifetime, then hand plain types to the overloads with a Type. Errors
 * leave through luaL_error, so nothing after a failed check runs. AddHandles has to run before the
 * first handle is pushed, since that is what registers the metatable.
 */
#include "engine/script/values.h"

#include <lua.hpp>

#include "engine/base/json.h"
#include "engine/base/text.h"
#include "engine/scene/component.h"
#include "engine/script/machine.h"

namespace {

// Handles

constexpr const char* HandleName = "object";

// What a script holds of an object: never the object itself.
struct Handle {
  // An empty className marks the address as a Tracked; otherwise className says what the address
  // points at.
  void* address = nullptr;  // as `className`, or as Tracked
  std::string className;    // of what no Ref can hold
  LifeMark life;
  std::shared_ptr<void> owner;  // an asset, or the copy that is left after the life
  bool IsTracked() const { return className.empty(); }
};

// The Handle is built in place in memory that Lua owns, since its string and shared_ptr need real
// constructors. The metatable comes after that, so __gc can't meet an unbuilt Handle.
void PushHandle(lua_State* L, Handle handle) {
  new (lua_newuserdatauv(L, sizeof(Handle), 0)) Handle(std::move(handle));
  luaL_setmetatable(L, HandleName);
}

// The reference points into the userdata, so it holds only while Lua still keeps that handle, for
// example on the stack.
Handle& TakeHandle(lua_State* L, int index) {
  auto* handle = static_cast<Handle*>(luaL_testudata(L, index, HandleName));
  if (!handle) luaL_error(L, "object expected, got %s", luaL_typename(L, index));
  // A struct lent for a call is read where it lies until the lender's life is over. From then on
  // the handle moves over to its own copy, if it has one; without a copy the script gets an error.
  if (handle->life.Over()) {
    if (!handle->owner) luaL_error(L, "the object is gone");
    handle->address = handle->owner.get();
    handle->life = {};
  }
  return *handle;
}

// Raises no error for a dead object, so error messages and __tostring can use it. Tracked handles
// have no owner, so the first line catches the ended ones before their address is touched.
std::string Describe(const Handle& handle) {
  if (handle.life.Over() && !handle.owner) return "an object that is gone";
  if (!handle.IsTracked()) return handle.className;
  Tracked& object = *static_cast<Tracked*>(handle.address);
  std::string text = ClassName(object);
  if (const auto* node = dynamic_cast<SceneObject*>(&object)) text += " \"" + node->Name() + "\"";
  if (const auto* component = dynamic_cast<Component*>(&object)) text += " \"" + component->Name() + "\"";
  return text;
}

// The floats of a kind by the names that scripts have for them.
std::string_view PartNames(Kind kind) {
  // The letters stand in the order of the floats in memory, because Push and Take move a float
  // pointer on by one for each letter.
  switch (kind) {
    case Kind::Vec2:
      return "xy";
    case Kind::Vec3:
      return "xyz";
    case Kind::Vec4:
    case Kind::Quat:
      return "xyzw";
    case Kind::Colour:
      return "rgba";
    default:
      return {};
  }
}

// Json

void PushJson(lua_State* L, const Json& json) {
  // Each level of nesting leaves its table, and perhaps a key, on the stack while the inner value
  // is pushed, so every level asks for its own room.
  luaL_checkstack(L, 4, "too deep");
  if (json.IsNull()) {
    lua_pushnil(L);
  } else if (json.IsBool()) {
    lua_pushboolean(L, json.Bool());
  } else if (json.IsText()) {
    const std::string text = json.String();
    lua_pushlstring(L, text.data(), text.size());
  } else if (json.IsArray() || json.IsObject()) {
    lua_newtable(L);
    lua_Integer number = 0;
    for (const Json& item : json) {
      PushJson(L, item);
      // The number goes up for a null item too, so later items keep their places: [1, null, 3]
      // fills 1 and 3 and leaves 2 nil.
      lua_rawseti(L, -2, ++number);
    }
    for (const auto& [key, member] : json.Members()) {
      lua_pushlstring(L, key.data(), key.size());
      PushJson(L, member);
      // Setting nil stores nothing, so a member that is null is simply absent from the table.
      lua_rawset(L, -3);
    }
  } else if (static_cast<double>(json.Long()) == json.Number()) {
    // A number that survives the way through Long becomes a Lua integer: 3.0 arrives as 3, while
    // 2.5 stays a float.
    lua_pushinteger(L, json.Long());
  } else {
    lua_pushnumber(L, json.Number());
  }
}

Json TakeJson(lua_State* L, int index, int depth = 0) {
  switch (lua_type(L, index)) {
    case LUA_TNIL:
    case LUA_TNONE:
      return {};
    case LUA_TBOOLEAN:
      return static_cast<bool>(lua_toboolean(L, index));
    case LUA_TNUMBER:
      // Integers go separately, as a double would round those beyond 2^53.
      if (lua_isinteger(L, index)) return static_cast<int64_t>(lua_tointeger(L, index));
      return lua_tonumber(L, index);
    case LUA_TSTRING:
      // The length comes from Lua, so a text with zero bytes inside isn't cut short.
      return std::string(lua_tostring(L, index), lua_rawlen(L, index));
    case LUA_TTABLE:
      break;
    default:
      luaL_error(L, "a %s can't be sent", luaL_typename(L, index));
  }
  // The outermost table has depth 0, so 51 nested tables pass and the next one fails. This also
  // ends a table that contains itself.
  if (depth > 50) luaL_error(L, "the table is too deep");
  // A negative index counts from the top and would point elsewhere after the first push.
  index = lua_absindex(L, index);
  luaL_checkstack(L, 4, "too deep");
  // Any length above zero makes the table a list, and its other keys are dropped: {1, 2, x = 3}
  // becomes [1, 2]. An empty table becomes an empty object.
  if (const lua_Unsigned count = lua_rawlen(L, index)) {
    Json list{Json::Array()};
    for (lua_Unsigned i = 1; i <= count; ++i) {
      lua_rawgeti(L, index, static_cast<lua_Integer>(i));
      list.Add(TakeJson(L, -1, depth + 1));
      lua_pop(L, 1);
    }
    return list;
  }
  // Tables have no order; keys by the alphabet make the same text each time.
  std::map<std::string, Json> members;
  for (lua_pushnil(L); lua_next(L, index); lua_pop(L, 1)) {
    // lua_tostring turns a number into a text in place, which would confuse lua_next, so it gets a
    // copy of the key. The value is then at -2. Keys that have no text, such as booleans, end up
    // under "".
    lua_pushvalue(L, -2);
    members[lua_tostring(L, -1) ? lua_tostring(L, -1) : ""] = TakeJson(L, -2, depth + 1);
    lua_pop(L, 1);
  }
  Json object{Json::Object()};
  for (auto& [key, member] : members) object.Set(key, std::move(member));
  return object;
}

// Functions

struct Callback {
  AnyFunction function;
  const Signature* signature;
};

// A function of the client that a script calls.
int RunCallback(lua_State* L) {
  // The handle that PushFunction made comes as the second upvalue, and the Callback lives as long
  // as that handle does.
  const auto& callback = *static_cast<Callback*>(TakeHandle(L, lua_upvalueindex(2)).address);
  const std::vector<Passed>& parameters = callback.signature->parameters;
  Kept kept;
  char none = 0;
  // AnyFunction takes five references whatever the signature says. With two parameters, args[2] to
  // args[4] stay at `none`.
  char* args[MaxParameters] = {&none, &none, &none, &none, &none};
  for (size_t i = 0; i < parameters.size(); ++i)
    args[i] = static_cast<char*>(Take(L, static_cast<int>(i) + 1, parameters[i], kept));
  // `kept` owns the converted arguments and must outlive this call.
  const int64_t result = callback.function(*args[0], *args[1], *args[2], *args[3], *args[4]);
  if (callback.signature->result.Nothing()) return 0;
  // The result is read from the address of the integer as the type that the signature names.
  Push(L, *callback.signature->result.type, &result);
  return 1;
}

void PushFunction(lua_State* L, const Type& type, const AnyFunction& function) {
  if (!function) return lua_pushnil(L);
  // The function is copied, so the script may keep it longer than the C++ side does. Inner cuts
  // the signature out of the name: "std::function<void (int)>" gives "void (int)".
  const auto callback = std::make_shared<Callback>(Callback{function, SignatureOf(Inner(type.name))});
  PushHandle(L, {callback.get(), std::string(type.name), {}, callback});
  PushWord(L, RunCallback, 1);
}

AnyFunction TakeFunction(lua_State* L, int index, const Type& type) {
  if (lua_isnoneornil(L, index)) return {};
  luaL_checktype(L, index, LUA_TFUNCTION);
  // A std::function must be copyable and a LuaFunction isn't, so the copies share one through a
  // shared_ptr. The registry entry goes with the last copy.
  return [function = std::make_shared<LuaFunction>(L, index), signature = SignatureOf(Inner(type.name))](
             char& a, char& b, char& c, char& d, char& e) {
    char* args[] = {&a, &b, &c, &d, &e};
    // Stays zero when the environment of the script has ended, so the C++ caller still gets a
    // result.
    int64_t result = 0;
    if (function->IsAlive())
      Machine::Call("callback", [&](lua_State* L) {
        function->Push(L);
        for (size_t i = 0; i < signature->parameters.size(); ++i) Push(L, signature->parameters[i], args[i]);
        const bool nothing = signature->result.Nothing();
        // Only as many arguments as the signature has were pushed; the rest of the five references
        // are ignored.
        lua_call(L, static_cast<int>(signature->parameters.size()), nothing ? 0 : 1);
        if (!nothing) Take(L, -1, *signature->result.type, &result);
      });
    return result;
  };
}

}  // namespace

// To Lua

void Push(lua_State* L, const Passed& what, void* value, const std::shared_ptr<void>& owner) {
  luaL_checkstack(L, 4, "too many arguments");
  // `value` is the address of the argument. When the argument is itself a pointer, one more step
  // leads to the object, and null there becomes nil.
  void* at = what.pointer ? *static_cast<void**>(value) : value;
  const bool isStruct = what.type && what.type->kind == Kind::Struct;
  if (!at) return lua_pushnil(L);
  if (what.pointer && what.name == "char") {
    lua_pushstring(L, static_cast<const char*>(at));
  } else if (what.tracked) {
    PushObject(L, AsTracked(at));
  } else if (what.type && !isStruct) {
    // Everything known but structs is converted on the spot, so the script's value has no tie to
    // the argument.
    Push(L, *what.type, at);
  } else if (owner && !what.pointer) {
    // The owner keeps the value alive, so the handle needs neither a lender nor a copy.
    PushHandle(L, {at, what.name, {}, owner});
  } else {
    // A struct passed as const T& or by value gets a copy now, which the handle falls back on
    // after the call. For T& or T* there is none, and the handle fails once the call is over, as
    // it does when the type can't be copied.
    const bool mayChange = (what.reference || what.pointer) && !what.constant;
    PushHandle(L, {at, what.name, *Machine::Lender(), isStruct && !mayChange ? CopyValue(*what.type, at) : nullptr});
  }
}

void PushObject(lua_State* L, Tracked* object) {
  // The handle takes the object's life mark but no ownership: a script that holds it doesn't keep
  // the object alive.
  if (object)
    PushHandle(L, {object, {}, *object, nullptr});
  else
    lua_pushnil(L);
}

// For lists without the layout of AnyList. Items are taken by value because a std::vector<bool>
// has no bool to refer to.
static void PushList(lua_State* L, const auto& list, auto push) {
  lua_newtable(L);
  lua_Integer number = 0;
  for (const auto item : list) {
    push(L, item);
    lua_rawseti(L, -2, ++number);
  }
}

void Push(lua_State* L, const Type& type, const void* value) {
  luaL_checkstack(L, 4, "too deep");
  switch (type.kind) {
    case Kind::Bool:
    case Kind::Int:
    case Kind::Unsigned:
    case Kind::Enum:
    case Kind::Text:
      return PushJson(L, ToJson(type, value));
    case Kind::Float:
      // Floats go directly, and the size tells a double from a float.
      return lua_pushnumber(L, type.size == 8 ? *static_cast<const double*>(value) : *static_cast<const float*>(value));
    case Kind::Vec2:
    case Kind::Vec3:
    case Kind::Vec4:
    case Kind::Quat:
    case Kind::Colour: {
      lua_newtable(L);
      const float* part = static_cast<const float*>(value);
      // A Vec2 of 1 and 2 becomes {x = 1, y = 2}. The table is a copy: changing it leaves the C++
      // value as it was.
      for (const char& name : PartNames(type.kind)) {
        lua_pushlstring(L, &name, 1);
        lua_pushnumber(L, *part++);
        lua_rawset(L, -3);
      }
      return;
    }
    case Kind::Rectangle:
      lua_newtable(L);
      Push(L, TypeOf<Vec2>(), &static_cast<const Rectangle*>(value)->min);
      lua_setfield(L, -2, "min");
      Push(L, TypeOf<Vec2>(), &static_cast<const Rectangle*>(value)->max);
      return lua_setfield(L, -2, "max");
    case Kind::Reference: {
      // What the Ref points at is of its own class; its life tells whether it is there.
      void* target = static_cast<const AnyReference*>(value)->Get();
      return PushObject(L, target ? AsTracked(target) : nullptr);
    }
    case Kind::Asset: {
      const AnyAsset& asset = *static_cast<const AnyAsset*>(value);
      if (!asset) return lua_pushnil(L);
      // The handle shares ownership, so the asset stays while a script holds it. Passed strips
      // const from the name just as Take does, so both compare the same text.
      return PushHandle(L, {asset.get(), Passed(Inner(type.name)).name, {}, asset});
    }
    case Kind::List: {
      lua_newtable(L);
      const AnyList& list = *static_cast<const AnyList*>(value);
      const Type& item = ItemType(type);
      lua_Integer number = 0;
      // The element type is unknown here, so the loop walks bytes in steps of the item's size.
      for (const char* at = list.begin; at != list.end; at += item.size) {
        Push(L, item, at);
        lua_rawseti(L, -2, ++number);
      }
      return;
    }
    case Kind::Struct: {
      // The script gets a struct of its own, and what it changes there doesn't reach the original.
      const std::shared_ptr<void> copy = CopyValue(type, value);
      if (!copy) luaL_error(L, "scripts can't copy a %s", std::string(type.name).c_str());
      return PushHandle(L, {copy.get(), std::string(type.name), {}, copy});
    }
    case Kind::Other:
      break;
  }
  if (type.name == TypeOf<Json>().name) return PushJson(L, *static_cast<const Json*>(value));
  if (type.name == TypeOf<std::string_view>().name) {
    const auto& text = *static_cast<const std::string_view*>(value);
    lua_pushlstring(L, text.data(), text.size());
    return;
  }
  if (type.name == TypeOf<Flags>().name) return PushList(L, *static_cast<const Flags*>(value), lua_pushboolean);
  if (type.name == TypeOf<ByteView>().name) return PushList(L, *static_cast<const ByteView*>(value), lua_pushinteger);
  const Type* known = FindType(type.name);
  if (!known) luaL_error(L, "scripts don't know %s", std::string(type.name).c_str());
  // The type at hand may be known by no more than its name, while FindType has the full
  // description. Going on only when that is not Other keeps this from calling itself forever.
  if (known->kind != Kind::Other) return Push(L, *known, value);
  // The item lies at the start of an optional, so `value` serves as the address of both. The
  // const_cast is needed for the signature of IsThere; the flag is just read.
  if (IsOptional(type)) {
    if (!IsThere(type, const_cast<void*>(value))) return lua_pushnil(L);
    return Push(L, *FindType(Inner(type.name)), value);
  }
  // Whatever gets this far is read as a std::function, so a new type of Kind::Other needs its own
  // branch above.
  PushFunction(L, *known, *static_cast<const AnyFunction*>(value));
}

// From Lua

void* Take(lua_State* L, int index, const Passed& what, Kept& kept) {
  // Each value gets its own place on the heap, so its address stays the same when `kept` grows.
  const auto keep = [&]<class T>(T value) {
    kept.push_back(std::make_shared<T>(std::move(value)));
    return kept.back().get();
  };
  const bool isHandle = luaL_testudata(L, index, HandleName) != nullptr;
  if (what.pointer) {
    // For a pointer, the result is the address of a kept pointer, not the object's own address; a
    // missing argument gives the address of a null one.
    if (lua_isnoneornil(L, index)) return keep(static_cast<void*>(nullptr));
    if (what.name == "char") return keep(luaL_checkstring(L, index));
    void* object = TakeObject(L, index, what.name);
    // Lua may collect the handle during the call, so the owner is held as well. For tracked
    // objects this is null.
    kept.push_back(TakeHandle(L, index).owner);
    return keep(object);
  }
  const bool isStruct = what.type && what.type->kind == Kind::Struct;
  // Here C++ gets the object behind the handle itself, so what the method changes is seen by the
  // script. A struct by value, or one given as a table, takes the way below and becomes a fresh
  // value.
  if (what.tracked || !what.type || (isStruct && isHandle && what.reference)) {
    void* object = TakeObject(L, index, what.name);
    kept.push_back(TakeHandle(L, index).owner);
    return object;
  }
  if (!what.type->construct) luaL_error(L, "scripts can't make a %s", what.name.c_str());
  kept.push_back(MakeValue(*what.type));
  void* value = kept.back().get();
  // A missing argument keeps the value as MakeValue left it, but an explicit nil goes to Take,
  // which refuses it for a struct, for example.
  if (!lua_isnone(L, index)) Take(L, index, *what.type, value);
  return value;
}

void Take(lua_State* L, int index, const Type& type, void* value) {
  // luaL_error doesn't come back, so the callers of `fail` need no return after it.
  const auto fail = [&] {
    // The log is no place for texts: one may be a password.
    const char* const got = lua_type(L, index) == LUA_TSTRING ? "a text" : luaL_tolstring(L, index, nullptr);
    luaL_error(L, "%s expected, got %s", std::string(type.name).c_str(), got);
  };
  index = lua_absindex(L, index);
  luaL_checkstack(L, 4, "too deep");
  switch (type.kind) {
    case Kind::Bool:
    case Kind::Int:
    case Kind::Unsigned:
    case Kind::Enum:
    case Kind::Float:
    case Kind::Text:
      // TakeJson would accept a table and has its own error for functions and userdata. Turning
      // them away first gives the message that names the expected type.
      if (lua_istable(L, index) || lua_isuserdata(L, index) || lua_isfunction(L, index) ||
          !FromJson(type, value, TakeJson(L, index)))
        fail();
      return;
    case Kind::Vec2:
    case Kind::Vec3:
    case Kind::Vec4:
    case Kind::Quat:
    case Kind::Colour: {
      if (!lua_istable(L, index)) fail();
      float* part = static_cast<float*>(value);
      for (const char& name : PartNames(type.kind)) {
        lua_pushlstring(L, &name, 1);
        // Parts that the table leaves out keep their value: {x = 5} taken into (1, 2) gives (5,
        // 2). The pointer still moves on, so letters and floats stay in step.
        if (lua_rawget(L, index) != LUA_TNIL) *part = static_cast<float>(luaL_checknumber(L, -1));
        lua_pop(L, 1);
        ++part;
      }
      return;
    }
    case Kind::Rectangle:
      if (!lua_istable(L, index)) fail();
      // Both corners must be there, as a nil is no table to the inner Take. They stay on the stack
      // until the pop of two.
      lua_getfield(L, index, "min");
      Take(L, -1, TypeOf<Vec2>(), &static_cast<Rectangle*>(value)->min);
      lua_getfield(L, index, "max");
      Take(L, -1, TypeOf<Vec2>(), &static_cast<Rectangle*>(value)->max);
      return lua_pop(L, 2);
    case Kind::Reference: {
      auto& reference = *static_cast<AnyReference*>(value);
      reference = nullptr;
      if (lua_isnil(L, index)) return;
      void* object = TakeObject(L, index, Passed(Inner(type.name)).name);
      // AsTracked finds the Tracked part, whose address may differ from that of the class.
      // Assigning it ties the Ref to the object's life; the copy below then puts the class's own
      // address in front.
      reference = AsTracked(object);
      // A Ref begins with the address of its object, as its own class.
      std::memcpy(value, &object, sizeof(object));
      return;
    }
    case Kind::Asset: {
      auto& asset = *static_cast<AnyAsset*>(value);
      asset = nullptr;
      if (lua_isnil(L, index)) return;
      const Handle& handle = TakeHandle(L, index);
      // The name must match exactly; base classes don't count. Struct copies have owners too, so
      // an owner alone doesn't make an asset.
      if (!handle.owner || handle.className != Passed(Inner(type.name)).name) fail();
      asset = handle.owner;
      return;
    }
    case Kind::List: {
      if (!lua_istable(L, index)) fail();
      const Type& item = ItemType(type);
      if (!item.construct) fail();
      AnyList& list = *static_cast<AnyList*>(value);
      // Refill has to come before `begin` is read. It leaves constructed items, which the inner
      // Take needs, and the old contents are gone even if an item fails later.
      Refill(item, list, lua_rawlen(L, index));
      lua_Integer number = 0;
      for (char* at = list.begin; at != list.end; at += item.size) {
        lua_rawgeti(L, index, ++number);
        Take(L, -1, item, at);
        lua_pop(L, 1);
      }
      return;
    }
    case Kind::Struct:
      // The contents are copied, so value and handle stay separate afterwards.
      if (luaL_testudata(L, index, HandleName)) return type.assign(value, TakeObject(L, index, type.name));
      if (lua_isfunction(L, index) && type.fields.size() == 1)  // a callback with more to it
        return Take(L, index, type.fields[0].type(), static_cast<char*>(value) + type.fields[0].offset);
      if (!lua_istable(L, index)) fail();
      for (lua_pushnil(L); lua_next(L, index); lua_pop(L, 1)) {
        // lua_tostring would change a number key in place and upset lua_next. "1" can't be the
        // name of a C++ field, so {5} ends in the error below.
        const char* key = lua_type(L, -2) == LUA_TSTRING ? lua_tostring(L, -2) : "1";
        const Field* field = type.Find(key);
        if (!field) luaL_error(L, "%s has no field \"%s\"", std::string(type.name).c_str(), key);
        // Fields that the table doesn't name keep what they had.
        Take(L, -1, field->type(), static_cast<char*>(value) + field->offset);
      }
      return;
    case Kind::Other:
      break;
  }
  if (type.name == TypeOf<Json>().name) {
    *static_cast<Json*>(value) = TakeJson(L, index);
    return;
  }
  if (type.name == TypeOf<std::string_view>().name) {
    // Stays while the text is on the stack.
    size_t size;
    const char* text = luaL_checklstring(L, index, &size);
    *static_cast<std::string_view*>(value) = {text, size};
    return;
  }
  if (type.name == TypeOf<Flags>().name) {
    if (!lua_istable(L, index)) fail();
    Flags& flags = *static_cast<Flags*>(value);
    flags.resize(lua_rawlen(L, index));
    for (size_t i = 0; i < flags.size(); ++i) {
      // Take needs the address of a real bool, which a packed flag doesn't have.
      bool flag = false;
      lua_rawgeti(L, index, static_cast<lua_Integer>(i) + 1);
      Take(L, -1, TypeOf<bool>(), &flag);
      lua_pop(L, 1);
      flags[i] = flag;
    }
    return;
  }
  if (type.name == TypeOf<ByteView>().name) {
    // The bytes take the list's place on the stack, and stay as long as a text does.
    std::vector<uint8_t> bytes;
    Take(L, index, *FindType("std::vector<unsigned char>"), &bytes);
    // The pointer is to Lua's own copy, so the view outlasts `bytes`.
    const char* text = lua_pushlstring(L, reinterpret_cast<const char*>(bytes.data()), bytes.size());
    *static_cast<ByteView*>(value) = {reinterpret_cast<const uint8_t*>(text), bytes.size()};
    return lua_replace(L, index);
  }
  const Type* known = FindType(type.name);
  if (!known) fail();
  if (known->kind != Kind::Other) return Take(L, index, *known, value);
  if (IsOptional(type)) {
    const Type& item = *FindType(Inner(type.name));
    bool& isThere = IsThere(type, value);
    // The old item goes and the flag is cleared before anything can fail, so an error can't leave
    // the flag set over a destroyed item.
    if (std::exchange(isThere, false)) Destroy(item, value);
    if (lua_isnil(L, index)) return;
    item.construct(value);
    // Set before the item is filled: it is constructed by now, and the optional must destroy it
    // even if Take fails.
    isThere = true;
    return Take(L, index, item, value);
  }
  *static_cast<AnyFunction*>(value) = TakeFunction(L, index, *known);
}

Tracked* TakeTracked(lua_State* L, int index) {
  const Handle& handle = TakeHandle(L, index);
  if (!handle.IsTracked()) luaL_error(L, "a %s has no place in the scene", handle.className.c_str());
  return static_cast<Tracked*>(handle.address);
}

// The object's own classes come first, then its components in their order, and the first match
// wins. PartOf returns the address as that class, which may differ from the object's. Objects that
// aren't tracked must match by exact name.
void* TakeObject(lua_State* L, int index, std::string_view className) {
  const Handle& handle = TakeHandle(L, index);
  if (handle.IsTracked()) {
    Tracked& object = *static_cast<Tracked*>(handle.address);
    if (void* part = PartOf(object, className)) return part;
    if (const auto* node = dynamic_cast<SceneObject*>(&object))
      for (Component* component : node->Components())
        if (void* part = PartOf(*component, className)) return part;
  } else if (handle.className == className) {
    return handle.address;
  }
  luaL_error(L, "%s expected, got %s", std::string(className).c_str(), Describe(handle).c_str());
  return nullptr;
}

// Fields

namespace {

struct FoundField {
  const Type* type = nullptr;
  void* address = nullptr;
  // Set when the field is a component's, so that SetField can tell it.
  Component* owner = nullptr;
};

FoundField FindField(lua_State* L, int index, std::string_view name) {
  const Handle& handle = TakeHandle(L, index);
  FoundField found;
  // Serves VisitClasses as its visitor: true ends the search, so the nearest class that names the
  // field wins over its bases.
  const auto look = [&](const std::string& className, void* part) {
    const KnownStruct* known = FindStruct(className);
    const Field* field = known ? known->type().Find(name) : nullptr;
    if (field) found = {&field->type(), static_cast<char*>(part) + field->offset, nullptr};
    return field != nullptr;
  };
  if (handle.IsTracked()) {
    Tracked& object = *static_cast<Tracked*>(handle.address);
    std::vector<Component*> components;
    if (auto* component = dynamic_cast<Component*>(&object)) components = {component};
    // A component is searched alone, a node through its components. The object itself is searched
    // only when this list stays empty.
    if (const auto* node = dynamic_cast<SceneObject*>(&object)) components = node->Components();
    for (Component* component : components)
      if (VisitClasses(*component, look)) {
        // `look` clears the owner with each find, so it is set afterwards.
        found.owner = component;
        return found;
      }
    if (components.empty()) VisitClasses(object, look);
  } else {
    look(handle.className, handle.address);
  }
  if (!found.type) luaL_error(L, "%s has no field \"%s\"", Describe(handle).c_str(), std::string(name).c_str());
  return found;
}

}  // namespace

// Structs and vectors arrive as copies. To change one part of such a field, a script has to write
// the whole value back through SetField.
void PushField(lua_State* L, int object, std::string_view field) {
  const FoundField found = FindField(L, object, field);
  Push(L, *found.type, found.address);
}

void SetField(lua_State* L, int object, std::string_view field, int value) {
  const FoundField found = FindField(L, object, field);
  Take(L, value, *found.type, found.address);
  // Comes after the whole value is in place. When Take fails, control leaves before this and the
  // component isn't told.
  if (found.owner) found.owner->OnFieldsSet();
}

// luaL_ref pops what it stores, so it gets a copy and the caller's stack stays as it was. The
// registry entry keeps Lua from collecting the function.
LuaFunction::LuaFunction(lua_State* L, int index) : machine(Machine::Number()) {
  lua_pushvalue(L, index);
  reference = luaL_ref(L, LUA_REGISTRYINDEX);
}
LuaFunction::~LuaFunction() {
  // Captures the two numbers and not `this`, because it may run after the object is gone.
  const auto release = [reference = reference, machine = machine] {
    // By the time this runs, another environment may be in place, where the same reference could
    // stand for something else.
    if (Machine::State() && machine == Machine::Number()) luaL_unref(Machine::State(), LUA_REGISTRYINDEX, reference);
  };
  // Callbacks may end on any thread.
  Machine::IsHere() ? release() : OnMainThread(release);
}
bool LuaFunction::IsAlive() const { return Machine::State() && machine == Machine::Number(); }
// The caller checks IsAlive first, as TakeFunction does, since the number means something only in
// its own registry.
void LuaFunction::Push(lua_State* L) const { lua_rawgeti(L, LUA_REGISTRYINDEX, reference); }

void AddHandles(lua_State* L) {
  luaL_newmetatable(L, HandleName);
  const luaL_Reg methods[] = {{"__gc",
                               [](lua_State* L) {
                                 // Only the members are released here; the memory itself belongs
                                 // to Lua.
                                 static_cast<Handle*>(lua_touserdata(L, 1))->~Handle();
                                 return 0;
                               }},
                              {"__eq",
                               [](lua_State* L) {
                                 const auto* a = static_cast<Handle*>(luaL_testudata(L, 1, HandleName));
                                 const auto* b = static_cast<Handle*>(luaL_testudata(L, 2, HandleName));
                                 // Each push makes a new userdata, so identity wouldn't do. The
                                 // life counts too, as a new object may get the address of an old
                                 // one.
                                 lua_pushboolean(L, a && b && a->address == b->address && a->life == b->life);
                                 return 1;
                               }},
                              {"__tostring",
                               [](lua_State* L) {
                                 lua_pushstring(L, Describe(*static_cast<Handle*>(lua_touserdata(L, 1))).c_str());
                                 return 1;
                               }},
                              {nullptr, nullptr}};
  luaL_setfuncs(L, methods, 0);
  // Scripts can't reach these.
  lua_pushboolean(L, false);
  // With this field set, getmetatable gives scripts false instead of the table, so they can't call
  // __gc themselves and destroy a Handle twice.
  lua_setfield(L, -2, "__metatable");
  lua_pop(L, 1);
}

// All handles share this one table, whatever object they stand for. The metatable must exist
// already, and the pops leave the caller's table on top.
void SetHandleMethods(lua_State* L) {
  luaL_getmetatable(L, HandleName);
  lua_pushvalue(L, -2);
  lua_setfield(L, -2, "__index");
  lua_pop(L, 1);
}
