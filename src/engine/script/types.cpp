/*
 * Describes C++ types and values by name, so that code that knows just a type's spelling can
 * build, copy, refill and destroy them. Class names and the ABI's records of base classes tell
 * what an object is and where its parts lie. Written types are split and stripped into Passed and
 * Signature, and FindType turns a name into a Type, making those for references, assets, lists,
 * optionals and functions on demand. What it makes stays in a static map, so pointers to it hold
 * for good.
 */
#include "engine/script/types.h"

#include <cxxabi.h>

#include <typeindex>

#include "engine/base/guard.h"
#include "engine/base/json.h"
#include "engine/base/text.h"
#include "engine/scene/component.h"
#include "engine/script/hook.h"
#include "engine/script/machine.h"

std::string WithoutHidden(std::string name) { return Replace(std::move(name), "(anonymous namespace)::", ""); }

std::vector<std::string_view> SplitTypes(std::string_view list) {
  std::vector<std::string_view> pieces;
  int depth = 0;
  size_t start = 0;
  // Commas inside brackets don't split: "int, std::map<int, float>" gives two pieces. The loop
  // runs one step past the end to take the last piece.
  for (size_t i = 0; i <= list.size(); ++i) {
    if (i < list.size() && (list[i] == '<' || list[i] == '(')) ++depth;
    if (i < list.size() && (list[i] == '>' || list[i] == ')')) --depth;
    if (i < list.size() && (list[i] != ',' || depth > 0)) continue;
    if (const std::string_view piece = Trim(list.substr(start, i - start)); !piece.empty()) pieces.push_back(piece);
    start = i + 1;
  }
  return pieces;
}

// Classes

namespace {

const std::string& NameOf(const std::type_info& type) {
  static std::unordered_map<std::type_index, std::string> names;
  std::string& name = names[type];
  if (name.empty()) name = WithoutHidden(ClassName(type));
  return name;
}

bool VisitClasses(const std::type_info& type, char* part, const ClassVisit& visit) {
  if (visit(NameOf(type), part)) return true;
  if (const auto* single = dynamic_cast<const abi::__si_class_type_info*>(&type))
    return VisitClasses(*single->__base_type, part, visit);
  // A virtual base has no fixed offset; its __offset would be a place in the vtable, so such bases
  // are passed over.
  if (const auto* several = dynamic_cast<const abi::__vmi_class_type_info*>(&type))
    for (unsigned i = 0; i < several->__base_count; ++i)
      if (const auto& base = several->__base_info[i]; !base.__is_virtual_p())
        if (VisitClasses(*base.__base_type, part + base.__offset(), visit)) return true;
  return false;
}
// Whether a Ref can hold it.
bool IsTracked(const std::string& className) {
  // Filled at the first question and not again, so a hook that joins AllHooks later isn't seen
  // here.
  static const std::set<std::string> known = [] {
    std::set<std::string> names = {"Tracked", "SceneObject", "Component", "Scope"};
    for (const Hook& hook : AllHooks())
      if (hook.tracked) names.insert(TypesOf(hook)[0]);
    return names;
  }();
  const KnownStruct* type = FindStruct(className);
  return known.contains(className) || (type && type->tracked) || FindComponentType(className);
}

}  // namespace

const std::string& ClassName(const Tracked& object) { return NameOf(typeid(object)); }

bool VisitClasses(Tracked& object, const ClassVisit& visit) {
  return VisitClasses(typeid(object), static_cast<char*>(dynamic_cast<void*>(&object)), visit);
}

void* PartOf(Tracked& object, std::string_view className) {
  void* found = nullptr;
  VisitClasses(object, [&](const std::string& name, void* part) {
    if (name == className) found = part;
    return found != nullptr;
  });
  return found;
}

Tracked* AsTracked(void* object) {
  // Whatever the class, the object begins with what tells it.
  Tracked& any = *static_cast<Tracked*>(object);
  // The cast above served just to read the type; the true Tracked part may lie further in, and
  // null means there is none.
  return static_cast<Tracked*>(PartOf(any, "Tracked"));
}

// Types by their names

std::string_view Inner(std::string_view name) {
  const size_t open = name.find('<');
  return open == std::string_view::npos ? name : Trim(name.substr(open + 1, name.size() - open - 2));
}

// A list type made by FindType has no `element` and is resolved by its name, which FindType has
// already found once before it made the list.
const Type& ItemType(const Type& list) { return list.element ? list.element() : *FindType(Inner(list.name)); }

bool IsOptional(const Type& type) { return type.name.starts_with("std::optional<"); }

// Strips the spelling from the outside in: "const Vec3 &" loses "&" and then "const ", which
// leaves a constant reference named "Vec3". "&&" ends with "&" too, so it must be tried first.
Passed::Passed(std::string_view declared) {
  const auto cut = [&](std::string_view end) {
    declared = Trim(declared);
    if (!declared.ends_with(end)) return false;
    declared = Trim(declared.substr(0, declared.size() - end.size()));
    return true;
  };
  if (cut("&&")) constant = reference = true;  // nothing is given back through it
  if (cut("&")) reference = true;
  pointer = cut("*const") || cut("*");
  if (declared.starts_with("const ")) {
    constant = true;
    declared.remove_prefix(6);
  }
  name = WithoutHidden(std::string(declared));
  tracked = IsTracked(name);
  if (!tracked) type = FindType(name);
}

bool Passed::GivesBack() const { return reference && !constant && !pointer && type && type->kind != Kind::Struct; }

const Signature* SignatureOf(std::string_view function) {
  static std::map<std::string, std::unique_ptr<Signature>, std::less<>> known;
  const auto found = known.find(function);
  if (found != known.end()) return found->second.get();
  // Expects the form "bool (int, float)": what stands before the first "(" is the result, what
  // lies between it and the last character the parameters.
  const size_t open = function.find('(');
  auto signature = std::make_unique<Signature>(Signature{Passed(function.substr(0, open)), {}});
  for (const std::string_view parameter : SplitTypes(function.substr(open + 1, function.size() - open - 2)))
    signature->parameters.emplace_back(parameter);
  return (known[std::string(function)] = std::move(signature)).get();
}

// Whether AnyFunction can stand for it.
static bool IsPlain(const Signature& function) {
  const Type* result = function.result.pointer ? nullptr : function.result.type;
  const Kind kind = result ? result->kind : Kind::Other;
  return function.parameters.size() <= MaxParameters &&
         (function.result.Nothing() || kind == Kind::Bool || kind == Kind::Int || kind == Kind::Unsigned);
}

const Type* FindType(std::string_view name) {
  static const std::map<std::string_view, const Type*> basic = [] {
    std::map<std::string_view, const Type*> types;
    // long long stands beside int64_t because on some platforms that is long, a different type
    // with another name.
    for (const Type* type :
         {&TypeOf<bool>(),    &TypeOf<char>(),     &TypeOf<int8_t>(),      &TypeOf<uint8_t>(),
          &TypeOf<int16_t>(), &TypeOf<uint16_t>(), &TypeOf<int32_t>(),     &TypeOf<uint32_t>(),
          &TypeOf<int64_t>(), &TypeOf<uint64_t>(), &TypeOf<long long>(),   &TypeOf<unsigned long long>(),
          &TypeOf<float>(),   &TypeOf<double>(),   &TypeOf<std::string>(), &TypeOf<std::string_view>(),
          &TypeOf<Json>(),    &TypeOf<Vec2>(),     &TypeOf<Vec3>(),        &TypeOf<Vec4>(),
          &TypeOf<Quat>(),    &TypeOf<Colour>(),   &TypeOf<Rectangle>(),   &TypeOf<Flags>(),
          &TypeOf<ByteView>()})
      types[type->name] = type;
    return types;
  }();
  if (const auto found = basic.find(name); found != basic.end()) return found->second;
  if (const KnownStruct* known = FindStruct(name)) return known->tracked ? nullptr : &known->type();

  static std::map<std::string, std::unique_ptr<Type>, std::less<>> made;
  if (const auto found = made.find(name); found != made.end()) return found->second.get();
  const auto make = [&](const Type& like, Kind kind) {
    const auto place = made.emplace(name, std::make_unique<Type>(like)).first;
    place->second->kind = kind;
    place->second->name = place->first;
    return place->second.get();
  };
  const std::string_view inner = Inner(name);
  if (name.starts_with("Ref<")) return make(TypeOf<AnyReference>(), Kind::Reference);
  if (name.starts_with("Own<") || name.starts_with("std::shared_ptr<"))
    return make(TypeOf<std::shared_ptr<int>>(), Kind::Asset);
  // A vector of bool packs its bits and so has no items to point at. The others are taken to have
  // the layout of std::vector<int>, whatever their items.
  if (name.starts_with("std::vector<") && inner != "bool" && !inner.starts_with("std::optional<") && FindType(inner)) {
    Type* list = make(TypeOf<std::vector<int>>(), Kind::List);
    list->element = nullptr;  // its items go by name
    return list;
  }
  if (const Type* item = name.starts_with("std::optional<") ? FindType(inner) : nullptr) {
    Type* optional = make(*item, Kind::Other);
    optional->size += alignof(std::max_align_t);  // it ends somewhere in there
    return optional;
  }
  if (name.starts_with("std::function<") && IsPlain(*SignatureOf(inner)))
    return make(TypeOf<AnyFunction>(), Kind::Other);
  return nullptr;
}

// Values of such types

bool& IsThere(const Type& optional, void* value) {
  // The flag is read right behind the item. For std::optional<int> that is byte 4, while FindType
  // gives the type 4 + 16 = 20 bytes where the greatest alignment is 16, more than it really
  // takes.
  return reinterpret_cast<bool*>(value)[FindType(Inner(optional.name))->size];
}

// An optional has the `destroy` of its item, which may run only when the item is there. For a
// list, refilling with nothing destroys the items and frees their storage.
void Destroy(const Type& type, void* value) {
  if (type.kind == Kind::List)
    Refill(ItemType(type), *static_cast<AnyList*>(value), 0);
  else if (!IsOptional(type))
    type.destroy(value);
  else if (IsThere(type, value))
    Destroy(*FindType(Inner(type.name)), value);
}

void Refill(const Type& item, AnyList& list, size_t count) {
  for (char* at = list.begin; at != list.end; at += item.size) Destroy(item, at);
  ::operator delete(list.begin);
  list.begin = list.end = count ? static_cast<char*>(::operator new(count * item.size)) : nullptr;
  list.room = list.begin + count * item.size;
  // `end` moves up with each item built, so the range from `begin` to it covers no unbuilt one.
  for (; list.end != list.room; list.end += item.size) item.construct(list.end);
}

std::shared_ptr<void> MakeValue(const Type& type) {
  void* value = ::operator new(type.size);
  if (IsOptional(type))
    IsThere(type, value) = false;
  else
    type.construct(value);
  // The deleter keeps just a reference to the type, so the Type must outlive the value; those
  // FindType makes stay in its map.
  return {value, [&type](void* value) {
            Destroy(type, value);
            ::operator delete(value);
          }};
}

std::shared_ptr<void> CopyValue(const Type& type, const void* value) {
  // Null for a type that can't be built or assigned. Assigning needs a finished value to write to,
  // so one is made first.
  if (!type.construct || !type.assign) return nullptr;
  std::shared_ptr<void> copy = MakeValue(type);
  type.assign(copy.get(), value);
  return copy;
}
