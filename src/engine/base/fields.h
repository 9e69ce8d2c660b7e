// FIELDS names a struct's members once. Config rows, views, scene values, JSON records, copies of templates and patch
// scripts all work from that one list.
//
//   struct Armament {
//     int ID = 0;
//     std::string Name;
//     FIELDS(ID, Name)
//   };
#pragma once

#include <cstdint>
#include <memory>
#include <new>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/base/maths.h"
#include "engine/base/names.h"
#include "engine/base/ref.h"

class Json;

// clang-format off
#define FIELDS_AGAIN ()
#define FIELDS_REPEAT(...) FIELDS_R1(FIELDS_R1(FIELDS_R1(FIELDS_R1(FIELDS_R1(__VA_ARGS__)))))
#define FIELDS_R1(...) FIELDS_R2(FIELDS_R2(FIELDS_R2(FIELDS_R2(FIELDS_R2(__VA_ARGS__)))))
#define FIELDS_R2(...) FIELDS_R3(FIELDS_R3(FIELDS_R3(FIELDS_R3(FIELDS_R3(__VA_ARGS__)))))
#define FIELDS_R3(...) __VA_ARGS__
#define FIELDS_STEP(name, ...) visit(#name, self.name); __VA_OPT__(FIELDS_NEXT FIELDS_AGAIN (__VA_ARGS__))
#define FIELDS_NEXT() FIELDS_STEP
// clang-format on

#define FIELDS(...)                                                       \
  template <class Self, class Visitor>                                    \
  static void VisitFields([[maybe_unused]] Self& self, Visitor&& visit) { \
    __VA_OPT__(FIELDS_REPEAT(FIELDS_STEP(__VA_ARGS__)))                   \
  }
// The same after the fields of a base struct.
#define FIELDS_AFTER(Base, ...)                          \
  template <class Self, class Visitor>                   \
  static void VisitFields(Self& self, Visitor&& visit) { \
    Base::VisitFields(self, visit);                      \
    __VA_OPT__(FIELDS_REPEAT(FIELDS_STEP(__VA_ARGS__)))  \
  }

enum class Kind : uint8_t {
  Other,
  Bool,
  Int,
  Unsigned,
  Enum,
  Float,
  Text,
  Vec2,
  Vec3,
  Vec4,
  Quat,
  Colour,
  Rectangle,
  Reference,
  Asset,
  List,
  Struct
};

struct Type;
using TypeGetter = const Type& (*)();

struct Field {
  std::string_view name;
  uint32_t offset;
  TypeGetter type;
};

// What is known of a C++ type at run time. `size` tells int8 from int64 and float from double.
struct Type {
  Kind kind = Kind::Other;
  std::string_view name;
  uint32_t size = 0;
  TypeGetter element = nullptr;               // of a List its items, of a Reference or an Asset what it points at
  std::vector<Field> fields;                  // of a Struct
  const EnumMembers& (*members)() = nullptr;  // of an Enum that ENUM made
  void (*assign)(void* to, const void* from) = nullptr;
  void (*construct)(void* place) = nullptr;  // null when it can't be made from nothing
  void (*destroy)(void* value) = nullptr;

  // List
  size_t (*count)(const void* list) = nullptr;
  void* (*item)(void* list, size_t index) = nullptr;
  void (*resize)(void* list, size_t count) = nullptr;
  // Reference: `point` is false when the target is of another type.
  Tracked* (*target)(const void* ref) = nullptr;
  bool (*point)(void* ref, Tracked* target) = nullptr;
  // Asset, a std::shared_ptr
  std::shared_ptr<void> (*asset)(const void* pointer) = nullptr;
  void (*setAsset)(void* pointer, std::shared_ptr<void> asset) = nullptr;

  const Field* Find(std::string_view field) const;
  void Add(std::string_view field, ptrdiff_t offset, TypeGetter getter);
};

// A struct with FIELDS, to be found by its name. They stand side by side in a section of the program.
struct KnownStruct {
  TypeGetter type;
  std::string_view name;
  bool tracked;  // a Ref can hold it
};
const KnownStruct* FindStruct(std::string_view name);

template <class T>
constexpr std::string_view TypeName() {
  constexpr std::string_view text = __PRETTY_FUNCTION__;
  constexpr size_t start = text.find("T = ") + 4;
  // Where a class is hidden doesn't matter to those who know its name.
  constexpr std::string_view hidden = "(anonymous namespace)::";
  constexpr std::string_view name = text.substr(start, text.size() - start - 1);
  return name.starts_with(hidden) ? name.substr(hidden.size()) : name;
}

template <class T>
concept HasFields = requires(T& object) { T::VisitFields(object, [](std::string_view, auto&) {}); };

template <class T>
const Type& TypeOf();

namespace fields {
template <class T>
struct IsRef : std::false_type {};
template <class T>
struct IsRef<Ref<T>> : std::true_type {};
template <class T>
struct IsShared : std::false_type {};
template <class T>
struct IsShared<std::shared_ptr<T>> : std::true_type {};
template <class T>
struct IsList : std::false_type {};
template <class T>
struct IsList<std::vector<T>> : std::bool_constant<!std::is_same_v<T, bool>> {};

template <class T>
Type Make() {
  Type type;
  type.name = TypeName<T>();
  type.size = sizeof(T);
  if constexpr (std::is_copy_assignable_v<T>)
    type.assign = [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); };
  if constexpr (std::is_default_constructible_v<T>) type.construct = [](void* place) { new (place) T(); };
  if constexpr (std::is_destructible_v<T>) type.destroy = [](void* value) { static_cast<T*>(value)->~T(); };
  if constexpr (std::is_same_v<T, bool>)
    type.kind = Kind::Bool;
  else if constexpr (std::is_enum_v<T>) {
    type.kind = Kind::Enum;
    if constexpr (requires { MembersOf(T{}); }) type.members = &MembersOfEnum<T>;
  } else if constexpr (std::is_integral_v<T>)
    type.kind = std::is_signed_v<T> ? Kind::Int : Kind::Unsigned;
  else if constexpr (std::is_floating_point_v<T>)
    type.kind = Kind::Float;
  else if constexpr (std::is_same_v<T, std::string>)
    type.kind = Kind::Text;
  else if constexpr (std::is_same_v<T, Vec2>)
    type.kind = Kind::Vec2;
  else if constexpr (std::is_same_v<T, Vec3>)
    type.kind = Kind::Vec3;
  else if constexpr (std::is_same_v<T, Vec4>)
    type.kind = Kind::Vec4;
  else if constexpr (std::is_same_v<T, Quat>)
    type.kind = Kind::Quat;
  else if constexpr (std::is_same_v<T, Colour>)
    type.kind = Kind::Colour;
  else if constexpr (std::is_same_v<T, Rectangle>)
    type.kind = Kind::Rectangle;
  else if constexpr (IsRef<T>::value) {
    type.kind = Kind::Reference;
    type.element = &TypeOf<typename T::Target>;
    type.target = [](const void* ref) -> Tracked* { return static_cast<const T*>(ref)->Get(); };
    type.point = [](void* ref, Tracked* target) {
      auto* object = dynamic_cast<typename T::Target*>(target);
      *static_cast<T*>(ref) = T(object);
      return object || !target;
    };
  } else if constexpr (IsShared<T>::value) {
    using Element = std::remove_const_t<typename T::element_type>;
    type.kind = Kind::Asset;
    type.element = &TypeOf<Element>;
    type.asset = [](const void* pointer) -> std::shared_ptr<void> {
      return std::const_pointer_cast<Element>(*static_cast<const T*>(pointer));
    };
    type.setAsset = [](void* pointer, std::shared_ptr<void> asset) {
      *static_cast<T*>(pointer) = std::static_pointer_cast<Element>(asset);
    };
  } else if constexpr (IsList<T>::value) {
    type.kind = Kind::List;
    type.element = &TypeOf<typename T::value_type>;
    type.count = [](const void* list) { return static_cast<const T*>(list)->size(); };
    type.item = [](void* list, size_t index) -> void* { return &(*static_cast<T*>(list))[index]; };
    type.resize = [](void* list, size_t count) { static_cast<T*>(list)->resize(count); };
  } else if constexpr (HasFields<T>) {
    type.kind = Kind::Struct;
    // Only addresses are taken of this object that never lived.
    alignas(T) static char room[sizeof(T)];
    T& object = *reinterpret_cast<T*>(room);
    T::VisitFields(object, [&]<class Member>(std::string_view name, Member& member) {
      type.Add(name, reinterpret_cast<char*>(&member) - room, &TypeOf<Member>);
    });
  }
  return type;
}
}  // namespace fields

template <class T>
const Type& TypeOf() {
  if constexpr (HasFields<T>) {
    [[gnu::used, gnu::section("structs")]] static constinit KnownStruct known{&TypeOf<T>, TypeName<T>(),
                                                                              std::is_base_of_v<Tracked, T>};
  }
  static const Type type = fields::Make<T>();
  return type;
}

// A component that many views bind is worked out once instead of in each of their files: TYPE_ELSEWHERE(Text) stands
// behind its class, TYPE_HERE(Text) in its .cpp.
#define TYPE_ELSEWHERE(Name)                  \
  extern template const Type& TypeOf<Name>(); \
  extern template const Type& TypeOf<Ref<Name>>();
#define TYPE_HERE(Name)                \
  template const Type& TypeOf<Name>(); \
  template const Type& TypeOf<Ref<Name>>();

// Makes a struct known to patch scripts whose type no code asks for. One line in a .cpp:
//   static const RegisterStruct<Reply> registered;
template <class T>
struct RegisterStruct {
  RegisterStruct() { TypeOf<T>(); }
};

// Value from text as templates and tables write it: "1,2,3" for vectors, "#ff8800" for colours, "true" or "1", numbers,
// an enumeration's member by its name or its number.
// Items of a list stand between commas, vectors between semicolons: "0,0,1; 0,2,1".
// False, with the value unchanged, when the text doesn't fit. References, assets and structs have no text.
bool FromText(const Type& type, void* value, std::string_view text);
std::string ToText(const Type& type, const void* value);

// Present keys overwrite, missing ones keep what is there. False when a value was of the wrong kind: that one is kept.
bool FromJson(const Type& type, void* value, const Json& json);
Json ToJson(const Type& type, const void* value);
template <class T>
bool Read(const Json& json, T& value) {
  return FromJson(TypeOf<T>(), &value, json);
}
template <class T>
auto Write(const T& value) {
  return ToJson(TypeOf<T>(), &value);
}
